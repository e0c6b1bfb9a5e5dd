#include "platform/window/MemoryBackend.h"

#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "platform/window/ClipboardRequest.h"
#include "platform/window/Keys.h"

namespace native {

namespace {

constexpr std::int64_t kLongestIdleMs = 60'000;
constexpr std::chrono::seconds kLongestRealWait{10};  // for a message of another thread

std::uint8_t ModifierOf(Button button) { return static_cast<std::uint8_t>(1 << static_cast<int>(button)); }

std::uint8_t ModifierOf(int key) {
    return key == kShiftKey ? kShift : key == kControlKey ? kControl : key == kAltKey ? kAlt : 0;
}

}  // namespace

bool MemoryBackend::Window::HasPixelAt(Point local) const {
    return !shape || std::ranges::any_of(*shape, [=](const Rect& part) { return part.Contains(local); });
}

MemoryBackend::MemoryBackend(std::vector<Screen> screens) : screens_(std::move(screens)) {}

void MemoryBackend::MoveTo(Point pointer) {
    pointer_ = pointer;
    const WindowId before = std::exchange(under_, At(pointer));
    if (before && before != under_)
        Send(Input::Kind::Leave, before);
    ReportPointer(Input::Kind::Move, {});
}

void MemoryBackend::Press(Button button) {
    under_ = At(pointer_);
    modifiers_ |= ModifierOf(button);
    if (!pressed_)
        pressed_ = under_ ? under_ : grab_;
    if (pressed_)
        ReportPointer(Input::Kind::Press, button);
    else
        FocusElsewhere();
}

void MemoryBackend::Release(Button button) {
    modifiers_ &= ~ModifierOf(button);
    ReportPointer(Input::Kind::Release, button);
    if (!(modifiers_ & (kLeftButton | kMiddleButton | kRightButton)))
        pressed_ = 0;
}

void MemoryBackend::Click(Point pointer, Button button) {
    MoveTo(pointer);
    Press(button);
    Release(button);
}

void MemoryBackend::Turn(int wheel) { ReportPointer(Input::Kind::Wheel, {}, wheel); }

// An open menu hears the keys wherever they would go.
void MemoryBackend::KeyDown(int key, const std::u16string& text) {
    modifiers_ |= ModifierOf(key);
    Send(Input::Kind::KeyPress,
         grab_    ? grab_
         : focus_ ? focus_
                  : under_,
         {.key = key, .text = text, .press = ++presses_ << 16 | static_cast<unsigned>(key)});
}

void MemoryBackend::KeyUp(int key) {
    modifiers_ &= ~ModifierOf(key);
    Send(Input::Kind::KeyRelease,
         grab_    ? grab_
         : focus_ ? focus_
                  : under_,
         {.key = key, .press = ++presses_ << 16 | static_cast<unsigned>(key)});
}

void MemoryBackend::Key(int key) {
    KeyDown(key);
    KeyUp(key);
}

void MemoryBackend::Type(const std::u16string& text) {
    for (char16_t unit : text) {
        const int key = unit >= 'a' && unit <= 'z' ? unit - 'a' + 'A' : unit < 0x80 ? unit : 0;
        KeyDown(key, {unit});
        KeyUp(key);
    }
}

void MemoryBackend::Drop(const std::vector<std::string>& files) {
    const WindowId window = At(pointer_);
    if (window && windows_.at(window).acceptsFiles)
        Send(Input::Kind::Dropped, window, {.files = files});
}

void MemoryBackend::RequestClose(WindowId window) { Send(Input::Kind::CloseAsked, window); }

void MemoryBackend::Resize(WindowId window, Rect rect) {
    Place(window, rect);
    Send(Input::Kind::Placed, window, {.rect = rect});
}

void MemoryBackend::FocusElsewhere() {
    if (const WindowId loser = std::exchange(focus_, 0))
        Send(Input::Kind::FocusOut, loser);
}

std::uintptr_t MemoryBackend::MakeHostWindow(Rect rect) {
    const std::uintptr_t host = hosts_.empty() ? 1 : hosts_.rbegin()->first + 1;
    hosts_[host] = {rect};
    return host;
}

void MemoryBackend::SetHostRect(std::uintptr_t host, Rect rect) { hosts_.at(host).rect = rect; }

void MemoryBackend::ShowHost(std::uintptr_t host, bool visible) { hosts_.at(host).visible = visible; }

void MemoryBackend::DestroyHost(std::uintptr_t host) {
    hosts_.erase(host);
    for (auto& [id, window] : windows_) {
        if (window.host != host)
            continue;
        window.host = 0;
        window.shown = false;
        Send(Input::Kind::HostGone, id);
    }
}

void MemoryBackend::Advance(std::int64_t milliseconds) {
    std::lock_guard lock(clockLock_);
    now_ += milliseconds;
}

void MemoryBackend::WhenIdle(std::function<void()> step) { steps_.push_back(std::move(step)); }

const MemoryBackend::Picture& MemoryBackend::Pixels(WindowId window) const { return windows_.at(window).picture; }

MemoryBackend::Picture MemoryBackend::DesktopPicture() const {
    Rect all;
    for (const Screen& screen : screens_)
        all = all.Around(screen.bounds);
    Picture picture{all.Width(), all.Height(), std::vector<std::uint32_t>(std::size_t(all.Width()) * all.Height())};
    const std::vector<WindowId> windows = FromTheFront();
    for (auto id = windows.rbegin(); id != windows.rend(); ++id) {
        const Window& window = windows_.at(*id);
        const Rect place = OnScreen(window).Common(all);
        const Rect whole = window.host ? hosts_.at(window.host).rect : window.rect;
        for (int y = place.top; y < place.bottom; y++)
            for (int x = place.left; x < place.right; x++) {
                const Point local{x - whole.left, y - whole.top};
                if (window.HasPixelAt(local))
                    picture.pixels[std::size_t(y - all.top) * picture.width + (x - all.left)] =
                        window.picture.At(local.x, local.y);
            }
    }
    return picture;
}

CursorId MemoryBackend::CursorOf(WindowId window) const { return windows_.at(window).cursor; }

std::string MemoryBackend::TitleOf(WindowId window) const { return windows_.at(window).title; }

void MemoryBackend::CreateWindow(WindowId window, const std::string& title, Rect rect, WindowId) {
    windows_[window] = {.title = title};
    order_.push_back(window);
    Place(window, rect);
}

void MemoryBackend::Reparent(WindowId window, std::uintptr_t host, Rect rect) {
    if (host && !hosts_.contains(host))
        throw std::runtime_error("The window of the host is gone.");
    windows_.at(window).host = host;
    Place(window, rect);
}

void MemoryBackend::DestroyWindow(WindowId window) {
    windows_.erase(window);
    std::erase(order_, window);
    for (WindowId* place : {&under_, &pressed_, &focus_})
        if (*place == window)
            *place = 0;
}

void MemoryBackend::Place(WindowId id, Rect rect) {
    Window& window = windows_.at(id);
    Picture picture{std::max(rect.Width(), 0), std::max(rect.Height(), 0), {}};
    picture.pixels.resize(std::size_t(picture.width) * picture.height);
    for (int y = 0; y < std::min(picture.height, window.picture.height); y++)
        for (int x = 0; x < std::min(picture.width, window.picture.width); x++)
            picture.pixels[std::size_t(y) * picture.width + x] = window.picture.At(x, y);
    window.picture = std::move(picture);
    window.rect = rect;
}

Point MemoryBackend::Origin(WindowId id) {
    const Window& window = windows_.at(id);
    const Rect rect = window.host ? hosts_.at(window.host).rect : window.rect;
    return {rect.left, rect.top};
}

bool MemoryBackend::IsHostVisible(WindowId id) {
    const Window& window = windows_.at(id);
    return !window.host || hosts_.at(window.host).visible;
}

void MemoryBackend::Map(WindowId window, ShowAs how) {
    const bool shown = how != ShowAs::Hidden && how != ShowAs::Minimised;
    windows_.at(window).shown = shown;
    if (shown)
        return;
    for (WindowId* place : {&under_, &pressed_, &focus_})
        if (*place == window)
            *place = 0;
}

void MemoryBackend::Raise(WindowId window) {
    std::erase(order_, window);
    order_.push_back(window);
}

void MemoryBackend::SetTitle(WindowId window, const std::string& title) { windows_.at(window).title = title; }

void MemoryBackend::SetShape(WindowId window, std::span<const Rect> parts) {
    windows_.at(window).shape.emplace(parts.begin(), parts.end());
}

void MemoryBackend::SetLimits(WindowId, Point, Point) {}

void MemoryBackend::AcceptFiles(WindowId window, bool accept) { windows_.at(window).acceptsFiles = accept; }

void MemoryBackend::GiveFocus(WindowId window) { focus_ = window; }

void MemoryBackend::Grab(WindowId popup) { grab_ = popup; }

Point MemoryBackend::Pointer() { return pointer_; }

std::uint8_t MemoryBackend::Modifiers() { return modifiers_; }

void MemoryBackend::Warp(Point pointer) {
    pointer_ = pointer;
    under_ = At(pointer);
}

std::string MemoryBackend::TitleUnderPointer() {
    const WindowId window = At(pointer_);
    return window ? windows_.at(window).title : foreignTitle_;
}

void MemoryBackend::PassKeyToHost(WindowId window, std::uint64_t press) {
    if (windows_.at(window).host)
        hostKeys_.push_back(static_cast<int>(press & 0xFFFF));
}

CursorId MemoryBackend::MakeCursor(std::span<const std::uint32_t>, int, Point) { return ++lastCursor_; }

void MemoryBackend::FreeCursor(CursorId) {}

void MemoryBackend::SetCursor(WindowId window, CursorId cursor) { windows_.at(window).cursor = cursor; }

void MemoryBackend::Put(WindowId window, const std::uint32_t* pixels, int stride, Rect rect) {
    Picture& picture = windows_.at(window).picture;
    for (int y = rect.top; y < rect.bottom; y++)
        std::copy_n(pixels + std::ptrdiff_t(y) * stride + rect.left, rect.Width(),
                    picture.pixels.begin() + std::ptrdiff_t(y) * picture.width + rect.left);
}

void MemoryBackend::DrawLines(WindowId window, std::span<const std::string> lines, Point, int) {
    windows_.at(window).lines.assign(lines.begin(), lines.end());
}

const std::vector<std::string>& MemoryBackend::LinesOf(WindowId window) const { return windows_.at(window).lines; }

std::vector<Screen> MemoryBackend::Screens() { return screens_; }

void MemoryBackend::OfferClipboard(std::vector<ClipboardItem> items) { clipboard_ = std::move(items); }

std::shared_ptr<ClipboardRequest> MemoryBackend::RequestClipboard(std::vector<std::string> types,
                                                                  std::function<void()>) {
    for (const std::string& type : types)
        for (const ClipboardItem& item : clipboard_)
            if (item.type == type)
                return std::make_shared<ClipboardRequest>(item);
    return std::make_shared<ClipboardRequest>(std::nullopt);
}

void MemoryBackend::Read(const Report& report) {
    if (!inputs_.empty())
        idleMs_ = 0;
    while (!inputs_.empty()) {
        Input input = std::move(inputs_.front());
        inputs_.pop_front();
        report(std::move(input));
    }
}

void MemoryBackend::Wait(std::int64_t milliseconds) {
    std::unique_lock lock(clockLock_);
    if (std::exchange(woken_, false))
        return;
    if (!steps_.empty()) {
        lock.unlock();
        const std::function<void()> step = std::move(steps_.front());
        steps_.pop_front();
        idleMs_ = 0;
        return step();
    }
    if (milliseconds < 0) {
        if (!wakeUp_.wait_for(lock, kLongestRealWait, [this] { return woken_; }))
            throw std::runtime_error("A message loop waits, but no step, no timer and no thread will end it.");
        woken_ = false;
        return;
    }
    idleMs_ += milliseconds;
    if (idleMs_ > kLongestIdleMs)
        throw std::runtime_error("A message loop has waited for a minute, and no step has ended it.");
    now_ += milliseconds;
}

void MemoryBackend::Wake() {
    std::lock_guard lock(clockLock_);
    woken_ = true;
    wakeUp_.notify_one();
}

std::int64_t MemoryBackend::NowMs() {
    std::lock_guard lock(clockLock_);
    return now_;
}

Rect MemoryBackend::OnScreen(const Window& window) const {
    if (!window.shown)
        return {};
    if (!window.host)
        return window.rect;
    const Host& host = hosts_.at(window.host);
    return host.visible ? window.rect.Moved(host.rect.left, host.rect.top).Common(host.rect) : Rect{};
}

std::vector<WindowId> MemoryBackend::FromTheFront() const {
    std::vector<WindowId> windows(order_.rbegin(), order_.rend());
    std::ranges::stable_partition(windows, [this](WindowId id) { return !windows_.at(id).host; });
    return windows;
}

WindowId MemoryBackend::At(Point point) const {
    for (WindowId id : FromTheFront()) {
        const Window& window = windows_.at(id);
        const Rect whole = window.host ? hosts_.at(window.host).rect : window.rect;
        if (OnScreen(window).Contains(point) && window.HasPixelAt({point.x - whole.left, point.y - whole.top}))
            return id;
    }
    return 0;
}

void MemoryBackend::Send(Input::Kind kind, WindowId window, Input input) {
    if (!window)
        return;
    input.kind = kind;
    input.window = window;
    input.pointer = pointer_;
    input.origin = Origin(window);
    input.modifiers = modifiers_;
    input.time = static_cast<std::uint32_t>(NowMs());
    inputs_.push_back(std::move(input));
}

void MemoryBackend::ReportPointer(Input::Kind kind, Button button, int wheel) {
    Send(kind, pressed_ ? pressed_ : under_, {.button = button, .wheel = wheel});
}

}  // namespace native
