/*
 * Lays out and paints one row of a table in marked-up text. FixShares first settles the
 * percentages of the cells that name no width. A row's width then goes to the gaps, to the cells
 * with a width of their own, and by percentage to the others. GetWidths makes this division for
 * GetHeight, Measure and Paint alike, so that all three agree on it for the same width. The
 * minimal sizes go the other way, from the needs of the cells up to the row.
 */
#include "controls/YSTMLTableRow.h"

#include <numeric>

#include "controls/YTextMeasure.h"

void YSTMLTableCell::Read(const YSTMLAttributes& attributes) {
    width = attributes.GetSize(u"width", width);
    vertical = attributes.GetEnum(u"valign", vertical);
    padding_ = attributes.GetLength(u"padding", padding_);
    autoSize = attributes.GetFlag(u"autosize", autoSize);
    border_ = attributes.GetLength(u"border", border_);
    borderAlpha_ = attributes.GetByte(u"borderalpha", borderAlpha_, 16);
    fill_.Read(attributes);
}

int YSTMLTableCell::GetHeight(const YSTMLContext& context, YSize room) const {
    // The container knows nothing of padding and border, so they come off the room here and are
    // added to its answer again.
    const int inset = 2 * GetInset();
    return YSTMLContainer::GetHeight(context, {room.width - inset, room.height - inset}) + inset;
}

YSize YSTMLTableCell::Measure(const YSTMLContext& context, int width) const {
    const int inset = 2 * GetInset();
    return YSTMLContainer::Measure(context, width - inset) + YSize{inset, inset};
}

int YSTMLTableCell::GetMinimalWidth(const YSTMLContext& context) const {
    int needed = YSTMLContainer::GetMinimalWidth(context);
    // A size in pixels is a lower bound for the content alone, as the inset is added below. A
    // percentage means nothing before the row's width is known, so it is left out.
    if (width.kind != YSTMLSize::Kind::Percent)
        needed = std::max(needed, width.ToPixels(context.drawer, YAxis::X, 0));
    return needed + 2 * GetInset();
}

int YSTMLTableCell::GetMinimalHeight(const YSTMLContext& context) const {
    return YSTMLContainer::GetMinimalHeight(context) + 2 * GetInset();
}

void YSTMLTableCell::Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const {
    const bool invertedNow = fill_.Paint(context, rect, inverted, border_, borderAlpha_);
    const int inset = GetInset();
    YRect place = {rect.left + inset, rect.top + inset, rect.right - inset, rect.bottom - inset};
    if (vertical != YVerticalObjectLayout::Top) {
        // Edges are inclusive, hence the height less one. In a cell from 0 to 99 with an inset of
        // 2, content 20 high has last = 19: it starts at 49 - 9 = 40 in the centre, or at 97 - 19
        // = 78 at the bottom.
        const int last = YSTMLContainer::GetHeight(context, YSizeOf(place)) - 1;
        const int top =
            vertical == YVerticalObjectLayout::Center ? (rect.top + rect.bottom) / 2 - last / 2 : place.bottom - last;
        // Content that is too high starts at the upper inset and not above the cell.
        place.top = std::max(place.top, top);
    }
    YSTMLContainer::Paint(context, place, invertedNow);
}

void YSTMLTableRow::Read(const YSTMLAttributes& attributes) {
    height_ = attributes.GetSize(u"height", height_);
    padding_ = attributes.GetLength(u"padding", padding_);
    cellSpace_ = attributes.GetLength(u"cellspaces", cellSpace_);
    border_ = attributes.GetLength(u"border", border_);
    borderAlpha_ = attributes.GetByte(u"borderalpha", borderAlpha_, 16);
}

void YSTMLTableRow::FixShares() {
    // Dividing what is left anew for each open cell loses nothing to rounding: three open cells
    // get 33, 67 / 2 = 33 and 34. If the named shares exceed 100, the open ones stay at 0.
    int open = 0, rest = 100;
    for (const auto& cell : cells_)
        if (cell->IsShared()) {
            rest -= cell->width.value;
            open += cell->width.value == 0;
        }
    for (const auto& cell : cells_)
        if (cell->IsShared() && cell->width.value == 0) {
            cell->width.value = std::max(rest / open, 0);
            open--;
            rest -= cell->width.value;
        }
}

int YSTMLTableRow::GetGaps() const {
    // Three cells 4 apart, with a padding of 2 and a border of 1, give 4 * 2 + 2 * 3 = 14. Without
    // cells the count would be -1, so it is held at 0.
    return cellSpace_ * std::max(static_cast<int>(cells_.size()) - 1, 0) + 2 * GetInset();
}

std::vector<int> YSTMLTableRow::GetFixedWidths(const YSTMLContext& context) const {
    std::vector<int> widths;
    for (const auto& cell : cells_) {
        // For a shared cell the negative inset cancels the one added below. The 0 that results
        // keeps it out of the sum in GetWidths.
        const int needed = cell->autoSize      ? cell->Measure(context, kNoLimit).width
                           : !cell->IsShared() ? cell->width.ToPixels(context.drawer, YAxis::X, 0)
                                               : -2 * cell->GetInset();
        widths.push_back(YClampCoordinate(int64_t{needed} + 2 * cell->GetInset()));
    }
    return widths;
}

std::vector<int> YSTMLTableRow::GetWidths(const YSTMLContext& context, int width) const {
    std::vector<int> widths = GetFixedWidths(context);
    // With a width of 200, gaps of 10 and fixed cells of 50, 140 are left, and a cell of 40
    // percent gets 56. If the fixed cells already need more than there is, the shared ones get 0.
    // Fractions are cut off, so a few pixels may stay free at the end.
    const int64_t rest = int64_t{width} - GetGaps() - std::accumulate(widths.begin(), widths.end(), int64_t{0});
    for (size_t i = 0; i < cells_.size(); i++)
        if (cells_[i]->IsShared())
            widths[i] = YClampCoordinate(std::max<int64_t>(rest, 0) * cells_[i]->width.value / 100);
    return widths;
}

int YSTMLTableRow::GetHeight(const YSTMLContext& context, YSize room) const {
    const std::vector<int> widths = GetWidths(context, room.width);
    const int inset = 2 * GetInset();
    int height = 0;
    for (size_t i = 0; i < cells_.size(); i++)
        height = std::max(height, cells_[i]->GetHeight(context, {widths[i], room.height - inset}));
    height += inset;
    if (!height_.IsGiven())
        return height;
    const int wanted = height_.ToPixels(context.drawer, YAxis::Y, room.height);
    // The content's height is the least in either case. A height in pixels is also cut to the
    // room: 50 wanted in a room of 40 gives 40, but content 45 high still gives 45. A percentage
    // is taken of the room and not cut.
    return std::max(height, HasFixedHeight() ? std::min(wanted, room.height) : wanted);
}

YSize YSTMLTableRow::Measure(const YSTMLContext& context, int width) const {
    // A height in pixels is taken as it stands, without measuring the content.
    if (HasFixedHeight())
        return {GetMinimalWidth(context), height_.ToPixels(context.drawer, YAxis::Y, 0)};
    const std::vector<int> widths = GetWidths(context, width);
    // Shared widths can't just be added up, since they must keep their proportions. A cell that
    // needs 50 at 30 percent asks for 167 for all shared cells, rounded up, as 30 percent of 166
    // would be only 49. The largest such demand counts.
    int64_t needed = GetGaps(), shared = 0;
    int height = 0;
    for (size_t i = 0; i < cells_.size(); i++) {
        const YSize size = cells_[i]->Measure(context, widths[i]);
        height = std::max(height, size.height);
        const int share = cells_[i]->width.value;
        if (!cells_[i]->IsShared())
            needed += widths[i];
        else if (share > 0)  // all cells together, so that this one gets what it needs
            shared = std::max(shared, (int64_t{size.width} * 100 + share - 1) / share);
    }
    return {YClampCoordinate(needed + shared), height + 2 * GetInset()};
}

int YSTMLTableRow::GetMinimalWidth(const YSTMLContext& context) const {
    const std::vector<int> widths = GetFixedWidths(context);
    // The same reckoning as in Measure, but from minimal widths. It is also the 64-bit start of
    // the sum below, so the sum is clamped only at its end.
    int64_t shared = 0;
    for (const auto& cell : cells_)
        if (const int share = cell->width.value; cell->IsShared() && share > 0)
            shared = std::max(shared, (int64_t{cell->GetMinimalWidth(context)} * 100 + share - 1) / share);
    return YClampCoordinate(std::accumulate(widths.begin(), widths.end(), shared + GetGaps()));
}

int YSTMLTableRow::GetMinimalHeight(const YSTMLContext& context) const {
    if (HasFixedHeight())
        return height_.ToPixels(context.drawer, YAxis::Y, 0);
    int height = 0;
    for (const auto& cell : cells_)
        height = std::max(height, cell->GetMinimalHeight(context));
    return height + 2 * GetInset();
}

void YSTMLTableRow::Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const {
    // A row has no fill of its own, so a default one draws the border. Its answer is passed on to
    // the cells.
    const bool invertedNow = YSTMLFill().Paint(context, rect, inverted, border_, borderAlpha_);
    const std::vector<int> widths = GetWidths(context, rect.Width());
    YRect place = {rect.left + GetInset(), rect.top + GetInset(), 0, rect.bottom - GetInset()};
    for (size_t i = 0; i < cells_.size(); i++) {
        place.right = place.left + widths[i] - 1;
        cells_[i]->Paint(context, place, invertedNow);
        place.left += widths[i] + cellSpace_;
    }
}

bool YSTMLTableRow::IsMultiLine() const {
    return std::ranges::any_of(cells_, [](const auto& cell) { return cell->IsMultiLine(); });
}
