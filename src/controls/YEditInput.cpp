/*
 * Turns keys, characters, mouse events and timer ticks into calls on text_ and brings the window
 * up to date afterwards. ProcessSystemEvent sorts the events; a moved cursor ends in ShowCursor, a
 * changed text in FinishChange, which lays out the lines, shows the cursor and notifies. The text
 * is changed under a YWindowWriter, which nests: methods such as Move take it again while their
 * caller holds it. The clipboard is used outside that lock, so Paste locks only once the text has
 * arrived.
 */
#include "controls/YEdit.h"
#include "graphics/YFont.h"
#include "io/YClipboard.h"
#include "platform/window/Keys.h"
#include "style/YStyle.h"
#include "windows/YMessageBox.h"

// What the user does in an edit.

using Kind = YSystemEvent::Kind;

namespace {

// One half of a blink: the caret returns after 400 ms. The same timer repeats the selecting while
// the pointer rests.
constexpr int kBlinkMs = 200;

bool IsCommand(YModifiers modifiers) { return modifiers.Control() && !modifiers.Alt(); }  // both together are AltGr

// Letters, digits and marks, on the number pad, too.
bool Writes(int key) {
    constexpr int kFirstMark = 0xBA, kLastMark = 0xE2;
    return (key >= u'0' && key <= u'9') || (key >= u'A' && key <= u'Z') || key == native::kSpace ||
           (key >= native::kNumPad0 && key <= native::kDivide) || (key >= kFirstMark && key <= kLastMark);
}

}  // namespace

bool YEdit::ProcessSystemEvent(const YSystemEvent& event) {
    switch (event.kind) {
        case Kind::KeyDown:
        case Kind::KeyUp:
            return ProcessKey(event);
        case Kind::Character: {
            // Commands belong to ProcessKey; a character that comes with one must not be typed as
            // well.
            if (isReadOnly_ || IsCommand(event.modifiers))
                return false;
            const YWindowWriter lock(*this);
            // A character that Type refuses, because of the filter or the length, is still taken,
            // but nobody is notified.
            if (text_.Type(event.character))
                FinishChange();
            return true;
        }
        case Kind::FocusGot:
            ShowCursor();
            return YControl::ProcessSystemEvent(event);
        case Kind::FocusLost:
            Change(isCaretShown_, false);
            KillTimer();
            return YControl::ProcessSystemEvent(event);
        default:
            return ProcessMouse(event);
    }
}

bool YEdit::ProcessMouse(const YSystemEvent& event) {
    const YPoint point = event.point - GetWindowPosition();
    switch (event.kind) {
        case Kind::LeftDown:
            // Letting go of the button does not reset this, so MouseMove and OnTimer ask IsPressed
            // as well.
            isSelecting_ = true;
            // With Shift the anchor stays, so the click extends the selection; without it a new
            // one begins here.
            Move(GetPositionAt(point), event.modifiers.Shift());
            return true;
        case Kind::LeftDoubleClick: {
            const YWindowWriter lock(*this);
            isSelecting_ = false;  // the hand may tremble before it lets go
            text_.SelectWordAt(GetPositionAt(point));
            ShowCursor();
            return true;
        }
        case Kind::MouseMove:
            if (!IsPressed(native::Button::Left))
                return false;
            if (isSelecting_)
                Move(GetPositionAt(point), true);
            return true;
        case Kind::MouseWheel:
            // A single line has nothing to scroll by lines, so there the wheel is left to the
            // host.
            return IsMultiLine() && vertical_.ProcessSystemEvent(event);
        case Kind::RightDown:
            return true;
        case Kind::RightUp:
            ShowContextMenu();
            return true;
        default:
            return YControl::ProcessSystemEvent(event);
    }
}

// Whether the key acts here or writes something. All others go on, also to the host.
bool YEdit::TakesKey(const YSystemEvent& event) const {
    const bool isCommand = IsCommand(event.modifiers);
    switch (event.key) {
        case native::kLeft:
        case native::kRight:
        case native::kHome:
        case native::kEnd:
            return true;
        case native::kUp:
        case native::kDown:
        case native::kPageUp:
        case native::kPageDown:
            return IsMultiLine();
        case native::kBackspace:
        case native::kDelete:
            return !isReadOnly_;
        case native::kTab:
            return !isReadOnly_ && isCommand;
        case native::kEnter:
            return !isReadOnly_ && (IsMultiLine() || onEnter.HasHandlers());
        default:
            break;
    }
    // AltGr is no command, so a character written with it passes by way of Writes. The key is
    // claimed here although its character comes as an event of its own.
    if (!isCommand)
        return !isReadOnly_ && Writes(event.key);
    return event.key == u'A' || (allowsClipboard && (event.key == u'C' || (event.key == u'V' && !isReadOnly_)));
}

bool YEdit::ProcessKey(const YSystemEvent& event) {
    if (!TakesKey(event))
        return YControl::ProcessSystemEvent(event);
    // The release of a taken key is taken too, so that the host sees no release without its press.
    if (event.kind == Kind::KeyUp)
        return true;
    if (IsCommand(event.modifiers) && (event.key == u'C' || event.key == u'V')) {
        event.key == u'C' ? void(Copy()) : Paste();  // without the lock: the clipboard waits for other programs
        return true;
    }
    const YWindowWriter lock(*this);
    const bool selects = event.modifiers.Shift();
    // A line as it is laid out: in a wrapped text Home and End stop at the bounds of the row, not
    // of the paragraph.
    const YEditText::Range line = text_.GetLines()[text_.GetCursorLine()];
    // With a page of 0 the keys for pages would do nothing; so they move by one line at least.
    const int page = std::max(1, vertical_.GetRange().page);
    switch (event.key) {
        case native::kLeft:
        case native::kRight:
            text_.MoveByCharacter(event.key == native::kLeft ? -1 : 1, selects);
            ShowCursor();
            break;
        case native::kHome:
            Move(line.first, selects);
            break;
        case native::kEnd:
            Move(line.end, selects);
            break;
        case native::kUp:
            MoveByLines(-1, selects);
            break;
        case native::kDown:
            MoveByLines(1, selects);
            break;
        case native::kPageUp:
            MoveByLines(-page, selects);
            break;
        case native::kPageDown:
            MoveByLines(page, selects);
            break;
        case native::kBackspace:
        case native::kDelete:
            text_.Erase(event.key == native::kBackspace ? -1 : 1);
            FinishChange();
            break;
        case native::kTab:
            text_.Insert(u"\t");
            FinishChange();
            break;
        case native::kEnter:
            if (!IsMultiLine())
                return onEnter.Post(YGlobalEventProcessor(), {.sender = this});
            text_.Insert(u"\n");
            FinishChange();
            break;
        default:
            if (IsCommand(event.modifiers))
                SelectAll();
            break;  // else the character follows
    }
    return true;
}

// Enough as long as only the cursor changes. After a change of the text the lines are out of date,
// and FinishChange is needed.
void YEdit::Move(int position, bool selects) {
    const YWindowWriter lock(*this);
    text_.MoveTo(position, selects);
    ShowCursor();
}

// To the character that stands above or below.
void YEdit::MoveByLines(int count, bool selects) {
    const auto& lines = text_.GetLines();
    const int line = text_.GetCursorLine(), wanted = std::clamp(line + count, 0, static_cast<int>(lines.size()) - 1);
    if (wanted == line)
        return;
    YFont& font = GetTextFont();
    // The place in pixels is carried over, not the count of characters, because glyphs differ in
    // width.
    const int x = text_.GetPlace(font, lines[line], text_.GetCursor());
    Move(text_.GetPositionAt(font, lines[wanted], x), selects);
}

// In view and visible at once; then it blinks anew.
void YEdit::ShowCursor() {
    const YWindowWriter lock(*this);
    ScrollToCursor();
    Invalidate();
    // Without focus no caret is shown and no timer started; getting the focus leads here again.
    isCaretShown_ = HasFocus();
    if (isCaretShown_)
        SetTimer(kBlinkMs);
}

// The order matters: until LayoutLines has run, the lines describe the former text, and the cursor
// would be sought in them.
void YEdit::FinishChange() {
    const YWindowWriter lock(*this);
    LayoutLines();
    ShowCursor();
    PostNotify();
}

void YEdit::OnTimer() {
    // A resting pointer sends no MouseMove, so the timer repeats the step. Move scrolls to the
    // cursor, which brings further text under the pointer.
    if (isSelecting_ && IsPressed(native::Button::Left))
        return Move(GetPositionAt(GetPointerPosition()), true);  // the pointer rests beyond the edge
    {
        const YWindowWriter lock(*this);
        isCaretShown_ = !isCaretShown_;
        InvalidateRect(GetClientRect());
    }
    // Behind the block, so that the lock is released before the window is updated.
    UpdateWindowNow();
}

YString YEdit::GetSelectedText() const {
    const YWindowReader lock(*this);
    return text_.GetSelectedText();
}

// An empty selection counts as success and leaves the clipboard as it was.
bool YEdit::Copy() {
    const YString selected = GetSelectedText();
    if (selected.IsEmpty())
        return true;
    // A local variable, because after a failure the edit may no longer exist. It becomes true only
    // when SetText has returned.
    bool isCopied = false;
    YShowFailure(*this, [&] {
        YClipboard::Get().SetText(selected);
        isCopied = true;
    });
    return isCopied;
}

// Returns before the text is there; the rest runs when the clipboard answers. A failed read leaves
// pasted empty, and then no member is touched any more.
void YEdit::Paste() {
    YClipboard::Get().AwaitText(*this, [this] {
        std::optional<YString> pasted;
        YShowFailure(*this, [&] { pasted = YClipboard::Get().GetText(); });
        if (!pasted)
            return;
        const YWindowWriter lock(*this);
        text_.Paste(std::move(*pasted));
        FinishChange();
    });
}

void YEdit::Cut() {
    // A failed copy must not cost the user the text, and the edit may be gone by then. Without the
    // clipboard the selection is just removed.
    if (GetSelection().IsEmpty() || (allowsClipboard && !Copy()))
        return;
    const YWindowWriter lock(*this);
    text_.Insert({});  // in place of the selection, which another thread may have ended
    FinishChange();
}
