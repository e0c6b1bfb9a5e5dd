#pragma once

#include "controls/YAlignment.h"
#include "style/YStyleIds.h"

class YBitmap;
class YCursor;

// What layouts ask of a control. Changes show at the next YControl::InvalidateMinimalSizes.
struct YPlacing {
    YSize ratio{100, 100};  // its share of the room that is left; 0 keeps its own size along that axis
    YSize border;           // kept free around it in its cell
    YAlignment alignment;   // in a cell that is larger, along an axis with ratio 0
    int space = 0;          // further room behind it in a row or column
    int columns = 1;        // cells that it covers in a grid
    int rows = 1;

    YSize minimalClientSize;        // before scaling; 0 = none
    float aspect = 1;               // of a control with fitsAspect, against the screen's
    bool isPlastic = false;         // one length follows from the other, as with wrapped text; see ComputePlasticSize
    bool fitsAspect = false;        // is sized so that its plastic content has about the proportions of the screen
    bool measuresItself = true;     // its minimal size is computed; else code sets it
    bool holdsFreeChildren = true;  // children without a layout count in the minimal size
    bool isOverlay = false;         // lies over its parent's whole area and counts nowhere
    bool ignoresScrolling = false;  // stays where it is when its parent scrolls
    bool adaptsToContent = true;    // see YControl::AdaptSizes
    bool exactSize = false;         // is as large as it needs at each measuring, and gets smaller again: a menu
};

// Who wants help: F1, which goes on to the host when there is none, or a button, which always gets an answer.
enum class YHelpRequest { Key, Button };

// How a control behaves towards the user. All of it may be changed at any time.
struct YControlOptions {
    bool tabStop = true;
    bool acceptsInput = true;             // the mouse reaches it and it can get the focus
    bool ignoresParentEnabled = false;    // works although its parent's children are disabled
    bool leavesFeedbackToParent = false;  // pointer shape, hover and press are the parent's affair
    bool letsPressesThrough = false;      // the window gets them, too: it is moved by its caption bar
    bool showsHover = false;              // repaints when the pointer comes and goes and when it is pressed
    bool showsPress = true;               // the pressed state is part of its draw state
    bool acceptsFiles = false;            // see DropFiles
    bool hasPopupOpen = false;            // hears the mouse although another window of ours is active
    bool staysWithParent = false;         // survives DeleteChildren
    bool textShadow = true;               // as strong as the style says
    bool invertedLook = false;            // swaps light and dark: something selected or pressed

    bool usesParentHelp = false;
    bool inHelp = true;          // included in help pages and documentation
    bool collectsHelp = true;    // its help page tells about its parts, too
    bool isHelpSection = false;  // the documentation has a section of its own for it

    bool savesState = true;  // with its parent's
    bool savesChildren = true;
};

// Further options of a window.
struct YWindowOptions {
    bool isMenu = false;  // no window manager touches it, and a press anywhere else makes it inactive
    bool closesOnEscape = true;
    bool closesWhenInactive = false;  // a dialog only
    bool movesByDragArea = true;      // only there, else wherever no control wants the press
    bool hearsMouseInactive = false;  // becomes active when the pointer moves over it
    bool asksBeforeClosing = false;   // Escape and the button in its caption bar
    bool opensHelpByF1 = true;
    bool centred = true;      // when it first appears, unless its saved position is known
    bool thinBorder = false;  // the style's window border in place of the one of its control type

    bool savesFile = true;           // keeps its state in a file of its own, see SaveStateToFile
    bool savesOnlyAccepted = false;  // the file is only written when the window closes with result 0 or 1
    bool savesPosition = true;
    bool savesSize = true;
};

// What the style paints of a value, a check or a scroll position. The controls that have one answer it.
struct YControlLook {
    double from = 0;  // the part of a tracker, progress bar, knob or rotator that is filled, of 0..1
    double to = 0;
    bool hasValueButton = false;  // a tracker with a button at its right end that shows the value

    YCheckBoxState check = YCheckBoxState::Off;
    bool isRadio = false;
    const YBitmap* picture = nullptr;  // in place of the style's own check mark
    uint8_t pictureOpacity = 255;

    YSpan thumb;  // of a scroll bar, along it
};

struct YPointerShape {
    YStdCursor shape = YStdCursor::Arrow;
    const YCursor* own = nullptr;  // in place of the style's
};
