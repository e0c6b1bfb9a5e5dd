/*
 * Keeps the settings of a text field, lays its text out in lines, scrolls them and paints what is
 * in view. Text, cursor and selection live in text_, while firstLine_ and scrollX_ say which part
 * shows and follow the two scroll bars. After a change of the text, LayoutLines has to run before
 * ScrollToCursor, which needs the new lines and the page of the vertical bar. Painting and
 * GetPositionAt share GetLineLeft, so that a point is matched with the letter drawn there.
 */
#include "controls/YEdit.h"

#include "controls/YButton.h"
#include "controls/YKeyPictures.h"
#include "graphics/YClipGuard.h"
#include "graphics/YFont.h"
#include "style/YStyle.h"

// The settings of an edit, its lines and how they are painted.

YEdit::YEdit(YControl* parent, YString name, YString text, bool hasKeyboard)
    : YControl(parent, std::move(name)),
      vertical_(YScrollBar::AddTo(*this, YAxis::Y)),
      horizontal_(YScrollBar::AddTo(*this, YAxis::X)) {
    SetControlType(YControlType::Edit);
    options.showsHover = true;
    placing.ratio.height = 0;
    ApplyStyleDefaultSize();
    text_.Set(std::move(text));
    // Both bars get the same handler, which reads both positions; for the bar that hasn't moved,
    // the value stays as it is.
    for (YScrollBar* bar : {&vertical_, &horizontal_}) {
        bar->options.savesState = false;
        bar->onNotify.AddHandler(this, [this](const YOnNotifyParams&) {
            Change(firstLine_, vertical_.GetPosition());
            Change(scrollX_, horizontal_.GetPosition());
        });
    }
    ShowScrollBars();
    if (!hasKeyboard)
        return;
    key_ = &AddChild<YButton>(u"Key", YContentDataRef::FromPicture(YMakeKeyPicture(YKeyPicture::Keyboard, GetStyle())),
                              [this](const YOnClickParams&) { ShowKeyboard(); });
    AddEdgeButton(*key_);
}

void YEdit::AddEdgeButton(YButton& button) {
    button.options.usesParentHelp = true;
    button.SetControlType(YControlType::NoBackground);
    button.ApplyStyleDefaultSize();
    // The tab key passes over the button, so it adds no stop beside the edit itself.
    button.options.tabStop = false;
    AddLayout<YScrollBarLayout>(YSide::Right).Add(button);
}

YString YEdit::GetText() const {
    const YWindowReader lock(*this);
    return text_.Get();
}

void YEdit::SetText(YString text) {
    const YWindowWriter lock(*this);
    // If Set reports no change, the view stays where the user has scrolled it.
    if (!text_.Set(std::move(text)))
        return;
    LayoutLines();
    ScrollToCursor();
    Invalidate();
}

void YEdit::SetReadOnly(bool isReadOnly) {
    Change(isReadOnly_, isReadOnly);
    if (key_)
        key_->SetVisible(!isReadOnly);
}

void YEdit::SetMultiLine(bool isMultiLine) {
    if (!Change(text_.isMultiLine, isMultiLine))
        return;
    // The bars come first: LayoutLines asks whether the horizontal one is visible.
    ShowScrollBars();
    LayoutLines();
}

void YEdit::SetWrapping(bool wraps) {
    if (!Change(wraps_, wraps))
        return;
    ShowScrollBars();
    LayoutLines();
}

void YEdit::SetCentred(bool isCentred) { Change(isCentred_, isCentred); }
// Only the address is kept, and CopySettingsTo hands it on with text_, so the filter must outlive
// the edits that use it.
void YEdit::SetFilter(const YCharFilter& filter) { Change(text_.filter, &filter); }

void YEdit::SetMask(char16_t character) {
    constexpr char16_t kCircle = 0x25CF, kBullet = 0x2022;  // the style's font has only one of the dots for secrets
    Change(text_.mask, character == kCircle ? kBullet : character);
}

void YEdit::SetPlaceholder(YString text) { Change(placeholder_, std::move(text)); }

void YEdit::SetTextLines(int count) {
    // A count below 1 becomes 1. Only the minimal size depends on it, not the layout of the text.
    if (Change(textLines_, std::max(1, count)))
        InvalidateMinimalSizes();
}

void YEdit::SetMaximalLength(int length) {
    // SetText takes the writer lock again inside this one, so the lock has to allow nesting.
    const YWindowWriter lock(*this);
    // A negative limit counts as 0. Text that is too long is cut at once, at a place that
    // KeepPairs may move so as not to split a pair.
    text_.maximalLength = std::max(0, length);
    if (text_.GetLength() > text_.maximalLength)
        SetText(text_.Get().Mid(0, text_.KeepPairs(text_.maximalLength)));
}

int YEdit::GetCursor() const {
    const YWindowReader lock(*this);
    return text_.GetCursor();
}

void YEdit::SetCursor(int position) {
    const YWindowWriter lock(*this);
    text_.MoveTo(position, false);
    ScrollToCursor();
    Invalidate();
}

YEditText::Range YEdit::GetSelection() const {
    const YWindowReader lock(*this);
    return text_.GetSelection();
}

bool YEdit::BeginsSentence() const {
    const YWindowReader lock(*this);
    return text_.BeginsSentence();
}

// Unlike SetCursor, this doesn't scroll to the place.
void YEdit::SetSelection(int first, int end) {
    const YWindowWriter lock(*this);
    text_.Select(first, end);
    Invalidate();
}

void YEdit::SelectAll() {
    const YWindowWriter lock(*this);
    text_.SelectAll();
    Invalidate();
}

void YEdit::CopySettingsTo(YEdit& other) const {
    YEditText text;
    YString placeholder;
    {  // never the locks of two windows at once
        const YWindowReader lock(*this);
        text = text_;
        placeholder = placeholder_;
    }
    const YWindowWriter lock(other);
    // The whole of text_ goes over: text, cursor and selection as well as mask, filter and limit.
    // Whether the edit is read-only isn't copied.
    other.text_ = std::move(text);
    other.placeholder_ = std::move(placeholder);
    other.textLines_ = textLines_;
    other.wraps_ = wraps_;
    other.isCentred_ = isCentred_;
    other.allowsClipboard = allowsClipboard;
    other.placing.minimalClientSize = placing.minimalClientSize;
    other.SetFont(GetFont());
    // Runs after the font and wraps_ have been set, as bars, lines and scrolling depend on them,
    // in this order.
    other.ShowScrollBars();
    other.LayoutLines();
    other.ScrollToCursor();
    other.Invalidate();
}

YFont& YEdit::GetTextFont() const { return *GetStyle().GetFont(GetFont()); }

// Asks for no width of its own, only for height: 3 lines of 16 make 48.
YSize YEdit::MeasureContent() { return {0, textLines_ * GetTextFont().GetLineHeight()}; }

void YEdit::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    YControl::UpdateVisibleRect();
    // A new width breaks wrapped lines elsewhere, and a new height changes the page of the
    // vertical bar.
    LayoutLines();
}

void YEdit::ShowScrollBars() {
    if (key_) {  // beside the first line
        key_->placing.ratio.height = IsMultiLine() ? 0 : 100;
        key_->placing.alignment.y = YAlign::Start;
    }
    vertical_.SetVisible(IsMultiLine());
    horizontal_.SetVisible(IsMultiLine() && !wraps_);
}

void YEdit::LayoutLines() {
    const YWindowWriter lock(*this);
    const YRect area = GetClientRect();
    // With no room there is nothing to lay out for; the former lines stay until UpdateVisibleRect
    // brings an area.
    if (area.IsEmpty())
        return;
    YFont& font = GetTextFont();
    // One pixel less than the area, so that a caret behind the last letter still has a place.
    text_.Layout(font, area.Width() - 1, wraps_);
    const int lines = static_cast<int>(text_.GetLines().size());
    // With a height of 100 and lines of 16 the page is 6. The max avoids a division by zero.
    vertical_.SetRange({0, lines - 1, area.Height() / std::max(1, font.GetLineHeight())}, firstLine_);
    // Read back, as the bar may have moved the position into its new range.
    firstLine_ = vertical_.GetPosition();
    // When the bar is hidden, scrollX_ is left to ScrollToCursor.
    if (!horizontal_.IsVisible())
        return;
    horizontal_.SetRange({0, text_.GetWidest(), area.Width()}, scrollX_);
    scrollX_ = horizontal_.GetPosition();
}

void YEdit::ScrollToCursor() {
    const YWindowWriter lock(*this);
    const YRect area = GetClientRect();
    if (area.IsEmpty())
        return;
    const int line = text_.GetCursorLine(), page = std::max(1, vertical_.GetRange().page);
    firstLine_ = std::clamp(firstLine_, std::max(0, line - page + 1), line);
    vertical_.SetPosition(firstLine_);
    // Wrapped lines are laid out to fit the width, so nothing is scrolled sideways.
    if (IsMultiLine() && wraps_) {
        scrollX_ = 0;
        return;
    }
    YFont& font = GetTextFont();
    const YEditText::Range range = text_.GetLines()[line];
    const int before = text_.GetPlace(font, range, text_.GetCursor());
    // A single line is measured only up to two widths behind the cursor: enough to see whether
    // room would stay free, without measuring a very long text to its end.
    const int farEnough = text_.GetPositionAt(font, range, before + 2 * area.Width());
    const int widest = IsMultiLine() ? text_.GetWidest() : text_.GetPlace(font, range, farEnough);
    // With a width of 100 and the cursor at 250, scrollX_ goes from 0 to 151, and the caret stands
    // at 99, the last visible pixel.
    const int hidden = std::clamp(scrollX_, std::max(0, before - area.Width() + 1), before);
    scrollX_ = std::min(hidden, std::max(0, widest - area.Width() + 1));  // no room stays free behind the text
    horizontal_.SetPosition(scrollX_);
}

int YEdit::GetLineLeft(YFont& font, int line) const {
    const YRect area = GetClientRect();
    // A line of 80 in an area of 200 starts at 60. One wider than the area has negative room,
    // which the max below turns into 0, so that its start can still be reached.
    const int free = isCentred_ ? area.Width() - text_.GetWidth(font, text_.GetLines()[line]) : 0;
    return area.left + std::max(0, free / 2) - scrollX_;
}

int YEdit::GetLineTop(YFont& font, int line) const {
    const YRect area = GetClientRect();
    const int height = font.GetLineHeight();
    // A single line stands in the middle: 16 high in an area of 30, it starts 7 below the top.
    return IsMultiLine() ? area.top + (line - firstLine_) * height : area.top + (area.Height() - height) / 2;
}

int YEdit::GetPositionAt(YPoint point) const {
    const YWindowReader lock(*this);
    YFont& font = GetTextFont();
    const int last = static_cast<int>(text_.GetLines().size()) - 1;
    // Division rounds towards zero, so points just above the area would count as its first line.
    // One is taken off for them: with lines of 16, -5 gives -1 and -20 gives -2.
    const int below =
        (point.y - GetClientRect().top) / std::max(1, font.GetLineHeight()) - (point.y < GetClientRect().top);
    const int line = IsMultiLine() ? std::clamp(firstLine_ + below, 0, last) : 0;
    return text_.GetPositionAt(font, text_.GetLines()[line], point.x - GetLineLeft(font, line));
}

void YEdit::Paint(YDrawer& drawer) {
    const YRect area = GetClientRect();
    const YClipGuard clip(drawer, area);
    YFont& font = GetTextFont();
    // Once the edit has the focus, the placeholder gives way to the caret, even without text.
    if (text_.IsEmpty() && !HasFocus()) {
        constexpr int kOpacity = 128;
        const YTextFlags flags = isCentred_ ? YContentDataRef::kLine | YTextFlags::Centre : YContentDataRef::kLine;
        return drawer.AlignedTextOut(&font, area, placeholder_, flags,
                                     drawer.GetColor(YStdColor::Text).Faded(kOpacity));
    }
    const int last = static_cast<int>(text_.GetLines().size()) - 1;
    for (int line = firstLine_; line <= last && GetLineTop(font, line) <= area.bottom; line++)
        PaintLine(drawer, font, line);
}

void YEdit::PaintLine(YDrawer& drawer, YFont& font, int line) {
    const YRect area = GetClientRect();
    const YColor color = drawer.GetColor(YStdColor::Text);
    const YEditText::Range range = text_.GetLines()[line];
    const int left = GetLineLeft(font, line), top = GetLineTop(font, line), bottom = top + font.GetLineHeight() - 1;

    // Only what is in view: a line may be very long.
    const int first = text_.GetPositionAt(font, range, area.left - left);
    // Reaches two positions further than the right edge, so that a letter cut off there is still
    // painted.
    const int end = std::min(range.end, text_.GetPositionAt(font, range, area.right - left) + 2);
    const auto placeOf = [&](int position) { return left + text_.GetPlace(font, range, position); };
    const YRect place{placeOf(first), top, area.right, bottom};
    drawer.AlignedTextOut(&font, place, text_.GetShown({first, end}), YTextFlags::SingleLine, color);

    const YEditText::Range selection = text_.GetSelection();
    // The selection may span several lines; here it is cut down to the visible part of this one.
    const YEditText::Range selected{std::max(selection.first, first), std::min(selection.end, end)};
    if (!selected.IsEmpty())
        drawer.FillRectangle({placeOf(selected.first), top, placeOf(selected.end) - 1, bottom}, color,
                             YColorOp::Invert);
    if (isCaretShown_ && line == text_.GetCursorLine()) {
        const int caret = placeOf(text_.GetCursor());
        // Inverting lets the caret show on selected text, too. It is at least one pixel wide at
        // any scale.
        drawer.FillRectangle({caret, top, caret + std::max(1, ScaleX(1)) - 1, bottom}, color, YColorOp::Invert);
    }
}

// A secret stays out of the files.
bool YEdit::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    const bool isSaved = YControl::SaveState(item);
    // With a mask the answer is that of the base class alone, and no text attribute is written.
    if (text_.mask)
        return isSaved;
    item.SetAttribute(u"text", text_.Get());
    return true;
}

void YEdit::RestoreState(const YXMLItem& item) {
    YControl::RestoreState(item);
    // A masked edit ignores a saved text as well. The handlers below are called in either case.
    if (const YString* text = item.FindAttribute(u"text"); text && !text_.mask)
        SetText(*text);
    onRestored.CallHandlers({.sender = this});
}

void YEdit::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    // An attribute that is missing gives the present value, so the setter changes nothing.
    const auto read = [&](std::u16string_view name, int present) {
        return YClampCoordinate(item.GetAttributeInt(name, present));
    };
    SetWrapping(read(u"wraplines", wraps_) != 0);
    SetReadOnly(read(u"readonly", isReadOnly_) != 0);
    SetMultiLine(read(u"multiline", IsMultiLine()) != 0);
    SetCentred(read(u"centertext", isCentred_) != 0);
    // The limit comes before the text, and the text before cursor and selection, which are
    // positions in it.
    SetMaximalLength(read(u"maxlength", text_.maximalLength));
    SetText(item.GetAttribute(u"text", text_.Get()));
    SetCursor(read(u"cursorpos", GetCursor()));
    if (const YString mask = item.GetAttribute(u"showchar"); !mask.IsEmpty())
        SetMask(mask[0]);
    // If just one end is given, the other is taken from the present selection, which SetCursor
    // above may have changed.
    if (item.HasAttribute(u"selectionstart") || item.HasAttribute(u"selectionend")) {
        const YEditText::Range present = GetSelection();
        SetSelection(read(u"selectionstart", present.first), read(u"selectionend", present.end));
    }
    // A name other than the two known ones lets all characters through; without the attribute the
    // filter stays.
    if (const YString* filter = item.FindAttribute(u"filter"))
        SetFilter(YSameName(*filter, u"int")     ? YCharFilter::IntegerFilter
                  : YSameName(*filter, u"float") ? YCharFilter::FloatFilter
                                                 : YCharFilter::AllFilter);
}
