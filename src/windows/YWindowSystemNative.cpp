/*
 * Carries out window operations on a native desktop. natives_ leads from a top control to its
 * native window, and the tag given at creation leads back. Most calls just translate coordinates
 * and pass the id on. Requests to show or repaint that come from other threads are queued under
 * foreignLock_ and the desktop is woken. The message loops dispatch native messages and let
 * YWindows do its pending work in between, so Initialize must have run before them, and before
 * Hide and Maximize too.
 */
#include "windows/YWindowSystemNative.h"

#include <cstdlib>
#include <stdexcept>

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "core/YEventProcessor.h"
#include "graphics/YAlphaMask.h"
#include "style/YCursor.h"
#include "windows/YWindows.h"

namespace {

constexpr uint32_t kNativeCursor = YTag("NCur");
constexpr uint8_t kLeastShape = 100;  // a window's shape begins where its mask is so strong

// Other than native rectangles, ours include right and bottom.
native::Rect ToNative(const YRect& rect) { return {rect.left, rect.top, rect.right + 1, rect.bottom + 1}; }
// A native rectangle 0, 0, 100, 50 becomes 0, 0, 99, 49, and ToNative leads back to the first. An
// empty one gets a right edge one less than its left.
YRect FromNative(const native::Rect& rect) { return {rect.left, rect.top, rect.right - 1, rect.bottom - 1}; }
native::Point ToNative(YPoint point) { return {point.x, point.y}; }
YPoint FromNative(native::Point point) { return {point.x, point.y}; }

// The sum of both axis distances, which is enough to compare which of two points is nearer.
int GetDistance(native::Point a, native::Point b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

// Hangs on a YCursor, which may outlive the desktop. The weak pointer lets the destructor skip
// freeing when the desktop has gone, and lets SetCursor notice that the id belongs to another one.
struct NativeCursor : YObject {
    NativeCursor(std::weak_ptr<native::Desktop> desktop, native::CursorId id) : desktop(std::move(desktop)), id(id) {}
    ~NativeCursor() override {
        if (const auto alive = desktop.lock())
            alive->FreeCursor(id);
    }
    std::weak_ptr<native::Desktop> desktop;
    native::CursorId id;
};

// One accepting control anywhere in the tree is enough, since the native window takes files as a
// whole.
bool AcceptsFiles(const YControl& control) {
    return control.options.acceptsFiles ||
           std::ranges::any_of(control.GetChildren(), [](const auto& child) { return AcceptsFiles(*child); });
}

}  // namespace

YWindowSystemNative::YWindowSystemNative(std::unique_ptr<native::Backend> backend)
    : desktop_(std::make_shared<native::Desktop>(std::move(backend))) {
    desktop_->SetProcedure([this](native::Message& message) {
        return YGuard("YWindowSystemNative::Handle", std::intptr_t{0}, [&] { return Handle(message); });
    });
    YClipboard::Install(&clipboard_);
}

// The library holds a pointer to clipboard_, so it is withdrawn here, before the members are
// destroyed.
YWindowSystemNative::~YWindowSystemNative() { YClipboard::Install(nullptr); }

void YWindowSystemNative::Initialize(YWindows& windows) { windows_ = &windows; }
YComponentDescription YWindowSystemNative::GetDescription() const { return {u"Native window-system"}; }

// Works for a control at any depth, as the search starts from its top level. The pointer stays
// valid while other windows are added, but not once this window's entry is erased.
YWindowSystemNative::NativeWindow* YWindowSystemNative::Find(const YControl& window) {
    const auto found = natives_.find(&window.GetTopLevel());
    return found == natives_.end() ? nullptr : &found->second;
}
const YWindowSystemNative::NativeWindow* YWindowSystemNative::Find(const YControl& window) const {
    return const_cast<YWindowSystemNative*>(this)->Find(window);
}
native::WindowId YWindowSystemNative::GetNativeWindow(const YControl& window) const {
    const NativeWindow* found = Find(window);
    return found ? found->id : 0;
}
// Relies on CreateNativeWindow having given the control's address as the tag.
YControl* YWindowSystemNative::ControlOf(native::WindowId window) const {
    return static_cast<YControl*>(desktop_->Tag(window));
}

// The entry's key is the window itself, while Find looks for the top level, so the window must be
// a top control. The right side of the assignment runs first, so the entry gets made after Create
// has returned. After a runtime error no entry remains, and the caller gets the library's own
// exception.
void YWindowSystemNative::CreateNativeWindow(YControl& window, const YRect& rect) {
    const YControl* owner = window.GetWindowRecord().owner;
    try {
        natives_[&window].id = desktop_->Create(&window, window.GetCaption().ToUtf8(), ToNative(rect),
                                                owner ? GetNativeWindow(*owner) : 0);
    } catch (const std::runtime_error&) {
        natives_.erase(&window);
        YRaise(u"Could not create a window.");
    }
}

// The entry goes last, so it can still be found while the desktop destroys the window. Its absence
// then ends a modal loop of this window and drops queued requests for it.
void YWindowSystemNative::DestroyNativeWindow(YControl& window) {
    desktop_->Destroy(GetNativeWindow(window));
    natives_.erase(&window);
}

void YWindowSystemNative::AttachToHostWindow(YControl& window, uintptr_t host) {
    desktop_->Attach(GetNativeWindow(window), host);
}

void YWindowSystemNative::Forget(YControl& control) { desktop_->Forget(&control); }

void YWindowSystemNative::Show(YControl& window) {
    // A request without a part means show, not repaint. thread_ is the thread that constructed
    // this object. While the desktop is serving, another thread goes straight on as well.
    if (std::this_thread::get_id() != thread_ && !desktop_->IsServing())
        return Post({&window, {}});
    desktop_->Show(GetNativeWindow(window),
                   window.GetWindowOptions().isMenu ? native::ShowAs::Popup : native::ShowAs::Normal);
}

void YWindowSystemNative::Hide(YControl& window) {
    desktop_->Show(GetNativeWindow(window), native::ShowAs::Hidden);
    windows_->StartClickGuard();
}

bool YWindowSystemNative::IsVisible(const YControl& window) const {
    return desktop_->IsVisible(GetNativeWindow(window));
}

void YWindowSystemNative::Activate(YControl& window) { desktop_->Activate(GetNativeWindow(window)); }
YControl* YWindowSystemNative::GetActiveWindow() const { return ControlOf(desktop_->FocusWindow()); }

void YWindowSystemNative::SetTitle(YControl& window) {
    desktop_->SetTitle(GetNativeWindow(window), window.GetCaption().ToUtf8());
}

void YWindowSystemNative::SetRect(YControl& window, const YRect& rect) {
    desktop_->SetRect(GetNativeWindow(window), ToNative(rect));
}

YRect YWindowSystemNative::GetRect(const YControl& window) const {
    return FromNative(desktop_->GetRect(GetNativeWindow(window)));
}

void YWindowSystemNative::SetShape(YControl& window, const YAlphaMask& shape) {
    std::vector<native::Rect> parts;
    // A run in row 3 from 10 to 19 becomes the rectangle 10, 3, 20, 4, because native edges lie
    // one past the last pixel.
    for (const YAlphaMask::Run& run : shape.FindRuns(kLeastShape))
        parts.push_back({run.first, run.row, run.last + 1, run.row + 1});
    desktop_->SetShape(GetNativeWindow(window), parts);
}

void YWindowSystemNative::Maximize(YControl& window) {
    NativeWindow* found = Find(window);
    // A filled restored also marks the window as maximised. A second call must stop here, or it
    // would overwrite the old place with the work area.
    if (!found || found->restored)
        return;
    found->restored = desktop_->GetRect(found->id);
    desktop_->SetRect(found->id, ToNative(windows_->GetScreenWorkArea(&window)));
}

void YWindowSystemNative::Restore(YControl& window) {
    NativeWindow* found = Find(window);
    if (!found)
        return;
    // Being minimised comes first and leaves restored alone: a window that was maximised and then
    // minimised needs one call to reappear and a second to regain its old place.
    if (desktop_->IsMinimised(found->id))
        return desktop_->Show(found->id, native::ShowAs::Restored);
    // Emptied before the move, so IsMaximized already answers false while the rectangle changes.
    if (const auto rect = std::exchange(found->restored, {}))
        desktop_->SetRect(found->id, *rect);
}

void YWindowSystemNative::Minimize(YControl& window) {
    desktop_->Show(GetNativeWindow(window), native::ShowAs::Minimised);
}

bool YWindowSystemNative::IsMaximized(const YControl& window) const {
    const NativeWindow* found = Find(window);
    return found && found->restored;
}

// A collapsed window gets its present size as both limits, which fixes it. Otherwise the upper
// limit is raised by the minimal size, so that the two do not contradict each other.
YWindowSystemNative::SizeLimits YWindowSystemNative::GetSizeLimits(const YControl& window) {
    if (window.IsCollapsed())
        return {window.GetSize(), window.GetSize()};
    const YSize least = window.GetMinimalSize();
    return {least, window.GetTrackSizeLimit().Raised(least)};
}

void YWindowSystemNative::ApplyOptions(YControl& window) {
    const native::WindowId id = GetNativeWindow(window);
    const auto [least, most] = GetSizeLimits(window);
    // An embedded window gets no size limits, but the desktop is told about dropped files either
    // way.
    if (!window.GetWindowRecord().isEmbedded)
        desktop_->SetLimits(id, {least.width, least.height}, {most.width, most.height});
    desktop_->AcceptFiles(id, AcceptsFiles(window));
}

// The first screen counts as the main one, so the desktop must know at least one.
YRect YWindowSystemNative::GetWorkArea(std::optional<YPoint> nearest) const {
    return FromNative((nearest ? desktop_->ScreenAt(ToNative(*nearest)) : desktop_->Screens().front()).workArea);
}

void YWindowSystemNative::Invalidate(YControl& window, const YRect& part) {
    if (std::this_thread::get_id() == thread_)
        return desktop_->Invalidate(GetNativeWindow(window), ToNative(part));
    Post({&window, part});
}

// The request is stored before the wake, or the woken thread might find the list empty. The lock
// is released first, so that thread need not wait for it.
void YWindowSystemNative::Post(ForeignRequest request) {
    {
        const YLockGuard lock(foreignLock_);
        foreignRequests_.push_back(request);
    }
    desktop_->Wake();
}

void YWindowSystemNative::TakeForeignRequests() {
    // The list is swapped out so that the work runs without the lock. Meanwhile other threads can
    // post, and their requests wait for the next round.
    std::vector<ForeignRequest> requests;
    {
        const YLockGuard lock(foreignLock_);
        requests.swap(foreignRequests_);
    }
    for (const auto& [window, part] : requests) {
        // The pointer serves just as a key until the entry is found, because the window may have
        // been deleted since the request was made.
        const auto found = natives_.find(window);
        if (found == natives_.end())  // it has ended
            continue;
        if (part)
            desktop_->Invalidate(found->second.id, ToNative(*part));
        else
            Show(*window);
    }
}

void YWindowSystemNative::Update(YControl& window) { desktop_->Update(GetNativeWindow(window)); }

void YWindowSystemNative::SetMouseCapture(YControl& window, bool capture) {
    const native::WindowId id = GetNativeWindow(window);
    if (capture)
        desktop_->Capture(id);
    else if (desktop_->CaptureWindow() == id)
        desktop_->ReleaseCapture();
}

void YWindowSystemNative::TrackMouseLeave(YControl& window) { desktop_->TrackLeave(GetNativeWindow(window)); }
YPoint YWindowSystemNative::GetCursorPosition() const { return FromNative(desktop_->Pointer()); }
YPoint YWindowSystemNative::GetCursorPositionInWindow(const YControl& window) const {
    return FromNative(desktop_->ToWindow(GetNativeWindow(window), desktop_->Pointer()));
}

// Some desktops ignore the wish silently, and the user goes on moving meanwhile.
bool YWindowSystemNative::SetCursorPosition(YControl& window, YPoint point) {
    if (!desktop_->CanWarpPointer())
        return false;
    const native::Point wanted = desktop_->ToScreen(GetNativeWindow(window), ToNative(point));
    const native::Point before = desktop_->Pointer();
    // Without this early answer the comparison below would be 0 < 0 and report a failure, though
    // the pointer is where it should be.
    if (before == wanted)
        return true;
    desktop_->WarpPointer(wanted);
    const native::Point now = desktop_->Pointer();
    // Success means nearer to the goal than to the start. From 100, 100 to 200, 100, a pointer now
    // at 190, 100 gives 10 < 90, so true; one that stayed gives 100 < 0, so false.
    return GetDistance(now, wanted) < GetDistance(now, before);
}

void YWindowSystemNative::PreventDoubleClick() { desktop_->PreventDoubleClick(); }

void YWindowSystemNative::SetCursor(YControl& window, const YCursor& cursor) {
    // The native cursor is made once and kept with the YCursor. It is made anew when the kept one
    // belongs to another desktop or to one that has ended.
    auto* made = cursor.attachments.Get<NativeCursor>(kNativeCursor);
    if (!made || made->desktop.lock() != desktop_) {
        std::vector<uint32_t> pixels;
        // Alpha takes the highest byte: alpha 255, red 16, green 32 and blue 48 become 0xFF102030.
        for (const YColor color : cursor.GetImage().GetPixels())
            pixels.push_back(uint32_t{color.alpha} << 24 | color.red << 16 | color.green << 8 | color.blue);
        const native::CursorId id = desktop_->MakeCursor(pixels, cursor.GetImage().GetWidth(),
                                                         ToNative(cursor.GetHotSpot()), cursor.GetMinimalAlpha());
        cursor.attachments.SetOwned(kNativeCursor, std::make_unique<NativeCursor>(desktop_, id));
        made = cursor.attachments.Get<NativeCursor>(kNativeCursor);
    }
    desktop_->SetCursor(GetNativeWindow(window), made->id);
}

YModifiers YWindowSystemNative::GetModifierState() const { return {desktop_->Modifiers()}; }

void YWindowSystemNative::SetInputEnabled(bool mouse, bool keyboard) {
    mouseEnabled_ = mouse;
    keyboardEnabled_ = keyboard;
}

// The control's address tells the timers of one window apart, and Forget uses the same address.
void YWindowSystemNative::SetTimer(YControl& control, int milliseconds) {
    desktop_->SetTimer(GetNativeWindow(control), &control, milliseconds);
}

int YWindowSystemNative::ProcessPendingMessages() {
    // Both limits leave messages for the next time: others want to go on, too.
    constexpr int kMost = 1024, kMostInARow = 11;
    int count = 0;
    int madeInARow = 0;  // messages that are made when somebody asks, and so never end
    // Poll stands last in the condition: once a limit is reached no further message is taken out,
    // which would otherwise be lost. Eleven made messages in a row end the round, while one of
    // another kind starts that count again.
    for (native::Message message; count < kMost && madeInARow < kMostInARow && desktop_->Poll(message); count++) {
        const bool isMade = message.kind == native::Kind::Paint || message.kind == native::Kind::Timer ||
                            message.kind == native::Kind::Wake;
        madeInARow = isMade ? madeInARow + 1 : 0;
        desktop_->Dispatch(message);
        windows_->ProcessPending();  // a click may open a dialog, which the next one must find
    }
    // Pending work gets its turn even when no message came.
    if (count == 0)
        windows_->ProcessPending();
    return count;
}

void YWindowSystemNative::RunTurn() {
    desktop_->RunTurn([this] { ProcessPendingMessages(); });
}

void YWindowSystemNative::RunModalLoop(YControl& window) {
    NativeWindow* found = Find(window);
    if (!found)
        return;
    found->hasEnded = false;
    const YControl* owner = window.GetWindowRecord().owner;
    // Looks the dialog up afresh each time, since it may be destroyed during the loop and found
    // would then point to an erased entry.
    const auto isOver = [this, dialog = &window] {  // or the dialog itself is gone
        const auto place = natives_.find(dialog);
        return place == natives_.end() || place->second.hasEnded;
    };
    const YEventProcessor::Loop loop(YGlobalEventProcessor());
    // The loop is registered under the owner, the same key by which EndDialogs ends it; a dialog
    // without an owner stands for itself.
    desktop_->RunModal(owner ? owner : &window, isOver, [this] { windows_->ProcessPending(); });
    constexpr int kUnanswered = 2;
    // The loop can also stop without a result, for instance through EndDialogs. The dialog then
    // gets one here, provided it still exists.
    if (!isOver())
        EndModal(window, kUnanswered);
}

void YWindowSystemNative::EndModal(YControl& window, int result) {
    NativeWindow* found = Find(window);
    // The exchange lets the first result through and turns later calls away. The wake comes after
    // the result is stored, so the loop finds it when it looks again.
    if (!found || std::exchange(found->hasEnded, true))
        return;
    window.GetWindowRecord().modalResult = result;
    desktop_->Wake();
}

void YWindowSystemNative::EndDialogs(YControl& owner) { desktop_->EndLoops(&owner); }

void YWindowSystemNative::RunMessageLoop() {
    const YEventProcessor::Loop loop(YGlobalEventProcessor());
    // Runs until Next answers false. Pending work follows each message here too, but no limit
    // interrupts the loop.
    for (native::Message message; desktop_->Next(message);) {
        desktop_->Dispatch(message);
        windows_->ProcessPending();
    }
}

void YWindowSystemNative::Quit() { desktop_->Quit(); }
void YWindowSystemNative::WakeGuiThread() { desktop_->Wake(); }

// The timer needs some window, so it borrows whichever comes first in the map. Its key is this
// object, which keeps it apart from the timers of controls. Without a window no timer is set.
void YWindowSystemNative::WakeAfter(int milliseconds) {
    if (!natives_.empty())
        desktop_->SetTimer(natives_.begin()->second.id, this, milliseconds);
}

int64_t YWindowSystemNative::GetTimeMs() const { return desktop_->NowMs(); }
