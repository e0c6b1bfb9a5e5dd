#pragma once

#include <optional>
#include <vector>

#include "core/YCharFilter.h"
#include "core/YString.h"

class YFont;

// What stands in an edit: the text with its cursor, its selection and its lines. It knows a font, but no window.
//
// Positions count the UTF-16 units before them. The cursor never stands inside a pair of them that is one character.
class YEditText {
public:
    struct Range {
        int first = 0;
        int end = 0;  // behind the last
        int Length() const { return end - first; }
        bool IsEmpty() const { return end <= first; }
        bool operator==(const Range&) const = default;
    };

    const YString& Get() const { return text_; }
    int GetLength() const { return text_.GetLength(); }
    bool IsEmpty() const { return text_.IsEmpty(); }
    bool Set(YString text);  // false when it was the same; the selection ends

    // What may be in it.
    bool isMultiLine = false;
    int maximalLength = INT32_MAX;  // Set takes longer texts, too
    const YCharFilter* filter = &YCharFilter::AllFilter;
    char16_t mask = 0;  // shown in place of every character of a single line

    // Cursor and selection.
    int KeepPairs(int position) const;  // the position, or the one before when it lies inside a character
    int GetCursor() const { return cursor_; }
    void MoveTo(int position, bool selects);  // with selects the selection reaches from where it began to there
    void MoveByCharacter(int step, bool selects);
    void Select(int anchor, int end);  // leaves the cursor where it is; an end of -1 selects nothing
    void SelectAll();
    void SelectWordAt(int position);
    Range GetSelection() const;  // empty: none
    YString GetSelectedText() const;
    bool BeginsSentence() const;  // what is entered next does

    // What the user enters. Each replaces the selection and answers whether the text changed.
    bool Type(char16_t character);          // that the filter accepts and that has room
    bool Paste(YString text);               // as much of it as may stand here
    bool Insert(std::u16string_view text);  // whatever it is
    bool Erase(int step);                   // the selection, else the character before (-1) or behind (1) the cursor

    // Lines. Without a blank that fits a line breaks inside a word. The character at which a line ends, a blank or a
    // line feed, belongs to none.
    void Layout(YFont& font, int width, bool wraps);
    const std::vector<Range>& GetLines() const { return lines_; }  // there is always one
    int GetLineOf(int position) const;
    int GetCursorLine() const { return GetLineOf(cursor_); }
    int GetWidest() const { return widest_; }  // of the lines that do not wrap

    // As it is shown.
    YString GetShown(Range range) const;
    int GetWidth(YFont& font, Range range) const;
    int GetPlace(YFont& font, Range line, int position) const;  // pixels before it in its line
    int GetPositionAt(YFont& font, Range line, int x) const;    // before the character that holds the pixel

private:
    char16_t GetShown(char16_t character) const;
    double GetAdvance(YFont& font, char16_t character) const;
    int GetNext(int position) const;
    int GetPrevious(int position) const;
    bool EraseSelection();
    void Remove(Range range);
    Range FindWrappedLine(YFont& font, int start, int width, int& next) const;

    // The place that was measured last. The next one is mostly near it, and a line may be very long.
    struct Mark {
        const YFont* font = nullptr;
        int start = 0;  // of the line
        int position = 0;
        double x = 0;
        char16_t mask = 0;
    };
    void GoToLine(YFont& font, Range line) const;
    void GoForward(YFont& font) const { mark_.x += GetAdvance(font, text_[mark_.position++]); }
    void GoBack(YFont& font) const { mark_.x -= GetAdvance(font, text_[--mark_.position]); }

    YString text_;
    int cursor_ = 0;
    int anchor_ = 0;
    std::optional<int> selectionEnd_;
    std::vector<Range> lines_{Range{}};
    int widest_ = 0;
    mutable Mark mark_;  // forgotten whenever the text or its look changes
};
