#pragma once

#include <algorithm>
#include <vector>

#include "graphs/YPullPoint.h"

// The points of one graph, in a rectangle. Besides its place a Point has a `width` from 0 to 1 and a `type`, an
// enumeration with names.
template <class Point>
class YPullPointList {
public:
    void ClampPoints() {
        using Type = decltype(Point::type);
        for (Point& point : points) {
            point.x = std::max(std::min(point.x, maxX), minX);
            point.y = std::max(std::min(point.y, maxY), minY);
            point.width = std::clamp(point.width, 0.0, 1.0);
            point.type = static_cast<Type>(std::clamp(static_cast<int>(point.type), 0, YEnumCount<Type> - 1));
        }
    }

    // One sub-item "point" for each. Loading replaces the list.
    void SerializePoints(YXMLArchive& archive) {
        archive.Items(u"point", points, [](YXMLArchive& item, Point& point) { point.Serialize(item); });
        if (!archive.IsSaving())
            ClampPoints();
    }

    // The same for a list whose length its owner fixes: points that the document lacks stay as they are.
    void SerializeFixedPoints(YXMLArchive& archive) {
        if (archive.IsSaving())
            return SerializePoints(archive);
        auto point = points.begin();
        for (const auto& subItem : archive.GetItem().GetSubItems()) {
            if (point == points.end())
                break;
            if (!YSameName(subItem->GetName(), u"point"))
                continue;
            YXMLArchive item(*subItem, YXMLArchive::Mode::Load);
            (point++)->Serialize(item);
        }
        ClampPoints();
    }

    std::vector<Point> points;
    double minX = 0;
    double maxX = 1;
    double minY = 0;
    double maxY = 1;
};
