#pragma once

#include "controls/YControl.h"
#include "core/YVector2DT.h"
#include "io/YValueRef.h"

// Shows a direction as a line in a circle, and turns it to where the user points. The vector has length 1, or is zero;
// y points down.
class YVector2DEditor : public YControl {
public:
    using Vector = YVector2DT<double>;

    explicit YVector2DEditor(YControl* parent, YString name = {}, const YValueRef<Vector>& vector = {});

    Vector GetVector() const { return vector_.Get(); }
    void SetVector(const YValueRef<Vector>& vector);  // also where it is kept; see YValueRef::Take

    YSize MeasureContent() override;
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    YPoint GetCentre() const;
    void PointTo(YPoint point);

    YValueRef<Vector> vector_;
};
