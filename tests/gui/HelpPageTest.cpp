/*
 * Checks what the help page of a control says and when its window appears. The first tests build
 * controls in a bare tree and search the text that YGetHelpPage returns. The later ones press F1
 * on a simulated desktop and look for a visible window named "help". That window opens after the
 * key event, so they look for it in queued steps.
 */
#include "controls/YHelpPage.h"

#include "controls/YCaptionButton.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "controls/YTracker.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "lists/YMenu.h"

namespace {

bool Holds(const YString& page, std::u16string_view text) { return page.FindNoCase(text) >= 0; }

YControl* FindPage(const YWindows& windows) {
    for (YControl* window : windows.GetWindows())
        if (window->GetName() == u"help" && window->IsWindowVisible())
            return window;
    return nullptr;
}

}  // namespace

TEST(HelpPage, TellsMeaningAndUse) {
    TestTree tree;
    auto& tracker = tree.root.AddChild<YTracker>(u"gain");
    auto& plain = tree.root.AddChild<YStatic>(u"plain", YContentDataRef::FromText(u"Text"));
    auto& label = tree.root.AddChild<YStatic>(u"label", YContentDataRef::FromText(u"Gain"));
    // The label has no help of its own; as the tracker's twin it must give the same page as the
    // tracker.
    tracker.SetTwin(&label);
    EXPECT_EQ(YGetHelpPage(plain), u"");
    EXPECT_FALSE(Holds(YGetHelpPage(tracker), u"Control meaning"));
    EXPECT_TRUE(Holds(YGetHelpPage(tracker), u"edit the value as text"));

    // Without typing, the hint about editing the value as text has to vanish: the page follows
    // what the control allows when it is asked for.
    tracker.allowsTyping = false;
    tracker.SetHelp(u"<name>Gain</name> makes it louder.");
    const YString page = YGetHelpPage(tracker);
    EXPECT_TRUE(Holds(page, u"Control meaning"));
    EXPECT_TRUE(Holds(page, u"makes it louder"));
    EXPECT_FALSE(Holds(page, u"edit the value as text"));
    EXPECT_EQ(YGetHelpPage(label), page);

    // Texts that come with a preset need not be mark-up.
    tracker.SetHelp(u"louder <<< than before");
    EXPECT_TRUE(Holds(YGetHelpPage(tracker), u"&lt;&lt;&lt; than"));
    EXPECT_NO_THROW(YContentDataRef::FromMarkup(YGetHelpPage(tracker)));
}

TEST(HelpPage, OfAPanelTellsAboutItsVisibleParts) {
    TestTree tree;
    auto& panel = tree.root.AddChild<YPanel>(u"panel");
    for (const YString& name : {YString(u"one"), YString(u"two"), YString(u"three")})
        panel.AddChild<YButton>(name, YContentDataRef()).SetHelp(name + u" helps");
    // Child 1 is "two", because children keep the order in which they were added.
    panel.GetChildren()[1]->SetVisible(false);
    auto& section = panel.AddChild<YPanel>(u"section");
    section.options.isHelpSection = true;
    section.AddChild<YButton>(u"four", YContentDataRef()).SetHelp(u"four helps");
    const YString page = YGetHelpPage(panel);
    EXPECT_TRUE(Holds(page, u"one helps") && Holds(page, u"three helps") && Holds(page, u"four helps"));
    EXPECT_FALSE(Holds(page, u"two helps"));
    EXPECT_TRUE(Holds(page, u"press F1"));
}

TEST(HelpPage, TellsOnceWhatAGroupAndItsSwitchHaveInCommon) {
    TestTree tree;
    auto& group = tree.root.AddChild<YPanel>(u"gate");
    group.SetHelp(u"Silences pauses.");
    // The first button repeats the group's help word for word, the second adds something new.
    for (const YString& help : {YString(u"Silences pauses."), YString(u"Listens to the side-chain.")})
        group.AddCaptionButton(std::make_unique<YCaptionButton>(u"button", YContentDataRef())).help = help;
    const YString page = YGetHelpPage(group);
    const int place = page.FindNoCase(u"Silences");
    EXPECT_GE(place, 0);
    // Searching on from one character after the first find, a negative result means that the text
    // doesn't come twice.
    EXPECT_LT(page.FindNoCase(u"Silences", place + 1), 0);
    EXPECT_TRUE(Holds(page, u"side-chain"));
}

TEST(HelpPage, OpensBehindTheKeyWhichTheHostOnlyGetsWhenThereIsNone) {
    TestDesktop desktop;
    TestWindow window;
    YButton& explained = window.AddButton(u"Explained", YRect::At({0, 0}, 50, 20));
    const YButton& silent = window.AddButton(u"Silent", YRect::At({100, 0}, 50, 20));
    explained.SetHelp(u"It explains itself.");
    window.Open();
    // Returns whether the window took the key. False leaves it to the host, as with "Silent",
    // which has no help.
    const auto pressOn = [&](const YControl& control) {
        const YPoint place = control.GetWindowPosition() + YPoint{3, 3};
        return window.SendSystemEvent({.kind = YSystemEvent::Kind::KeyDown, .point = place, .key = native::kF1});
    };
    EXPECT_FALSE(pressOn(silent));
    EXPECT_FALSE(FindPage(desktop.windows));

    bool wasOpen = false;
    EXPECT_TRUE(pressOn(explained));
    EXPECT_FALSE(FindPage(desktop.windows)) << "the key's own event is over first";
    // Runs inside Pump. It notes whether the page is open and then closes it, so that the checks
    // afterwards can tell both that it came and that Escape removed it.
    desktop.user.WhenIdle([&] {
        wasOpen = FindPage(desktop.windows);
        desktop.user.Key(native::kEscape);
    });
    desktop.Pump();
    EXPECT_TRUE(wasOpen);
    EXPECT_FALSE(FindPage(desktop.windows));
}

TEST(HelpPage, OfAnOpenMenuStaysWhenTheMenuCloses) {
    for (const bool isModal : {false, true}) {
        TestDesktop desktop;
        TestWindow window;
        window.Open();
        YMenu menu(&window);
        menu.SetHelp(u"What can be done.");
        menu.Add(u"Copy", std::nullopt, 1);
        const auto askForHelp = [&] {
            const YPoint place = menu.GetScreenOrigin();
            desktop.user.MoveTo({place.x + 5, place.y + 5});
            desktop.user.Key(native::kF1);
        };
        // ShowModal blocks, so for a modal menu the request must be queued before that call. A
        // modeless menu is open at once and can be asked directly.
        if (isModal) {
            desktop.user.WhenIdle(askForHelp);
        } else {
            menu.ShowModeless();
            askForHelp();
        }
        bool wasOpen = false;
        // Queued after the modal case's request, so F1 comes first in both cases. The page must be
        // seen open here, although the menu has to be closed in the end.
        desktop.user.WhenIdle([&] {
            wasOpen = FindPage(desktop.windows);
            desktop.user.Key(native::kEscape);
        });
        if (isModal)
            menu.ShowModal();
        desktop.Pump();
        EXPECT_FALSE(menu.IsOpen()) << isModal;
        EXPECT_TRUE(wasOpen) << isModal;
    }
}
