#pragma once

#include "graphs/editor/YEnvelopeGraph.h"
#include "lists/YMenu.h"
#include "windows/YWindowMenu.h"

class YCheckBox;
class YLayout;

// The properties of some points of a curve, and of the curve itself. Every change shows and is told at once; none is
// made any more when the curve has got another number of points meanwhile.
class YEnvelopeGraphMenu : public YWindowMenu {
public:
    // The place is where a point may be inserted.
    YEnvelopeGraphMenu(YGraphEditor& editor, YEnvelopeGraph& graph, YPoint place, std::vector<int> points,
                       bool offersInsertion);

    void Open();  // at the pointer

    static std::shared_ptr<const YAlphaMask> DrawTypeIcon(YEnvelopePointType type, int size);

private:
    using Point = YEnvelope::Point;

    void AddCurveRows(const YEnvelope& envelope, YAxes grid);
    void AddPointRows(const YEnvelope& envelope);
    void AddCurvature(const Point& first);
    void AddSmoothing(const Point& first);
    void AddGridButton(YControl& box, YAxis axis);
    void ShowGridMenu(YAxis axis);

    void Change(const std::function<void(YEnvelope&)>& change);
    void ChangePoints(const std::function<void(Point&)>& change);
    void SetFlag(uint8_t flag, bool isOn);
    void Distribute(YEnvelope& envelope);
    void Randomize(YEnvelope& envelope) const;
    void Clear();

    YEnvelopeGraph& graph_;
    YPoint place_;
    std::vector<int> points_;
    size_t pointCount_;
    std::unique_ptr<YMenu> gridMenu_;
};
