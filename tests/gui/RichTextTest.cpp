/*
 * Checks how marked-up text is measured and painted. Sizes are compared with multiples of the test
 * font's letter width and line height, and painting is checked pixel by pixel on small bitmaps.
 * One long sample with many kinds of tags is laid out at many widths and also cut off at each
 * length, to show that the layout keeps to its box and that broken markup ends in a result or a
 * YException.
 */
#include "controls/YSTML.h"
#include "controls/YTextMeasure.h"
#include "graphics/YDrawerToYBitmap.h"
#include "gui/TestTree.h"
#include "style/YDrawerUsingStyle.h"

namespace {

constexpr char16_t kManual[] =
    u"<tagset name=name><b><cred></tagset><p><name>Gain</name> lifts quiet sounds, and only those.<hline>"
    u"<center>in the <ci>middle</ci> of it<justify>a justified text that needs a few lines to show it"
    u"<li>one <img icon=save> picture</li><li size=1>two</li>"
    u"<tr border=1 cellspaces=3><td width=30% fillalpha=50>a cell</td><td invert=1>another cell</td></tr>"
    u"<indicator height=10 value=0.7 middle=0.5 width=100%>";

class RichText : public testing::Test {
protected:
    static YContentDataRef Make(const YString& markup) {
        YContentDataRef content = YContentDataRef::FromDrawer(std::make_unique<YSTML>(markup));
        // Without borders the measured size is that of the text alone, which the expected sizes
        // rely on.
        content.Edit().borderX = content.Edit().borderY = 0;
        return content;
    }

    TestTree tree;
    // Made from the tree's style and root, so it has to be declared after the tree. It is then
    // also destroyed before it.
    std::unique_ptr<YDrawer> drawer = tree.style.renderer.LendDrawer(tree.root);
    // Expected widths are a count of letters times this one, so the test font has to give its
    // letters the same width.
    const int letter = tree.style.font.GetTextWidth(u"x");
    const int line = tree.style.font.GetLineHeight();
    const int icon = tree.style.icon.GetWidth();
};

}  // namespace

TEST_F(RichText, IsAsLargeAsItsMarkupSays) {
    const YString table = u"<tr><td padding=0>";
    // Some sizes need working out. With padding=3, "ab" gets 4 * 3 in width but 2 * 3 in height.
    // With padding=5 and border=1 on the row, both directions grow by 2 * 6, and the text outside
    // of cells is dropped. In the nested tables "a", "bc", "def" and "g" take a line each, and
    // "def" is the widest with three letters.
    const struct {
        YString markup;
        YSize size;
    } cases[] = {
        {u"", {}},
        {u"plain &lt;b&gt;", {9 * letter, line}},
        {u"<p> <b> four", {4 * letter, line}},                // blanks that begin a paragraph are not shown
        {u"<p>one<p><p>three", {5 * letter, 3 * line}},       // an empty paragraph is a line high
        {u"a<img icon=save number=7>b", {2 * letter, line}},  // the last one counts, and nobody knows it
        {u"a<img icon=save>b", {2 * letter + icon, line}},    // pictures stand among the words
        {u"a<rectangle width=40 height=50>", {40, line + 50}},
        {u"<tr><td width=20 padding=0>a</td><td padding=0>bc</td></tr>", {20 + 2 * letter, line}},
        {u"<tr><td autosize=1 padding=3>ab</td></tr>", {2 * letter + 12, line + 6}},
        {u"<tr padding=5 border=1>lost<td padding=0>a</td>lost<td width=0 padding=0></td>lost</tr>",
         {letter + 12, line + 12}},
        // Five tables in each other would take ever longer to measure: the innermost one is left as paragraphs.
        {table + table + table + table + table + u"a</td><td padding=0>bc</td></tr>def</td></tr><p>g",
         {3 * letter, 4 * line}},
        {u"<unknown>a</unknown>", {letter, line}},
        {u"</td></tr></li></p>a</b>", {letter, line}},
    };
    for (const auto& test : cases)
        EXPECT_EQ(Make(test.markup)->GetNaturalSize(*drawer), test.size) << test.markup;
}

TEST_F(RichText, CellsShareWhatIsLeft) {
    // At a width of 100, a percentage is also a number of pixels.
    YBitmap bitmap(100, 20);
    const struct {
        YString markup;
        // Where the second and the third cell begin. In the first case 30% leaves 70, shared as 35
        // and 35, so the edges are 30 and 65. In the last, fixed widths of 20 and 10 leave 70 for
        // the middle.
        int edges[2];
    } cases[] = {
        {u"<td width=30% fill=FF0000></td><td fill=00FF00></td><td fill=0000FF></td>", {30, 65}},
        {u"<td fill=FF0000></td><td fill=00FF00></td><td fill=0000FF></td>", {33, 66}},
        {u"<td fill=FF0000 width=20 padding=0></td><td fill=00FF00></td><td fill=0000FF width=10 padding=0></td>",
         {20, 90}},
    };
    for (const auto& test : cases) {
        YDrawerUsingStyle painter(bitmap, tree.root, tree.style);
        Make(u"<tr height=100%>" + test.markup + u"</tr>")->Paint(painter, bitmap.GetBounds());
        for (int x = 0; x < 100; x++) {
            const YColor color = bitmap.GetRow(3)[x];
            const int part = color.red > 0 ? 0 : color.green > 0 ? 1 : 2;
            // The number of edges at or before x is the cell that x belongs to: with 30 and 65, x
            // = 40 has passed one and lies in cell 1.
            ASSERT_EQ(part, (x >= test.edges[0]) + (x >= test.edges[1])) << test.markup << " at " << x;
        }
    }
}

TEST_F(RichText, StaysInsideItsMeasuredBoxAtEveryWidth) {
    const YContentDataRef manual = Make(kManual);
    for (int width = manual->GetMinimalWidth(*drawer); width < 500; width += 7) {
        const YSize size = manual->GetSizeForWidth(*drawer, width);
        ASSERT_LE(size.width, width);
        // The bitmap is 20 larger each way than the measured box, so whatever is painted too far
        // lands in a margin that has to stay black.
        YBitmap bitmap(width + 20, size.height + 20);
        YDrawerUsingStyle painter(bitmap, tree.root, tree.style);
        YSTML(kManual).Paint(*manual, painter, YRect::OfSize(width, size.height + 20));  // without clipping
        for (int x = 0; x < width + 20; x++)
            for (int y = 0; y < size.height + 20; y++)
                ASSERT_TRUE((x < width && y < size.height) || bitmap.GetRow(y)[x].Largest() == 0)
                    << x << ", " << y << " at width " << width;
        // Asks the other way round: the width proposed for this height must not need more height
        // than that.
        EXPECT_LE(manual->GetSizeForWidth(*drawer, manual->GetWidthForHeight(*drawer, size.height)).height,
                  size.height);
    }
}

TEST_F(RichText, EndsSoonWhateverTheMarkupSays) {
    YString sets;
    // Each of the ten sets contains all ten, itself included, so replacing them without a limit
    // would not end.
    for (int i = 0; i < 10; i++) {
        sets.Append(YFormat(u"<tagset name=s{0}>", i));
        for (int k = 0; k < 10; k++)
            sets.Append(YFormat(u"<s{0}>", (i + k) % 10));
        sets.Append(u"<img icon=ok></tagset>");
    }
    // None of the 200 tables is closed, so each lies within the one before. Measuring a cell more
    // than once at each level would multiply the work 200 times over.
    YString tables;
    for (int i = 0; i < 200; i++)
        tables.Append(u"<tr><td autosize=1>a");
    // The last two have numbers out of range: a huge height, a negative width, and an indicator
    // whose range is zero wide with a value too large for a double.
    for (const YString& markup : {sets + u"<s0>text</s0>", tables, YString(u"<tr height=99999999999><td width=-5>a"),
                                  YString(u"<indicator min=1 max=1 value=1e999>")}) {
        // Nothing is compared here, as the test is that measuring and painting come to an end.
        const YContentDataRef content = Make(markup);
        YBitmap bitmap(200, 200);
        YDrawerUsingStyle painter(bitmap, tree.root, tree.style);
        content->GetNaturalSize(*drawer);
        content->Paint(painter, bitmap.GetBounds());
    }
    const YString manual(kManual);
    // Tries each beginning of the sample, from the empty one on. A YException is accepted, while
    // any other exception fails the test.
    for (int length = 0; length < manual.GetLength(); length++)
        try {
            Make(manual.Mid(0, length))->GetNaturalSize(*drawer);
        } catch (const YException&) {  // cut off within a tag
        }
}
