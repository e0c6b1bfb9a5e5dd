#pragma once

#include "controls/YClipboardManagerT.h"
#include "controls/YWindow.h"
#include "io/YValue.h"
#include "sixbands/editor/YBandPictures.h"
#include "sixbands/editor/YSharedEqualizer.h"

class YButton;
class YControlValue;

// All settings of one band of an equalizer: its type, its place and width, and its copies at higher frequencies.
class YEqualizerBase::YBandWindow : public YWindow {
public:
    YBandWindow(YControl& owner, YSharedEqualizer& equalizer, const YBandPictures& pictures, int band);

    void EndDrags();  // without a change, because the band was loaded
    void Actualise() override;

private:
    void AddTypes();
    void AddGeneral(YControl& parent);
    void AddHarmonics(YControl& parent);
    void AddHarmonicSwitches(YControl& parent);
    YControlValue& AddValue(YControl& panel, const YString& name, const YString& label, const YString& help,
                            std::unique_ptr<YValue> value);
    void InvertGain();
    void ShowTypes(int order);

    YSharedEqualizer& equalizer_;
    const YBandPictures& pictures_;
    const int band_;
    YClipboardManagerT<YBandPoint> clipboard_;
    std::vector<YButton*> types_;
    std::vector<YControlValue*> values_;
    YControl* width_ = nullptr;
    YControl* gain_ = nullptr;
    YControl* order_ = nullptr;
    int shownOrder_ = -1;
};
