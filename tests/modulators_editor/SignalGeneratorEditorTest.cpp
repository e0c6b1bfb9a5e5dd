/*
 * Drives the generator's editor on a simulated desktop, with mouse input, button clicks and
 * passing time, and checks the generator's settings, its cycle, the reported edits and the open
 * windows. GeneratorDesktop ties this together: it puts the editor into a window, records each
 * edit the generator reports and offers helpers that find controls by name. Work is done when the
 * desktop is pumped, so the helpers pump after they act, and a test that uses the simulated mouse
 * directly has to pump or wait before it looks at the result. Actions that depend on time, such as
 * the menu after a click, need Wait.
 */
#include "modulators/editor/YSignalGeneratorEditor.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

#include "controls/YControlValue.h"
#include "controls/YEdit.h"
#include "controls/YLayoutLoader.h"
#include "controls/YTracker.h"
#include "gui/TestDesktop.h"
#include "io/YMemoryStream.h"
#include "lists/YMenu.h"
#include "presets/editor/YPresetButtons.h"
#include "support/TestHome.h"

namespace {

// Searches depth first and takes the first child that has both the name and the type, so a control
// of another type with the same name is passed over. The parent itself is not tested. The result
// is null if nothing fits, and the helpers below use it unchecked, so they need names that exist.
template <class Control = YControl>
Control* Find(const YControl& parent, const YString& name) {
    for (const auto& child : parent.GetChildren()) {
        if (auto* control = dynamic_cast<Control*>(child.get()); control && child->GetName() == name)
            return control;
        if (Control* found = Find<Control>(*child, name))
            return found;
    }
    return nullptr;
}

// Without a generator the editor works on one of its own; GetGenerator gives the one in use in
// both cases. The edits are recorded as pairs of kind and index in the order in which they are
// reported.
struct GeneratorDesktop : TestDesktop {
    explicit GeneratorDesktop(YSignalGenerator* generator = nullptr)
        : editor(window.AddChild<YSignalGeneratorEditor>(u"editor", generator)) {
        editor.GetGenerator().onEdited.AddHandler(
            &window, [this](const YOnSignalEditParams& edit) { edits.emplace_back(edit.kind, edit.index); });
        window.SetWindowRect(YRect::At({100, 50}, 700, 400));
        window.SetClientControl(&editor);
        window.Open();
    }
    // Runs what is still waiting while the window, the editor and the list of edits exist; the
    // members are destroyed after this body.
    ~GeneratorDesktop() { Pump(); }

    // The first Pump handles the input that is still waiting, so that any delay it starts begins
    // before the time moves on. The second one handles what has become due.
    void Wait(int milliseconds) {
        Pump();
        user.Advance(milliseconds);
        Pump();
    }
    template <class Control = YControl>
    Control& Get(const YString& name) {
        return *Find<Control>(editor, name);
    }
    void Press(const YControl& parent, const YString& name) {
        Find<YButton>(parent, name)->Click({});
        Pump();
    }
    void PressEdit(int index) {  // both buttons have one name
        int count = 0;
        // The count goes up just for children with the right name, because && stops before it for
        // the others. Index 0 opens the editor of the drawn shape and index 1 the one of the
        // steps.
        for (const auto& child : Get(u"Trackers").GetChildren())
            if (child->GetName() == u"edit" && count++ == index)
                static_cast<YButton&>(*child).Click({});
        Pump();
    }
    // The position is the normalized one and not the value in the control's own unit: for the
    // shape, 1 means 15.
    void Set(const YControl& parent, const YString& name, double position) {
        Find<YControlValue>(parent, name)->SetNormalized(position);
        Pump();
    }
    // Hidden windows can be in the list too, so the name alone is not enough. The exception fails
    // the test with the missing name, where a null reference would crash it.
    YControl& GetOpened(const YString& name) {
        for (YControl* opened : windows.GetWindows())
            if (opened->GetName() == name && opened->IsWindowVisible())
                return *opened;
        throw std::runtime_error("not open: " + name.ToUtf8());
    }
    // Counts the test's own window as well, so 1 means that nothing else is open.
    int CountOpen() {
        return static_cast<int>(std::ranges::count_if(windows.GetWindows(), &YControl::IsWindowVisible));
    }

    YSignalSettings& settings() { return editor.GetGenerator().settings; }
    double GetPhase() { return settings().operations.phase; }

    // Must stay before the editor, which is a reference to a child that the constructor adds to
    // this window.
    TestWindow window;
    YSignalGeneratorEditor& editor;
    std::vector<std::pair<YSignalEdit, int>> edits;
};

void LoadLayout(YControl& window, std::string_view document) {
    YMemoryStream stream(std::as_bytes(std::span(document)));
    YXMLItem element;
    element.Load(stream);
    YLayoutLoader::Load(window, element);
}

}  // namespace

TEST(SignalGeneratorEditor, StandsInLayoutsThatNameAShape) {
    // Has to come before the layout is loaded, since the loader must know the element by then.
    YRegisterModulatorControls();
    TestDesktop desktop;
    TestWindow window;
    LoadLayout(window, R"(<window><signalgeneratoreditor id="lfo" type="full SAW"/></window>)");
    auto* editor = Find<YSignalGeneratorEditor>(window, u"lfo");
    ASSERT_TRUE(editor);
    EXPECT_EQ(editor->GetGenerator().settings.shape, 13);
    EXPECT_NEAR(editor->GetGenerator().GetValue(0.25), 0.5, 0.001);
    try {
        LoadLayout(window, R"(<window><signalgeneratoreditor type="wave"/></window>)");
        // Reached just when the unknown shape name was accepted without an exception.
        FAIL();
    } catch (const YException& failure) {
        EXPECT_STREQ(failure.what(), "Invalid caption type identifier to parse (wave).");
    }
}

TEST(SignalGeneratorEditor, DrawsAnotherCycleAfterEachChange) {
    GeneratorDesktop desktop;
    std::vector<float> shown;
    // Compares with the cycle of the call before. The values are copied into shown because the
    // span looks into the generator's own cycle, which the next change overwrites. At the first
    // call shown is empty, so any cycle with samples counts as a change.
    const auto expectChange = [&](const char* what) {
        desktop.Pump();
        const std::span<const float> cycle = desktop.editor.GetGenerator().GetCycle();
        EXPECT_FALSE(std::ranges::equal(cycle, shown)) << what;
        shown.assign(cycle.begin(), cycle.end());
    };
    expectChange("start");
    desktop.Click(desktop.Get(u"Viewer"));
    // The menu waits until a second click can no longer follow, so it is not open right after the
    // click.
    desktop.Wait(600);
    auto& menu = dynamic_cast<YMenu&>(desktop.GetOpened(u"SignalTypeMenu"));
    // The mouse works in screen coordinates, while the menu gives the place of its row relative to
    // itself. Row 11 stands for shape 11.
    const YPoint row = menu.GetScreenOrigin() + menu.GetItemRect(11).TopLeft();
    desktop.user.Click({row.x + 5, row.y + 5});
    desktop.Wait(200);
    EXPECT_EQ(desktop.settings().shape, 11);
    expectChange("menu");

    desktop.Press(desktop.editor, u"Advanced");
    YControl& advanced = desktop.GetOpened(u"AdvancedShapeEditor");
    desktop.Set(advanced, u"Skew", 0.9);
    expectChange("skew");
    desktop.Set(advanced, u"5phase", 0.3);
    desktop.Set(advanced, u"5", 0.8);
    expectChange("fifth harmonic");
    // The index of a harmonic counts from the second one, so the fifth has index 5 - 2 = 3. The
    // phase comes before the level because it was set first.
    const std::vector<std::pair<YSignalEdit, int>> told{{YSignalEdit::Shape, 0},
                                                        {YSignalEdit::Transformation, 0},
                                                        {YSignalEdit::ShapeHarmonicPhase, 3},
                                                        {YSignalEdit::ShapeHarmonicLevel, 3}};
    EXPECT_EQ(desktop.edits, told);

    desktop.Set(desktop.editor, u"StepDepth", 1);
    expectChange("steps");
    // Emptied so that the count below holds just the edits of the random steps: eight, with
    // indices up to 7.
    desktop.edits.clear();
    desktop.PressEdit(1);
    YControl& steps = desktop.GetOpened(u"StepSequencerEditor");
    desktop.Press(steps, u"RandomValues");
    expectChange("random steps");
    EXPECT_EQ(desktop.edits.size(), 8u) << "one for each step";
    EXPECT_EQ(desktop.edits.back(), std::pair(YSignalEdit::StepLevel, 7));
    desktop.Press(steps, u"okbutton");

    // Converting leads to harmonics mode and cannot be repeated there: the button is disabled, and
    // the magnitudes take the place of the shape's viewer.
    desktop.Press(desktop.editor, u"Convert");
    EXPECT_FALSE(desktop.Get(u"Convert").IsEnabled());
    EXPECT_TRUE(desktop.Get(u"Magnitudes").IsShowing());
    EXPECT_FALSE(desktop.Get(u"Viewer").IsShowing());
    expectChange("harmonics");
    desktop.Press(desktop.editor, u"Generator");
    YControl& generator = desktop.GetOpened(u"YSignalGeneratorHarmonicsGenerator");
    desktop.Press(generator, u"NewSeed");
    expectChange("seed");
    // Pressed a second time to show that each press picks another seed, not just the first one.
    const int64_t seed = desktop.settings().harmonics.seed;
    desktop.Press(generator, u"NewSeed");
    EXPECT_NE(desktop.settings().harmonics.seed, seed);
    desktop.Set(generator, u"Slope", 0.9);
    expectChange("slope");
    desktop.Set(desktop.editor, u"Count", 0.5);
    expectChange("count");
    EXPECT_EQ(desktop.edits.back().first, YSignalEdit::HarmonicsGenerator);
}

TEST(SignalGeneratorEditor, PutsTheDrawnShapeBackUnlessItIsAccepted) {
    GeneratorDesktop desktop;
    const YEnvelope before = desktop.settings().envelope;
    // Cancel has to come first: it brings back the old envelope, so before is still the right one
    // to compare with in the second round.
    for (const auto* answer : {u"cancelbutton", u"okbutton"}) {
        desktop.PressEdit(0);
        desktop.Wait(200);  // until clicks count again
        YControl& window = desktop.GetOpened(u"signalenvelopeeditor");
        auto& graph = static_cast<YGraphEditor&>(*Find(window, u"Graph"));
        const YPoint place = graph.GetScreenOrigin() + graph.GetPlot().TopLeft() + YPoint{40, 30};
        desktop.user.Click({place.x, place.y});
        desktop.user.Click({place.x, place.y});  // a new point
        desktop.Wait(600);
        // The drawn shape acts at once, before the window is answered, so cancelling has to put
        // something back.
        EXPECT_NE(desktop.settings().envelope, before);
        desktop.Press(window, YString(std::u16string_view(answer)));
        // True on both sides for cancel and false on both sides for OK, so one line checks both
        // answers.
        EXPECT_EQ(desktop.settings().envelope == before, std::u16string_view(answer) == u"cancelbutton");
    }
}

TEST(SignalGeneratorEditor, DragsThePhaseAndOpensTheMenuByAClickAlone) {
    GeneratorDesktop desktop;
    const YControl& viewer = desktop.Get(u"Viewer");
    const YPoint middle = viewer.GetScreenOrigin() + YPoint{viewer.GetSize().width / 2, viewer.GetSize().height / 2};
    // Each move starts from the middle again, so the distances add up: 10 moves by 200 make 2000
    // pixels. The full width stands for a whole cycle, which is why a quarter of it gives a phase
    // of 0.25.
    const auto drag = [&](int distance, int times) {
        desktop.user.MoveTo({middle.x, middle.y});
        desktop.user.Press();
        for (int i = 0; i < times; i++) {
            desktop.Pump();
            desktop.user.MoveTo({middle.x + distance, middle.y});  // it goes back by itself
        }
        desktop.Pump();
        desktop.user.Release();
        desktop.Wait(100);  // the next press is no double click
    };
    drag(viewer.GetContentRect().Width() / 4, 1);
    EXPECT_NEAR(desktop.GetPhase(), 0.25, 0.01);
    EXPECT_NEAR(desktop.editor.GetGenerator().GetValue(0.5), 1, 0.01) << "a sine that starts later";
    // Pulls much farther than needed to show that the phase stops at 1, and then at -1 on the
    // other side.
    drag(200, 10);
    EXPECT_EQ(desktop.GetPhase(), 1);
    drag(-200, 20);
    EXPECT_EQ(desktop.GetPhase(), -1);
    // Waits longer than the menu's delay, or a menu that wrongly opens after a drag would be
    // missed.
    desktop.Wait(600);
    EXPECT_EQ(desktop.CountOpen(), 1) << "no menu after a drag";

    desktop.user.Click({middle.x, middle.y});
    desktop.user.Click({middle.x, middle.y});
    desktop.Wait(600);
    EXPECT_EQ(desktop.GetPhase(), 0);
    EXPECT_EQ(desktop.CountOpen(), 1) << "nor after a double click";
    desktop.user.Turn(120);
    desktop.Pump();
    EXPECT_NEAR(desktop.GetPhase(), 0.01, 1e-9);
    // A press that slips by one pixel still counts as a click. With the next click it makes a
    // double click, which takes the phase from 0.01 back to 0.
    drag(1, 1);
    desktop.user.Click({middle.x, middle.y});
    desktop.Pump();
    EXPECT_EQ(desktop.GetPhase(), 0) << "a hand may tremble while it clicks twice";
    desktop.Wait(600);
    // The press of the drag follows so closely that it could pass for the second half of a double
    // click. It must pull all the same: the phase goes to 0.25 and then 0.5 and is not reset, and
    // the first click opens no menu.
    for (int i = 1; i <= 2; i++) {
        desktop.user.Click({middle.x, middle.y});
        drag(viewer.GetContentRect().Width() / 4, 1);
        EXPECT_NEAR(desktop.GetPhase(), 0.25 * i, 0.01) << "pulled right after a click";
        desktop.Wait(600);
    }
    EXPECT_EQ(desktop.CountOpen(), 1);
    EXPECT_TRUE(std::ranges::all_of(desktop.edits, [](auto& edit) { return edit.first == YSignalEdit::Phase; }));

    desktop.user.Click({middle.x, middle.y});
    desktop.Wait(600);
    // The test's own window and the menu.
    EXPECT_EQ(desktop.CountOpen(), 2);
}

TEST(SignalGeneratorEditor, EndsWithAllItsWindows) {
    const TestHome home;
    // Belongs to the test and is declared before the desktop, so it outlives the editor and can be
    // looked at after the editor is deleted.
    YSignalGenerator generator;
    GeneratorDesktop desktop(&generator);
    desktop.Press(desktop.editor, u"Advanced");
    desktop.Press(desktop.editor, u"Generator");
    YOpenPresetWindow(desktop.editor, generator.presets);
    desktop.PressEdit(1);
    // Copied before the random values are set; closing the windows without an answer has to bring
    // these steps back.
    const YStepArray steps = generator.settings.steps;
    desktop.Press(desktop.GetOpened(u"StepSequencerEditor"), u"RandomValues");
    desktop.PressEdit(0);
    desktop.Click(desktop.Get(u"Viewer"));
    desktop.Pump();
    EXPECT_GE(desktop.CountOpen(), 5);
    desktop.window.CloseAll();
    desktop.window.DeleteChild(desktop.editor);
    // The click on the viewer has started the menu's delay, and the editor was deleted before it
    // ended. The time now passes to show that no menu opens for an editor that is gone.
    desktop.Wait(600);
    EXPECT_EQ(desktop.windows.GetWindows().size(), 1u);
    EXPECT_EQ(generator.settings.steps, steps) << "nobody has accepted the new ones";
}

TEST(SignalGeneratorEditor, OpensItsWindowWhenTheStoredSoundIsGone) {
    const TestFolder folder;
    // Four letters are just the start of a header, so this file exists but cannot be read as a
    // sound, unlike the missing one.
    folder.WriteFile("broken.wav", "RIFF");
    for (const char* name : {"missing.wav", "broken.wav"}) {
        GeneratorDesktop desktop;
        desktop.settings().harmonics.sampleFilePath = YString(folder / name);
        desktop.Press(desktop.editor, u"Generator");
        const auto& log = *Find<YEdit>(desktop.GetOpened(u"YSignalGeneratorHarmonicsGenerator"), u"Log");
        EXPECT_TRUE(log.IsShowing());
        EXPECT_FALSE(log.GetText().IsEmpty()) << name;
    }
}

TEST(SignalGeneratorEditor, ShowsTheStoredSoundAndAnalysesItWhereTheMarkStands) {
    constexpr int kSecond = 44100, kFrames = 3 * kSecond;
    // Copies the lowest bytes of the value as they lie in memory. A WAV file wants the low byte
    // first, so this needs a little-endian machine.
    const auto number = [](uint32_t value, int bytes) { return std::string(reinterpret_cast<char*>(&value), bytes); };
    std::string samples;
    // 44100 / 100 gives a pitch of 441 and 44100 / 200 one of 220.5. The tone changes at two
    // thirds of the sound, so position 0.05 lies in the first and 0.75 in the second.
    for (int i = 0; i < kFrames; i++) {  // two seconds of one tone, then a lower one
        const double level = 0.9 * std::sin(2 * std::numbers::pi * i / (i < 2 * kSecond ? 100 : 200));
        // The cast to an unsigned type keeps the bits of negative samples, which are stored as
        // signed 16-bit numbers.
        samples += number(static_cast<uint16_t>(std::lround(level * 32767)), 2);
    }
    const TestFolder folder;
    const auto write = [&](const char* name) {
        // The 36 bytes are what follows the size field besides the samples: 4 for WAVE, 8 + 16 for
        // the format chunk and 8 for the head of the data chunk. 88200 is 44100 frames of 2 bytes
        // each. The sizes come from samples at the time of the call, so the shorter file below
        // gets a fitting header.
        folder.WriteFile(name, "RIFF" + number(samples.size() + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
                                   number(1, 2) + number(44100, 4) + number(88200, 4) + number(2, 2) + number(16, 2) +
                                   "data" + number(samples.size(), 4) + samples);
    };
    write("tone.wav");
    GeneratorDesktop desktop;
    YSignalHarmonics& harmonics = desktop.settings().harmonics;
    // A copy, since opening the window must load the sound without analysing it into new
    // magnitudes.
    const auto magnitudes = harmonics.magnitudes;
    harmonics.sampleFilePath = YString(folder / "tone.wav");
    desktop.Press(desktop.editor, u"Generator");
    ASSERT_TRUE(harmonics.sample);
    EXPECT_EQ(harmonics.sample->GetLength(), kFrames);
    EXPECT_EQ(harmonics.magnitudes, magnitudes) << "looking changes nothing";

    auto& graph = *Find<YGraphEditor>(desktop.GetOpened(u"YSignalGeneratorHarmonicsGenerator"), u"Sample");
    const YRect plot = graph.GetPlot().MovedBy(graph.GetScreenOrigin());
    const auto placeOf = [&](double position) {
        return native::Point{plot.left + static_cast<int>(position * plot.Width()), plot.top + 20};
    };
    // The press has to hit the mark where it stands now, or the moves that follow would not drag
    // it.
    desktop.user.MoveTo(placeOf(harmonics.samplePosition));
    desktop.user.Press();
    desktop.Pump();
    for (const auto& [position, message] :
         {std::pair(0.05, u"Detected pitch 441.0"), {0.75, u"Detected pitch 220.5"}}) {
        desktop.user.MoveTo(placeOf(position));
        desktop.Pump();
        EXPECT_NEAR(harmonics.samplePosition, position, 0.02);
        EXPECT_GE(harmonics.message.FindNoCase(message), 0) << harmonics.message;
    }
    desktop.user.Release();
    EXPECT_GT(harmonics.magnitudes[0], 0.99f);
    EXPECT_LT(harmonics.magnitudes[1], 0.2f);

    // Each sample takes 2 bytes, so this leaves 44100 of them, one second.
    samples.resize(kSecond * 2);
    write("short.wav");
    YXMLItem preset(u"preset");
    desktop.editor.GetGenerator().StorePresetSettings(preset);
    // Just the path in the stored preset is changed. The length afterwards tells the two sounds
    // apart: 3 seconds would mean that the old one stayed.
    preset.GetOrAddSubItem(u"Harmonics").SetAttribute(u"SampleFilePath", YString(folder / "short.wav"));
    desktop.editor.GetGenerator().presets.LoadPreset(preset);
    desktop.Pump();
    ASSERT_TRUE(harmonics.sample);
    EXPECT_EQ(harmonics.sample->GetLength(), kSecond) << "the preset's own sound";
    EXPECT_TRUE(harmonics.message.IsEmpty()) << harmonics.message;
}

TEST(SignalGeneratorEditor, KeepsOnlyAGeneratorOfItsOwnWithTheWindow) {
    YSignalGenerator given;
    // Shape goes to 15, is saved, goes to 0 and is restored. The editor's own generator returns to
    // 15, while a given one stays at 0 because its settings are not part of the window's state.
    for (YSignalGenerator* generator : {&given, static_cast<YSignalGenerator*>(nullptr)}) {
        GeneratorDesktop desktop(generator);
        desktop.Set(desktop.editor, u"Shape", 1);
        YXMLItem state(u"state");
        desktop.window.SaveState(state);
        desktop.Set(desktop.editor, u"Shape", 0);
        desktop.window.RestoreState(state);
        EXPECT_EQ(desktop.settings().shape, generator ? 0 : 15);
    }
}
