/*
 * Checks the functions that treat a preset document as a tree: they collect and compress presets,
 * merge two documents, load a folder from a file and find an item again in a later reading. Parse
 * builds the trees from text, and List flattens one into strings in the order of YCollectPresets,
 * so that a whole tree can be compared at once.
 */
#include "presets/YPresetDocument.h"

#include <gmock/gmock.h>

#include "core/YException.h"
#include "io/YMemoryStream.h"
#include "io/YPath.h"
#include "support/TestFolder.h"

namespace {

YXMLItem Parse(std::string_view text) {
    YMemoryStream stream(std::as_bytes(std::span(text)));
    YXMLItem item;
    item.Load(stream);
    return item;
}

// The folder and the name of each preset, and the exchange that brought it.
std::vector<std::string> List(const YXMLItem& document) {
    // A preset at the top gives an empty folder, and one without an index ends in a space: "/A "
    // against "F/C 5".
    std::vector<std::string> list;
    for (const YXMLItem* preset : YCollectPresets(document))
        list.push_back((preset->GetParent()->GetAttribute(u"Name") + u"/" + preset->GetAttribute(u"name")).ToUtf8() +
                       " " + preset->GetAttribute(u"ExchangeIndex").ToUtf8());
    return list;
}

using testing::ElementsAre;

}  // namespace

// F stands first in the text, yet 1 and 2 precede it, and its own 3 precedes the 4 of the inner
// folder G. The case of the element names makes no difference.
TEST(PresetDocument, PresetsOfALevelComeBeforeItsFolders) {
    EXPECT_THAT(List(Parse(R"(<p><Directory Name="F"><Directory Name="G"><preset name="4"/></Directory>)"
                           R"(<preset name="3"/></Directory><preset name="1"/><directory Name="H">)"
                           R"(<preset name="5"/></directory><PRESET name="2"/></p>)")),
                ElementsAre("/1 ", "/2 ", "F/3 ", "G/4 ", "H/5 "));
}

TEST(PresetDocument, CompressionKeepsEveryPresetReadable) {
    YXMLItem document = Parse(R"(<p><preset name="A" Value="1">text<Sub x="y"/></preset>)"
                              R"(<Directory Name="F"><preset name="B" ExchangeIndex="3"/></Directory></p>)");
    const YXMLItem plain = document;
    EXPECT_EQ(YCompressPresets(document), 2);
    // A second pass finds nothing left to compress, so presets aren't packed twice.
    EXPECT_EQ(YCompressPresets(document), 0);
    // The index 3 of B has gone into the compressed text together with the rest, while the name
    // can still be read outside.
    EXPECT_THAT(List(document), ElementsAre("/A ", "F/B "));
    const auto before = YCollectPresets(plain), after = YCollectPresets(document);
    for (size_t i = 0; i < before.size(); i++) {
        YMemoryStream expected, found;
        before[i]->Save(expected, YXMLLayout::Compact);
        YGetPresetContent(*after[i]).Save(found, YXMLLayout::Compact);
        EXPECT_EQ(found.ReadAllAsText(true), expected.ReadAllAsText(true));
    }
}

TEST(PresetDocument, MergingAddsWhatHasNoNamesakeAtItsLevel) {
    YXMLItem target = Parse(R"(<p><preset name="A"/><Directory Name="F"><preset name="B"/></Directory></p>)");
    const YXMLItem source =
        Parse(R"(<p><preset name="a"/><preset name="B"/><preset name="N"/><preset name="N"/>)"
              R"(<Directory Name="f"><preset name="b"/><preset name="C" ExchangeIndex="1"/>)"
              R"(</Directory><Directory Name="G"><preset name="D" ExchangeIndex="2"/></Directory></p>)");
    // Added are B, both N, F/C and G/D. The names a and f/b meet A and F/B, as case is ignored,
    // and the two N don't count as namesakes of each other because only the target is searched.
    // Their own indices 1 and 2 give way to the 5.
    EXPECT_EQ(YMergePresets(target, source, 5), 5);
    EXPECT_THAT(List(target), ElementsAre("/A ", "/B 5", "/N 5", "/N 5", "F/B ", "F/C 5", "G/D 5"));
    // Only A and F/B had no index yet, hence 2.
    EXPECT_EQ(YMarkExchangeIndex(target, false, 0), 2);
    EXPECT_EQ(YMergePresets(target, Parse(R"(<p><preset Value="1"/></p>)"), 0), 1) << "colours have no names";
}

TEST(PresetDocument, OnlyFoldersOfPresetsAreImported) {
    const TestFolder folder;
    const struct {
        std::string content;
        const char* failure;  // empty: taken
    } cases[] = {
        {"<Directory Name=\"F\"><preset name=\"A\"/></Directory>", ""},
        {"<Directory Name=\"F\"/>", ""},
        {"<any><other/><directory Name=\"F\"/></any>", ""},
        {"<Directory Name=\"F\"><preset name=\"A\"/><preset", "is damaged."},
        {"<html><body/></html>", "holds no presets."},
        {"Notes", "is damaged."},
    };
    for (const auto& [content, failure] : cases) {
        folder.WriteFile("a.ypresets", content);
        try {
            EXPECT_FALSE(YLoadPresetFolder(YPathFromBytes(folder / "a.ypresets")).GetName().IsEmpty());
            EXPECT_STREQ(failure, "") << content;
        } catch (const YException& exception) {
            // Every message ends with an empty string, so the second condition is what makes an
            // exception fail in a case that should be taken.
            EXPECT_TRUE(std::string_view(exception.what()).ends_with(failure) && *failure) << exception.what();
        }
    }
}

TEST(PresetDocument, ItemsAreFoundAgainInANewerReading) {
    const YXMLItem old = Parse(R"(<p><preset name="A"/><Directory Name="F"><preset name="B" Value="1"/></Directory>)"
                               R"(<preset value="red"/><preset value="blue"/><preset name="Gone"/></p>)");
    YXMLItem recent = Parse(R"(<p><preset name="New"/><preset value="blue"/><preset name="A"/><Directory Name="F">)"
                            R"(<preset name="A"/><preset name="B" Value="2"/></Directory></p>)");
    // Old presets are counted as A, red, blue, Gone, F/B, and recent ones as New, blue, A, F/A,
    // F/B. Presets with a name are found by folder and name, so F/B is found in spite of its new
    // value; those without one are found by their content.
    const auto find = [&](size_t index) { return YFindPresetItem(recent, *YCollectPresets(old)[index]); };
    const auto presets = YCollectPresets(recent);
    EXPECT_EQ(YFindPresetItem(recent, old), &recent);
    EXPECT_EQ(find(0), presets[2]);
    EXPECT_EQ(find(1), nullptr);  // the red one
    EXPECT_EQ(find(2), presets[1]);
    EXPECT_EQ(find(3), nullptr);
    EXPECT_EQ(find(4), presets[4]);
}
