#pragma once

#include "controls/YLayout.h"

// A table that is filled row by row, as a band at the top. Columns are as wide as their widest control; those with a
// weight share the room that is left. A control may cover several cells (YPlacing::columns and rows).
class YLayoutGrid : public YLayout {
public:
    YLayoutGrid(YControl& owner, int columns, int rows = 0);

    void Add(YControl& control) override;                    // into the next free cell
    void Add(YControl& control, int columns, int rows = 1);  // over so many cells
    void SetCell(int column, int row, YControl& control);    // in place of what is there
    void Remove(YControl& control) override;
    void AddRow();   // an empty one, whose first cell is the next
    int NextCell();  // leaves one empty; answers which column comes then, past the last one when the row is full
    void SkipCells(int count);
    int GetColumnCount() const { return columnCount_; }
    int GetRowCount() const { return static_cast<int>(rows_.size()); }
    void SetColumnCount(int count);  // controls beyond it leave the layout
    void SetRowCount(int count);

    bool fillsHeight = false;  // rows with a weight share the height that is left
    int columnGroup = 0;       // columns so far apart are equally wide; 0: each on its own

    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override;
    void LoadFromXml(const YXMLItem& item) override;
    void LoadControlAttributes(YControl& control, const YXMLItem& item) override;

private:
    struct Row {
        std::vector<YControl*> cells;  // null: empty
        int height = 0;
        int least = 0;  // that its controls need
        int weight = 0;
        bool isPlastic = false;  // only plastic controls: as high as they need for the width of their columns
    };
    struct Column {
        int width = 0;
        int weight = 0;
    };
    using Columns = std::vector<Column>;

    Row& GetNextRow();  // that holds the next cell
    bool IsTaken(const Row& row, int column) const;
    int GetRowOf(const YControl& control) const;
    int GetColumnSpan(const YControl& control, int column) const;  // as far as the columns reach
    int GetWidthOf(const Columns& columns, int first, int count) const;
    void MeasureRows(YMeasure measure);
    bool MeasureColumns(Columns& columns, YMeasure measure) const;  // false when there is nothing to see
    void MeasureArrangedColumns(Columns& columns) const;
    void SpreadWidth(Columns& columns, int first, int count, int width) const;
    void KeepProportions(Columns& columns) const;
    void GroupColumns(Columns& columns) const;
    void ShareWidth(Columns& columns, int width) const;
    void ShareHeight(int height);
    void MeasurePlasticRows(const Columns& columns);
    void PlaceRow(int row, YPoint corner, const Columns& columns) const;

    int columnCount_;
    int row_ = 0;  // of the next cell
    int column_ = 0;
    std::vector<Row> rows_;
};
