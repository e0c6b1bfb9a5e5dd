/*
 * Keeps one windows object reachable through an atomic pointer and brings work to its loop. A
 * posted event calls the hook set by the registration, which wakes the window system;
 * ProcessPending then delivers the events and repaints marked controls, with pauses between the
 * passes. The pauses and the click guard both compare the system's clock with a stored end time.
 */
#include "windows/YWindows.h"

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "core/YEventProcessor.h"
#include "core/YLock.h"
#include "io/YLoadedLibrary.h"
#include "windows/YControlInvalidator.h"

namespace {

constexpr int kClickGuardMs = 100;
constexpr int kRepaintMs = 40;  // between two passes for marked controls

std::atomic<YWindows*> theWindows;

}  // namespace

// Makes the windows known, and wakes their loop for everything that is posted. Other threads post while they end.
class YWindows::Registration {
public:
    // The hook holds its own reference to the waker, so a thread still inside it after the
    // destructor has run finds a live lock and a null system.
    explicit Registration(YWindows& windows) : waker_(std::make_shared<Waker>()) {
        theWindows = &windows;
        waker_->system = windows.system_.get();
        YGlobalEventProcessor().SetOnPosted([waker = waker_] {
            const YLockGuard lock(waker->lock);
            if (waker->system)
                waker->system->WakeGuiThread();
        });
    }
    ~Registration() {
        YGlobalEventProcessor().SetOnPosted(nullptr);
        // Taking the lock waits for a call of WakeGuiThread that is under way; later ones see
        // null. The window system is destroyed only after this.
        const YLockGuard lock(waker_->lock);
        waker_->system = nullptr;
        theWindows = nullptr;
    }
    Registration(const Registration&) = delete;
    Registration& operator=(const Registration&) = delete;

private:
    struct Waker {
        YLock lock;
        YWindowSystem* system = nullptr;
    };
    std::shared_ptr<Waker> waker_;
};

YWindows::YWindows(std::unique_ptr<YWindowSystem> system, std::unique_ptr<YStyle> defaultStyle)
    : system_(std::move(system)),
      defaultStyle_(std::move(defaultStyle)),
      registration_(std::make_unique<Registration>(*this)) {
    // The registration is built last, as it reads system_, but before these two calls, so Get()
    // already answers during them.
    system_->Initialize(*this);
    defaultStyle_->LoadDefinition(*this);
}

// Defined here because the unique_ptr needs the complete Registration, which the header only
// declares.
YWindows::~YWindows() = default;

YWindows* YWindows::Get() { return theWindows; }

void YWindows::ShareWith(const YLoadedLibrary& library) {
    YGuard("YWindows::ShareWith", [&] { library.CallService("YWindowsConfiguration", Get()); });
}

void YWindows::AddServices(YModule& module) {
    static Registration* shared = nullptr;  // stays when the process ends: other threads may still post
    module.AddService(u"YWindowsConfiguration", [](void* windows) {
        // The old registration goes first, since its end sets theWindows to null and so makes room
        // for the new one. A null argument just ends the sharing.
        delete std::exchange(shared, nullptr);
        if (windows && !theWindows)
            shared = new Registration(*static_cast<YWindows*>(windows));
        return 0;
    });
    // Styles are files, so these two have nothing to do.
    module.AddService(u"YWindowsCreateStyle", [](void*) { return 0; });
    module.AddService(u"YWindowsRegisterStyle", [](void*) { return 0; });
}

void YWindows::ReapplyStyle(const YStyle& style) {
    // Loops over a copy, so that adding or removing windows meanwhile can't invalidate the
    // iterators.
    for (YControl* window : std::vector(windows_))
        if (&window->GetStyle() == &style)
            window->InvalidateMinimalSizes();
}

bool YWindows::IsRegisteredWindow(const YControl* window) const { return std::ranges::count(windows_, window) > 0; }

void YWindows::RequestUpdate() { system_->WakeGuiThread(); }

void YWindows::ProcessPending() {
    YGlobalEventProcessor().ProcessPending();
    if (!YControlInvalidator::IsAnyMarked())
        return;
    const int64_t now = system_->GetTimeMs();
    // After a pass at 1000 ms the next is due at 1040: a call at 1015 keeps the marks and asks to
    // be woken in 25 ms. The initial INT64_MIN lets the first pass run at once.
    if (now < nextRepaintMs_)
        return system_->WakeAfter(static_cast<int>(nextRepaintMs_ - now));
    nextRepaintMs_ = now + kRepaintMs;
    YControlInvalidator::RepaintMarked();
}

void YWindows::SetForcedPointer(std::optional<YStdCursor> shape) {
    forcedPointer_ = shape;
    if (YControl* active = system_->GetActiveWindow())
        active->UpdatePointerShape();
}

bool YWindows::IsClickGuardOver() const { return system_->GetTimeMs() >= clickGuardEndMs_; }
// A guard started at 5000 ms holds through 5099 and is over at 5100.
void YWindows::StartClickGuard() { clickGuardEndMs_ = system_->GetTimeMs() + kClickGuardMs; }

YRect YWindows::GetScreenWorkArea(const YControl* control) const {
    if (!control)
        return system_->GetWorkArea({});
    // The centre of the control picks the screen, so one that straddles two screens belongs to the
    // one with its middle.
    const YRect rect = control->GetRect().MovedBy(control->GetScreenOrigin());
    return system_->GetWorkArea(YPoint{rect.left + rect.Width() / 2, rect.top + rect.Height() / 2});
}
