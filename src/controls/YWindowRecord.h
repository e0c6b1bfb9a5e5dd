#pragma once

#include <vector>

#include "controls/YControlOptions.h"
#include "controls/YWindowLock.h"
#include "core/YLock.h"
#include "graphics/YBitmap.h"

class YStyle;

// The edges of a window that are dragged.
struct YDragEdges {
    bool left = false;
    bool right = false;
    bool top = false;
    bool bottom = false;

    bool Any() const { return left || right || top || bottom; }
    bool operator==(const YDragEdges&) const = default;
};

// What only the top control of a tree has. The control tree and the window system share it; everybody else asks the
// operations of YControl.
struct YWindowRecord {
    std::shared_ptr<YERWLock> lock;       // from MakeTopLevelWindow on
    YStyle* style = nullptr;              // null: the default style
    YBitmap image;                        // what the window shows; controls are painted into it, then it is presented
    YLock dirtyLock;                      // around the dirty rectangles of the tree, and inside every other lock
    std::unique_ptr<YBitmap> background;  // covers the whole window, which then has a fixed size

    YWindowOptions options;
    bool isNative = false;    // the window system has a window for it
    bool isReady = false;     // laid out; until then nothing is repainted
    bool isActive = false;    // has the keys
    bool isEmbedded = false;  // inside a window of the host
    bool isClicked = false;   // a mouse button was pressed since the last Tab
    YAxes resizable;          // along which axes its content can use more room

    YControl* focused = nullptr;              // has the focus
    std::vector<YControl*> fallbackHandlers;  // get what nobody handled, in this order

    enum class ShownAs { Nothing, Window, Modeless, Modal };
    ShownAs shownAs = ShownAs::Nothing;
    bool IsDialog() const { return shownAs == ShownAs::Modal || shownAs == ShownAs::Modeless; }
    int modalResult = 0;
    YControl* owner = nullptr;  // stays below this window
    std::vector<YControl*> owned;
    YPoint fromOwner;  // where it opened, unless an edge of the screen has kept it from there

    enum class Drag { None, Move, Resize };
    Drag drag = Drag::None;
    YDragEdges dragEdges;
    YPoint dragStart;  // where the pointer took the window, seen from the corner or the border that follows it

    bool adapted = true;  // see YControl::AdaptSizes
    bool minimalSizesValid = false;
    bool stateRestored = false;  // tried once
    bool positionRestored = false;
};
