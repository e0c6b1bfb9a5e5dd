/*
 * Measures editor windows under long names, large scales and hosts that grant a new size late or
 * not at all, and checks where dialogs reopen. The recording host only keeps the last size asked
 * for, so each test decides whether and when to pass it to SetSize. Scales are applied to the
 * style directly, without the menu. The reopening tests set a state folder first, since position
 * and size have to outlast the window.
 */
#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/StyledEditor.h"
#include "controls/YScroller.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "lists/YListBox.h"
#include "lists/YStringListBoxItem.h"

namespace {

// Each round adds ten characters, so 30 rounds give a name of 300.
YString RepeatWord(int times) {
    YString text;
    for (int i = 0; i < times; i++)
        text.Append(u"endlessly ");
    return text;
}

struct WindowSizes : testing::Test, StyledEditor {
    // The window opened last is at the end of the list. At least one must be open.
    YControl& GetOpened() { return *Window().GetWindowRecord().owned.back(); }
    // Invalidates first, so that the size is computed from the present names and not taken from an
    // earlier measurement.
    int MeasureWidth(YControl& window) {
        window.InvalidateMinimalSizes();
        return window.GetMinimalSize().width;
    }
    // The style takes the scale, then reloads its definition, and only then is the editor rebuilt
    // from it. Controls found before this call should be looked up again.
    void ShowAtScale(double scale) {
        YXMLItem look;
        look.SetAttributeDouble(u"ResizeX", scale);
        look.SetAttributeDouble(u"ResizeY", scale);
        YStyle& style = windows.GetDefaultStyle();
        style.ApplyConfiguration(look);
        style.LoadDefinition(windows);
        dynamic_cast<YAudioPlugin::YEditor&>(Window()).RecreateEditor();
        Tick();
    }
    void NameMultiParameters(const YString& name) {
        for (int i = 0; i < YMultiParameters::kCount; i++)
            plugin.multiParameters[i].Edit(
                [&](YMultiParameterSettings& settings) { settings.name = settings.targets[0].name = name; });
        // Edits alone do not stand for a loaded state; raising this tells listeners to read the
        // names anew.
        plugin.stateLoads.Raise();
        Tick();
    }
};

}  // namespace

TEST_F(WindowSizes, LongNamesWidenNoWindow) {
    const int editor = MeasureWidth(Window());
    YShowMultiParameterEditor(Window(), plugin, 0);
    const int multiParameter = MeasureWidth(GetOpened());
    NameMultiParameters(RepeatWord(30));
    EXPECT_EQ(MeasureWidth(Window()), editor);
    EXPECT_EQ(MeasureWidth(GetOpened()), multiParameter);
}

// On a desktop of 1920 x 1040, of which the host's title and tools take some.
TEST_F(WindowSizes, NothingIsOutOfReachAtALargeScale) {
    // 40 less in height than the desktop, for what the host itself shows.
    constexpr YSize kRoom{1920, 1000};
    for (const double scale : {1.0, 1.5, 2.0}) {
        ShowAtScale(scale);
        // Taking the request also clears it, so the next scale starts without a leftover. With no
        // request the width is 0 and the editor keeps its size.
        const YSize size = std::exchange(host.size, {});
        if (size.width > 0)
            plugin.GetEditor()->SetSize({size.width, size.height});
        EXPECT_EQ(Window().GetSize(), Window().GetSize().Limited(kRoom)) << scale;

        auto& panels = dynamic_cast<YScroller&>(*FindControl(Window(), u"PluginParametersContainer"));
        // At scale 1 everything fits; above that the panels must scroll, and their last one must
        // be reachable to its lower edge.
        EXPECT_EQ(panels.GetBar(YAxis::Y).IsVisible(), scale > 1);
        YControl& last = *FindControl(panels, u"MultiParameters");
        panels.ScrollIntoView(last);
        const int bottom = last.GetWindowPosition().y + last.GetSize().height;
        EXPECT_LE(bottom, panels.GetWindowPosition().y + panels.GetSize().height) << scale;

        YShowControllerEditor(Window(), plugin);
        YShowMultiParameterEditor(Window(), plugin, 0);
        for (const YControl* beside : Window().GetWindowRecord().owned)
            EXPECT_EQ(beside->GetSize(), beside->GetSize().Limited({1920, 1040})) << beside->GetName() << scale;
    }
}

TEST_F(WindowSizes, TheEditorFitsAHostThatRefusesAnotherSize) {
    const YSize room = Window().GetSize();
    ShowAtScale(1.5);
    // Makes sure that the scaled editor really wants more than the host gives; otherwise the
    // checks below would prove nothing.
    EXPECT_GT(Window().GetMinimalSize().width, room.width);
    // The request in host.size is never granted here, which is how the host refuses. The editor
    // has to fit itself into the old room.
    for (int i = 0; i < 10; i++)
        Tick();
    constexpr int kRounding = 2;
    EXPECT_NEAR(Window().GetSize().width, room.width, kRounding);
    EXPECT_NEAR(Window().GetSize().height, room.height, kRounding);
}

TEST_F(WindowSizes, NoScrollBarsStayWhenAHostAnswersLate) {
    ShowAtScale(1.2);
    // Enough turns for the editor to settle in the old size before the answer arrives.
    for (int i = 0; i < 12; i++)
        Tick();
    const YSize wanted = std::exchange(host.size, {});
    ASSERT_GT(wanted.width, 0);
    plugin.GetEditor()->SetSize({wanted.width, wanted.height});
    const auto& panels = dynamic_cast<YScroller&>(*FindControl(Window(), u"PluginParametersContainer"));
    for (const YAxis axis : {YAxis::X, YAxis::Y})
        EXPECT_FALSE(panels.GetBar(axis).IsVisible());
    EXPECT_EQ(Window().GetSize(), wanted);
    // The exchange above has emptied host.size, so any width here would be a second request.
    EXPECT_EQ(host.size.width, 0) << "nothing more is asked for";
}

TEST_F(WindowSizes, TheMIDISettingsOpenAsTheyWereClosed) {
    windows.stateFolder = YGetModuleInstance().GetModuleDataPath();
    YSize size;
    // The first round stores a window made 100 wider; the second must open with that size before
    // it is widened again.
    for (int i = 0; i < 2; i++) {
        YShowControllerEditor(Window(), plugin);
        if (i > 0) {
            EXPECT_EQ(GetOpened().GetSize(), size);
        }
        GetOpened().SetWindowRect((GetOpened().GetSize() + YSize{100, 0}).ToRect());
        // Read back instead of computed, as the window may not take exactly what it is given.
        size = GetOpened().GetSize();
        GetOpened().CloseAll();
        Tick();
    }
}

// Hosts hide their window before they close the editor in it, or even destroy it.
TEST_F(WindowSizes, TheMIDISettingsOpenOverTheEditorHoweverItsHostLeavesIt) {
    windows.stateFolder = YGetModuleInstance().GetModuleDataPath();
    std::uintptr_t hostWindow = 0;
    const auto open = [&](YPoint editor) {
        hostWindow = user->MakeHostWindow({editor.x, editor.y, editor.x + 1000, editor.y + 700});
        plugin.GetEditor()->AttachTo(hostWindow);
        Tick();
        YShowControllerEditor(Window(), plugin);
        // The distance from the editor, not the place on the screen, is what has to be remembered.
        return GetOpened().GetPosition() - editor;
    };
    open({100, 20});
    // 130 - 100 and 60 - 20 give the distance (30, 40). Over an editor at (400, 120) the window
    // must therefore open at (430, 160).
    GetOpened().SetWindowPosition({130, 60});
    const std::function<void()> cases[] = {[&] { user->ShowHost(hostWindow, false); },
                                           [&] { user->DestroyHost(hostWindow); }};
    // The host window goes first and the editor after it, so the distance can't depend on a host
    // window that is still shown. The lambdas hold hostWindow by reference and so act on the
    // latest one.
    for (const auto& leave : cases) {
        Tick();
        leave();
        Tick();
        plugin.DestroyEditor();
        plugin.CreateEditor();
        EXPECT_EQ(open({400, 120}), (YPoint{30, 40}));
    }
}

TEST_F(WindowSizes, ANewMultiparameterNamesWhatItWouldMove) {
    YShowMultiParameterEditor(Window(), plugin, 0);
    const YString name = plugin.GetParameterID(0);
    EXPECT_FALSE(name.IsEmpty());
    auto& list = dynamic_cast<YListBoxT<YStringListBoxItem>&>(*FindControl(GetOpened(), u"List"));
    EXPECT_EQ(list.GetItemAt(0).text, name);
    EXPECT_EQ(dynamic_cast<YButton&>(*FindControl(GetOpened(), u"Parameter")).GetContent()->GetText(), name);
}
