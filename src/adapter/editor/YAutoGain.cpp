#include "adapter/editor/YAutoGain.h"

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "windows/YMessageBox.h"
#include "windows/YProgressWindow.h"
#include "windows/YWindows.h"

namespace {

// Lets the gain compensation measure while its window is open, and leaves it as it was.
class Measuring {
public:
    Measuring(YArvenlabAudioEffectPlugin& plugin, YControl& owner)
        : plugin_(plugin),
          window_(&owner, {.text = YContentDataRef::FromText(YTranslate(u"Computing optimal output gain using AGC")),
                           .maximum = kTicks}) {
        window_.onTick = [this] { Look(); };
        window_.onCancel = [this] { window_.CloseWindow(0); };
        SwitchCompensation(true);
    }
    ~Measuring() { SwitchCompensation(false); }

    // Nothing when the user or the host has ended it; 0 when no sound came.
    std::optional<double> Run() {
        window_.ShowModal();
        if (ticks_ < kTicks)
            return {};
        return hasHeard_ ? plugin_.GetAGCGain() : 0;
    }

private:
    static constexpr int kTicks = 80;  // of 50 ms

    void SwitchCompensation(bool on) {
        plugin_.agc = on;
        plugin_.InitProcessing();
    }

    void Look() {
        // Silence measures exactly 1, and so may a sound that the effect doesn't change.
        hasHeard_ = hasHeard_ || plugin_.GetAGCGain() != 1;
        for (int channel = 0; channel < YLevelTap::kChannels; channel++)
            hasHeard_ = hasHeard_ || plugin_.inputLevels.Take(channel).peak > 0;
        window_.SetProgress(++ticks_);
        if (ticks_ == kTicks)
            window_.CloseWindow(1);
    }

    YArvenlabAudioEffectPlugin& plugin_;
    int ticks_ = 0;
    bool hasHeard_ = false;
    YProgressWindow window_;
};

}  // namespace

void YSetAutoGain(YArvenlabAudioEffectPlugin& plugin, YControl& owner) {
    YControl& window = owner.GetTopLevel();
    const std::optional<double> gain = plugin.agc ? plugin.GetAGCGain() : Measuring(plugin, owner).Run();
    if (!gain || plugin.ApplyOutputGain(*gain) || !YWindows::Get()->IsRegisteredWindow(&window))
        return;
    YMessageBoxError(YContentDataRef::FromText(YTranslate(u"You have to start playback first.")), &window);
}
