#pragma once

#include "controls/YControl.h"
#include "graphs/editor/YGraph.h"
#include "io/YUnit.h"
#include "windows/YControlInvalidator.h"

class YAxisRenderer;

// The part of the ranges that is shown, as fractions of them.
struct YGraphView {
    double fromX = 0;
    double toX = 1;
    double fromY = 0;
    double toY = 1;
    bool operator==(const YGraphView&) const = default;
};

// Holds graphs: draws their frame, axes and grid, shows the part of them that the user has zoomed to, gives them mouse
// and keys, and keeps their state. The first graph is the uppermost: it hears the mouse first and is painted last.
//
// The wheel zooms; with Alt a rectangle is dragged that fills the plot next, with Alt and Ctrl the view moves.
class YGraphEditor : public YControl {
public:
    explicit YGraphEditor(YControl* parent, YString name = {});
    ~YGraphEditor() override;

    // The first graph may give the axes its ranges as units. Graphs belong to their owner, who keeps them longer.
    void AddGraph(YGraph& graph, bool takeRanges = false);
    void RemoveAllGraphs();
    const std::vector<YGraph*>& GetGraphs() const { return graphs_; }

    // What follows is plain data. An owner sets it up after the construction, or calls RequestLayout.
    struct Axis {
        bool hasLabels = true;
        double from = 0;  // the units at its ends, for texts
        double to = 1;
        std::function<YString(double)> text = YFormatPercent;  // of a value in these units
        int labelSpacing = 60;                                 // pixels before scaling, of labels made by text
        int subdivisions = 4;                                  // of the grid, from label to label
        const YAxisRenderer* renderer = nullptr;               // makes labels and grid, unless zoomed in far
        const YAxisRenderer* graphRenderer = nullptr;          // a graph's, in place of it

        double At(double fraction) const { return from + (to - from) * fraction; }
        const YAxisRenderer* GetRenderer() const { return graphRenderer ? graphRenderer : renderer; }
    };
    Axis xAxis;  // below the plot
    Axis yAxis;  // at its left
    Axis rightAxis;
    YAxes zoomable{true, true};
    bool hasFrame = true;
    bool showsPointerValue = false;             // beside the pointer
    std::function<YString(YPointF)> pointText;  // of that value, in units; none: both texts of the axes
    YLock* dataLock = nullptr;                  // held while axes are painted whose texts read shared data

    // For graphs.
    const YRect& GetPlot() const { return plot_; }
    const YGraphView& GetView() const { return view_; }
    double PixelToViewX(int x) const;  // fractions of the ranges
    double PixelToViewY(int y) const;
    double SnapX(double fraction) const { return Snap(xGrid_, fraction); }  // to the nearest line of the grid
    double SnapY(double fraction) const { return Snap(yGrid_, fraction); }
    YString GetPointText(YPointF units) const;
    // A value in a small box beside the pointer, above all graphs. Graphs call it while they paint. A color with alpha
    // 0 is that of texts.
    void ShowReadout(YString text, YColor color = {});

    void SetView(const YGraphView& view);
    void ZoomInAt(YPoint point);  // which stays where it is
    void ZoomOutAt(YPoint point);

    // Any thread may ask for a repaint here.
    YControlInvalidator& GetInvalidator() { return invalidator_; }

    YSize MeasureContent() override;
    YSize GetAdaptedSize() override;
    YAxes GetAdaptFlags() const override { return {true, true}; }
    void UpdateVisibleRect() override;
    void Actualise() override { RequestLayout(); }
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;

private:
    struct Margins {
        int left, top, right, bottom;
    };
    Margins GetMargins() const;
    void UpdateMappings();
    static double Snap(const std::vector<double>& grid, double fraction);

    std::vector<YGraph*> graphs_;
    YRect plot_;
    YGraphView view_;
    std::vector<double> xGrid_;  // as fractions of the ranges, sorted
    std::vector<double> yGrid_;
    YString readout_;
    YColor readoutColor_;
    YControlInvalidator invalidator_{this};
};
