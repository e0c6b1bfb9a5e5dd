/*
 * Both ways to make a request end in one future, so callers wait and take alike, whether the
 * answer was there at once or comes from a thread.
 */
#include "platform/window/ClipboardRequest.h"

#include <utility>

namespace native {

ClipboardRequest::ClipboardRequest(Answer answer) {
    std::promise<Answer> promise;
    answer_ = promise.get_future();
    promise.set_value(std::move(answer));
}

ClipboardRequest::ClipboardRequest(std::function<Answer(const std::stop_token&)> fetch, std::function<void()> onEnd) {
    std::packaged_task<Answer(const std::stop_token&)> task(std::move(fetch));
    answer_ = task.get_future();
    thread_ = std::jthread([task = std::move(task), onEnd = std::move(onEnd)](const std::stop_token& stop) mutable {
        // Stores the answer or the exception first, so whoever `onEnd` wakes finds it ready.
        task(stop);
        onEnd();
    });
}

bool ClipboardRequest::HasEnded(std::chrono::milliseconds patience) const {
    return answer_.wait_for(patience) == std::future_status::ready;
}

}  // namespace native
