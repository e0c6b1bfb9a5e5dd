/*
 * Turns the attributes of one XML element into the state of one control. Small readers fetch each
 * value and take the present one as the fallback; LoadFromXml runs through them, passing some
 * results to setters and writing others straight into fields. Placing goes to the control itself,
 * window options to the window, and the client role to the parent, so the control must already
 * stand in its tree.
 */
#include "controls/YControl.h"

// What elements of layout documents tell about every control. What they don't mention stays as it is.

namespace {

// The present value goes in as 1 or 0 and comes back unchanged when the attribute is missing; 2 or
// -1 also count as true.
void Read(const YXMLItem& item, std::u16string_view name, bool& value) {
    value = item.GetAttributeInt(name, value) != 0;
}

void Read(const YXMLItem& item, std::u16string_view name, int& value) {
    value = static_cast<int>(item.GetAttributeInt(name, value));
}

// Returns the value instead of storing it, so that a setter can take it. Text is parsed only when
// the attribute exists.
template <YNamedEnum E>
E Read(const YXMLItem& item, std::u16string_view name, E present) {
    const YString* text = item.FindAttribute(name);
    return text ? YEnumParse<E>(*text) : present;
}

// Works on a copy: the field keeps its old value until the setter gets the new one.
bool ReadFlag(const YXMLItem& item, std::u16string_view name, bool present) {
    Read(item, name, present);
    return present;
}

void ReadPlacing(const YXMLItem& item, YPlacing& placing) {
    Read(item, u"minclientsizex", placing.minimalClientSize.width);
    Read(item, u"minclientsizey", placing.minimalClientSize.height);
    Read(item, u"autodetectminimalsize", placing.measuresItself);
    Read(item, u"overlaycontrol", placing.isOverlay);
    Read(item, u"adaptsize", placing.adaptsToContent);
    Read(item, u"plastic", placing.isPlastic);
    Read(item, u"plasticadaptsize", placing.fitsAspect);
    Read(item, u"layoutratiox", placing.ratio.width);
    Read(item, u"layoutratioy", placing.ratio.height);
    Read(item, u"layoutborderx", placing.border.width);
    Read(item, u"layoutbordery", placing.border.height);
    if (const YString* alignment = item.FindAttribute(u"layoutplacement"))
        placing.alignment = YParseAlignment(*alignment);
}

void ReadWindowOptions(const YXMLItem& item, YWindowOptions& options) {
    Read(item, u"closeonescape", options.closesOnEscape);
    Read(item, u"movetoscreencenter", options.centred);
    Read(item, u"autosavestate", options.savesFile);
    Read(item, u"savewindowpos", options.savesPosition);
    Read(item, u"savewindowsize", options.savesSize);
}

}  // namespace

void YControl::LoadFromXml(const YXMLItem& item) {
    SetName(item.GetAttribute(u"id", name_));
    SetVisible(ReadFlag(item, u"visible", isVisible_));
    SetControlType(Read(item, u"controltype", controlType_));
    SetEnabled(ReadFlag(item, u"enabled", isEnabled_));
    SetFont(Read(item, u"font", font_));
    Read(item, u"tabstop", options.tabStop);
    // Each axis stands alone: with a size of 200 by 50, sizex="300" by itself gives 300 by 50.
    // Nothing is scaled or laid out here.
    Read(item, u"posx", position_.x);
    Read(item, u"posy", position_.y);
    Read(item, u"sizex", size_.width);
    Read(item, u"sizey", size_.height);
    ReadPlacing(item, placing);
    Read(item, u"collapsable", isCollapsable_);
    SetCollapsed(ReadFlag(item, u"collapsed", isCollapsed_));
    // Absence or 0 leaves the parent's client control as it is.
    if (parent_ && ReadFlag(item, u"clientlayout", false))
        parent_->SetClientControl(this);

    if (const YString* caption = item.FindAttribute(u"caption"))
        SetCaption(*caption, YCaptionType::Normal);
    // Must follow the caption, which sets the type to Normal and would overwrite the one given
    // here.
    if (item.HasAttribute(u"captiontype"))
        SetCaptionType(Read(item, u"captiontype", captionType_));
    if (ReadFlag(item, u"showhelp", true)) {
        YCaptionButtons buttons = captionButtons_;
        buttons.help = true;
        SetCaptionButtons(buttons);
    }
    SetHelp(item.GetAttribute(u"help", help_));
    Read(item, u"useparenthelp", options.usesParentHelp);
    Read(item, u"enablesavestate", options.savesState);
    Read(item, u"savesubcontrolstate", options.savesChildren);
    // These options belong to the window, so the attributes on a child's element don't touch them.
    if (!parent_)
        ReadWindowOptions(item, GetWindowOptions());
}
