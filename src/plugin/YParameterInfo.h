#pragma once

#include <array>
#include <functional>
#include <span>

#include "core/YRelaxed.h"
#include "io/YUnit.h"
#include "io/YXMLItem.h"

// Describes one parameter of an effect and holds its value. The effect reads the value while it processes, the host
// and the editor write it.
class YParameterInfo {
public:
    enum class Kind { None, Real, Integer, Choice, Switch, Group, Button, Text };
    enum class Scale { Linear, Square, FourthPower };  // how position 0 to 1 spreads over the range

    // Each makes the record one of that kind; the value starts at the default.
    void SetFloat(YString newName, YString newIdentifier, YString newHelp, double newMinimum, double newMaximum,
                  double newDefault, const YUnit& newUnit, Scale newScale = Scale::Linear);
    void SetChoice(YString newName, YString newIdentifier, YString newHelp, std::span<const std::u16string_view> names,
                   int newDefault);
    void SetBool(YString newName, YString newIdentifier, YString newHelp, bool newDefault);
    void SetGroup(YString newName, YString newIdentifier, YString newHelp);
    void SetGroupSwitch(bool newDefault);  // the group can be switched on and off

    bool IsOn() const { return value >= 0.5; }
    int GetIndex() const { return static_cast<int>(value); }
    double GetValueInUse() const { return isRamping ? pendingValue : value; }  // what processing works with
    bool HasValue() const { return kind != Kind::None && kind != Kind::Button && (kind != Kind::Group || hasSwitch); }

    void SetValue(double newValue);  // limited to the range; what isn't finite is ignored
    void ResetToDefault() { value = defaultValue; }
    double GetPosition() const { return GetPositionOf(value); }  // 0 to 1
    double GetPositionOf(double someValue) const;
    double GetValueAt(double position) const;
    YString GetTextOf(double someValue) const;                        // as people read it
    std::optional<double> ParseText(const YString& valueText) const;  // changes nothing
    YString GetFullName() const;                                      // with the names of what it belongs to

    // One attribute: "parameter" and the identifier. For a group's preset the key has no number at its end, so that
    // it also fits the group's twin. A missing or unreadable attribute loads the default.
    void Store(YXMLItem& item, bool forGroup) const;
    void Load(const YXMLItem& item, bool forGroup);

    // Draws a value near the present one; amount 1 draws any value. Unless forced, only if it is randomisable.
    void Randomize(bool force, double amount);

    Kind kind = Kind::None;
    YString name;
    YString identifier;
    YString help;
    YString firstNamePart;
    YString secondNamePart;
    double minimum = 0;
    double maximum = 0;
    double defaultValue = 0;
    YRelaxed<double> value;           // a choice's index; 0 or 1 for switches
    YRelaxed<double> committedValue;  // what processing starts from when the value ramps to a new one
    YRelaxed<double> pendingValue;    // on the way to the new one, while isRamping
    YRelaxed<bool> isRamping = false;
    YString text;  // of a text record
    Scale scale = Scale::Linear;
    const YUnit* unit = nullptr;
    std::span<const std::u16string_view> choices;
    int orderKey = 0;  // places the parameter in the host's list

    bool hasSwitch = false;   // of a group
    bool exposed = true;      // the host sees it
    bool needsUpdate = true;  // a change needs UpdateProcessing
    bool randomisable = true;
    bool roundsWhenRandomised = false;
    bool interpolated = false;  // ramps to a new value within a block
    bool isOutputGain = false;
    bool endsGroup = false;  // this and what follows carry no group in their names and aren't in its presets

    // How the editor shows it, for its three modes: sliders, knobs, buttons.
    bool emphasised = false;
    bool hidden = false;
    YRelaxed<bool> enabled = true;
    std::array<bool, 3> startsColumn{};  // a group, unless it fits below the one before it
    std::array<int, 3> columns{};        // rows beside each other from here on; 0: as before
    std::array<int, 3> moveDown{};       // so many places in the order of the rows
    int rowBefore = -1;                  // the record behind whose row this one stands, wherever that is; -1: none
    enum class Panel { Main, Advanced, Both };
    Panel panel = Panel::Main;  // the advanced one is a window of its own
    enum class Look {
        Standard,
        CaptionButton,  // a switch in the caption bar of its group
        PushButton,     // a switch
        Switcher,       // an integer
        Selector,       // a choice of which all names are in sight
    };
    Look look = Look::Standard;
    bool hasCaption = true;                  // of a group; else it has neither a name nor a frame
    YString icon;                            // of a group, by its name in the style
    std::function<void(int index)> onPress;  // of a button record

private:
    YString GetKey(bool forGroup) const;
};
