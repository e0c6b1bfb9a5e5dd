/*
 * Decides which presets a look lists and what stands for each: its caption, or a picture made for
 * the control that shows it.
 */
#include "presets/editor/YPresetLook.h"

#include "presets/YPresetDocument.h"

bool YPresetLook::IsListed(const YXMLItem& preset) const {
    return YSameName(preset.GetName(), u"preset") && (!HasNames() || preset.HasAttribute(u"name")) &&
           (!isListed || isListed(preset));
}

YContentDataRef YPresetLook::GetContent(const YXMLItem& preset, const YControl& shownBy) const {
    return HasNames() ? YContentDataRef::FromText(YGetPresetCaption(preset)) : makePicture(preset, shownBy);
}
