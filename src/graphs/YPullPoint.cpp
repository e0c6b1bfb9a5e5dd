/*
 * Stores and loads a point's place and its enabled flag.
 */
#include "graphs/YPullPoint.h"

void YPullPoint::Serialize(YXMLArchive& archive) {
    archive.ValueAlways(u"x", x, x);
    archive.ValueAlways(u"y", y, y);
    archive.Value(u"enabled", enabled, true);
}
