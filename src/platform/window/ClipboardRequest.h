#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <optional>
#include <stop_token>
#include <thread>

#include "platform/window/Backend.h"

namespace native {

// A request to the program that owns the clipboard. That may be the very program whose thread waits here, and which
// answers only when this thread goes on.
class ClipboardRequest {
public:
    using Answer = std::optional<ClipboardItem>;

    explicit ClipboardRequest(Answer answer);  // is there at once
    // Fetches it on another thread, which calls `onEnd` behind that. Whoever loses interest deletes the request:
    // `fetch` is asked to stop.
    ClipboardRequest(std::function<Answer(const std::stop_token&)> fetch, std::function<void()> onEnd);

    bool HasEnded(std::chrono::milliseconds patience = {}) const;
    Answer Take() { return answer_.get(); }  // once; throws what `fetch` has thrown

private:
    std::future<Answer> answer_;
    std::jthread thread_;
};

}  // namespace native
