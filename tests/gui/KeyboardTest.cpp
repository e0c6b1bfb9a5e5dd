/*
 * Checks the keyboard that an edit can open on the screen, and with it the edit's menu, the list
 * of a combo edit and the locking around them. The first tests press keys in a TestTree without
 * opening a popup; the later ones let the simulated user of a TestDesktop click and type. There, a
 * popup is recognised as the last entry of the window list, and Pump runs between an action and
 * the look at its outcome.
 */
#include <future>

#include "controls/YComboEdit.h"
#include "controls/YKeyPictures.h"
#include "controls/YKeyboardControl.h"
#include "controls/YTabSet.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "io/YClipboard.h"
#include "lists/YMenu.h"

namespace {

// Searches depth first and returns the first match, or nullptr. The control it starts from is not
// compared, just what lies below it. Some callers use the result unchecked and so need the name to
// exist.
YControl* Find(YControl& in, const YString& name) {
    for (const auto& child : in.GetChildren()) {
        if (child->GetName() == name)
            return child.get();
        if (YControl* found = Find(*child, name))
            return found;
    }
    return nullptr;
}

// A window at the right edge of the screen with an edit that has a keyboard.
struct EditedWindow : TestDesktop {
    // The window spans 1700 to 1920, so a popup that starts at its left edge and is wider than 220
    // pixels would leave a screen that ends there. The handler is added last, so notifications are
    // counted from the opened window on.
    EditedWindow() : edit(window.AddChild<YEdit>(u"edit", u"one")) {
        edit.SetSize({200, 20});
        window.SetWindowRect(YRect::At({1700, 1000}, 220, 60));
        window.Open();
        user.Advance(200);
        edit.onNotify.AddHandler(&window, [this](const YOnNotifyParams&) { notified++; });
    }
    // Relies on newer windows standing at the end of the list. Gives nullptr if the last one is
    // the window itself or is hidden, which is how the tests see that a popup has closed.
    YControl* GetPopup() {
        YControl* last = windows.GetWindows().back();
        return last != &window && last->IsWindowVisible() ? last : nullptr;
    }
    // Hides the function of the same name in TestDesktop and adds the Pump, so that callers can
    // look at the outcome at once.
    void Click(const YControl& control) {
        user.Advance(200);
        TestDesktop::Click(control);
        Pump();
    }

    // Must stand before edit, whose initialiser adds a child to it. The TestDesktop base is made
    // before both and destroyed after them.
    TestWindow window;
    YEdit& edit;
    int notified = 0;
};

}  // namespace

TEST(Keyboard, HasTheKeysThatItsEditAccepts) {
    const struct {
        const YCharFilter* filter;
        bool isMultiLine;
    } cases[] = {
        {&YCharFilter::IntegerFilter, false}, {&YCharFilter::FloatFilter, true}, {&YCharFilter::AllFilter, true}};
    // The float case is multi-line, which tells the two conditions apart: Tab and Enter depend on
    // isMultiLine, the letters on the filter.
    for (const auto& [filter, isMultiLine] : cases) {
        TestTree tree;
        auto& keyboard = tree.root.AddChild<YKeyboardControl>(u"keyboard", *filter, isMultiLine);
        const bool hasLetters = filter == &YCharFilter::AllFilter;
        for (const YString& name : std::vector<YString>{u"Letters", u"SpecChar", u"Q", u"Spacebar", u"AutoCapsLock"})
            EXPECT_EQ(Find(keyboard, name) != nullptr, hasLetters) << name;
        // The point is there with every filter of the cases, but disabled for integers. The ASSERT
        // stops the test before a missing key would be dereferenced.
        for (const YString& name : std::vector<YString>{u"Numbers", u"7", u"-", u"."}) {
            ASSERT_TRUE(Find(keyboard, name)) << name;
            EXPECT_EQ(Find(keyboard, name)->IsEnabled(), name != u"." || filter != &YCharFilter::IntegerFilter) << name;
        }
        for (const YString& name : std::vector<YString>{u"Tab", u"Enter"})
            EXPECT_EQ(Find(keyboard, name) != nullptr, isMultiLine) << name;
    }
}

TEST(Keyboard, WritesSentences) {
    TestTree tree;
    auto& edit = tree.root.AddChild<YEdit>(u"edit");
    auto& keyboard = tree.root.AddChild<YKeyboardControl>(u"keyboard", YCharFilter::AllFilter, true);
    // No popup is opened here, so the test itself says where the keys write.
    keyboard.target = &edit;
    edit.SetMultiLine(true);
    const auto press = [&](const YString& key) {
        YControl* button = Find(keyboard, key);
        ASSERT_TRUE(button) << key;
        static_cast<YButton*>(button)->Click({});
        YGlobalEventProcessor().ProcessPending();
    };
    for (const YString& key :
         std::vector<YString>{u"H", u"I", u"!", u"Spacebar", u"O", u"K", u"Tab", u"X", u"Backspace", u"Enter", u"7"})
        press(key);
    EXPECT_EQ(edit.GetText(), u"Hi! Ok\t\n7");
}

TEST(Keyboard, OpensOverItsEditAndGivesTheTextBack) {
    EditedWindow desk;
    YControl& key = *Find(desk.edit, u"Key");
    desk.Click(key);
    YControl* keyboard = desk.GetPopup();
    ASSERT_TRUE(keyboard);
    const YRect place = desk.system.GetRect(*keyboard), screen = desk.windows.GetScreenWorkArea(keyboard);
    // A rectangle equals its intersection with the screen if no part of it sticks out.
    EXPECT_EQ(place.Intersect(screen), place);
    EXPECT_TRUE(place.Contains(desk.edit.GetScreenOrigin()));
    desk.user.Key(native::kEnd);
    desk.user.Type(u" two");
    desk.Pump();
    desk.Click(*Find(*keyboard, u"Close"));
    EXPECT_FALSE(desk.GetPopup());
    EXPECT_EQ(desk.edit.GetText(), u"one two");
    // Four characters were typed, yet the edit notifies once for all of them.
    EXPECT_EQ(desk.notified, 1);

    desk.Click(key);
    ASSERT_TRUE(desk.GetPopup());
    desk.user.Type(u"X");
    desk.Pump();
    const YPoint beside = desk.window.GetScreenOrigin();
    // Near the lower right corner of the 220 by 60 window. The typed X must be kept although Close
    // was not pressed.
    desk.user.Click({beside.x + 210, beside.y + 55});
    desk.Pump();
    EXPECT_FALSE(desk.GetPopup()) << "a press beside it closes it";
    EXPECT_EQ(desk.edit.GetText(), u"one twoX");
}

TEST(Keyboard, EndsWithTheEditorOfAHost) {
    TestDesktop desktop;
    // Held by pointer, so that it can be destroyed while its keyboard is still open.
    auto editor = std::make_unique<TestWindow>();
    auto& edit = editor->AddChild<YEdit>(u"edit", u"one");
    edit.SetSize({200, 20});
    editor->SetNativeParent(desktop.user.MakeHostWindow({600, 300, 1000, 700}));
    editor->ShowWindow();
    desktop.system.RunTurn();
    const YPoint key = Find(edit, u"Key")->GetScreenOrigin();
    desktop.user.Click({key.x + 3, key.y + 3});
    desktop.system.RunTurn();
    ASSERT_EQ(desktop.windows.GetWindows().size(), 2u);
    desktop.user.Type(u"x");
    desktop.system.RunTurn();

    // Lives to the end of the test, so the ending of dialogs, the destruction and the last turn
    // all happen within it.
    const native::HostCall call(desktop.system.GetDesktop());
    desktop.system.EndDialogs(*editor);
    editor.reset();
    EXPECT_TRUE(desktop.windows.GetWindows().empty());
    // Lets whatever is still queued run after the editor has gone.
    desktop.system.RunTurn();
}

TEST(Edit, OffersWhatCanBeDoneInAMenu) {
    EditedWindow desk;
    const YPoint place = desk.edit.GetScreenOrigin();
    // Opens the menu, notes for its first four rows whether they are enabled, and chooses one.
    // Down is pressed row times, counting from the first row as the current one: twice for Cut. A
    // disabled row leaves the menu open, so Escape closes it before the next call.
    const auto choose = [&](int row) {
        desk.user.Advance(200);
        desk.user.Click({place.x + 3, place.y + 3}, native::Button::Right);
        desk.Pump();
        auto* menu = dynamic_cast<YMenu*>(desk.GetPopup());
        std::string enabled;
        for (int i = 0; menu && i < 4; i++)
            enabled += menu->GetItemAt(i).isEnabled ? '1' : '0';
        for (int i = 0; i < row; i++)
            desk.user.Key(native::kDown);
        desk.user.Key(native::kEnter);
        desk.Pump();
        desk.Pump();
        EXPECT_EQ(desk.GetPopup() != nullptr, enabled[row] == '0') << "nothing happens";
        if (desk.GetPopup())
            desk.user.Key(native::kEscape);
        desk.Pump();
        return enabled;
    };
    // The order must be that of the menu's rows, since the values serve as numbers of key presses
    // and as places in the returned text.
    enum { Copy, Paste, Cut, Clear };
    // Selects "on" of "one", so cutting leaves "e" and puts "on" on the clipboard.
    desk.edit.SetSelection(0, 2);
    EXPECT_EQ(choose(Cut), "1111");
    EXPECT_EQ(desk.edit.GetText(), u"e");
    EXPECT_EQ(YClipboard::Get().GetText(), u"on");
    EXPECT_EQ(desk.notified, 1);
    desk.edit.SetReadOnly(true);
    EXPECT_EQ(choose(Copy), "0000");
}

TEST(ComboEdit, TakesATextFromItsList) {
    EditedWindow desk;
    auto& combo = desk.window.AddChild<YComboEdit>(u"combo", u"own");
    combo.SetPosition({0, 30});
    combo.SetSize({200, 20});
    // The characters < and & must come back as they are and not be read as markup.
    combo.SetItems({u"<one>", u"two & three"});
    desk.window.InvalidateMinimalSizes();
    combo.SetFocus();
    const auto press = [&](int key) {
        desk.user.Key(key);
        desk.Pump();
        desk.Pump();
    };
    // The first opening is by key and ends with Escape, which must leave the text alone; the
    // second is by button and takes the last row.
    press(native::kDown);
    ASSERT_TRUE(desk.GetPopup());
    press(native::kEscape);
    EXPECT_FALSE(desk.GetPopup());
    EXPECT_EQ(combo.GetText(), u"own");

    desk.Click(*Find(combo, u"Menu"));
    ASSERT_TRUE(desk.GetPopup());
    press(native::kEnd);
    press(native::kEnter);
    EXPECT_FALSE(desk.GetPopup());
    EXPECT_EQ(combo.GetText(), u"two & three");
}

// Both may wait for other programs, and those for a thread that wants the lock.
TEST(Edits, HoldNoLockWhileTheyOpenWindowsOrAskTheClipboard) {
    // Stands in for the native side and tests the lock before passing a call on to MemoryBackend.
    struct Backend : native::MemoryBackend {
        void CreateWindow(native::WindowId id, const std::string& title, native::Rect rect,
                          native::WindowId owner) override {
            Ask();
            MemoryBackend::CreateWindow(id, title, rect, owner);
        }
        void OfferClipboard(std::vector<native::ClipboardItem> items) override {
            Ask();
            MemoryBackend::OfferClipboard(std::move(items));
        }
        std::shared_ptr<native::ClipboardRequest> RequestClipboard(std::vector<std::string> types,
                                                                   std::function<void()> onEnd) override {
            Ask();
            return MemoryBackend::RequestClipboard(std::move(types), std::move(onEnd));
        }
        // Tries the lock from a second thread, because what counts is whether others can get it
        // while the first one is in a native call. Waiting for that thread keeps what and lock
        // unchanged during the try. Without a lock nothing is checked or counted.
        void Ask() {
            if (!lock)
                return;
            asked++;
            std::async(std::launch::async, [this] {
                const bool isFree = lock->LockExclusive(0);
                EXPECT_TRUE(isFree) << what;
                if (isFree)
                    lock->UnlockExclusive();
            }).wait();
        }
        std::shared_ptr<YERWLock> lock;
        std::string what;
        int asked = 0;
    };
    auto made = std::make_unique<Backend>();
    // Taken before the pointer is moved into the desktop, which owns the backend from then on.
    Backend& backend = *made;
    TestDesktop desktop(std::move(made));
    TestWindow window;
    auto& combo = window.AddChild<YComboEdit>(u"combo", u"own");
    combo.SetSize({200, 20});
    combo.SetItems({u"one"});
    auto& tabs = window.AddChild<YTabSet>(u"tabs");
    tabs.AddTab(YContentDataRef::FromText(u"first"));
    window.Open();
    combo.SetFocus();
    const auto press = [&](int key) {
        window.SendSystemEvent({.kind = YSystemEvent::Kind::KeyDown, .modifiers = {native::kControl}, .key = key});
    };
    // Set after the window has opened, so just the actions below are checked.
    backend.lock = window.GetWindowRecord().lock;
    const std::pair<std::string, std::function<void()>> cases[] = {
        {"copy",
         [&] {
             combo.SelectAll();
             press(u'C');
         }},
        {"paste", [&] { press(u'V'); }},
        {"cut",
         [&] {
             combo.SelectAll();
             combo.Cut();
         }},
        {"context menu", [&] { combo.ProcessSystemEvent({.kind = YSystemEvent::Kind::RightUp}); }},
        {"list", [&] { combo.ShowMenu(); }},
        {"tabs", [&] { tabs.ShowMenu(); }},
    };
    for (const auto& [what, act] : cases) {
        backend.what = what;
        backend.asked = 0;
        act();
        // Proves that the action reached the backend at all; otherwise a case could pass without
        // one try.
        EXPECT_GT(backend.asked, 0) << what;
    }
    // Ends the checks before window and desktop are destroyed, which may call the backend too.
    backend.lock = nullptr;
}

TEST(Keyboard, ItsSymbolHasAFrameAtAnyScale) {
    PlainStyle style;
    for (const double scale : {0.8, 0.9, 1.0, 1.5}) {
        style.scale = scale;
        const auto picture = YMakeKeyPicture(YKeyPicture::Keyboard, style);
        const int right = picture->GetWidth() - 1, bottom = picture->GetHeight() - 1;
        // The middle of each of the four edges must be fully opaque. At a scale of 0.8 a line
        // could become thinner than a pixel and come out paler.
        for (const auto& [x, y] : {YPoint{right / 2, 0}, {right / 2, bottom}, {0, bottom / 2}, {right, bottom / 2}})
            EXPECT_EQ(picture->GetPixel(x, y), 255) << scale << ": " << x << " " << y;
    }
}
