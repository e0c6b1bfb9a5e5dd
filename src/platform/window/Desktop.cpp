#include "platform/window/Desktop.h"

#include <cassert>
#include <cstdlib>
#include <limits>
#include <utility>

namespace native {

namespace {

constexpr int kDoubleClickMs = 500, kDoubleClickPixels = 4;
constexpr int kShortestTimer = 10;

std::int64_t Distance(const Rect& rect, Point point) {
    const std::int64_t x = std::max({rect.left - point.x, 0, point.x - rect.right + 1});
    const std::int64_t y = std::max({rect.top - point.y, 0, point.y - rect.bottom + 1});
    return x * x + y * y;
}

}  // namespace

Desktop::Desktop(std::unique_ptr<Backend> backend) : backend_(std::move(backend)) {}

Desktop::~Desktop() {
    loops_.EndAll();
    while (!windows_.empty())
        Destroy(windows_.rbegin()->first);
}

void Desktop::SetProcedure(Procedure procedure) { procedure_ = std::move(procedure); }

void Desktop::SetProcedure(WindowId window, Procedure procedure) {
    if (Window* found = Find(window))
        found->procedure = std::make_shared<const Procedure>(std::move(procedure));
}

WindowId Desktop::Create(void* tag, const std::string& title, Rect rect, bool inTaskbar) {
    CheckThread();
    const WindowId window = ++lastWindow_;
    backend_->CreateWindow(window, title, rect, inTaskbar);
    windows_[window] = {.tag = tag, .rect = rect};
    return window;
}

void Desktop::Destroy(WindowId window) {
    CheckThread();
    if (!Find(window))
        return;
    windows_.erase(window);  // first, so that it hears nothing any more
    std::erase_if(raw_, [=](const Input& input) { return input.window == window; });
    std::erase_if(characters_, [=](const Message& message) { return message.window == window; });
    {
        std::lock_guard lock(postLock_);
        std::erase_if(posted_, [=](const Message& message) { return message.window == window; });
    }
    if (capture_ == window)
        capture_ = 0;
    UpdateGrab();
    backend_->DestroyWindow(window);
    LeaveFocus(window);
}

bool Desktop::Exists(WindowId window) const { return Find(window); }

void Desktop::SetTag(WindowId window, void* tag) {
    if (Window* found = Find(window))
        found->tag = tag;
}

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
    found = Find(window);  // those who heard of it may have destroyed it
    if (!found)
        return;
    const Rect rect = host ? Rect{0, 0, found->rect.Width(), found->rect.Height()} : found->rect;
    found->host = 0;
    backend_->Reparent(window, host, rect);
    found->host = host;
    found->rect = rect;
}

bool Desktop::IsAttached(WindowId window) const {
    const Window* found = Find(window);
    return found && found->host;
}

void Desktop::SetRect(WindowId window, Rect rect) {
    Window* found = Find(window);
    if (!found)
        return;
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
    if (before.Width() == rect.Width() && before.Height() == rect.Height())
        return;
    Invalidate(window);
    Send({.window = window, .kind = Kind::Size, .rect = rect});
}

Rect Desktop::GetRect(WindowId window) {
    const Window* found = Find(window);
    if (!found)
        return {};
    if (!found->host)
        return found->rect;
    const Point origin = backend_->Origin(window);
    return {origin.x, origin.y, origin.x + found->rect.Width(), origin.y + found->rect.Height()};
}

void Desktop::Show(WindowId window, ShowAs how) {
    Window* found = Find(window);
    if (!found)
        return;
    if (how == ShowAs::Hidden) {
        if (!found->visible)
            return;
        found->visible = found->popup = found->minimised = false;
        UpdateGrab();
        backend_->Map(window, how);
        DropPointerAndFocus(window);
        return;
    }
    const bool appears = !found->visible || found->minimised;
    found->visible = true;
    found->minimised = how == ShowAs::Minimised;
    found->popup = how == ShowAs::Popup;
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
    return found && found->visible && (!found->host || backend_->IsHostVisible(window));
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
    if (!found)
        return;
    if (!found->host)
        backend_->Raise(window);
    if (!found->popup)  // a popup hears the keys through its grab, and the window below keeps its active look
        backend_->GiveFocus(window);
    MoveFocus(window);
}

WindowId Desktop::FocusWindow() const { return focus_; }

std::string Desktop::TitleUnderPointer() { return backend_->TitleUnderPointer(); }

void Desktop::MoveFocus(WindowId winner) {
    if (winner == focus_)
        return;
    const WindowId loser = std::exchange(focus_, winner);
    std::erase(focusOrder_, winner);
    if (winner)
        focusOrder_.push_back(winner);
    Send({.window = loser, .kind = Kind::FocusLost, .other = winner});
    if (focus_ == winner)  // the loser may have given the focus to a third window
        Send({.window = winner, .kind = Kind::FocusGot, .other = loser});
}

void Desktop::LeaveFocus(WindowId window) {
    std::erase(focusOrder_, window);
    if (focus_ != window)
        return;
    const auto next = std::find_if(focusOrder_.rbegin(), focusOrder_.rend(), [this](WindowId candidate) {
        const Window* found = Find(candidate);
        return found && found->visible && !found->minimised;
    });
    if (next == focusOrder_.rend())
        return MoveFocus(0);
    const WindowId winner = *next;
    if (!Find(winner)->popup)
        backend_->GiveFocus(winner);
    MoveFocus(winner);
}

// The backend grabs pointer and keys for the newest popup, so that a press elsewhere is heard.
void Desktop::UpdateGrab() {
    WindowId popup = 0;
    for (const auto& [id, window] : windows_)
        if (window.popup)
            popup = id;
    if (std::exchange(grab_, popup) != popup)
        backend_->Grab(popup);
}

void Desktop::PressedOutside() {
    std::vector<WindowId> popups;
    for (const auto& [id, window] : windows_)
        if (window.popup)
            popups.push_back(id);
    if (std::erase(popups, focus_))
        MoveFocus(0);
    for (auto popup = popups.rbegin(); popup != popups.rend(); ++popup)
        Send({.window = *popup, .kind = Kind::FocusLost});
}

void Desktop::Capture(WindowId window) {
    if (window == capture_ || !Find(window))
        return;
    const WindowId loser = std::exchange(capture_, window);
    Send({.window = loser, .kind = Kind::CaptureLost, .other = window});
}

void Desktop::ReleaseCapture() {
    const WindowId loser = std::exchange(capture_, 0);
    if (!loser)
        return;
    if (Find(loser)->trackLeave && !GetRect(loser).Contains(Pointer()))  // it left while it was captured
        Take({.kind = Input::Kind::Leave, .window = loser});
    Send({.window = loser, .kind = Kind::CaptureLost});
}

WindowId Desktop::CaptureWindow() const { return capture_; }

void Desktop::TrackLeave(WindowId window) {
    if (Window* found = Find(window))
        found->trackLeave = true;
}

Point Desktop::Pointer() { return backend_->Pointer(); }

void Desktop::WarpPointer(Point pointer) { backend_->Warp(pointer); }

Point Desktop::ToScreen(WindowId window, Point point) {
    const Rect rect = GetRect(window);
    return {point.x + rect.left, point.y + rect.top};
}

Point Desktop::ToWindow(WindowId window, Point point) {
    const Rect rect = GetRect(window);
    return {point.x - rect.left, point.y - rect.top};
}

std::uint8_t Desktop::Modifiers() { return backend_->Modifiers(); }

void Desktop::SetTimer(WindowId window, void* key, int milliseconds) {
    KillTimer(window, key);
    Window* found = Find(window);
    if (!found || milliseconds <= 0)
        return;
    const int period = std::max(milliseconds, kShortestTimer);
    found->timers.push_back({key, period, NowMs() + period});
}

void Desktop::KillTimer(WindowId window, void* key) {
    if (Window* found = Find(window))
        std::erase_if(found->timers, [=](const Timer& timer) { return timer.key == key; });
}

void Desktop::Forget(void* tag) {
    for (auto& [id, window] : windows_)
        std::erase_if(window.timers, [=](const Timer& timer) { return timer.key == tag; });
    std::lock_guard lock(postLock_);
    std::erase_if(posted_, [=](const Message& message) { return message.tag == tag; });
}

bool Desktop::NextTimer(Message& message) {
    WindowId owner = 0;
    Timer* next = nullptr;
    for (auto& [id, window] : windows_)
        for (Timer& timer : window.timers)
            if (!next || timer.due < next->due) {
                next = &timer;
                owner = id;
            }
    const std::int64_t now = NowMs();
    if (!next || next->due > now)
        return false;
    // Keeps the pace; ticks that nobody took are lost.
    next->due = std::max(next->due + next->period, now + 1);
    message = {.window = owner, .kind = Kind::Timer, .tag = next->key};
    return true;
}

std::int64_t Desktop::TimeToTimer() const {
    std::int64_t due = std::numeric_limits<std::int64_t>::max();
    for (const auto& [id, window] : windows_)
        for (const Timer& timer : window.timers)
            due = std::min(due, timer.due);
    return due == std::numeric_limits<std::int64_t>::max() ? -1 : std::max<std::int64_t>(due - NowMs(), 0);
}

void Desktop::Invalidate(WindowId window, Rect rect) {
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
    Message paint{.window = window, .kind = Kind::Paint};
    Dispatch(paint);
}

void Desktop::Present(WindowId window, const std::uint32_t* pixels, int stride, Rect rect) {
    const Window* found = Find(window);
    if (!found)
        return;
    const Rect shown = rect.Common({0, 0, found->rect.Width(), found->rect.Height()});
    if (!shown.IsEmpty())
        backend_->Put(window, pixels, stride, shown);
}

bool Desktop::NextPaint(Message& message) {
    for (const auto& [id, window] : windows_) {
        if (window.invalid.IsEmpty() || window.minimised || !IsVisible(id))
            continue;
        message = {.window = id, .kind = Kind::Paint};
        return true;
    }
    return false;
}

CursorId Desktop::MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot, int minimalAlpha) {
    std::vector<std::uint32_t> solid(pixels.begin(), pixels.end());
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
    return *std::ranges::min_element(screens, {}, [=](const Screen& screen) { return Distance(screen.bounds, point); });
}

int Desktop::ClipboardFormat(const std::string& name) { return formats_.Number(name); }

void Desktop::SetClipboard(int format, std::span<const std::byte> bytes) {
    backend_->OfferClipboard(formats_.ToItems(format, bytes));
}

std::optional<std::vector<std::byte>> Desktop::GetClipboard(int format) {
    std::vector<std::byte> bytes;
    if (!backend_->RequestClipboard(formats_.TypesOf(format), bytes))
        return {};
    return formats_.FromOutside(format, std::move(bytes));
}

void Desktop::Post(Message message) {
    {
        std::lock_guard lock(postLock_);
        posted_.push_back(std::move(message));
    }
    backend_->Wake();
}

void Desktop::Wake() {
    {
        std::lock_guard lock(postLock_);
        if (std::exchange(woken_, true))
            return;
    }
    backend_->Wake();
}

bool Desktop::NextPosted(Message& message) {
    std::lock_guard lock(postLock_);
    if (!posted_.empty()) {
        message = std::move(posted_.front());
        posted_.pop_front();
        return true;
    }
    message = {.kind = Kind::Wake};
    return std::exchange(woken_, false);
}

bool Desktop::Poll(Message& message) {
    CheckThread();
    if (NextPosted(message) || NextInput(message))
        return true;
    return !quit_ && (NextPaint(message) || NextTimer(message));
}

bool Desktop::Next(Message& message) {
    while (!Poll(message)) {
        if (std::exchange(quit_, false))
            return false;
        ReadInput();  // looking for something to paint may have brought input, which would not end the sleep
        if (raw_.empty())
            Sleep();
    }
    return true;
}

// Other threads of the host may get in meanwhile.
void Desktop::Sleep() {
    const std::int64_t wait = TimeToTimer();
    sleepers_++;
    struct StepIn {
        Desktop& desktop;
        int depth;
        ~StepIn() {
            desktop.lock_.StepIn(depth);
            desktop.sleepers_--;
        }
    } stepIn{*this, lock_.StepOut()};
    backend_->Wait(wait);
}

std::intptr_t Desktop::Dispatch(Message& message) {
    CheckThread();
    Window* found = Find(message.window);
    if (message.window && !found)
        return 0;
    if (message.kind == Kind::Paint) {
        message.rect = std::exchange(found->invalid, {});
        if (message.rect.IsEmpty())
            return 0;
    }
    const auto own = found ? found->procedure : nullptr;  // stays alive when it destroys its window
    const Procedure& procedure = own ? *own : procedure_;
    const std::intptr_t answer = procedure ? procedure(message) : 0;
    if (message.press)
        KeyAnswered(message, answer != 0);
    return answer;
}

void Desktop::Quit() {
    quit_ = true;
    backend_->Wake();
}

std::int64_t Desktop::NowMs() const { return backend_->NowMs(); }

int Desktop::Descriptor() const { return backend_->Descriptor(); }

void Desktop::RunTurn(const std::function<void()>& turn) {
    const HostCall call(*this);
    loops_.RunTurn(turn);
}

bool Desktop::RunModal(const void* owner, const std::function<bool()>& ended, const std::function<void()>& afterEach) {
    return loops_.Run(owner, ended, [&] {
        Message message;
        if (!Next(message)) {
            Quit();  // the loops around this one must end too
            return false;
        }
        Dispatch(message);
        afterEach();
        loops_.ResumeEnded();
        return true;
    });
}

void Desktop::EndLoops(const void* owner) { loops_.End(owner); }

void Desktop::ReadInput() {
    backend_->Read([this](Input input) { Take(std::move(input)); });
}

void Desktop::Take(Input input) {
    const bool merges = input.kind == Input::Kind::Move && !raw_.empty() && raw_.back().kind == input.kind &&
                        raw_.back().window == input.window;
    if (merges)
        raw_.pop_back();
    raw_.push_back(std::move(input));
}

bool Desktop::NextInput(Message& message) {
    if (!characters_.empty()) {
        message = std::move(characters_.front());
        characters_.pop_front();
        return true;
    }
    if (raw_.empty())
        ReadInput();
    while (!raw_.empty()) {
        Input input = std::move(raw_.front());
        raw_.pop_front();
        if (Translate(input, message))
            return true;
    }
    return false;
}

// Answers false when the input makes no message that waits in the queue.
bool Desktop::Translate(Input& input, Message& message) {
    Window* found = Find(input.window);
    if (!found)
        return false;
    message = {.window = input.window, .modifiers = input.modifiers};
    switch (input.kind) {
        case Input::Kind::Move:
        case Input::Kind::Press:
        case Input::Kind::Release:
        case Input::Kind::Wheel:
            return TranslatePointer(input, message);
        case Input::Kind::KeyPress:
        case Input::Kind::KeyRelease:
            return TranslateKey(input, message);
        case Input::Kind::Leave:
            message.kind = Kind::MouseLeave;
            return capture_ != input.window && std::exchange(found->trackLeave, false);
        case Input::Kind::FocusIn:
            if (!HasPopupFocus())  // the window below a popup keeps the real focus
                MoveFocus(input.window);
            return false;
        case Input::Kind::FocusOut:
            // When the focus only moves among our windows, the loser must hear who has it now.
            if (!raw_.empty() && raw_.front().kind == Input::Kind::FocusIn)
                return false;
            if (input.window == focus_ || HasPopupFocus())
                MoveFocus(0);
            return false;
        case Input::Kind::Placed:
            Placed(input);
            return false;
        case Input::Kind::Exposed:
            Invalidate(input.window, input.rect);
            return false;
        case Input::Kind::Minimised:
            found->minimised = true;
            DropPointerAndFocus(input.window);
            return false;
        case Input::Kind::Restored:
            found->minimised = false;
            Invalidate(input.window);
            return false;
        case Input::Kind::CloseAsked:
            message.kind = Kind::Close;
            return true;
        case Input::Kind::Dropped:
            message.kind = Kind::DropFiles;
            message.x = input.pointer.x - input.origin.x;
            message.y = input.pointer.y - input.origin.y;
            message.files = std::move(input.files);
            return true;
        case Input::Kind::HostGone:
            found->host = 0;
            found->visible = found->popup = false;
            DropPointerAndFocus(input.window);
            return false;
    }
    return false;
}

bool Desktop::TranslatePointer(Input& input, Message& message) {
    const Window& reported = *Find(input.window);
    if (!capture_ && !reported.visible)
        return false;
    const Point local{input.pointer.x - input.origin.x, input.pointer.y - input.origin.y};
    const bool isOutside = !Rect{0, 0, reported.rect.Width(), reported.rect.Height()}.Contains(local);
    if (grab_ && !capture_ && isOutside && input.kind == Input::Kind::Press) {
        PressedOutside();
        return false;
    }
    if (capture_ && capture_ != input.window) {
        message.window = capture_;
        input.origin = ToScreen(capture_, {});
    }
    message.x = input.pointer.x - input.origin.x;
    message.y = input.pointer.y - input.origin.y;
    message.button = input.button;
    message.wheel = input.wheel;
    switch (input.kind) {
        case Input::Kind::Move:
            message.kind = Kind::MouseMove;
            break;
        case Input::Kind::Release:
            message.kind = Kind::MouseUp;
            break;
        case Input::Kind::Wheel:
            message.kind = Kind::Wheel;
            break;
        default:
            message.kind = IsDoubleClick(input, message.window) ? Kind::MouseDouble : Kind::MouseDown;
    }
    return true;
}

bool Desktop::IsDoubleClick(const Input& input, WindowId window) {
    const Press press{window, input.button, input.pointer, input.time};
    const bool isDouble = lastPress_.window == press.window && lastPress_.button == press.button &&
                          press.time - lastPress_.time <= kDoubleClickMs &&
                          std::abs(press.pointer.x - lastPress_.pointer.x) <= kDoubleClickPixels &&
                          std::abs(press.pointer.y - lastPress_.pointer.y) <= kDoubleClickPixels;
    lastPress_ = isDouble ? Press{} : press;  // a third press begins anew
    return isDouble;
}

// Keys belong to the host while none of our windows has the focus, also those that arrive because the pointer stands
// over an editor.
bool Desktop::TranslateKey(Input& input, Message& message) {
    const bool isPress = input.kind == Input::Kind::KeyPress;
    if (!focus_) {
        if (input.press)
            backend_->PassKeyToHost(input.window, input.press);
        return false;
    }
    message.window = focus_;
    message.kind = isPress ? Kind::KeyDown : Kind::KeyUp;
    message.key = input.key;
    message.press = input.press;
    const Point pointer = ToWindow(focus_, input.pointer);
    message.x = pointer.x;
    message.y = pointer.y;
    for (char16_t unit : input.text) {
        characters_.push_back(message);
        characters_.back().kind = Kind::Character;
        characters_.back().character = unit;
    }
    return true;
}

// A key that nobody wanted goes to the host, and so does its release. When the key writes something, the last character
// decides.
void Desktop::KeyAnswered(const Message& message, bool handled) {
    if (message.kind == Kind::KeyUp) {
        if (keysOfHost_.erase(message.key) && !handled)
            backend_->PassKeyToHost(message.window, message.press);
        return;
    }
    bool decidesLater = false;
    for (Message& character : characters_) {
        if (character.press != message.press)
            continue;
        decidesLater = true;
        if (handled)
            character.press = 0;
    }
    if (handled || decidesLater || !Find(message.window))
        return;
    keysOfHost_.insert(message.key);
    backend_->PassKeyToHost(message.window, message.press);
}

bool Desktop::HasPopupFocus() const {
    const Window* focused = Find(focus_);
    return focused && focused->popup;
}

void Desktop::Placed(const Input& input) {
    Window& window = *Find(input.window);
    Rect rect = window.host ? Rect{0, 0, input.rect.Width(), input.rect.Height()} : input.rect;
    const bool sizeChanges = rect.Width() != window.rect.Width() || rect.Height() != window.rect.Height();
    if (sizeChanges && !window.host) {
        Message sizing{.window = input.window, .kind = Kind::Sizing, .rect = rect};
        Dispatch(sizing);
        if (!Find(input.window))
            return;
        if (sizing.rect != rect)
            backend_->Place(input.window, sizing.rect);
        rect = sizing.rect;
    }
    TakeRect(input.window, rect);
}

Desktop::Window* Desktop::Find(WindowId window) {
    const auto found = windows_.find(window);
    return found == windows_.end() ? nullptr : &found->second;
}

const Desktop::Window* Desktop::Find(WindowId window) const { return const_cast<Desktop*>(this)->Find(window); }

void Desktop::Send(Message message) {
    if (message.window)
        Dispatch(message);
}

void Desktop::CheckThread() const { assert(!lock_.IsElsewhere()); }

HostCall::HostCall(Desktop& desktop) : desktop_(desktop) {
    desktop.lock_.Enter();
    turn_ = desktop.loops_.LeaveTurn();
}

HostCall::~HostCall() {
    desktop_.backend_->Flush();  // nobody may pump after this call
    if (desktop_.sleepers_)      // they can't see the input that this call may have read
        desktop_.backend_->Wake();
    desktop_.loops_.ReturnToTurn(turn_);
    desktop_.lock_.Leave();
}

}  // namespace native
