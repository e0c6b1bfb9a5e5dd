#pragma once

#include "io/YXMLArchive.h"

// A point that people pull around in a graph. Classes derived from it say what else there is to pull.
struct YPullPoint {
    double x = 0;
    double y = 0;
    bool enabled = true;

    void Serialize(YXMLArchive& archive);
};
