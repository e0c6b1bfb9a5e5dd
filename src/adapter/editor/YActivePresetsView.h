#pragma once

#include "adapter/editor/YUserControls.h"
#include "graphs/editor/YPeakMeter.h"

class YSelector;

// The editor for people who only want to play: ready-made settings to choose from, the few controls that belong to
// them, and levels. GUI thread.
class YActivePresetsView : public YPanel {
public:
    YActivePresetsView(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin);

    std::function<void()> beforeLoading;  // other settings come now
    std::function<void()> onSwitched;     // to the whole editor, or back

    void Actualise() override;  // everything may have changed
    void FollowLevels();        // at each tick while it is shown
    YUserControls& GetControls() const { return controls_; }

private:
    void AddPresets();
    void AddMeters();
    void Choose();
    void Follow(YPeakMeter::Place place, YLevelTap& levels);

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    YPeakMeter meters_;
    YUserControls& controls_;
    YSelector* selector_ = nullptr;
    uint32_t setUps_ = 0;
    std::optional<int> chosen_;  // by the user, until it is loaded
};
