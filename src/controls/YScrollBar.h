#pragma once

#include "controls/YControl.h"
#include "controls/YLayoutSide.h"

// Shows which part of something long is in view, and moves it. It counts in whole values, such as rows or pixels; the
// user's changes are told by onNotify.
class YScrollBar : public YControl {
public:
    struct Range {
        int minimum = 0;
        int maximum = 100;  // the last value
        int page = 10;      // values in view at once
        bool operator==(const Range&) const = default;
    };

    YScrollBar(YControl* parent, YString name, YAxis axis);
    // At the right or the bottom edge of what it scrolls, named "vscrollbar" or "hscrollbar".
    static YScrollBar& AddTo(YControl& owner, YAxis axis);

    int step = 1;  // of an arrow, an arrow key and a notch of the wheel

    YAxis GetAxis() const { return GetControlType() == YControlType::HScrollBar ? YAxis::X : YAxis::Y; }
    void SetAxis(YAxis axis);

    int GetPosition() const { return position_; }  // the first value in view
    const Range& GetRange() const { return range_; }
    // The page is cut to the range, and the position to what leaves a whole page. Disabled when nothing is hidden.
    void SetRange(const Range& range, int position);
    void Deactivate() { SetRange({0, 100, 101}, 0); }  // everything is in view

    // With notify, a new position raises onNotify, as when the user scrolls.
    void SetPosition(int64_t position, bool notify = false);
    void StepBy(int64_t steps, bool notify = false) { SetPosition(position_ + steps * step, notify); }
    void PageBy(int64_t pages, bool notify = false) { SetPosition(position_ + pages * range_.page, notify); }

    YControlLook GetLook() const override { return {.thumb = GetThumb()}; }
    YPointerShape GetCursorAt(YPoint point) const override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    int GetLength() const { return GetSize()[GetAxis()]; }
    int GetArrow() const;
    // In pixels along the bar. While the position goes from the first to the last one, the thumb goes all its way.
    double GetThumbLength() const;
    double GetThumbWay() const;
    double GetThumbStart() const;
    YSpan GetThumb() const;      // as it is painted
    int64_t CountSteps() const;  // from the first position to the last one
    int FitPosition(int64_t position) const;
    int GetPlaceAlong(YPoint point) const;
    void Hold(const YSystemEvent& event);  // a press, its release and every move between them
    void DragTo(int place);
    std::optional<int64_t> GetPositionByKey(int key) const;

    Range range_;
    int position_ = 0;
    std::optional<double> grabbed_;  // where the pointer holds the thumb, in pixels from its start
};

// An edge for scroll bars, and for what stands beside them. It is closer to the content than other layouts.
class YScrollBarLayout : public YLayoutSide {
public:
    using YLayoutSide::YLayoutSide;
    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;

private:
    void TakeSpaceFromStyle();
};
