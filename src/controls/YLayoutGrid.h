#pragma once

#include "controls/YLayout.h"

// A table that is filled row by row, as a band at the top. Columns are as wide as their widest control; those with a
// weight share the room that is left. A control may cover several cells (YPlacing::columns and rows).
class YLayoutGrid : public YLayout {
public:
    YLayoutGrid(YControl& owner, int columns, int rows = 0);

    void Add(YControl& control) override;                    // into the next cell
    void Add(YControl& control, int columns, int rows = 1);  // over so many cells
    void SetCell(int column, int row, YControl& control);    // in place of what is there
    void Remove(YControl& control) override;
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
        int weight = 0;
        bool isPlastic = false;  // only plastic controls: as high as they need for the width of their columns
    };
    struct Column {
        int width = 0;
        int weight = 0;
    };
    struct Cell {
        YControl* control;
        int columns;  // that it covers and that exist
        int rows;
    };
    Cell GetCell(const Row& row, int column) const;
    void MeasureRows(YMeasure measure);
    std::vector<Column> MeasureColumns(YMeasure measure) const;
    std::vector<Column> GetArrangedColumns(int width);
    void SpreadSpanningCells(std::vector<Column>& columns, YMeasure measure, bool arranging) const;
    void GroupColumns(std::vector<Column>& columns) const;
    void MeasurePlasticRows(const std::vector<Column>& columns);
    void ShareHeight(int height);

    int columnCount_;
    int row_ = 0;  // of the next cell
    int column_ = 0;
    std::vector<Row> rows_;
};
