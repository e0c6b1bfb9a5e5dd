/*
 * Builds one window of sample controls from a document, then either shows it on the desktop or
 * photographs it in memory. On the desktop path, the buttons open their dialogs under the user's
 * hand until closing the window ends the message loop. The picture path runs the same window and
 * button handlers on a memory backend, where Album plays the user with clicks, keys and an
 * advancing clock. Both paths share the document, which is lengthened at most once before either
 * starts, and a style scaled by percent.
 */
#include <cstdio>
#include <cstdlib>

#include "controls/YButton.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YFileDialog.h"
#include "lists/YMenuBar.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "tools/YDesktopPicture.h"
#include "tools/window/YControlsWindow.h"
#include "windows/YBaseStyleConfiguration.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YProgressWindow.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

constexpr char kUsage[] =
    R"(Shows one of each control in a window: to click, to tab through and to resize.

quellform-window [PERCENT] [long]             on the desktop
quellform-window FOLDER [PERCENT]... [long]   as pictures, without a display

With "long" every text is four times as long, as it may become in another language.
)";

constexpr std::u16string_view kShort = u"Save?";
constexpr std::u16string_view kQuestion =
    u"There is a preset with this name already. It holds the settings of the second voice and was changed yesterday. "
    u"Do you want to replace it?";

// A text that asks for more room than anybody has thought of.
YString Lengthen(const YString& text) {
    // Starts with one copy and appends three more, each after a space: "Save?" becomes "Save?
    // Save? Save? Save?".
    YString longer = text;
    for (int i = 1; i < 4; i++)
        longer.Append(u" ").Append(text);
    return longer;
}

void LengthenTexts(YXMLItem& document) {
    document.Walk([](YXMLItem& item) {
        // Items with neither attribute stay as they are. The longer text is complete before
        // SetAttribute runs, so the found pointer is not read after the change.
        for (const std::u16string_view name : {u"text", u"caption"})
            if (const YString* text = item.FindAttribute(name))
                item.SetAttribute(name, Lengthen(*text));
        return true;
    });
}

// Lengthens twice when isLong is set, which gives 4 * 4 = 16 copies of the text.
YContentDataRef MakeMessage(std::u16string_view text, bool isLong) {
    YString message(text);
    if (isLong)
        message = Lengthen(Lengthen(message));
    return YContentDataRef::FromText(message);
}

void ShowStyle(YWindow& owner) {
    // The cast to a reference throws std::bad_cast if the default style is of another type. Show
    // and Album both install a YTexturedStyle from MakeStyle.
    YBaseStyleConfiguration window(&owner, dynamic_cast<YTexturedStyle&>(YWindows::Get()->GetDefaultStyle()));
    window.ShowModal();
    window.FinishChange(owner);
}

// The handlers run long after this function has returned, so they keep isLong by value and the
// window by address. The window must outlive them.
void Connect(YControlsWindow& window, bool isLong) {
    const auto onClick = [&](std::u16string_view name, std::function<void()> action) {
        window.Get<YButton>(name).onClick.AddHandler(&window,
                                                     [action = std::move(action)](const YOnClickParams&) { action(); });
    };
    onClick(u"ask", [&window, isLong] { YMessageBoxQuestion(MakeMessage(kQuestion, isLong), &window, true); });
    onClick(u"tell", [&window, isLong] { YMessageBoxInformation(MakeMessage(kShort, isLong), &window); });
    onClick(u"write", [&window, isLong] {
        YShowEditText(&window, {.caption = u"Name", .info = MakeMessage(kShort, isLong), .text = u"Calm vocal"});
    });
    onClick(u"wait", [&window, isLong] {
        // Progress moves by 2 per tick, so the fiftieth tick reaches 100 and closes the window.
        constexpr int kSteps = 100, kStep = 2;
        YProgressWindow progress(&window, {.text = MakeMessage(u"Reading presets", isLong), .maximum = kSteps});
        progress.SetRowCount(2);
        progress.SetItemText(MakeMessage(u"Calm vocal", isLong), 1);
        int step = 0;
        // Captures step and progress by reference, which holds because ShowModal keeps both alive
        // in this scope while ticks arrive.
        progress.onTick = [&] {
            progress.SetProgress(step += kStep);
            // The second row runs seven times as fast and wraps round: step 14 gives 98, step 16
            // gives 112 % 100 = 12.
            progress.SetProgress(step * 7 % kSteps, 1);
            if (step >= kSteps)
                progress.CloseWindow(1);
        };
        progress.ShowModal();
    });
    onClick(u"style", [&window] { ShowStyle(window); });
    onClick(u"close", [&window] { window.CloseWindow(0); });
}

std::unique_ptr<YTexturedStyle> MakeStyle(int percent) {
    YXMLItem configuration;
    // Dividing by 100.0 keeps the fraction: 150 gives 1.5, where an integer division would give 1.
    configuration.SetAttributeDouble(u"ResizeX", percent / 100.0);
    configuration.SetAttributeDouble(u"ResizeY", percent / 100.0);
    auto style = std::make_unique<YTexturedStyle>();
    style->ApplyConfiguration(configuration);
    return style;
}

void Show(const YXMLItem& document, int percent, bool isLong) {
    // Declared before the window so that it is destroyed after it.
    YWindows windows(std::make_unique<YWindowSystemNative>(), MakeStyle(percent));
    YControlsWindow window(document);
    Connect(window, isLong);
    // Without this handler, closing the window would not call Quit, which is what ends the message
    // loop below.
    window.onClosed.AddHandler(&window, [&](const YOnNotifyParams&) { windows.GetSystem().Quit(); });
    window.ShowWindow();
    window.ActivateWindow();
    windows.GetSystem().RunMessageLoop();
}

// Takes pictures of the window and of everything that it opens, on a screen that grows with the scale.
class Album {
public:
    Album(const YXMLItem& document, int percent, bool isLong, const YString& folder)
        : windows_(MakeSystem(percent / 100.0), MakeStyle(percent)),
          window_(document),
          ending_(YFormat(u"-{0}{1}.png", percent, YString(isLong ? u"-long" : u""))),
          folder_(folder) {
        Connect(window_, isLong);
        window_.ShowWindow();
        window_.ActivateWindow();
        Rest();
    }

    void SavePages() {
        for (int i = 0; i < tabs_.GetTabCount(); i++) {
            tabs_.Select(i);
            Save(tabs_.GetTab(i).page->GetName());
        }
    }

    void SaveMenu() {
        auto& bar = window_.Get<YMenuBar>(u"menu");
        Click(bar);
        const YMenu* menu = bar.GetEntry(0).GetMenu();
        // The first round points at the third entry of the menu, the second at the third entry of
        // its sub-menu. The pointer only moves, without a click, and a missing sub-menu ends the
        // loop early.
        for (int i = 0; i < 2 && menu; i++) {  // with sub-menus
            const YPoint place = menu->GetScreenOrigin() + menu->GetItemRect(2).TopLeft() + kInside;
            user_->MoveTo({place.x, place.y});
            Rest();
            menu = menu->GetItemAt(2).GetSubmenu();
        }
        SaveAndLeave(u"menu");
    }

    // What a control opens without waiting for it.
    void SavePopup(int tab, const YControl& control, const YString& name) {
        tabs_.Select(tab);
        Rest();
        Click(control);
        SaveAndLeave(name);
    }

    void SaveBox(const YString& button) {
        // Registered before the click, because a button that opens a modal window does not return
        // from its handler until that window closes. The callback takes the picture and presses
        // the key that closes it. It refers to button by reference, so it must run before this
        // method returns.
        user_->WhenIdle([&] {
            Save(button);
            if (button != u"wait")  // it ends by itself
                user_->Key(button == u"ask" ? native::kEnter : native::kEscape);
        });
        Click(window_.Get(button));
    }

    YControl& Get(std::u16string_view name) { return window_.Get(name); }

private:
    static constexpr YPoint kInside{5, 5};

    // Runs while windows_ is being initialised and sets user_ on the way. A scale of 1.5 gives a
    // screen of 2880 by 1620.
    std::unique_ptr<YWindowSystemNative> MakeSystem(double scale) {
        constexpr double kWidth = 1920, kHeight = 1080;
        const native::Rect screen{0, 0, static_cast<int>(kWidth * scale), static_cast<int>(kHeight * scale)};
        auto backend = std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{{screen, screen}});
        // Keeps a plain pointer, since ownership moves into the window system on the next line.
        user_ = backend.get();
        return std::make_unique<YWindowSystemNative>(std::move(backend));
    }

    void Rest() {  // no click counts before
        constexpr int kRestMs = 150;
        // Handles messages, then moves the clock on, twice: 300 ms in all. The second round
        // handles what the first advance made due.
        for (int i = 0; i < 2; i++) {
            windows_.GetSystem().ProcessPendingMessages();
            user_->Advance(kRestMs);
        }
    }
    void Click(const YControl& control) {
        const YPoint place = control.GetScreenOrigin() + kInside;
        user_->Click({place.x, place.y});
        Rest();
    }
    void Save(const YString& name) {
        Rest();
        YSaveDesktopPicture(*user_, FindShownPart(), YCombinePath(folder_, name + ending_));
    }
    void SaveAndLeave(const YString& name) {
        Save(name);
        user_->Key(native::kEscape);
        Rest();
    }
    YRect FindShownPart() const {
        // Starts inside out, so the first visible window replaces all four edges. Windows at
        // 100,100,500,400 and 450,300,700,600 give 100,100,700,600.
        YRect part{INT32_MAX, INT32_MAX, 0, 0};
        for (const YControl* window : windows_.GetWindows()) {
            if (!window->IsWindowVisible())
                continue;
            const YRect rect = window->GetRect().MovedBy(window->GetScreenOrigin());
            part = {std::min(part.left, rect.left), std::min(part.top, rect.top), std::max(part.right, rect.right),
                    std::max(part.bottom, rect.bottom)};
        }
        return part.Intersect(windows_.GetScreenWorkArea(nullptr));
    }

    // Must stay declared above windows_: members are initialised in this order, and a later
    // nullptr would overwrite what MakeSystem stored. The backend belongs to the window system
    // inside windows_.
    native::MemoryBackend* user_ = nullptr;
    YWindows windows_;
    YControlsWindow window_;
    // Needs window_ to be built already, so it has to follow it.
    YTabSet& tabs_ = window_.Get<YTabSet>(u"tabs");
    YString ending_;
    YString folder_;
};

void SavePictures(const YXMLItem& document, int percent, bool isLong, const YString& folder) {
    // A fresh album for each percent, as screen size and style are fixed when it is built.
    Album album(document, percent, isLong, folder);
    album.SavePages();
    album.SaveMenu();
    album.SavePopup(0, album.Get(u"font"), u"choices");
    album.SavePopup(1, YGetControl(album.Get(u"notes"), u"Key"), u"keyboard");
    album.SavePopup(3, album.Get(u"chosen"), u"colour");
    for (const YString& button :
         {YString(u"ask"), YString(u"tell"), YString(u"write"), YString(u"wait"), YString(u"style")})
        album.SaveBox(button);
}

}  // namespace

int main(int argc, char** argv) {
    std::vector<int> percents;
    std::optional<YString> folder;
    bool isLong = false;
    // Words may come in any order. Digits alone are a percent and the last other word is the
    // folder, so a folder called 150 has to be written as ./150.
    for (const std::string_view word : std::span(argv + 1, argc - 1)) {
        if (word == "--help")
            return std::fputs(kUsage, stdout) < 0;
        if (word == "long")
            isLong = true;
        else if (word.find_first_not_of("0123456789") == std::string_view::npos)
            percents.push_back(std::atoi(word.data()));
        else
            folder = YMakeAbsolutePath(YPathFromBytes(word));
    }
    if (percents.empty())
        percents = {100};
    try {
        YXMLItem document = YLoadControlsDocument();
        // Done once, ahead of the loop over percents, since a repeat would multiply the lengths by
        // four again.
        if (isLong)
            LengthenTexts(document);
        if (!folder) {
            // The desktop shows a single window, so percents after the first have no effect here.
            Show(document, percents.front(), isLong);
            return 0;
        }
        YFile::CreatePath(*folder);
        for (int percent : percents)
            SavePictures(document, percent, isLong, *folder);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
