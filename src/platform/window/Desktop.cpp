/*
 * Keeps the state of the windows by number and turns calls into backend requests and messages. A
 * call looks its window up, changes the entry and tells the backend; where a handler may have
 * destroyed the window meanwhile, it is looked up again. Focus has two halves: GiveFocus moves it
 * in the window system, MoveFocus changes focus_ and tells both windows. Showing, hiding,
 * destroying and following the host share the focus order, the capture and the popup grab, and
 * bring them up to date in a fixed order. Clipboard requests are answered aside and wake the
 * message loop.
 */
#include "platform/window/Desktop.h"

#include <cmath>
#include <utility>

namespace native {

namespace {

constexpr std::chrono::milliseconds kClipboardPatience(500);

// 0 inside the rectangle. The end is exclusive: from 0 to 100, place 99 gives 0 and place 100
// gives 1. The 64-bit places keep the differences from overflowing.
double Distance(const Rect& rect, Point point) {
    const auto beyond = [](std::int64_t place, int first, int end) {
        return static_cast<double>(std::max({first - place, std::int64_t{0}, place - end + 1}));
    };
    return std::hypot(beyond(point.x, rect.left, rect.right), beyond(point.y, rect.top, rect.bottom));
}

// Window systems count in 16 bits. What damaged settings ask for ends there.
Rect Limited(const Rect& rect) {
    const auto limit = [](int place) { return std::clamp(place, -32767, 32767); };
    return {limit(rect.left), limit(rect.top), limit(rect.right), limit(rect.bottom)};
}

}  // namespace

Desktop::Desktop(std::unique_ptr<Backend> backend) : backend_(std::move(backend)) {}

Desktop::~Desktop() {
    loops_.EndAll();
    // The highest number goes first, so windows created later, such as popups, go before older
    // ones.
    while (!windows_.empty())
        Destroy(windows_.rbegin()->first);
}

void Desktop::SetProcedure(Procedure procedure) { procedure_ = std::move(procedure); }

void Desktop::SetProcedure(WindowId window, Procedure procedure) {
    if (Window* found = Find(window))
        found->procedure = std::make_shared<const Procedure>(std::move(procedure));
}

WindowId Desktop::Create(void* tag, const std::string& title, Rect rect, WindowId owner) {
    CheckThread();
    rect = Limited(rect);
    const WindowId window = ++lastWindow_;
    // Comes before the entry is made, so a refusal that throws leaves no window behind in the map.
    backend_->CreateWindow(window, title, rect, owner);
    windows_[window] = {.tag = tag, .rect = rect, .owner = owner};
    return window;
}

void Desktop::Destroy(WindowId window) {
    CheckThread();
    if (!Find(window))
        return;
    // While the window still exists for the system, so that the heir gets the focus and not a
    // window of the system's choice.
    PassFocusOn(window);
    windows_.erase(window);  // before the others hear of it, so that it hears nothing any more
    std::erase_if(raw_, [=](const Input& input) { return input.window == window; });
    std::erase_if(characters_, [=](const Message& message) { return message.window == window; });
    {
        // Other threads may post at this moment; the other queues need no lock.
        std::lock_guard lock(postLock_);
        std::erase_if(posted_, [=](const Message& message) { return message.window == window; });
    }
    if (capture_ == window)
        capture_ = 0;
    UpdateGrab();
    backend_->DestroyWindow(window);
    // Needs the entry gone already: the focus moves on and the heir is told, after the window
    // itself has left.
    LeaveFocus(window);
}

bool Desktop::Exists(WindowId window) const { return Find(window); }

void* Desktop::Tag(WindowId window) const {
    const Window* found = Find(window);
    return found ? found->tag : nullptr;
}

void Desktop::Attach(WindowId window, std::uintptr_t host) {
    Window* found = Find(window);
    if (!found)
        return;
    if (found->visible)
        Show(window, ShowAs::Hidden);
    found = Find(window);  // whoever heard of that may have destroyed the window
    if (!found)
        return;
    // In a host the window sits at 0, 0 and keeps its size; set free, it keeps the rectangle it
    // has.
    const Rect rect = host ? Rect{0, 0, found->rect.Width(), found->rect.Height()} : found->rect;
    // Stays 0 if Reparent throws, so the window then counts as free.
    found->host = 0;
    backend_->Reparent(window, host, rect);
    found->host = host;
    found->rect = rect;
    found->origin = backend_->Origin(window);
    found->isHostHidden = host && !backend_->IsHostVisible(window);
}

bool Desktop::IsAttached(WindowId window) const {
    const Window* found = Find(window);
    return found && found->host;
}

void Desktop::FollowHost(WindowId window) {
    Window* editor = Find(window);
    if (!editor || !editor->host)
        return;
    const bool isHidden = !LookAtHost(window, *editor);
    // Goes on at a change alone, so calling this in every turn costs one look at the host.
    if (std::exchange(editor->isHostHidden, isHidden) == isHidden)
        return;
    // Holds the windows that belong to the editor, not the editor itself. Their `visible` stays
    // true, which is how they are found again when the host comes back.
    std::vector<WindowId> open;
    for (const auto& [id, other] : windows_)
        if (other.visible && EditorOf(other) == window)
            open.push_back(id);
    for (const WindowId id : open) {
        Window& other = *Find(id);
        other.minimised = false;  // window managers minimise it together with its host
        backend_->Map(id, isHidden ? ShowAs::Hidden : other.popup ? ShowAs::Popup : ShowAs::Normal);
        Invalidate(id);
    }
    UpdateGrab();
    // A hidden window must keep neither the pointer nor the focus, though the library still takes
    // it for open.
    if (isHidden && std::ranges::count(open, capture_))
        ReleaseCapture();
    if (isHidden && std::ranges::count(open, focus_))
        MoveFocus(0);  // which closes menus
}

bool Desktop::LookAtHost(WindowId window, Window& editor) {
    const bool isVisible = backend_->IsHostVisible(window);
    if (isVisible)  // a hidden one stands elsewhere, or nowhere
        editor.origin = backend_->Origin(window);
    return isVisible;
}

// Climbs to the topmost owner: for a popup of a dialog of an editor, that is the editor. Window
// numbers begin at 1, so owner 0 is never found and comes back as 0.
WindowId Desktop::EditorOf(const Window& window) const {
    const Window* owner = Find(window.owner);
    return owner && owner->owner ? EditorOf(*owner) : window.owner;
}

bool Desktop::IsAway(const Window& window) const {
    const Window* editor = Find(EditorOf(window));
    return editor && editor->isHostHidden;
}

void Desktop::SetRect(WindowId window, Rect rect) {
    Window* found = Find(window);
    if (!found)
        return;
    rect = Limited(rect);
    // The host decides the place, so a call that merely moves a hosted window ends at the
    // comparison below.
    if (found->host)
        rect = {0, 0, rect.Width(), rect.Height()};
    if (rect == found->rect)
        return;
    backend_->Place(window, rect);
    TakeRect(window, rect);
}

void Desktop::TakeRect(WindowId window, Rect rect) {
    Window* found = Find(window);
    const Rect before = std::exchange(found->rect, rect);
    // A mere move needs no new picture and sends no message.
    if (before.Width() == rect.Width() && before.Height() == rect.Height())
        return;
    Invalidate(window);
    Send({.window = window, .kind = Kind::Size, .rect = rect});
}

Rect Desktop::GetRect(WindowId window) {
    Window* found = Find(window);
    if (!found)
        return {};
    if (!found->host)
        return found->rect;
    // Hosts move their window without telling, so the place is asked anew; while hidden, the last
    // one seen stays.
    LookAtHost(window, *found);
    return found->RectInHost();
}

void Desktop::Show(WindowId window, ShowAs how) {
    Window* found = Find(window);
    if (!found)
        return;
    if (how == ShowAs::Hidden) {
        if (!found->visible)
            return;
        // Cleared before UpdateGrab, which goes by these flags and so finds the newest popup that
        // is left.
        found->visible = found->popup = found->minimised = false;
        UpdateGrab();
        // Before the window goes from the screen; focus_ stays as it is until DropPointerAndFocus
        // tells the windows.
        PassFocusOn(window);
        backend_->Map(window, how);
        DropPointerAndFocus(window);
        return;
    }
    FollowHost(EditorOf(*found));  // which may have appeared since the last turn
    found = Find(window);          // whoever heard of that may have destroyed the window
    if (!found)
        return;
    // True also for a window that comes back from being minimised, as it needs a new picture as
    // well.
    const bool appears = !found->visible || found->minimised;
    found->visible = true;
    found->minimised = how == ShowAs::Minimised;
    found->popup = how == ShowAs::Popup;
    // A new window that is no popup ends the time in which Activate leaves the focus to another
    // program.
    if (appears && !found->popup)
        isUserElsewhere_ = false;
    // Behind a hidden host just the state is kept; FollowHost maps the window when the host
    // appears.
    if (!IsAway(*found))
        backend_->Map(window, how);
    if (found->minimised) {
        DropPointerAndFocus(window);
    } else if (appears) {
        Invalidate(window);
    }
    UpdateGrab();
}

void Desktop::DropPointerAndFocus(WindowId window) {
    if (capture_ == window)
        ReleaseCapture();
    LeaveFocus(window);
}

bool Desktop::IsVisible(WindowId window) const {
    const Window* found = Find(window);
    // A hosted window asks the backend at once; the others go by what FollowHost noted last about
    // their editor.
    return found && found->visible && (found->host ? backend_->IsHostVisible(window) : !IsAway(*found));
}

bool Desktop::IsMinimised(WindowId window) const {
    const Window* found = Find(window);
    return found && found->minimised;
}

void Desktop::SetTitle(WindowId window, const std::string& title) {
    if (Find(window))
        backend_->SetTitle(window, title);
}

void Desktop::SetShape(WindowId window, std::span<const Rect> parts) {
    if (Find(window))
        backend_->SetShape(window, parts);
}

void Desktop::SetLimits(WindowId window, Point smallest, Point largest) {
    if (Find(window))
        backend_->SetLimits(window, smallest, largest);
}

void Desktop::AcceptFiles(WindowId window, bool accept) {
    if (Find(window))
        backend_->AcceptFiles(window, accept);
}

void Desktop::Activate(WindowId window) {
    CheckThread();
    const Window* found = Find(window);
    if (!found || IsAway(*found))
        return;
    if (isUserElsewhere_) {
        if (found->popup)  // it lost the focus to another popup, which has closed now, and would keep the grab
            Send({.window = window, .kind = Kind::FocusLost});
        return;
    }
    if (!found->host)
        backend_->Raise(window);
    // Before MoveFocus, whose messages may lead a handler to activate a third window; afterwards,
    // this would take the focus from that one again.
    GiveFocus(window);
    MoveFocus(window);
}

WindowId Desktop::FocusWindow() const { return focus_; }

std::string Desktop::TitleUnderPointer() { return backend_->TitleUnderPointer(); }

void Desktop::MoveFocus(WindowId winner) {
    if (winner == focus_)
        return;
    // Changed before any message goes out, so handlers already see the new focus.
    const WindowId loser = std::exchange(focus_, winner);
    std::erase(focusOrder_, winner);
    const Window* found = Find(winner);
    // If window 3, owned by 2, follows window 1, the order becomes 1, 2, 3. When 3 closes, 2
    // inherits the focus before 1 does.
    if (found && !found->popup && found->owner && !std::ranges::count(focusOrder_, found->owner))
        focusOrder_.push_back(found->owner);  // comes next, though it never had the focus
    if (found)
        focusOrder_.push_back(winner);
    Send({.window = loser, .kind = Kind::FocusLost, .other = winner});
    if (focus_ == winner)  // the loser may have given the focus to a third window
        Send({.window = winner, .kind = Kind::FocusGot, .other = loser});
}

void Desktop::GiveFocus(WindowId window) {
    const Window* found = Find(window);
    // Window 0 ends here too, so without an heir the window system isn't asked.
    if (!found || found->popup)  // a popup hears the keys through its grab, and the window below keeps its active look
        return;
    backend_->GiveFocus(window);
    // What was heard before tells of an older focus.
    std::erase_if(raw_, [](const Input& input) {
        return input.kind == Input::Kind::FocusIn || input.kind == Input::Kind::FocusOut;
    });
}

// Searches from the latest backwards and passes over windows that are hidden, minimised or away
// with their host. 0 when none is left.
WindowId Desktop::HeirOf(WindowId window) const {
    const auto next = std::find_if(focusOrder_.rbegin(), focusOrder_.rend(), [=, this](WindowId candidate) {
        return candidate != window && IsVisible(candidate) && !IsMinimised(candidate);
    });
    return next == focusOrder_.rend() ? 0 : *next;
}

// A window manager that sees a window go with the focus gives it to one of its own choice.
void Desktop::PassFocusOn(WindowId window) {
    if (focus_ == window)
        GiveFocus(HeirOf(window));
}

void Desktop::LeaveFocus(WindowId window) {
    // Repeats what Destroy and hiding did before, but a window that is being minimised comes here
    // without it.
    PassFocusOn(window);
    std::erase(focusOrder_, window);
    if (focus_ == window)
        MoveFocus(HeirOf(window));
}

// The backend grabs pointer and keys for the newest popup, so that a press elsewhere is heard.
void Desktop::UpdateGrab() {
    WindowId popup = 0;
    // The map runs in the order of creation, so the last match is the newest popup; 0 means that
    // none needs the grab.
    for (const auto& [id, window] : windows_)
        if (window.popup && !IsAway(window))
            popup = id;
    // The backend hears of changes alone, so this may be called after any step that could matter.
    if (std::exchange(grab_, popup) != popup)
        backend_->Grab(popup);
}

void Desktop::Capture(WindowId window) {
    if (window == capture_ || !Find(window))
        return;
    const WindowId loser = std::exchange(capture_, window);
    Send({.window = loser, .kind = Kind::CaptureLost, .other = window});
}

void Desktop::ReleaseCapture() {
    // Cleared first, so that what follows is handled as without a capture.
    const WindowId loser = std::exchange(capture_, 0);
    if (!loser)
        return;
    // The window is still there, as Destroy clears capture_ when the captured one goes.
    if (Find(loser)->trackLeave && !GetRect(loser).Contains(Pointer()))  // the pointer left while captured
        Take({.kind = Input::Kind::Leave, .window = loser});
    Send({.window = loser, .kind = Kind::CaptureLost});
}

WindowId Desktop::CaptureWindow() const { return capture_; }

void Desktop::TrackLeave(WindowId window) {
    if (Window* found = Find(window))
        found->trackLeave = true;
}

Point Desktop::Pointer() { return backend_->Pointer(); }

void Desktop::WarpPointer(Point pointer) {
    // A drag that puts the pointer back would count the way of older moves again.
    std::erase_if(raw_, [](const Input& input) { return input.kind == Input::Kind::Move; });
    backend_->Warp(pointer);
}

Point Desktop::ToScreen(WindowId window, Point point) {
    const Rect rect = GetRect(window);
    return {point.x + rect.left, point.y + rect.top};
}

Point Desktop::ToWindow(WindowId window, Point point) {
    const Rect rect = GetRect(window);
    return {point.x - rect.left, point.y - rect.top};
}

std::uint8_t Desktop::Modifiers() { return backend_->Modifiers(); }

void Desktop::Invalidate(WindowId window, Rect rect) {
    // Cut to the window's own area before it joins what waits already.
    if (Window* found = Find(window))
        found->invalid = found->invalid.Around(rect.Common({0, 0, found->rect.Width(), found->rect.Height()}));
}

void Desktop::Invalidate(WindowId window) {
    if (Window* found = Find(window))
        found->invalid = {0, 0, found->rect.Width(), found->rect.Height()};
}

void Desktop::Update(WindowId window) {
    if (!IsVisible(window) || IsMinimised(window))
        return;
    // Goes to the procedure directly, past the queue and whatever waits in it.
    Message paint{.window = window, .kind = Kind::Paint};
    Dispatch(paint);
}

void Desktop::Present(WindowId window, const std::uint32_t* pixels, int stride, Rect rect) {
    const Window* found = Find(window);
    if (!found)
        return;
    // Keeps the backend from reading pixels beyond the window; when nothing is left, it isn't
    // called.
    const Rect shown = rect.Common({0, 0, found->rect.Width(), found->rect.Height()});
    if (!shown.IsEmpty())
        backend_->Put(window, pixels, stride, shown);
}

CursorId Desktop::MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot, int minimalAlpha) {
    std::vector<std::uint32_t> solid(pixels.begin(), pixels.end());
    // With a minimum of 100, 0x80FF0000 has alpha 128 and becomes 0xFFFF0000; with alpha 99 it
    // would become 0.
    for (std::uint32_t& pixel : solid)
        pixel = static_cast<int>(pixel >> 24) < minimalAlpha ? 0 : pixel | 0xFF000000;
    return backend_->MakeCursor(solid, width, hotSpot);
}

void Desktop::FreeCursor(CursorId cursor) { backend_->FreeCursor(cursor); }

void Desktop::SetCursor(WindowId window, CursorId cursor) {
    if (Find(window))
        backend_->SetCursor(window, cursor);
}

std::vector<Screen> Desktop::Screens() { return backend_->Screens(); }

Screen Desktop::ScreenAt(Point point) {
    const std::vector<Screen> screens = Screens();
    // Needs at least one screen. A point inside one has distance 0 to it, and of equally near ones
    // the first wins.
    return *std::ranges::min_element(screens, {}, [=](const Screen& screen) { return Distance(screen.bounds, point); });
}

int Desktop::ClipboardFormat(const std::string& name) { return formats_.Number(name); }

void Desktop::SetClipboard(int format, std::span<const std::byte> bytes) {
    backend_->OfferClipboard(formats_.ToItems(format, bytes));
}

std::optional<std::vector<std::byte>> Desktop::GetClipboard(int format) {
    const auto request = RequestClipboard(format);
    if (request->HasEnded(kClipboardPatience))
        return GetClipboard(format, *request);
    // The user's input needn't wait for this answer any more.
    clipboardRequest_.reset();
    // Kept, since deleting it here would join its thread and wait for the slow program after all.
    // The next late request takes its place.
    lateRequest_ = request;
    return {};
}

std::shared_ptr<ClipboardRequest> Desktop::RequestClipboard(int format) {
    auto request = backend_->RequestClipboard(formats_.TypesOf(format), [this] { Wake(); });
    // A weak pointer: input waits just as long as the caller keeps the request.
    clipboardRequest_ = request;
    return request;
}

std::optional<std::vector<std::byte>> Desktop::GetClipboard(int format, ClipboardRequest& ended) {
    std::optional<ClipboardItem> item = ended.Take();
    // No answer stays distinct from an answer without bytes. What the fetch threw comes out of
    // Take and passes through here.
    if (!item)
        return {};
    return formats_.FromOutside(format, std::move(*item));
}

// The pointer holds while other windows come and go, but not once this one is erased. So search
// again after anything that sends messages.
Desktop::Window* Desktop::Find(WindowId window) {
    const auto found = windows_.find(window);
    return found == windows_.end() ? nullptr : &found->second;
}

const Desktop::Window* Desktop::Find(WindowId window) const { return const_cast<Desktop*>(this)->Find(window); }

}  // namespace native
