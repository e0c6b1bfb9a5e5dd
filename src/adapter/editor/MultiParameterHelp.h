/*
 * Supplies the help texts for a multiparameter's general settings, its list of target parameters
 * and its banks. MultiParameterEditor passes the ones for its own controls through YTranslate
 * before it sets them, so they stand here in English. They describe behaviour that is implemented
 * elsewhere, so modes, percentages and button names must be kept in step with it by hand. Where a
 * literal is continued on the next line, the space at its end separates the words.
 */
#pragma once

#include "core/YString.h"

// What the help shows for the controls of a multiparameter's window, in the library's mark-up.
namespace MultiParameterHelp {

// Two rules hang on this one field: by this text an empty name keeps the multiparameter out of the
// active preset's parameters, and an asterisk hides it only as the first character, so "*Drive" is
// hidden and "Drive*" is not.
inline constexpr char16_t kName[] =
    u"<name>Name</name> specifies name of the parameter, which is shown on the multiparameter button. The name is also "
    u"used for active presets - if the name is specified, then the multiparameter serves as a parameter for the active "
    u"preset. However if the first character is *, then the parameter is hidden. This is useful if you need some "
    u"internal multiparameters, which you don't want to show.";
inline constexpr char16_t kGroup[] =
    u"<name>Group</name> can be used to put some multiparameters into the same group, which results in placing them in "
    u"the same panel on the active preset editor.";
// The modes differ in how many pushes a full cycle takes: a switch needs one push to reach 100%
// and another to return to 0%, a trigger does both after a single push.
inline constexpr char16_t kMode[] =
    u"<name>Mode</name> controls the behaviour of the multiparameter. <value>Normal</value> mode makes the "
    u"multiparameter work like any other slider. <value>Switch</value> mode hides the slider and shows a button "
    u"instead. The button has 2 states. By pushing the button the multiparameter value goes from 0% to 100% over a "
    u"specified time interval. By pushing it again the value goes back to 0%. You could do the same thing having the "
    u"multiparameter in normal mode and moving the slider from left to right and then back, but this performs that "
    u"automatically and maintains the time interval. <value>Trigger</value> mode is similar to switch mode, but the "
    u"button has only a single state and when you push it, the value automatically goes from 0% to 100% and then back "
    u"without any need to push the button again.";
// The first parameter is a matter of the list's order, so removing it or putting another one
// before it also changes the units that are displayed.
inline constexpr char16_t kValueMode[] =
    u"<name>Value mode</name> controls units displayed on the multiparameter. <value>Percents</value> mode lets the "
    u"plug-in display percents from 0% to 100%. <value>By first parameter</value> mode uses the current value of the "
    u"first parameter controlled by the multiparameter. For example, if you want to control a plug-in gain, but also "
    u"in addition to the changed gain control other parameters, you may still want to call the multiparameter gain and "
    u"the units should be decibels as usual, not percents which do not make much sense for that parameter.";
// The time covers one direction. By this definition a trigger set to 200 ms takes 200 ms up and
// 200 ms back, 400 ms in all. The editor disables the control when the settings have no switch,
// which fits the last sentence.
inline constexpr char16_t kSwitchTime[] =
    u"<name>Switch time</name> defines time needed to switch from the minimum value to the maximum one, or conversely. "
    u"It is used only in <value>switch</value> and <value>trigger</value> modes.";
// StoreDefault() does this by copying the draft's value into defaultValue; the present value stays
// as it is.
inline constexpr char16_t kSetDefault[] =
    u"<name>Set current value as default</name> stores current value as default one for the multiparameter.";
// A plain sentence without the name mark that the other texts here begin with.
inline constexpr char16_t kInfo[] = u"Edit information about the multiparameter";
inline constexpr char16_t kCopy[] =
    u"<name><img icon=clipboardcopy> Copy button</name> copies the whole multiparameter.";
// Replacing means that nothing is merged: the name, targets and banks of the multiparameter pasted
// over are not kept.
inline constexpr char16_t kPaste[] =
    u"<name><img icon=clipboardpaste> Paste button</name> replaces the multiparameter by the copied one.";
inline constexpr char16_t kParameters[] =
    u"<name>Parameters panel</name> configures how the multiparameter assigns values to the target parameters.";
inline constexpr char16_t kAdd[] =
    u"<name><img icon=add> button</name> adds a parameter to the list of controlled parameters. Alternatively you can "
    u"use the learn feature available by right clicking the multiparameter button for example.";
inline constexpr char16_t kDelete[] =
    u"<name><img icon=delete> button</name> deletes the selected parameter from the list of controlled parameters.";
inline constexpr char16_t kParameter[] =
    u"<name>Parameter</name> defines target parameter being controlled. The set contains all automatable parameters.";
// Describes the centre only; the limit that applies in interval mode has its own text in
// kMaximalValue.
inline constexpr char16_t kValue[] = u"<name>Value</name> defines center value of the modulation.";
inline constexpr char16_t kMaximalValue[] =
    u"<name>Maximal value</name> defines limit when <reference>interval mode</reference> is being used.";
inline constexpr char16_t kDepth[] =
    u"<name>Depth</name> defines modulation range, size of the interval from which the values are used. Higher depth "
    u"causes higher modulation and more audible effect.";
inline constexpr char16_t kInvert[] =
    u"<name>Invert</name> checkbox inverts the range, so minimum becomes maximum etc.";
// Refers to the list's order as well: whichever parameter stands first lends its range, so a new
// first entry affects the parameters that have this switched on.
inline constexpr char16_t kUseFirstRange[] =
    u"<name>Use first parameter's range</name> makes the parameter use the same range as the first parameter in the "
    u"list. This is often useful if you want to control the range somehow and apply the range to multiple parameters.";
inline constexpr char16_t kShape[] =
    u"<name>Shape graph</name> lets you tweak the shape of the curve used to control the selected parameter. X axis "
    u"shows the original values, Y axis defines the results. Note that this takes some CPU, therefore you have to "
    u"enable it using the <img icon=enable> button in the caption.";
// The example worked out: interpolated, 30% of the way from 0% to 100% is 0 + 0.3 * 100 = 30%.
// Without interpolation, 30% is 30 points from bank 1 and 70 from bank 2, so bank 1 wins with 0%;
// at 70% it would be bank 2 with 100%.
inline constexpr char16_t kInterpolateValues[] =
    u"<name>Interpolate values</name> controls if the parameter value will be interpolated between banks or if it will "
    u"take the value from the nearest bank. For example, when bank 1 contains value 0% for the parameter and bank 2 "
    u"contains 100% and you set the multiparameter to 30%, then when interpolation is enabled, 30% is selected for "
    u"that parameter, when the interpolation is disabled, the nearest value, 0%, is selected.";
// Loading before editing matters because saving stores the present values of all associated
// parameters, not just the edited ones. Whoever changes one parameter for bank 3 without loading
// it first would also overwrite the rest of bank 3 with whatever is set at that moment.
inline constexpr char16_t kBankControl[] =
    u"<name>Bank control panel</name> contains tools to access the banks between which the multiparameter is "
    u"interpolating. The multiparameter stores parameter values for each bank. Here you can load and save these "
    u"values. By clicking the <reference><img icon=save> button</reference> you overwrite a bank's settings. Typical "
    u"approach to define the multiparameter's behaviour is to set the number of banks, then go to the plug-in editor, "
    u"set all associated parameters to the values you'd like to have in bank 1 and click the save button for bank 1, "
    u"then modify the parameters to whatever you want in bank 2 and click the save button for bank 2, etc. If you want "
    u"to change say bank 3, you first click the <reference><img icon=load> button</reference> for bank 3, which "
    u"restores all parameter values for that bank, then change whatever you need and resave the settings.";
// Why old automation changes its meaning: with two banks, 50% lies halfway between bank 1 and bank
// 2, but with three evenly spread banks the same 50% falls exactly on bank 2.
inline constexpr char16_t kNumberOfBanks[] =
    u"<name>Number of banks</name> controls the number of settings the multiparameter stores for all parameters. By "
    u"changing multiparameter value all associated parameters are then modified according to these settings. Note that "
    u"when you change number of banks, multiparameter will behave differently, because the multiparameter's range from "
    u"0% to 100% will be distributed between a different number of presets, hence if you automated the multiparameter "
    u"value in your host for example, this is usually not desired.";
// Whole banks change places, not single values, so parameters that are not selected move along
// with their bank.
inline constexpr char16_t kSortBanksUp[] =
    u"<name><img icon=up> Sort banks button</name> reorders the banks so that values of selected parameters are "
    u"increasing.";
inline constexpr char16_t kSortBanksDown[] =
    u"<name><img icon=down> Sort banks button</name> reorders the banks so that values of selected parameters are "
    u"decreasing.";
// Banks 1, 2, 3 become 3, 2, 1, so pressing the button twice restores the order.
inline constexpr char16_t kReverse[] =
    u"<name>Reverse button</name> reverses the order of banks, so that the first bank contains values of the "
    u"previously last one and vice versa.";
// Names two preconditions that the user has to meet: the main gain must be among the targets,
// since that is where the result goes, and sound must be playing, since the loudness of each bank
// is measured from it.
inline constexpr char16_t kAutoGain[] =
    u"<name>Auto-gain button</name> automatically sets up main plug-in gain to ensure all banks provide similar output "
    u"loudness. To use it, ensure the main gain parameter is attached to the multiparameter, enable playback of your "
    u"sound material and press this button. It will take several seconds to complete depending on number of banks you "
    u"use.";
// The counterpart of kSave: loading goes from the bank to the parameters and replaces their
// present values, saving goes from the parameters to the bank and replaces what the bank held.
inline constexpr char16_t kLoad[] =
    u"<name><img icon=load> button</name> loads the bank settings by setting all associated parameters to the values "
    u"in particular bank.";
inline constexpr char16_t kSave[] =
    u"<name><img icon=save> button</name> saves the bank settings by storing current values of all associated "
    u"parameters into the particular bank.";
inline constexpr char16_t kRandom[] = u"<name>R button</name> loads random settings to the bank.";
inline constexpr char16_t kProcess[] =
    u"<name><img icon=Process> button</name> provides some additional options related to the bank.";

}  // namespace MultiParameterHelp
