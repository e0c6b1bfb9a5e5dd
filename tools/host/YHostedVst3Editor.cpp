/*
 * Shows a VST 3 view in an X11 window and lends it an event loop. The view is made when GetSize or
 * Open first needs it, and a YFrame is set on it, with which the view registers descriptors and
 * timers. Serve passes on what is ready and returns without waiting, so the owner has to call it
 * again and again. Close, Serve and Resize use the view or its frame unchecked and therefore come
 * after a successful Open.
 */
#include "tools/host/YHostedVst3Editor.h"

#include <poll.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "platform/vst3/YObjectWith.h"

using namespace Vst3;
using std::chrono::milliseconds;
using std::chrono::steady_clock;

namespace {

YHostedEditor::YSize SizeOf(const ViewRect& rect) { return {rect.right - rect.left, rect.bottom - rect.top}; }

}  // namespace

// The window and the event loop, as the view sees them.
class YHostedVst3Editor::YFrame final : public YObjectWith<IPlugFrame, IRunLoop> {
public:
    explicit YFrame(YHostedVst3Editor& editor) : editor_(editor) {}

    tresult resizeView(IPlugView* view, ViewRect* size) override {
        // The owner of the window decides first; when it declines, the view isn't told of a new
        // size and gets kResultFalse.
        return editor_.onWish(SizeOf(*size)) ? view->onSize(size) : kResultFalse;
    }
    tresult registerEventHandler(IEventHandler* handler, int descriptor) override {
        readers_.push_back({YRef(handler), descriptor});
        return kResultOk;
    }
    tresult unregisterEventHandler(IEventHandler* handler) override {
        // Drops each registration of the handler, whatever its descriptor.
        std::erase_if(readers_, [=](const YReader& reader) { return reader.handler.Get() == handler; });
        return kResultOk;
    }
    tresult registerTimer(ITimerHandler* handler, std::uint64_t period) override {
        // Due at once: the first call comes with the next Serve, not after one period.
        timers_.push_back({YRef(handler), milliseconds(period), steady_clock::now()});
        return kResultOk;
    }
    tresult unregisterTimer(ITimerHandler* handler) override {
        std::erase_if(timers_, [=](const YTimer& timer) { return timer.handler.Get() == handler; });
        return kResultOk;
    }

    // What is called may register and leave.
    void Serve() {
        // Walks over a copy, so a handler that registers or unregisters doesn't invalidate the
        // loop. The copied references keep the handlers alive meanwhile.
        for (const YReader& reader : std::vector(readers_)) {
            pollfd state{reader.descriptor, POLLIN, 0};
            // A timeout of 0 returns at once. Errors and hang-ups count as well, since poll
            // reports them unasked.
            if (poll(&state, 1, 0) > 0)
                reader.handler->onFDIsSet(reader.descriptor);
        }
        const auto now = steady_clock::now();
        std::vector<YRef<ITimerHandler>> due;
        for (YTimer& timer : timers_)
            if (timer.next <= now) {
                // Counts from now, not from the missed time: a timer of 40 ms that is served 100
                // ms late fires once and is due again 40 ms later.
                timer.next = now + timer.period;
                due.push_back(timer.handler);
            }
        // Called after the loop over timers_ has ended, because a handler may change that list.
        for (const YRef<ITimerHandler>& handler : due)
            handler->onTimer();
    }

private:
    struct YReader {
        YRef<IEventHandler> handler;
        int descriptor;
    };
    struct YTimer {
        YRef<ITimerHandler> handler;
        milliseconds period;
        steady_clock::time_point next;
    };

    YHostedVst3Editor& editor_;
    std::vector<YReader> readers_;
    std::vector<YTimer> timers_;
};

YHostedVst3Editor::YHostedVst3Editor(IEditController& controller) : controller_(controller) {}

YHostedVst3Editor::~YHostedVst3Editor() {
    // The frame refers to this editor, so the view must let go of it before the editor is gone.
    if (view_)
        view_->setFrame(nullptr);
}

bool YHostedVst3Editor::MakeView() {
    if (view_)
        return true;
    view_ = YRef<IPlugView>::Adopt(controller_.createView(kEditorViewName));
    if (!view_ || view_->isPlatformTypeSupported(kX11WindowType) != kResultTrue)
        return false;
    frame_ = YRef<YFrame>::Adopt(new YFrame(*this));
    view_->setFrame(frame_.Get());
    return true;
}

YHostedEditor::YSize YHostedVst3Editor::GetSize() {
    ViewRect rect{};
    return MakeView() && view_->getSize(&rect) == kResultOk ? SizeOf(rect) : YSize();
}

bool YHostedVst3Editor::Open(std::uintptr_t window) {
    return MakeView() && view_->attached(reinterpret_cast<void*>(window), kX11WindowType) == kResultOk;
}

void YHostedVst3Editor::Close() { view_->removed(); }
void YHostedVst3Editor::Serve() { frame_->Serve(); }

YHostedEditor::YSize YHostedVst3Editor::Resize(YSize wish) {
    ViewRect rect{0, 0, wish.width, wish.height};
    // The view may correct the rectangle in place, so the size returned can differ from the wish.
    view_->checkSizeConstraint(&rect);
    view_->onSize(&rect);
    return SizeOf(rect);
}
