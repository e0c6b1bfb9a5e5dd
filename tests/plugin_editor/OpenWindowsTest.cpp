/*
 * Opens menus, lists, dialogs and a progress window from a plugin's editor in a simulated host
 * window, then takes the editor away while they are open. Each kind is tried with a detached
 * editor, a destroyed host window and a deleted plugin. Time passes only as the test moves it:
 * Tick advances the simulated clock and gives the editor its turn, so each input needs a Tick to
 * take effect. In the end no opened window may remain and no handler may still wait for one.
 */
#include "gui/TestDesktop.h"
#include "io/YModule.h"
#include "lists/YFileDialog.h"
#include "plugin/FakePlugin.h"
#include "plugin/editor/YEditorInHost.h"
#include "support/TestHome.h"
#include "tools/window/YControlsWindow.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YProgressWindow.h"

// Everything that a control can open stands in a host that goes on, and that takes the editor away at any moment.

namespace {

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(text); }

struct ControlsEditor : YAudioPlugin::YEditor {
    using YEditor::YEditor;
    void CreateContent() override { YFillWithControls(*this, YLoadControlsDocument()); }
    YAxes GetAdaptFlags() const override { return {true, true}; }
};

// The home is a member, so it exists before the module is made and is removed after the module is
// released. As a base in front of TestDesktop, the whole also outlives the desktop.
struct Library {
    Library() {
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
    }
    ~Library() { YReleaseModuleInstance(); }

    TestHome home;
};

struct OpenWindows : testing::Test, Library, TestDesktop {
    struct Plugin : FakePlugin {
        Plugin() {
            // The maker must be set before CreateEditor, which needs it to build the controls.
            SetEditorMaker(YMakeEditor<ControlsEditor>);
            CreateEditor();
        }
        ~Plugin() override { DestroyEditor(); }
    };

    YAudioPluginEditor& Editor() { return *plugin->GetEditor(); }
    // The cast is unchecked and relies on the plugin's editor being a YEditorInHost.
    YControl& Window() { return static_cast<YEditorInHost&>(Editor()).GetWindow(); }
    void OpenEditor() {
        const auto [width, height] = Editor().GetSize();
        host = user.MakeHostWindow({100, 50, 100 + width, 50 + height});
        ASSERT_TRUE(Editor().AttachTo(host));
        for (int i = 0; i < 5; i++)  // no click counts before
            Tick();
    }
    void Tick() {
        user.Advance(50);
        Editor().RunTurn();
    }
    void Click(std::u16string_view name, native::Button button = native::Button::Left) {
        ClickAt(YGetControl(Window(), name), button);
    }
    void ClickAt(const YControl& control, native::Button button = native::Button::Left) {
        const YPoint place = control.GetScreenOrigin();
        user.Click({place.x + 8, place.y + 8}, button);
        Tick();
    }
    // Code that waits until what it has opened is closed.
    void OnAsk(std::function<void()> wait) {
        // The handler keeps its own copy of wait, as it outlives this call. The test goes on while
        // wait is still pending, so waiting tells whether such code has come back; an exception
        // out of wait would skip the decrement.
        YGetControl<YButton>(Window(), u"ask").onClick.AddHandler(&listener, [this, wait](const YOnClickParams&) {
            waiting++;
            wait();
            waiting--;
        });
        Click(u"ask");
    }
    bool IsOverlaid() {
        const auto& all = windows.GetWindows();
        // Whatever is visible besides the editor's own window counts as opened by it.
        return std::ranges::any_of(all,
                                   [&](YControl* other) { return other != &Window() && other->IsWindowVisible(); });
    }

    std::unique_ptr<Plugin> plugin;
    std::uintptr_t host = 0;
    YEventTarget listener;
    int waiting = 0;
};

}  // namespace

TEST_F(OpenWindows, LetTheHostGoOnAndEndWithTheEditor) {
    const auto openTab = [&](int index) {
        YGetControl<YTabSet>(Window(), u"tabs").Select(index);
        Tick();
    };
    // Each open must leave something visible, and the Tick after openTab lets the new tab appear
    // before it is clicked.
    const struct {
        const char* what;
        std::function<void()> open;
    } cases[] = {
        {"a menu with a sub-menu",
         [&] {
             Click(u"menu");
             for (const int key : {native::kDown, native::kDown, native::kRight, native::kDown}) {
                 user.Key(key);
                 Tick();
             }
         }},
        {"a list of choices", [&] { Click(u"font"); }},
        {"the menu of an edit", [&] { openTab(1), Click(u"name", native::Button::Right); }},
        {"the keyboard on the screen",
         [&] {
             openTab(1);
             ClickAt(YGetControl(YGetControl(Window(), u"name"), u"Key"));
         }},
        {"a typed value",
         [&] {
             user.KeyDown(native::kShiftKey);
             Click(u"threshold");
             user.KeyUp(native::kShiftKey);
         }},
        {"a colour", [&] { openTab(3), Click(u"chosen"); }},
        {"a question", [&] { OnAsk([&] { YMessageBoxQuestion(Text(u"Really?"), &Window(), true); }); }},
        {"a question over a question",
         [&] {
             OnAsk([&] {
                 // The lower dialog is shown without waiting, so that the question can stand over
                 // it. It lives on the handler's stack and can end only after the question has
                 // returned.
                 YEditTextDialog below(&Window(), {.text = u"below"});
                 below.ShowModeless();
                 YMessageBoxQuestion(Text(u"Really?"), &below, true);
             });
         }},
        {"a text entry", [&] { OnAsk([&] { YShowEditText(&Window(), {.text = u"old"}); }); }},
        {"a file dialog",
         [&] {
             OnAsk([&] {
                 YFileDialog(&Window(), u"files", YFileDialog::Mode::Open, u"Load", {{u"All", {}}}).ShowModal();
             });
         }},
        {"a question of a file dialog",
         [&] {
             OnAsk([&] {
                 YFileDialog dialog(&Window(), u"files", YFileDialog::Mode::Save, u"Save", {});
                 YGetControl<YButton>(dialog, u"create").Click({});
                 dialog.ShowModal();
             });
         }},
        {"a progress window",
         [&] {
             OnAsk([&] {
                 // A thousand steps of 0.01 go far past the end, so it is the closing that ends
                 // the loop, by an exception. It is caught here so that OnAsk can still count
                 // down.
                 try {
                     YProgressWindow progress(&Window(), {.text = Text(u"Working")});
                     progress.OpenModeless();
                     for (int i = 0; i < 1000; i++) {
                         user.Advance(101);
                         progress.AddProgress(0.01);
                     }
                 } catch (const YException&) {  // it was closed
                 }
             });
         }},
    };
    for (const auto& [what, open] : cases)
        for (const std::string how : {"close", "destroy", "delete"}) {
            SCOPED_TRACE(what + (", " + how));
            if (!plugin)
                plugin = std::make_unique<Plugin>();
            OpenEditor();
            const auto native = system.GetNativeWindow(Window());
            open();
            Tick();
            ASSERT_TRUE(IsOverlaid());

            // Hiding the tabs must change the pixels of the editor while the other window is open,
            // which shows that an open dialog doesn't stop the painting.
            const auto before = user.Pixels(native).pixels;
            YGetControl(Window(), u"tabs").SetVisible(false);
            Tick();
            Tick();
            EXPECT_NE(user.Pixels(native).pixels, before) << "the editor is still painted";
            YGetControl(Window(), u"tabs").SetVisible(true);

            if (how == "destroy") {
                // The host window goes first here, and Detach must still work after it.
                user.DestroyHost(host);
                Tick();
            }
            if (how == "delete") {
                // The plugin goes without Detach. The check asks for no windows at all, as
                // IsOverlaid needs an editor to compare with.
                plugin.reset();
                EXPECT_TRUE(windows.GetWindows().empty());
            } else {
                Editor().Detach();
                EXPECT_FALSE(IsOverlaid());
                plugin.reset();
            }
            EXPECT_EQ(waiting, 0) << "nobody waits any more";
            // Tick can't be used any more, since it reaches for the editor of a plugin that is
            // gone.
            system.RunTurn();
        }
}
