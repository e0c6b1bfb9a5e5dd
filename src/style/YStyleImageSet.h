#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "controls/YAxis.h"
#include "graphics/YDrawer.h"

// A picture for places of at least this size. Copies share its pixels.
struct YStyleImageLayer {
    std::shared_ptr<const YBitmap> bitmap;
    YSize least;
    YDrawer::NinePatch patch;
};

// How an element looks in one state: the first picture that fits, and over it a filled and outlined rectangle.
struct YStyleImageState {
    std::vector<YStyleImageLayer> layers;
    YSize size;  // of the first picture
    bool minimalSizeByCorners = false;
    uint8_t opacity = 255;
    YColorOp op = YColorOp::Alphablend;

    YColor fill;
    YColor outline;
    YSize inset;  // of the rectangle on each side
    int cornerRadius = 0;
    int gradient = 0;  // how much the middle of a square fill is darker, or lighter when the fill is dark

    void Paint(YDrawer& drawer, const YRect& rect, uint8_t opacity = 255) const;
    void PaintInMiddle(YDrawer& drawer, const YRect& rect, uint8_t opacity) const;  // the picture keeps its size
    void PaintAtTop(YDrawer& drawer, const YRect& rect, uint8_t opacity) const;     // as high as `size`, cut at the end
    YSize GetMinimalSize() const;

private:
    const YStyleImageLayer* FindLayer(const YRect& rect) const;
    void PaintRectangle(YDrawer& drawer, const YRect& rect, uint8_t opacity) const;
};

// The states of an element. A missing one looks like the next plainer one.
struct YStyleImageSet {
    struct State {
        std::optional<YStyleImageState> image;
        uint8_t opacity = 255;  // in force even when the picture is that of another state
    };
    State normal, focused, highlighted, focusedHighlighted, clicked, clickedHighlighted, focusedClicked, disabled;
    YSize border;  // what a control with this background keeps free on each side
    YPoint contentOffset;

    const YStyleImageState& SelectImage(YDrawState state) const;
    uint8_t SelectOpacity(YDrawState state) const;
    void Paint(YDrawer& drawer, const YRect& rect, YDrawState state) const {
        SelectImage(state).Paint(drawer, rect, SelectOpacity(state));
    }
    YSize GetMinimalSize() const { return SelectImage({}).GetMinimalSize(); }
    YSize GetSize() const { return SelectImage({}).size; }
};
