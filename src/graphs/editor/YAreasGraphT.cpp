/*
 * Paints named areas as framed boxes with a text and stores them in XML. Painting first finds the
 * rows in use among the shown areas, then turns rows into pixel lines and the ends of each area
 * into columns, and hands the box to PaintArea. The ends pass through a value object made by the
 * derived class, both for their place on the x axis and for their stored form. Painting and
 * storing hold the lock throughout, as both walk the same list.
 */
#include "graphs/editor/YAreasGraphT.h"

#include <cmath>
#include <tuple>

#include "graphics/YClipGuard.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YGraphWithRanges.h"

void YAreasGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    const YLockGuard guard(lock);
    int64_t lowest = INT64_MAX, highest = 0;  // rows that are in use
    for (const Area& area : areas)
        if (area.shown) {
            lowest = std::min<int64_t>(lowest, area.row);
            // Widened before adding, since row plus height may exceed an int.
            highest = std::max(highest, int64_t{area.row} + area.height);
        }
    // Also true when no area is shown, as lowest is still INT64_MAX then. The division below needs
    // at least one row.
    if (lowest >= highest)
        return;
    const YRect& plot = editor.GetPlot();
    const YClipGuard clip(drawer, plot);
    const double height =
        fillsHeight ? (plot.bottom - plot.top) / static_cast<double>(highest - lowest) : drawer.ScaleY(rowHeight);
    // Rows count from the lowest one in use when they fill the plot, otherwise from row 0.
    const auto lineOf = [&](int64_t row) {
        const double distance = height * static_cast<double>(fillsHeight ? row - lowest : row);
        const double line = rowsFromTop ? plot.top + distance : plot.bottom - distance;
        // Far rows stop one pixel beyond the plot, so that the result fits an int.
        return static_cast<int>(std::lround(std::clamp(line, plot.top - 1.0, plot.bottom + 1.0)));
    };
    const YGraphMapping mapping({}, editor);
    const auto columnOf = [&](double end) {
        return static_cast<int>(mapping.ToPixelX(MakeValue(&end, lowest_, highest_)->GetNormalized()));
    };
    for (const Area& area : areas) {
        if (!area.shown)
            continue;
        // Mirrors the rows in use: with lowest 2 and highest 5, an area at row 2 of height 1 moves
        // to 5 + 2 - 2 - 1 = 4.
        const int64_t row = invertsRows ? highest + lowest - area.row - area.height : area.row;
        const int rows[] = {lineOf(row), lineOf(row + area.height)},
                  columns[] = {columnOf(area.min), columnOf(area.max)};
        // Which line is the upper one depends on rowsFromTop, and min may exceed max.
        const auto [top, bottom] = std::minmax(rows[0], rows[1]);
        const auto [left, right] = std::minmax(columns[0], columns[1]);
        PaintArea(drawer, area, {left, top, right, bottom});
    }
}

void YAreasGraph::PaintArea(YDrawer& drawer, const Area& area, const YRect& rect) const {
    constexpr int kBright = 160;
    const int opacity = static_cast<int>(std::clamp(areaOpacity, 0.0, 1.0) * 255);
    const YColor color = area.color.Faded(opacity), text = drawer.GetColor(YStdColor::Text);
    drawer.FillRectangle(rect, color);
    drawer.DrawFrame(rect, 0, area.color.WithAlpha(opacity));
    // A largest channel of 255 at alpha 127 gives 127 and keeps the text colour; at alpha 200 it
    // gives 200 and inverts it.
    const bool isBright = color.Largest() * color.alpha / 255 > kBright;  // over the dark plot
    drawer.AlignedTextOut(drawer.GetFont(YStdFont::Small),
                          {rect.left + 4, rect.top + 1, rect.right - 1, rect.bottom - 1}, area.name,
                          YTextFlags::Bottom | YTextFlags::SingleLine, isBright ? text.Inverted() : text);
}

void YAreasGraph::Serialize(YXMLArchive& archive) {
    const YLockGuard guard(lock);
    archive.Value(u"RowHeight", rowHeight, 20);
    archive.Value(u"FromTop", rowsFromTop, false);
    archive.Value(u"InvertRows", invertsRows, false);
    archive.Value(u"MaximizeRows", fillsHeight, false);
    archive.Value(u"Alpha", areaOpacity, 0.5);
    archive.Items(u"Item", areas, [this](YXMLArchive& item, Area& area) { SerializeArea(item, area); });
}

void YAreasGraph::SerializeArea(YXMLArchive& archive, Area& area) const {
    constexpr int kStoredBits = 3;
    const std::tuple<std::u16string_view, double*, double> ends[] = {{u"Min", &area.min, lowest_},
                                                                     {u"Max", &area.max, highest_}};
    for (const auto& [name, end, usual] : ends) {
        if (!archive.IsSaving())
            *end = usual;  // where the document lacks it
        // Bound to the field itself, so loading the value fills the area.
        const auto value = MakeValue(end, lowest_, highest_);
        archive.Sub(name, [&](YXMLArchive& item) {
            item.IsSaving() ? value->SaveXml(item.GetItem()) : value->LoadXml(item.GetItem());
        });
    }
    // The colour travels as text and is parsed once the text has been read.
    YString color = area.color.ToText();
    archive.ValueAlways(u"Color", color, {});
    archive.ValueAlways(u"Enabled", area.shown, 1);
    if (!archive.IsSaving()) {
        area.color = YParseHexColor(color);
        // Keeps the two lowest bits: 5 becomes 1, and 4 becomes 0, which hides the area.
        area.shown &= kStoredBits;
    }
    archive.ValueAlways(u"Row", area.row, area.row);
    archive.ValueAlways(u"Height", area.height, area.height);
    archive.ValueAlways(u"Name", area.name, area.name);
}
