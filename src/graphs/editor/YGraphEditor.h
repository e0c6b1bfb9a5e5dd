#pragma once

#include "controls/YWheelHold.h"
#include "controls/YZoomer.h"
#include "graphs/editor/YGraph.h"
#include "graphs/editor/YGraphScale.h"
#include "windows/YControlInvalidator.h"

struct YAxisRendererIntegers;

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
    static constexpr int kLabelWidth = 41, kMargin = 5;  // beside the plot, with and without labels, before scaling

    explicit YGraphEditor(YControl* parent, YString name = {});
    ~YGraphEditor() override;

    // The first graph may give the axes its ranges as units. A graph belongs to its owner, and to one editor.
    void AddGraph(YGraph& graph, bool takeRanges = false);
    void RemoveGraph(YGraph& graph);
    void RemoveAllGraphs();
    const std::vector<YGraph*>& GetGraphs() const { return graphs_; }

    // What follows is plain data. An owner sets it up after the construction, or calls RequestLayout.
    YGraphAxis xAxis;  // below the plot
    YGraphAxis yAxis;  // at its left
    YGraphAxis rightAxis;
    bool hasFrame = true;
    bool showsPointerValue = false;             // beside the pointer
    std::function<YString(YPointF)> pointText;  // of that value, in units; none: both texts of the axes
    YLock* dataLock = nullptr;                  // held while labels are laid out whose texts read shared data

    // Which axes have a zoomer. Both have one at first.
    YAxes GetZoomable() const { return {zoomerX_.IsVisible(), zoomerY_.IsVisible()}; }
    void SetZoomable(YAxes zoomable);

    // For graphs.
    const YRect& GetPlot() const { return plot_; }
    const YGraphView& GetView() const { return view_; }
    double PixelToViewX(int x) const;  // fractions of the ranges
    double PixelToViewY(int y) const;
    double SnapX(double fraction) const { return xScale_.Snap(fraction); }  // to the grid that was painted last
    double SnapY(double fraction) const { return yScale_.Snap(fraction); }
    YAxes HasGrid() const { return {xScale_.HasStops(), yScale_.HasStops()}; }  // to snap to
    double GetPixelScale() const { return ScaleX(1000) / 1000.0; }              // by which lengths grow with the style
    bool HasPulled() const { return !pressedAt_; }  // by the left button since its last press; a tremor is no pull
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

    // Where a box of this size stands beside the pointer, inside the plot.
    static YRect PlaceReadout(const YRect& plot, YPoint pointer, YSize size);

private:
    struct Margins {
        int left, top, right, bottom;
    };
    enum class Gesture { None, ZoomToRectangle, Scroll };

    Margins GetMargins() const;
    void UpdateMappings();
    void TakeView();  // from the zoomers
    YGraph* FindGraph(const std::function<bool(YGraph&)>& answers) const;

    void TakeUnits();  // from the graphs that are visible now
    void PaintAxes(YDrawer& drawer);
    void PaintGraphs(YDrawer& drawer, bool foreground);
    void PaintReadout(YDrawer& drawer, const YString& text, YColor color) const;
    YPoint ToPixel(YPointF fractions) const;

    void FollowPress(const YSystemEvent& event, YPoint point);
    bool ProcessGesture(const YSystemEvent& event, YPoint point);
    bool ProcessZoomKey(const YSystemEvent& event);

    std::vector<YGraph*> graphs_;
    YZoomer& zoomerX_;
    YZoomer& zoomerY_;  // counts from the top
    YRect plot_;
    YGraphView view_;
    YGraphScale xScale_;
    YGraphScale yScale_;
    YGraphScale rightScale_;
    std::unique_ptr<YAxisRendererIntegers> xUnits_;
    std::unique_ptr<YAxisRendererIntegers> yUnits_;

    YPoint pointer_;
    YWheelHold wheel_;                 // while it zooms
    std::optional<YPoint> pressedAt_;  // by the left button; none once it has become a drag
    int tremor_ = 0;                   // pixels around it that are no drag
    Gesture gesture_ = Gesture::None;
    YPointF gestureStart_;  // as fractions of the ranges
    YPointF gestureEnd_;
    YString readout_;
    YColor readoutColor_;
    YControlInvalidator invalidator_{this};
};
