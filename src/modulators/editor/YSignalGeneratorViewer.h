#pragma once

#include <optional>

#include "controls/YControl.h"
#include "io/YValueRef.h"
#include "modulators/YSignalGenerator.h"

// Shows one cycle of a generator. When it has a phase, the user drags it sideways; onNotify tells each change.
class YSignalGeneratorViewer : public YControl {
public:
    YSignalGeneratorViewer(YControl* parent, YString name, const YSignalGenerator& generator);

    YValueRef<double> phase;          // -1 to 1, in cycles; bound by the owner, or there is none
    YEvent<YOnNotifyParams> onClick;  // posted when a press has moved nothing and no second one has followed

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {true, true}; }
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    void OnTimer() override;

private:
    struct Drag {
        YPoint anchor;               // where the pointer is held
        bool isDoubleClick = false;  // its release sets the phase back
        double way = 0;              // pixels to the right
        bool hasMoved = false;
    };
    void DragTo(YPoint place);
    void SetPhase(double value);

    const YSignalGenerator& generator_;
    std::optional<Drag> drag_;
};
