/*
 * Maps names, positions and layout settings to an index, and passes it through Choose, which
 * limits it and writes only if it differs.
 */
#include "io/YValueChoice.h"

#include <cmath>

void YValueChoice::Start() {
    Clamp();
    default_ = GetChoice();
}

bool YValueChoice::Choose(int index) {
    const int old = GetChoice();
    // In this order an empty list gives 0, where std::clamp would demand a lower limit that is not
    // above the upper one.
    index = std::max(std::min(index, GetStepCount() - 1), 0);
    if (index == old)
        return false;
    SetChoice(index);
    return true;
}

int YValueChoice::IndexOf(std::u16string_view text) const {
    // Of equal names the first one wins.
    for (int i = 0; i < GetStepCount(); i++)
        if (YSameName(GetTextForIndex(i), text))
            return i;
    return -1;
}

bool YValueChoice::ParseText(const YString& text) {
    const int index = IndexOf(text);
    return index >= 0 && Choose(index);
}

double YValueChoice::GetNormalized() const {
    const int last = GetStepCount() - 1;
    return last > 0 ? static_cast<double>(GetChoice()) / last : 0;
}

int YValueChoice::IndexAt(double position) const {
    // With three names, 0.6 gives 1.2 + 0.5, cut to index 1.
    return position > 0 ? static_cast<int>(std::min(position, 1.0) * (GetStepCount() - 1) + 0.5) : 0;
}

void YValueChoice::ReadSettingsXml(const YXMLItem& item) {
    YValue::ReadSettingsXml(item);
    const auto read = [&](std::u16string_view name) {
        const YString* text = item.FindAttribute(name);
        return text ? IndexOf(*text) : -1;
    };
    const int value = read(u"value");
    const int fallback = read(u"default");
    // Either setting stands in for the other when it is missing; with neither, the default stays
    // as it was.
    if (fallback >= 0 || value >= 0)
        default_ = fallback >= 0 ? fallback : value;
    Choose(value >= 0 ? value : fallback >= 0 ? fallback : GetChoice());
}
