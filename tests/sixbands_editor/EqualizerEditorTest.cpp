/*
 * Plays a user with mouse and keyboard on the equalizer's graph and in the window of a single
 * band, and checks what arrives in the bands, the filters and the host. The fixture turns hertz
 * and dB into places on the screen, and after each action it lets the pending messages run, so
 * results can be read at once. Time stands still unless a test advances it, which decides whether
 * two clicks make a double click. Dialogs that block are answered by steps queued beforehand with
 * WhenIdle.
 */
#include <gmock/gmock.h>

#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YControlValue.h"
#include "io/YPath.h"
#include "lists/YFileDialog.h"
#include "sixbands/editor/YBandWindow.h"
#include "sixbands_editor/EqualizerFixture.h"
#include "support/TestHome.h"

using YAudioFilters::FilterType;

namespace {

// Searches depth first and returns the first match, or null if no descendant has the name. The
// parent itself is not compared, so a search can start at a group to tell apart equal names in
// different groups.
YControl* Find(const YControl& parent, const YString& name) {
    for (const auto& child : parent.GetChildren()) {
        if (child->GetName() == name)
            return child.get();
        if (YControl* found = Find(*child, name))
            return found;
    }
    return nullptr;
}

// Clicks a caption button with the opposite of its present state, as a real click on a switch
// would. An unknown name raises an error, so a renamed button cannot go unnoticed.
void Press(YControl& captioned, const YString& name) {
    for (const auto& button : captioned.GetExtraCaptionButtons())
        if (button->name == name)
            return button->OnStyleButtonClick(captioned, !button->switched.Get());
    YRaise(u"No such button.");
}

// What a document tells about the bands but for one.
std::string DescribeOthers(const YEqualizerProcessor& equalizer, int number) {
    // Bands are numbered from 1 here, so a number of 0 leaves none out and describes all six.
    // Order and harmonics are not part of the text.
    std::string text;
    for (int i = 0; i < YEqualizerBase::kBands; i++)
        if (i != number - 1) {
            const YBandPoint& band = equalizer.bands.points[i];
            for (const double value : {band.x, band.y, band.width, double(band.enabled), double(band.type)})
                text += std::to_string(value) + " ";
        }
    return text;
}

}  // namespace

TEST(EqualizerEditor, ChangesOnlyTheBandThatIsDragged) {
    EqualizerFixture fixture;
    fixture.automation.SetFirstIndex(100);
    const std::string others = DescribeOthers(fixture.equalizer, 4);
    // The plot covers three decades, 20 Hz to 20 kHz, and x is a logarithm, so this is in decades
    // per pixel.
    const double hertzPerPixel = 3.0 / (fixture.editor->GetPlot().Width() - 1);
    const double before = fixture.Band(4).x;
    fixture.Drag(fixture.At(fixture.Band(4)), {100, -50});
    EXPECT_NEAR(fixture.Band(4).x, before + 100 * hertzPerPixel, hertzPerPixel);
    // The plot is 48 dB high and the band starts at 0 dB. Screen coordinates grow downwards, so
    // -50 pixels raise the gain.
    EXPECT_NEAR(fixture.Band(4).y, 50 * 48.0 / (fixture.editor->GetPlot().Height() - 1), 0.2);
    EXPECT_NEAR(fixture.GetResponse(fixture.Band(4).GetFrequency()), fixture.Band(4).y, 1e-6) << "the filters follow";
    EXPECT_EQ(DescribeOthers(fixture.equalizer, 4), others);
    // Band 4 begins at 100 + 3 * 7 = 121, where its switch is. Frequency and gain follow as 122
    // and 123.
    EXPECT_THAT(fixture.host.sent, testing::ElementsAre(testing::Pair(122, testing::_), testing::Pair(123, testing::_)))
        << "the host hears of frequency and gain, once";
}

TEST(EqualizerEditor, ShowsTheResponseOfAllFilters) {
    EqualizerFixture fixture;
    fixture.Band(4).y = 6;
    fixture.equalizer.lowCut = 2;
    // Type 2 falls by 24 dB per octave.
    fixture.equalizer.lowCutType = YHighPassType{2};
    fixture.equalizer.UpdateFilters();
    const YSharedEqualizer shared(fixture.equalizer, fixture.lock);
    YEqualizerBase::EqShapeGraph response(shared);
    response.Prepare();
    // This is where band 4 stands by default, far enough above the cut at 100 Hz to show its own 6
    // dB.
    EXPECT_NEAR(response.GetValue(std::log10(1035.89)), 6.0, 0.01);
    EXPECT_NEAR(response.GetValue(2), -3.0, 0.2);
    // One octave below the cut a Butterworth filter of fourth order gives -10 * log10(1 + 2^8) =
    // -24.1 dB.
    EXPECT_NEAR(response.GetValue(std::log10(50)), -24.1, 0.5) << "24 dB per octave";
}

TEST(EqualizerEditor, TakesTwoPullsInAMomentForPulls) {
    for (const bool isBar : {false, true}) {
        EqualizerFixture fixture;
        YBandPoint& band = fixture.Band(4);
        band.width = 0.3;
        // The bar that sets the width reaches out sideways from the point, so 20 pixels beside it
        // the bar is hit and not the point.
        const YPoint place = fixture.At(band) + YPoint{isBar ? 20 : 0, 0};
        for (int i = 0; i < 2; i++) {
            fixture.Press(place);
            for (int way = 1; way <= 3; way++)
                fixture.Move(place + YPoint{isBar ? 1 : way, 0});  // from the bar the pointer comes back each time
            fixture.Release();
        }
        // A double click would have switched the band off.
        EXPECT_TRUE(band.enabled);
        // A pixel on the bar is worth 0.005 of width. The pointer is set back after each move, so
        // two pulls of three moves add 6 * 0.005 = 0.03. Pulling the point leaves the width alone.
        EXPECT_NEAR(band.width, isBar ? 0.33 : 0.3, 1e-9);
    }
}

TEST(EqualizerEditor, PullsWhatWasJustClicked) {
    for (const int beside : {0, 20}) {  // the point and its bar
        const auto pull = [&](bool isClicked) {
            EqualizerFixture fixture;
            const YPoint place = fixture.At(fixture.Band(4)) + YPoint{beside, 0};
            // A drag without distance is a click, and no time passes before the pull that follows.
            if (isClicked)
                fixture.Drag(place, {});
            fixture.Drag(place, {30, 20});
            return DescribeOthers(fixture.equalizer, 0);
        };
        // The click may neither swallow the pull nor shift it, so all bands must end up the same
        // with and without it.
        EXPECT_EQ(pull(true), pull(false)) << beside;
    }
}

TEST(EqualizerEditor, MovesPointsAsTheHeldKeysSay) {
    const struct {
        int key;
        bool movesFrequency, movesGain;
        double share;  // of the way of the pointer
    } cases[] = {{0, true, true, 1},
                 {native::kShiftKey, false, true, 1},
                 {native::kAltKey, true, false, 1},
                 {native::kControlKey, true, true, 0.0005}};
    for (const auto& [key, movesFrequency, movesGain, share] : cases) {
        EqualizerFixture fixture;
        const YBandPoint before = fixture.Band(4);
        // The key goes down after the button, so the press is the same in each case and the key
        // affects just the drag.
        fixture.Press(fixture.At(before));
        if (key)
            fixture.user.KeyDown(key);
        fixture.Move(fixture.At(before) + YPoint{40, 40});
        const bool isFine = key == native::kControlKey;
        const YRect& plot = fixture.editor->GetPlot();
        // With Control a pixel is worth a fixed 0.0005 of the range, whatever the size of the
        // plot: 40 pixels make 0.06 decades, and 0.96 dB in the next line.
        const double x = isFine ? 40 * 0.0005 * 3 : 40 * 3.0 / plot.Width();
        const double y = isFine ? -40 * 0.0005 * 48 : -40 * 48.0 / plot.Height();
        EXPECT_NEAR(fixture.Band(4).x - before.x, movesFrequency ? x : 0, 0.01) << key;
        EXPECT_NEAR(fixture.Band(4).y - before.y, movesGain ? y : 0, 0.2) << key;
        fixture.Release();
        // Once the button is up, no band is held, which -1 stands for.
        EXPECT_EQ(fixture.equalizer.focusBand, -1);
    }
}

TEST(EqualizerEditor, WidensABandByItsBarAndByTheWheel) {
    EqualizerFixture fixture;
    YBandPoint& band = fixture.Band(4);
    // Pulling away from the point widens on either side, by 0.005 per pixel: 0.3 + 60 * 0.005 =
    // 0.6. Towards the point the same way ends at 0, and 500 pixels outwards stop at the limit of
    // 1.
    for (const auto& [side, distance, expected] :
         {std::tuple(1, 60, 0.6), {-1, -60, 0.6}, {1, -60, 0.0}, {-1, -500, 1.0}}) {
        band.width = 0.3;
        fixture.Drag(fixture.At(band) + YPoint{side * 20, 0}, {distance, 0});
        EXPECT_NEAR(band.width, expected, 1e-9) << side << " " << distance;
    }
    const YPoint place = fixture.At(band);
    fixture.Move(place);
    // One notch of the wheel takes 0.025 off the width of 1 that the last row has left.
    fixture.user.Turn(-120);
    fixture.Pump();
    EXPECT_NEAR(band.width, 0.975, 1e-9);
    // A double click on the bar resets the width, whereas one on the point switches the band.
    fixture.DoubleClick(place + YPoint{20, 0});
    EXPECT_EQ(band.width, YBandPoint().width);

    band.type = FilterType::LowPass6;  // has no width
    fixture.Move(place);
    fixture.user.Turn(120);
    fixture.Pump();
    EXPECT_EQ(band.width, YBandPoint().width);
    EXPECT_EQ(fixture.editor->GetView(), YGraphView()) << "and the view stays";
}

TEST(EqualizerEditor, SwitchesBandsByDoubleClicksUntilAllAreOn) {
    EqualizerFixture fixture;
    fixture.DoubleClick(fixture.At(fixture.Band(4)));
    EXPECT_FALSE(fixture.Band(4).enabled);
    fixture.DoubleClick(fixture.At(fixture.Band(4)));
    EXPECT_TRUE(fixture.Band(4).enabled);

    // Leftovers of a band that is off. Switching it on by a double click on a free place has to
    // clear the order again.
    fixture.Band(3).width = 1;
    fixture.Band(3).order = 5;
    fixture.DoubleClick(fixture.At(500, 3));
    EXPECT_TRUE(fixture.Band(3).enabled) << "the nearest one that was off";
    EXPECT_NEAR(fixture.Band(3).GetFrequency(), 500, 10);
    EXPECT_NEAR(fixture.Band(3).y, 3, 0.2);
    EXPECT_EQ(fixture.Band(3).order, 0);
    // With no band left to switch on, a double click on a free place must change nothing.
    for (YBandPoint& band : fixture.equalizer.bands.points)
        band.enabled = true;
    const std::string all = DescribeOthers(fixture.equalizer, 0);
    fixture.DoubleClick(fixture.At(3000, -12));
    EXPECT_EQ(DescribeOthers(fixture.equalizer, 0), all);
}

TEST(EqualizerEditor, ShowsWhatTheHostMoves) {
    const TestHome home;
    EqualizerFixture fixture;
    YControl& bandWindow = fixture.OpenBandWindow(4);
    // SetParameter changes the band, UpdateEditor tells the editor of it, and the pump lets it
    // repaint. Without the last two the picture would still be the old one.
    const auto move = [&](int property, double position) {
        fixture.automation.SetParameter(3 * YEqualizerAutomation::kProperties + property, position);
        fixture.automation.UpdateEditor();
        fixture.Pump();
    };
    move(YEqualizerAutomation::Gain, 0.75);
    // The band already has its new gain, so this is where the point should now be drawn.
    // Subtracting the window's origin turns the place on the screen into one in the window's
    // picture.
    const YPoint place = fixture.At(fixture.Band(4)) - fixture.window->GetScreenOrigin() + YPoint{-5, 0};
    EXPECT_GT(fixture.window->GetWindowRecord().image.GetRow(place.y)[place.x].Largest(), 150) << "beside its number";
    move(YEqualizerAutomation::FilterType, 0.375);
    EXPECT_TRUE(Find(bandWindow, u"Order")->IsEnabled()) << "which a low-pass has";
}

// A host may say at any time what it likes, and the release may get lost.
TEST(EqualizerEditor, HoldsABandOnlyAsLongAsTheButton) {
    EqualizerFixture fixture;
    fixture.equalizer.autoListen = true;
    fixture.Press(fixture.At(fixture.Band(4)));
    // Bands are counted from 0 here, so 3 is band 4.
    EXPECT_EQ(fixture.equalizer.focusBand, 3) << "heard alone";
    fixture.equalizer.ResetBands();
    // Loading while the button is down has to end the drag, or the next move would go on writing
    // into the new bands.
    fixture.editor->FollowLoad();
    fixture.Move(fixture.At(50, 20));
    EXPECT_EQ(fixture.Band(4).y, 0) << "nothing of the old drag is written into what was loaded";
    EXPECT_EQ(fixture.equalizer.focusBand, -1);
    fixture.Release();

    fixture.Press(fixture.At(fixture.Band(4)));
    // The equalizer outlives its editor, so a closing editor has to let go of the band, or it
    // would be heard alone from then on.
    fixture.window.reset();
    EXPECT_EQ(fixture.equalizer.focusBand, -1);
}

TEST(EqualizerEditor, LetsAFrequencyBeHeardAlone) {
    EqualizerFixture fixture;
    fixture.Press(fixture.At(200, 12));
    EXPECT_FALSE(fixture.equalizer.listening) << "only with Shift";
    fixture.Release();
    // Keeps the next press at the same place from counting as the second half of a double click.
    fixture.user.Advance(1000);
    fixture.user.KeyDown(native::kShiftKey);
    fixture.Press(fixture.At(200, 12));
    EXPECT_TRUE(fixture.equalizer.listening);
    EXPECT_NEAR(fixture.equalizer.listenFrequency, 200, 3);
    // The height sets the width: 12 dB is at (12 + 24) / 48 = 0.75 of the plot.
    EXPECT_NEAR(fixture.equalizer.listenWidth, 0.75, 0.01);
    // Goes 30 pixels past the upper right corner, where both values have to stop at their limits.
    fixture.Move(fixture.At(20000, 24) + YPoint{30, -30});
    EXPECT_NEAR(fixture.equalizer.listenFrequency, 20000, 1e-6);
    EXPECT_EQ(fixture.equalizer.listenWidth, 1);
    EXPECT_EQ(fixture.equalizer.GetSections().size(), 1u);
    fixture.Release();
    EXPECT_FALSE(fixture.equalizer.listening);

    // Shift is still down from before, so this press listens again.
    fixture.Press(fixture.At(200, 12));
    fixture.window.reset();
    EXPECT_FALSE(fixture.equalizer.listening) << "also when the editor closes meanwhile";
}

TEST(EqualizerEditor, KeepsSixBandsWhenAStateHasFewer) {
    EqualizerFixture fixture;
    fixture.Band(2).y = 5;
    YXMLItem state(u"state");
    EXPECT_TRUE(fixture.editor->SaveState(state));
    YXMLItem& graph = *state.FindSubItem(u"graph0");
    ASSERT_EQ(graph.GetSubItems().size(), 6u);
    // Takes points off the end until the state describes bands 1 to 3.
    while (graph.GetSubItems().size() > 3)
        graph.GetSubItems().back()->Delete();
    for (YBandPoint& band : fixture.equalizer.bands.points)
        band.y = -7;
    fixture.editor->RestoreState(state);
    ASSERT_EQ(fixture.equalizer.bands.points.size(), 6u);
    EXPECT_EQ(fixture.Band(2).y, 5);
    // Bands that the state does not mention keep what they had, here the -7 dB set after saving.
    EXPECT_EQ(fixture.Band(5).y, -7);
}

TEST(BandWindow, ClosesByADoubleClickOnAType) {
    const TestHome home;
    EqualizerFixture fixture;
    YControl& window = fixture.OpenBandWindow(4);
    EXPECT_EQ(window.GetCaption(), u"Band 4 settings");
    EXPECT_TRUE(Find(window, u"Gain")->IsEnabled());
    EXPECT_FALSE(Find(window, u"Order")->IsEnabled());
    // The buttons for the types are named by the type's number: 3 is the low-pass and 8, below,
    // the notch.
    const YPoint lowPass = Find(*Find(window, u"bandtype"), u"3")->GetScreenOrigin() + YPoint{5, 5};
    fixture.Press(lowPass);
    fixture.Release();
    fixture.Pump();
    EXPECT_EQ(fixture.Band(4).type, FilterType::LowPass);
    EXPECT_FALSE(Find(window, u"Gain")->IsEnabled());
    EXPECT_TRUE(Find(window, u"Order")->IsEnabled());
    EXPECT_TRUE(window.IsWindowVisible());
    // No time has passed since the first click, so this one completes a double click and closes
    // the window.
    fixture.Press(lowPass);
    fixture.Release();
    fixture.Pump();
    EXPECT_FALSE(window.IsWindowVisible());

    YSharedEqualizer shared(fixture.equalizer, fixture.lock);
    const YBandPictures pictures(*fixture.editor);
    YEqualizerBase::YBandWindow dialog(*fixture.editor, shared, pictures, 3);
    // ShowModal returns when the dialog is closed, so the clicks have to be queued before it. They
    // run in its message loop, once the dialog is there and its buttons have their places.
    fixture.user.WhenIdle([&] {
        const YPoint notch = Find(*Find(dialog, u"bandtype"), u"8")->GetScreenOrigin() + YPoint{5, 5};
        // Separates these clicks from the earlier ones, so the first picks the type and the second
        // closes the dialog.
        fixture.user.Advance(1000);
        for (int i = 0; i < 2; i++)
            fixture.user.Click({notch.x, notch.y});
    });
    EXPECT_EQ(dialog.ShowModal(), 1);
    EXPECT_EQ(fixture.Band(4).type, FilterType::Notch);
}

TEST(BandWindow, ShowsAndChangesItsBand) {
    const TestHome home;
    EqualizerFixture fixture;
    fixture.OpenBandWindow(4);
    YControl& window = fixture.OpenBandWindow(3);
    // The equalizer's own window and one band window, which now belongs to band 3.
    EXPECT_EQ(fixture.windows.GetWindows().size(), 2u) << "in place of the other";
    auto& gain = static_cast<YControlValue&>(*Find(window, u"Gain"));
    auto& q = static_cast<YControlValue&>(*Find(window, u"Q"));
    EXPECT_EQ(q.GetValue()->GetText(), u"0.71");
    gain.SetNormalized(0.75);
    // Q runs against the width, from 20 at width 0 down to 0.05 at width 1, so a lower entry ends
    // at width 1.
    q.GetValue()->SetText(u"0.01");
    fixture.Pump();
    EXPECT_EQ(fixture.Band(3).y, 12);
    EXPECT_EQ(fixture.Band(3).width, 1) << "0.05 is the lowest Q";
    // The button negates the gain, so a second press brings the 12 dB back.
    for (const double expected : {-12, 12}) {
        Press(*Find(window, u"General"), u"InvertGain");
        EXPECT_EQ(fixture.Band(3).y, expected);
    }
    Press(*Find(window, u"Harmonics"), u"Linear");
    EXPECT_TRUE(fixture.Band(3).linearHarmonics);
    static_cast<YCheckBox&>(*Find(*Find(window, u"Harmonics"), u"7")).Toggle();
    EXPECT_FALSE(fixture.Band(3).harmonicsOn[7]);
}

TEST(BandWindow, CopiesABandToAnother) {
    const TestHome home;
    EqualizerFixture fixture;
    YBandPoint& copied = fixture.Band(4);
    copied.y = -9;
    copied.type = FilterType::BandPass;
    copied.harmonicDepth = 0.5;
    Press(fixture.OpenBandWindow(4), u"copy");
    // Taken before pasting, with band 2 left out, to show that no other band is touched.
    const std::string others = DescribeOthers(fixture.equalizer, 2);
    Press(fixture.OpenBandWindow(2), u"paste");
    EXPECT_EQ(DescribeOthers(fixture.equalizer, 2), others);
    EXPECT_EQ(fixture.Band(2).y, -9);
    EXPECT_EQ(fixture.Band(2).type, FilterType::BandPass);
    EXPECT_EQ(fixture.Band(2).harmonicDepth, 0.5);
    EXPECT_TRUE(fixture.Band(2).enabled);
}

TEST(BandWindow, LoadsAndSavesFiles) {
    const TestHome home;
    EqualizerFixture fixture;
    home.WriteFile("steep.yeqb", R"(<?xml version="1.0"?><EqBand type="LowPass" Order="1000000" y="500"/>)");
    home.WriteFile("broken.yeqb", "<EqBand");
    YControl& window = fixture.OpenBandWindow(4);
    // Prepares the answer to a file dialog and must be called before the button that opens it, as
    // that press returns when the dialog is done. The first step runs while the dialog is topmost
    // and fills it in, and the second confirms. The name is copied because the steps run after
    // this function has returned.
    const auto answer = [&](const YString& name) {
        fixture.user.WhenIdle([&fixture, &home, name] {
            auto& dialog = static_cast<YFileDialog&>(*fixture.windows.GetWindows().back());
            dialog.SetCurrentDirectory(YPathFromBytes(home / ""));
            dialog.SetFileName(name);
            fixture.user.WhenIdle([&fixture] { fixture.user.Key(native::kEnter); });
        });
    };
    answer(u"steep.yeqb");
    Press(window, u"load");
    EXPECT_EQ(fixture.Band(4).type, FilterType::LowPass);
    // Values from a file are held within their limits: the order of 1000000 becomes 9 and the gain
    // of 500 becomes 24 dB.
    EXPECT_EQ(fixture.Band(4).order, 9);
    EXPECT_EQ(fixture.Band(4).y, 24);

    // Saved without an extension, but loaded below as mine.yeqb, so saving has to add it.
    answer(u"mine");
    Press(window, u"save");
    // Changed after saving, so that the low-pass found below can come from nowhere but the file.
    fixture.Band(4).type = FilterType::Peak;
    answer(u"mine.yeqb");
    Press(window, u"load");
    EXPECT_EQ(fixture.Band(4).type, FilterType::LowPass);

    YString caption;
    answer(u"broken.yeqb");
    // Nested twice to come after both steps of the answer, when the topmost window is the error
    // message. Its caption is read first, since Enter closes it and lets the load return.
    fixture.user.WhenIdle([&] {
        fixture.user.WhenIdle([&] {
            caption = fixture.windows.GetWindows().back()->GetCaption();
            fixture.user.Key(native::kEnter);
        });
    });
    Press(window, u"load");
    EXPECT_EQ(caption, u"Error");
    // A file that cannot be read leaves the band as it was.
    EXPECT_EQ(fixture.Band(4).type, FilterType::LowPass);
}
