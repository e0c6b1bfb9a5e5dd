/*
 * Turns a held left button into a frequency and a width that the equalizer plays alone. A press
 * decides whether listening starts, each move sets the values again, and EndDrag switches it off.
 * isListening_ is the only state kept here, and Paint shows its readout just while it is set.
 */
#include "sixbands/editor/YAutoListenGraph.h"

#include <cmath>

#include "graphs/editor/YGraphEditor.h"
#include "io/YUnit.h"

void YEqualizerBase::YAutoListenGraph::Paint(YGraphEditor& editor, YDrawer&) {
    if (!isListening_)
        return;
    const double frequency =
        equalizer_.Read([](const YEqualizerProcessor& equalizer) { return equalizer.listenFrequency; });
    editor.ShowReadout(YFormatFrequency(frequency) + u"\n" + YFormatNoteWithCents(frequency));
}

bool YEqualizerBase::YAutoListenGraph::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    using Kind = YSystemEvent::Kind;
    switch (event.kind) {
        case Kind::LeftDown:
            // Decided at the press alone: letting go of Shift later does not end the listening.
            isListening_ = editor.GetPlot().Contains(event.point) &&
                           (event.modifiers.Shift() ||
                            equalizer_.Read([](const YEqualizerProcessor& equalizer) { return equalizer.autoListen; }));
            break;
        case Kind::MouseMove:
            // EndDrag clears the flag, so the code after the switch sets no new frequency.
            if (!editor.IsPressed(native::Button::Left))
                EndDrag();  // the release was lost
            break;
        case Kind::LeftUp: {
            const bool wasListening = isListening_;
            EndDrag();
            editor.Invalidate();
            return wasListening;
        }
        default:
            return false;
    }
    if (isListening_)
        ListenAt(editor, event.point);
    return isListening_;
}

void YEqualizerBase::YAutoListenGraph::ListenAt(YGraphEditor& editor, YPoint point) {
    // Clamped, so a pointer dragged outside the plot stays at its edge. Halfway between 1 and 4
    // the logarithm is 2.5, about 316 Hz.
    const double place = std::clamp(editor.PixelToViewX(point.x), 0.0, 1.0);
    const double width = std::clamp(editor.PixelToViewY(point.y), 0.0, 1.0);
    equalizer_.Change([=](YEqualizerProcessor& equalizer) {
        equalizer.listenFrequency = std::pow(10, std::lerp(equalizer.bands.minX, equalizer.bands.maxX, place));
        equalizer.listenWidth = width;
        // Set in the same change as the frequency and width, so listening never starts with old
        // values.
        equalizer.listening = true;
    });
    editor.Invalidate();
}

void YEqualizerBase::YAutoListenGraph::EndDrag() {
    // Only a drag that was under way touches the equalizer, so repeated calls cost nothing.
    if (std::exchange(isListening_, false))
        equalizer_.Change([](YEqualizerProcessor& equalizer) { equalizer.listening = false; });
}
