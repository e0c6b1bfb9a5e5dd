/*
 * Lays out rows in lines whose places share the width evenly, with labels aligned across several
 * grids. These grids share one list of labels: AddRow adds to it, Remove and the destructor take
 * from it, and MeasureLabels goes through all of it, including labels of other grids. Measure must
 * run before Arrange, because it sets the label widths by which Arrange divides a line.
 */
#include "plugin/editor/YParameterGrid.h"

#include <map>
#include <numeric>

#include "controls/YControl.h"
#include "style/YStyle.h"

namespace {

// A field of one line is as low as the style allows: with all borders of its text the panel would be higher than a
// laptop's screen.
int GetLeastHeight(const YControl& control) {
    const int least = control.GetMinimalSize().height;
    switch (control.GetControlType()) {
        case YControlType::Tracker:
        case YControlType::Switcher:
        case YControlType::Edit: {
            const YStyle& style = control.GetStyle();
            const YSize client = style.GetTypeMinimalSize(control);
            // Where the style gives no height for the type, the control's own minimum holds; else
            // the lower of the two.
            return client.height > 0 ? std::min(least, style.GetOuterSize(control, client).height) : least;
        }
        default:
            return least;
    }
}

// A slider needs more than its smallest track to be moved well.
int GetLeastWidth(const YControl& control) {
    const int least = control.GetMinimalSize().width;
    return control.GetControlType() == YControlType::Tracker
               ? std::max(least, control.GetStyle().GetTypeDefaultSize(control).width)
               : least;
}

}  // namespace

YParameterGrid::YParameterGrid(YControl& owner, Labels labels, LabelPlace labelPlace)
    : YLayout(owner), labels_(std::move(labels)), labelPlace_(labelPlace) {}

YParameterGrid::~YParameterGrid() {
    // The list outlives this grid while others share it, and they would go on measuring labels
    // that may be gone.
    for (const YControl* control : controls_)
        std::erase(*labels_, control);
}

void YParameterGrid::SetRowsInLine(int count) {
    // At least 1, because MeasureLabels writes to the first place of each line. The new line
    // begins even if the present one has no rows yet; lines without rows are skipped when
    // measuring and arranging.
    rowsInLine_ = std::max(1, count);
    StartLine();
}

void YParameterGrid::StartLine() { lines_.push_back({rowsInLine_, {}, std::vector<int>(rowsInLine_)}); }

void YParameterGrid::AddRow(YControl* label, YControl& control) {
    if (label) {
        AddControl(*label);
        labels_->push_back(label);
    }
    AddControl(control);
    control.placing.ratio = {100, 0};
    if (lines_.empty() || static_cast<int>(lines_.back().rows.size()) >= lines_.back().places)
        StartLine();
    lines_.back().rows.push_back({label, &control});
}

void YParameterGrid::Remove(YControl& control) {
    RemoveControl(control);
    std::erase(*labels_, &control);
    // A row that loses its label stays and gets the whole cell. A row that loses its control goes,
    // and those behind it in the same line move up one place; rows of later lines stay in theirs.
    for (Line& line : lines_) {
        for (Row& row : line.rows)
            if (row.label == &control)
                row.label = nullptr;
        std::erase_if(line.rows, [&](const Row& row) { return row.control == &control; });
    }
}

// The labels at the beginning of a line are as wide in all groups, those behind them in all lines of the group.
void YParameterGrid::MeasureLabels() {
    for (Line& line : lines_)
        line.labelWidths.assign(line.places, 0);
    // Labels above their controls take no width from the line, so the zeros stay.
    if (labelPlace_ == LabelPlace::Above)
        return;
    const auto raise = [&](int& width, const YControl& label) {
        const YSize size = const_cast<YControl&>(label).MeasureContent();  // others may not be measured yet
        width = std::max(width, label.GetStyle().GetOuterSize(label, size).width + GetSpace());
    };
    // Every label in the shared list counts, also one at a later place. Labels of 60 and 90 with a
    // space of 8 make the first place 98 wide.
    int first = 0;
    for (const YControl* label : *labels_)
        raise(first, *label);
    std::map<int, std::vector<int>> widths;  // by the number of places
    for (const Line& line : lines_) {
        std::vector<int>& shared = widths[line.places];
        shared.resize(line.places);
        shared[0] = first;
        for (size_t i = 1; i < line.rows.size(); i++)
            if (line.rows[i].label)
                raise(shared[i], *line.rows[i].label);
    }
    // Only now, as a later line may have widened a place of an earlier one. Lines with different
    // numbers of places share just the width of the first.
    for (Line& line : lines_)
        line.labelWidths = widths[line.places];
}

YSize YParameterGrid::Measure(const Row& row, int labelWidth) const {
    const YControl& control = *row.control;
    const int width = GetLeastWidth(control);
    // Without a label the control also covers the label's width, so it needs less beside it: a
    // control of 200 where labels take 98 asks for 102.
    if (!row.label)
        return {width - labelWidth, GetLeastHeight(control)};
    const YSize label = labelPlace_ == LabelPlace::Above ? row.label->GetMinimalSize() : YSize{};
    return {std::max(width, label.width), GetLeastHeight(control) + label.height};
}

int YParameterGrid::GetHeight(const Line& line) const {
    int height = 0;
    for (const Row& row : line.rows)
        height = std::max(height, Measure(row, 0).height);
    return height;
}

void YParameterGrid::Measure(YLayoutNeeds& needs, YMeasure) {
    MeasureLabels();
    const int space = GetSpace();
    YSize size{0, -space};
    for (const Line& line : lines_) {
        if (line.rows.empty())
            continue;
        const std::vector<int>& labels = line.labelWidths;
        int widest = 0;
        for (size_t i = 0; i < line.rows.size(); i++)
            widest = std::max(widest, Measure(line.rows[i], labels[i]).width);
        // Places without a row count too, as they do in Arrange. Label widths of 98 and 58, a
        // widest control of 120 and a space of 8 make 156 + 2 * 128 - 8 = 404.
        const int width = std::reduce(labels.begin(), labels.end()) + line.places * (widest + space) - space;
        size = {std::max(size.width, width), size.height + GetHeight(line) + space};
    }
    // Without rows the height is still minus one space, which must not get into the needs.
    if (size.width <= 0)
        return;
    needs.used.height += size.height + space;
    needs.required.height -= size.height + space;
    needs.spareLeft = needs.spareRight = 0;
    needs.spareTop = std::clamp(-needs.required.height, 0, space);
    needs.required = needs.required.Raised({size.width, 0});
}

YRect YParameterGrid::Arrange(const YRect& area) {
    const int space = GetSpace();
    int top = area.top;
    for (const Line& line : lines_) {
        if (line.rows.empty())
            continue;
        const int height = GetHeight(line);
        const std::vector<int>& labels = line.labelWidths;
        const int free = area.Width() - std::reduce(labels.begin(), labels.end()) - (line.places - 1) * space;
        int left = area.left;
        for (int i = 0; const Row& row : line.rows) {
            // The difference of two rounded shares, so that all places together fill the free
            // width exactly: 100 pixels in three places give 33, 33 and 34.
            const int width = labels[i] + free * (i + 1) / line.places - free * i / line.places;
            Place(row, labels[i++], YRect::At({left, top}, width, height));
            left += width + space;
        }
        top += height + space;
    }
    return {area.left, top, area.right, area.bottom};
}

void YParameterGrid::Place(const Row& row, int labelWidth, const YRect& cell) const {
    YRect place = cell;
    if (row.label && labelPlace_ == LabelPlace::Before) {
        // Right edges are inclusive, hence the 1. The label ends one space before its control, as
        // its width contains that space.
        row.label->PlaceInRect({cell.left, cell.top, cell.left + labelWidth - GetSpace() - 1, cell.bottom});
        place.left += labelWidth;
    } else if (row.label) {
        const int height = row.label->GetMinimalSize().height;
        row.label->PlaceInRect({cell.left, cell.top, cell.right, cell.top + height - 1});
        place.top += height;
    }
    // The line is as high as its highest row, so a lower control is given its own least height
    // here, not the line's.
    SetLength(*row.control, YAxis::Y, std::min(GetLeastHeight(*row.control), place.Height()));
    row.control->PlaceInRect(place);
}
