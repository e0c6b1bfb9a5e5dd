#pragma once

#include "controls/YAxis.h"
#include "controls/YControlType.h"
#include "controls/YRenderer.h"
#include "core/YEvent.h"
#include "style/YStyleIds.h"
#include "windows/YComponentDescription.h"

class YAlphaMask;
class YButton;
class YCaptionButton;
class YControl;
class YCursor;
class YFont;
class YWindows;
class YXMLItem;

// How everything looks: fonts, colours, lengths, the borders of each type of control, and the painting of their
// backgrounds and parts. Each window has one. GUI thread.
//
// Operations that are given a control read its type, caption and size, and its GetLook.
class YStyle : public YEventTarget {
public:
    virtual YComponentDescription GetDescription() const = 0;

    virtual const YBitmap* GetIcon(YStdIcon icon) const = 0;
    virtual const YBitmap* GetBitmap(YStdBitmap bitmap) const = 0;
    virtual YFont* GetFont(YStdFont font) const = 0;
    virtual const YCursor* GetCursor(YStdCursor cursor) const = 0;
    virtual YColor GetColor(YStdColor color) const = 0;  // as it was defined
    virtual YColor GetColor(YStdColor color, const YControl& control, YDrawState state) const = 0;
    virtual int GetMetric(YStdMetric metric) const = 0;
    virtual uint8_t GetTextShadowAlpha(const YControl& control) const = 0;
    virtual int ScaleX(int length) const = 0;  // towards zero
    virtual int ScaleY(int length) const = 0;
    virtual YRenderer& GetRenderer() = 0;

    // Geometry. A border stands on both sides; with a caption, the caption bar takes the place of the upper one.
    virtual YSize GetBorder(const YControl& control) const = 0;
    virtual int GetCaptionHeight(const YControl& control) const = 0;  // 0 without a caption
    YSize GetOuterSize(const YControl& control, YSize client) const;
    int AddBorder(const YControl& control, YAxis axis, int length) const;  // without regard to a caption
    int RemoveBorder(const YControl& control, YAxis axis, int length) const;
    virtual YSize GetTypeMinimalSize(const YControl& control) const = 0;  // of its client area
    virtual YSize GetTypeDefaultSize(const YControl& control) const = 0;
    virtual YSize GetCollapsedSize(const YControl& control) const = 0;  // 0 keeps the full length
    virtual void ComputeClientRects(const YControl& control, YRect& content, YRect& client) const = 0;
    virtual void AdjustContentRect(const YControl& control, YRect& content) const = 0;  // for its draw state
    virtual bool HitTestShape(const YControl& control, YPoint point) const;             // relative to the control
    virtual bool HitTestCaption(const YControl& control, YPoint point) const;
    virtual void ApplyWindowShape(const YControl&, YAlphaMask&) const {}  // an empty mask: a rectangle

    // Updates what the style itself adds to a control, such as the buttons of its caption bar.
    virtual void PrepareControl(YControl& control) = 0;
    virtual void ReleaseControl(YControl& control) = 0;
    virtual YButton* GetCaptionButtonControl(const YControl&, const YCaptionButton&) const { return nullptr; }

    virtual void PaintBackground(const YControl& control, YDrawer& drawer) const = 0;

    // Parts that controls paint in themselves, in the draw state of the drawer.
    struct RowState {
        bool isEnabled = true;
        bool isSelected = false;
        bool isCurrent = false;  // has the frame that the arrow keys move
    };
    virtual void PaintListItemBackground(const YControl& control, YDrawer& drawer, const YRect& rect,
                                         RowState state) const = 0;
    virtual void PaintCheckBoxIcon(YDrawer& drawer, const YRect& rect, YCheckBoxState state) const = 0;
    virtual void PaintTreeExpander(YDrawer& drawer, const YRect& rect, bool isExpanded) const = 0;
    virtual void PaintTreeLine(YDrawer& drawer, YPoint from, YPoint to) const = 0;
    virtual void PaintTabItem(YDrawer& drawer, const YRect& rect, bool isSelected) const = 0;
    virtual void PaintMenuBarItem(YDrawer& drawer, const YRect& rect, bool isSelected, bool isEnabled) const = 0;
    virtual void PaintSplitter(YDrawer& drawer, const YRect& rect, YAxis movesAlong, bool isPressed) const = 0;

    // Where the parts of a control are that the mouse acts on.
    virtual double GetTrackerValueAt(const YControl& tracker, int x) const = 0;  // 0..1 inside the track
    virtual YRect GetTrackerValueButtonRect(const YControl& tracker) const = 0;  // empty: it has none
    struct ScrollBarSizes {
        int arrow = 0;  // at both ends
        int minimalThumb = 0;
    };
    virtual ScrollBarSizes GetScrollBarSizes(const YControl& scrollBar) const = 0;

    // What the user chose: the look, its main colours and its size. LoadDefinition makes it visible.
    virtual void ApplyConfiguration(const YXMLItem&) {}
    virtual void StoreConfiguration(YXMLItem&) const {}
    virtual void LoadDefinition(YWindows&) {}
};
