/*
 * Checks editable text on two levels. The EditText tests drive YEditText directly and read it back
 * through Show and Lines, which turn cursor, selection and line ranges into strings that can be
 * compared. The Edit tests put a YEdit into the window of a OneEdit, send it key, character and
 * mouse events, and look at the text, the selection, the number of notifications and the painted
 * pixels. Steps within a test build on each other, so a changed step shifts what the later ones
 * expect.
 */
#include <random>

#include "controls/YEdit.h"
#include "graphics/YFont.h"
#include "gui/TestTree.h"
#include "io/YClipboard.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;
using Range = YEditText::Range;

namespace {

constexpr uint8_t kShift = native::kShift, kControl = native::kControl;

// Shows texts as "ab|cd", with the selection in brackets.
std::string Show(const YEditText& text) {
    const Range selection = text.GetSelection();
    std::u16string shown;
    // Runs one step past the last unit, as the cursor and the end of a selection may stand behind
    // it.
    for (int i = 0; i <= text.GetLength(); i++) {
        // The order of the three marks is part of the expected strings: a cursor at the end of a
        // selection shows as "[ca]|f", one at its beginning as "|[ab ca]f".
        if (!selection.IsEmpty() && i == selection.end)
            shown += u']';
        if (i == text.GetCursor())
            shown += u'|';
        if (!selection.IsEmpty() && i == selection.first)
            shown += u'[';
        if (i < text.GetLength())
            shown += text.Get()[i];
    }
    return YString(std::u16string_view(shown)).ToUtf8();
}

// Puts a slash behind each line, so empty lines can be counted too: "ab\n\ncd\n" has four lines
// and gives "ab//cd//".
std::string Lines(const YEditText& text) {
    std::string lines;
    for (const Range line : text.GetLines())
        lines += YString(text.Get().View().substr(line.first, line.Length())).ToUtf8() + "/";
    return lines;
}

// An edit that takes all of a window. Each letter is 7 pixels wide.
struct OneEdit : TestTree {
    explicit OneEdit(YSize size = {100, 20}, const YString& text = {})
        : TestTree(size), edit(root.AddChild<YEdit>(u"edit", text, false)) {
        edit.SetWrapping(true);
        root.SetClientControl(&edit);
        edit.placing.ratio = {100, 100};
        edit.onNotify.AddHandler(&root, [this](const YOnNotifyParams&) { notified++; });
        Show();
        edit.SetFocus();
    }
    // Answers whether the key going down was handled; the answer for its release is dropped.
    // Pending events are processed before returning, so a caller can check their effects at once.
    // No character is sent, so Key(kSpace) writes no blank.
    bool Key(int key, uint8_t modifiers = 0) {
        const bool isHandled = SendKey(Kind::KeyDown, key, modifiers);
        SendKey(Kind::KeyUp, key, modifiers);
        YGlobalEventProcessor().ProcessPending();
        return isHandled;
    }
    // Sends bare character events, one for each UTF-16 unit, without any key going down or up.
    void Type(std::u16string_view text, uint8_t modifiers = 0) {
        for (const char16_t character : text)
            root.SendSystemEvent({.kind = Kind::Character, .modifiers = {modifiers}, .character = character});
        YGlobalEventProcessor().ProcessPending();
    }
    std::string Text() const { return edit.GetText().ToUtf8(); }

    YEdit& edit;
    int notified = 0;
};

}  // namespace

TEST(EditText, TakesWhatMayStandThere) {
    const struct {
        YString present, pasted, expected;
        int maximum;
        const YCharFilter* filter;
        bool isMultiLine;
    } cases[] = {
        {u"", u"ab\ncd", u"ab cd", 99, &YCharFilter::AllFilter, false},
        {u"", u"ab\ncd", u"ab\ncd", 99, &YCharFilter::AllFilter, true},
        {u"xyz", u"0123456789", u"xyz01", 5, &YCharFilter::AllFilter, false},
        {u"", u"12a3", u"123", 99, &YCharFilter::IntegerFilter, false},
        {u"abc", u"\U0001F600", u"abc", 4, &YCharFilter::AllFilter, false},  // no half characters
        {u"abc", u"d", u"abc", 2, &YCharFilter::AllFilter, false},
    };
    for (const auto& [present, pasted, expected, maximum, filter, isMultiLine] : cases) {
        YEditText text;
        text.isMultiLine = isMultiLine;
        text.Set(present);
        // 99 is behind the end of each text here and is cut back to it, so the pasted text is
        // expected after the present one.
        text.MoveTo(99, false);
        // Set after the text, so the present text may already be longer than allowed: "abc" with a
        // maximum of 2 stays whole and takes nothing more. With "xyz" and 5, two units are left
        // and "01" gets in. The emoji needs two units where "abc" leaves one, and is dropped
        // whole.
        text.maximalLength = maximum;
        text.filter = filter;
        text.Paste(pasted);
        EXPECT_EQ(text.Get(), expected);
    }
}

TEST(EditText, MovesAndSelects) {
    YEditText text;
    text.Set(u"ab caf\u00e9-def");
    const auto expect = [&](const char* expected) { EXPECT_EQ(Show(text), expected); };
    // The word is units 8 to 11, yet the cursor stays at 10, where it was asked for, and doesn't
    // jump to an end of the word.
    text.SelectWordAt(10);
    expect("ab café-[de|f]");
    text.SelectWordAt(4);
    expect("ab [c|afé]-def");
    text.MoveByCharacter(-1, false);
    expect("ab |café-def");
    text.MoveByCharacter(1, true);
    text.MoveByCharacter(1, true);
    expect("ab [ca]|fé-def");
    // Without extending, a step to the right from a selection ends at its right edge: the cursor
    // stays at 5 and doesn't go on to 6.
    text.MoveByCharacter(1, false);
    expect("ab ca|fé-def");
    // A position before the text counts as 0. The other end of the selection stays at 5, where the
    // cursor was.
    text.MoveTo(-5, true);
    expect("|[ab ca]fé-def");
    text.Type(u'x');
    expect("x|fé-def");
    // The first call takes the "x", the second finds nothing before the cursor and changes
    // nothing, the third takes the "f" behind it.
    text.Erase(-1);
    text.Erase(-1);
    text.Erase(1);
    expect("|é-def");
    text.SelectAll();
    text.Erase(1);
    expect("|");
    EXPECT_FALSE(text.Erase(-1));

    text.Set(u"a\U0001F600b");
    // The emoji fills units 1 and 2, so one step has to lead from 1 to 3, and one Erase has to
    // take both units.
    text.MoveTo(1, false);
    text.MoveByCharacter(1, false);
    EXPECT_EQ(text.GetCursor(), 3) << "one character of two units";
    text.Erase(-1);
    expect("a|b");
    // A pair arrives as two separate characters, so its first half has to be accepted alone until
    // the second follows. A second half with no first half before it is refused below.
    for (const char16_t unit : std::u16string_view(u"\U0001F600"))
        text.Type(unit);
    EXPECT_EQ(text.Get(), u"a\U0001F600b");
    EXPECT_FALSE(text.Type(0xDE00)) << "half a character";
}

TEST(EditText, BreaksLinesAtBlanksAndLosesNothing) {
    PlainStyle style;
    // Widths in the table are counted in letters, which works because the letters of this font are
    // equally wide.
    const int letter = style.font.GetTextWidth(u"n");
    const struct {
        YString text;
        int letters;
        bool wraps;
        std::string lines;
    } cases[] = {
        {u"", 5, true, "/"},
        {u"ab cd ef", 5, true, "ab cd/ef/"},
        {u"ab cd ef", 4, true, "ab/cd/ef/"},
        {u"abcdefgh ij", 5, true, "abcde/fgh/ij/"},
        {u"ab\n\ncd\n", 5, true, "ab//cd//"},
        {u"abc", 0, true, "a/b/c/"},
        {u"ab cd ef\ngh\n", 2, false, "ab cd ef/gh//"},
    };
    // The blank at a break belongs to neither line, so "ab cd ef" at 5 letters gives "ab cd" and
    // "ef". A word longer than the line is cut, and even at width 0 a line takes one letter, or
    // the layout would never get on. Without wrapping the width doesn't count.
    for (const auto& [content, letters, wraps, lines] : cases) {
        YEditText text;
        text.isMultiLine = true;
        text.Set(content);
        text.Layout(style.font, letters * letter, wraps);
        EXPECT_EQ(Lines(text), lines);
        // Each position needs a line, also the blanks left out of the lines and the place behind
        // the text. In "ab cd/ef/" the blank at 5 counts as the end of the first line.
        for (int i = 0; i <= text.GetLength(); i++) {
            const Range line = text.GetLines()[text.GetLineOf(i)];
            EXPECT_TRUE(line.first <= i && i <= line.end) << lines << i;
        }
    }
}

// Whatever was measured before, and after each change.
TEST(EditText, FindsEveryPlaceInALine) {
    YFont font;
    font.LoadFromFile(u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    font.SetSize(12);
    YEditText text;
    // Holds a pair and two control characters, whose places are easily got wrong when widths are
    // added up.
    text.Set(u"Will it find \U0001F3B5 every\u0001\u0002 one of them?");
    // A fixed seed, so a failure comes again at the same step.
    std::mt19937 random(1);
    for (int i = 0; i < 2000; i++) {
        // Changes the text at each hundredth step, in turn two letters more (99, 299) and one less
        // (199, 399), so places remembered from the old text would show up as wrong.
        if (i % 100 == 99)
            i % 200 == 99 ? text.Insert(u"iW") : text.Erase(-1);
        // The line begins at 0, 1, 2 and 3 for 500 steps each, so places must be counted from its
        // own beginning.
        const int length = text.GetLength(), first = i / 500;
        const Range line{first, length};
        const int position = first + static_cast<int>(random() % (length - first + 1));
        ASSERT_EQ(text.GetPlace(font, line, position), text.GetWidth(font, {first, position}));
        const int x = static_cast<int>(random() % 400) - 20;
        // The slow way to the same answer: walk on while the text up to the next unit still fits
        // into x. The walk may stop inside the pair, hence KeepPairs below. As x starts at -20,
        // places left of the line are asked for as well.
        int expected = first;
        while (expected < length && text.GetWidth(font, {first, expected + 1}) <= x)
            expected++;
        ASSERT_EQ(text.GetPositionAt(font, line, x), text.KeepPairs(expected)) << x;
    }
}

TEST(Edit, TakesKeysAndLeavesTheOthersToTheHost) {
    OneEdit tree;
    tree.Type(u"Abc\u0007");
    EXPECT_EQ(tree.Text(), "Abc");
    EXPECT_EQ(tree.notified, 3);
    tree.Type(u"s", kControl);
    EXPECT_EQ(tree.Text(), "Abc") << "an X server writes it, but it is a command";
    // The key is claimed though it writes nothing itself; otherwise the host could take the blank
    // for a command of its own.
    EXPECT_TRUE(tree.Key(native::kSpace));
    EXPECT_TRUE(tree.Key(native::kLeft));
    // Selects "Ab", as the cursor has moved left to 2. Delete then counts as one change, the
    // fourth after three letters; moving and selecting don't notify.
    EXPECT_TRUE(tree.Key(native::kHome, kShift));
    EXPECT_TRUE(tree.Key(native::kDelete));
    EXPECT_EQ(tree.Text(), "c");
    EXPECT_EQ(tree.notified, 4);
    EXPECT_FALSE(tree.Key(u'S', kControl));
    EXPECT_FALSE(tree.Key(native::kF1 + 4));
    EXPECT_FALSE(tree.Key(native::kEnter)) << "the default button gets it";
    int entered = 0;
    tree.edit.onEnter.AddHandler(&tree.root, [&](const YOnNotifyParams&) { entered++; });
    // The same key is taken as soon as somebody listens to onEnter.
    EXPECT_TRUE(tree.Key(native::kEnter));
    EXPECT_EQ(entered, 1);

    tree.edit.SetText(u"fixed");
    tree.edit.SetReadOnly(true);
    // Keys that would write are left to the host when the text is read-only, while selecting and
    // copying still work.
    EXPECT_FALSE(tree.Key(native::kSpace));
    EXPECT_FALSE(tree.Key(native::kBackspace));
    EXPECT_TRUE(tree.Key(u'A', kControl));
    EXPECT_TRUE(tree.Key(u'C', kControl));
    EXPECT_EQ(YClipboard::Get().GetText(), u"fixed");
    tree.Type(u"x");
    EXPECT_EQ(tree.Text(), "fixed");
}

TEST(Edit, CopiesCutsAndPastes) {
    OneEdit tree({100, 20}, u"one two");
    // Takes "one " with its blank, which is why the pasted text ends in a blank.
    tree.edit.SetSelection(0, 4);
    tree.edit.Cut();
    EXPECT_EQ(tree.Text(), "two");
    tree.Key(native::kEnd);
    tree.Key(u'V', kControl);
    EXPECT_EQ(tree.Text(), "twoone ");
    tree.edit.SetText(u"TWOONE ");
    EXPECT_EQ(tree.Text(), "TWOONE ") << "another letter case is another text";
}

TEST(Edit, SelectsByMouse) {
    OneEdit tree({100, 20}, u"one two");
    const int letter = tree.style.font.GetTextWidth(u"n");
    // One pixel past the edge of a letter, so rounding can't move the place: with 7 pixels a
    // letter, 15 is position 2 and 36 is position 5.
    tree.Send(Kind::LeftDown, {letter * 2 + 1, 10});
    tree.Send(Kind::MouseMove, {letter * 5 + 1, 10});
    tree.Send(Kind::LeftUp, {letter * 5 + 1, 10});
    EXPECT_EQ(tree.edit.GetSelection(), (Range{2, 5}));
    tree.Send(Kind::LeftDoubleClick, {letter * 5, 10});
    // A small move while the button of the double click is still down must not shrink the word to
    // a selection by letters.
    tree.Send(Kind::MouseMove, {letter * 5 + 2, 10});
    tree.Send(Kind::LeftUp, {letter * 5, 10});
    EXPECT_EQ(tree.edit.GetSelection(), (Range{4, 7})) << "the hand trembles";
    tree.Send(Kind::LeftDown, {letter, 10});
    EXPECT_TRUE(tree.edit.GetSelection().IsEmpty());
    EXPECT_EQ(tree.edit.GetCursor(), 1);
}

TEST(Edit, KeepsTheCursorInView) {
    OneEdit tree;
    const int letters = 100 / tree.style.font.GetTextWidth(u"n");
    // Looks for a pixel that differs from the top left corner, which is taken as background.
    const auto hasInk = [&](int left, int right) {
        tree.Repaint();
        for (int y = 0; y < 20; y++)
            for (int x = left; x < right; x++)
                if (tree.At(x, y) != tree.At(0, 0))
                    return true;
        return false;
    };
    tree.Type(std::u16string(50, u'm'));
    EXPECT_TRUE(hasInk(90, 99));
    tree.Send(Kind::LeftDown, {2, 10});
    tree.Send(Kind::LeftUp, {2, 10});
    // The first visible letter gets the click. With 7 pixels a letter 14 fit, so it should be
    // about 50 - 14 = 36.
    EXPECT_NEAR(tree.edit.GetCursor(), 50 - letters, 2);
    tree.Key(native::kHome);
    tree.Send(Kind::LeftDown, {2, 10});
    EXPECT_EQ(tree.edit.GetCursor(), 0);

    OneEdit several({100, 60});
    several.edit.SetMultiLine(true);
    std::u16string rows;
    for (int i = 0; i < 50; i++)
        rows += u"row\n";
    several.edit.SetText(YString(std::u16string_view(rows)));
    // 50 rows of 4 units make 200, so this is the end of the text. The click on the top row then
    // shows how far it has scrolled: beyond 180, where the row with index 45 begins.
    several.edit.SetCursor(200);
    several.Send(Kind::LeftDown, {2, 2});
    EXPECT_GT(several.edit.GetCursor(), 180);
    several.Key(native::kPageUp);
    several.Key(native::kUp);
    EXPECT_LT(several.edit.GetCursor(), 180);
}

TEST(Edit, KeepsItsTextAndNoSecrets) {
    OneEdit tree({100, 20}, u"a long text");
    YXMLItem state;
    tree.edit.SetCursor(99);
    tree.edit.SelectAll();
    state.SetAttribute(u"text", u"short");
    // The new text is shorter than the old cursor and selection. Both have to be replaced: the
    // cursor goes to 5, and "er" is added there without overwriting anything.
    tree.edit.RestoreState(state);
    EXPECT_EQ(tree.edit.GetCursor(), 5);
    tree.Type(u"er");
    EXPECT_EQ(tree.Text(), "shorter");

    YXMLItem saved;
    tree.edit.SaveState(saved);
    EXPECT_EQ(saved.GetAttribute(u"text"), u"shorter");
    // From here on the state must leave out the attribute altogether, as it would put the hidden
    // text into a file in the clear.
    tree.edit.SetMask(0x25CF);
    YXMLItem secret;
    tree.edit.SaveState(secret);
    EXPECT_FALSE(secret.HasAttribute(u"text"));
}
