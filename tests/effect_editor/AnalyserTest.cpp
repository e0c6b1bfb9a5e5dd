/*
 * Drives the analyser of the effect's editor as a user would and checks the pixels, meters and
 * parameters that result. A fixture holds the effect, its sound and a simulated desktop: a test
 * sets parameters, plays, calls Tick to let the editor catch up, and then reads the window's image
 * or drags with the pointer. At turns a frequency and a level into a screen position, so the
 * window's origin is subtracted before a pixel is read. Threshold parameters hold amplitudes to
 * the power of one half: their decibels are 40 times the logarithm, and 0.1 stands for -40 dB.
 */
#include "effect_editor/EffectEditorFixture.h"

using P = QuellformParameter;

namespace {

// Where the green area is highest.
YPoint FindPeak(const EffectEditorFixture& fixture) {
    // The image counts from the window's corner, so the plot is moved there for the search, and
    // the answer is moved on to the screen to compare with At.
    const YBitmap& image = fixture.window.GetWindowRecord().image;
    const YRect plot = fixture.analyser->GetPlot().MovedBy(fixture.analyser->GetWindowPosition());
    const auto isGreen = [](YColor color) { return color.green > color.red + 30 && color.green > color.blue + 30; };
    // Rows are searched from the top, so the first green pixel is the highest, and the leftmost
    // one if several share its row. Without any green the answer is the point (0, 0).
    for (int y = plot.top + 1; y <= plot.bottom; y++)
        for (int x = plot.left; x <= plot.right; x++)
            if (isGreen(image.GetRow(y)[x]))
                return YPoint{x, y} + fixture.window.GetScreenOrigin();
    return {};
}

}  // namespace

TEST(Analyser, ShowsAToneAtItsFrequencyAndTheLevelThatTheThresholdsSee) {
    const struct { double hertz, dB; } tones[] = {{1000, -20}, {200, -40}, {8000, -6}};
    for (const auto& [hertz, dB] : tones) {
        EffectEditorFixture fixture;
        // With the processor off and smoothing and slope at 0, the tone reaches the display as one
        // narrow peak that nothing has changed.
        fixture.effect.GetParameter(P::Processor1Group).SetValue(0);
        for (const P flat : {P::Smoothness, P::Slope})
            fixture.effect.GetParameter(flat).SetValue(0);
        fixture.sound.Play(EffectFixture::Sine(hertz, std::pow(10, dB / 20)), 48000);
        fixture.Tick();
        QuellformAudioEffectPlugin::Display display;
        fixture.effect.CopyDisplay(display);
        // The expected height comes from the display's own data, so the test compares the drawing
        // with the level the effect reports, not with the level that was played.
        const double level = 20 * std::log10(*std::ranges::max_element(display.output));
        const YPoint expected = fixture.At(hertz, level), peak = FindPeak(fixture);
        EXPECT_NEAR(peak.x, expected.x, 2) << hertz;
        EXPECT_NEAR(peak.y, expected.y, 2) << hertz;
    }
}

TEST(Analyser, ShowsHowMuchIsTakenFromAWhistle) {
    // The close steps around 7000 Hz put the tone at different places between neighbouring bands
    // and pixels, where a narrow cut is easily drawn too short.
    for (const double hertz : {500, 3000, 7000, 7050, 7100, 12000}) {
        EffectEditorFixture fixture;
        for (const P flat : {P::Smoothness, P::Slope, P::Naturality})
            fixture.effect.GetParameter(flat).SetValue(0);
        // -60 dB for the threshold: a tone of 0.25, about -12 dB, lies far above it and is cut
        // deeply at 10 : 1.
        fixture.effect.GetParameter(P::Threshold1).SetValue(std::pow(10, -60 / 40.0));
        fixture.effect.GetParameter(P::Ratio1).SetValue(10);
        fixture.sound.Play(EffectFixture::Sine(hertz, 0.25), 48000);
        fixture.Tick();
        QuellformAudioEffectPlugin::Display display;
        fixture.effect.CopyDisplay(display);
        const double gain = 20 * std::log10(*std::ranges::min_element(display.gain));
        // The cut must reach well down into the plot, or the checks above and below its end would
        // say little.
        ASSERT_LT(gain, -20);
        const YPoint cut = fixture.At(hertz, gain) - fixture.window.GetScreenOrigin();
        const auto isBlue = [&](int y) {
            // Five columns are searched, two to either side, because the cut may be a pixel or two
            // beside the computed place.
            const YColor* row = fixture.window.GetWindowRecord().image.GetRow(y) + cut.x;
            return std::any_of(row - 2, row + 3, [](YColor color) { return color.blue > color.green + 50; });
        };
        // The blue hangs down from the top and ends at the gain: two pixels above that end it is
        // there, three below it is gone.
        EXPECT_TRUE(isBlue(cut.y - 2)) << hertz;
        EXPECT_FALSE(isBlue(cut.y + 3)) << hertz;
    }
}

TEST(Analyser, TakesNothingAwayBeforeASound) {
    EffectEditorFixture fixture;
    fixture.Tick();
    // Here a display that took missing gains for silence would be blue, since such a cut would
    // reach down past -25 dB.
    const YPoint place = fixture.At(1500, -25) - fixture.window.GetScreenOrigin();
    const YColor color = fixture.window.GetWindowRecord().image.GetRow(place.y)[place.x];
    EXPECT_LT(color.blue, color.red + 10);
}

TEST(Analyser, RepaintsOnlyWhileTheSoundChanges) {
    EffectEditorFixture fixture;
    const auto countPaintings = [&] {
        // The record is emptied first, so that only the paintings of this one tick count.
        fixture.desktop.style.painted.clear();
        fixture.Tick();
        return std::ranges::count(fixture.desktop.style.painted, YString(u"analyser"));
    };
    fixture.sound.Play(EffectFixture::Noise(), 20000);
    EXPECT_EQ(countPaintings(), 1);
    // Nothing has been played since the last tick, so it must not cost a painting.
    EXPECT_EQ(countPaintings(), 0);
    fixture.sound.GoOn(EffectFixture::Noise(), 20000);
    EXPECT_EQ(countPaintings(), 1);
}

TEST(Analyser, LetsItsMetersFallWhenTheHostStops) {
    EffectEditorFixture fixture;
    // The meter is found by its place, the second child of the analyser's last child. The cast is
    // not checked, so a new order of the controls has to be followed here.
    const YControl& box = *fixture.analyser->GetChildren().back();
    const auto& meter = static_cast<const YBarMeter&>(*box.GetChildren()[1]);
    fixture.effect.GetParameter(P::Processor1Group).SetValue(0);
    fixture.sound.Play(EffectFixture::Sine(1000, 0.5), 48000);
    fixture.Tick();
    // The meter shows the root of the amplitude: 0.5 stands at 0.707.
    EXPECT_NEAR(meter.GetRange(0).to, std::sqrt(0.5), 0.05);
    for (int i = 0; i < 40; i++)  // two seconds
        fixture.Tick();
    EXPECT_EQ(meter.GetRange(0).to, 0);
    // Range 0 is the current level, which has fallen to 0, and range 1 the highest one.
    EXPECT_GT(meter.GetRange(1).to, 0.4) << "the highest level stays longer";
}

TEST(Analyser, GoesOnShowingASoundThatIsTheSameInEachBlock) {
    EffectEditorFixture fixture;
    const auto& meter = static_cast<const YBarMeter&>(*fixture.analyser->GetChildren().back()->GetChildren()[1]);
    fixture.effect.InitProcessing(2, EffectFixture::kSampleRate);
    fixture.effect.UpdateProcessing();
    // Equal samples in equal blocks: the editor cannot tell from the levels alone that sound is
    // still running, yet the meter must stay up, unlike after a stop.
    const std::vector<float> steady(512, 0.5f);
    const std::array<const float*, 2> outputs{steady.data(), steady.data()};
    for (int i = 0; i < 10; i++) {
        // Input and output are the same buffers, so the bypassed sound stays the constant 0.5 in
        // each round.
        fixture.effect.ProcessBypassed(outputs.data(), outputs.data(), static_cast<int>(steady.size()));
        fixture.Tick();
    }
    EXPECT_NEAR(meter.GetRange(0).to, std::sqrt(0.5), 0.01);
}

TEST(SpectrumCurves, ShowTheLoudestBandOfEachPixel) {
    QuellformAudioEffectPlugin::GraphType curve;
    QuellformAudioEffectPlugin::Bands levels{};
    constexpr int kBand = 500;
    // A double, so that the divisions by kBands - 1 below give fractions and not 0.
    constexpr double kBands = QuellformAudioEffectPlugin::kBands;
    levels[kBand] = 1;
    levels[10] = 1e-5f;
    levels[20] = 0.01f;
    curve.SetLevels(levels);
    // A single band must fill the pixel it lies in. At 512 pixels it is seen 0.9 bands aside but
    // not 1.1; at 100 pixels, where a pixel covers more bands, still at 4.9 but not at 6.1.
    const struct {
        int pixels;
        double bandsAside;
        bool isSeen;
    } cases[] = {{2048, 0.5, true}, {2048, 1.1, false}, {512, 0.9, true},
                 {512, 1.1, false}, {100, 4.9, true},   {100, 6.1, false}};
    for (const auto& [pixels, bandsAside, isSeen] : cases) {
        // Prepare takes the width of a pixel as a part of the whole curve, and GetValue a place
        // from 0 to 1 on the same scale.
        curve.Prepare(1.0 / pixels);
        const double value = curve.GetValue((kBand - bandsAside) / (kBands - 1));
        EXPECT_EQ(value > 0, isSeen) << pixels << " pixels, " << bandsAside;
    }
    curve.Prepare(1.0 / 2048);
    EXPECT_EQ(curve.GetValue(10 / (kBands - 1)), 0) << "below -80 dB";
    // 80 dB fill the height: 0.01 is -40 dB and stands at 0.5, 1 is 0 dB and stands at 1.
    EXPECT_NEAR(curve.GetValue(20 / (kBands - 1)), 0.5, 1e-6);
    EXPECT_NEAR(curve.GetValue(kBand / (kBands - 1)), 1, 1e-6);
}

TEST(SpectrumCurves, HideNoBandHoweverWideAPixelIs) {
    constexpr double kBands = QuellformAudioEffectPlugin::kBands;
    for (const bool isCut : {false, true})
        for (const int pixels : {97, 333, 400, 512, 700, 1023, 1300, 4000})
            for (int band = 0; band < kBands; band++) {
                QuellformAudioEffectPlugin::GraphType curve;
                QuellformAudioEffectPlugin::Bands levels;
                // The background lies at the far end of the scale, 1 for a cut and -80 dB for a
                // level, so that the one band at -40 dB stands out at 0.5 in both directions.
                levels.fill(isCut ? 1 : 1e-4f);
                levels[band] = 0.01f;
                curve.showsLowest = isCut;
                curve.SetLevels(levels);
                curve.Prepare(1.0 / pixels);
                // Rounding may put the band on the pixel beside the nearest one, so three are
                // read; at the ends of the curve they are clamped into it.
                const double nearest = std::round(band / (kBands - 1) * pixels);
                double farthest = isCut ? 1 : 0;
                for (const double pixel : {nearest - 1, nearest, nearest + 1}) {
                    const double value = curve.GetValue(std::clamp(pixel / pixels, 0.0, 1.0));
                    farthest = isCut ? std::min(farthest, value) : std::max(farthest, value);
                }
                // Exactly 0.5 is asked for: a value nearer to the background would mean that the
                // band was averaged with its neighbours or skipped.
                ASSERT_NEAR(farthest, 0.5, 1e-6) << pixels << " pixels, band " << band;
            }
}

TEST(ThresholdLines, AreDraggedToTheEndsOfTheirRange) {
    // Each drag begins where the one before has ended. Targets outside the plot stop at the ends
    // of the range, 0 and -80 dB.
    const struct { double from, to, expected; } drags[] = {{-40, -20, -20}, {-20, 200, 0}, {0, -300, -80}};
    EffectEditorFixture fixture;
    YParameterInfo& threshold = fixture.effect.GetParameter(P::Threshold1);
    fixture.effect.GetParameter(P::Processor1Group).SetValue(1);
    threshold.SetValue(0.1);
    fixture.Tick();
    for (const auto& [from, to, expected] : drags) {
        fixture.Drag(fixture.At(1000, from), fixture.At(1000, to));
        EXPECT_NEAR(ToDecibels(threshold.value), expected, 0.3);
    }
    fixture.effect.customShapeOn = true;  // no line shows: nothing is dragged
    fixture.Tick();
    // It starts at -80, where the last drag left the threshold, so only the hidden line keeps it
    // from being moved.
    fixture.Drag(fixture.At(1000, -80), fixture.At(1000, -40));
    EXPECT_NEAR(ToDecibels(threshold.value), -80, 0.3);
}

TEST(ThresholdLines, TellTheProgramThatShowsTheParameters) {
    EffectEditorFixture fixture;
    std::vector<intptr_t> rows;
    // A lambda without captures, as it has to become a plain function pointer; the list of rows
    // travels through the context.
    const YPluginCallback::Function hear = [](void* context, int32_t code, YPluginNotifyParams* block) -> intptr_t {
        if (code == static_cast<int32_t>(YPluginNotification::RefreshRows))
            static_cast<std::vector<intptr_t>*>(context)->push_back(block->arguments[0].value);
        return 0;
    };
    fixture.effect.Dispatch(YPluginOpcode::Connect,
                            YPluginNotifyParams(reinterpret_cast<intptr_t>(&rows), reinterpret_cast<intptr_t>(hear)));
    fixture.effect.GetParameter(P::Processor1Group).SetValue(1);
    fixture.effect.GetParameter(P::Threshold1).SetValue(0.1);
    fixture.Tick();
    fixture.Drag(fixture.At(1000, -40), fixture.At(1000, -20));
    // The whole drag sends one notification, and setting the parameters and ticking beforehand
    // sends none, although the callback is already connected.
    EXPECT_EQ(rows, std::vector<intptr_t>{-1});
}

TEST(ThresholdLines, AreDraggedWhileACurveIsShown) {
    for (const YString& button : {YString(u"showequalizer"), YString(u"showthreshold")}) {
        EffectEditorFixture fixture;
        fixture.Press(*fixture.analyser, button);
        // A reference to the live curve: later reads of it see the drag, while the copy taken
        // before it does not.
        const auto& drawn = button == u"showequalizer" ? fixture.effect.equalizer : fixture.effect.threshold;
        YParameterInfo& gate = fixture.effect.GetParameter(P::GateThreshold);
        fixture.effect.GetParameter(P::GateGroup).SetValue(1);
        gate.SetValue(std::pow(10, -70 / 40.0));
        fixture.Tick();
        const YEnvelope before = drawn.envelope;
        fixture.Drag(fixture.At(500, -70), fixture.At(500, -60));
        EXPECT_NEAR(ToDecibels(gate.value), -60, 0.3);
        // The gate's line lies apart from the curve here and is the only thing the drag may move.
        EXPECT_EQ(drawn.envelope, before);

        const double level = drawn.envelope.points[0].y;  // where both lie, the curve is taken
        gate.SetValue(std::pow(10, level / 40));
        fixture.Tick();
        fixture.Drag(fixture.At(300, level), fixture.At(300, level - 10));
        EXPECT_NEAR(drawn.envelope.points[0].y, level - 10, 0.3);
        // The tolerance is far below a pixel: the gate must not have moved at all.
        EXPECT_NEAR(ToDecibels(gate.value), level, 1e-9);
    }
}

// At each frequency the sound must be as much louder as the drawn threshold is higher there.
TEST(ThresholdLines, StandWhereTheyActUnderADrawnThreshold) {
    EffectEditorFixture fixture;
    fixture.effect.GetParameter(P::Processor1Group).SetValue(0);
    fixture.effect.GetParameter(P::GateGroup).SetValue(1);
    // The line rises evenly over the logarithm of the frequency from 20 to 20000 Hz: 632 Hz is
    // halfway, at -30 dB, and 6325 Hz five sixths along, at -10.
    fixture.effect.threshold.envelope.SetLine(-60, 0);  // while that of processor 1 stands at -40 dB
    // The envelope was changed directly, so the handlers have to be told before the effect takes
    // it into account.
    fixture.effect.threshold.onChange.CallHandlers();
    YParameterInfo& gate = fixture.effect.GetParameter(P::GateThreshold);
    gate.SetValue(0.1);
    const struct { double hertz, line; } places[] = {{20, -60}, {632, -30}, {6325, -10}};
    for (const auto& [hertz, line] : places) {
        // The line stands at a different height at each frequency, but 10 dB of dragging must move
        // the parameter by 10 dB everywhere.
        const double middle = ToDecibels(gate.value);
        fixture.Tick();
        fixture.Drag(fixture.At(hertz, line), fixture.At(hertz, line - 10));
        EXPECT_NEAR(ToDecibels(gate.value), middle - 10, 0.3) << hertz;
        gate.SetValue(0.1);
    }

    for (const P flat : {P::Smoothness, P::Slope, P::Naturality})
        fixture.effect.GetParameter(flat).SetValue(0);
    const auto isOpen = [&](double threshold, double dB) {
        gate.SetValue(std::pow(10, threshold / 40));
        const double amplitude = std::pow(10, dB / 20);
        const auto output = fixture.sound.Play(EffectFixture::Sine(632, amplitude), 48000);
        // Only the second half is measured, when the gate has settled; a loss of less than 6 dB
        // counts as open.
        return EffectFixture::GainBetween(output, 24000, 48000, amplitude) > -6;
    };
    // At 632 Hz the drawn line is 10 dB above the parameter's -40, so a gate at -40 acts at -30
    // there: -10 dB passes and -28 does not.
    EXPECT_TRUE(isOpen(-40, -10));
    EXPECT_FALSE(isOpen(-40, -28));
    // The level line at -40 shifts nothing, so a gate at -30 must treat the same two tones alike.
    fixture.effect.threshold.envelope.SetLine(-40, -40);
    fixture.effect.threshold.onChange.CallHandlers();
    EXPECT_TRUE(isOpen(-30, -10)) << "as under a level line at -30 dB";
    EXPECT_FALSE(isOpen(-30, -28));
}

TEST(ThresholdLines, ShowANarrowCutOfADrawnThreshold) {
    EffectEditorFixture fixture;
    YEnvelope& drawn = fixture.effect.threshold.envelope;
    using Point = YEnvelope::Point;
    const double x = std::log10(7300), level = drawn.points[0].y;
    // Points are in decades of hertz and in decibels, and have to stay in order of x. The cut is
    // 0.004 decades wide, some 67 Hz, so a line that is read only once per pixel could miss its
    // tip.
    drawn.points.insert(drawn.points.begin() + 1, {Point{.x = x - 0.002, .y = level}, Point{.x = x, .y = -80},
                                                   Point{.x = x + 0.002, .y = level}});
    fixture.effect.GetParameter(P::Processor1Group).SetValue(1);
    fixture.effect.GetParameter(P::Threshold1).SetValue(0.3);
    fixture.Tick();
    const YPoint place = fixture.At(7300, -60) - fixture.window.GetScreenOrigin();
    const YColor* row = fixture.window.GetWindowRecord().image.GetRow(place.y);
    // Five pixels aside lies outside the cut, so a different colour within a pixel of its middle
    // shows that it is drawn down to -60 dB.
    EXPECT_TRUE(
        std::any_of(row + place.x - 1, row + place.x + 2, [&](YColor color) { return color != row[place.x + 5]; }));
}

TEST(ThresholdLines, LeaveALoadedStateAlone) {
    EffectEditorFixture fixture;
    YParameterInfo& threshold = fixture.effect.GetParameter(P::Threshold1);
    fixture.effect.GetParameter(P::Processor1Group).SetValue(1);
    threshold.SetValue(0.1);
    fixture.Tick();
    const YPoint line = fixture.At(1000, -40);
    fixture.desktop.user.MoveTo({line.x, line.y});
    fixture.desktop.user.Press();
    fixture.desktop.Pump();
    // The state is loaded while the button is held on the line; the drag that had begun must not
    // write over the new value.
    fixture.effect.LoadSettings(EffectFixture::MakePlainSettings());
    const double loaded = threshold.value;
    fixture.desktop.user.MoveTo({line.x, line.y + 50});
    fixture.desktop.Pump();
    EXPECT_EQ(threshold.value, loaded);
}

// The line that was grabbed beside its middle, too.
TEST(ThresholdLines, ComeBackWithThePointer) {
    // Taken three pixels beside its middle, the line keeps that distance instead of jumping to the
    // pointer.
    for (const int beside : {-3, 0, 3}) {
        EffectEditorFixture fixture;
        YParameterInfo& threshold = fixture.effect.GetParameter(P::Threshold1);
        fixture.effect.GetParameter(P::Processor1Group).SetValue(1);
        threshold.SetValue(0.1);
        fixture.Tick();
        const YPoint place = fixture.At(1000, -40) + YPoint{0, beside};
        fixture.desktop.user.MoveTo({place.x, place.y});
        fixture.desktop.user.Press();
        // The last two places lie beyond the range. If the drag added up its limited moves, the
        // way back would not end at -40; it has to count from where it began.
        for (const double dB : {-20, 30, -200}) {
            fixture.desktop.user.MoveTo({place.x, fixture.At(1000, dB).y});
            fixture.Tick();
        }
        fixture.desktop.user.MoveTo({place.x, place.y});
        fixture.Tick();
        fixture.desktop.user.Release();
        EXPECT_NEAR(ToDecibels(threshold.value), -40, 1e-9) << beside;
    }
}

TEST(ThresholdLines, AreNotPulledInPlaceOfADrawnThreshold) {
    for (const int beside : {-4, -3, 0, 3, 4}) {
        EffectEditorFixture fixture;
        fixture.Press(*fixture.analyser, u"showthreshold");
        YEnvelope& drawn = fixture.effect.threshold.envelope;
        const double level = drawn.points[0].y, threshold = fixture.effect.GetParameter(P::Threshold1).value;
        using Point = YEnvelope::Point;
        // They become points 1 to 3, at 100, 316 and 1000 Hz. 200 Hz thus falls between two locked
        // points, and 3000 Hz between point 3 and the end.
        drawn.points.insert(drawn.points.begin() + 1,
                            {Point{.x = 2, .y = level, .flags = Point::Locked},
                             Point{.x = 2.5, .y = level, .flags = Point::Locked}, Point{.x = 3, .y = level}});
        fixture.Tick();
        for (const int hertz : {200, 3000}) {  // between the locked ones, and where the line is free
            const YPoint from = fixture.At(hertz, level) + YPoint{0, beside};
            fixture.Drag(from, from + YPoint{0, 50});
            // Compared exactly: a press on the locked part, or just beside the curve, must not
            // fall through to the parameter's line at the same height.
            EXPECT_EQ(fixture.effect.GetParameter(P::Threshold1).value, threshold) << hertz << " Hz, " << beside;
        }
        for (const int locked : {1, 2})
            EXPECT_EQ(drawn.points[locked].y, level) << beside;
        // Point 3 follows the drag at 3000 Hz only within three pixels of the line; at four the
        // pointer takes nothing.
        EXPECT_EQ(drawn.points[3].y < level, std::abs(beside) <= 3) << beside;
    }
}

// The curve under them knows a double click, and two quick pulls are none, not even by a single pixel.
TEST(ThresholdLines, ArePulledTwiceInAMoment) {
    EffectEditorFixture fixture;
    fixture.Press(*fixture.analyser, u"showequalizer");
    const YEnvelope before = fixture.effect.equalizer.envelope;
    YParameterInfo& gate = fixture.effect.GetParameter(P::GateThreshold);
    fixture.effect.GetParameter(P::GateGroup).SetValue(1);
    gate.SetValue(std::pow(10, -70 / 40.0));
    fixture.Tick();
    YPoint hand = fixture.At(500, -70);
    // Four pulls with no pause between them, six pixels in all, the short ones hardly more than a
    // click.
    for (int way : {2, 2, 1, 1}) {
        fixture.Drag(hand, hand - YPoint{0, way});
        // The next pull starts where the line has just been left, as a hand would.
        hand.y -= way;
    }
    EXPECT_EQ(fixture.effect.equalizer.envelope, before);
    // The height of the plot stands for 80 dB, so in one of 400 pixels the six would be 1.2 dB.
    EXPECT_NEAR(ToDecibels(gate.value), -70 + 6 * 80.0 / fixture.analyser->GetPlot().Height(), 0.01);
}
