/*
 * Keeps a number within limits and feeds it from typed text, stored text, attributes, normalized
 * positions and steps. All these inputs end in Set, which applies Limit, writes through value_ and
 * tells whether anything changed; a false answer from ParseText thus means unreadable text or the
 * same value. Integers are computed in 128 bits and floating types in double before they are
 * brought back to T. A bound variable can change without Set, so what is read from it may lie
 * outside the limits until Clamp runs.
 */
#include "io/YValueNumber.h"

#include <cmath>
#include <limits>

#include "core/YStringScanRef.h"

namespace {

// Wide enough that no sum of values and steps leaves it.
template <class T>
using Wide = std::conditional_t<std::is_integral_v<T>, __int128, double>;

// Limits the value to what T can hold before the cast, so 40000 becomes 32767 for a short instead
// of wrapping round. A NaN passes through both comparisons and is left to Limit.
template <class T>
T Narrow(Wide<T> value) {
    constexpr Wide<T> kLowest = std::numeric_limits<T>::lowest();
    constexpr Wide<T> kHighest = std::numeric_limits<T>::max();
    return static_cast<T>(std::max(std::min(value, kHighest), kLowest));
}

template <class T>
std::optional<T> ReadHexadecimal(const YString& text) {
    int length = 0;
    const int64_t number = text.ToInt64(16, &length);
    // A length of 0 means that no digit was read, which keeps unreadable text apart from a real
    // zero.
    return length > 0 ? std::optional(Narrow<T>(static_cast<Wide<T>>(number))) : std::nullopt;
}

template <class T>
std::optional<T> ReadPlain(const YString& text) {
    const auto number = YReadNumber(text);
    if (!number)
        return {};
    if constexpr (std::is_integral_v<T>) {
        constexpr double kExact = 9007199254740992;  // beyond it a double would round the integer
        const YString digits = text.TrimmedCopy();
        // Smaller numbers go through the double and lose their fraction, so 3.7 becomes 3; larger
        // ones are read again from the text as an integer.
        return Narrow<T>(std::abs(*number) < kExact ? static_cast<int64_t>(*number) : digits.ToInt64());
    } else {
        return Narrow<T>(*number);
    }
}

}  // namespace

template <class T>
YValueNumber<T>::YValueNumber(YValueRef<T> value, T minimum, T maximum, const YUnit* unit)
    : value_(std::move(value)), minimum_(minimum), maximum_(maximum), default_(value_.Get()), unit_(unit) {
    // For 0 to 100 an int gets 0.1, cut to 0 and raised to 1 below, and a coarse step of 10; a
    // double keeps 0.1 and gets 1. An empty or inverted range ends with a fine step of 1, too.
    fineStep_ = static_cast<T>((static_cast<double>(maximum) - static_cast<double>(minimum)) * 0.001);
    if (!(fineStep_ > 0))
        fineStep_ = 1;
    coarseStep_ = Narrow<T>(Wide<T>(fineStep_) * 10);
    // During construction virtual calls stay in this class, so a derived Limit is not applied yet.
    // The default was taken before this and may lie outside the range; ResetToDefault limits it
    // through Set.
    YValueNumber::Clamp();
}

template <class T>
bool YValueNumber<T>::Set(T value) {
    const T limited = Limit(value);
    // A NaN in a bound variable equals nothing, so Clamp gets past this test and replaces it with
    // the minimum.
    if (limited == Get())
        return false;
    value_.Set(limited);
    return true;
}

template <class T>
T YValueNumber<T>::Limit(T value) const {
    if (value != value)  // a bound variable may hold what is no number
        return minimum_;
    return std::max(std::min(value, maximum_), minimum_);
}

template <class T>
void YValueNumber<T>::SetSteps(T fine, T coarse) {
    fineStep_ = fine;
    coarseStep_ = coarse;
}

template <class T>
void YValueNumber<T>::SetTemplate(const YString& format) {
    try {
        // A trial with zero: if it throws, template_ has not been touched.
        YFormat(format, T());
        template_ = format;
    } catch (const YException&) {
        // Formats come from layout files; the former one beats an editor that doesn't open.
    }
}

template <class T>
YString YValueNumber<T>::Show(T value) const {
    return unit_ ? unit_->show(static_cast<double>(value)) : YFormat(template_, value);
}

template <class T>
const YCharFilter& YValueNumber<T>::GetCharFilter() const {
    if (unit_)
        return YCharFilter::AllFilter;  // "12.5 kHz" and "30% left" can be typed, too
    return std::is_integral_v<T> ? YCharFilter::IntegerFilter : YCharFilter::FloatFilter;
}

template <class T>
bool YValueNumber<T>::ParseText(const YString& text) {
    if (unit_) {
        constexpr double kHuge = 1e30;  // fits into the wide integer
        const auto value = unit_->read(text);
        // Three limits in turn: the clamp keeps the cast within 128 bits, Narrow keeps the number
        // within T, and Set keeps it within the range.
        return value && Set(Narrow<T>(static_cast<Wide<T>>(std::clamp(*value, -kHuge, kHuge))));
    }
    YString number;
    YStringScanRef scan(template_.TrimmedCopy(), text.TrimmedCopy());
    const bool isHexadecimal = std::is_integral_v<T> && scan.IsHexadecimal();
    scan.ReadString(number);
    const auto value = isHexadecimal ? ReadHexadecimal<T>(number) : ReadPlain<T>(number);
    return value && Set(*value);
}

template <class T>
YString YValueNumber<T>::GetStoredText() const {
    if constexpr (std::is_integral_v<T>)
        return YString::FromInteger(Get());
    else
        return YString::FromDouble(Get(), 6);
}

template <class T>
void YValueNumber<T>::SetStoredText(const YString& text) {
    Set(ReadPlain<T>(text).value_or(default_));
}

template <class T>
void YValueNumber<T>::SaveXml(YXMLItem& item) const {
    if constexpr (std::is_integral_v<T>)
        item.SetAttributeInt(GetId(), Get());
    else if constexpr (std::is_same_v<T, float>)
        item.SetAttributeFloat(GetId(), Get());
    else
        item.SetAttributeDouble(GetId(), Get());
}

template <class T>
void YValueNumber<T>::ReadSettingsXml(const YXMLItem& item) {
    YValue::ReadSettingsXml(item);
    const auto read = [&](std::u16string_view name) {
        const YString* text = item.FindAttribute(name);
        return text ? ReadPlain<T>(*text) : std::nullopt;
    };
    // The limits come first because the Set at the end works with them. A missing or unreadable
    // attribute leaves the former setting.
    minimum_ = read(u"min").value_or(minimum_);
    maximum_ = read(u"max").value_or(maximum_);
    const auto value = read(u"value");
    // A value without a default becomes the default as well: value 5 alone gives 5 for both.
    default_ = read(u"default").value_or(value.value_or(default_));
    fineStep_ = read(u"inc").value_or(fineStep_);
    // Without "maxinc", a fine step of 20 lifts a former coarse step of 10 to 20; otherwise Step
    // would be capped below one fine step.
    coarseStep_ = read(u"maxinc").value_or(std::max(coarseStep_, fineStep_));
    if (const YString* format = item.FindAttribute(u"format"))
        SetTemplate(*format);
    Set(value.value_or(item.HasAttribute(u"default") ? default_ : Get()));
}

template <class T>
T YValueNumber<T>::AtNormalized(double position) const {
    const double range = static_cast<double>(Wide<T>(maximum_) - minimum_);
    // Adding 0.5 before the cut rounds to the nearest integer: in 0 to 10, position 0.26 gives 3.1
    // and so 3. The position is not clamped here; SetNormalized does that before it calls.
    if constexpr (std::is_integral_v<T>)
        return Narrow<T>(minimum_ + static_cast<Wide<T>>(range * position + 0.5));
    else
        return static_cast<T>(minimum_ + range * position);
}

template <class T>
double YValueNumber<T>::GetNormalized() const {
    const double range = static_cast<double>(Wide<T>(maximum_) - minimum_);
    const double distance = static_cast<double>(Wide<T>(Get()) - minimum_);
    // An empty range gives 0 instead of a division by zero.
    return range > 0 ? std::clamp(distance / range, 0.0, 1.0) : 0;
}

template <class T>
bool YValueNumber<T>::SetNormalized(double position) {
    return std::isfinite(position) && Set(AtNormalized(std::clamp(position, 0.0, 1.0)));
}

template <class T>
int YValueNumber<T>::GetStepCount() const {
    // Both ends count, so 0 to 100 has 101 steps. The full range of int would have 4294967296 and
    // is cut to 2147483647.
    if constexpr (std::is_integral_v<T>)
        return Narrow<int>(Wide<T>(maximum_) - minimum_ + 1);
    else
        return 0;
}

template <class T>
bool YValueNumber<T>::MoveBy(T step, int count) {
    return Set(Narrow<T>(Get() + static_cast<Wide<T>>(step) * count));
}

template <class T>
bool YValueNumber<T>::Step(int direction, int exponent) {
    // With the exponent capped at 62, the product with an int64_t step still fits into 128 bits.
    // Fine step 1 and coarse step 10 give 1, 2, 4, 8 and then 10 for exponents from 0 up.
    const auto factor = static_cast<Wide<T>>(std::ldexp(1.0, std::min(exponent, 62)));
    return MoveBy(Narrow<T>(std::min<Wide<T>>(fineStep_ * factor, coarseStep_)), direction);
}

template <class T>
bool YValueNumber<T>::StepFine(int count) {
    if (std::is_integral_v<T> && count != 0)  // four notches for each further step: integers have few
        count = (count < 0 ? -1 : 1) * std::max(std::abs(count) / 4, 1);
    return MoveBy(fineStep_, count);
}

template <class T>
double YValueNumber<T>::GetFineShare() const {
    const double range = static_cast<double>(Wide<T>(maximum_) - minimum_);
    return range > 0 && !std::is_integral_v<T> ? static_cast<double>(fineStep_) / range : 0;
}

// The members are defined in this source file, so a further T needs its own line here to link.
template class YValueNumber<double>;
template class YValueNumber<float>;
template class YValueNumber<int>;
template class YValueNumber<int64_t>;
template class YValueNumber<short>;
