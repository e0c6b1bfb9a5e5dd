/*
 * Drives the style configuration window and the color editor in a window system whose backend
 * lives in memory, and reads the outcome from the style itself. A test sets trackers or clicks
 * buttons that it finds by name, lets messages and time pass with Pump or Rest, and then compares
 * what the style would store. In the loops over two ways of leaving, the cancelling way comes
 * first, since the second pass relies on the old values being back.
 */
#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YTracker.h"
#include "controls/YWindowRecord.h"
#include "io/YClipboard.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "support/TestHome.h"
#include "windows/YColorEditor.h"
#include "windows/YColorPicture.h"
#include "windows/YColorSelectButton.h"
#include "windows/YTexturedStyleConfiguration.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

// Searches depth first from the given control itself, so with equal names the first in that order
// wins. An unknown name raises an error that tells it, and a control of another type than asked
// for throws std::bad_cast from the cast to a reference.
template <class Control = YControl>
Control& Find(YControl& in, const YString& name) {
    // The lambda calls itself, which it can do by way of a named std::function that it captures by
    // reference.
    const std::function<YControl*(YControl&)> search = [&](YControl& control) -> YControl* {
        if (control.GetName() == name)
            return &control;
        for (const auto& child : control.GetChildren())
            if (YControl* found = search(*child))
                return found;
        return nullptr;
    };
    YControl* found = search(in);
    if (!found)
        YRaise(u"There is no {0}.", name);
    return dynamic_cast<Control&>(*found);
}

// A desktop in the standard look.
struct StyleWindow : testing::Test {
    // The backend is created into the raw pointer first and then handed to the window system,
    // which owns it from there on. This rests on the order of the members: backend stands before
    // windows, and windows before owner.
    StyleWindow()
        : backend(new native::MemoryBackend),
          windows(std::make_unique<YWindowSystemNative>(std::unique_ptr<native::MemoryBackend>(backend)),
                  std::make_unique<YTexturedStyle>()),
          owner(nullptr, {}, u"Owner") {
        owner.ShowWindow();
        Pump();
    }

    void Pump() { static_cast<YWindowSystemNative&>(windows.GetSystem()).ProcessPendingMessages(); }
    // The first Pump handles what is queued already, the second what falls due while the 150 pass.
    // Tests use this instead of Pump after moving a tracker, before they look at the style.
    void Rest() {  // as long as a hand that has found its place
        Pump();
        backend->Advance(150);
        Pump();
    }
    void Click(YButton& button) {
        button.Click({});
        Pump();
    }
    // Stores the whole configuration into a new element at each call, so the answer is the state
    // of the style now and not what a window shows.
    YString Get(std::u16string_view name) {
        YXMLItem configuration;
        windows.GetDefaultStyle().StoreConfiguration(configuration);
        return configuration.GetAttribute(name);
    }

    TestHome home;
    // Does not own the backend; the pointer is good as long as windows lives.
    native::MemoryBackend* backend;
    YWindows windows;
    YWindow owner;
};

}  // namespace

TEST_F(StyleWindow, ChangesTheSizeOfEverythingAndCancelBringsItBack) {
    auto& style = static_cast<YTexturedStyle&>(windows.GetDefaultStyle());
    // Taken once before both passes: the second pass can expect 2 * row again because cancel has
    // brought the size back to 1.
    const int row = style.GetMetric(YStdMetric::ListBoxItemHeight);
    for (const YString& leave : {YString(u"cancel"), YString(u"ok")}) {
        YTexturedStyleConfiguration window(&owner, style);
        window.ShowModeless();
        const YSize size = window.GetSize();
        // The far end of the tracker stands for the factor 2, as the stored ResizeX shows below.
        Find<YTracker>(window, u"resizex").SetNormalized(1);
        Find<YTracker>(window, u"resizey").SetNormalized(1);
        Rest();
        EXPECT_EQ(Get(u"ResizeX"), u"2");
        EXPECT_EQ(style.GetMetric(YStdMetric::ListBoxItemHeight), 2 * row);
        Click(Find<YButton>(window, leave));
        EXPECT_FALSE(window.IsWindowVisible());
        EXPECT_EQ(Get(u"ResizeY"), leave == u"ok" ? u"2" : u"1");
        // The configuration window is drawn in the style that it changes, so its own size tells
        // the outcome too: as before after cancel, another one after ok.
        EXPECT_EQ(window.GetSize() == size, leave == u"cancel");
    }
}

TEST_F(StyleWindow, AColorIsTriedInAllWindowsUntilItsEditorIsCancelled) {
    auto& style = static_cast<YTexturedStyle&>(windows.GetDefaultStyle());
    const YString before = Get(u"maincolor2");
    YTexturedStyleConfiguration window(&owner, style);
    window.ShowModeless();
    auto& button = Find<YColorSelectButton>(window, u"maincoloreditor2");
    for (const YString& leave : {YString(u"cancelbutton"), YString(u"okbutton")}) {
        Click(button);
        // The editor is a window owned by the configuration window and the last one opened, so it
        // is looked up after the click, anew in each pass.
        auto& editor = dynamic_cast<YColorEditor&>(*window.GetWindowRecord().owned.back());
        Find<YTracker>(editor, u"Red").SetNormalized(0.2);
        Rest();
        const YString tried = editor.GetColor().ToText();
        EXPECT_NE(tried, before);
        // The style has the tried color while the editor is still open; leaving it decides whether
        // the color stays.
        EXPECT_EQ(Get(u"maincolor2"), tried);
        Click(Find<YButton>(editor, leave));
        Rest();
        EXPECT_EQ(Get(u"maincolor2"), leave == u"okbutton" ? tried : before);
    }
}

TEST_F(StyleWindow, ADamagedStyleLeavesThePresentOne) {
    auto& style = static_cast<YTexturedStyle&>(windows.GetDefaultStyle());
    const std::filesystem::path folder =
        YCombinePath(YFile::GetSystemPath(YSystemFolder::UserData), u"YTexturedStyles").ToUtf8();
    // The folder gets one style that can be loaded, saved from the present one, a .yrf file
    // without a style in it, and a file with another ending.
    std::filesystem::create_directories(folder);
    YStdFileStream file(YString((folder / "Default.yrf").string()), YStdFileStream::Mode::Replace);
    style.SaveResources(file);
    // Closed here because the stream would otherwise hold the file open until the end of the test,
    // while the style is loaded below.
    file.Close();
    for (const char* name : {"Broken.yrf", "notes.txt"})
        std::ofstream(folder / name) << "nothing";
    style.ApplyConfiguration(YXMLItem());
    style.LoadDefinition();

    YTexturedStyleConfiguration window(&owner, style);
    window.ShowModeless();
    auto& list = Find<YListBoxBase>(window, u"styles");
    // Default and Broken; notes.txt is not listed, but the broken file is, since its content is
    // first looked at when it is chosen.
    EXPECT_EQ(list.GetItemCount(), 2);
    bool isTold = false;
    // Set up before the selection, so that it is there when the message about the broken style
    // opens. It closes that message, the last window owned by the configuration window.
    backend->WhenIdle([&] {
        isTold = true;
        window.GetWindowRecord().owned.back()->CloseWindow(1);
    });
    list.SetSelected(list.FindItemByText(u"Broken"), true);
    Rest();
    EXPECT_TRUE(isTold);
    EXPECT_EQ(list.GetCurrentItemText(), u"Default");
    EXPECT_EQ(Get(u"Style"), u"Default");

    window.CloseAll();
    isTold = false;
    // Looks at the owner's windows at each call, because the windows meant here do not exist
    // before YShowStyleConfiguration runs.
    const auto getDialog = [&]() -> YControl& { return *owner.GetWindowRecord().owned.back(); };
    // Both callbacks must be queued before the call below, which comes back when the window is
    // closed. The first picks the broken style and clicks ok with no rest in between, the second
    // closes the message that follows.
    backend->WhenIdle([&] {
        auto& styles = Find<YListBoxBase>(getDialog(), u"styles");
        styles.SetSelected(styles.FindItemByText(u"Broken"), true);
        Find<YButton>(getDialog(), u"ok").Click({});
    });
    backend->WhenIdle([&] {
        isTold = true;
        getDialog().CloseWindow(1);
    });
    YShowStyleConfiguration(style, owner);
    EXPECT_TRUE(isTold) << "also when the user has closed the window at once";
}

TEST_F(StyleWindow, PresetsShowTheirColorsSideBySide) {
    const YColor colors[4] = {};
    // A single color gets a picture 48 wide, while several get 24 each, so four make 96.
    for (const auto& [count, width] : {std::pair(1, 48), std::pair(4, 4 * 24)}) {
        const YContentDataRef content = YMakeColorPicture(std::span(colors, count), owner);
        EXPECT_EQ(std::get<std::shared_ptr<const YBitmap>>(content->picture)->GetWidth(), width);
    }
}

TEST_F(StyleWindow, ColorsKeepTheirHueInTheDarkAndTravelByTheClipboard) {
    YColorEditor editor(nullptr, u"editor", YColor(0, 0, 255, 128));
    const auto look = [&](const YString& name) { return Find<YTracker>(editor, name).GetValue()->GetText(); };
    const YString hue = look(u"Hue");
    // Black has no hue or saturation of its own. The editor keeps those of the blue before it, and
    // so raising the value to its end gives blue 255 again rather than white or red.
    editor.SetColor(YColor(0, 0, 0, 128));
    EXPECT_EQ(look(u"Hue"), hue);
    EXPECT_EQ(look(u"Saturation"), u"255");
    EXPECT_EQ(look(u"Value"), u"0");
    Find<YTracker>(editor, u"Value").SetNormalized(1);
    Pump();
    EXPECT_EQ(editor.GetColor().blue, 255);
    EXPECT_EQ(editor.GetColor().alpha, 128);

    // Calls the handler of a caption button directly, without a mouse. A name that no button has
    // does nothing here and shows in the comparison afterwards.
    const auto press = [](YControl& captioned, const YString& name) {
        for (const auto& button : captioned.GetExtraCaptionButtons())
            if (button->name == name)
                button->OnStyleButtonClick(captioned, false);
    };
    YColorEditor other(nullptr, u"other");
    press(editor, u"copy");
    press(other, u"paste");
    EXPECT_EQ(other.GetColor(), editor.GetColor());
    // Text that is no color must leave the editor as it was when it is pasted.
    YClipboard::Get().SetText(u"a text");
    press(other, u"paste");
    EXPECT_EQ(other.GetColor(), editor.GetColor());
}
