/*
 * Connects the host's view calls to an editor that derived classes implement. Attaching needs a
 * frame that offers a run loop; then the editor is opened and the client calls Idle regularly
 * until Detach stops it and closes the editor. Sizes pass through onSize and RequestSize, which
 * share resizing_ so that one change doesn't start another.
 */
#include "platform/vst3/YPlugView.h"

#include <algorithm>
#include <string_view>

#include "platform/vst2/LibraryEnd.h"

namespace Vst3 {
namespace {

constexpr int kIdleMilliseconds = 20;
constexpr int kLargestTinySize = 300;  // pixels

YViewSize SizeOf(const ViewRect& rect) {
    const auto length = [](std::int64_t first, std::int64_t end) {
        // The difference is taken in 64 bits, since two 32-bit edges can be too far apart for an
        // int. Reversed edges give 0.
        return static_cast<int>(std::clamp<std::int64_t>(end - first, 0, 32767));
    };
    return {length(rect.left, rect.right), length(rect.top, rect.bottom)};
}

// Nothing that the editor throws may reach the host.
template <class Operation>
tresult Guard(Operation operation) try {
    return !LibraryEnd::HasCome() && operation() ? kResultOk : kResultFalse;
} catch (...) {
    return kResultFalse;
}

}  // namespace

bool YPlugView::RequestSize(YViewSize size) {
    // A size is already on its way, so this counts as agreed without asking the host again.
    if (resizing_)
        return true;
    if (!frame_)
        return false;
    // A reference of its own keeps the frame alive if the host replaces it during the call.
    const YRef frame = frame_;
    ViewRect rect{0, 0, size.width, size.height};
    resizing_ = true;
    const bool agreed = frame->resizeView(this, &rect) == kResultOk;
    resizing_ = false;
    return agreed;
}

tresult YPlugView::isPlatformTypeSupported(const char* type) {
    return type && std::string_view(type) == kX11WindowType ? kResultTrue : kResultFalse;
}

tresult YPlugView::attached(void* parent, const char* type) {
    if (!parent || isPlatformTypeSupported(type) != kResultTrue)
        return kInvalidArgument;
    const YRef loop = Query<IRunLoop>(frame_.Get());
    if (!loop)
        return kResultFalse;
    // Closes an editor still open from an earlier attach, before its state is reset for the new
    // window.
    Detach();
    hasSize_ = hasAskedForSize_ = false;
    return Guard([&] {
        open_ = Open(reinterpret_cast<std::uintptr_t>(parent));
        // Start comes after Open because the descriptor is known only then. If it fails, Detach
        // closes the editor again and clears open_, so the answer is kResultFalse.
        if (open_ && !client_.Start(loop.Get(), GetEventDescriptor(), kIdleMilliseconds,
                                    [this] { Guard([this] { return Idle(), true; }); }))
            Detach();
        return open_;
    });
}

tresult YPlugView::removed() {
    Detach();
    return kResultOk;
}

void YPlugView::Detach() {
    client_.Stop();
    // Clearing open_ first makes Close run once per opening, however often Detach is called. A
    // forked child shares the display connection with its parent, so it leaves the editor alone.
    if (std::exchange(open_, false) && !IsInForkedProcess())
        Guard([this] { return Close(), true; });
}

tresult YPlugView::onKeyDown(char16_t key, std::int16_t keyCode, std::int16_t) {
    return Guard([&] { return OnKey(true, key, keyCode); });
}

tresult YPlugView::onKeyUp(char16_t key, std::int16_t keyCode, std::int16_t) {
    return Guard([&] { return OnKey(false, key, keyCode); });
}

tresult YPlugView::getSize(ViewRect* rect) {
    if (!rect)
        return kInvalidArgument;
    *rect = {};
    return Guard([&] {
        const YViewSize size = GetSize();
        *rect = {0, 0, size.width, size.height};
        return true;
    });
}

tresult YPlugView::onSize(ViewRect* rect) {
    if (!rect)
        return kInvalidArgument;
    // Some hosts open a tiny window and tell its size, also again after they have agreed to the editor's.
    const YViewSize size = SizeOf(*rect);
    const bool isTiny = std::max(size.width, size.height) <= kLargestTinySize;
    // A size told during RequestSize or SetSize doesn't count as the host's own choice. Example:
    // the host tells 1 x 1, the editor asks for 800 x 600 and gets it inside resizeView, so
    // hasSize_ stays false and another 1 x 1 is ignored. Once the host itself tells 900 x 600,
    // later small sizes are obeyed.
    hasSize_ |= !isTiny && !resizing_;
    if (open_ && isTiny && !hasSize_) {
        if (!std::exchange(hasAskedForSize_, true))
            Guard([&] { return RequestSize(GetSize()); });
        return kResultOk;
    }
    // While a new size settles in, the editor must not ask for another.
    const bool asked = std::exchange(resizing_, true);
    Guard([&] { return SetSize(size), true; });
    // Restores the former value instead of false, because this call may be running inside
    // RequestSize.
    resizing_ = asked;
    return kResultOk;  // hosts pass it on as the answer of resizeView
}

// Audacity 3 opens no editor unless this answers kResultOk.
tresult YPlugView::setFrame(IPlugFrame* frame) {
    frame_ = YRef(frame);
    return kResultOk;
}

tresult YPlugView::checkSizeConstraint(ViewRect* rect) {
    if (!rect)
        return kInvalidArgument;
    return Guard([&] {
        const YViewSize smallest = GetSmallestSize();
        const YViewSize size = SizeOf(*rect);
        // Only right and bottom move. With a smallest size of 200 x 100, the rectangle 10, 10,
        // 110, 60 becomes 10, 10, 210, 110.
        if (size.width < smallest.width)
            rect->right = rect->left + smallest.width;
        if (size.height < smallest.height)
            rect->bottom = rect->top + smallest.height;
        return true;
    });
}

}  // namespace Vst3
