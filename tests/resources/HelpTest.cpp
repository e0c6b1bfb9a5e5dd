/*
 * Checks the help of the editor's controls, both as pages opened with F1 and as an HTML manual
 * with pictures. GetHelpPages scans a window on a grid, and FindSilentControls keeps the controls
 * whose page lacks any sign of a description. Tests that need input send it through `editor.user`
 * and call Tick before they look at the outcome. What is written to disk is read back from a test
 * folder or found by listing the manual folder before and after.
 */
#include <gmock/gmock.h>

#include <map>
#include <regex>

#include "adapter/editor/NoteWindow.h"
#include "adapter/editor/SettingsWindow.h"
#include "adapter/editor/SurroundSettingsWindow.h"
#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/StyledEditor.h"
#include "controls/YHelpPage.h"
#include "controls/YManual.h"
#include "effect/editor/YAdvancedSettingsWindow.h"
#include "graphs/editor/YStepSequencerEditor.h"
#include "lists/YFileDialog.h"
#include "presets/editor/YPresetButtons.h"
#include "support/TestFolder.h"
#include "windows/YColorSelectButton.h"
#include "windows/YTexturedStyleConfiguration.h"

namespace {

// Asks everywhere as F1 does.
std::map<const YControl*, YString> GetHelpPages(YControl& window) {
    // A window 10 pixels wide is asked at x = 0, 4 and 8. A control less than 4 pixels wide or
    // high can fall between the points and is then missing from the result.
    constexpr int kStep = 4;
    std::map<const YControl*, YString> pages;
    const YSize size = window.GetSize();
    for (int y = 0; y < size.height; y += kStep)
        for (int x = 0; x < size.width; x += kStep) {
            YControl& control = window.FindDeepestChildAt({x, y});
            // Many points hit the same control, so its page is made only at the first of them.
            if (!pages.contains(&control))
                pages[&control] = YGetHelpPage(control);
        }
    return pages;
}

// Those that say nothing about themselves.
std::set<std::string> FindSilentControls(YControl& window) {
    // Name paths go into a set so that a failed expectation prints which controls are silent. Two
    // controls with the same path show up as one.
    std::set<std::string> silent;
    for (const auto& [control, page] : GetHelpPages(window)) {
        // One of these texts is enough for a page to count as telling something. The search
        // ignores case and gives a negative number when nothing is found.
        const std::u16string_view told[] = {u"<name>", u"Zoomer", u"Edit information about the multiparameter"};
        if (std::ranges::none_of(told, [&](auto text) { return page.FindNoCase(YString(text)) >= 0; }))
            silent.insert(control->GetNamePath().ToUtf8());
    }
    return silent;
}

// A picture with fewer than two different pixel values is blank, which includes one without
// pixels. The bit_cast compiles only while a pixel is exactly as large as uint32_t.
bool IsBlank(const YBitmap& picture) {
    std::set<uint32_t> colors;
    for (int y = 0; y < picture.GetHeight(); y++)
        for (int x = 0; x < picture.GetWidth(); x++)
            colors.insert(std::bit_cast<uint32_t>(picture.GetRow(y)[x]));
    return colors.size() < 2;
}

// The search goes on one character after the last hit, so overlapping hits count too: "aa" stands
// twice in "aaa".
int Count(const std::string& text, const std::string& part) {
    int count = 0;
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1))
        count++;
    return count;
}

// A missing folder gives an empty set, where directory_iterator would throw. So the folder may be
// listed before anything has been written to it.
std::set<std::string> ListFiles(const YString& folder) {
    std::set<std::string> names;
    if (std::filesystem::exists(folder.ToUtf8()))
        for (const auto& file : std::filesystem::directory_iterator(folder.ToUtf8()))
            names.insert(file.path().filename().string());
    return names;
}

// Presses or releases the three keys together. A call with true needs a later one with false, or
// the keys remain down for the input that follows.
void HoldWriterKeys(native::MemoryBackend& user, bool isDown) {
    for (const int key : {native::kControlKey, native::kAltKey, native::kShiftKey})
        isDown ? user.KeyDown(key) : user.KeyUp(key);
}

// With the keys that make it a tool for writers.
void ClickQuestionMark(StyledEditor& editor, native::Button button) {
    // Three pixels in from the corner, so that the click lands inside the button and not on its
    // edge.
    const YPoint place = FindControl(editor.Window(), u"help")->GetScreenOrigin() + YPoint{3, 3};
    editor.user->Advance(150);  // else it would belong to a dialog that has just closed
    HoldWriterKeys(*editor.user, true);
    editor.user->Click({place.x, place.y}, button);
    // This Tick runs while the keys are still down, the second one after their release.
    editor.Tick();
    HoldWriterKeys(*editor.user, false);
    editor.Tick();
}

}  // namespace

TEST(Help, IsThereForEverythingInTheEditor) {
    // Two editions in three modes make six editors, each built afresh.
    for (const YEdition* edition : {&kFullEdition, &kReducedEdition})
        for (const YEditorMode mode : {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons}) {
            StyledEditor editor(*edition, mode);
            EXPECT_THAT(FindSilentControls(editor.Window()), testing::IsEmpty())
                << edition->productName << ", " << YEnumName(mode);
        }
}

TEST(Help, IsThereForEverythingInTheWindowsBesideTheEditor) {
    StyledEditor editor;
    YShowSettingsWindow(editor.Window(), editor.plugin);
    YShowControllerEditor(editor.Window(), editor.plugin);
    YShowMultiParameterEditor(editor.Window(), editor.plugin, 0);
    YOpenPresetWindow(editor.Window(), editor.plugin.presetManager);
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(editor.plugin.GetEffect());
    // These windows are local objects declared after `editor`, so they are destroyed before it,
    // the last one first. They must not outlive the editor window and plugin they were given.
    QuellformAudioEffectPlugin::YAdvancedSettingsWindow shapes(effect, editor.Window());
    YTexturedStyleConfiguration style(&editor.Window(), static_cast<YTexturedStyle&>(editor.windows.GetDefaultStyle()));
    YFileDialog files(&editor.Window(), u"files", YFileDialog::Mode::Save, u"Save", {});
    YStepArray someSteps{.count = 8};
    YStepSequencerEditor steps(&editor.Window(), u"steps", u"Steps", someSteps);
    SurroundSettingsWindow surround(editor.Window(), editor.plugin);
    NoteWindow note(editor.Window(), kMaker);
    for (YWindow* dialog : std::initializer_list<YWindow*>{&shapes, &style, &files, &steps, &surround, &note})
        dialog->ShowModeless();
    static_cast<YColorSelectButton*>(FindControl(style, u"maincoloreditor0"))->Click({});
    editor.Tick();
    const std::vector<YControl*> windows = editor.windows.GetWindows();
    // The editor, four windows opened by functions, six shown in the loop and one from the click
    // on the colour button: 1 + 4 + 6 + 1 = 12. A window added above changes this number.
    EXPECT_EQ(windows.size(), 12);
    for (YControl* window : windows)
        EXPECT_THAT(FindSilentControls(*window), testing::IsEmpty()) << window->GetName();
}

TEST(Help, RefersOnlyToWhatItsEditionShows) {
    StyledEditor editor(kReducedEdition);
    std::map<std::string, bool> isShown;  // by the names of parameters
    for (const YParameterInfo& record : editor.plugin.GetEffect().GetDescription().parameters)
        isShown[record.name.ToUtf8()] |= !record.hidden;
    // The subscript leaves an entry for this name, so the loops below have at least one reference
    // to look for.
    EXPECT_FALSE(isShown["Quality"]);
    for (const auto& [control, page] : GetHelpPages(editor.Window()))
        for (const auto& [name, shown] : isShown)
            EXPECT_TRUE(shown || page.FindNoCase(YString("<reference>" + name + "</reference>")) < 0)
                << control->GetNamePath().ToUtf8() << " speaks of " << name;
}

TEST(Help, OpensWhileTheHostGoesOn) {
    StyledEditor editor;
    // Asking is not free of effects: each call runs a Tick, which lets the key sent just before
    // take effect. Without a blocking dialog the pointer is null and the answer is false.
    const auto isOpen = [&] {
        editor.Tick();  // comes back to the host with the page open
        const YControl* page = editor.Window().FindBlockingDialog();
        return page && page->GetName() == u"help";
    };
    const YPoint place = FindControl(editor.Window(), u"ratio1")->GetScreenOrigin() + YPoint{3, 3};
    editor.user->MoveTo({place.x, place.y});
    editor.Tick();
    // F1 arrives by two ways in this test. Here the host hands it to OnKey, whose true says that
    // the plugin has used it; further down it comes from the keyboard and must not show up among
    // the keys passed to the host.
    EXPECT_TRUE(editor.plugin.GetEditor()->OnKey(true, native::kF1, 0)) << "given by the host";
    EXPECT_TRUE(isOpen());
    editor.user->Key(native::kEscape);
    EXPECT_FALSE(isOpen());
    editor.user->Key(native::kF1);
    EXPECT_TRUE(isOpen());
    EXPECT_THAT(editor.user->KeysOfHost(), testing::Not(testing::Contains(native::kF1)));

    // The page opened by the second F1 is still there, so this also checks that destroying the
    // editor takes an open dialog with it.
    editor.plugin.DestroyEditor();
    EXPECT_TRUE(editor.windows.GetWindows().empty());
}

TEST(Help, OfTheWholeEditorIsAPageWithPictures) {
    StyledEditor editor;
    editor.plugin.multiParameters[0].Edit([](YMultiParameterSettings& settings) {
        // Both texts carry markup, and the quote with the bracket in the second would end an
        // attribute. The counts at the end expect none of it to reach the page as tags.
        settings.name = u"<script>run()</script>";
        settings.info = u"<name><script>run()</script></name> \"><img src=x onerror=run()>";
    });
    editor.plugin.stateLoads.Raise();
    editor.Tick();
    const TestFolder folder;
    YWriteManual(editor.Window(), YString(folder / "Page.htm"));
    const std::string page = folder.ReadFile("Page.htm");

    const std::regex source("src=\"([^\"]*)\"");
    // Group 1 is the path between the quotes, taken relative to the folder of the page. The
    // iterators point into `page`, which therefore has to stay unchanged during the loop.
    for (std::sregex_iterator i(page.begin(), page.end(), source), end; i != end; i++) {
        YBitmap picture;
        picture.LoadPNGFile(YString(folder / (*i)[1].str()));
        EXPECT_FALSE(IsBlank(picture)) << (*i)[1];
    }
    // The loop above would also pass on a page without pictures; this count rules that out.
    EXPECT_GT(Count(page, "src=\"images/"), 50);
    for (const char* type : {"Tracker", "Switcher", "Graph editor", "Zoomer"})
        EXPECT_EQ(Count(page, std::string("<h2>") + type + "</h2>"), 1) << type;
    EXPECT_EQ(Count(page, "Ratio</span> defines"), 1) << "what two processors share is told once";
    // Without the closing bracket the search also finds a script tag that has attributes.
    EXPECT_EQ(Count(page, "<script"), 0);
    EXPECT_EQ(Count(page, "src=x"), 0);
    EXPECT_EQ(Count(page, "the the "), 0);
}

TEST(Help, QuestionMarkWithThreeKeysServesWriters) {
    StyledEditor editor;
    const YString folder = YGetManualFolder();
    // Gives the name of the one file that the click has added. With no new file, or more than one,
    // it gives an empty text, which fails the checks on the ending.
    const auto takePicture = [&] {
        const std::set<std::string> before = ListFiles(folder);
        ClickQuestionMark(editor, native::Button::Right);
        std::set<std::string> added = ListFiles(folder);
        for (const std::string& name : before)
            added.erase(name);
        return added.size() == 1 ? *added.begin() : "";
    };
    const std::string first = takePicture();
    EXPECT_TRUE(first.ends_with("00.png"));
    EXPECT_TRUE(takePicture().ends_with("01.png"));
    // With 00 gone and 01 still there, the next picture has to fill the gap. Going on from the
    // highest number would give 02, and counting the files would give 01, which is taken.
    std::filesystem::remove(folder.ToUtf8() + "/" + first);
    EXPECT_EQ(takePicture(), first);

    const TestFolder other;
    ClickQuestionMark(editor, native::Button::Left);
    // The left button leads to a file dialog instead of a picture. The cast to a reference throws
    // if the blocking dialog is of another type.
    auto& dialog = dynamic_cast<YFileDialog&>(*editor.Window().FindBlockingDialog());
    dialog.SetCurrentDirectory(YString(other / ""));
    // The name is entered without an ending, yet the file is expected as Page.htm.
    dialog.SetFileName(u"Page");
    editor.user->Key(native::kEnter);
    editor.Tick();
    EXPECT_NE(other.ReadFile("Page.htm").find("</html>"), std::string::npos);

    // A plain file takes the place of the folder, so no picture can be created inside it. This has
    // to come last, because the steps above need the folder.
    std::filesystem::remove_all(folder.ToUtf8());
    std::ofstream(folder.ToUtf8()) << "in the way";
    ClickQuestionMark(editor, native::Button::Right);
    EXPECT_TRUE(editor.Window().FindBlockingDialog()) << "tells why there is no picture";
}
