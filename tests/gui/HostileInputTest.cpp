/*
 * Gives real controls senseless saved numbers and a huge text, and checks that they go on working.
 * The state test saves a window, spoils the attributes of one item at a time, restores the result
 * and uses the controls; at the end an undamaged restore must give the same state again. The paste
 * test compares lengths before and after typing, so a lost or doubled character shows.
 */
#include "controls/YMultiLineEdit.h"
#include "gui/TestDesktop.h"
#include "io/YClipboard.h"
#include "io/YMemoryStream.h"
#include "tools/window/YControlsWindow.h"

// What other programs, damaged files and curious people give to controls. Nothing crashes, and nothing takes long.

namespace {

// 2147483647 is the largest 32-bit integer, so adding one to it overflows, and the smallest 64-bit
// one has no positive counterpart.
constexpr std::u16string_view kSenseless[] = {u"nan", u"-1", u"2147483647", u"-9223372036854775808", u""};

struct HostileInput : testing::Test, TestDesktop {
    static std::string Print(const YXMLItem& item) {
        YMemoryStream stream;
        item.Save(stream, YXMLLayout::Indented);
        return {reinterpret_cast<const char*>(stream.Span().data()), stream.Span().size()};
    }
    // Paints everything, and uses each control a little.
    void Use(YControlsWindow& window) {
        window.InvalidateMinimalSizes();
        window.PaintWindow(true);
        Use(window, window);
        Pump();
    }
    // Goes depth first through the children. Events are sent to the window at a point 3 pixels
    // inside the control, so the window itself finds the receiver.
    void Use(YControl& window, YControl& control) {
        const YPoint place = control.GetWindowPosition() + YPoint{3, 3};
        for (const auto kind : {YSystemEvent::Kind::MouseMove, YSystemEvent::Kind::MouseWheel})
            window.SendSystemEvent({.kind = kind, .point = place, .wheel = 120});
        for (const auto& child : control.GetChildren())
            Use(window, *child);
    }
};

}  // namespace

TEST_F(HostileInput, StatesMayHoldAnyNumbers) {
    YControlsWindow window(YLoadControlsDocument());
    window.Get(u"colour").options.savesChildren = true;  // else it keeps its present colour
    window.ShowWindow();
    for (const int tab : {1, 2, 3, 0}) {
        window.Get<YTabSet>(u"tabs").Select(tab);
        Pump();
    }
    YXMLItem state(u"state");
    window.SaveState(state);
    std::vector<YXMLItem*> items;
    state.Walk([&](YXMLItem& item) {
        if (!item.GetAttributes().empty())
            items.push_back(&item);
        return true;
    });
    EXPECT_GT(items.size(), 30u);
    for (YXMLItem* item : items) {
        // The copy supplies the names and old values while the item itself is overwritten.
        const YXMLItem before(*item);
        for (const std::u16string_view value : kSenseless) {
            for (const YAttribute& attribute : before.GetAttributes())
                if (!YSameName(attribute.name, u"id") && !YSameName(attribute.name, u"name"))
                    item->SetAttribute(attribute.name, YString(value));
            window.RestoreState(state);
            Use(window);
        }
        // Put back before the next item, so that one item at a time is senseless.
        for (const YAttribute& attribute : before.GetAttributes())
            item->SetAttribute(attribute.name, attribute.value);
    }
    window.RestoreState(state);
    YXMLItem after(u"state");
    window.SaveState(after);
    EXPECT_EQ(Print(after), Print(state)) << "nothing has remained";
}

TEST_F(HostileInput, AnythingMayBePasted) {
    constexpr int kMegabytes = 10;
    YString endless;
    while (endless.GetLength() < kMegabytes << 20)
        endless.Append(u"one two\u0001\tthree\n\xD800 four <b> ");
    TestWindow window;
    auto& line = window.AddChild<YEdit>(u"line");
    auto& text = window.AddChild<YMultiLineEdit>(u"text");
    line.SetSize({200, 20});
    text.SetSize({200, 100});
    window.Open();
    YClipboard::Get().SetText(endless);
    for (YEdit* edit : {&line, static_cast<YEdit*>(&text)}) {
        edit->SetFocus();
        edit->Paste();
        // Read after the paste, since an edit may change what it takes; x and Backspace must then
        // cancel out.
        const int length = edit->GetText().GetLength();
        EXPECT_GE(length, kMegabytes << 20);
        user.Type(u"x");
        user.Key(native::kBackspace);
        user.Key(native::kHome);
        Pump();
        EXPECT_EQ(edit->GetText().GetLength(), length);
        window.PaintWindow(true);
    }
}
