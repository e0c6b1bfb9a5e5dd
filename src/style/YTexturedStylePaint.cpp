/*
 * Paints controls from the picture sets in definition_, mostly picked by the drawer's state.
 * PaintBackground serves whole controls: a captioned element comes first, then the control type
 * decides which painter goes on top of it. Rows, tree marks, tab items and splitters are parts of
 * a control and have entries of their own. The tracker methods at the end undo the layout of
 * PaintValueBar, so their arithmetic must change together. Rectangles include their right and
 * bottom pixels.
 */
#include <cmath>
#include <numbers>

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "graphics/YClipGuard.h"
#include "style/YTexturedStyle.h"
#include "windows/YCaptionBar.h"

namespace {

// A value button is only there when the track keeps some room beside it.
constexpr double kLeastWidthWithButton = 1.3;

// Returns 0 for no button. Style and control must both want one, and the control must be at least
// 1.3 times as wide: with a button of 50 pixels, a control of 60 gets none and one of 70 does.
// Painting and both tracker methods rely on this one answer.
int GetValueButtonWidth(const YStyleValueBar& bar, const YControl& control) {
    if (!bar.hasValueButton || !control.GetLook().hasValueButton)
        return 0;
    const int width = bar.valueButton.GetMinimalSize().width;
    return control.GetSize().width >= kLeastWidthWithButton * width ? width : 0;
}

// As large as fits with the same proportions.
YSize FitInto(YSize size, YSize room) {
    if (size.IsEmpty() || room.IsEmpty())
        return size;
    // The tighter direction decides, and a picture may also grow: 100 x 50 in 60 x 60 gives
    // min(0.6, 1.2) = 0.6, so 60 x 30. Empty sizes have left above, as they would divide by zero.
    const double factor =
        std::min(static_cast<double>(room.width) / size.width, static_cast<double>(room.height) / size.height);
    return {static_cast<int>(std::lround(size.width * factor)), static_cast<int>(std::lround(size.height * factor))};
}

// What of a picture lies between two angles, clockwise around its middle from straight down.
YBitmap CutSector(const YBitmap& picture, double from, double to) {
    YBitmap sector = picture;
    const double middleX = (sector.GetWidth() - 1) / 2.0, middleY = (sector.GetHeight() - 1) / 2.0;
    for (int y = 0; y < sector.GetHeight(); y++) {
        YColor* row = sector.GetRow(y);
        for (int x = 0; x < sector.GetWidth(); x++) {
            const double right = x - middleX, down = y - middleY;
            // The axes are turned so that the angle grows clockwise: left is pi / 2, up is pi,
            // right is 3 pi / 2. PaintDial places its selector by the same rule.
            const double own = std::atan2(right, -down) + std::numbers::pi;
            const auto isBefore = [&](double angle) {  // smoothed over one pixel
                // The angle left to go times the distance from the middle is a length along the
                // arc in pixels, so the soft edge is equally wide at every radius. A pixel right
                // on the edge gets 0.5.
                return std::clamp((angle - own) * std::hypot(right, down) + 0.5, 0.0, 1.0);
            };
            row[x].alpha = static_cast<uint8_t>(row[x].alpha * std::max(0.0, isBefore(to) - isBefore(from)));
        }
    }
    return sector;
}

// Ends with dots where there is no room for all of it.
YString Shorten(YFont& font, const YString& text, int width) {
    if (font.GetTextWidth(text) <= width)
        return text;
    const YString dots = u"\u2026";
    int count = font.GetCharsFittingWidth(text, std::max(0, width - font.GetTextWidth(dots))).count;
    // Drops spaces before the dots, which would otherwise stand apart from the last word.
    while (count > 0 && text[count - 1] == u' ')
        count--;
    return text.Mid(0, count) + dots;
}

}  // namespace

void YTexturedStyle::PaintBackground(const YControl& control, YDrawer& drawer) const {
    const YRect rect = control.GetRect();
    const YDrawState state = drawer.GetState();
    if (const YStyleCaptionedElement* element = GetCaptionedElement(control))
        PaintCaptioned(*element, control, drawer);
    switch (control.GetControlType()) {
        case YControlType::Window:
            return PaintResizeGrip(control, drawer);
        case YControlType::Button:
            return definition_->button.image.Paint(drawer, rect, state);
        case YControlType::CaptionButton:
            return definition_->captionButton.image.Paint(drawer, rect, state);
        case YControlType::CheckBox:
            return PaintCheckBox(control, drawer);
        case YControlType::Tracker:
            return PaintValueBar(definition_->tracker, control, drawer);
        case YControlType::ProgressBar:
            return PaintValueBar(definition_->progressBar, control, drawer);
        case YControlType::Rotator:
            return PaintRotator(control, drawer);
        case YControlType::Knob:
            return PaintKnob(control, drawer);
        case YControlType::HScrollBar:
            return PaintScrollBar(definition_->hScrollBar, YAxis::X, control, drawer);
        case YControlType::VScrollBar:
            return PaintScrollBar(definition_->vScrollBar, YAxis::Y, control, drawer);
        case YControlType::TabSet:
            return definition_->tabSet.image.Paint(drawer, rect, state);
        case YControlType::MenuBar:
            return definition_->menuBar.image.Paint(drawer, rect, state);
        default:
            return;
    }
}

// The text comes last so that no picture covers it. Without a caption for this caption type, the
// element's picture fills the whole control.
void YTexturedStyle::PaintCaptioned(const YStyleCaptionedElement& element, const YControl& control,
                                    YDrawer& drawer) const {
    const YDrawState state = drawer.GetState();
    const YRect rect = control.GetRect();
    const YStyleCaption* caption = element.GetCaption(control.GetCaptionType());
    if (!caption)
        return element.image.Paint(drawer, rect, state);

    // The bottom is inclusive: an image height of 24 gives rows 0 to 23, and with backgroundBelow
    // the element's picture starts at row 24. Both count from 0, so the control's rectangle must
    // start there.
    const YRect bar{rect.left, rect.top, rect.right, caption->imageHeight - 1};
    const auto paintBar = [&] {
        caption->image.SelectImage(state).PaintAtTop(drawer, bar, caption->image.SelectOpacity(state));
    };
    if (caption->backgroundBelow) {
        paintBar();
        element.image.Paint(drawer, {rect.left, caption->imageHeight, rect.right, rect.bottom}, state);
    } else {
        element.image.Paint(drawer, rect, state);
        paintBar();
    }
    PaintCaptionText(*caption, control, drawer);
}

// Plain captions go out as one line of text. Caption content, which may hold more than text, gets
// the font, colour and alignment of the style, is shortened if it is too wide, and then paints
// itself. A control without a caption bar gets nothing.
void YTexturedStyle::PaintCaptionText(const YStyleCaption& caption, const YControl& control, YDrawer& drawer) const {
    const YCaptionBar* bar = YCaptionBar::Find(control);
    if (!bar)
        return;
    const YPoint offset{0, caption.textOffset};
    YRect free = bar->GetTextRect().MovedBy(offset);
    const YRect whole = bar->GetWholeRect().MovedBy(offset);
    YColor color = caption.textColor;
    color.alpha = FadeByState(color.alpha, drawer.GetState());
    YFont* font = drawer.GetFont(caption.font);

    // In the middle of the bar, or of what the buttons leave when they are in the way.
    const auto centre = [&](int width) {
        // With whole from 0 to 199 and a text 60 wide, wanted is 70 to 129. If free is only 0 to
        // 99, the intersection is smaller than wanted, and the text goes to the middle of free, 20
        // to 79.
        const YRect wanted{whole.left + (whole.Width() - width) / 2, whole.top,
                           whole.right - (whole.Width() - width) / 2, whole.bottom};
        const int margin = (free.Width() - width) / 2;
        if (width < whole.Width() && free.Intersect(wanted) == wanted)
            free = wanted;
        else
            free = {free.left + margin, free.top, free.right - margin, free.bottom};
    };

    YContentDataRef content = control.GetCaptionContent();
    if (content->IsEmpty()) {
        const YString text = control.GetCaption();
        if (caption.centred)
            centre(font->GetTextWidth(text));
        return drawer.AlignedTextOut(font, free, text, YContentDataRef::kLine, color, caption.textOp);
    }
    YContentData& shown = content.Edit();
    shown.font = caption.font;
    shown.ownTextColor = color;
    shown.alignment = {YAlign::Start, YAlign::Centre};
    const int natural = shown.GetNaturalSize(drawer).width;
    if (natural > free.Width() && shown.HasText()) {
        // The width of all that is not text, which shortening cannot win back. Of 150 in all with
        // 120 of text and 100 free, 30 stay and the text gets 70.
        const int beside = natural - font->GetTextWidth(shown.GetText());
        shown.SetText(Shorten(*font, shown.GetText(), free.Width() - beside));
    }
    if (caption.centred)
        centre(shown.GetNaturalSize(drawer).width);
    shown.Paint(drawer, free);
}

// A small triangle in the lower right corner of top-level windows that can be resized in some
// direction. At a scale of 1, a window of 200 x 100 gets the points (193, 97), (197, 97) and (197,
// 93).
void YTexturedStyle::PaintResizeGrip(const YControl& window, YDrawer& drawer) const {
    if (!window.IsTopLevel() || !window.GetWindowRecord().resizable.Any())
        return;
    constexpr int kOpacity = 180, kNear = 3, kFar = 7;  // pixels from the corner
    const auto [width, height] = window.GetSize();
    const YPoint corner[] = {{width - ScaleX(kFar), height - ScaleY(kNear)},
                             {width - ScaleX(kNear), height - ScaleY(kNear)},
                             {width - ScaleX(kNear), height - ScaleY(kFar)}};
    drawer.FillPolygon(corner, drawer.GetColor(YStdColor::Shape).Faded(kOpacity));
}

// The box picture covers the whole control, while the mark stands in a column at its left, as wide
// as the icon metric. A picture in the look takes the place of the mark.
void YTexturedStyle::PaintCheckBox(const YControl& control, YDrawer& drawer) const {
    const YControlLook look = control.GetLook();
    const YStyleCheckBox& box = look.isRadio ? definition_->radioButton : definition_->checkBox;
    const YRect rect = control.GetRect();
    box.image.Paint(drawer, rect, drawer.GetState());
    const YRect place{0, 0, GetMetric(YStdMetric::CheckBoxIconSize), rect.bottom};
    if (look.picture)
        return drawer.AlignedBlt(place, *look.picture, look.picture->GetBounds(), YPictureFlags::Middle,
                                 look.pictureOpacity);
    // The check state is the index, so the marks must keep the order of its enumeration.
    const YStyleImageSet& mark = box.marks[static_cast<int>(look.check)];
    mark.SelectImage(drawer.GetState()).PaintInMiddle(drawer, place, mark.SelectOpacity(drawer.GetState()));
}

void YTexturedStyle::PaintValueBar(const YStyleValueBar& bar, const YControl& control, YDrawer& drawer) const {
    const YControlLook look = control.GetLook();
    const YDrawState state = drawer.GetState();
    YRect rect = control.GetRect();
    if (const int width = GetValueButtonWidth(bar, control)) {
        bar.valueButton.Paint(drawer, {rect.right - width + 1, rect.top, rect.right, rect.bottom}, state);
        // One pixel stays free between track and button: of 100 pixels with a button of 20, the
        // button takes 80 to 99 and the track 0 to 78.
        rect.right -= width + 1;
    }
    const int length = rect.Width() - 2 * bar.border;
    const auto placeOf = [&](double value) {
        // In that track, a border of 2 leaves a length of 75, so 0.5 gives 37 + 2 = 39. A value of
        // 1 would give 77; the limit brings it back to 76, the last pixel before the border.
        return std::min(static_cast<int>(length * std::clamp(value, 0.0, 1.0)) + bar.border, rect.right - bar.border);
    };
    const int from = placeOf(look.from), to = placeOf(look.to);

    const auto paintPart = [&](const YStyleImageSet& image, int first, int last) {
        // The picture is laid out over the whole track and only clipped to the part, so its
        // texture does not move or squeeze when the value changes.
        const YClipGuard clip(drawer, {first, rect.top, last, rect.bottom});
        if (!drawer.GetClipRect().IsEmpty())
            image.Paint(drawer, rect, state);
    };
    // An overlay needs the complete track beneath it. Otherwise the track is left out where the
    // selector goes, so it cannot show through.
    if (bar.selectorOverlay) {
        bar.image.Paint(drawer, rect, state);
    } else {
        paintPart(bar.image, rect.left, from - 1);
        paintPart(bar.image, to + 1, rect.right);
    }
    if (to > from)
        paintPart(bar.selector, from, to);
}

void YTexturedStyle::PaintDial(const YStyleDial& dial, const YRect& rect, const YControlLook& look, YDrawer& drawer) {
    const YDrawState state = drawer.GetState();
    dial.image.Paint(drawer, rect, state);
    const auto angleOf = [&](double value) {  // from straight down
        // baseAngle is the gap on each side of straight down. With pi / 4, value 0 is at pi / 4,
        // 0.5 at pi, the top, and 1 at 7 pi / 4.
        return dial.baseAngle + 2 * (std::numbers::pi - dial.baseAngle) * value;
    };
    const double angle = angleOf(look.to);
    if (const YStyleImageState& arc = dial.arc.SelectImage(state); !arc.layers.empty()) {
        // The two values may come in either order, but CutSector needs the smaller angle first.
        const auto [from, to] = std::minmax({look.from, look.to});
        // A range that begins at 0 is cut from straight down instead of baseAngle, so what the
        // arc's picture shows before the first position is kept.
        const YBitmap reached = CutSector(*arc.layers.front().bitmap, from > 0 ? angleOf(from) : 0, angleOf(to));
        drawer.StretchBlt(rect, reached, reached.GetBounds(), dial.arc.SelectOpacity(state));
    }
    const double centreX = rect.left + rect.Width() / 2.0, centreY = rect.top + rect.Height() / 2.0;
    const YSize size = dial.selector.GetSize();
    // At an angle of pi, sin is 0 and cos is -1, so the selector sits above the middle: 40 pixels
    // up on a dial 100 high with a ratio of 0.8.
    const double x = centreX - std::sin(angle) * rect.Width() / 2 * dial.selectorRatio;
    const double y = centreY + std::cos(angle) * rect.Height() / 2 * dial.selectorRatio;
    const YPoint corner{static_cast<int>(std::lround(x - size.width / 2.0)),
                        static_cast<int>(std::lround(y - size.height / 2.0))};
    dial.selector.Paint(drawer, YRect::At(corner, size.width, size.height), state);
}

// The value stands in a strip below the dial.
void YTexturedStyle::PaintRotator(const YControl& control, YDrawer& drawer) const {
    const YStyleDial& dial = definition_->rotator;
    YRect room = control.GetRect();
    room.bottom -= dial.valueButton.GetMinimalSize().height;
    const YSize size = FitInto(dial.image.GetSize(), YSizeOf(room));
    const YRect rect = YRect::Centred(room, size.width, size.height);
    PaintDial(dial, rect, control.GetLook(), drawer);
}

// The value stands at the right of the dial, which is as wide as the control is high.
void YTexturedStyle::PaintKnob(const YControl& control, YDrawer& drawer) const {
    const YStyleDial& dial = definition_->knob;
    const YRect rect = control.GetRect();
    // The inclusive bottom serves as the right edge too: a height of 40 gives 0 to 39 both ways.
    const YRect square{0, 0, rect.bottom, rect.bottom};
    dial.valueButton.Paint(drawer, rect, drawer.GetState());
    PaintDial(dial, square, control.GetLook(), drawer);
}

void YTexturedStyle::PaintScrollBar(const YStyleScrollBar& bar, YAxis axis, const YControl& control,
                                    YDrawer& drawer) const {
    const YRect rect = control.GetRect();
    const YSpan thumb = control.GetLook().thumb;
    bar.image.Paint(drawer, rect, drawer.GetState());
    if (thumb.Length() > 0)
        bar.thumb.Paint(drawer, YWithSpan(rect, axis, thumb), drawer.GetState());
}

// The selection is painted first and the current row over it, so a row that is both can show both.
// A disabled row looks disabled even in an enabled control.
void YTexturedStyle::PaintListItemBackground(const YControl& control, YDrawer& drawer, const YRect& rect,
                                             RowState row) const {
    const bool isMenu = control.GetControlType() == YControlType::Menu;
    const YStyleRows& rows = isMenu ? definition_->menuRows : definition_->listRows;
    YDrawState state = drawer.GetState();
    state.enabled = state.enabled && row.isEnabled;
    if (row.isSelected)
        rows.selected.Paint(drawer, rect, state);
    if (row.isCurrent)
        rows.current.Paint(drawer, rect, state);
}

void YTexturedStyle::PaintCheckBoxIcon(YDrawer& drawer, const YRect& rect, YCheckBoxState state) const {
    const YBitmap* mark = definition_->rowMarks[static_cast<int>(state)].get();
    if (mark)
        drawer.StretchBlt(rect, *mark, mark->GetBounds(), FadeByState(definition_->rowMarkOpacity, drawer.GetState()));
}

void YTexturedStyle::PaintTreeExpander(YDrawer& drawer, const YRect& rect, bool isExpanded) const {
    const auto faded = [&](YColor color) { return color.WithAlpha(FadeByState(color.alpha, drawer.GetState())); };
    const YColor line = faded(definition_->treeLine);
    const YPoint centre{(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
    // In a rectangle 17 wide the radius is 8 - 2 = 6, and a treeCrossInset of 3 makes half 4, so
    // the strokes are 9 pixels long. In a tiny one half stops at 0.
    const int radius = rect.Width() / 2 - 2, half = std::max(0, radius - definition_->treeCrossInset + 1);
    drawer.FillCircle(centre, radius, faded(definition_->treeFill));
    drawer.RepeatLine([&](int inset) {
        drawer.Circle(centre, radius - inset, line);
        // Repeated strokes go to alternate sides, so a thicker cross stays centred: insets 0, 1,
        // 2, 3, 4 give 0, 1, -1, 2, -2.
        const int beside = inset % 2 ? (inset + 1) / 2 : -inset / 2;
        drawer.FillRectangle({centre.x - half, centre.y + beside, centre.x + half, centre.y + beside}, line);
        if (!isExpanded)
            drawer.FillRectangle({centre.x + beside, centre.y - half, centre.x + beside, centre.y + half}, line);
    });
}

void YTexturedStyle::PaintTreeLine(YDrawer& drawer, YPoint from, YPoint to) const {
    const YColor color = definition_->treeLine;
    // Repeats must lie across the line to thicken it: beside an upright one, below any other.
    const bool isUpright = from.x == to.x;
    drawer.RepeatLine([&](int inset) {
        const YPoint beside = isUpright ? YPoint{inset, 0} : YPoint{0, inset};
        drawer.MoveTo(from + beside);
        drawer.LineTo(to + beside, color.WithAlpha(FadeByState(color.alpha, drawer.GetState())));
    });
}

void YTexturedStyle::PaintTabItem(YDrawer& drawer, const YRect& rect, bool isSelected) const {
    (isSelected ? definition_->tabSet.selectedItem : definition_->tabSet.item).Paint(drawer, rect, drawer.GetState());
}

void YTexturedStyle::PaintMenuBarItem(YDrawer& drawer, const YRect& rect, bool isSelected, bool isEnabled) const {
    YDrawState state = drawer.GetState();
    state.enabled = state.enabled && isEnabled;
    (isSelected ? definition_->menuBar.selectedItem : definition_->menuBar.item).Paint(drawer, rect, state);
}

void YTexturedStyle::PaintSplitter(YDrawer& drawer, const YRect& rect, YAxis movesAlong, bool isPressed) const {
    YDrawState state = drawer.GetState();
    // The caller knows whether the splitter is pressed, so this replaces what the drawer's state
    // says.
    state.clicked = isPressed;
    (movesAlong == YAxis::X ? definition_->vSplitter : definition_->hSplitter).Paint(drawer, rect, state);
}

// The result is not held between 0 and 1. With 100 pixels, a button of 20 and a border of 2, x = 2
// gives 0, x = 77 gives 1 and x = 98, on the button, gives 1.28.
double YTexturedStyle::GetTrackerValueAt(const YControl& tracker, int x) const {
    const YStyleValueBar& bar = definition_->tracker;
    int width = tracker.GetSize().width;
    if (const int button = GetValueButtonWidth(bar, tracker))
        width -= button + 1;
    // A track no wider than its borders would otherwise divide by zero or turn the direction
    // round.
    return static_cast<double>(x - bar.border) / std::max(1, width - 2 * bar.border);
}

// The place where PaintValueBar draws the button, or an empty rectangle for other controls and for
// trackers too narrow to have one.
YRect YTexturedStyle::GetTrackerValueButtonRect(const YControl& tracker) const {
    if (tracker.GetControlType() != YControlType::Tracker)
        return {};
    const int width = GetValueButtonWidth(definition_->tracker, tracker);
    const YRect rect = tracker.GetRect();
    return width ? YRect{rect.right - width + 1, 0, rect.right, rect.bottom} : YRect{};
}
