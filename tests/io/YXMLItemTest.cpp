/*
 * Tests the XML tree, its file format and the archive that maps objects onto it. Most tests parse
 * a short document with Read, change or inspect the tree, and compare the compact form from
 * Written with an exact string. Items own the items below them, so moving, detaching and deleting
 * are also checked for who owns what afterwards. Failed loads and saves must leave the old tree or
 * file as it was.
 */
#include "io/YXMLItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/YRandom.h"
#include "core/YStringList.h"
#include "io/YMemoryStream.h"
#include "io/YPath.h"
#include "io/YXMLArchive.h"
#include "support/TestFolder.h"

namespace {

// LoadCompressed takes plain documents as well as compressed ones, so the tests use this helper
// for both.
YXMLItem Read(std::string_view document) {
    YMemoryStream stream(std::as_bytes(std::span(document)));
    YXMLItem item;
    item.LoadCompressed(stream);
    return item;
}

// Drops the first line, which holds the XML declaration, so that the expected strings show
// elements only. Without any line feed, find gives npos, and npos + 1 is 0, which keeps the whole
// text.
std::string Written(const YXMLItem& item, YXMLLayout layout = YXMLLayout::Compact) {
    YMemoryStream stream;
    item.Save(stream, layout);
    const std::string text(stream.ShareBuffer().Text());
    return text.substr(text.find('\n') + 1);
}

// Gives the message of a refused document, or an empty string when it loads. Only a YException is
// caught; another exception fails the test.
std::string Failure(std::string_view document) {
    try {
        Read(document);
        return "";
    } catch (const YException& failure) {
        return failure.what();
    }
}

std::string Repeated(std::string_view piece, int count) {
    std::string text;
    for (int i = 0; i < count; i++)
        text += piece;
    return text;
}

}  // namespace

TEST(XmlItem, NamesMatchWithoutCaseAndKeepTheirFirstSpelling) {
    YXMLItem item(u"a");
    item.SetAttribute(u"Gain", u"1");
    // Replaces the value but not the spelling, so Gain stays with a capital. Attributes are
    // written sorted without regard to case, which puts b before C.
    item.SetAttribute(u"gain", u"2");
    item.SetAttribute(u"b", u"");
    item.SetAttribute(u"C", u"");
    EXPECT_EQ(Written(item), "<a b=\"\" C=\"\" Gain=\"2\"/>\n");
    EXPECT_EQ(item.GetAttributeInt(u"GAIN"), 2);
    item.RemoveAttribute(u"GAIN");
    EXPECT_EQ(item.GetAttribute(u"gain", u"none"), u"none");
    EXPECT_THROW(item.GetRequiredAttribute(u"gain"), YException);
}

TEST(XmlItem, NumbersKeepTheirForm) {
    YXMLItem item(u"a");
    item.SetAttributeFloat(u"a", 0.5f);
    item.SetAttributeDouble(u"b", 1.0 / 3);
    item.SetAttributeInt(u"c", -5);
    // The largest unsigned value would turn negative if it passed through a signed number.
    item.SetAttributeUInt64(u"d", UINT64_MAX);
    EXPECT_EQ(Written(item), "<a a=\"0.500000\" b=\"0.333333333333\" c=\"-5\" d=\"18446744073709551615\"/>\n");
}

TEST(XmlItem, SubItemsComeAndGo) {
    YXMLItem root = Read("<r><x/><y/><X n=\"1\"/><z n=\"2\"><w/></z></r>");
    // The first x has no attribute n, so the search has to go on to the third item, whose name and
    // attribute differ in case.
    EXPECT_EQ(root.FindSubItemWithAttribute(u"x", u"N", u"1"), root.GetSubItems()[2].get());
    EXPECT_EQ(&root.GetOrAddSubItem(u"Y"), root.GetSubItems()[1].get());
    root.RemoveSubItemsNamed(u"x");
    // Detach hands the item over to the caller. It then has no parent, and detaching it from root
    // again throws.
    const auto z = root.Detach(root.GetRequiredSubItem(u"z"));
    EXPECT_EQ(z->GetParent(), nullptr);
    EXPECT_EQ(Written(root), "<r><y/>\n</r>\n");
    root.GetOrAddSubItem(u"new").Delete();
    EXPECT_FALSE(root.HasSubItem(u"new"));
    EXPECT_THROW(root.Detach(*z), YException);
}

TEST(XmlItem, CopiesAndMovesTakeTheWholeTree) {
    YXMLItem root = Read("<r><a><b><c n=\"1\"/></b></a></r>");
    YXMLItem copy = root;
    YXMLItem& a = copy.GetRequiredSubItem(u"a");
    // Changes the innermost item of the copy; a shared branch would show the 2 in root as well.
    a.GetRequiredSubItem(u"b").GetRequiredSubItem(u"c").SetAttribute(u"n", u"2");
    EXPECT_EQ(Written(root), "<r><a><b><c n=\"1\"/></b></a>\n</r>\n");
    // The source lies inside the target, so it has to be taken out before the old contents are
    // destroyed. The target keeps its own parent, and the items that arrive must point to it as
    // theirs.
    a = std::move(a.GetRequiredSubItem(u"b"));  // takes the place of the item above it
    EXPECT_EQ(Written(copy), "<r><b><c n=\"2\"/></b>\n</r>\n");
    EXPECT_EQ(a.GetParent(), &copy);
    EXPECT_EQ(a.GetSubItems()[0]->GetParent(), &a);

    YString names;
    // The walk starts below the root and visits parents before their children. Returning false at
    // b keeps it from reaching c.
    root.Walk([&](YXMLItem& item) { return names.Append(item.GetName()) != u"ab"; });
    EXPECT_EQ(names, u"ab");
}

TEST(XmlItem, EndsWithTheObjectThatItCarries) {
    // Counts the living objects in a variable that outlasts them, so a lost or doubly destroyed
    // object shows.
    struct Carried : YObject {
        explicit Carried(int& count) : left(count) { left++; }
        ~Carried() override { left--; }
        int& left;
    };
    int left = 0;
    {
        YXMLItem item(u"a");
        item.Attach(std::make_unique<Carried>(left));
        const YXMLItem copy = item;
        EXPECT_FALSE(copy.GetAttached());
        // A copy leaves the carried object behind, and assigning such a copy must not destroy the
        // one that the target holds. Only the move then takes it along, so the count stays at 1.
        item = copy;
        const YXMLItem moved = std::move(item);
        EXPECT_TRUE(moved.GetAttached());
        EXPECT_EQ(left, 1);
    }
    EXPECT_EQ(left, 0);
}

TEST(XmlItem, WhatIsVisitedMayBeDeleted) {
    const YXMLItem root = Read("<r><a/><x><a/></x><b><x/><c/><x/></b><x/></r>");
    YString names;
    // Deleting the visited item takes its children with it, so the a inside the first x is not
    // visited. The walk must find the next neighbour without touching the deleted item, also when
    // that was the first or last one.
    root.Walk([&](YXMLItem& item) {
        names.Append(item.GetName());
        if (item.GetName() == u"x")
            item.Delete();
        return true;
    });
    EXPECT_EQ(names, u"axbxcxx");
    EXPECT_EQ(Written(root), "<r><a/>\n<b><c/></b>\n</r>\n");
}

TEST(XmlDocument, ReadsWhatItWrites) {
    YXMLItem root(u"settings");
    // Holds what writing must escape or keep: a leading blank, markup characters, both kinds of
    // quotes, a character beyond 16 bits and a line feed.
    root.SetAttribute(u"Name", u" R&B <\"ü\u20ac\U0001F3B5\"> 'x'\nnext");
    root.SetText(u"two  blanks & one\nline feed");
    YXMLItem* item = &root;
    // Forty levels give the deepest text a wide indentation, and its 70 characters are long enough
    // to be wrapped. Reading must undo both.
    for (int i = 0; i < 40; i++)
        item = &item->AddSubItem(u"level");
    item->SetText(YString(std::u16string(30, u'a') + u" " + std::u16string(34, u'b') + u" cdef"));
    const YString before = YString(Written(root));

    for (const YString& encoding : YStringList{u"utf-8", u"utf-16"}) {
        for (const YXMLLayout layout : {YXMLLayout::Compact, YXMLLayout::Indented}) {
            YMemoryStream stream;
            root.Save(stream, layout, encoding);
            const YXMLItem read = Read(stream.ShareBuffer().Text());
            EXPECT_EQ(read.GetAttribute(u"name"), root.GetAttribute(u"name"));
            // Repeated blanks count as one in a text, while a line feed set by the program
            // survives.
            EXPECT_EQ(read.GetText(), u"two blanks & one\nline feed");
            YString last;
            // The comma stores the text and then returns true, so the walk goes on and the deepest
            // item is the last to be kept.
            read.Walk([&](YXMLItem& below) { return last = below.GetText(), true; });
            EXPECT_EQ(last, item->GetText());
        }
    }
    EXPECT_EQ(Read("<?xml version=\"1.0\" encoding=\"windows-1250\"?>\n<a b=\"\x9A\"/>").GetAttribute(u"b"), u"š");
    EXPECT_EQ(Failure("<?xml encoding=\"klingon\"?><a/>"), "No codec found for encoding klingon.");
}

// The first declaration counts. Were each obeyed, a letter beyond ASCII would double with every one.
TEST(XmlDocument, MayDeclareItsEncodingAgain) {
    const std::string declaration = "<?xml version=\"1.0\" encoding=\"windows-1250\"?>\n";
    // An attribute named encoding on an element declares nothing. The declaration in the middle of
    // the text is skipped, and the line feed behind it becomes the blank between the two letters.
    const std::string element = "<a version=\"2\" encoding=\"x\">\xE9" + declaration + "\xE9</a>";
    EXPECT_EQ(Written(Read(Repeated(declaration, 20) + element)), "<a encoding=\"x\" version=\"2\">é é</a>\n");
}

TEST(XmlDocument, LayoutsAreExact) {
    YXMLItem root = Read("<settings Version=\"1\"><a/><b>x</b></settings>");
    YMemoryStream stream;
    root.Save(stream, YXMLLayout::Compact);
    // The compact layout breaks the line only after the declaration, after the root and after the
    // items directly below it.
    EXPECT_EQ(stream.ShareBuffer().Text(),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<settings Version=\"1\"><a/>\n<b>x</b>\n</settings>\n");
    // The first two words fill 65 characters with their blank, and "last" would make it 70, so it
    // goes to the next line. Wrapped text stands one tab deeper than its element.
    root.GetRequiredSubItem(u"b").SetText(
        YString(std::u16string(30, u'x') + u" " + std::u16string(34, u'y') + u" last"));
    EXPECT_EQ(Written(root, YXMLLayout::Indented), "<settings Version=\"1\">\n\t<a/>\n\t<b>\n\t\t" +
                                                       std::string(30, 'x') + " " + std::string(34, 'y') +
                                                       "\n\t\tlast\n\t</b>\n</settings>\n");
}

TEST(XmlDocument, NoNameSpoilsTheOthers) {
    const TestFolder folder;
    const YString path = YPathFromBytes(folder / "a.xml");
    // More is allowed than the XML standard permits, such as a leading digit. What counts is that
    // the name can be found again after reading.
    for (const YString& name : YStringList{u"Größe", u"a?b", u"1a", u"a:b.c-d_e'&"}) {
        YXMLItem item(name);
        item.SetAttribute(name, u"1");
        item.SaveFile(path, YXMLLayout::Indented);
        const YXMLItem read = Read(folder.ReadFile("a.xml"));
        EXPECT_EQ(read.GetName(), name);
        EXPECT_TRUE(read.HasAttribute(name)) << name;
    }
    const std::string before = folder.ReadFile("a.xml");
    // Each of these would end the name early, look like markup or leave nothing to read. The file
    // is compared afterwards, so a refused save may not have emptied it or written a part.
    for (const YString& name : YStringList{u"", u"Band 1 Gain", u"?", u"a=b", u"a/b", u"a\"", u"<a>", u"a\x01"}) {
        YXMLItem byAttribute(u"a"), byElement(u"a");
        byAttribute.SetAttribute(name, u"1");
        byElement.AddSubItem(name);
        EXPECT_THROW(byAttribute.SaveFile(path, YXMLLayout::Indented), YException) << name;
        EXPECT_THROW(byElement.SaveFile(path, YXMLLayout::Indented), YException) << name;
    }
    EXPECT_EQ(folder.ReadFile("a.xml"), before);
}

// Half of a surrogate pair can be read but not written, and a broken character may hide a delimiter.
TEST(XmlDocument, KeepsOfANameWhatCanBeReadAgain) {
    // The bytes ED A0 80 and ED B0 80 are halves of a surrogate pair and drop out of the name. If
    // b remains twice, the later value wins. C0 AF and C0 BD are overlong forms of / and =, and
    // must not act as these. A complete character beyond 16 bits stays.
    const struct {
        std::string_view document, kept;
    } cases[] = {
        {"<a><b\xED\xA0\x80 c\xED\xB0\x80=\"1\"/></a>", "<a><b c=\"1\"/>\n</a>\n"},
        {"<a \xED\xA0\x80=\"1\" b=\"2\"/>", "<a b=\"2\"/>\n"},
        {"<a b=\"1\" b\xED\xA0\x80=\"2\"/>", "<a b=\"2\"/>\n"},
        {"<a\xC0\xAF b\xC0\xBD=\"1\"/>", "<a b=\"1\"/>\n"},
        {"<a b\U0001F3B5=\"1\"/>", "<a b\U0001F3B5=\"1\"/>\n"},
    };
    for (const auto& [document, kept] : cases)
        EXPECT_EQ(Written(Read(document)), kept);
    // An attribute left without a name can be dropped, but an element cannot, as its contents
    // would lose their place.
    EXPECT_THROW(Read("<a><\xED\xA0\x80/></a>"), YException);
}

// As Python's libraries write them, for one.
TEST(XmlDocument, ReadsWhatOtherProgramsHaveWritten) {
    // The same content in three forms: pure ASCII with numeric references, raw Latin-1 bytes in
    // single quotes, and UTF-8 without a declared encoding. The last one has white space around
    // its text, which does not belong to it.
    constexpr std::string_view kDocuments[] = {
        "<?xml version='1.0' encoding='us-ascii'?>\n<p name=\"Caf&#233; &#127925; "
        "&quot;1&quot;&#10;&#09;B\">&#233;</p>",
        "<?xml version='1.0' encoding='iso-8859-1'?>\n<p name='Caf\xE9 &#127925; \"1\"&#10;\tB'>\xE9</p>",
        "<?xml version=\"1.0\" ?>\n<p name=\"Café \U0001F3B5 &quot;1&quot;&#xA;&#x9;B\">\n\té\n</p>\n",
    };
    for (const std::string_view document : kDocuments)
        EXPECT_EQ(Written(Read(document)), "<p name=\"Café \U0001F3B5 &quot;1&quot;&#10;\tB\">é</p>\n") << document;
}

TEST(XmlDocument, TellsWhetherAnythingIsMissing) {
    const struct {
        std::string_view document, remains;
        // An empty source lacks nothing, and text behind the root does not count. A tag cut off in
        // the middle is dropped, while its unfinished parent stays. A wrong closing name ends the
        // reading, so d is lost. When no element was found, the old tree remains.
        bool isWhole;
    } cases[] = {
        {"", "<old/>\n", true},
        {"<a><b/></a> behind", "<a><b/>\n</a>\n", true},
        {"<a><b x=\"1\"/><c><d", "<a><b x=\"1\"/>\n<c/>\n</a>\n", false},
        {"<a><b/></c><d/></a>", "<a><b/>\n</a>\n", false},
        {"Notes of my own", "<old/>\n", false},
        {std::string_view("\0\0\0", 3), "<old/>\n", false},
    };
    for (const auto& [document, remains, isWhole] : cases) {
        YMemoryStream stream(std::as_bytes(std::span(document)));
        YXMLItem item(u"old");
        EXPECT_EQ(item.LoadRemains(stream), isWhole) << document;
        EXPECT_EQ(Written(item), remains);
    }
}

// What hosts store: they hand back either form.
TEST(XmlDocument, TheCompressedFormHoldsTheSameTree) {
    const YXMLItem root = Read("<settings Version=\"1\"><a b=\"ü\">text</a></settings>");
    YMemoryStream stream;
    root.SaveCompressed(stream);
    const std::string block(stream.ShareBuffer().Text());
    EXPECT_EQ(block.substr(0, 2), "\x78\xDA");
    EXPECT_EQ(Written(Read(block)), Written(root));
    // Half a block is refused altogether, although the part that can be unpacked might hold usable
    // elements.
    EXPECT_EQ(Failure(block.substr(0, block.size() / 2)), "Source compressed stream has invalid content.");
}

TEST(XmlDocument, MixedTextsJoinAndTheRootEndsTheDocument) {
    // The pieces of text around b join with single blanks, and CDATA keeps its < as text. </A>
    // closes a despite its case, and the malformed elements behind it are no longer read.
    const YXMLItem item = Read("\n<!-- x --><a> one\n<b/>two <![CDATA[ 1 < 2 ]]></A><c></d>");
    EXPECT_EQ(item.GetText(), u"one two 1 < 2");
    EXPECT_EQ(item.GetSubItems().size(), 1u);
    // Elements still open at the end of the text count as closed here; LoadRemains is the one that
    // reports them.
    EXPECT_EQ(Written(Read("<a><b>text")), "<a><b>text</b>\n</a>\n");
}

TEST(XmlDocument, AFailedLoadChangesNothing) {
    // One level more than allowed; the thousand levels further down still load.
    const std::string tooDeep = Repeated("<a>", 1001);
    struct {
        std::string_view document;
        const char* message;
    } cases[] = {
        {"", "The XML does not contain any elements."},
        {"  \n", "The XML does not contain any elements."},
        {"<?xml version=\"1.0\"?>", "The XML does not contain any elements."},
        {"text <a/>", "Text outside of any element."},
        {"<a><b/></c>", "Invalid file contents. Invalid closing element name."},
        {"</a>", "Invalid file contents. Invalid closing element name."},
        {tooDeep, "Invalid file contents. Too many elements stand inside each other."},
    };
    YXMLItem item = Read("<old><kept/></old>");
    for (const auto& [document, message] : cases) {
        EXPECT_EQ(Failure(document), message);
        // Failure has loaded into an item of its own, so the document is read a second time into
        // one that already has contents. These may be replaced only once the whole document has
        // been accepted.
        YMemoryStream stream(std::as_bytes(std::span(document)));
        EXPECT_THROW(item.LoadCompressed(stream), YException) << message;
        EXPECT_EQ(Written(item), "<old><kept/>\n</old>\n") << message;
    }
    EXPECT_EQ(Failure(Repeated("<a>", 1000)), "");
    // Here the number of elements is the trouble, not their depth, since all of them stand side by
    // side.
    EXPECT_EQ(Failure("<a>" + Repeated("<b/>", 5'000'000)), "The document is too large.");
    YMemoryStream nothing;
    // Load answers false for an empty stream, where LoadCompressed throws.
    EXPECT_FALSE(item.Load(nothing));
    item.AddSubItem(u"");
    EXPECT_THROW(Written(item), YException);
}

TEST(XmlItem, BinaryContentSurvives) {
    // Covers nothing, a single byte, and sizes just below, at and beyond a multiple of 4096, where
    // code that works in blocks tends to slip.
    for (const size_t size : {0, 1, 4095, 4096, 8192, 100000}) {
        for (const bool compress : {false, true}) {
            std::vector<std::byte> bytes(size);
            for (size_t i = 0; i < size; i++)
                bytes[i] = static_cast<std::byte>(i * i >> 4);
            YXMLItem item(u"data");
            item.WriteBinary(bytes, compress);
            // The indented layout can put white space around the text, which must not be taken for
            // data.
            const YXMLItem loaded = Read(Written(item, YXMLLayout::Indented));

            std::vector<std::byte> read(size);
            loaded.ReadBinary(read, compress);
            EXPECT_EQ(read, bytes) << size;

            YMemoryStream stream;
            loaded.ReadBinaryStream(stream, compress);
            // The stream comes back rewound, ready to be read from its beginning.
            EXPECT_EQ(stream.GetPosition(), 0);
            EXPECT_TRUE(std::ranges::equal(stream.Span(), bytes)) << size;

            // Asking for one byte more than is stored must fail before the buffer is touched, so
            // the first 7 is still there.
            std::vector<std::byte> tooMuch(size + 1, std::byte(7));
            EXPECT_THROW(loaded.ReadBinary(tooMuch, compress), YException);
            EXPECT_EQ(tooMuch.front(), std::byte(7));
        }
    }
    YXMLItem item(u"data");
    // The length is given because the literal begins with a zero byte. Uncompressed data is stored
    // as two capital hexadecimal digits for each byte.
    item.WriteBinary(std::as_bytes(std::span("\x00\x7F\xFF", 3)), false);
    EXPECT_EQ(item.GetText(), u"007FFF");
}

TEST(XmlItem, HoldsADocumentAsItsText) {
    // The inner document has markup and an escaped & of its own, which must survive being escaped
    // once more as text.
    const YXMLItem inner = Read("<preset a=\"&amp;\"><b/></preset>");
    for (const bool compress : {false, true}) {
        YXMLItem item(u"data");
        item.EmbedDocument(inner, compress);
        YXMLItem read;
        item.LoadEmbeddedDocument(read, compress);
        EXPECT_EQ(Written(read), Written(inner));
    }
}

// Each choice is a bit of the random state, so a seed decides all of them.
TEST(XmlItem, CrossingOverUsesTheOtherTreeUp) {
    bool addedSome = false;
    bool replacedSome = false;
    for (uint32_t seed = 0; seed < 64; seed++) {
        std::string results[2];
        // The same seed is played twice with fresh trees, because crossing over changes both.
        // Equal results show that nothing but the seed decides.
        for (std::string& result : results) {
            YXMLItem mine = Read("<r a=\"1\"><x n=\"1\"><deep/></x><only/></r>");
            YXMLItem other = Read("<r a=\"2\"><x n=\"2\"/><y m=\"1\"><below/></y></r>");
            YRandom::SetSeed(seed);
            mine.CrossOver(other, true);
            result = Written(mine);
            // The matching x is gone from the other tree whether or not it was used. The unmatched
            // y stays there complete.
            EXPECT_EQ(Written(other), "<r a=\"2\"><y m=\"1\"><below/></y>\n</r>\n");
        }
        EXPECT_EQ(results[0], results[1]);
        EXPECT_THAT(results[0], testing::HasSubstr("<only/>"));
        // An added y arrives without the items below it, and what only the first tree has is never
        // lost.
        EXPECT_THAT(results[0], testing::Not(testing::HasSubstr("below")));
        // Over all the seeds both outcomes must turn up, or the checks above could pass without
        // anything being crossed.
        addedSome |= results[0].find("<y m=\"1\"/>") != std::string::npos;
        replacedSome |= results[0].find("deep") == std::string::npos;
    }
    EXPECT_TRUE(addedSome);
    EXPECT_TRUE(replacedSome);
}

TEST(XmlArchive, OneRoutineSavesAndLoads) {
    struct Settings {
        float level = 0.5f;
        bool flags[3] = {};
        YList<int> points;

        // The mode of the archive decides the direction, so names and defaults are written down
        // once for saving and loading.
        void Serialize(YXMLArchive& archive) {
            archive.Value(u"Level", level, 0.5f);
            // The elements are numbered from 0, so the middle flag becomes F1. Values equal to
            // their default are left out.
            archive.Values(u"F", std::span(flags), false);
            // Each element gets an item of its own even when it holds the default. Without the
            // empty point in the middle, the list would come back with two elements.
            archive.Items(u"point", points, [](YXMLArchive& item, int& point) { item.Value(u"x", point, 0); });
        }
    };
    YXMLItem item(u"settings");
    YXMLArchive save(item, YXMLArchive::Mode::Save);
    Settings saved{0.25f, {false, true, false}, {3, 0, 5}};
    saved.Serialize(save);
    EXPECT_EQ(Written(item),
              "<settings F1=\"1\" Level=\"0.250000\"><point x=\"3\"/>\n<point/>\n<point x=\"5\"/>\n</settings>\n");

    // The flag stands in an item below instead of an attribute, a form that loading accepts too.
    YXMLItem older = Read("<settings Level=\"nan\"><F2 value=\"1\"/><point x=\"3\"/></settings>");
    YXMLArchive load(older, YXMLArchive::Mode::Load);
    // Starts with values that differ from the defaults, so those that the document lacks have to
    // be reset and not just left alone. The list is replaced, not extended.
    Settings loaded{1, {true, true, true}, {1, 2}};
    loaded.Serialize(load);
    // A level of nan is read as 0, not as the default of 0.5, because the attribute is there.
    EXPECT_EQ(loaded.level, 0.0f);
    EXPECT_THAT(loaded.flags, testing::ElementsAre(false, false, true));
    EXPECT_EQ(loaded.points, YList<int>{3});
}
