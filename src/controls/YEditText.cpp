/*
 * Keeps a text with its cursor, selection and lines, and measures it in a font. What the user
 * enters ends in Insert or Remove, which change the text and forget mark_, but not the lines: the
 * owner must call Layout before it asks for lines or places again. The selection reaches from
 * anchor_ to selectionEnd_, in either direction. GetPlace and GetPositionAt walk on from the place
 * measured last, so they write to mark_ although they are const.
 */
#include "controls/YEditText.h"

#include <algorithm>

#include "graphics/YFont.h"

namespace {

bool IsFirstOfPair(char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool IsSecondOfPair(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

// A letter with an accent counts when YFoldAccent makes it a plain one.
bool IsWordCharacter(char16_t character) {
    const char16_t plain = YFoldAccent(character);
    return (plain >= u'a' && plain <= u'z') || (plain >= u'A' && plain <= u'Z') || (plain >= u'0' && plain <= u'9');
}

}  // namespace

// The cursor stays where it was as far as the new text reaches; MoveTo clamps it.
bool YEditText::Set(YString text) {
    if (text.View() == text_.View())
        return false;
    text_ = std::move(text);
    mark_ = {};
    MoveTo(cursor_, false);
    return true;
}

// Clamps first, so any number may be passed. With a pair at 4 and 5, position 5 becomes 4, while 4
// and 6 stay.
int YEditText::KeepPairs(int position) const {
    position = std::clamp(position, 0, GetLength());
    const bool isInside =
        position > 0 && position < GetLength() && IsSecondOfPair(text_[position]) && IsFirstOfPair(text_[position - 1]);
    return position - isInside;
}

int YEditText::GetPrevious(int position) const { return KeepPairs(position - 1); }

// KeepPairs only goes back, so a step into a pair would end where it began. Before a pair at 4 and
// 5, next is 5, which KeepPairs changes, so the result is 6.
int YEditText::GetNext(int position) const {
    const int next = std::min(position + 1, GetLength());
    return KeepPairs(next) == next ? next : next + 1;
}

// Without selects the anchor follows the cursor, ready for the next selection; with it the anchor
// stays.
void YEditText::MoveTo(int position, bool selects) {
    cursor_ = KeepPairs(position);
    if (selects) {
        selectionEnd_ = cursor_;
    } else {
        anchor_ = cursor_;
        selectionEnd_.reset();
    }
}

void YEditText::MoveByCharacter(int step, bool selects) {
    const Range selection = GetSelection();
    // As usual in editors, an arrow key without Shift first collapses the selection to its edge on
    // that side, without a further step.
    if (!selects && !selection.IsEmpty())
        return MoveTo(step < 0 ? selection.first : selection.end, false);
    MoveTo(step < 0 ? GetPrevious(cursor_) : GetNext(cursor_), selects);
}

void YEditText::Select(int anchor, int end) {
    anchor_ = KeepPairs(anchor);
    selectionEnd_ = end < 0 ? anchor_ : KeepPairs(end);
}

void YEditText::SelectAll() {
    anchor_ = 0;
    MoveTo(GetLength(), true);
}

// Between two characters that are not of a word, the range is empty and nothing is selected.
void YEditText::SelectWordAt(int position) {
    MoveTo(position, false);
    int first = cursor_, end = cursor_;
    while (first > 0 && IsWordCharacter(text_[first - 1]))
        first--;
    while (end < GetLength() && IsWordCharacter(text_[end]))
        end++;
    Select(first, end);
}

YEditText::Range YEditText::GetSelection() const {
    const int end = selectionEnd_.value_or(anchor_);
    return {std::min(anchor_, end), std::max(anchor_, end)};
}

YString YEditText::GetSelectedText() const {
    const Range selection = GetSelection();
    return YString(text_.View().substr(selection.first, selection.Length()));
}

// Looks back over blanks and other marks: "Hi. " gives true because of the full stop, "Hi " false
// because of the i. Reaching the start of the text gives true.
bool YEditText::BeginsSentence() const {
    const Range selection = GetSelection();
    for (int i = selection.IsEmpty() ? cursor_ : selection.first; i > 0; i--) {
        const char16_t before = text_[i - 1];
        if (before == u'.' || before == u'!' || before == u'?')
            return true;
        if (IsWordCharacter(before))
            return false;
    }
    return true;
}

void YEditText::Remove(Range range) {
    text_.Remove(range.first, range.Length());
    mark_ = {};
    MoveTo(range.first, false);
}

bool YEditText::EraseSelection() {
    const Range selection = GetSelection();
    if (selection.IsEmpty())
        return false;
    Remove(selection);
    return true;
}

bool YEditText::Insert(std::u16string_view text) {
    // EraseSelection stands first so that it runs in any case; it also puts the cursor where the
    // text goes in.
    const bool isChanged = EraseSelection() || !text.empty();
    text_.Insert(cursor_, text);
    mark_ = {};
    // Not by MoveTo: the second half of a character may still come.
    cursor_ = anchor_ = cursor_ + static_cast<int>(text.size());
    selectionEnd_.reset();
    return isChanged;
}

bool YEditText::Type(char16_t character) {
    // The selection will be replaced, so its length counts as room. With a maximum of 10, a length
    // of 10 and 3 selected, room is 3.
    const int room = maximalLength - GetLength() + GetSelection().Length();
    // The halves of a pair come one by one. The first needs room for both, and the second is
    // accepted only right behind a first.
    const bool isCompleted = cursor_ > 0 && IsFirstOfPair(text_[cursor_ - 1]);
    if (character < u' ' || !filter->Accepts(character) || room < (IsFirstOfPair(character) ? 2 : 1) ||
        (IsSecondOfPair(character) && !isCompleted))
        return false;
    return Insert({&character, 1});
}

bool YEditText::Paste(YString text) {
    std::u16string accepted;
    for (const char16_t character : text.View()) {
        // A single line turns line feeds and tabs into blanks before the filter sees them, so
        // pasted lines stay apart.
        const char16_t plain = !isMultiLine && character <= u' ' ? u' ' : character;
        if (filter->Accepts(plain))
            accepted += plain;
    }
    const int room = std::max(0, maximalLength - GetLength() + GetSelection().Length());
    // Cuts what is too long, and one unit more where the cut would split a pair.
    if (accepted.size() > static_cast<size_t>(room))
        accepted.resize(room > 0 && IsFirstOfPair(accepted[room - 1]) ? room - 1 : room);
    return Insert(accepted);
}

bool YEditText::Erase(int step) {
    if (EraseSelection())
        return true;
    // At either end of the text the range is empty, and the answer is false.
    const Range range = step < 0 ? Range{GetPrevious(cursor_), cursor_} : Range{cursor_, GetNext(cursor_)};
    Remove(range);
    return !range.IsEmpty();
}

char16_t YEditText::GetShown(char16_t character) const {
    if (!isMultiLine && mask)
        return mask;
    return !isMultiLine && character < u' ' ? u' ' : character;
}

YString YEditText::GetShown(Range range) const {
    std::u16string shown(text_.View().substr(range.first, range.Length()));
    std::ranges::transform(shown, shown.begin(), [this](char16_t character) { return GetShown(character); });
    return YString(std::u16string_view(shown));
}

double YEditText::GetAdvance(YFont& font, char16_t character) const {
    const char16_t shown = GetShown(character);
    // A line feed and other control characters take no width; a tab has that of its glyph.
    return shown >= u' ' || shown == u'\t' ? font.GetGlyph(shown).advance + font.GetCharSpacing() : 0;
}

// Adds up fractions and rounds once, so that errors do not grow with the length.
int YEditText::GetWidth(YFont& font, Range range) const {
    double width = 0;
    for (int i = range.first; i < range.end; i++)
        width += GetAdvance(font, text_[i]);
    return YWholePixels(width);
}

// Another line, font or mask makes the measured place worthless; it starts again at the line's
// first character.
void YEditText::GoToLine(YFont& font, Range line) const {
    if (mark_.font != &font || mark_.start != line.first || mark_.mask != mask)
        mark_ = {&font, line.first, line.first, 0, mask};
}

int YEditText::GetPlace(YFont& font, Range line, int position) const {
    GoToLine(font, line);
    // With the mark at 100 and the line starting at 0, position 30 is reached by 30 steps from the
    // start instead of 70 back.
    if (position - line.first < mark_.position - position)  // it is nearer to the start
        mark_ = {&font, line.first, line.first, 0, mask};
    while (mark_.position < position)
        GoForward(font);
    while (mark_.position > position)
        GoBack(font);
    return YWholePixels(mark_.x);
}

int YEditText::GetPositionAt(YFont& font, Range line, int x) const {
    GoToLine(font, line);
    // First back until the mark is not right of x, then forward over characters that end at or
    // before x. Beyond the text it stops at the line's end.
    while (mark_.position > line.first && mark_.x > x)
        GoBack(font);
    while (mark_.position < line.end && mark_.x + GetAdvance(font, text_[mark_.position]) <= x)
        GoForward(font);
    return KeepPairs(mark_.position);
}

void YEditText::Layout(YFont& font, int width, bool wraps) {
    lines_.clear();
    widest_ = 0;
    mark_ = {};
    const int length = GetLength();
    int start = 0;
    bool endsInLineFeed = true;  // an empty text has a line, too
    while (isMultiLine && start < length) {
        Range line;
        if (wraps) {
            // start goes in by value and also by reference as next, so it moves on to the
            // following line.
            line = FindWrappedLine(font, start, width, start);
        } else {
            const size_t found = text_.View().find(u'\n', start);
            line = {start, found == std::u16string_view::npos ? length : static_cast<int>(found)};
            widest_ = std::max(widest_, GetWidth(font, line));
            start = line.end + 1;
        }
        // A line feed at the very end opens one more, empty line: "a\n" gives {0, 1} and {2, 2}.
        endsInLineFeed = line.end < length && text_[line.end] == u'\n';
        lines_.push_back(line);
    }
    if (!isMultiLine)
        lines_.push_back({0, length});
    else if (endsInLineFeed)
        lines_.push_back({length, length});
}

// With glyphs 10 wide and a width of 50, "ab cdefg" passes the width at e; the line is {0, 2}, and
// next is 3, behind the blank.
YEditText::Range YEditText::FindWrappedLine(YFont& font, int start, int width, int& next) const {
    int lastBlank = -1;
    double used = 0;
    for (int i = start; i < GetLength(); i++) {
        const char16_t character = text_[i];
        used += GetAdvance(font, character);
        // A blank that passes the width itself ends the line there, as it need not be seen.
        if (character == u'\n' || (used > width && character <= u' ')) {
            next = i + 1;
            return {start, i};
        }
        if (used > width) {
            // Without a blank the word is broken, but at least one whole character is taken;
            // otherwise a narrow edit would make Layout loop forever.
            const int end = lastBlank >= 0 ? lastBlank : std::max(KeepPairs(i), GetNext(start));
            next = end + (lastBlank >= 0);
            return {start, end};
        }
        if (character <= u' ')
            lastBlank = i;
    }
    next = GetLength();
    return {start, next};
}

int YEditText::GetLineOf(int position) const {
    const auto line = std::ranges::lower_bound(lines_, position, {}, &Range::end);
    return static_cast<int>(std::min<ptrdiff_t>(line - lines_.begin(), std::ssize(lines_) - 1));
}
