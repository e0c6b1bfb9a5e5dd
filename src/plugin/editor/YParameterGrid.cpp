#include "plugin/editor/YParameterGrid.h"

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
        case YControlType::Edit:
        case YControlType::CheckBox: {
            const YStyle& style = control.GetStyle();
            const YSize client = style.GetTypeMinimalSize(control);
            return client.height > 0 ? std::min(least, style.GetOuterSize(control, client).height) : least;
        }
        default:
            return least;
    }
}

}  // namespace

YParameterGrid::YParameterGrid(YControl& owner, Labels labels, LabelPlace labelPlace)
    : YLayout(owner), labels_(std::move(labels)), labelPlace_(labelPlace) {}

YParameterGrid::~YParameterGrid() {
    for (const YControl* control : controls_)
        std::erase(*labels_, control);
}

void YParameterGrid::SetRowsInLine(int count) {
    rowsInLine_ = std::max(1, count);
    lines_.push_back({rowsInLine_, {}});
}

void YParameterGrid::AddRow(YControl* label, YControl& control) {
    if (label) {
        AddControl(*label);
        labels_->push_back(label);
    }
    AddControl(control);
    if (lines_.empty() || static_cast<int>(lines_.back().rows.size()) >= lines_.back().places)
        lines_.push_back({rowsInLine_, {}});
    lines_.back().rows.push_back({label, &control});
}

void YParameterGrid::Remove(YControl& control) {
    RemoveControl(control);
    std::erase(*labels_, &control);
    for (Line& line : lines_) {
        for (Row& row : line.rows)
            if (row.label == &control)
                row.label = nullptr;
        std::erase_if(line.rows, [&](const Row& row) { return row.control == &control; });
    }
}

int YParameterGrid::GetLabelWidth() const {
    int width = 0;
    for (const YControl* label : *labels_)
        width = std::max(width,
                         label->GetStyle().GetOuterSize(*label, const_cast<YControl*>(label)->MeasureContent()).width);
    return width;
}

YSize YParameterGrid::Measure(const Row& row) const {
    const YControl& control = *row.control;
    const int width = control.GetStyle().GetTypeDefaultSize(control).width;
    const YSize size{std::max(width, control.GetMinimalSize().width), GetLeastHeight(control)};
    if (!row.label)
        return size;
    if (labelPlace_ == LabelPlace::Before)
        return size + YSize{GetLabelWidth() + GetSpace(), 0};
    return {std::max(size.width, row.label->GetMinimalSize().width), size.height + row.label->GetMinimalSize().height};
}

int YParameterGrid::GetHeight(const Line& line) const {
    int height = 0;
    for (const Row& row : line.rows)
        height = std::max(height, Measure(row).height);
    return height;
}

void YParameterGrid::Measure(YLayoutNeeds& needs, YMeasure) {
    const int space = GetSpace();
    YSize size{0, -space};
    for (const Line& line : lines_) {
        if (line.rows.empty())
            continue;
        int widest = 0;
        for (const Row& row : line.rows)
            widest = std::max(widest, Measure(row).width);
        size = {std::max(size.width, line.places * (widest + space) - space), size.height + GetHeight(line) + space};
    }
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
        const int height = GetHeight(line), width = area.Width() + space;
        for (int i = 0; const Row& row : line.rows) {
            const int left = area.left + width * i / line.places, next = area.left + width * (i + 1) / line.places;
            Place(row, {left, top, next - space - 1, top + height - 1});
            i++;
        }
        top += height + space;
    }
    return {area.left, top, area.right, area.bottom};
}

void YParameterGrid::Place(const Row& row, const YRect& cell) const {
    YRect place = cell;
    if (row.label && labelPlace_ == LabelPlace::Before) {
        const int width = GetLabelWidth();
        row.label->PlaceInRect({cell.left, cell.top, cell.left + width - 1, cell.bottom});
        place.left += width + GetSpace();
    } else if (row.label) {
        const int height = row.label->GetMinimalSize().height;
        row.label->PlaceInRect({cell.left, cell.top, cell.right, cell.top + height - 1});
        place.top += height;
    }
    SetLength(*row.control, YAxis::Y, std::min(GetLeastHeight(*row.control), place.Height()));
    row.control->PlaceInRect(place);
}
