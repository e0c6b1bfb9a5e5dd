#pragma once

#include "core/YLock.h"
#include "graphs/editor/YGraph.h"
#include "io/YValueNumber.h"
#include "io/YXMLArchive.h"

// Named areas over the width of a graph, in rows. An area reaches from one value to another; YAreasGraphT says what the
// values are.
class YAreasGraph : public YGraph {
public:
    struct Area {
        YString name = u"Undefined";
        int shown = 3;  // two bits as they are stored; 0 hides it
        YColor color{255, 0, 0, 100};
        int row = 0;
        int height = 1;  // rows
        double min = 0;
        double max = 0;
    };

    // Whoever changes what follows on another thread holds this lock.
    YLock lock;
    std::vector<Area> areas;  // the last one lies on top
    int rowHeight = 20;       // pixels before scaling
    bool rowsFromTop = false;
    bool invertsRows = false;
    bool fillsHeight = true;  // the rows that are in use share the whole plot
    double areaOpacity = 0.5;

    void Serialize(YXMLArchive& archive);

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;

protected:
    YAreasGraph(double lowest, double highest) : lowest_(lowest), highest_(highest) {}

    // Bound to one end of an area.
    virtual std::unique_ptr<YValue> MakeValue(double* end, double lowest, double highest) const = 0;

private:
    void PaintArea(YDrawer& drawer, const Area& area, const YRect& rect) const;
    void SerializeArea(YXMLArchive& archive, Area& area) const;

    double lowest_;
    double highest_;
};

template <class Value>
class YAreasGraphT : public YAreasGraph {
public:
    YAreasGraphT(double lowest, double highest) : YAreasGraph(lowest, highest) {}

protected:
    std::unique_ptr<YValue> MakeValue(double* end, double lowest, double highest) const override {
        return std::make_unique<Value>(end, lowest, highest);
    }
};
