/*
 * Pairs a function that shows a value with one that reads it back; the time units put a word in
 * place of values next to nothing.
 */
#include "plugin/YParameterUnits.h"

#include "core/YStringFormatRef.h"

namespace {

constexpr double kNextToNothing = 0.00001;

template <const auto& kName>
YString ShowTimeOr(double seconds) {
    return seconds <= kNextToNothing ? YString(kName) : YUnit::TimeMs.show(seconds);
}

template <const auto& kName>
std::optional<double> ReadTimeOr(const YString& text) {
    // The word reads back as exactly 0, even if a tiny time such as 0.000005 was shown by it.
    return YSameName(text, kName) ? std::optional(0.0) : YUnit::TimeMs.read(text);
}

constexpr char16_t kPeak[] = u"Peak";
constexpr char16_t kDisabled[] = u"Disabled";

}  // namespace

const YUnit YParameterUnits::GainDecibels{[](double dB) { return YFormat(u"{+0.2} dB", dB); }, YReadNumber};
const YUnit YParameterUnits::TimeOrPeak{ShowTimeOr<kPeak>, ReadTimeOr<kPeak>};
const YUnit YParameterUnits::TimeOrDisabled{ShowTimeOr<kDisabled>, ReadTimeOr<kDisabled>};
