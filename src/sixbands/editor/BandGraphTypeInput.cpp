/*
 * Turns mouse events into changes of the bands. A press stores what Find has hit in drag_, moves
 * go to DragPoint or DragWidth, and the release or a lost one ends in EndDrag. As long as
 * something is held, focusBand names its band, which lets the equalizer play it alone. The right
 * button keeps its own press in rightPress_ and acts when it is released. Bands are changed by
 * number through the shared equalizer, never through a pointer that is kept.
 */
#include <cmath>

#include "graphs/editor/YGraphEditor.h"
#include "sixbands/editor/BandGraphType.h"

// What the user's hand means.

using BandGraph = YEqualizerBase::BandGraphType;
using Kind = YSystemEvent::Kind;

std::optional<YStdCursor> BandGraph::HitTest(const YGraphEditor& editor, YPoint point) const {
    // During a drag the cursor follows what is held, not what lies below the pointer. Alt then
    // keeps Y still, so it must not end the test early.
    const bool isDragging = drag_.part != Hit::Part::Nothing;
    if (!isDragging && editor.GetKeyboardModifiers().Alt())
        return {};  // the editor zooms
    switch (isDragging ? drag_.part : Find(editor, point).part) {
        case Hit::Part::Point:
            return YStdCursor::Move;
        case Hit::Part::Width:
            return isDragging ? YStdCursor::Hollow : YStdCursor::ArrowLR;
        default:
            return {};
    }
}

bool BandGraph::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    switch (event.kind) {
        case Kind::LeftDown:
            StartDrag(editor, Find(editor, event.point), event.point);
            return drag_.part != Hit::Part::Nothing;
        case Kind::LeftDoubleClick:
            return PressAgain(editor, event.point);
        case Kind::MouseMove:
            return Move(editor, event);
        case Kind::LeftUp: {
            // Noted first, as EndDrag clears drag_. DoubleClick has to run before EndDrag for the
            // same reason.
            const bool wasDragging = drag_.part != Hit::Part::Nothing;
            if (drag_.isClickedTwice && !editor.HasPulled())
                DoubleClick();
            EndDrag();
            editor.Invalidate();  // the readout goes
            return wasDragging;
        }
        case Kind::RightDown:
            // Nothing happens yet: ReleaseRight compares this with what lies under the pointer at
            // the release.
            rightPress_ = Find(editor, event.point);
            return rightPress_.part != Hit::Part::Nothing;
        case Kind::RightUp:
            return ReleaseRight(editor, event.point);
        case Kind::MouseWheel:
            return TurnWheel(editor, event);
        default:
            return false;
    }
}

// Points lie over bars, and bands that are on over those that are off.
BandGraph::Hit BandGraph::Find(const YGraphEditor& editor, YPoint place) const {
    constexpr int kReachOfBar = 50;  // pixels before scaling
    if (!editor.GetPlot().Contains(place))
        return {};
    const std::vector<YBandPoint> bands = equalizer_.CopyBands();
    const int reach = editor.ScaleX(kRadius);
    Hit hit;
    for (int i = 0; i < static_cast<int>(bands.size()); i++) {
        const YPoint distance = place - GetPlace(bands[i]);
        // Points and bars share this limit in height, so a bar can be grabbed well above and below
        // its thin line.
        if (std::abs(distance.y) > reach)
            continue;
        if (std::abs(distance.x) <= reach) {
            // A band that is off is only remembered, and the search goes on for one that is on. If
            // there is none, the last one found stays. A point also replaces a bar found before
            // it.
            hit = {Hit::Part::Point, i};
            if (bands[i].enabled)
                return hit;
        } else if (hit.part == Hit::Part::Nothing && bands[i].enabled && bands[i].HasWidth() &&
                   std::abs(distance.x) <= reach + editor.ScaleX(kReachOfBar)) {
            // At scale 1 the bar is hit from 8 to 57 pixels beside the middle, however short it is
            // drawn.
            hit = {Hit::Part::Width, i, distance.x < 0 ? -1 : 1};
        }
    }
    return hit;
}

void BandGraph::StartDrag(YGraphEditor& editor, const Hit& hit, YPoint place) {
    // Stored even when nothing was hit, so that a press beside the bands leaves no old drag
    // behind.
    drag_ = hit;
    last_ = place;
    pulled_ = 0;
    if (hit.part == Hit::Part::Nothing)
        return;
    equalizer_.Change([&](YEqualizerProcessor& equalizer) { equalizer.focusBand = hit.band; });
    editor.Invalidate();
}

void BandGraph::EndDrag() {
    // Clearing drag_ and testing its old value in one step makes a second call do nothing. The
    // destructor relies on this too, and focusBand does not outlive the graph's drag.
    if (std::exchange(drag_, {}).part != Hit::Part::Nothing)
        equalizer_.Change([](YEqualizerProcessor& equalizer) { equalizer.focusBand = -1; });
}

// Takes hold of a band, as this press may become a drag. Elsewhere it adds one, and the same drag moves it.
bool BandGraph::PressAgain(YGraphEditor& editor, YPoint place) {
    // Find also answers nothing outside the plot, and without this test a band would be added
    // there.
    if (!editor.GetPlot().Contains(place))
        return false;
    Hit hit = Find(editor, place);
    hit.isClickedTwice = hit.part != Hit::Part::Nothing;
    // The new hit leaves isClickedTwice false; otherwise the release would switch the band off
    // again at once. AddBand answers -1 when there is no band left to switch on.
    if (!hit.isClickedTwice)
        hit = {Hit::Part::Point, AddBand(place)};
    if (hit.band < 0)
        return false;
    StartDrag(editor, hit, place);
    return true;
}

void BandGraph::DoubleClick() {
    equalizer_.ChangeBand(drag_.band, [&](YBandPoint& band) {
        if (drag_.part == Hit::Part::Point)
            band.enabled = !band.enabled;
        else
            band.width = YBandPoint().width;
    });
}

// Takes the nearest one that is off.
int BandGraph::AddBand(YPoint place) {
    // Distances are in units of the graph, not pixels: one decade of frequency counts as much as 1
    // dB.
    const double x = GetMapping().ToX(place.x), y = GetMapping().ToY(place.y);
    const std::vector<YBandPoint> bands = equalizer_.CopyBands();
    int nearest = -1;
    double least = INFINITY;
    for (int i = 0; i < static_cast<int>(bands.size()); i++) {
        const double distance = std::hypot(bands[i].x - x, bands[i].y - y);
        if (!bands[i].enabled && distance < least) {
            nearest = i;
            least = distance;
        }
    }
    if (nearest >= 0)
        equalizer_.ChangeBand(nearest, [&](YBandPoint& band) {
            // Comes first, so that nothing it resets can undo the place and the switch set below.
            band.ResetShape();
            band.enabled = true;
            band.x = x;
            band.y = y;
        });
    return nearest;
}

bool BandGraph::Move(YGraphEditor& editor, const YSystemEvent& event) {
    // Harmless when nothing is held, and the next test then leaves the move alone.
    if (!editor.IsPressed(native::Button::Left))
        EndDrag();  // the release was lost
    if (drag_.part == Hit::Part::Nothing)
        return false;
    // Small movements during the second press are swallowed, or the point would jump before the
    // release can switch it.
    if (drag_.isClickedTwice && !editor.HasPulled())
        return true;
    if (drag_.part == Hit::Part::Point)
        DragPoint(event);
    else
        DragWidth(editor, event);
    editor.Invalidate();
    return true;
}

void BandGraph::DragPoint(const YSystemEvent& event) {
    constexpr double kFineStep = 0.0005;  // of the range for each pixel
    const YPoint distance = event.point - last_;
    const YGraphRanges ranges = GetRanges();
    equalizer_.ChangeBand(drag_.band, [&](YBandPoint& band) {
        const bool isFine = event.modifiers.Control();
        // With Control the band moves from where it is; otherwise it goes to the pointer. Over a
        // range of 48 dB a fine pixel is 0.0005 * 48 = 0.024 dB. Y is subtracted because pixels
        // count downwards.
        if (!event.modifiers.Shift())
            band.x = isFine ? band.x + kFineStep * distance.x * (ranges.maxX - ranges.minX)
                            : GetMapping().ToX(event.point.x);
        if (!event.modifiers.Alt())
            band.y = isFine ? band.y - kFineStep * distance.y * (ranges.maxY - ranges.minY)
                            : GetMapping().ToY(event.point.y);
    });
    // Kept up to date in the coarse mode too, so that pressing Control in mid drag starts from the
    // latest place without a jump.
    last_ = event.point;
}

// The pointer stays, so that the hand has room to both sides.
void BandGraph::DragWidth(YGraphEditor& editor, const YSystemEvent& event) {
    constexpr double kStep = 0.005, kFineStep = 0.0005;
    // Pulling outwards is positive on both sides. At the left bar, 4 pixels to the left give -4 *
    // -1 = 4, which widens the band by 0.02.
    const int distance = (event.point.x - last_.x) * drag_.side;
    // If the pointer goes back, the next distance is again measured from last_. If it can't be
    // set, last_ has to follow it, or the same distance would be counted twice.
    if (event.point != last_ && !editor.SetPointerPosition(last_))
        last_ = event.point;
    pulled_ += distance;
    // The sum is net: one pixel out and one back leave 0 and still allow a double click.
    if (std::abs(pulled_) > 1)
        editor.PreventDoubleClick();  // which has seen no drag
    if (distance != 0)
        equalizer_.ChangeBand(drag_.band, [&](YBandPoint& band) {
            band.width += distance * (event.modifiers.Control() ? kFineStep : kStep);
        });
}

bool BandGraph::ReleaseRight(YGraphEditor& editor, YPoint place) {
    const Hit pressed = std::exchange(rightPress_, {});
    const Hit released = Find(editor, place);
    // Only the band has to be the same. The part under the release decides, so a press on the
    // point that ends on its bar resets the width.
    if (pressed.part == Hit::Part::Nothing || released.band != pressed.band)
        return false;
    if (released.part == Hit::Part::Point)
        onPointClick.Post(YGlobalEventProcessor(), {{.sender = this}, released.band});
    else
        equalizer_.ChangeBand(released.band, [](YBandPoint& band) { band.width = YBandPoint().width; });
    return true;
}

bool BandGraph::TurnWheel(YGraphEditor& editor, const YSystemEvent& event) {
    constexpr double kStep = 0.025, kFineStep = 0.0005;
    const Hit hit = Find(editor, event.point);
    if (hit.part != Hit::Part::Point)
        return false;
    // A band without a width keeps its value, but the wheel still counts as handled.
    equalizer_.ChangeBand(hit.band, [&](YBandPoint& band) {
        if (band.HasWidth())
            band.width += event.GetWheelSteps() * (event.modifiers.Control() ? kFineStep : kStep);
    });
    return true;
}
