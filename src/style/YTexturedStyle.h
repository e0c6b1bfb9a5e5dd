#pragma once

#include "core/YStringList.h"
#include "style/YBaseStyle.h"

struct YControlLook;

// The style that windows have: paints everything from pictures and colours that a style package defines.
//
// A package is a file "<name>.yrf" in a folder of styles. The library carries one inside, which serves when there is
// no such file.
class YTexturedStyle : public YBaseStyle {
public:
    YComponentDescription GetDescription() const override;

    // Chooses a package, its main colours and its size; LoadDefinition makes them visible. When either of them raises,
    // everything stays as it was. The first look never fails for a damaged file: the package inside the library serves.
    void ApplyConfiguration(const YXMLItem& configuration) override;
    void ApplyColorsAndSize(const YXMLItem& configuration);  // the same without another package
    void StoreConfiguration(YXMLItem& configuration) const override;
    void LoadDefinition(YWindows& windows) override;
    void LoadDefinition();

    void LoadResources(YStream& package);        // in place of a file; needs LoadDefinition, too
    void SaveResources(YStream& package) const;  // with the present colours and size

    YString ownFolder;                  // of packages for this style alone; empty: the first one that holds a style
    YString GetStyleFolder() const;     // empty when there is none
    YStringList GetStyleNames() const;  // in that folder, sorted

    int GetCaptionHeight(const YControl& control) const override;
    YSize GetCollapsedSize(const YControl& control) const override;
    void ComputeClientRects(const YControl& control, YRect& content, YRect& client) const override;
    void AdjustContentRect(const YControl& control, YRect& content) const override;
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

private:
    struct Source {
        std::shared_ptr<YResourcePack> package;
        YString name;
        YStyleSettings settings;
    };
    void UsePackage(std::shared_ptr<YResourcePack> package);

    const YStyleCaptionedElement* GetCaptionedElement(const YControl& control) const;
    const YStyleCaption* GetCaption(const YControl& control) const;
    void PaintCaptioned(const YStyleCaptionedElement& element, const YControl& control, YDrawer& drawer) const;
    void PaintCaptionText(const YStyleCaption& caption, const YControl& control, YDrawer& drawer) const;
    void PaintResizeGrip(const YControl& window, YDrawer& drawer) const;
    void PaintCheckBox(const YControl& control, YDrawer& drawer) const;
    void PaintValueBar(const YStyleValueBar& bar, const YControl& control, YDrawer& drawer) const;
    void PaintRotator(const YControl& control, YDrawer& drawer) const;
    void PaintKnob(const YControl& control, YDrawer& drawer) const;
    static void PaintDial(const YStyleDial& dial, const YRect& rect, const YControlLook& look, YDrawer& drawer);
    void PaintScrollBar(const YStyleScrollBar& bar, YAxis axis, const YControl& control, YDrawer& drawer) const;

    Source present_;  // what is shown; without package until something is
    Source next_;     // what the next LoadDefinition shows
};
