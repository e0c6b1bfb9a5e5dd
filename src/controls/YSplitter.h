#pragma once

#include "controls/YPanel.h"
#include "controls/YSplitterGrid.h"

// A panel of rows and columns with one control in each cell. The user drags the bars between them. The cells are its
// only layout, which stays as long as the splitter.
class YSplitter : public YPanel {
public:
    explicit YSplitter(YControl* parent, YString name = {}, bool isFramed = true);

    void SetDimensions(int columns, int rows);  // cells outside forget their controls
    int GetColumnCount() const { return cells_.columns.GetCount(); }
    int GetRowCount() const { return cells_.rows.GetCount(); }
    // A child; its layout ratio becomes the share of its column and row. Null: none.
    void SetCellControl(int column, int row, YControl* control);
    void FillCells();  // with the children in their order, row by row

    void Paint(YDrawer& drawer) override;
    bool PreviewSystemEvent(YControl* next, const YSystemEvent& event) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    static constexpr int kMostTracks = 100;  // of a layout document

    struct Bars {  // -1: none
        int column = -1;
        int row = -1;
        bool operator==(const Bars&) const = default;
    };
    Bars FindBars(YPoint point) const;  // in the client area
    YPoint GetStartOf(Bars bars) const;
    void Drag(YPoint start);
    void PaintBars(YDrawer& drawer, YAxis axis, int dragged, int hovered) const;

    YSplitterGrid& cells_;
    Bars dragged_;
    Bars hovered_;
    YPoint grabbedAt_;  // the pointer, seen from the start of the dragged bars
};
