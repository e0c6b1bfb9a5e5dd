/*
 * Exercises events whose handlers belong to targets, called at once or posted to a processor that
 * runs them in ProcessPending. Ending a target removes its handlers, and ending an event drops its
 * posted calls, also in the middle of a call. Listeners record the numbers they hear, so order and
 * omissions show in one list. The last test checks which handlers a key press reaches.
 */
#include "core/YEvent.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>

#include "core/YKeyboardShortcut.h"
#include "core/YThread.h"
#include "support/WaitUntil.h"

using testing::ElementsAre;
using IntEvent = YEvent<YOnItemParams<int>>;

namespace {

// Writes down what it hears.
struct Listener : YEventTarget {
    std::vector<int> heard;
    void Hear(const YOnItemParams<int>& params) { heard.push_back(params.item); }
};

YOnItemParams<int> Item(int item) { return {{}, item}; }

}  // namespace

TEST(Event, CallsItsHandlersInOrderAndSaysWhetherThereWasOne) {
    IntEvent event;
    Listener listener;
    EXPECT_FALSE(event.CallHandlers());
    event.AddHandler(&listener, &Listener::Hear);
    // The same target may have several handlers; the negated number tells them apart.
    // RemoveHandlersOf takes both away.
    event.AddHandler(&listener, [&](const auto& params) { listener.heard.push_back(-params.item); });
    EXPECT_TRUE(event.CallHandlers(Item(1)));
    EXPECT_THAT(listener.heard, ElementsAre(1, -1));
    event.RemoveHandlersOf(&listener);
    EXPECT_FALSE(event.HasHandlers());
}

TEST(Event, ForgetsTargetsThatEnd) {
    IntEvent first;
    auto second = std::make_unique<IntEvent>();
    Listener stays;
    auto goes = std::make_unique<Listener>();
    // Both events know both listeners, so the two ways of ending can be tried: an event before its
    // targets, then a target before its event.
    for (IntEvent* event : {&first, second.get()}) {
        event->AddHandler(goes.get(), &Listener::Hear);
        event->AddHandler(&stays, &Listener::Hear);
    }
    second.reset();
    goes.reset();
    first.CallHandlers(Item(3));
    EXPECT_THAT(stays.heard, ElementsAre(3));
}

// Each step runs inside a handler that stands between two others, `before` and `after`.
TEST(Event, HandlersMayChangeAndDestroyWhatIsAroundThem) {
    // Event, actor and the listener after it sit behind pointers, so that a step can end each of
    // them during the call.
    struct Scene {
        std::unique_ptr<IntEvent> event = std::make_unique<IntEvent>();
        std::unique_ptr<Listener> actor = std::make_unique<Listener>();
        std::unique_ptr<Listener> after = std::make_unique<Listener>();
        Listener added;
        int heardAfter = 0;
    };
    struct {
        const char* step;
        void (*act)(Scene&);
        // How often the handler behind the actor runs: 1 if it is still there, 0 if the step took
        // it or the event away. Calling again gives 2, one from the inner call and one from the
        // outer.
        int heardAfter;
    } cases[] = {
        {"nothing", [](Scene&) {}, 1},
        {"removes itself", [](Scene& s) { s.event->RemoveHandlersOf(s.actor.get()); }, 1},
        {"destroys itself", [](Scene& s) { s.actor.reset(); }, 1},
        {"removes the next", [](Scene& s) { s.event->RemoveHandlersOf(s.after.get()); }, 0},
        {"destroys the next", [](Scene& s) { s.after.reset(); }, 0},
        {"destroys the event", [](Scene& s) { s.event.reset(); }, 0},
        {"destroys everything", [](Scene& s) { s.event.reset(), s.actor.reset(), s.after.reset(); }, 0},
        {"adds many",
         [](Scene& s) {
             // Enough handlers to make the list grow while it is being walked. They report to
             // `added`, so they don't change the count.
             for (int i = 0; i < 100; i++)
                 s.event->AddHandler(&s.added, &Listener::Hear);
         },
         1},
        {"calls again", [](Scene& s) { s.event->CallHandlers(Item(0)); }, 2},
    };
    for (const auto& [step, act, heardAfter] : cases) {
        // Direct and posted calls must behave alike, each with a fresh scene.
        for (const bool posted : {false, true}) {
            Scene scene;
            YEventProcessor processor;
            int depth = 0;
            // The text in the closure must outlive the handler's own removal.
            const YString text = YString(u"closure of ") + YString(step);
            scene.event->AddHandler(scene.actor.get(), [&scene, &depth, act = act, text](const auto&) {
                // Only the first entry acts. Without this the step that calls again would never
                // end.
                if (depth++ == 0)
                    act(scene);
                EXPECT_EQ(text.Mid(0, 7), u"closure");
            });
            scene.event->AddHandler(scene.after.get(), [&scene](const auto&) { scene.heardAfter++; });
            if (posted) {
                scene.event->Post(processor, Item(1));
                processor.ProcessPending();
            } else {
                scene.event->CallHandlers(Item(1));
            }
            EXPECT_EQ(scene.heardAfter, heardAfter) << step << (posted ? ", posted" : "");
        }
    }
}

TEST(Event, ForwardingKeepsPostedCallsPosted) {
    IntEvent source;
    Listener listener;
    auto relay = std::make_unique<IntEvent>();
    source.Forward(*relay);
    relay->AddHandler(&listener, &Listener::Hear);
    YEventProcessor processor;
    // Posted first but heard last: the relay must pass the call on when the processor runs it, not
    // at once.
    source.Post(processor, Item(1));
    source.CallHandlers(Item(2));
    EXPECT_THAT(listener.heard, ElementsAre(2));
    processor.ProcessPending();
    EXPECT_THAT(listener.heard, ElementsAre(2, 1));
    // The end of the relay also takes the forwarding out of the source, which is left without
    // handlers.
    relay.reset();
    EXPECT_FALSE(source.HasHandlers());
}

TEST(Event, AHandlerThatThrowsLeavesTheEventUsable) {
    IntEvent event;
    Listener listener;
    auto thrower = std::make_unique<Listener>();
    event.AddHandler(thrower.get(), [](const auto&) { throw YException(u"no"); });
    event.AddHandler(&listener, &Listener::Hear);
    YEventProcessor processor;
    event.Post(processor, Item(1));
    event.Post(processor, Item(2));
    // The exception leaves ProcessPending during the first call, before the listener's turn, so
    // the listener never hears 1. The second call stays in the queue.
    EXPECT_THROW(processor.ProcessPending(), YException);
    // With the thrower gone, the next run delivers the remaining call, and the event works as
    // before.
    thrower.reset();
    processor.ProcessPending();
    EXPECT_THAT(listener.heard, ElementsAre(2));
}

TEST(EventProcessor, DeliversInTheOrderOfPostingAndWhatHandlersPostInTheSameTurn) {
    YEventProcessor processor;
    int woken = 0;
    // Runs once for each call that is queued, three times before the drain.
    processor.SetOnPosted([&] { woken++; });
    IntEvent a, b, deaf;
    Listener listener;
    a.AddHandler(&listener, [&](const YOnItemParams<int>& params) {
        EXPECT_EQ(params.processor, &processor);
        listener.Hear(params);
        // Posted while the queue is being drained, so 4 must come after 2 and 3 but still in the
        // same ProcessPending.
        if (params.item == 1)
            a.Post(processor, Item(4));
    });
    b.AddHandler(&listener, &Listener::Hear);
    // A post to an event without handlers is not queued: it returns false and wakes nobody.
    EXPECT_FALSE(deaf.Post(processor, Item(9)));
    EXPECT_EQ(woken, 0);
    a.Post(processor, Item(1));
    b.Post(processor, Item(2));
    a.Post(processor, Item(3));
    EXPECT_EQ(woken, 3);
    EXPECT_TRUE(listener.heard.empty());
    processor.ProcessPending();
    EXPECT_THAT(listener.heard, ElementsAre(1, 2, 3, 4));
}

TEST(EventProcessor, DropsTheCallsOfEventsThatEndOrCancel) {
    YEventProcessor processor;
    Listener listener;
    IntEvent stays, cancels;
    auto ends = std::make_unique<IntEvent>();
    for (IntEvent* event : {&stays, &cancels, ends.get()}) {
        event->AddHandler(&listener, &Listener::Hear);
        // Only the event that stays posts a 1, so a 2 in the list would mean that a dropped call
        // got through.
        event->Post(processor, Item(event == &stays ? 1 : 2));
    }
    ends.reset();
    cancels.CancelPending();
    processor.ProcessPending();
    EXPECT_THAT(listener.heard, ElementsAre(1));
}

TEST(EventProcessor, KnowsWhetherSomeoneDrainsIt) {
    YEventProcessor processor;
    EXPECT_FALSE(processor.IsPumped());
    {
        // A Loop object counts as draining for as long as it lives, even if nothing is processed.
        const YEventProcessor::Loop loop(processor);
        EXPECT_TRUE(processor.IsPumped());
    }
    EXPECT_FALSE(processor.IsPumped());
    // Calls to ProcessPending count as well, without a Loop, but only for a while: after a pause
    // of 550 ms the processor no longer counts as pumped.
    EXPECT_TRUE(test::WaitUntil([&] { return processor.IsPumped(); }, [&] { processor.ProcessPending(); }));
    std::this_thread::sleep_for(std::chrono::milliseconds(550));
    EXPECT_FALSE(processor.IsPumped());
}

TEST(KeyboardShortcut, HearsItsOwnKeysOnly) {
    // Bits of the modifier mask. A set kButton makes no difference to a match, while shift and
    // control do.
    constexpr int kButton = 1, kShift = 16, kControl = 32;
    YOnKeyboardShortcut shortcuts;
    Listener listener;
    const auto add = [&](int name, YKeyboardShortcut shortcut) {
        shortcuts.AddHandler(
            &listener, [&listener, name](const auto&) { listener.heard.push_back(name); }, shortcut);
    };
    add(1, {.key = 'S', .modifiers = kControl});
    // With `subset`, further modifiers may be held: control and shift reach this handler but not
    // the exact one above. Shift alone lacks control and reaches neither.
    add(2, {.key = 'S', .modifiers = kControl, .subset = true});
    // Hears the preview pass only, as the other two hear only the normal one.
    add(3, {.key = 'P', .preview = true});
    struct {
        int key, modifiers;
        bool preview;
        std::vector<int> heard;
    } cases[] = {
        {'S', kControl, false, {1, 2}},
        {'S', kControl | kButton, false, {1, 2}},
        {'S', kControl | kShift, false, {2}},
        {'S', kShift, false, {}},
        {'S', kControl, true, {}},
        {'P', 0, true, {3}},
        {'P', 0, false, {}},
        {'P', kShift, true, {}},
    };
    for (const auto& [key, modifiers, preview, heard] : cases) {
        listener.heard.clear();
        YEventProcessor processor;
        const YOnKeyboardShortcutParams pressed{{}, key, modifiers, 0, 0, preview};
        // Post already tells whether a handler matches, before any has run.
        EXPECT_EQ(shortcuts.Post(processor, pressed), !heard.empty());
        processor.ProcessPending();
        EXPECT_EQ(listener.heard, heard) << char(key) << modifiers << preview;
    }
}
