/*
 * Works the effect's editor as a user would and checks what becomes of the curves, the parameters,
 * the painting and the sound. A press that opens a question or waits for a capture comes back when
 * that is over, so the tests hand the answer or the next block of sound to WhenIdle beforehand.
 * The callbacks that play put themselves in line again while the capture still wants frames. One
 * test opens three editors in turn on the same state folder.
 */
#include "controls/YStatic.h"
#include "effect/editor/YAdvancedSettingsWindow.h"
#include "effect_editor/EffectEditorFixture.h"
#include "support/TestFolder.h"

using P = QuellformParameter;

namespace {

// The editor's window is the first one, so a question or notice exists as soon as there are two,
// and the last in the list is taken. Null when the editor stands alone.
YControl* FindMessage(TestDesktop& desktop) {
    return desktop.windows.GetWindows().size() > 1 ? desktop.windows.GetWindows().back() : nullptr;
}

}  // namespace

// The steps build on one another: showing one curve hides the other, and the last step presses a
// button that is already on, which leaves neither shown.
TEST(EffectEditor, ShowsOneOfBothCurvesAtMost) {
    EffectEditorFixture fixture;
    const struct {
        YString pressed;
        bool equalizer, threshold;
    } steps[] = {{u"showequalizer", true, false},
                 {u"showthreshold", false, true},
                 {u"showequalizer", true, false},
                 {u"showequalizer", false, false}};
    for (const auto& [pressed, equalizer, threshold] : steps) {
        fixture.Press(*fixture.analyser, pressed);
        EXPECT_EQ(fixture.effect.showEqualizer, equalizer);
        EXPECT_EQ(fixture.effect.showThreshold, threshold);
    }
}

TEST(EffectEditor, ChangesTheSoundByADrawnEqualizer) {
    EffectEditorFixture fixture;
    fixture.effect.GetParameter(P::Processor1Group).SetValue(0);
    fixture.Press(*fixture.analyser, u"showequalizer");
    // Both ends go from 0 to -20 dB, so the line between them is level and a tone at 1000 Hz falls
    // from 0.5 to about 0.05.
    fixture.Drag(fixture.At(20, 0), fixture.At(20, -20));
    fixture.Drag(fixture.At(20000, 0), fixture.At(20000, -20));
    const auto output = fixture.sound.Play(EffectFixture::Sine(1000, 0.5), 48000);
    EXPECT_NEAR(EffectFixture::GainBetween(output, 30000, 48000, 0.5), -20, 0.5);
    fixture.Press(*fixture.analyser, u"reset");
    EXPECT_EQ(fixture.effect.equalizer.envelope.points[0].y, 0);
}

TEST(EffectEditor, ResetsTheCurveThatIsShownOrBoth) {
    for (const bool holdsControl : {false, true}) {
        EffectEditorFixture fixture;
        // The threshold slopes from -10 to -30 dB, so equal ends prove that it was reset. The
        // equalizer is level already and shows its reset by going from -10 to 0, which takes the
        // Ctrl key while the threshold is the curve shown.
        fixture.effect.equalizer.envelope.SetLine(-10, -10);
        fixture.effect.threshold.envelope.SetLine(-10, -30);
        fixture.Press(*fixture.analyser, u"showthreshold");
        if (holdsControl)
            fixture.desktop.user.KeyDown(native::kControlKey);
        fixture.Press(*fixture.analyser, u"reset");
        const auto& threshold = fixture.effect.threshold.envelope.points;
        EXPECT_EQ(threshold[0].y, threshold[1].y);
        EXPECT_EQ(fixture.effect.equalizer.envelope.points[0].y, holdsControl ? 0 : -10);
    }
}

TEST(EffectEditor, AsksBeforeItResetsACurveThatNothingBringsBack) {
    // In the last case no question comes up and the curve goes at once, so agrees stands for the
    // outcome there.
    const struct { bool asks, agrees; } cases[] = {{true, false}, {true, true}, {false, true}};
    for (const auto& [asks, agrees] : cases) {
        EffectEditorFixture fixture;
        fixture.desktop.windows.asksBeforeLoss = asks;
        YEnvelope& curve = fixture.effect.equalizer.envelope;
        // x is the base-10 logarithm of the frequency, so the extra point stands at 100 Hz. A
        // reset brings the curve down to its two ends, and the number of points tells whether it
        // happened.
        curve.points.insert(curve.points.begin() + 1, {.x = 2, .y = -30});
        fixture.Press(*fixture.analyser, u"showequalizer");
        // Has to be set up before the press, which does not return while the question is open.
        // Enter agrees, closing the message refuses.
        if (asks)
            fixture.desktop.user.WhenIdle([&, agrees = agrees] {
                agrees ? fixture.desktop.user.Key(native::kEnter) : FindMessage(fixture.desktop)->CloseAll();
            });
        fixture.Press(*fixture.analyser, u"reset");
        EXPECT_EQ(curve.points.size(), agrees ? 2u : 3u) << asks;
    }
}

TEST(EffectEditor, AsksBeforeADrawnCurveGivesWay) {
    EffectEditorFixture fixture;
    QuellformAudioEffectPlugin& effect = fixture.effect;
    effect.InitProcessing(2, EffectFixture::kSampleRate);
    effect.RequestUpdate();
    fixture.Tick();
    fixture.desktop.windows.asksBeforeLoss = true;
    // Presses a button and expects one question, which gets the given answer, or none when answer
    // is empty. In that case no callback is set up, so nothing would reply to a question.
    const auto press = [&](YControl& captioned, const YString& name, std::optional<bool> answer) {
        int questions = 0;
        if (answer)
            fixture.desktop.user.WhenIdle([&] {
                questions++;
                fixture.desktop.user.KeyUp(native::kControlKey);  // it was held for the capture
                *answer ? fixture.desktop.user.Key(native::kEnter) : FindMessage(fixture.desktop)->CloseAll();
            });
        fixture.Press(captioned, name);
        fixture.Tick();
        EXPECT_EQ(questions, answer.has_value()) << name.ToUtf8();
    };
    for (const bool isOn : {true, false, true}) {  // nothing is drawn yet
        press(*fixture.shape, u"customshape", {});
        EXPECT_EQ(effect.customShapeOn, isOn);
        // The threshold changes the processors' shape while the custom one may be on. Switching
        // the custom shape off must still raise no question, as the user drew nothing.
        effect.GetParameter(P::Threshold1).SetValue(isOn ? 0.1 : 0.2);
        effect.RequestUpdate();
        fixture.Tick();
    }
    // A changed point counts as drawing, so the next press asks. A refusal leaves both the switch
    // and the 0.7 as they were.
    effect.customShape.envelope.points.back().y = 0.7;
    press(*fixture.shape, u"customshape", false);
    EXPECT_TRUE(effect.customShapeOn);
    EXPECT_EQ(effect.customShape.envelope.points.back().y, 0.7);
    press(*fixture.shape, u"customshape", true);
    EXPECT_FALSE(effect.customShapeOn);

    fixture.sound.Play(EffectFixture::Sine(1000, 0.1), 48000);
    const std::vector<YEnvelope::Point>& threshold = effect.threshold.envelope.points;
    effect.threshold.envelope.points.insert(threshold.begin() + 1, {.x = 2, .y = -30});
    // Refusing keeps the three points, agreeing replaces them by the 1024 of a capture. The third
    // capture comes without a question, because a captured curve was not drawn by hand.
    const struct {
        std::optional<bool> answer;
        size_t points;
    } captures[] = {{false, 3}, {true, 1024}, {{}, 1024}};
    for (const auto& [answer, points] : captures) {
        fixture.desktop.user.KeyDown(native::kControlKey);
        press(*fixture.analyser, u"capturethreshold", answer);
        EXPECT_EQ(threshold.size(), points);
    }
}

// A host may load a project while it asks.
TEST(EffectEditor, DeletesNoCurveThatWasLoadedAfterTheQuestion) {
    for (const YString& button :
         {YString(u"customshape"), YString(u"reset"), YString(u"capturethreshold"), YString()}) {
        EffectEditorFixture fixture;
        QuellformAudioEffectPlugin& effect = fixture.effect;
        effect.InitProcessing(2, EffectFixture::kSampleRate);
        effect.customShapeOn = effect.showEqualizer = true;
        const std::array curves{&effect.equalizer, &effect.threshold, &effect.customShape};
        for (auto* curve : curves) {
            std::vector<YEnvelope::Point>& points = curve->envelope.points;
            // The new list is complete before the old one is replaced, so the old ends can still
            // be read here. The third point makes this a curve that is asked about.
            points = {points.front(), {.x = (points.front().x + points.back().x) / 2, .y = 0.25}, points.back()};
        }
        fixture.sound.GoOn(EffectFixture::Sine(1000, 0.1), 48000);
        fixture.Tick();
        fixture.desktop.windows.asksBeforeLoss = true;
        YXMLItem project(u"settings");
        // The project holds 0.25 in the middle of the curves and the effect then gets 0.3, so
        // loading brings other curves than those the question is about.
        effect.StoreSettings(project);
        for (auto* curve : curves)
            curve->envelope.points[1].y = 0.3;
        bool isAsked = false;
        // Runs while the question is open: the project is loaded, the editor takes it in, and then
        // Enter agrees. The consent was for the earlier curves, so the loaded ones have to keep
        // their three points.
        fixture.desktop.user.WhenIdle([&] {
            isAsked = FindMessage(fixture.desktop) != nullptr;
            effect.LoadSettings(project);
            fixture.Tick();
            fixture.desktop.user.KeyUp(native::kControlKey);
            fixture.desktop.user.Key(native::kEnter);
        });
        if (button.IsEmpty()) {  // in the menu of the curve's points
            const YPoint place = fixture.shape->GetScreenOrigin() + fixture.shape->GetPlot().TopLeft();
            fixture.desktop.user.Click({place.x + 20, place.y + 5}, native::Button::Right);
            fixture.desktop.Pump();
            const auto& rows = fixture.shape->GetTopLevel().GetWindowRecord().owned.back()->GetChildren();
            const auto clear =
                std::ranges::find(rows, YString(u"Clear"), [](const auto& row) { return row->GetName(); });
            ASSERT_NE(clear, rows.end());
            static_cast<YButton&>(**clear).Click({});
            fixture.desktop.Pump();
        } else {
            // With Ctrl the sound played above is enough for the capture; without it the button
            // would wait for new blocks.
            if (button == u"capturethreshold")
                fixture.desktop.user.KeyDown(native::kControlKey);
            fixture.Press(button == u"customshape" ? static_cast<YControl&>(*fixture.shape) : *fixture.analyser,
                          button);
        }
        fixture.Tick();
        EXPECT_TRUE(isAsked) << button.ToUtf8();
        EXPECT_TRUE(effect.customShapeOn) << button.ToUtf8();
        for (const auto* curve : curves)
            EXPECT_EQ(curve->envelope.points.size(), 3u) << button.ToUtf8();
    }
}

TEST(EffectEditor, KeepsTheBarBetweenItsGraphsWhereTheUserPutIt) {
    const TestFolder folder;
    // Opens an editor on the shared folder, drags the bar by the given distance and returns the
    // analyser's height. The fixture ends with the call, so the next call can know the height only
    // from what was stored.
    const auto dragBar = [&](int down) {
        EffectEditorFixture fixture(YString(folder / ""));
        const YPoint bar{200, fixture.analyser->GetRectInParent().bottom + 2};
        const YPoint from = fixture.window.GetClientControl()->GetScreenOrigin() + bar;
        fixture.Drag(from, {from.x, from.y + down});
        return fixture.analyser->GetSize().height;
    };
    // A drag by 0 just measures. The last call moves nothing and still has to find the 100 pixels
    // taken off by the second.
    const int before = dragBar(0);
    EXPECT_NEAR(dragBar(-100), before - 100, 2);
    EXPECT_NEAR(dragBar(0), before - 100, 2);
}

// Without the pencil the shape is that of the processors, also while nothing plays.
TEST(EffectEditor, ShowsTheShapeOfTheProcessorsUntilTheUserDrawsIt) {
    EffectEditorFixture fixture;
    fixture.effect.InitProcessing(2, EffectFixture::kSampleRate);
    // Grabs the last point where it stands now, pulls it towards the given value and returns the
    // value it ends up with. The point sits on the right edge of the plot, with 0 at the bottom
    // and 1 at the top.
    const auto dragLastPoint = [&](double to) {
        const YEnvelope::Point& point = fixture.effect.customShape.envelope.points.back();
        const YRect& plot = fixture.shape->GetPlot();
        const auto placeOf = [&](double y) {
            const int row = static_cast<int>(std::lround(std::lerp(plot.bottom, plot.top, y)));
            return fixture.shape->GetScreenOrigin() + YPoint{plot.right, row};
        };
        fixture.Drag(placeOf(point.y), placeOf(to));
        return fixture.effect.customShape.envelope.points.back().y;
    };
    // At a ratio of 1 the last point stands at 1, and it has to stay there through the drag too,
    // because the custom shape is off.
    fixture.effect.GetParameter(P::Processor1Group).SetValue(1);
    fixture.effect.GetParameter(P::Ratio1).SetValue(1);
    fixture.effect.RequestUpdate();
    fixture.Tick();
    EXPECT_NEAR(dragLastPoint(0.5), 1, 1e-9) << "not to be edited";

    // Cleared so that the repaint caused by the new ratio is what gets counted.
    fixture.desktop.style.painted.clear();
    fixture.effect.GetParameter(P::Ratio1).SetValue(4);
    fixture.effect.RequestUpdate();
    fixture.Tick();
    EXPECT_LT(fixture.effect.customShape.envelope.points.back().y, 0.9);
    EXPECT_TRUE(std::ranges::count(fixture.desktop.style.painted, YString(u"shapeeditor")));

    fixture.Press(*fixture.shape, u"customshape");
    EXPECT_NEAR(dragLastPoint(0.5), 0.5, 0.02);
}

// The points are joined on the scale of the mode, and there is the line, too.
TEST(ShapeEditor, DrawsTheCurveThatIsHeard) {
    EffectEditorFixture fixture;
    YEnvelope& curve = fixture.effect.customShape.envelope;
    fixture.effect.customShapeOn = true;
    curve.points = {{}, {.x = 0.1, .y = 0.1}, {.x = 0.9, .y = 0.3}, {.x = 1, .y = 1}};
    // Half the way from 0.1 to 0.9, so mode 1 expects 0.2.
    const double x = 0.5, share = (x - 0.1) / 0.8;
    const auto onScale = [&](double from, double to) { return std::lerp(from, to, share); };
    // log 5 / log 9 is about 0.73, and 0.1 times 3 to the power of 0.73 makes 0.224 in mode 2.
    const double inDecibels = std::log(x / 0.1) / std::log(9);  // how much of the way
    // Mode 0 joins the points by their squares: x * x goes from 0.01 to 0.81 and 0.25 is 0.3 of
    // the way, so y * y is 0.034 and y about 0.184.
    const struct {
        double mode, expected;
    } cases[] = {{0, std::sqrt(std::lerp(0.01, 0.09, (x * x - 0.01) / 0.8))},
                 {1, onScale(0.1, 0.3)},
                 {2, 0.1 * std::pow(3, inDecibels)}};
    for (const auto& [mode, expected] : cases) {
        fixture.desktop.style.painted.clear();
        fixture.effect.GetParameter(P::ShapeMode).SetValue(mode);
        fixture.Tick();
        EXPECT_TRUE(std::ranges::count(fixture.desktop.style.painted, YString(u"shapeeditor"))) << mode;
        const auto& shape = static_cast<const YEnvelopeGraph&>(*fixture.shape->GetGraphs().front());
        float value;
        shape.makeLine(curve)({&value, 1}, x, 1);
        EXPECT_NEAR(value, expected, 1e-4) << mode;
        const YPoint place{static_cast<int>(std::lround(shape.GetMapping().ToPixelX(x))),
                           static_cast<int>(std::lround(shape.GetMapping().ToPixelY(expected)))};
        EXPECT_EQ(fixture.shape->GetCursorAt(place).shape, YStdCursor::Link) << "the handle stands on it";
    }
}

TEST(Capture, MakesTheSpectrumTheThreshold) {
    // Ctrl takes what has been heard already, so it waits for no frames; a plain press waits for
    // 64 and one with Shift for 256.
    const struct { int key, frames; } cases[] = {{native::kControlKey, 0}, {0, 64}, {native::kShiftKey, 256}};
    for (const auto& [key, frames] : cases) {
        EffectEditorFixture fixture;
        for (const P flat : {P::Smoothness, P::Slope})
            fixture.effect.GetParameter(flat).SetValue(0);
        fixture.sound.Play(EffectFixture::Sine(1000, 0.1), 48000);
        if (key)
            fixture.desktop.user.KeyDown(key);
        int counted = 0;
        // Feeds one block per idle turn and lines itself up again until no more frames are wanted.
        // The count is read before the block is played, so the first turn sees the full number.
        std::function<void()> play = [&] {
            counted = std::max(counted, fixture.effect.GetFramesToCapture());
            fixture.sound.GoOn(EffectFixture::Sine(1000, 0.1), 9600);
            if (fixture.effect.GetFramesToCapture() > 0)
                fixture.desktop.user.WhenIdle(play);
        };
        if (frames)
            fixture.desktop.user.WhenIdle(play);
        fixture.Press(*fixture.analyser, u"capturethreshold");
        EXPECT_EQ(counted, frames);

        const auto& points = fixture.effect.threshold.envelope.points;
        ASSERT_EQ(points.size(), 1024u);
        const auto highest = std::ranges::max_element(points, {}, &YEnvelope::Point::y);
        EXPECT_NEAR(std::pow(10, highest->x), 1000, 20);
        EXPECT_NEAR(highest->y, -26, 1) << "as the detector sees a tone of -20 dB";
        EXPECT_EQ(points.back().y, -80);
        // -70 dB is a parameter value of about 0.0178.
        EXPECT_NEAR(ToDecibels(fixture.effect.GetParameter(P::Threshold1).value), -70, 1e-9);
        EXPECT_TRUE(fixture.effect.showThreshold);
    }
}

// Audacity 3 loads the present ones with each "Play": first a document, then the sliders.
TEST(Capture, EndsWhenOtherSettingsAreLoaded) {
    // The project is stored before the ratio becomes 3, so loading it brings the earlier ratio
    // back and the capture ends. In the second round the ratio is set to 3 again at once; the
    // settings are then the present ones and the capture runs to its end with 1024 points.
    for (const bool areOthers : {true, false}) {
        EffectEditorFixture fixture;
        fixture.sound.Play(EffectFixture::Sine(1000, 0.1), 48000);
        YXMLItem project(u"settings");
        fixture.effect.StoreSettings(project);
        YParameterInfo& ratio = fixture.effect.GetParameter(P::Ratio1);
        ratio.SetValue(3);
        bool isLoaded = false;
        std::function<void()> play = [&] {
            if (!std::exchange(isLoaded, true)) {
                fixture.effect.LoadSettings(project);
                if (!areOthers)
                    ratio.SetValue(3);
            }
            fixture.sound.GoOn(EffectFixture::Sine(1000, 0.1), 4800);
            if (fixture.effect.GetFramesToCapture() > 0)
                fixture.desktop.user.WhenIdle(play);
        };
        fixture.desktop.user.WhenIdle(play);
        fixture.Press(*fixture.analyser, u"capturethreshold");
        EXPECT_TRUE(isLoaded);
        EXPECT_EQ(fixture.effect.threshold.envelope.points.size(), areOthers ? 2u : 1024u);
        EXPECT_EQ(fixture.effect.GetFramesToCapture(), 0);
    }
}

TEST(Capture, IsTakenBackByReset) {
    constexpr double kBefore = 0.3, kByHand = 0.2;
    // The value to come back is the one from before the first capture. A second capture must not
    // take the -70 dB of the first for it, nor the 0.2 set by hand.
    const std::vector<double> cases[] = {{0}, {0, 0}, {kByHand, 0}, {kByHand}};  // after each capture; 0: not moved
    for (const std::vector<double>& moves : cases) {
        EffectEditorFixture fixture;
        fixture.desktop.windows.asksBeforeLoss = false;
        YParameterInfo& threshold = fixture.effect.GetParameter(P::Threshold1);
        threshold.SetValue(kBefore);
        fixture.sound.Play(EffectFixture::Sine(1000, 0.1), 48000);
        for (const double move : moves) {
            fixture.desktop.user.KeyDown(native::kControlKey);
            fixture.Press(*fixture.analyser, u"capturethreshold");
            fixture.desktop.user.KeyUp(native::kControlKey);
            EXPECT_NEAR(ToDecibels(threshold.value), -70, 1e-9);
            if (move > 0)
                threshold.SetValue(move);
            fixture.effect.UpdateProcessing();
        }
        fixture.Press(*fixture.analyser, u"reset");
        EXPECT_EQ(threshold.value, kBefore) << testing::PrintToString(moves);
        // 0.3 is about -20.9 dB, and the curve has to be a level line there.
        for (const YEnvelope::Point& point : fixture.effect.threshold.envelope.points)
            EXPECT_NEAR(point.y, ToDecibels(kBefore), 1e-9) << testing::PrintToString(moves);
    }
}

TEST(Capture, ListensInBypassToo) {
    for (const bool isInstant : {false, true}) {
        EffectEditorFixture fixture;
        // Ordinary playing has 1000 Hz and the bypass 3000 Hz, so the place of the peak tells
        // which of the two the capture heard.
        fixture.sound.Play(EffectFixture::Sine(1000, 0.1), 48000);
        std::vector<float> tone(4800);
        std::ranges::generate(tone, [i = 0, sine = EffectFixture::Sine(3000, 0.1)]() mutable { return sine(i++); });
        const std::array<const float*, 16> channels{tone.data(), tone.data()};
        std::function<void()> play = [&] {
            fixture.effect.ProcessBypassed(channels.data(), channels.data(), static_cast<int>(tone.size()));
            if (fixture.effect.GetFramesToCapture() > 0)
                fixture.desktop.user.WhenIdle(play);
        };
        // With Ctrl the sound must have been heard before the press, hence ten blocks, 48000
        // samples, in advance. No frames are wanted yet, so play does not line itself up.
        if (isInstant) {
            for (int block = 0; block < 10; block++)
                play();
            fixture.desktop.user.KeyDown(native::kControlKey);
        } else {
            fixture.desktop.user.WhenIdle(play);
        }
        fixture.Press(*fixture.analyser, u"capturethreshold");
        const auto& points = fixture.effect.threshold.envelope.points;
        const auto highest = std::ranges::max_element(points, {}, &YEnvelope::Point::y);
        EXPECT_NEAR(std::pow(10, highest->x), 3000, 60) << isInstant;
    }
}

TEST(Capture, AsksForPlaybackAndChangesNothing) {
    for (const bool isInstant : {false, true})
        for (const bool hostSendsSilence : {false, true}) {
            EffectEditorFixture fixture;
            const YEnvelope before = fixture.effect.threshold.envelope;
            fixture.effect.InitProcessing(2, EffectFixture::kSampleRate);
            fixture.effect.UpdateProcessing();
            const auto silence = [](int) { return 0.0f; };
            // With Ctrl the capture looks at what came before, and nothing did. Without it the
            // host either sends silence or sends no blocks at all.
            if (isInstant)
                fixture.desktop.user.KeyDown(native::kControlKey);
            else if (hostSendsSilence)
                fixture.desktop.user.WhenIdle([&] { fixture.sound.GoOn(silence, 96000); });
            YString text;
            // The window on top is at first the one that waits for sound. Until the notice with
            // the caption Error takes its place, the clock goes on by 50 ms a turn.
            std::function<void()> answer = [&] {
                if (YControl* box = FindMessage(fixture.desktop); box->GetCaption() == u"Error") {
                    box->CloseAll();
                    text = u"told";
                } else {
                    fixture.desktop.user.Advance(50);
                    fixture.desktop.user.WhenIdle(answer);
                }
            };
            fixture.desktop.user.WhenIdle(answer);
            const int64_t start = fixture.desktop.system.GetTimeMs();
            fixture.Press(*fixture.analyser, u"capturethreshold");
            EXPECT_EQ(text, u"told");
            // With no blocks at all it is the clock that ends the wait: 10 seconds, some 200 turns
            // of 50 ms.
            if (!isInstant && !hostSendsSilence) {
                EXPECT_NEAR(static_cast<double>(fixture.desktop.system.GetTimeMs() - start), 10'000, 500);
            }
            EXPECT_EQ(fixture.effect.threshold.envelope, before);
            EXPECT_EQ(fixture.effect.GetFramesToCapture(), 0);
            EXPECT_FALSE(fixture.effect.showThreshold);
        }
}

// The host goes on, and closes the editor while the window waits for a sound.
TEST(Capture, EndsWithTheEditor) {
    EffectEditorFixture fixture;
    fixture.effect.InitProcessing(2, EffectFixture::kSampleRate);
    fixture.window.SetNativeParent(fixture.desktop.user.MakeHostWindow({600, 300, 1400, 1100}));
    bool hasEnded = false;
    // The press does not return until the capture is over, so it is posted and runs within
    // RunTurn, which gives control back here while the press still waits.
    YEvent<YOnNotifyParams> click;
    click.AddHandler(&fixture.window, [&](const YOnNotifyParams&) {
        fixture.Press(*fixture.analyser, u"capturethreshold");
        hasEnded = true;
    });
    click.Post(YGlobalEventProcessor());
    fixture.desktop.system.RunTurn();
    EXPECT_EQ(fixture.effect.GetFramesToCapture(), 64);
    EXPECT_FALSE(hasEnded);

    const native::HostCall call(fixture.desktop.system.GetDesktop());
    fixture.desktop.system.EndDialogs(fixture.window);
    // The press has returned by the time EndDialogs does, and its waiting window is gone.
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(fixture.effect.GetFramesToCapture(), 0);
    EXPECT_EQ(fixture.desktop.windows.GetWindows().size(), 1u);
}

TEST(AdvancedSettings, LetDrawOnlyTheShapesThatAreCustom) {
    using Shape = YDynamicsProcessorFollower::Shape;
    EffectEditorFixture fixture;
    const struct {
        Shape attack, release;
    } cases[] = {{Shape::Fast, Shape::Custom}, {Shape::CustomLogarithmic, Shape::Extreme}};
    for (const auto& [attack, release] : cases) {
        fixture.effect.attackShape = attack;
        fixture.effect.releaseShape = release;
        const QuellformAudioEffectPlugin::YAdvancedSettingsWindow settings(fixture.effect, fixture.window);
        for (const auto& [name, shape] : {std::pair(YString(u"AttackShape"), attack), {u"ReleaseShape", release}}) {
            const auto found = std::ranges::find_if(
                settings.GetChildren(), [&name = name](const auto& child) { return child->GetName() == name; });
            ASSERT_NE(found, settings.GetChildren().end());
            // Relies on the order of the enumeration: Custom and CustomLogarithmic are in the
            // range from Custom on, Fast and Extreme come before it.
            EXPECT_EQ((*found)->IsEnabled(), shape >= Shape::Custom);
        }
    }
}

TEST(AdvancedSettings, TellTheHostOfADrawnShape) {
    EffectEditorFixture fixture;
    int changes = 0;
    // Captures nothing, so it converts to a plain function pointer, and the counter comes in
    // through context. The comparison adds 1 for Changed and 0 for other notifications.
    const YPluginCallback::Function count = [](void* context, int32_t notification, YPluginNotifyParams*) -> intptr_t {
        *static_cast<int*>(context) += notification == static_cast<int32_t>(YPluginNotification::Changed);
        return 0;
    };
    fixture.effect.Dispatch(YPluginOpcode::Connect, YPluginNotifyParams(reinterpret_cast<intptr_t>(&changes),
                                                                        reinterpret_cast<intptr_t>(count)));
    const QuellformAudioEffectPlugin::YAdvancedSettingsWindow settings(fixture.effect, fixture.window);
    // The cast passes over children that are not graph editors. Two curves are edited, which makes
    // the two changes expected.
    for (const auto& child : settings.GetChildren())
        if (auto* editor = dynamic_cast<YGraphEditor*>(child.get()))
            static_cast<YEnvelopeGraph*>(editor->GetGraphs().front())->Edit(*editor, [](YEnvelope& curve) {
                curve.points.front().y = 0.25;
                return true;
            });
    fixture.desktop.Pump();
    EXPECT_EQ(changes, 2);
}

// On the scale of decibels a line comes close to silence while one of its ends is still loud.
TEST(ShapeEditor, PullsALineToSilenceWithoutALeap) {
    EffectEditorFixture fixture;
    YEnvelope& curve = fixture.effect.customShape.envelope;
    fixture.effect.customShapeOn = true;
    curve.points = {{}, {.x = 0.1, .y = 0.1}, {.x = 1, .y = 0.5}};
    fixture.effect.GetParameter(P::ShapeMode).SetValue(2);
    fixture.Tick();
    const auto& shape = static_cast<const YEnvelopeGraph&>(*fixture.shape->GetGraphs().front());
    float value;
    // Where the line stands at x = 0.4: log 4 / log 10 is 0.6 of the way, and 0.1 times 5 to the
    // power of 0.6 is about 0.26.
    shape.makeLine(curve)({&value, 1}, 0.4, 1);
    const auto placeOf = [&](double y) {
        const YGraphMapping& mapping = shape.GetMapping();
        return fixture.shape->GetScreenOrigin() + YPoint{static_cast<int>(std::lround(mapping.ToPixelX(0.4))),
                                                         static_cast<int>(std::lround(mapping.ToPixelY(y)))};
    };
    YPoint place = placeOf(value);
    fixture.desktop.user.MoveTo({place.x, place.y});
    fixture.desktop.user.Press();
    // Goes down 3 pixels at a time, to beyond the place of silence. last holds the end's value
    // from the step before, so a leap of more than 0.05 between two steps fails.
    for (double last = 0.5; place.y < placeOf(0).y + 9; last = curve.points[2].y) {
        place.y += 3;
        fixture.desktop.user.MoveTo({place.x, place.y});
        fixture.desktop.Pump();
        EXPECT_NEAR(curve.points[2].y, last, 0.05) << place.y;
    }
    fixture.desktop.user.Release();
    EXPECT_EQ(curve.points[1].y, 0);
}
