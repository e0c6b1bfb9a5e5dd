#pragma once

#include "graphs/editor/YGraphWithRanges.h"

// A row of bars, equally wide, that the user paints with the mouse: the left button pulls the bar under the pointer to
// its height, the others put it back to the base line. Bars narrower than two pixels are neither shown nor changed.
class YBarGraph : public YGraphWithRanges<YGraph> {
public:
    YEvent<YOnItemParams<int>> onItemChange;  // posted with the bar's index after every change by the user

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleMouse(YGraphEditor& editor, const YSystemEvent& event) override;

protected:
    virtual std::vector<float> GetValues() const = 0;
    virtual void SetValue(int index, float value) = 0;
    virtual double GetBaseline() const = 0;  // from where bars grow

private:
    bool HasRoomFor(size_t count) const;
};
