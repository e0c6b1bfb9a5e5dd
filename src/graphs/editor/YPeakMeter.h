#pragma once

#include "controls/YPanel.h"
#include "graphs/editor/YBarMeter.h"
#include "graphs/editor/YLevelFollower.h"

class YButton;
class YMenu;

// The level meters of an editor: columns of up to eight bars, one for each channel, with a name above and the highest
// level below. The columns are controls of the editor; whoever has the levels feeds them on the GUI thread.
class YPeakMeter : public YEventTarget {
public:
    static constexpr int kMostBars = 8;
    enum Place { kInput, kSideChain, kOutput, kGainReduction, kPlaces };

    YPeakMeter();
    ~YPeakMeter() override;

    // All columns from left to right, with their scales.
    void AddStrip(YControl& panel, bool hasSideChain, bool showsGainReduction);
    void AddLevels(YControl& parent, Place place, const YString& name);
    void AddGainReduction(YControl& parent, const YString& name, double floorDb);
    static void AddScale(YControl& parent, bool isOnOtherSide);                         // of levels
    static void AddGainReductionScale(YControl& parent, double floorDb, int step = 0);  // 0: four divisions
    void Forget();  // the columns; their editor ends

    void SetSampleRate(double sampleRate);
    void SetChannelCount(int count);
    void Process(Place place, int channel, double peak, int samples);  // of gain reduction: the gain, 1 for none
    void UpdateDisplay();                                              // brings bars and texts up to date
    void Reset();                                                      // as in silence
    void ClearPeaks();

    // With more channels than bars a right click chooses which ones are shown.
    int GetFirstChannel() const { return firstChannel_; }
    void SetFirstChannel(int channel);
    void FillChannelMenu(YMenu& menu) const;

private:
    class Column;
    void Add(Place place, Column& column);
    void ShowChannelMenu();
    int GetShownChannels() const { return std::min(channels_, kMostBars); }

    std::array<Column*, kPlaces> columns_{};  // null: not there
    std::unique_ptr<YMenu> menu_;
    double sampleRate_ = 44100;
    int channels_ = kMostBars;
    int firstChannel_ = 0;
};
