/*
 * Takes a fixed margin off the area that the layouts of a control share, without placing a control
 * itself. Arrange passes on the smaller area, and Measure books the margin as used. Both work with
 * the four widths that come from the constructor or LoadFromXml.
 */
#include "controls/YLayoutOccupyBorder.h"

#include "core/YException.h"
#include "io/YXMLItem.h"

void YLayoutOccupyBorder::Add(YControl&) {
    YRaise(YErrorCode::NotProvided, u"Service \"{0}\" is not implemented.",
           YTranslate(u"add control to occupy-space layout"));
}

// When the margins are larger than the area, right and bottom stop at the corner instead of
// crossing it.
YRect YLayoutOccupyBorder::Arrange(const YRect& area) {
    const YPoint corner = area.TopLeft() + YPoint{left_, top_};
    return {corner.x, corner.y, std::max(corner.x, area.right - right_), std::max(corner.y, area.bottom - bottom_)};
}

void YLayoutOccupyBorder::Measure(YLayoutNeeds& needs, YMeasure) {
    const YSize margin{left_ + right_, top_ + bottom_};
    needs.used = needs.used + margin;
    needs.required.width = std::max(0, std::max(needs.required.width, margin.width) - margin.width);
    needs.required.height = std::max(std::max(0, needs.required.height - margin.height), margin.height);
    needs.ClearSpares();
}

// All four are widths of margins, not coordinates; a missing attribute keeps the width from
// before.
void YLayoutOccupyBorder::LoadFromXml(const YXMLItem& item) {
    YLayout::LoadFromXml(item);
    left_ = static_cast<int>(item.GetAttributeInt(u"x1", left_));
    top_ = static_cast<int>(item.GetAttributeInt(u"y1", top_));
    right_ = static_cast<int>(item.GetAttributeInt(u"x2", right_));
    bottom_ = static_cast<int>(item.GetAttributeInt(u"y2", bottom_));
}
