/*
 * Builds a small resource package from files, saves it, and reads it back from memory and from a
 * stream. Other tests load packages with wrong ranges or random damage, which must end in a
 * YException or in resources that can be read. The helpers pass the sample along: BuildSample
 * makes the pack, SaveSample writes it and rewinds the stream for loading.
 */
#include "io/YResourcePack.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "io/YPath.h"
#include "support/TestFolder.h"

namespace {

YString ReadText(const YResourcePack& pack, const YString& id) {
    return pack.GetResource(id).GetMemoryStream().ReadAllAsText(true);
}

// Two texts, one of them compressed, and an element that isn't a resource of the pack.
YResourcePack BuildSample() {
    const TestFolder folder;
    folder.WriteFile("a.txt", "first");
    folder.WriteFile("b.txt", std::string(10000, 'b'));
    YXMLItem index(u"solution");
    YXMLItem& resources = index.AddSubItem(u"resources");
    // The first file doesn't exist, which does no harm because "xresource" isn't packed.
    // "resourceEq" is packed just like "resource".
    const struct {
        YString element, id, file;
        int compressed;
    } entries[] = {{u"xresource", u"style", u"none.yrf", 0},
                   {u"resource", u"first", u"a.txt", 0},
                   {u"resourceEq", u"second", u"b.txt", 1}};
    for (const auto& [element, id, file, compressed] : entries) {
        YXMLItem& item = resources.AddSubItem(element);
        item.SetAttribute(u"id", id);
        item.SetAttribute(u"filename", file);
        item.SetAttributeInt(u"compressed", compressed);
    }
    YResourcePack pack;
    // The folder object ends with this function, so the pack must hold the contents of the files
    // by now.
    pack.Build(index, YPathFromBytes(folder / ""));
    return pack;
}

YMemoryStream SaveSample() {
    YMemoryStream stream;
    BuildSample().Save(stream);
    stream.Seek(0);
    return stream;
}

}  // namespace

TEST(ResourcePack, ReadsBackWhatItPacked) {
    YMemoryStream package = SaveSample();
    // The 10000 equal letters alone would exceed this size if they weren't compressed.
    EXPECT_LT(package.GetSize(), 1000);
    YResourcePack inPlace, copied;
    // This pack is loaded from a span over the package, which therefore stays in scope as long as
    // the pack is used.
    inPlace.LoadFromMemory(package.Span());
    copied.LoadFromStream(package);
    for (const YResourcePack* pack : {&inPlace, &copied}) {
        EXPECT_EQ(ReadText(*pack, u"FIRST"), u"first");
        EXPECT_EQ(ReadText(*pack, u"second"), YString().AppendRepeatedChar(u'b', 10000));
        EXPECT_FALSE(pack->HasResource(u"style"));
        EXPECT_THROW(pack->GetResource(u"style"), YException);
    }
}

TEST(ResourcePack, RefusesWhatLiesOutsideAndStaysWhatItWas) {
    YResourcePack pack = BuildSample();
    // There are five bytes of data. Offset 2 with size 3 ends exactly at 5, while size 4 would end
    // at 6. Offset 6 is outside even with nothing to read, and the largest offset plus 2 would
    // overflow if the two were simply added.
    const struct {
        std::string attributes;
        bool isValid;
    } cases[] = {
        {R"(id="a" offset="2" size="3")", true},   {R"(id="a" offset="2" size="4")", false},
        {R"(id="a" offset="6" size="0")", false},  {R"(id="a" offset="-1" size="2")", false},
        {R"(id="a" offset="1" size="-1")", false}, {R"(id="a" offset="9223372036854775807" size="2")", false},
        {R"(offset="0" size="1")", false},         {R"(id="a" size="1")", false},
    };
    for (const auto& [attributes, isValid] : cases) {
        const std::string index = "<s><resources><resource " + attributes + "/></resources></s>";
        // The index length goes to byte 4 and the data length to byte 8. One byte is enough for
        // each, as the indexes here are shorter than 128 characters.
        std::string package(12, '\0');
        package[4] = static_cast<char>(index.size());
        package[8] = 5;
        package += index + "12345";
        YResourcePack loaded;
        YMemoryStream stream(std::as_bytes(std::span(package)));
        if (isValid) {
            loaded.LoadFromStream(stream);
            EXPECT_EQ(ReadText(loaded, u"a"), u"345");
            continue;
        }
        EXPECT_THROW(pack.LoadFromStream(stream), YException) << attributes;
        // A failed load must not touch what the pack held before.
        EXPECT_EQ(ReadText(pack, u"first"), u"first");
    }
}

// QUELLFORM_DAMAGED=100000 tries that many.
TEST(ResourcePack, DamagedPackagesGiveAnErrorOrUsableResources) {
    const char* wanted = std::getenv("QUELLFORM_DAMAGED");
    const int count = wanted ? std::atoi(wanted) : 4000;
    const YMemoryStream package = SaveSample();
    const YSharedBuffer original(package.Span().begin(), package.Span().end());
    // The fixed seed gives the same damages on each run, so a failure can be repeated.
    std::mt19937 random(1);
    int refused = 0;
    for (int i = 0; i < count; i++) {
        YSharedBuffer bytes = original;
        // Changes one to three bytes, and about every fourth package is also cut short, perhaps to
        // nothing.
        for (size_t changes = 1 + random() % 3; changes > 0; changes--)
            bytes[random() % bytes.size()] = static_cast<std::byte>(random());
        if (random() % 4 == 0)
            bytes.resize(random() % bytes.size());
        try {
            YMemoryStream stream{std::span<const std::byte>(bytes)};
            YResourcePack pack;
            pack.LoadFromStream(stream);
            for (const auto& element : pack.GetIndex().GetOrAddSubItem(u"resources").GetSubItems()) {
                const YString id = element->GetAttribute(u"id");
                // The index is damaged too and may list elements that aren't resources, so the
                // pack is asked first.
                if (pack.HasResource(id))
                    ReadText(pack, id);
            }
        } catch (const YException&) {
            refused++;
        }
    }
    // With 4000 tries, more than 400 must be refused but not all of them; otherwise the damage
    // would test only one of the two outcomes.
    EXPECT_GT(refused, count / 10);
    EXPECT_LT(refused, count);
}
