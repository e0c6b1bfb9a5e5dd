#pragma once

#include "core/YLock.h"
#include "graphs/YStepArray.h"
#include "graphs/editor/YEnvelopeView.h"
#include "graphs/editor/YGraphEditor.h"

class YEnvelopeGraphMenu;
class YStepSequencerEditor;

// Shows a drawn curve in a graph editor and lets the user change it: points, the curvature between them and their
// smoothing, or the whole curve by hand.
//
// The curve may belong to somebody else and be read by the audio thread. Whoever shares it shares its lock, too. Others
// may change it at any time: what is dragged is known by its index, and a drag ends without a change when the curve has
// got another number of points meanwhile.
class YEnvelopeGraph : public YGraphWithRanges<YGraph> {
public:
    YEnvelopeGraph();
    ~YEnvelopeGraph() override;

    // Null: an empty curve of its own.
    void SetEnvelope(YEnvelope* envelope, YLock* dataLock = nullptr);
    YEnvelope CopyEnvelope() const;

    // Posted after every change by the user.
    YEvent<YOnNotifyParams> onChange;
    bool notifiesAtOnce = true;  // else when the button is released

    // Plain data, set up by the owner.
    std::optional<YGraphRanges> shownRanges;  // a part of the curve's own ranges, to which the mouse is limited
    int minimumPoints = 0;                    // a double click deletes no more
    int maximumPoints = INT32_MAX;
    std::function<YString(const YEnvelope::Point&)> pointText;  // while it is dragged; none: that of the editor
    // How the owner goes from point to point, if not as the curve itself.
    std::function<YEnvelopeLine(const YEnvelope&)> makeLine;
    double lineWidth = 1;   // pixels before scaling
    int fillOpacity = 100;  // of 255; 0: the area isn't filled
    double fillBase = 0;    // the area reaches from the curve to this value

    bool IsDragging() const { return IsHeld() && drag_.kind != Drag::Kind::Over; }
    void EndDrag();  // without a change, because the curve became another one; the hand has to press again

    // Changes the curve under its lock and puts its points in order; then repaints and notifies, unless the change
    // answers that there was none.
    void Edit(YGraphEditor& editor, const std::function<bool(YEnvelope&)>& change);

    // Edits by places in the editor.
    void InsertPoint(YGraphEditor& editor, YPoint place);
    void DrawStroke(YGraphEditor& editor, YPoint place, int previousX);     // the curve passes there
    void DeleteColumns(YGraphEditor& editor, YPoint place, int previousX);  // all free points between the two

    // Opens a window over the editor. Its steps take the place of all points when the user accepts them.
    void ShowStepSequencer(YGraphEditor& editor);

    // Presets of curves; see YPresetManagerT.
    void StorePresetSettings(YXMLItem& preset) const;
    void LoadPresetSettings(const YXMLItem& preset);

    YGraphRanges GetRanges() const override;
    YGraphUnits GetUnits() const override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleMouse(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> HitTest(const YGraphEditor& editor, YPoint point) const override;
    void GetHelpText(YXMLItem& item) const override;
    bool SaveState(YXMLItem& item) const override;  // of a curve of its own; others are stored by their owners
    void LoadState(const YXMLItem& item) override;

private:
    using Point = YEnvelope::Point;
    // What the hand does from a press to the release of that button.
    struct Drag {
        enum class Kind {
            None,
            Rectangle,
            Point,
            Selection,
            Curvature,
            Segment,
            SmoothingLeft,
            SmoothingRight,
            Drawing,  // a stroke by hand
            Deleting,
            Over  // ended before the release
        };
        Kind kind = Kind::None;
        native::Button button = native::Button::Left;
        int index = -1;             // of the held point, or of the one where the segment begins
        Kind clicked = Kind::None;  // by a second press; the release deletes it or sets it back, unless it is pulled
        YPointF from;               // corners of the selected rectangle, in values
        YPointF to;

        // Each step begins anew from the points as the hand found them, so what a limit has cut comes back.
        void Begin(const std::vector<Point>& points, YPoint place);
        std::vector<Point> found;
        int foundIndex = -1;
        YPoint foundAt;          // where the mouse was
        YPointF moved;           // how far the held point went from there
        std::vector<Point> now;  // as the last step left them, unless others have changed the curve since
    };

    bool IsHeld() const { return drag_.kind != Drag::Kind::None; }  // also by a button whose drag is over
    YEnvelopeView TakeView(const YGraphEditor& editor) const;
    YEnvelopeView MakeView(const YGraphEditor& editor, YEnvelope envelope) const;
    YPointF ToValues(const YGraphEditor& editor, YPoint place, bool snaps) const;  // inside the ranges
    bool Change(const std::function<bool(YEnvelope&)>& change);                    // by the user, under the lock
    void ShowChange(YGraphEditor& editor);
    void NotifyChange();
    void TakeSteps();

    // YEnvelopeGraphPaint.cpp
    void PaintCurve(const YGraphEditor& editor, YDrawer& drawer, const YEnvelopeView& view, YColor color) const;
    void PaintPoints(const YGraphEditor& editor, YDrawer& drawer, const YEnvelopeView& view, YColor color) const;
    void PaintHandles(const YGraphEditor& editor, YDrawer& drawer, const YEnvelopeView& view, YColor color) const;
    void PaintSelection(const YGraphEditor& editor, YDrawer& drawer) const;
    YString GetDragText(const YGraphEditor& editor, const YEnvelope& envelope) const;

    // YEnvelopeGraphInput.cpp
    bool IsWithinReach(const YGraphEditor& editor, YPoint place, YModifiers keys) const;
    Drag FindDrag(const YEnvelopeView& view, YPoint place) const;  // that a press there begins
    bool Press(YGraphEditor& editor, const YSystemEvent& event);
    void PressAgain(YGraphEditor& editor, const YEnvelopeView& view, YPoint place, bool draws);  // of a double click
    void DoubleClick(YGraphEditor& editor, const Drag& held);                                    // its release
    void AddPoint(YGraphEditor& editor, YPoint place);
    bool Release(YGraphEditor& editor, const YSystemEvent& event);
    bool Move(YGraphEditor& editor, const YSystemEvent& event);
    bool TurnWheel(YGraphEditor& editor, const YSystemEvent& event);
    bool PressKey(YGraphEditor& editor, const YSystemEvent& event);
    void UndoDrag(YGraphEditor& editor);
    void Select(YGraphEditor& editor, const std::function<void(YEnvelope&)>& select);
    void SelectRectangle(YGraphEditor& editor, const Drag& drag, bool adds);
    void ShowPointMenu(YGraphEditor& editor, YPoint place);

    // YEnvelopeGraphEdit.cpp. Those with a curve run under its lock.
    void DragTo(YGraphEditor& editor, const YSystemEvent& event);
    YPointF GetFineWay(const YGraphEditor& editor, YPoint place) const;  // from the last place
    void DragPoints(const YGraphEditor& editor, YEnvelope& envelope, const YSystemEvent& event);
    void DragCurvature(YEnvelope& envelope, YPoint place) const;
    void DragSegment(const YGraphEditor& editor, YEnvelope& envelope, const YSystemEvent& event);
    static void MoveSegment(YEnvelope& envelope, int index, double up);
    double FindWayOfSegment(const YGraphEditor& editor, const YEnvelope& envelope, YPoint place) const;
    void DragSmoothing(YEnvelope& envelope, YPoint place) const;
    // Answers its index, or -1 when there are enough points. A stroke tells its direction.
    int Insert(const YGraphEditor& editor, YEnvelope& envelope, YPoint place, int direction) const;

    YEnvelope own_;
    YEnvelope* envelope_ = &own_;
    YLock* dataLock_ = nullptr;
    Drag drag_;
    YPoint last_;                // where the mouse was
    std::vector<Point> before_;  // what Escape brings back: as the press found them, or as others changed them since
    std::vector<Point> left_;    // as the user's last change left them
    bool isChangePending_ = false;
    std::unique_ptr<YEnvelopeGraphMenu> menu_;
    YStepArray steps_;  // from -1 at the bottom of what is shown to 1 at its top
    std::unique_ptr<YStepSequencerEditor> stepEditor_;
};
