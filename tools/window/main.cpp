#include <cstdio>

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

quellform-window [SCALE] [long]             on the desktop
quellform-window FOLDER [SCALE]... [long]   as pictures, without a display

With "long" every text is four times as long, as it may become in another language.
)";

constexpr std::u16string_view kShort = u"Save?";
constexpr std::u16string_view kQuestion =
    u"There is a preset with this name already. It holds the settings of the second voice and was changed yesterday. "
    u"Do you want to replace it?";

// A text that asks for more room than anybody has thought of.
YString Lengthen(const YString& text) {
    YString longer = text;
    for (int i = 1; i < 4; i++)
        longer.Append(u" ").Append(text);
    return longer;
}

void LengthenTexts(YXMLItem& document) {
    document.Walk([](YXMLItem& item) {
        for (const std::u16string_view name : {u"text", u"caption"})
            if (const YString* text = item.FindAttribute(name))
                item.SetAttribute(name, Lengthen(*text));
        return true;
    });
}

YContentDataRef MakeMessage(std::u16string_view text, bool isLong) {
    YString message(text);
    if (isLong)
        message = Lengthen(Lengthen(message));
    return YContentDataRef::FromText(message);
}

void ShowStyle(YWindow& owner) {
    YBaseStyleConfiguration window(&owner, dynamic_cast<YTexturedStyle&>(YWindows::Get()->GetDefaultStyle()));
    window.ShowModal();
    window.FinishChange();
}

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
        constexpr int kSteps = 100, kStep = 2;
        YProgressWindow progress(&window, {.text = MakeMessage(u"Reading presets", isLong), .maximum = kSteps});
        progress.SetRowCount(2);
        progress.SetItemText(MakeMessage(u"Calm vocal", isLong), 1);
        int step = 0;
        progress.onTick = [&] {
            progress.SetProgress(step += kStep);
            progress.SetProgress(step * 7 % kSteps, 1);
            if (step >= kSteps)
                progress.CloseWindow(1);
        };
        progress.ShowModal();
    });
    onClick(u"style", [&window] { ShowStyle(window); });
    onClick(u"close", [&window] { window.CloseWindow(0); });
}

std::unique_ptr<YTexturedStyle> MakeStyle(const YString& scale) {
    YXMLItem configuration;
    configuration.SetAttribute(u"ResizeX", scale);
    configuration.SetAttribute(u"ResizeY", scale);
    auto style = std::make_unique<YTexturedStyle>();
    style->ApplyConfiguration(configuration);
    return style;
}

void Show(const YXMLItem& document, const YString& scale, bool isLong) {
    YWindows windows(std::make_unique<YWindowSystemNative>(), MakeStyle(scale));
    YControlsWindow window(document);
    Connect(window, isLong);
    window.onClosed.AddHandler(&window, [&](const YOnNotifyParams&) { windows.GetSystem().Quit(); });
    window.ShowWindow();
    window.ActivateWindow();
    windows.GetSystem().RunMessageLoop();
}

YRect FindShownPart(const YWindows& windows) {
    YRect part{INT32_MAX, INT32_MAX, 0, 0};
    for (const YControl* window : windows.GetWindows()) {
        if (!window->IsWindowVisible())
            continue;
        const YRect rect = window->GetRect().MovedBy(window->GetScreenOrigin());
        part = {std::min(part.left, rect.left), std::min(part.top, rect.top), std::max(part.right, rect.right),
                std::max(part.bottom, rect.bottom)};
    }
    return part.Intersect(windows.GetScreenWorkArea(nullptr));
}

// Each page, an open menu with a sub-menu, and each box.
void SavePictures(const YXMLItem& document, const YString& scale, bool isLong, const YString& folder) {
    constexpr double kWidth = 1920, kHeight = 1080;
    const double size = scale.ToDouble();
    const native::Rect screen{0, 0, static_cast<int>(kWidth * size), static_cast<int>(kHeight * size)};
    auto backend = std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{{screen, screen}});
    native::MemoryBackend& user = *backend;
    YWindows windows(std::make_unique<YWindowSystemNative>(std::move(backend)), MakeStyle(scale));
    YWindowSystem& system = windows.GetSystem();
    YControlsWindow window(document);
    Connect(window, isLong);
    window.ShowWindow();
    window.ActivateWindow();

    const auto save = [&](const YString& name) {
        constexpr int kRestMs = 150;  // no click counts before
        system.ProcessPendingMessages();
        user.Advance(kRestMs);
        system.ProcessPendingMessages();
        const YString file = YFormat(u"{0}-{1}{2}.png", name, scale, YString(isLong ? u"-long" : u""));
        YSaveDesktopPicture(user, FindShownPart(windows), YCombinePath(folder, file));
    };
    const auto click = [&](const YControl& control, const YRect& part) {
        const YPoint place = control.GetScreenOrigin() + part.TopLeft() + YPoint{5, 5};
        user.Click({place.x, place.y});
        system.ProcessPendingMessages();
    };
    auto& tabs = window.Get<YTabSet>(u"tabs");
    for (int i = 0; i < tabs.GetTabCount(); i++) {
        tabs.Select(i);
        save(tabs.GetTab(i).page->GetName());
    }
    auto& bar = window.Get<YMenuBar>(u"menu");
    click(bar, bar.GetEntryRect(0));
    const YMenu* menu = bar.GetEntry(0).GetMenu();
    for (int i = 0; i < 2 && menu; i++) {
        const YPoint place = menu->GetScreenOrigin() + menu->GetItemRect(2).TopLeft() + YPoint{5, 5};
        user.MoveTo({place.x, place.y});
        system.ProcessPendingMessages();
        menu = menu->GetItemAt(2).GetSubmenu();
    }
    save(u"menu");
    user.Key(native::kEscape);
    save(u"closed");
    for (const std::u16string_view box : {u"ask", u"tell", u"write", u"wait", u"style"}) {
        user.WhenIdle([&] {
            save(YString(box));
            if (box != u"wait")  // it ends by itself
                user.Key(box == u"ask" ? native::kEnter : native::kEscape);
        });
        const auto& button = window.Get<YButton>(box);
        click(button, button.GetRect());
        user.Advance(150);
    }
}

}  // namespace

int main(int argc, char** argv) {
    std::vector<YString> scales;
    std::optional<YString> folder;
    bool isLong = false;
    for (const std::string_view word : std::span(argv + 1, argc - 1)) {
        if (word == "--help")
            return std::fputs(kUsage, stdout) < 0;
        if (word == "long")
            isLong = true;
        else if (word.find_first_not_of("0123456789.") == std::string_view::npos)
            scales.emplace_back(word);
        else
            folder = YMakeAbsolutePath(YPathFromBytes(word));
    }
    if (scales.empty())
        scales.emplace_back(u"1");
    try {
        YXMLItem document = YLoadControlsDocument();
        if (isLong)
            LengthenTexts(document);
        if (!folder) {
            Show(document, scales.front(), isLong);
            return 0;
        }
        YFile::CreatePath(*folder);
        for (const YString& scale : scales)
            SavePictures(document, scale, isLong, *folder);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
