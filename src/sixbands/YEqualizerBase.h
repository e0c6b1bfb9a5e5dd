#pragma once

#include <optional>

#include "core/YEvent.h"
#include "signal/YIIRCascade.h"
#include "sixbands/YBandPoint.h"

// How steep a cut is: so many sections of 12 dB per octave, or 6 dB for 0.
enum class YHighPassType {};
enum class YLowPassType {};
template <>
struct YEnumTable<YHighPassType> {
    static constexpr std::u16string_view names[] = {u"HP 6",  u"HP 12", u"HP 24", u"HP 36",  u"HP 48", u"HP 60",
                                                    u"HP 72", u"HP 84", u"HP 96", u"HP 108", u"HP 120"};
    static constexpr YHighPassType fallback{};
};
template <>
struct YEnumTable<YLowPassType> {
    static constexpr std::u16string_view names[] = {u"LP 6",  u"LP 12", u"LP 24", u"LP 36",  u"LP 48", u"LP 60",
                                                    u"LP 72", u"LP 84", u"LP 96", u"LP 108", u"LP 120"};
    static constexpr YLowPassType fallback{};
};

// The settings of an equalizer of six bands, with a cut at each end for owners that want them. UpdateFilters follows
// every change. Its owner guards it with a lock.
class YEqualizerBase {
public:
    // Of its editor; see sixbands/editor.
    class BandGraphType;
    class EqShapeGraph;
    class YAutoListenGraph;
    class YBandWindow;

    static constexpr int kBands = 6;

    YEqualizerBase();
    virtual ~YEqualizerBase() = default;

    void ResetBands();
    virtual void UpdateFilters();
    void Serialize(YXMLArchive& archive);  // loading updates the filters

    const YXMLItem& GetAreas() const { return areas_; }  // what an editor draws behind the bands, as it is stored
    double GetSampleRate() const { return sampleRate_; }
    const YIIRCascadeLarge* GetLowCut() const { return lowCutActive_ ? &lowCutFilters_ : nullptr; }
    const YIIRCascadeLarge* GetHighCut() const { return highCutActive_ ? &highCutFilters_ : nullptr; }

    YPullPointList<YBandPoint> bands;
    std::optional<double> lowCut;  // decimal logarithm of the frequency; nothing when the owner has no such cut
    std::optional<double> highCut;
    YHighPassType lowCutType{1};
    YLowPassType highCutType{1};

    // Listening to one band alone, or to a frequency that somebody points at.
    bool autoListen = false;
    int focusBand = -1;
    bool listening = false;
    double listenFrequency = 1000;
    double listenWidth = 0.5;

    // What the filters follow in place of a band while it ramps to the host's new values.
    std::array<std::optional<YBandPoint>, kBands> rampBands;

    YEvent<YOnNotifyParams> onMoved;  // posted for editors, after a change from elsewhere

protected:
    const YBandPoint& GetHeardBand(int band) const { return rampBands[band] ? *rampBands[band] : bands.points[band]; }
    bool IsSolo() const { return autoListen && focusBand >= 0; }

    double sampleRate_ = 44100;

private:
    YIIRCascadeLarge lowCutFilters_;
    YIIRCascadeLarge highCutFilters_;
    bool lowCutActive_ = false;
    bool highCutActive_ = false;
    YXMLItem areas_{u"Areas"};
};
