/*
 * Turns the spectrum of the sound into the threshold curve, either from the present input or from
 * a mean that is collected while a modal progress window is open. For the mean, the effect counts
 * down the frames and adds them up, and the window's tick polls that count until it reaches zero,
 * the sound stays away or other settings are loaded. Both ways end in the same `take` function,
 * which refuses silence and otherwise sets the curve and calls `onCaptured`.
 */
#include "effect/editor/YCaptureThreshold.h"

#include <algorithm>
#include <cmath>

#include "effect/QuellformAudioEffectPlugin.h"
#include "windows/YMessageBox.h"
#include "windows/YProgressWindow.h"
#include "windows/YWindows.h"

namespace {

using Bands = QuellformAudioEffectPlugin::Bands;

// Hosts that stand still may go on with silence.
bool IsSound(const Bands& levels) {
    constexpr float kSilence = 1e-6f;
    // One band above the limit is enough; quiet bands beside it do not matter.
    return *std::ranges::max_element(levels) > kSilence;
}

// Answers false when there was no sound.
using Take = std::function<bool(const Bands& levels)>;

// Adds up spectra while its window is open. The audio thread does the work.
class Capture {
public:
    enum class Result { Done, Failed, Cancelled };

    Capture(QuellformAudioEffectPlugin& effect, YControl& owner, int frames, const Take& take)
        : effect_(effect),
          take_(take),
          frames_(frames),
          left_(frames),
          window_(&owner, {.text = YContentDataRef::FromText(YTranslate(u"Performing long-term analysis...")),
                           .maximum = static_cast<double>(frames)}) {
        window_.onTick = [this] { Look(); };
        window_.onCancel = [this] { End(Result::Cancelled); };
    }
    // Stops the collecting in every case, also when the user cancels halfway.
    ~Capture() { effect_.StartCapture(0); }

    Result Run() {
        // Must precede the modal loop, or the first tick would find the count of an earlier
        // capture.
        effect_.StartCapture(frames_);
        window_.ShowModal();  // also comes back when the host closes the editor
        return result_;
    }

private:
    void Look() {
        constexpr int kMostIdleTicks = 200;  // ten seconds without any sound
        // A load alone does not cancel; the parameters must also differ from those at the start.
        if (effect_.settingsLoads.HasChanged(loads_) && !HasSameParameters())
            return End(Result::Cancelled);  // it was meant for other settings
        const int left = effect_.GetFramesToCapture();
        // The count of idle ticks starts again with each frame that arrives, so only an unbroken
        // pause ends the capture. 200 ticks in ten seconds means a tick every 50 ms.
        idleTicks_ = left == left_ ? idleTicks_ + 1 : 0;
        left_ = left;
        window_.SetProgress(frames_ - left);
        if (left < 1)
            End(take_(GetMean()) ? Result::Done : Result::Failed);
        else if (idleTicks_ >= kMostIdleTicks)
            End(Result::Failed);
    }

    // Some hosts load the present settings once more when they begin to play, which the capture may be waiting for.
    bool HasSameParameters() const {
        constexpr double kRounding = 1e-5;
        return std::ranges::equal(GetPositions(), positions_,
                                  [](double now, double before) { return std::abs(now - before) < kRounding; });
    }
    std::vector<double> GetPositions() const {
        std::vector<double> positions;
        for (const YParameterInfo& parameter : effect_.GetDescription().parameters)
            positions.push_back(parameter.HasValue() ? parameter.GetPosition() : 0);
        return positions;
    }

    // The effect delivers a sum. Dividing by the full number of frames is right only once none are
    // left, which Look checks before it calls this.
    Bands GetMean() const {
        Bands levels = effect_.GetCapture();
        for (float& level : levels)
            level /= static_cast<float>(frames_);
        return levels;
    }

    void End(Result result) {
        result_ = result;
        window_.CloseWindow(0);
    }

    QuellformAudioEffectPlugin& effect_;
    const Take& take_;
    const int frames_;
    int left_;
    int idleTicks_ = 0;
    uint32_t loads_ = effect_.settingsLoads.Get();
    const std::vector<double> positions_ = GetPositions();  // of the parameters
    // Stays in force if the window goes away without End, so a closed editor counts as cancelled
    // and brings no message.
    Result result_ = Result::Cancelled;
    // Comes after the members that its callbacks use, so it is built last and destroyed first.
    YProgressWindow window_;
};

}  // namespace

void YCaptureThreshold(QuellformAudioEffectPlugin& effect, YControl& owner, YModifiers keys,
                       const std::function<void()>& onCaptured) {
    constexpr int kFrames = 64, kManyFrames = 256;
    YControl& window = owner.GetTopLevel();
    const Take take = [&](const Bands& levels) {
        if (!IsSound(levels))
            return false;
        effect.SetThresholdCurve(levels);
        onCaptured();
        return true;
    };

    bool hasFailed;
    if (keys.Control()) {
        hasFailed = !take(effect.GetInput());
    } else {
        Capture capture(effect, owner, keys.Shift() ? kManyFrames : kFrames, take);
        hasFailed = capture.Run() == Capture::Result::Failed;
    }
    const YString text = YTranslate(u"You have to start playback to perform the capture.");
    // The modal loop may have seen the editor close. The address is therefore looked up among the
    // living windows before it is used as the owner of the message.
    if (hasFailed && YWindows::Get()->IsRegisteredWindow(&window))
        YMessageBoxError(YContentDataRef::FromText(text), &window);
}
