#pragma once

#include <optional>

#include "controls/YControl.h"
#include "core/YObjectSlots8.h"

class YGraphEditor;

// The values at the edges of a graph while nothing is zoomed.
struct YGraphRanges {
    double minX = 0;
    double maxX = 1;
    double minY = 0;
    double maxY = 1;
    bool operator==(const YGraphRanges&) const = default;
};

// In place of the editor's labels an axis counts from 1 to this; 0 leaves them.
struct YGraphUnits {
    int x = 0;
    int y = 0;
};

// One layer of a YGraphEditor: a curve, points to drag, bars. The editor draws axes and grid, zooms, and shares out
// the mouse; a graph paints itself into the plot and answers for what it shows there. Its owner keeps it and adds it
// with YGraphEditor::AddGraph; either of the two may end first.
//
// All points are in the editor's coordinates. GUI thread, under the lock of the editor's window; a graph whose data
// belong to another thread, too, takes their lock itself.
class YGraph : public YEventTarget {
public:
    class YOverlayPainter;

    YGraph() = default;
    ~YGraph() override;
    YGraph(const YGraph&) = delete;
    YGraph& operator=(const YGraph&) = delete;

    // Plain data for everybody, read whenever they are needed.
    bool isEditable = true;  // hears mouse and keys, while it is visible
    bool isVisible = true;
    bool isOverlay = false;     // lies over the editor's other controls; chosen before it is added
    bool isForeground = false;  // painted after all that are not
    YStdColor color = YStdColor::Shape;
    YColor ownColor;  // in place of `color`, unless its alpha is 0
    float opacity = 1;
    YGraphEditor* GetEditor() const { return editor_; }  // that shows it, or null
    YObjectSlots8 attachments;                           // what its owner hangs on it
    YOverlayPainter* overlayPainter = nullptr;           // the editor's; it can be repainted by itself

    virtual YColor GetColor(const YDrawer& drawer) const;
    virtual YGraphRanges GetRanges() const { return {}; }
    virtual YGraphUnits GetUnits() const { return {}; }  // counts while it is visible
    virtual void Paint(YGraphEditor&, YDrawer&) {}

    // Answers whether it was handled: then no other graph and no control gets it. Keys and the wheel come here, too.
    virtual bool HandleMouse(YGraphEditor&, const YSystemEvent&) { return false; }
    virtual std::optional<YStdCursor> HitTest(const YGraphEditor&, YPoint) const { return {}; }  // the pointer's shape
    virtual void GetHelpText(YXMLItem&) const {}                                                 // adds how it is used

    // The plot has another place or shows another part of the ranges.
    virtual void UpdateMapping(YGraphEditor&) {}

    // What belongs to the editor's state, such as a selection. Answers whether anything was written.
    virtual bool SaveState(YXMLItem&) const { return false; }
    virtual void LoadState(const YXMLItem&) {}

private:
    friend class YGraphEditor;
    YGraphEditor* editor_ = nullptr;
};
