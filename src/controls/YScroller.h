#pragma once

#include "controls/YPanel.h"
#include "controls/YScrollBar.h"
#include "controls/YWheelHold.h"

// A view of something that may be larger than it. Whoever fills it puts controls and layouts into its container.
class YScroller : public YControl {
public:
    // The user scrolls along those axes; along the others the scroller is as long as its content.
    YScroller(YControl* parent, YString name, YAxes scrolls = {true, true}, YControlType type = YControlType::Panel);

    YContainer& GetContainer() const { return container_; }
    YScrollBar& GetBar(YAxis axis) const { return axis == YAxis::X ? horizontal_ : vertical_; }
    void ScrollIntoView(const YControl& control);  // something in the container
    // Asks for no more room than this, and has bars only where the content needs more. Answers whether that is new.
    bool FitInto(YSize room);

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override;
    void UpdateVisibleRect() override;
    void Actualise() override;
    void OnFocusEntered(YControl& focused) override;
    bool PreviewSystemEvent(YControl* next, const YSystemEvent& event) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    int GetContentLength(YAxis axis, YSize view) const;

    YScrollBar& horizontal_;
    YScrollBar& vertical_;
    YContainer& container_;
    YWheelHold wheel_;
};
