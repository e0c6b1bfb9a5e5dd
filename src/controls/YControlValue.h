#pragma once

#include "controls/YControlContent.h"
#include "controls/YHeldValue.h"

// Shows a value, or the range between two, and lets the user change it. Every change by the user ends in PostNotify;
// Actualise shows what the value is now and tells nobody.
class YControlValue : public YControlContent {
public:
    YControlValue(YControl* parent, YString name, YHeldValue value = {}, YHeldValue maximum = {});

    YValue* GetValue() const { return value_.Get(); }      // null: nothing is shown
    YValue* GetMaximum() const { return maximum_.Get(); }  // null: a single value
    void SetValue(YHeldValue value);
    void SetMaximum(YHeldValue maximum);

    bool allowsMenu = true;
    bool allowsTyping = true;

    // What the user does.
    enum class End { Lower, Upper };  // of a range; a single value counts as the lower one
    void Step(int direction);
    void StepFine(int steps, End end = End::Lower);
    void SetNormalized(double position, End end = End::Lower);
    void ResetToDefault();
    void StepIndex(int step);  // from the last choice to the first
    bool HasChoices() const;
    void ShowChoiceMenu();
    void TypeIn(End end = End::Lower);

    using YControl::IsPressed;
    bool IsPressed() const;  // exactly as long as a hand drags the value
    void EndDrag();          // writes nothing, as when the value was loaded meanwhile; the hand has to press again

    void Actualise() override;
    YSize MeasureContent() override;
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    YControlLook GetLook() const override;
    YAxes GetAdaptFlags() const override { return {.x = true}; }
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;

protected:
    // A relative drag holds the pointer where it was pressed and counts how far the hand goes up. An absolute one takes
    // the value from the place of the pointer.
    enum class Drag { Relative, Absolute };
    bool IsDragging(Drag kind) const { return IsPressed() && drag_->kind == kind; }
    void StartDrag(Drag kind, const YSystemEvent& press, End end = End::Lower);
    void TrackRelativeDrag(const YSystemEvent& move, int stepsOfPixel, End end = End::Lower);
    void TrackAbsoluteDrag(double position);
    bool ProcessPull(const YSystemEvent& move);  // of a dial: four steps a pixel, one with Ctrl or the middle button
    bool ProcessDragRelease(const YSystemEvent& release);  // false when nothing was dragged: it is a click

    bool ProcessWheelAndKeys(const YSystemEvent& event, int stepsOfNotch, End end = End::Lower);
    YPoint PointOf(const YSystemEvent& event) const { return event.point - GetWindowPosition(); }
    bool IsTypingClick(YModifiers modifiers) const { return allowsTyping && modifiers.Shift(); }

    uint8_t barOpacity_ = 0;  // of a bar behind the text that is as long as the value is high

private:
    static YContentDataRef MakeContent(YString text);
    void ChangeByUser(const std::function<bool()>& change);  // under the lock; false: nothing changed
    YValue* ValueOf(End end) const { return end == End::Upper && maximum_ ? maximum_.Get() : value_.Get(); }
    End GetDraggedEnd(End asPressed) const;
    void PullFreely(int steps, End end);
    void OrderRange();
    void RestoreDragStart();
    bool ProcessKey(const YSystemEvent& event, End end);

    struct DragState {
        Drag kind;
        native::Button button;
        YPoint anchor;
        End end;           // that an absolute drag moves
        double lower = 0;  // at the press
        double upper = 0;
        int pulled = 0;          // pixels upwards, where the pointer goes back each time
        double beyond = 0;       // how far a hand that keeps the pointer has pulled past an end of the range
        bool isCrossed = false;  // one end was pulled over the other, so that they have changed places
        bool isOver = false;     // ended before the release
    };

    YHeldValue value_;
    YHeldValue maximum_;
    double shownLower_ = -1;  // positions
    double shownUpper_ = -1;
    std::optional<DragState> drag_;
    std::unique_ptr<YControl> popup_;  // the last menu or text window, also when it is closed
};
