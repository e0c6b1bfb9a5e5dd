#include "adapter/editor/YBatchGain.h"

#include "adapter/editor/YGainMeasuring.h"
#include "io/YFile.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

using Plugin = YAudioEffectPluginToAudioPluginAdapter;

class BatchGain {
public:
    BatchGain(Plugin& plugin, YControl& owner, int presets)
        : plugin_(plugin),
          measuring_(plugin, owner, {.sounds = presets, .secondsForEach = 5, .text = u"Processing presets"}) {
        measuring_.onSound = [this](int preset) {
            Try([=, this] {
                if (!plugin_.presetManager.LoadPresetByIndex(preset))
                    YRaise(u"The preset could not be loaded.");
            });
        };
        measuring_.onMeasured = [this](double gain) { Try([=, this] { Store(gain); }); };
    }

    void Run() {
        const auto gains = measuring_.Run();
        if (gains && gains->empty() && failure_.IsEmpty())
            failure_ = YGainMeasuring::ExplainSilence(plugin_);
    }
    bool HasStored() const { return hasStored_; }
    const YString& GetFailure() const { return failure_; }

private:
    // Nothing is stored any more after a failure.
    void Try(const std::function<void()>& step) {
        try {
            if (failure_.IsEmpty())
                return step();
        } catch (const YException& failure) {
            failure_ = failure.GetMessage();
        }
        measuring_.Stop();
    }

    void Store(double gain) {
        const YString path = plugin_.presetManager.GetFile().path;
        if (!hasStored_ && YFile::Exists(path))
            YFile::BackUp(path);
        plugin_.ApplyOutputGain(gain);
        constexpr bool kKeepsAuthor = true;
        hasStored_ |= plugin_.presetManager.ReplaceCurrentPreset(kKeepsAuthor).isSaved;
    }

    Plugin& plugin_;
    YGainMeasuring measuring_;
    bool hasStored_ = false;
    YString failure_;
};

}  // namespace

void YSetPresetGains(Plugin& plugin, YControl& owner) {
    constexpr double kWindowSeconds = 3;
    YControl& window = owner.GetTopLevel();
    const int presets = plugin.presetManager.CountPresets();
    if (presets == 0)
        return;
    YString failure;
    bool hasStored = false;
    plugin.agcWindowSeconds = kWindowSeconds;
    {
        BatchGain batch(plugin, owner, presets);
        batch.Run();
        failure = batch.GetFailure();
        hasStored = batch.HasStored();
    }
    plugin.agcWindowSeconds = Plugin::kAGCWindowSeconds;
    plugin.agc = plugin.agc || hasStored;
    plugin.InitProcessing();
    if (!failure.IsEmpty() && YWindows::Get()->IsRegisteredWindow(&window))
        YMessageBoxError(YContentDataRef::FromText(failure), &window);
}
