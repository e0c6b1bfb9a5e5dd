#pragma once

#include "graphics/YDrawer.h"

// Draws into a part of the surface until the end of the scope.
class YClipGuard {
public:
    enum class Mode { Replace, Intersect };

    YClipGuard(YDrawer& drawer, const YRect& rect, Mode mode = Mode::Intersect)
        : drawer_(drawer), saved_(drawer.GetClipRect()) {
        drawer.SetClipRect(mode == Mode::Intersect ? saved_.Intersect(rect) : rect);
    }
    ~YClipGuard() { drawer_.SetClipRect(saved_); }
    YClipGuard(const YClipGuard&) = delete;
    YClipGuard& operator=(const YClipGuard&) = delete;

private:
    YDrawer& drawer_;
    YRect saved_;
};
