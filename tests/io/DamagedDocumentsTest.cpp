/*
 * Damages a settings document again and again, as plain text and in compressed form, and loads the
 * result. A load must either fail with a message and leave the item as it was, or give a tree that
 * can be saved and loaded once more. The random numbers have a fixed seed, so the pass number in a
 * failure message leads to the same damage again.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <random>

#include "io/YMemoryStream.h"
#include "io/YXMLItem.h"

namespace {

std::string Sample() {
    YXMLItem root(u"settings");
    root.SetAttribute(u"Name", u"R&B \"ü\u20ac\U0001F3B5\"");
    YXMLItem* item = &root;
    for (int i = 0; i < 12; i++) {
        // Every third point goes below the one before it and the others below the root, so the
        // tree has more than one level.
        item = &(i % 3 ? root : *item).AddSubItem(u"Point");
        item->SetAttributeDouble(u"X", i / 7.0);
        item->SetText(u"some text & more");
    }
    YMemoryStream stream;
    root.Save(stream, YXMLLayout::Indented);
    std::string text(stream.ShareBuffer().Text());
    // The first line break with a tab comes from the indented layout. The inserted piece adds a
    // comment, a CDATA section, a value without quotes and spaces around an equals sign.
    text.insert(text.find("\n\t"), "<!-- comment --><![CDATA[ 1 < 2 ]]><a b=c d = \"\"/>");
    return text;
}

std::string Compressed(const std::string& document) {
    YMemoryStream source(std::as_bytes(std::span(document)));
    YMemoryStream stream;
    YXMLItem item;
    item.Load(source);
    item.SaveCompressed(stream);
    return std::string(stream.ShareBuffer().Text());
}

// Changes bytes, takes some away, repeats some or cuts the end off.
void Damage(std::string& bytes, std::mt19937& random) {
    constexpr std::string_view kTricky = "<>/!=\"?&;[]- \n\xFF\xFE";
    // Gives 0 to count - 1, so count must not be 0. That is why the loop below stops once the
    // bytes are used up.
    const auto draw = [&](size_t count) { return static_cast<size_t>(random()) % count; };
    for (size_t changes = 1 + draw(4); changes > 0 && !bytes.empty(); changes--) {
        const size_t at = draw(bytes.size());
        // Cases 4 and 5 both end in the default, so a third of the changes put in a character that
        // matters to the parser.
        switch (draw(6)) {
            case 0:
                bytes[at] = static_cast<char>(random());
                break;
            case 1:
                bytes.erase(at, draw(40));
                break;
            case 2:
                bytes.insert(draw(bytes.size()), bytes.substr(at, draw(200)));
                break;
            // Cuts only one time in four, since this can take away most of the document.
            case 3:
                if (draw(4) == 0)
                    bytes.resize(at);
                break;
            default:
                bytes[at] = kTricky[draw(kTricky.size())];
        }
    }
}

}  // namespace

// QUELLFORM_DAMAGED=100000 tries that many.
TEST(DamagedDocument, GivesAnErrorOrAUsableTree) {
    const char* wanted = std::getenv("QUELLFORM_DAMAGED");
    const int count = wanted ? std::atoi(wanted) : 4000;
    const std::string originals[] = {Sample(), Compressed(Sample())};
    std::mt19937 random(1);
    int refused[2] = {};
    for (int i = 0; i < count; i++) {
        std::string bytes = originals[i % 2];
        Damage(bytes, random);
        YXMLItem item(u"before");
        // This is processor time, so waiting for other programs doesn't count towards the limit of
        // one second.
        const std::clock_t start = std::clock();
        YMemoryStream again;
        try {
            YMemoryStream stream(std::as_bytes(std::span(bytes)));
            item.LoadCompressed(stream);
            item.Save(again, YXMLLayout::Compact);
        } catch (const YException& failure) {
            refused[i % 2]++;
            ASSERT_STRNE(failure.what(), "") << i;
            // The old name shows that a failed load didn't touch the item.
            ASSERT_EQ(item.GetName(), u"before") << i;
        }
        again.Seek(0);
        // Empty after a refused load, and then there is nothing to read again.
        if (again.GetSize() > 0) {
            ASSERT_NO_THROW(item.LoadCompressed(again)) << again.ShareBuffer().Text();
        }
        ASSERT_LT(std::clock() - start, CLOCKS_PER_SEC) << i;
    }
    EXPECT_LT(refused[0], count / 2) << "hardly any damaged text was readable, so little was tried";
    // Of 4000 passes 2000 are compressed, and more than 1333 of these must be refused.
    EXPECT_GT(refused[1], count / 3) << "damaged blocks went unnoticed";
}
