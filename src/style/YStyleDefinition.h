#pragma once

#include <array>

#include "controls/YControlType.h"
#include "graphics/YFont.h"
#include "io/YResourcePack.h"
#include "style/YCursor.h"
#include "style/YStyleIds.h"
#include "style/YStyleImageSet.h"

// What the user may change about a style.
struct YStyleSettings {
    std::array<YColor, 4> mainColors;  // tint its pictures and surfaces
    double scaleX = 1;
    double scaleY = 1;
};

// A control that may have a caption bar.
struct YStyleCaption {
    YStyleImageSet image;
    YColor textColor;
    YColorOp textOp = YColorOp::Alphablend;
    YStdFont font = YStdFont::Normal;
    int height = 0;
    int topBorder = 0;
    int imageHeight = 0;
    YRect contentBorder;  // what the bar keeps free on each side of text and buttons
    int textOffset = 0;
    bool backgroundBelow = false;  // the control's own background begins below the bar
    bool centred = true;
};
struct YStyleCaptionedElement {
    YStyleImageSet image;
    std::array<YStyleCaption, 3> captions;  // small, normal, large

    const YStyleCaption* GetCaption(YCaptionType type) const {
        return type == YCaptionType::None ? nullptr : &captions[static_cast<int>(type) - 1];
    }
};

struct YStyleButton {
    YStyleImageSet image;
    YPoint contentMove;  // while it is pressed
};
struct YStyleCheckBox {
    YStyleImageSet image;
    std::array<YStyleImageSet, YEnumCount<YCheckBoxState>> marks;
};
struct YStyleValueBar {
    YStyleImageSet image, selector, valueButton;
    bool selectorOverlay = false;  // the background also lies below the selector
    int border = 0;                // at both ends of the track
    bool hasValueButton = false;
};
struct YStyleDial {
    YStyleImageSet image, selector, valueButton;
    YStyleImageSet arc;           // lies over the image as far as the value reaches; may be missing
    double baseAngle = 0.785398;  // from straight down to the place of the lowest value, in radians
    double selectorRatio = 0.5;   // distance of the selector from the centre, of the radius
};
struct YStyleScrollBar {
    YStyleImageSet image, thumb;
    int arrowSize = 0;
};
struct YStyleItems {
    YStyleImageSet image, item, selectedItem;
};
struct YStyleRows {
    YStyleImageSet current, selected;
};

// A style as its package defines it, ready to paint: in the user's size and colours.
struct YStyleDefinition {
    // Raises when something required is missing or damaged.
    static std::unique_ptr<YStyleDefinition> Load(YResourcePack& package, const YStyleSettings& settings);

    YStyleSettings settings;
    mutable std::array<YFont, YEnumCount<YStdFont>> fonts;  // they keep the characters that were drawn
    std::array<YBitmap, YEnumCount<YStdIcon>> icons;
    std::array<YBitmap, YEnumCount<YStdBitmap>> bitmaps;
    std::array<YCursor, YEnumCount<YStdCursor>> cursors;
    std::array<YColor, YEnumCount<YStdColor>> colors;
    std::array<int, YEnumCount<YStdMetric>> metrics{};
    float disabledOpacity = 1, focusedOpacity = 1, highlightedOpacity = 1, clickedOpacity = 1;

    struct Type {
        YSize minimalSize;
        YSize defaultSize;
        YSize border;
        YPoint contentOffset;
        int invert = -1;  // 1 swaps light and dark in its content, 0 does not, -1 follows the parent
        uint8_t textShadow = 100;
    };
    std::array<Type, YEnumCount<YControlType>> types;
    Type& TypeOf(YControlType type) { return types[static_cast<int>(type)]; }
    const Type& TypeOf(YControlType type) const { return types[static_cast<int>(type)]; }

    YStyleCaptionedElement window, panel, control, edit, menu;
    YSize dialogBorder;  // of windows that have an owner
    YStyleButton button, captionButton;
    YStyleCheckBox checkBox, radioButton;
    YStyleValueBar tracker, progressBar;
    YStyleDial rotator, knob;
    YStyleScrollBar hScrollBar, vScrollBar;
    YStyleItems tabSet, menuBar;
    YStyleRows listRows, menuRows;
    std::array<std::shared_ptr<const YBitmap>, YEnumCount<YCheckBoxState>> rowMarks;
    uint8_t rowMarkOpacity = 255;
    YColor treeLine, treeFill;
    int treeCrossInset = 3;
    YStyleImageSet vSplitter, hSplitter;
};
