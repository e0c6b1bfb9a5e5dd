/*
 * Measures and paints a control through its one content object, which does the real work with a
 * drawer lent by the style's renderer. Measuring and painting ask GetContent, so an override of it
 * decides what is shown, whatever is stored here.
 */
#include "controls/YControlContent.h"

#include "controls/YRenderer.h"
#include "style/YStyle.h"

YControlContent::YControlContent(YControl* parent, YString name, YContentDataRef content)
    : YControl(parent, std::move(name)), content_(std::move(content)) {}

YContentDataRef YControlContent::GetContent() const {
    const YWindowReader lock(*this);
    return content_;
}

void YControlContent::SetContent(YContentDataRef content) {
    const YWindowWriter lock(*this);
    content_ = std::move(content);
    // The hook gets the stored content by reference, so an override can still change it before the
    // repaint.
    OnContentChanged(content_);
    Invalidate();
}

// A plastic control can trade width for height, so it reports the least width it can do with;
// others report the natural size.
YSize YControlContent::MeasureContent() {
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    const YContentDataRef content = GetContent();
    return placing.isPlastic ? YSize{content->GetMinimalWidth(*drawer), content->GetNaturalHeight(*drawer)}
                             : content->GetNaturalSize(*drawer);
}

// Takes the length along the other axis: a height gives a width, a width gives a height.
int YControlContent::ComputePlasticSize(YAxis axis, int otherLength) {
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    const YContentDataRef content = GetContent();
    return axis == YAxis::X ? content->GetWidthForHeight(*drawer, otherLength)
                            : content->GetSizeForWidth(*drawer, otherLength).height;
}

void YControlContent::PaintBackground(YDrawer& drawer) {
    if (!options.invertedLook)
        return YControl::PaintBackground(drawer);
    const YColor shape = drawer.GetColor(YStdColor::Shape);
    drawer.FillRoundRectangle(GetRect(), drawer.ScaleX(kYCornerRadius),
                              shape.Inverted().Faded(drawer.GetStateMetric()));
}

void YControlContent::Paint(YDrawer& drawer) { GetContent()->Paint(drawer, GetContentRect()); }

void YControlContent::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    const YWindowWriter lock(*this);
    content_.Edit().LoadFromXml(item);
}
