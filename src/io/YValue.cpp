/*
 * Holds what all values share: loading from XML, reading typed text and converting between an
 * index and a position from 0 to 1. Text and loaded values pass through Clamp before control
 * returns.
 */
#include "io/YValue.h"

#include <cmath>

void YStorable::LoadXml(const YXMLItem& item) {
    if (const YString* text = item.FindAttribute(id_))
        SetStoredText(*text);
    else
        ResetToDefault();
}

bool YValue::SetText(const YString& text) { return text != GetText() && ReadText(text); }

bool YValue::ReadText(const YString& text) {
    // A hook does not report what it did, so its text counts as a change.
    bool changed = true;
    if (textHook_)
        textHook_(text);
    else
        changed = ParseText(text);
    Clamp();
    return changed;
}

int YValue::GetIndex() const {
    const int last = GetStepCount() - 1;
    return last > 0 ? static_cast<int>(std::floor(GetNormalized() * last + 0.5)) : 0;
}

double YValue::PositionOf(int index) const {
    // Five steps have four gaps, so index 1 lies at 0.25.
    const int last = GetStepCount() - 1;
    return last > 0 ? static_cast<double>(index) / last : 0;
}

void YValue::ReadSettingsXml(const YXMLItem& item) {
    if (const YString* id = item.FindAttribute(u"id"))
        SetId(*id);
}

void YValue::LoadXml(const YXMLItem& item) {
    YStorable::LoadXml(item);
    Clamp();
}
