#include <algorithm>

#include "graphics/YBitmap.h"
#include "graphics/YRaster.h"

namespace {

// A side of the polygon that is not horizontal, from its upper end to its lower one.
struct YPolygonEdge {
    YPoint from;
    YPoint to;
    bool downwards;  // the way the outline runs along it

    int XAt(int64_t y) const {
        return static_cast<int>(from.x + (int64_t{to.x} - from.x) * (y - from.y) / (int64_t{to.y} - from.y));
    }
};

std::vector<YPolygonEdge> CollectEdges(std::span<const YPoint> points) {
    static constexpr int kFarthest = 1 << 30;  // what is farther away lies there, so that products fit
    const auto limit = [](YPoint point) {
        return YPoint{std::clamp(point.x, -kFarthest, kFarthest), std::clamp(point.y, -kFarthest, kFarthest)};
    };
    std::vector<YPolygonEdge> edges;
    for (size_t i = 0; i < points.size(); i++) {
        const YPoint point = limit(points[i]), previous = limit(points[i > 0 ? i - 1 : points.size() - 1]);
        if (previous.y < point.y)
            edges.push_back({previous, point, true});
        else if (previous.y > point.y)
            edges.push_back({point, previous, false});
    }
    std::ranges::stable_sort(edges, {}, [](const YPolygonEdge& edge) { return std::pair(edge.from.y, edge.from.x); });
    return edges;
}

struct Crossing {
    const YPolygonEdge* edge;
    int x;  // in the present row
};

// Finds where the span that begins at crossing `first` ends: behind the edges of the same direction, at the first of
// the other one.
size_t FindSpanEnd(std::span<const Crossing> crossings, size_t first) {
    const bool direction = crossings[first].edge->downwards;
    const size_t count = crossings.size();
    size_t i = first + 1;
    while (i + 1 < count) {
        const bool turnsHere = i + 2 < count && crossings[i].x == crossings[i + 1].x &&
                               crossings[i].edge->downwards != crossings[i + 1].edge->downwards;
        if (turnsHere) {  // the outline only touches this row
            i += 2;
            continue;
        }
        if (crossings[i].edge->downwards != direction)
            break;
        i++;
    }
    if (i + 2 < count && crossings[i].x != crossings[i - 1].x)
        while (i + 2 < count && crossings[i + 1].edge->downwards != direction)
            i++;
    return std::min(i, count - 1);
}

}  // namespace

void YBitmap::FillPolygon(std::span<const YPoint> points, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    const std::vector<YPolygonEdge> edges = CollectEdges(points);
    if (edges.empty() || target.clip.IsEmpty())
        return;
    const int lowest = std::ranges::max(edges, {}, [](const YPolygonEdge& edge) { return edge.to.y; }).to.y;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        std::vector<Crossing> crossings;  // edges that meet in a pixel keep the order of the row above
        auto begun = edges.begin();
        const int top = std::max(edges.front().from.y, target.clip.top - 1),
                  bottom = std::min(lowest, target.clip.bottom);
        for (int y = top; y <= bottom; y++) {
            std::erase_if(crossings, [y](const Crossing& crossing) { return crossing.edge->to.y < y; });
            for (; begun != edges.end() && begun->from.y <= y; ++begun)
                if (begun->to.y >= y)
                    crossings.push_back({&*begun});
            for (Crossing& crossing : crossings)
                crossing.x = crossing.edge->XAt(y);
            std::ranges::stable_sort(crossings, {}, &Crossing::x);
            if (y < target.clip.top)
                continue;
            int64_t next = target.clip.left;  // no pixel comes twice
            for (size_t i = 0; i < crossings.size(); i++) {
                next = std::max<int64_t>(next, crossings[i].x);
                i = FindSpanEnd(crossings, i);
                plotter.Fill(next, y, crossings[i].x, y);
                next = std::max<int64_t>(next, int64_t{crossings[i].x} + 1);
            }
        }
    });
}
