/*
 * Checks that pictures and help texts can be loaded by name from the module's resources. The
 * fixture provides the module to the tests; pictures are checked by stream size or by loading
 * them, and texts by parsing them and measuring what TextCollector gathers.
 */
#include <gtest/gtest.h>

#include <set>

#include "graphics/YBitmap.h"
#include "io/YMLParser.h"
#include "io/YModule.h"
#include "support/TestHome.h"

namespace {

// Joins the pieces of text between the tags and ignores the elements, so markup alone does not
// make a help text long. Both callbacks return false, and Parse is still expected to succeed.
class TextCollector : public YMLParser {
public:
    YString text;

private:
    bool OnElement(const YString&, std::span<YAttribute>, bool) override { return false; }
    bool OnText(const YString& piece) override {
        text.Append(piece);
        return false;
    }
};

class Resources : public testing::Test {
protected:
    Resources() : module_(YEnsureModuleInstance([] { return std::make_unique<YModule>(); })) {}
    ~Resources() override { YReleaseModuleInstance(); }

    // Declared before `module_`, so the home exists when the module is requested. The destructor's
    // body releases the module before this member is destroyed.
    TestHome home_;
    YModule& module_;
};

}  // namespace

TEST_F(Resources, EachTypeOfEqualizerBandHasAPicture) {
    const YString types[] = {u"PEAK",     u"LOWSHELF",  u"HIGHSHELF", u"LOWPASS", u"HIGHPASS",
                             u"LOWSLOPE", u"HIGHSLOPE", u"BANDPASS",  u"NOTCH",   u"ALLPASS"};
    for (const YString& type : types)
        EXPECT_EQ(module_.GetResources().GetResource(YString(u"EQ") + type).GetMemoryStream().GetSize(), 1682) << type;
}

TEST_F(Resources, OtherEffectsFindTheirPictures) {
    // The number is both width and height in pixels. With the loops below the list grows to 2 + 10
    // + 6 = 18 pictures.
    std::vector<std::pair<YString, int>> pictures{{u"logo", 32}, {u"Eqeqpoint", 19}};
    for (int i = 1; i <= 10; i++)
        pictures.emplace_back(u"Eqeqpoint" + YString::FromInteger(i), 19);
    for (const std::u16string_view button : {u"Mute0", u"Mute1", u"Solo0", u"Solo1", u"Bypass0", u"Bypass1"})
        pictures.emplace_back(u"MultiBand" + YString(button), 11);
    std::set<std::string> different;
    for (const auto& [name, size] : pictures) {
        YMemoryStream stream = module_.GetResources().GetResource(name).GetMemoryStream();
        YBitmap picture;
        picture.LoadTGA(stream);
        EXPECT_EQ(picture.GetWidth(), size) << name;
        EXPECT_EQ(picture.GetHeight(), size) << name;
        // insert reports false for content that is already in the set, so two names leading to the
        // same picture fail here.
        EXPECT_TRUE(different.insert(stream.ReadAllAsHex(true).ToUtf8()).second) << name;
    }
}

TEST_F(Resources, EachPartOfTheWindowHasAHelpText) {
    const YString names[] = {
        u"Quellform", u"FChannelMode",    u"FPluginSettings",   u"FAGC",       u"FAHPresets", u"FAHMorphing",
        u"FPresets",  u"FMultiParameter", u"FActivePresets",    u"DTAGS",      u"DBEGIN",     u"DBEGINMAIN",
        u"DEND",      u"GENDOC_INTRO",    u"GENDOC_MULTIPARAM", u"GENDOC_MIDI"};
    for (const YString& name : names) {
        TextCollector help;
        EXPECT_TRUE(help.Parse(module_.LoadDocumentation(name))) << name;
        EXPECT_GT(help.text.GetLength(), 50) << name;
    }
}
