#pragma once

#include <array>

#include "controls/YWindow.h"
#include "presets/YPresetManagerT.h"

class YTexturedStyle;

// Changes the main colours of a style, and loads and saves its package. All open windows show it as soon as the hand
// rests. Cancel brings back what was there; every other way out keeps the change.
class YBaseStyleConfiguration : public YWindow {
public:
    YBaseStyleConfiguration(YControl* owner, YTexturedStyle& style);

    bool IsChanged() const { return isChanged_; }
    void FinishChange(YControl& shown);  // applies now what still waits; a failure stands over that window

    // Its presets hold the main colours.
    void StorePresetSettings(YXMLItem& preset);
    void LoadPresetSettings(const YXMLItem& preset);

    void OnTimer() override;

protected:
    struct Empty {};
    YBaseStyleConfiguration(YControl* owner, YTexturedStyle& style, Empty);
    void AddColors(YControl& panel);
    void AddOkAndCancel(YLayout& row);

    void RequestChange();
    virtual bool IsHeld() const { return false; }  // the user drags a control that the change would move
    virtual void WriteChoice(YXMLItem& configuration) const;
    virtual void ShowPresent(const YXMLItem& configuration);  // in the controls

private:
    void ApplyChoice();
    void ShowStyle();  // as it was configured, in all windows
    YSize GetScale() const { return {ScaleX(kUnscaled), ScaleY(kUnscaled)}; }
    void ScaleWindows();
    void Cancel();
    void LoadPackage();
    void SavePackage();

    static constexpr int kUnscaled = 1000;

    YTexturedStyle& style_;
    YXMLItem before_;
    YSize scaleBefore_ = GetScale();
    std::vector<std::pair<YControl*, YSize>> windowsBefore_;  // with their sizes
    std::array<YColor, 4> colors_;
    bool isWaiting_ = false;
    bool isChanged_ = false;
    YPresetManagerT<YBaseStyleConfiguration> presetManager_{*this, u"ybasestyleconfiguration"};
};
