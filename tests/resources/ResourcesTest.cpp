#include <gtest/gtest.h>

#include "io/YMLParser.h"
#include "io/YModule.h"
#include "support/TestHome.h"

namespace {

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

    TestHome home_;
    YModule& module_;
};

}  // namespace

TEST_F(Resources, EachTypeOfEqualizerBandHasAPicture) {
    const YString types[] = {u"PEAK", u"LOWSHELF", u"HIGHSHELF", u"LOWPASS", u"HIGHPASS", u"BANDPASS", u"NOTCH"};
    for (const YString& type : types)
        EXPECT_EQ(module_.GetResources().GetResource(YString(u"EQ") + type).GetMemoryStream().GetSize(), 1682) << type;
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
