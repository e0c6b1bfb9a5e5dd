/*
 * Declares the look that controls ask for measures and painting. Loading and applying change the
 * style, whereas the measuring and painting methods are const and get their control as const too,
 * so a repaint can ask them without altering either. ApplyConfiguration and StoreConfiguration are
 * counterparts over one kind of item, which is how a choice travels between the style and its
 * configuration window.
 */
#pragma once

#include "windows/YBaseStyle.h"

// The style that windows have: paints everything from pictures and colours that a style package defines.
class YTexturedStyle : public YBaseStyle {
public:
    // Chooses a package and adapts it; the present look stays complete when that fails.
    void ApplyConfiguration(const YXMLItem& configuration) override;
    // The configuration window fills an empty item with this and reads Style, ResizeX and ResizeY
    // from it; a size that is missing there counts as 1.
    void StoreConfiguration(YXMLItem& configuration) const override;
    void LoadDefinition(YWindows& windows) override;
    void LoadResources(YStream& package);

    YSize GetBorder(const YControl& control) const override;
    int GetCaptionHeight(const YControl& control) const override;
    YSize GetCollapsedSize(const YControl& control) const override;
    void ComputeClientRects(const YControl& control, YRect& content, YRect& client) const override;
    void AdjustContentRect(const YControl& control, YRect& content) const override;
    // PrepareControl and ReleaseControl get the control itself to change, unlike the measuring and
    // painting calls.
    void PrepareControl(YControl& control) override;
    void ReleaseControl(YControl& control) override;
    YButton* GetCaptionButtonControl(const YControl& control, const YCaptionButton& button) const override;
    void PaintBackground(const YControl& control, YDrawer& drawer) const override;
    void PaintListItemBackground(const YControl& control, YDrawer& drawer, const YRect& rect,
                                 RowState state) const override;
    void PaintCheckBoxIcon(YDrawer& drawer, const YRect& rect, YCheckBoxState state) const override;
    void PaintTreeExpander(YDrawer& drawer, const YRect& rect, bool isExpanded) const override;
    void PaintTreeLine(YDrawer& drawer, YPoint from, YPoint to) const override;
    void PaintTabItem(YDrawer& drawer, const YRect& rect, bool isSelected) const override;
    void PaintMenuBarItem(YDrawer& drawer, const YRect& rect, bool isSelected, bool isEnabled) const override;
    void PaintSplitter(YDrawer& drawer, const YRect& rect, YAxis movesAlong, bool isPressed) const override;
    double GetTrackerValueAt(const YControl& tracker, int x) const override;
    YRect GetTrackerValueButtonRect(const YControl& tracker) const override;
    ScrollBarSizes GetScrollBarSizes(const YControl& scrollBar) const override;
};
