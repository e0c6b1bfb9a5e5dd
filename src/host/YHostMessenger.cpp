#include "host/YHostMessenger.h"

#include <cstdio>
#include <utility>

#include "io/YMemoryStream.h"

void YHostMessenger::SendAutomation(int index, double position) {
    const bool byUser = (hasEventLoop_ || plugin_.IsEditorOpen()) && IsGuiThread();
    edits_.Add(index, position, byUser ? YHostEdits::Source::User : YHostEdits::Source::Sound);
    readings_.MarkMovedByEdit(index);
}

void YHostMessenger::SetEventLoop(bool on) {
    hasEventLoop_ = on;
    guiThread_ = std::this_thread::get_id();
}

void YHostMessenger::SendToHost() noexcept {
    if (isSending_.Exchange(true))  // the host calls back in the middle
        return;
    YGuard("YHostMessenger::SendToHost", [this] {
        TakeHeard(false);
        SendMoves(false);
        edits_.Send(
            [this](int index) {
                SendMoves(true);
                TellBegin(index);
            },
            [this](int index, double position) { TellMove(index, position); }, [this](int index) { TellEnd(index); });
        SendLatency();
        if (stateChanged_.Exchange(false))
            TellChange();
        if (const auto size = std::exchange(wishedSize_, std::nullopt))
            TellSize(*size);
    });
    isSending_ = false;
}

// A bounce has its values already, and while a state is loaded there are none to read.
void YHostMessenger::SendMoves(bool soon) {
    if (plugin_.isOffline || !plugin_.locks.editor.Lock(0))
        return;
    plugin_.locks.editor.Unlock();
    if (!readings_.TakeMoves(soon))
        return;
    isReading_ = true;
    TellValues();
    isReading_ = false;
}

double YHostMessenger::ReadParameter(int index) {
    const double position = plugin_.GetParameter(index);
    if (isReading_) {
        readings_.Read(index, position);
        edits_.ForgetHeardForWindow(index);
    }
    return position;
}

void YHostMessenger::SendLatency() {
    if (TakeNewLatency())
        TellLatency();
}

void YHostMessenger::BeginBlock() {
    edits_.BeginBlock();
    TakeHeard(plugin_.isOffline);
}

// A change that meets a state being replaced waits, and asks only then whether it counts: the host may be about to hear
// of other values. Half a second of waiting is a long time in a bounce, and different each time.
void YHostMessenger::ChangeByHost(int index, double position) {
    const YLockGuard guard(plugin_.locks.state);
    if (plugin_.isOffline) {
        edits_.ExpectNoEcho(index);
        readings_.Forget(index);
    }
    if (!readings_.IsEcho(index, position) && edits_.Hear(index, position))
        Move(index, position);
}

void YHostMessenger::ChangeByBlock(int index, double position) {
    edits_.HearAutomation(index, position);
    ChangeByHost(index, position);
}

void YHostMessenger::ChangeByWindow(int index, double position) {
    const YLockGuard guard(plugin_.locks.state);
    if (!readings_.IsEcho(index, position) && edits_.HearForWindow(index, position))
        Move(index, position);
}

void YHostMessenger::TakeHeard(bool soon) {
    if (!edits_.HasHeard())
        return;
    const YLockGuard guard(plugin_.locks.state);
    edits_.TakeHeard(soon, [this](int index, double position) { Move(index, position); });
}

void YHostMessenger::Move(int index, double position) {
    if (index >= plugin_.GetParameterCount())
        plugin_.bypass = position > 0.5;
    else if (IsNews(index, position) && plugin_.SetParameterIfChanged(index, position))
        readings_.MarkMovedByHost(index);
}

// Qtractor 0.9 sets everything that a restored state has set before, from numbers of six digits. A multiparameter
// mustn't move its targets again by that. Only the ends are exact, and an automation must reach them.
bool YHostMessenger::IsNews(int index, double position) const {
    return position <= 0 || position >= 1 || !YHostTime::IsSame(position, plugin_.GetParameter(index));
}

std::vector<std::byte> YHostMessenger::SaveState() {
    TakeHeard(true);
    YMemoryStream stream;
    plugin_.SaveState(stream);
    return {stream.Span().begin(), stream.Span().end()};
}

void YHostMessenger::LoadState(std::span<const std::byte> state) {
    YMemoryStream stream(state);
    try {
        plugin_.LoadState(stream);
    } catch (const std::exception& failure) {  // no host tells why it goes on with other settings
        std::fprintf(stderr, "%s can't load its settings: %s\n", plugin_.productName.ToUtf8().c_str(), failure.what());
        throw;
    }
    edits_.Forget();
    readings_.Forget();
}
