#include "platform/vst3/YRunLoopClient.h"

namespace Vst3 {

// The callback may close the editor, and with it this client: so a copy of the callback runs.
void YRunLoopClient::YHandler::onTimer() {
    const std::function<void()> serve = serve_;
    if (serve)
        serve();
}

void YRunLoopClient::YHandler::onFDIsSet(int) { onTimer(); }

bool YRunLoopClient::Start(IRunLoop* loop, int descriptor, int milliseconds, std::function<void()> serve) {
    Stop();
    if (!loop)
        return false;
    YRef handler = YRef<YHandler>::Adopt(new YHandler(std::move(serve)));
    if (loop->registerTimer(handler.Get(), milliseconds) != kResultOk)
        return false;
    if (descriptor >= 0)
        loop->registerEventHandler(handler.Get(), descriptor);
    loop_ = YRef(loop);
    handler_ = std::move(handler);
    return true;
}

void YRunLoopClient::Stop() {
    if (!handler_)
        return;
    handler_->Silence();  // some hosts deliver a last call afterwards
    loop_->unregisterEventHandler(handler_.Get());
    loop_->unregisterTimer(handler_.Get());
    handler_ = {};
    loop_ = {};
}

}  // namespace Vst3
