/*
 * Lets a GUI thread paint, type and pull while other threads change the same controls through
 * their public calls. Each tree gets a lock in its window record before the threads start, and the
 * controls have to work under it without any help from the caller. Expectations are few, since the
 * point is that the threads overlap for many rounds without a crash, a deadlock or a torn value.
 * Atomic flags end the open loops, and every thread is joined before the tree goes.
 */
#include <thread>

#include "controls/YEdit.h"
#include "controls/YKnob.h"
#include "controls/YStatic.h"
#include "controls/YTracker.h"
#include "gui/TestTree.h"
#include "io/YClipboard.h"
#include "io/YValueNumber.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

// The GUI thread paints and lays out while others change controls and ask for repaints.
TEST(ControlsThreads, OthersChangeATreeWhileItIsPainted) {
    TestTree tree({100, 100});
    tree.root.GetWindowRecord().lock = std::make_shared<YERWLock>();
    YControl& group = tree.root.AddChild<YControl>(u"group");
    group.SetSize({80, 80});
    for (int i = 0; i < 8; i++)
        group.AddChild<YControl>(YString::FromInteger(i)).SetSize({10 * i + 10, 10});
    tree.Show();

    std::vector<std::thread> others;
    for (int thread = 0; thread < 2; thread++)
        others.emplace_back([&, thread] {
            for (int i = 0; i < 300; i++) {
                // Both threads walk the same eight children, one step apart: at i = 7 the first
                // takes child 7 and the second child 0. They keep meeting on neighbours while the
                // GUI thread paints them.
                YControl& child = *group.GetChildren()[(i + thread) % 8];
                child.SetEnabled(i % 3 == 0);
                child.Invalidate();
                // The width runs from 1 to 80 and is never zero.
                child.SetSize({i % 80 + 1, 10});
            }
        });
    for (int i = 0; i < 100; i++) {
        tree.root.PaintWindow(false);
        tree.root.RequestLayout();
    }
    for (std::thread& other : others)
        other.join();
    // With the others joined, one more painting settles all that is still marked. After it nothing
    // may be left to repaint.
    tree.root.PaintWindow(false);
    EXPECT_TRUE(tree.Repaint().empty());
}

TEST(ControlsThreads, OthersReadAndReplaceWhatSomebodyTypes) {
    TestTree tree({100, 20});
    tree.root.GetWindowRecord().lock = std::make_shared<YERWLock>();
    YEdit& edit = tree.root.AddChild<YEdit>(u"edit", YString(), false);
    YStatic& label = tree.root.AddChild<YStatic>(u"label", YContentDataRef());
    tree.root.SetClientControl(&edit);
    edit.SetMaximalLength(50);
    tree.Show();
    edit.SetFocus();

    // hasBegun holds the typing back until the other thread has finished a whole round, so the two
    // really overlap. isOver ends that thread, which has no count of its own.
    std::atomic<bool> hasBegun = false, isOver = false;
    std::thread other([&] {
        for (int i = 0; !isOver; i++) {
            const YEditText::Range selection = edit.GetSelection();
            // Both ends must come from the same moment. Taken one by one during typing, they could
            // belong to different selections and be out of order.
            EXPECT_LE(selection.first, selection.end);
            edit.BeginsSentence();
            label.SetContent(YContentDataRef::FromText(edit.GetText()));
            if (i % 4 == 0)
                edit.SetText(YString::FromInteger(i));
            if (i == 0)
                hasBegun = true;
        }
    });
    while (!hasBegun)
        std::this_thread::yield();
    for (int i = 0; i < 300; i++) {
        tree.root.SendSystemEvent({.kind = Kind::Character, .character = u'a'});
        tree.Send(Kind::LeftDoubleClick, {3, 10});
        // Copies, pastes twice and selects all. Pasting would make the text grow from round to
        // round, but the maximal length of 50 set above bounds it.
        for (const int key : {u'C', u'V', u'V', u'A'})
            tree.SendKey(Kind::KeyDown, key, native::kControl);
        for (const int key : {native::kLeft, native::kBackspace, native::kEnd})
            tree.SendKey(Kind::KeyDown, key);
        edit.Cut();
        label.GetContent()->GetText();
        tree.root.PaintWindow(false);
    }
    isOver = true;
    other.join();
}

TEST(ControlsThreads, OthersReplaceAValueThatAHandPulls) {
    const auto make = [] { return std::make_unique<YValueNumber<double>>(500.0, 0.0, 1000.0); };
    TestTree tree({100, 40});
    tree.root.GetWindowRecord().lock = std::make_shared<YERWLock>();
    const std::vector<YControlValue*> controls{&tree.root.AddChild<YKnob>(u"knob", make()),
                                               &tree.root.AddChild<YTracker>(u"tracker", make())};
    for (int i = 0; i < 2; i++) {
        controls[i]->SetPosition({0, 20 * i});
        controls[i]->SetSize({100, 20});
    }
    tree.Show();
    std::atomic<bool> isOver = false;
    std::thread other([&] {
        // Values are replaced only while a control is pressed, so that the exchange falls into the
        // middle of a pull.
        while (!isOver)
            for (YControlValue* control : controls)
                if (control->IsPressed())
                    control->SetValue(make());
    });
    for (int i = 0; i < 300; i++) {
        // Knob and tracker lie above each other, 20 pixels high each: even rounds press at 10 in
        // the knob, odd ones at 30 in the tracker. The nine steps upward end at 1 and 21, still
        // inside the same control.
        const int y = i % 2 * 20 + 10;
        tree.Send(Kind::LeftDown, {5, y});
        for (int pulled = 1; pulled < 10; pulled++)
            tree.Send(Kind::MouseMove, {5, y - pulled});
        // Escape comes before the release, so giving up a pull is also tried against a value that
        // may have been exchanged since the press.
        tree.SendKey(Kind::KeyDown, native::kEscape);
        tree.Send(Kind::LeftUp, {5, y});
    }
    isOver = true;
    other.join();
}
