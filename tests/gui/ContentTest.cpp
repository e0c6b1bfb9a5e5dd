/*
 * Checks how a content of text and picture measures itself, wraps, finds its place, is shared
 * between references and is read from attributes. Expected sizes are built from the letter width,
 * line height and icon width of the test style, which works because its letters are equally wide.
 * Tests of painting draw into a bitmap and compare the rectangle of painted pixels with the
 * expected one.
 */
#include "controls/YControlContent.h"
#include "controls/YTextMeasure.h"
#include "graphics/YDrawerToYBitmap.h"
#include "gui/TestTree.h"
#include "style/YDrawerUsingStyle.h"

namespace {

using Side = YContentData::PictureSide;

// Pixels in which something was painted.
YRect InkOf(const YBitmap& bitmap) {
    // It starts inside out, so the first painted pixel sets all four edges, which are inclusive. A
    // blank bitmap of 64 by 54 gives {64, 54, -1, -1}.
    YRect ink{bitmap.GetWidth(), bitmap.GetHeight(), -1, -1};
    for (int y = 0; y < bitmap.GetHeight(); y++)
        for (int x = 0; x < bitmap.GetWidth(); x++)
            if (bitmap.GetRow(y)[x].Largest() > 0)
                ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x), std::max(ink.bottom, y)};
    return ink;
}

}  // namespace

TEST(Content, IsAsLargeAsTextAndPictureTogether) {
    TestTree tree;
    const auto drawer = tree.style.renderer.LendDrawer(tree.root);
    const int letter = tree.style.font.GetTextWidth(u"x"), line = tree.style.font.GetLineHeight();
    const int icon = tree.style.icon.GetWidth();

    // Beside each other, widths and the space of 3 add up and the larger height counts; above each
    // other it is the reverse. For two lines the longer one counts: "lines" gives five letters,
    // next to an icon and the space. An empty text still has the height of a line.
    const struct {
        YString text;
        bool hasIcon;
        Side side;
        YSize size;
    } cases[] = {
        {u"four", false, Side::Left, {4 * letter, line}},
        {u"four", true, Side::Left, {icon + 3 + 4 * letter, line}},
        {u"four", true, Side::Above, {4 * letter, icon + 3 + line}},
        {u"two\nlines", true, Side::Right, {icon + 3 + 5 * letter, 2 * line}},
        {u"", false, Side::Left, {0, line}},
    };
    for (const auto& test : cases) {
        YContentDataRef content = YContentDataRef::FromText(test.text, YTextFlags::Middle);
        if (test.hasIcon)
            content.Edit().picture = YStdIcon::Ok;
        content.Edit().pictureSide = test.side;
        content.Edit().space = 3;
        EXPECT_EQ(content->GetNaturalSize(*drawer), test.size) << test.text;
        content.Edit().borderX = 5;
        content.Edit().borderY = 7;
        // A border counts on both sides, 2 * 5 across and 2 * 7 down. With nothing inside, the
        // width stays 0 while the height still grows by 14.
        const int width = test.size.width ? test.size.width + 10 : 0;
        EXPECT_EQ(content->GetNaturalSize(*drawer), (YSize{width, test.size.height + 14})) << test.text;
    }
}

TEST(Content, TextWrapsToTheWidthThatItsHeightAllows) {
    TestTree tree;
    YFont* font = &tree.style.font;
    const int letter = font->GetTextWidth(u"x"), line = font->GetLineHeight();
    const YString text = u"aaa bbb ccc ddd";
    EXPECT_EQ(YTextWidestWord(font, text), 3 * letter);
    // Four words of three letters and three blanks make 15 letters in one line.
    EXPECT_EQ(YTextWidthForHeight(font, text, line, YTextFlags::LeftTop), 15 * letter);
    // The result must be the narrowest width that does: two lines fit into it, and one letter less
    // needs a third.
    const int twoLines = YTextWidthForHeight(font, text, 2 * line, YTextFlags::LeftTop);
    EXPECT_EQ(YTextSize(font, text, twoLines).height, 2 * line);
    EXPECT_GT(YTextSize(font, text, twoLines - letter).height, 2 * line);
    // A single line never wraps, so the greater height doesn't make it narrower.
    EXPECT_EQ(YTextWidthForHeight(font, text, 2 * line, YTextFlags::SingleLine), 15 * letter);
}

TEST(Content, StandsWhereItsAlignmentSaysAndNeverOutside) {
    TestTree tree;
    const int icon = tree.style.icon.GetWidth();
    // The area painted into is 60 by 50, edges included. An icon of 8 pixels is centred at (60 -
    // 8) / 2 = 26 and (50 - 8) / 2 = 21, and at the end it stands at 52 and 42.
    const struct {
        YAlignment alignment;
        YRect ink;
    } cases[] = {
        {{YAlign::Centre, YAlign::Centre}, YRect::At({26, 21}, icon, icon)},
        {{YAlign::End, YAlign::End}, YRect::At({52, 42}, icon, icon)},
    };
    for (const auto& [alignment, expected] : cases) {
        // The bitmap is 4 pixels larger than the area each way, so ink beyond the right or bottom
        // edge would show.
        YBitmap bitmap(64, 54);
        YDrawerUsingStyle drawer(bitmap, tree.root, tree.style);
        YContentDataRef content = YContentDataRef::FromPicture(YStdIcon::Ok);
        content.Edit().alignment = alignment;
        content->Paint(drawer, {0, 0, 59, 49});
        EXPECT_EQ(InkOf(bitmap), expected);
    }
    YBitmap bitmap(64, 54);
    YDrawerUsingStyle drawer(bitmap, tree.root, tree.style);
    YContentDataRef::FromText(u"MMMMMMMMMMMMMM")->Paint(drawer, {10, 10, 29, 19});
    const YRect ink = InkOf(bitmap);
    // The text is far too long for its 20 pixels; its ink equals its own intersection with the
    // area only if nothing was painted outside.
    EXPECT_EQ(ink.Intersect({10, 10, 29, 19}), ink);
}

TEST(Content, WhoeverEditsItGetsAContentOfHisOwn) {
    const YContentDataRef first = YContentDataRef::FromText(u"first");
    YContentDataRef second = first;
    EXPECT_TRUE(second.IsSameAs(first));
    // Edit gives this reference its own content before the change, so the first one keeps its
    // text.
    second.Edit().SetText(u"second");
    EXPECT_EQ(first->GetText(), u"first");
    int asked = 0;
    // The provider is asked again at each GetText, so the counter shows that no text is kept from
    // the call before.
    second.Edit().SetTextProvider([&] { return YString::FromInteger(++asked); });
    EXPECT_EQ(second->GetText(), u"1");
    EXPECT_EQ(second->GetText(), u"2");
}

TEST(Content, ReadsItsAttributes) {
    YXMLItem item;
    item.SetAttribute(u"text", u"Gain");
    item.SetAttribute(u"icon", u"ZOOMIN");
    item.SetAttribute(u"alignment", u"right,bottom");
    item.SetAttribute(u"borderx", u"6");
    YContentData content;
    content.LoadFromXml(item);
    EXPECT_EQ(content.GetText(), u"Gain");
    EXPECT_EQ(std::get<YStdIcon>(content.picture), YStdIcon::ZoomIn);
    EXPECT_EQ(content.alignment, (YAlignment{YAlign::End, YAlign::End}));
    EXPECT_EQ(content.borderX, 6);
    EXPECT_FALSE(content.borderY);
    // This value is refused with an exception, not replaced by a default.
    item.SetAttribute(u"alignment", u"middle");
    EXPECT_THROW(content.LoadFromXml(item), YException);
}
