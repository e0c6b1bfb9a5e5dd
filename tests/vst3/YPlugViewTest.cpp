/*
 * Plays the host for a plug-in view: TestFrame is the window and the event loop that the view
 * registers with, TestView the content that it opens and closes. attached() and removed() frame
 * the time in which the view has a parent and handlers in the loop. Sizes travel both ways, from
 * the host by onSize() and from the view by RequestSize(), which asks resizeView(); a frame may
 * answer from inside that call or later. The tests read the public fields of both to see what
 * arrived.
 */
#include "platform/vst3/YPlugView.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Vst3;

namespace {

// A number in the form of a pointer; nothing here reads from it.
void* const kParent = reinterpret_cast<void*>(0x1400007);

class TestView final : public YPlugView {
public:
    // Must happen in this class: in the destructor of the base, Close() would no longer reach the
    // override here.
    ~TestView() override { Detach(); }

    // 0 while the view is closed.
    std::uintptr_t parent = 0;
    YViewSize size{700, 400};
    int idles = 0;
    bool growsWhenSized = false;

private:
    bool Open(std::uintptr_t window) override { return parent = window, true; }
    void Close() override { parent = 0; }
    void Idle() override { idles++; }
    int GetEventDescriptor() override { return 5; }
    YViewSize GetSize() override { return size; }
    YViewSize GetSmallestSize() override { return {300, 200}; }
    void SetSize(YViewSize wanted) override {
        size = wanted;
        // Asks for one more pixel from inside the host's own resizing, which could go on for ever
        // if each request went through.
        if (growsWhenSized)
            RequestSize({wanted.width + 1, wanted.height});
    }
};

// A host's window and event loop in one object, as some hosts have it.
class TestFrame final : public YObjectWith<IPlugFrame, IRunLoop> {
public:
    tresult resizeView(IPlugView* view, ViewRect* rect) override {
        resizes++;
        asked = *rect;
        // Either the host sizes the view before it returns, or it just agrees and onSize() comes
        // later.
        return answersLater ? kResultOk : view->onSize(rect);
    }
    tresult registerEventHandler(IEventHandler* handler, int) override { return events = handler, kResultOk; }
    tresult unregisterEventHandler(IEventHandler*) override { return events = nullptr, kResultOk; }
    tresult registerTimer(ITimerHandler* handler, std::uint64_t) override {
        timer = takesTimers ? handler : nullptr;
        return takesTimers ? kResultOk : kNotImplemented;
    }
    tresult unregisterTimer(ITimerHandler*) override { return timer = nullptr, kResultOk; }

    // Set while something is registered and null again afterwards, so tests can see whether the
    // view has left the loop.
    IEventHandler* events = nullptr;
    ITimerHandler* timer = nullptr;
    int resizes = 0;
    ViewRect asked{};
    bool answersLater = false;
    bool takesTimers = true;
};

class Vst3View : public testing::Test {
protected:
    TestFrame frame_;
    // Declared after the frame and so destroyed before it: the view can still take its handlers
    // out of the loop.
    YRef<TestView> view_ = YRef<TestView>::Adopt(new TestView);
};

}  // namespace

TEST_F(Vst3View, IsServedByTheLoopOfTheHostUntilItIsRemoved) {
    EXPECT_EQ(view_->setFrame(&frame_), kResultOk);
    for (int round = 0; round < 2; round++) {
        ASSERT_EQ(view_->attached(kParent, kX11WindowType), kResultOk);
        EXPECT_EQ(view_->parent, 0x1400007u);
        // Keeps the handler alive beyond removed(), for the late call below.
        const YRef timer(frame_.timer);
        frame_.timer->onTimer();
        frame_.events->onFDIsSet(5);
        // The timer and the event count one each: 2 after the first round, 4 after the second.
        EXPECT_EQ(view_->idles, 2 * round + 2);

        if (round == 1)
            view_->setFrame(nullptr);  // some hosts take it away first
        EXPECT_EQ(view_->removed(), kResultOk);
        // Holds in the second round as well, where the view no longer has a frame to ask for the
        // loop.
        EXPECT_EQ(frame_.timer, nullptr);
        EXPECT_EQ(frame_.events, nullptr);
        EXPECT_EQ(view_->parent, 0u);
        timer->onTimer();  // a late call
        EXPECT_EQ(view_->idles, 2 * round + 2);
    }
}

TEST_F(Vst3View, StaysClosedWhereNothingWouldServeIt) {
    // There is no frame yet, and so no loop. The next tries fail for one reason each: no timers, a
    // foreign window type, no parent.
    EXPECT_NE(view_->attached(kParent, kX11WindowType), kResultOk);
    view_->setFrame(&frame_);
    frame_.takesTimers = false;
    EXPECT_NE(view_->attached(kParent, kX11WindowType), kResultOk);
    frame_.takesTimers = true;
    EXPECT_NE(view_->attached(kParent, "HWND"), kResultOk);
    EXPECT_NE(view_->attached(nullptr, kX11WindowType), kResultOk);
    EXPECT_EQ(view_->parent, 0u);
}

TEST_F(Vst3View, LeavesTheLoopWhenItIsReleasedWhileOpen) {
    view_->setFrame(&frame_);
    ASSERT_EQ(view_->attached(kParent, kX11WindowType), kResultOk);
    // Lets go of the last reference without removed() before it.
    view_ = {};
    EXPECT_EQ(frame_.timer, nullptr);
}

TEST_F(Vst3View, AgreesWithTheHostOnItsSize) {
    // Without a frame there is nobody to ask.
    EXPECT_FALSE(view_->RequestSize({800, 500}));
    view_->setFrame(&frame_);
    view_->growsWhenSized = true;  // and asks again from inside
    EXPECT_TRUE(view_->RequestSize({800, 500}));
    // The request for 801 that SetSize() makes meanwhile does not reach the host.
    EXPECT_EQ(frame_.resizes, 1);
    ViewRect rect{};
    EXPECT_EQ(view_->getSize(&rect), kResultOk);
    EXPECT_EQ(rect.right, 800);
    EXPECT_EQ(rect.bottom, 500);

    rect = {10, 10, 20, 900};
    EXPECT_EQ(view_->checkSizeConstraint(&rect), kResultOk);
    // The width of 10 grows to the smallest one: 10 + 300 = 310. The height of 890 is more than
    // 200 and stays.
    EXPECT_EQ(rect.right, 310);
    EXPECT_EQ(rect.bottom, 900);
    // The difference of these edges does not fit into 32 bits; the width has to end as 0.
    rect = {INT32_MAX, 0, INT32_MIN, 0};
    EXPECT_EQ(view_->onSize(&rect), kResultOk);
    EXPECT_EQ(view_->size.width, 0);
}

TEST_F(Vst3View, HasRoomInAHostThatOpensItTiny) {
    view_->setFrame(&frame_);
    for (const bool answersLater : {false, true}) {
        frame_.answersLater = answersLater;
        frame_.resizes = 0;
        ASSERT_EQ(view_->attached(kParent, kX11WindowType), kResultOk);
        // The round before left the width at 250.
        view_->size = {700, 400};
        const auto tell = [&](int width) {
            ViewRect rect{0, 0, width, 200};
            EXPECT_EQ(view_->onSize(&rect), kResultOk);
            return view_->size.width;
        };
        // The view keeps its 700 and asks the host for them once, not again at the second tiny
        // size.
        for (const int tiny : {300, 100})
            EXPECT_EQ(tell(tiny), 700) << answersLater;
        EXPECT_EQ(frame_.resizes, 1);
        EXPECT_EQ(frame_.asked.right, 700);
        // Once the host has given enough room, each size counts as wanted, even 250, which is
        // below the smallest width of 300.
        for (const int width : {800, 250})  // then a hand makes it small
            EXPECT_EQ(tell(width), width);
    }
}
