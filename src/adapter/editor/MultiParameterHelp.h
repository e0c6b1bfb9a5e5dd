#pragma once

#include "core/YString.h"

// What the help shows for the controls of a multiparameter's window, in the library's mark-up.
namespace MultiParameterHelp {

inline constexpr char16_t kName[] =
    u"<name>Name</name> is shown above the multiparameter. A multiparameter with a name also becomes a control of the "
    u"active preset, which the simple view shows. If the first character is *, it stays hidden there.";
inline constexpr char16_t kGroup[] =
    u"<name>Group</name> places multiparameters with the same group into the same panel of the simple view.";
inline constexpr char16_t kMode[] =
    u"<name>Mode</name> controls the behaviour of the multiparameter. <value>Normal</value> mode makes it work like "
    u"any other slider. <value>Switch</value> mode shows a button instead: the value goes to 100% within the switch "
    u"time when you push it, and back to 0% with the next click. <value>Trigger</value> mode is similar, but the value "
    u"comes back by itself. <value>Banks</value> mode moves between several stored settings of the parameters.";
inline constexpr char16_t kValueMode[] =
    u"<name>Value mode</name> controls the units of the multiparameter. <value>Percents</value> shows 0% to 100%. "
    u"<value>By first parameter</value> shows the value of the first parameter in the list, so that a multiparameter "
    u"for a gain reads in decibels, for example.";
inline constexpr char16_t kSwitchTime[] =
    u"<name>Switch time</name> defines the time needed to get from the minimum value to the maximum one. It is used "
    u"only in <value>switch</value> and <value>trigger</value> modes.";
inline constexpr char16_t kSetDefault[] =
    u"<name>Set current value as default</name> makes the current value the one to which a right click brings the "
    u"multiparameter back.";
inline constexpr char16_t kInfo[] =
    u"<name>Info</name> lets you write a help text for the multiparameter, which F1 shows over it.";
inline constexpr char16_t kCopy[] =
    u"<name><img icon=clipboardcopy> Copy button</name> copies the whole multiparameter.";
inline constexpr char16_t kPaste[] =
    u"<name><img icon=clipboardpaste> Paste button</name> replaces the multiparameter by the copied one.";
inline constexpr char16_t kParameters[] =
    u"<name>Parameters panel</name> contains the parameters that the multiparameter controls, and the range of each. "
    u"Click a parameter in the list to edit it. Its box enables or disables it.";
inline constexpr char16_t kAdd[] =
    u"<name><img icon=add> Add button</name> adds a parameter to the list. Or let the multiparameter learn: its menu "
    u"in the editor does that.";
inline constexpr char16_t kDelete[] =
    u"<name><img icon=delete> Delete button</name> removes the selected parameter from the list.";
inline constexpr char16_t kParameter[] =
    u"<name>Parameter</name> shows which parameter is controlled. Click it to choose another one.";
inline constexpr char16_t kValue[] =
    u"<name>Value</name> defines the value around which or from which the parameter moves.";
inline constexpr char16_t kMaximalValue[] =
    u"<name>Maximal value</name> defines the other end in <reference>interval mode</reference>.";
inline constexpr char16_t kDepth[] =
    u"<name>Depth</name> defines how far the parameter moves, as a part of its whole range.";
inline constexpr char16_t kInvert[] =
    u"<name>Invert</name> turns the direction round, so that the minimum becomes the maximum.";
inline constexpr char16_t kUseFirstRange[] =
    u"<name>Use first parameter's range</name> makes the parameter use the same range as the first one in the list, so "
    u"you can set it for several parameters at once.";
inline constexpr char16_t kShape[] =
    u"<name>Shape graph</name> lets the parameter follow a curve. The X axis contains the value of the multiparameter, "
    u"the Y axis what the parameter gets. It takes some CPU power, so you have to enable it first.";
inline constexpr char16_t kInterpolateValues[] =
    u"<name>Interpolate values</name> moves the parameter gradually from bank to bank. Otherwise it jumps to the value "
    u"of the nearest bank. <example>For example, bank 1 contains 0% and bank 2 contains 100%. At 30% of the way the "
    u"parameter gets 30% with interpolation, and 0% without.</example>";
inline constexpr char16_t kBankControl[] =
    u"<name>Banks panel</name> contains the banks between which the multiparameter moves. Each of them stores a value "
    u"for every controlled parameter.<p>First set the number of banks. Then set the parameters in the editor as you "
    u"want them in bank 1, and save them into it. Go on with the other banks in the same way. To change one later, "
    u"load it, change the parameters and save it again.";
inline constexpr char16_t kNumberOfBanks[] =
    u"<name>Number of banks</name> defines how many settings the multiparameter moves between. They share its range "
    u"from 0% to 100%, so existing automation sounds different when you change this number.";
inline constexpr char16_t kSortBanksUp[] =
    u"<name><img icon=up> Sort banks button</name> reorders the banks so that the values of the selected parameter are "
    u"increasing.";
inline constexpr char16_t kSortBanksDown[] =
    u"<name><img icon=down> Sort banks button</name> reorders the banks so that the values of the selected parameter "
    u"are decreasing.";
inline constexpr char16_t kReverse[] = u"<name>Reverse button</name> reverses the order of the banks.";
inline constexpr char16_t kAutoGain[] =
    u"<name>Auto-gain button</name> adjusts the output gain in each bank so that all of them are equally loud. The "
    u"output gain has to be one of the controlled parameters, and your music has to play. It takes several seconds for "
    u"each bank.";
inline constexpr char16_t kLoad[] =
    u"<name><img icon=load> Load button</name> sets all controlled parameters to the values in the bank.";
inline constexpr char16_t kSave[] =
    u"<name><img icon=save> Save button</name> stores the current values of all controlled parameters into the bank.";
inline constexpr char16_t kRandom[] = u"<name>R button</name> loads random settings to the bank.";
inline constexpr char16_t kProcess[] = u"<name><img icon=Process> Move button</name> moves the bank to another place.";

}  // namespace MultiParameterHelp
