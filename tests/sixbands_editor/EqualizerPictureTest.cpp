/*
 * Draws the equalizer with six different bands in the textured style, at single and double size,
 * and saves the pictures if asked to. It also checks by the colour beside each number that bands
 * that are on look bright and the one that is off does not. The bands are set directly, so the
 * filters and the editor have to be updated before drawing.
 */
#include "io/YModule.h"
#include "io/YPath.h"
#include "sixbands_editor/EqualizerFixture.h"
#include "style/YTexturedStyle.h"
#include "support/TestHome.h"

using YAudioFilters::FilterType;

namespace {

std::unique_ptr<YStyle> MakeStyle(double scale) {
    YXMLItem look;
    look.SetAttributeDouble(u"ResizeX", scale);
    look.SetAttributeDouble(u"ResizeY", scale);
    auto style = std::make_unique<YTexturedStyle>();
    style->ApplyConfiguration(look);
    return style;
}

// To be looked at: QUELLFORM_PICTURES=FOLDER sixbands_editor_tests --gtest_filter=EqualizerPicture.*
void Save(const YControl& window, const std::string& name) {
    // Without the variable nothing is written, and the test still checks the colours.
    if (const char* folder = std::getenv("QUELLFORM_PICTURES"))
        window.GetWindowRecord().image.SavePNGFile(YPathFromBytes((folder + ("/" + name + ".png")).c_str()));
}

}  // namespace

TEST(EqualizerPicture, ShowsSixBandsOfDifferentTypes) {
    const TestHome home;
    // The module has to outlast the fixtures, which end with each turn of the loop, before it is
    // released below.
    YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
    for (const int scale : {1, 2}) {
        EqualizerFixture fixture(MakeStyle(scale));
        const struct {
            double hertz, gain, q;
            FilterType type;
            bool isOn;
        } bands[] = {{40, 0, 0.7, FilterType::HighPass, true}, {150, 5, 0.7, FilterType::LowShelf, true},
                     {500, -6, 4, FilterType::Peak, true},     {1036, 6, 0.7071, FilterType::Peak, true},
                     {3000, 0, 8, FilterType::Notch, true},    {9000, 4, 0.7, FilterType::HighShelf, false}};
        for (int i = 0; i < 6; i++) {
            YBandPoint& band = fixture.Band(i + 1);
            band.x = std::log10(bands[i].hertz);
            band.y = bands[i].gain;
            // Bands store a width, not a Q, so the Q from the table is converted.
            band.width = YBandPoint::ToWidth(bands[i].q);
            band.type = bands[i].type;
            band.enabled = bands[i].isOn;
        }
        fixture.equalizer.UpdateFilters();
        fixture.window->SetWindowRect(YRect::At({0, 0}, 640 * scale, 360 * scale));
        fixture.editor->Actualise();
        // Holds band 4 while the picture is taken. The move goes to the same place, so the band
        // stays where it is.
        fixture.Press(fixture.At(fixture.Band(4)));
        fixture.Move(fixture.At(fixture.Band(4)));
        Save(*fixture.window, "equalizer" + std::to_string(scale));
        for (int i = 0; i < 6; i++) {  // beside their numbers
            // The distance grows with the scale, as the drawn points do.
            const YPoint place = fixture.At(fixture.Band(i + 1)) + YPoint{-5 * scale, 0};
            const YColor color = fixture.window->GetWindowRecord().image.GetRow(place.y)[place.x];
            EXPECT_EQ(color.Largest() > 150, bands[i].isOn) << i + 1;
        }
        // The left button has to be up again before the right click that opens the band window.
        fixture.Release();
        YControl& window = fixture.OpenBandWindow(4);
        Save(window, "band" + std::to_string(scale));
    }
    YReleaseModuleInstance();
}
