/*
 * Puts a window full of controls into the hands of a simulated user, whose mouse, keys and clock
 * come from a backend in memory. One test walks through each tab page by keyboard and expects
 * nearly each stop to answer some key. The other changes seven values in different ways, compares
 * what is shown with the value behind it, then opens the window again and expects the same values.
 * Input has an effect once the messages are pumped, so the helpers pump, and Rest also moves the
 * clock.
 */
#include "tools/window/YControlsWindow.h"

#include <set>

#include "controls/YControlValue.h"
#include "controls/YWindowRecord.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "support/TestFolder.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

// The window with one of each control, in a user's hands.

namespace {

struct ControlsWindow : testing::Test {
    ControlsWindow() {
        // Set before the first window opens, so that window states are kept in the test's own
        // folder.
        windows.stateFolder = YString(folder / "");
        Open();
    }
    void Open() {
        window = std::make_unique<YControlsWindow>(YLoadControlsDocument());
        // The name and the option to save are set before the window is shown. Both calls of Open
        // use the same name, so the second window can find what the first one saved.
        window->SetName(u"Controls");
        window->GetWindowOptions().savesFile = true;
        window->ShowWindow();
        window->ActivateWindow();
        Rest();
    }
    void Pump() { windows.GetSystem().ProcessPendingMessages(); }
    void Rest() {  // no click counts before
        Pump();
        user.Advance(120);
        Pump();
    }
    void Press(int key) {
        user.Key(key);
        Pump();
        // Handling the key may queue further messages, which this second round takes.
        Pump();
    }
    YControl* GetFocused() const { return window->GetWindowRecord().focused; }
    YControl* GetPopup() {
        YControl* active = windows.GetSystem().GetActiveWindow();
        // Any active window other than the tested one counts as a popup; without an active window
        // the result is null as well.
        return active != window.get() ? active : nullptr;
    }
    void ListTabStops(YControl& control, std::set<YControl*>& stops) const {
        if (control.CanTakeFocus())
            stops.insert(&control);
        // Goes on below controls that can't take the focus themselves, since their children may.
        for (const auto& child : control.GetChildren())
            ListTabStops(*child, stops);
    }

    // Some key shows in the control, clicks it or opens something that Escape closes.
    bool AnswersKeys(YControl& control) {
        int clicks = 0;
        // Declared after the counter and so destroyed before it; the handler that is added for
        // this target writes to the counter.
        YEventTarget listener;
        if (auto* button = dynamic_cast<YButton*>(&control))
            button->onClick.AddHandler(&listener, [&](const YOnClickParams&) { clicks++; });
        for (const int key : {native::kRight, native::kUp, native::kDown, native::kEnter, native::kBackspace}) {
            // A key tried before may have moved the focus, so each one starts from the control
            // again.
            control.SetFocus();
            Rest();
            const std::vector<YColor> before = GetPixels();
            Press(key);
            Rest();
            const bool opens = GetPopup() != nullptr;
            // One popup may have opened another, so Escape gets up to three tries.
            for (int i = 0; i < 3 && GetPopup(); i++)
                Press(native::kEscape);
            EXPECT_FALSE(GetPopup()) << control.GetName();
            // A changed picture counts only if the focus stayed, because a focus that moves
            // changes the picture by itself.
            if (clicks > 0 || opens || (GetFocused() == &control && GetPixels() != before))
                return true;
        }
        return false;
    }
    std::vector<YColor> GetPixels() const {
        // Returns a copy, as the image itself is painted over when the next key is handled.
        const auto pixels = std::as_const(window->GetWindowRecord().image).GetPixels();
        return {pixels.begin(), pixels.end()};
    }

    // Members are destroyed in reverse order: the window first, then the window system with the
    // backend, and the folder last.
    TestFolder folder;
    native::MemoryBackend& user = *new native::MemoryBackend;  // belongs to the window system
    YWindows windows{std::make_unique<YWindowSystemNative>(std::unique_ptr<native::Backend>(&user)),
                     std::make_unique<YTexturedStyle>()};
    std::unique_ptr<YControlsWindow> window;
};

}  // namespace

TEST_F(ControlsWindow, IsUsedWithoutAMouse) {
    auto& tabs = window->Get<YTabSet>(u"tabs");
    // This control is excused from answering keys, though Tab still has to reach it.
    const YControl& onlyForHands = window->Get(u"direction");
    for (int page = 0; page < tabs.GetTabCount(); page++) {
        tabs.SetFocus();
        // The first page is selected from the start; after that, one key on the tabs leads to the
        // next page.
        if (page > 0)
            Press(native::kRight);
        ASSERT_EQ(tabs.GetSelected(), page);
        std::set<YControl*> stops, reached;
        ListTabStops(*window, stops);
        // Makes sure that there are stops to walk through, as the loop below would pass with an
        // empty set.
        EXPECT_GT(stops.size(), 8u);
        // Takes as many steps as there are stops. If no control comes twice, each was reached
        // once, and the last Tab has to lead back to the tabs.
        for (size_t i = 0; i < stops.size(); i++) {
            YControl* control = GetFocused();
            ASSERT_TRUE(control);
            EXPECT_TRUE(reached.insert(control).second) << control->GetName() << " comes twice";
            const YControlLook look = control->GetLook();
            // A radio button that is on stays on whatever is pressed, so no answer is expected
            // from it.
            const bool staysOn = look.isRadio && look.check == YCheckBoxState::On;
            if (control != &tabs && control != &onlyForHands && !staysOn) {
                EXPECT_TRUE(AnswersKeys(*control)) << control->GetNamePath();
                // The keys tried may have moved the focus, and Tab has to start from this control.
                control->SetFocus();
            }
            Press(native::kTab);
            EXPECT_NE(GetFocused(), control) << control->GetNamePath();
        }
        EXPECT_EQ(reached, stops);
        EXPECT_EQ(GetFocused(), &tabs) << "and around";
    }
}

// Dragged, turned, moved by keys, typed and picked.
TEST_F(ControlsWindow, AValueReadsTheSameEverywhere) {
    // A point 5 pixels inside the control's corner, on the screen, as the simulated mouse takes
    // it.
    const auto place = [&](std::u16string_view name) {
        const YPoint corner = window->Get(name).GetScreenOrigin();
        return native::Point{corner.x + 5, corner.y + 5};
    };
    const struct {
        std::u16string_view name;
        std::function<void()> change;
    } cases[] = {
        {u"input",
         [&] {
             user.MoveTo(place(u"input"));
             user.Press();
             Pump();
             user.MoveTo({place(u"input").x, place(u"input").y - 30});
             Pump();
             user.Release();
         }},
        {u"threshold", [&] { user.Click(place(u"threshold")); }},
        {u"gain",
         [&] {
             user.MoveTo(place(u"gain"));
             user.Turn(-360);
         }},
        {u"mix",
         [&] {
             window->Get(u"mix").SetFocus();
             user.Key(native::kDown);
         }},
        {u"release",
         [&] {
             user.KeyDown(native::kShiftKey);
             user.Click(place(u"release"));
             user.KeyUp(native::kShiftKey);
             // Lets the click take its full effect before the text is typed.
             Rest();
             user.Type(u"250 ms");
             user.Key(native::kEnter);
         }},
        {u"range", [&] { user.Click(place(u"range"), native::Button::Right); }},
        {u"font",
         [&] {
             window->Get(u"font").SetFocus();
             user.Key(native::kEnter);
             // The first Enter opens the list, and it has to be there before Down moves in it and
             // the second Enter picks.
             Rest();
             user.Key(native::kDown);
             user.Key(native::kEnter);
         }},
    };
    const auto read = [&](std::u16string_view name) {
        const auto& control = window->Get<YControlValue>(name);
        YString behind = control.GetValue()->GetText();
        // A control with a maximum shows a range, so both of its values go into the expected text,
        // as "low .. high".
        if (control.GetMaximum())
            behind = YFormat(u"{0} .. {1}", behind, control.GetMaximum()->GetText());
        EXPECT_EQ(control.GetContent()->GetText(), behind);
        return behind;
    };
    std::vector<YString> changed;
    for (const auto& [name, change] : cases) {
        const YString before = read(name);
        change();
        Rest();
        changed.push_back(read(name));
        EXPECT_NE(changed.back(), before) << YString(name);
    }
    // Index 4 is the release, the one value that was typed; the list of cases must keep this
    // order.
    EXPECT_EQ(changed[4], u"250 ms");
    window->CloseAll();
    // The window is gone with its controls, so the new one must get the changed values from what
    // was saved.
    window.reset();
    Open();
    for (size_t i = 0; i < std::size(cases); i++)
        EXPECT_EQ(read(cases[i].name), changed[i]) << YString(cases[i].name);
}
