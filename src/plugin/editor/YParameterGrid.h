#pragma once

#include "controls/YLayout.h"

// Places the rows of a group, one or several in a line. A row is a control with or without a label before it. The
// labels of all groups of a panel are equally wide, so that the controls of a column stand straight below each other.
class YParameterGrid : public YLayout {
public:
    using Labels = std::shared_ptr<std::vector<const YControl*>>;
    enum class LabelPlace { Before, Above };

    YParameterGrid(YControl& owner, Labels labels, LabelPlace labelPlace);
    ~YParameterGrid() override;

    void SetRowsInLine(int count);  // from the next line on
    void AddRow(YControl* label, YControl& control);
    void Remove(YControl& control) override;

    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override { return {.x = true}; }

private:
    struct Row {
        YControl* label;
        YControl* control;
    };
    struct Line {
        int places;
        std::vector<Row> rows;
        std::vector<int> labelWidths;  // with the space behind them, for each place
    };

    void StartLine();
    void MeasureLabels();
    YSize Measure(const Row& row, int labelWidth) const;  // what it needs beside its label
    int GetHeight(const Line& line) const;
    void Place(const Row& row, int labelWidth, const YRect& cell) const;

    Labels labels_;
    LabelPlace labelPlace_;
    int rowsInLine_ = 1;
    std::vector<Line> lines_;
};
