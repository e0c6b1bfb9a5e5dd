#pragma once

#include <optional>

#include "host/YHostEdits.h"
#include "host/YHostReadings.h"
#include "plugin/YAudioPlugin.h"

// What the plug-in object and its host tell each other, in every format. It waits here until the host listens. What an
// editor says leaves at the end of the host's GUI call, on the host's own stack and with nothing locked, since hosts
// then call back or open menus.
class YHostMessenger : public YAudioPluginAdapter {
public:
    // Stands around each call of the host that serves the editor; outermost, so that everything is unlocked at its end.
    // The thread of the call is then the one whose edits are the user's.
    class YEditorCall {
    public:
        explicit YEditorCall(YHostMessenger& messenger) : messenger_(messenger) {
            messenger.guiThread_ = std::this_thread::get_id();
        }
        ~YEditorCall() { messenger_.SendToHost(); }
        YEditorCall(const YEditorCall&) = delete;
        YEditorCall& operator=(const YEditorCall&) = delete;

    private:
        YHostMessenger& messenger_;
    };

    void SendAutomation(int index, double position) final;
    void SendBypassAutomation(bool bypass) final { SendAutomation(plugin_.GetParameterCount(), bypass); }
    void ReportLatency() final { latencyChanged_ = true; }
    void ReportMove(int index, int mover) final { readings_.MarkMoved(index, mover); }
    void BeginEdit(int index) final { edits_.Hold(index, true); }
    void EndEdit(int index) final { edits_.Hold(index, false); }
    void ReportChange() final { stateChanged_ = true; }
    void ChangeEditorSize(int width, int height) final { wishedSize_ = {width, height}; }

protected:
    static constexpr double kLowestRate = 100;  // Hz; hosts that say less don't mean it

    // `parameters` counts those of the plug-in and, where the host sees one, the bypass behind them.
    YHostMessenger(YAudioPlugin& plugin, int parameters) : plugin_(plugin), edits_(parameters), readings_(parameters) {}

    // What each format tells its host in its own words, on the host's GUI thread. The host may call back meanwhile.
    virtual void TellBegin(int index) = 0;
    virtual void TellMove(int index, double position) = 0;
    virtual void TellEnd(int index) = 0;
    virtual void TellValues() = 0;  // the host reads them all anew, by ReadParameter
    virtual void TellLatency() = 0;
    virtual void TellChange() = 0;  // of what the state holds beside the parameters
    virtual void TellSize(YAudioPluginEditor::Size size) = 0;

    void SendToHost() noexcept;  // everything that waits
    void SetEventLoop(bool on);  // the host calls SendToHost also without an editor, on the present thread
    bool HasEventLoop() const { return hasEventLoop_; }
    bool IsGuiThread() const { return guiThread_.load() == std::this_thread::get_id(); }
    // For a format that sends by blocks, too: calls move(index, position, isHeld) for what the sound has moved.
    template <class Move>
    void SendSound(Move move) {
        edits_.SendSound(move);
    }
    void SendLatency();
    bool TakeNewLatency() { return latencyChanged_.Exchange(false); }  // for a format that tells it in its own way
    void ForgetLatency() { latencyChanged_ = false; }                  // the host asks by itself now

    double ReadParameter(int index);                // by the host, any thread
    void BeginBlock();                              // before each block
    void TakeHeard(bool soon);                      // with `soon` before a state is saved
    void ChangeByHost(int index, double position);  // any thread
    // For a format whose hosts may send each value twice: with a block, and later for what their windows show.
    void ChangeByBlock(int index, double position);
    void ChangeByWindow(int index, double position);

    // The state of the plug-in object, as hosts keep it. Loading raises when it refuses.
    std::vector<std::byte> SaveState();
    void LoadState(std::span<const std::byte> state);

private:
    void Move(int index, double position);  // under the state lock
    bool IsNews(int index, double position) const;
    void SendMoves(bool soon);

    YAudioPlugin& plugin_;
    YHostEdits edits_;
    YHostReadings readings_;
    YRelaxed<bool> isSending_ = false;
    YRelaxed<bool> isReading_ = false;  // the host reads all values, as it was told to
    YRelaxed<bool> latencyChanged_ = false;
    YRelaxed<bool> stateChanged_ = false;
    std::optional<YAudioPluginEditor::Size> wishedSize_;  // GUI thread
    std::atomic<std::thread::id> guiThread_;
    YRelaxed<bool> hasEventLoop_ = false;
};
