/*
 * Runs through the user's presets, has a gain measured for them and writes it back into the preset
 * document. The handlers set in the constructor load a preset when its sound begins and store the
 * gain once it is measured; both go through Try, so the first failure ends the run.
 * YSetPresetGains then repaints the window and shows what went wrong or was repaired.
 */
#include "adapter/editor/YBatchGain.h"

#include "adapter/editor/YGainMeasuring.h"
#include "io/YFile.h"
#include "presets/editor/YPresetMenu.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

using Plugin = YAudioEffectPluginToAudioPluginAdapter;

class BatchGain {
public:
    struct Result {
        bool hasStored = false;
        YPresetFile::Outcome repair;  // of a damaged document
        YString failure;
    };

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

    Result Run() {
        const auto gains = measuring_.Run();
        if (gains && gains->empty() && result_.failure.IsEmpty())
            result_.failure = YGainMeasuring::ExplainSilence();
        const YLockGuard guard(plugin_.locks.editor);  // a project that the host loads now has to wait
        // The processing hears of it when the measuring ends with this object.
        plugin_.agc = plugin_.agc || (result_.hasStored && !measuring_.IsOutdated());
        return result_;
    }

private:
    // Nothing is stored any more after a failure.
    void Try(const std::function<void()>& step) {
        // A step that succeeds returns before Stop. Stop is reached after an exception, and again
        // by later steps, which are skipped.
        try {
            if (result_.failure.IsEmpty())
                return step();
        } catch (const YException& failure) {
            result_.failure = failure.GetMessage();
        }
        measuring_.Stop();
    }

    void Store(double gain) {
        const YString path = plugin_.presetManager.GetFile().path;
        // The copy has to be made before the first change; once a preset is saved, another copy
        // would hold new gains.
        if (!result_.hasStored && YFile::Exists(path))
            YFile::BackUp(path);
        // StoreOutputGain is given no number, so the gain has to be in the plug-in before the
        // callback runs.
        plugin_.ApplyOutputGain(gain);
        const YPresetFile::Outcome outcome =
            plugin_.presetManager.ReplaceCurrentPreset([this](YXMLItem& content) { plugin_.StoreOutputGain(content); });
        result_.hasStored |= outcome.isSaved;
        if (!outcome.backup.IsEmpty())
            result_.repair = outcome;
    }

    Plugin& plugin_;
    YGainMeasuring measuring_;
    Result result_;
};

}  // namespace

void YSetPresetGains(Plugin& plugin, YControl& owner) {
    YControl& window = owner.GetTopLevel();
    const int presets = plugin.presetManager.CountPresets();
    if (presets == 0)
        return;
    // The temporary ends with this statement, and the measuring with it, before a window or
    // message box is touched.
    const BatchGain::Result result = BatchGain(plugin, owner, presets).Run();
    // The window may close during the run or while the message box is open, so its address is
    // looked up anew before each use.
    const auto isOpen = [&] { return YWindows::Get()->IsRegisteredWindow(&window); };
    if (isOpen())
        window.Invalidate();  // AGC is on
    if (!result.failure.IsEmpty() && isOpen())
        YMessageBoxError(YContentDataRef::FromText(result.failure), &window);
    if (isOpen())
        YShowPresetBackup(window, result.repair);
}
