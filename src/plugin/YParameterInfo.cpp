/*
 * Turns a parameter's value into a position, a text or a stored attribute and back, each time by
 * its kind. The setters fill the record first, since the range, unit and choices they leave behind
 * steer all conversions. Real values pass through the scale's curve and are rounded to the digits
 * of a document, other numbers become whole, and what SetValue takes ends inside the range. Load
 * writes only the value, so whoever loads has to bring committedValue up to date afterwards.
 */
#include "plugin/YParameterInfo.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "core/YRandom.h"

void YParameterInfo::SetFloat(YString newName, YString newIdentifier, YString newHelp, double newMinimum,
                              double newMaximum, double newDefault, const YUnit& newUnit, Scale newScale) {
    kind = Kind::Real;
    name = std::move(newName);
    identifier = std::move(newIdentifier);
    help = std::move(newHelp);
    minimum = newMinimum;
    maximum = newMaximum;
    defaultValue = newDefault;
    // The default goes in as it is, neither limited nor rounded. Setting both values alike leaves
    // no difference for a first ramp.
    value = committedValue = newDefault;
    unit = &newUnit;
    scale = newScale;
}

void YParameterInfo::SetChoice(YString newName, YString newIdentifier, YString newHelp,
                               std::span<const std::u16string_view> names, int newDefault) {
    kind = Kind::Choice;
    name = std::move(newName);
    identifier = std::move(newIdentifier);
    help = std::move(newHelp);
    // Only a view of the names is kept, so the caller's array has to outlive the record.
    choices = names;
    // The value is an index: four names give the range 0 to 3, with the minimum left at 0.
    maximum = static_cast<double>(names.size()) - 1;
    defaultValue = newDefault;
    value = newDefault;
}

void YParameterInfo::SetBool(YString newName, YString newIdentifier, YString newHelp, bool newDefault) {
    kind = Kind::Switch;
    name = std::move(newName);
    identifier = std::move(newIdentifier);
    help = std::move(newHelp);
    maximum = 1;
    defaultValue = newDefault;
    value = newDefault;
}

void YParameterInfo::SetGroup(YString newName, YString newIdentifier, YString newHelp) {
    kind = Kind::Group;
    name = std::move(newName);
    identifier = std::move(newIdentifier);
    help = std::move(newHelp);
    maximum = 1;
    columns = {1, 2, 2};
}

void YParameterInfo::SetGroupSwitch(bool newDefault) {
    hasSwitch = true;
    defaultValue = newDefault;
    value = newDefault;
}

// Real values have no more digits than documents hold: a project that is opened again is the same to the last bit.
static double RoundAsStored(double value) {
    // Twelve significant digits turn 1/3 into 0.333333333333. Sign, point and an exponent such as
    // e-308 bring the longest text to 19 characters, so the buffer is large enough.
    char text[32];
    const char* end = std::to_chars(text, std::end(text), value, std::chars_format::general, 12).ptr;
    std::from_chars(text, end, value);
    return value;
}

void YParameterInfo::SetValue(double newValue) {
    // NaN would slip through the clamp below, because all its comparisons are false.
    if (!std::isfinite(newValue))
        return;
    // Halves round upwards, 2.5 to 3 and -2.5 to -2. The limits come last, as rounding may step
    // over them.
    value = std::clamp(kind == Kind::Real ? RoundAsStored(newValue) : std::floor(newValue + 0.5), minimum, maximum);
}

double YParameterInfo::GetPositionOf(double someValue) const {
    // A range without width has one position only, and dividing by it would fail.
    if (maximum <= minimum)
        return 0;
    const double position = std::clamp((someValue - minimum) / (maximum - minimum), 0.0, 1.0);
    // Undoes the curve of GetValueAt: in a range of 0 to 100 with Square, the value 25 lies at
    // 0.25 of the range and so at position 0.5.
    switch (scale) {
        case Scale::Square:
            return std::sqrt(position);
        case Scale::FourthPower:
            return std::sqrt(std::sqrt(position));
        default:
            return position;
    }
}

double YParameterInfo::GetValueAt(double position) const {
    position = std::clamp(position, 0.0, 1.0);
    // With four choices, position 0.6 gives floor(2.4) = 2. Position 1 gives 4, which is why the
    // maximum limits it. An index that GetPositionOf turned into a position comes back unchanged:
    // 1 becomes 1/3, then floor(1.33) = 1.
    if (kind == Kind::Choice)
        return std::min(std::floor(position * (maximum + 1)), maximum);  // every choice gets an equal share
    if (scale != Scale::Linear)
        position *= position;
    // FourthPower squares a second time, so position 0.5 becomes 0.25 and then 0.0625, which
    // leaves most of the travel to the low values.
    if (scale == Scale::FourthPower)
        position *= position;
    const double exact = minimum + position * (maximum - minimum);
    return kind == Kind::Real ? exact : std::floor(exact + 0.5);
}

YString YParameterInfo::GetTextOf(double someValue) const {
    switch (kind) {
        case Kind::Real:
            return unit ? unit->show(someValue) : YString::FromDouble(someValue, 4);
        case Kind::Integer:
            return YString::FromInteger(static_cast<int64_t>(someValue));
        case Kind::Choice: {
            // The limits keep the index inside the list: 7 among four choices shows the last one.
            const auto index = static_cast<size_t>(std::clamp(someValue, minimum, maximum));
            return choices.empty() ? YString() : YString::FromConstant(choices[index]);
        }
        case Kind::Switch:
        case Kind::Group:
            return someValue >= 0.5 ? YString(u"On") : YString(u"Off");
        case Kind::Text:
            return text;
        default:
            return {};
    }
}

std::optional<double> YParameterInfo::ParseText(const YString& valueText) const {
    // Numbers outside the range are pulled to its nearest end, not refused; only text that can't
    // be read gives no value.
    const auto limit = [this](double found) { return std::clamp(found, minimum, maximum); };
    switch (kind) {
        case Kind::Real: {
            const std::optional<double> found = unit ? unit->read(valueText) : YReadNumber(valueText);
            return found && std::isfinite(*found) ? std::optional(limit(*found)) : std::nullopt;
        }
        case Kind::Integer: {
            const std::optional<double> found = YReadNumber(valueText);
            // Typed fractions are cut off, unlike in SetValue: "2.9" gives 2.
            return found ? std::optional(limit(std::trunc(*found))) : std::nullopt;
        }
        case Kind::Choice: {
            const auto found = std::ranges::find_if(choices, [&](auto choice) { return YSameName(choice, valueText); });
            return found == choices.end() ? std::nullopt : std::optional<double>(found - choices.begin());
        }
        case Kind::Switch:
        case Kind::Group:
            return YReadSwitch(valueText);
        default:
            return {};
    }
}

YString YParameterInfo::GetFullName() const { return YJoinWithDash(firstNamePart, secondNamePart); }

YString YParameterInfo::GetKey(bool forGroup) const {
    YString key = YString(u"parameter") + identifier;
    if (forGroup) {
        // "Gain 1" and "Gain 2" both become "parameterGain", so a preset stored from one group
        // finds its counterpart in the other.
        key.TrimLeftSpacesAndDigits();
        key.TrimRightSpacesAndDigits();
    }
    return key;
}

void YParameterInfo::Store(YXMLItem& item, bool forGroup) const {
    const YString key = GetKey(forGroup);
    if (kind == Kind::Text)
        item.SetAttribute(key, text);
    else if (kind == Kind::Choice)
        item.SetAttribute(key + u"Enum", GetTextOf(value));
    else if (kind == Kind::Real)
        item.SetAttributeDouble(key, value);
    else if (HasValue())
        item.SetAttributeInt(key, static_cast<int64_t>(value));
}

void YParameterInfo::Load(const YXMLItem& item, bool forGroup) {
    const YString key = GetKey(forGroup);
    if (kind == Kind::Text) {
        text = item.GetAttribute(key);
        return;
    }
    if (!HasValue())
        return;
    // A name that no longer exists gives the default. Without the name's attribute, a choice is
    // read as a number from the plain key, like the other kinds.
    if (const YString* choice = kind == Kind::Choice ? item.FindAttribute(key + u"Enum") : nullptr)
        value = ParseText(*choice).value_or(defaultValue);
    else
        SetValue(item.GetAttributeDouble(key, defaultValue));
}

void YParameterInfo::Randomize(bool force, double amount) {
    if (!HasValue() || kind == Kind::Text || (!force && !randomisable))
        return;
    // Doubles near 1 lie much further apart than this, so only an amount of exactly 1 counts.
    const bool anew = std::abs(amount - 1) < 1e-50;
    const double random = YRandom::Draw01();
    if (kind == Kind::Switch || kind == Kind::Group) {
        // A switch can't move a little: below 0.5 it stays as it is, from there on a coin is
        // tossed.
        if (amount >= 0.5)
            value = random >= 0.5;
        return;
    }
    if (kind == Kind::Real) {
        // The shift applies to the position, so it follows the scale: from 0.5 with amount 0.1 it
        // lands between 0.4 and 0.6. GetValueAt cuts off what goes beyond 0 or 1.
        const double position = anew ? random : GetPosition() + amount * (2 * random - 1);
        const double drawn = GetValueAt(position);
        SetValue(roundsWhenRandomised ? std::floor(drawn + 0.5) : drawn);
        committedValue = value;
        return;
    }
    // A choice's range counts indices, one more than the difference of its ends: for four, the
    // span is 4, and a draw of 0.99 gives floor(3.96) = 3.
    const double span = maximum - minimum + (kind == Kind::Choice ? 1 : 0);
    if (!anew)
        SetValue(value + amount * span * (2 * random - 1));
    else if (kind == Kind::Choice)
        value = std::min(std::floor(random * span), maximum);  // every choice equally often
    else
        SetValue(minimum + random * span);
}
