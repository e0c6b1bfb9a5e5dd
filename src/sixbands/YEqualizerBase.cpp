/*
 * Sets up the bands of an equalizer, designs its low and high cut filters and stores its settings.
 * Loading resets the bands, reads the document and then updates the filters.
 */
#include "sixbands/YEqualizerBase.h"

#include <cmath>

namespace {

const double kLowest = std::log10(20.0);
const double kHighest = std::log10(20000.0);

}  // namespace

YEqualizerBase::YEqualizerBase() {
    bands.minX = kLowest;
    bands.maxX = kHighest;
    bands.minY = -24;
    bands.maxY = 24;
    areas_.SetAttributeInt(u"MaximizeRows", 1);
    ResetBands();
}

void YEqualizerBase::ResetBands() {
    bands.points.assign(kBands, {});
    for (int i = 0; i < kBands; i++) {
        // Spaces the bands evenly on the logarithmic scale, with a gap at both ends so that none
        // sits on a limit.
        bands.points[i].x = std::lerp(kLowest, kHighest, (i + 1.0) / (kBands + 1));
        bands.points[i].enabled = i == 3;
    }
    bands.points.front().type = YAudioFilters::FilterType::LowShelf;
    bands.points.back().type = YAudioFilters::FilterType::HighShelf;
}

void YEqualizerBase::UpdateFilters() {
    // Solo and listening switch both cuts off, whatever their settings.
    const bool cuts = !IsSolo() && !listening;
    const double low = lowCut.value_or(kLowest);
    const double high = highCut.value_or(kHighest);
    // A cut at the end of the range counts as off. An unset one falls back to that end, 20 or
    // 20000 Hz, and so stays off as well.
    lowCutActive_ = cuts && low >= std::log10(21.0);
    highCutActive_ = cuts && high <= std::log10(19999.0);
    if (lowCutActive_)
        lowCutFilters_.DesignLowCut(std::pow(10, low), sampleRate_, static_cast<int>(lowCutType));
    if (highCutActive_)
        highCutFilters_.DesignHighCut(std::pow(10, high), sampleRate_, static_cast<int>(highCutType));
}

void YEqualizerBase::Serialize(YXMLArchive& archive) {
    if (!archive.IsSaving()) {  // only what the document switches on is on
        ResetBands();
        for (YBandPoint& band : bands.points)
            band.enabled = false;
    }
    archive.Sub(u"Graph", [this](YXMLArchive& item) { bands.SerializeFixedPoints(item); });
    archive.Sub(u"Areas", [this](YXMLArchive& item) {
        if (item.IsSaving())
            item.GetItem() = areas_;
        else
            areas_ = item.GetItem();
    });
    archive.Value(u"AutoListenEnabled", autoListen, false);
    // Without a value the cut is neither written nor read, so loading can't switch it on.
    if (lowCut) {
        archive.Value(u"HighPassF", *lowCut, kLowest);
        archive.ValueAlways(u"HighPassType", lowCutType, lowCutType);
    }
    if (highCut) {
        archive.Value(u"LowPassF", *highCut, kHighest);
        archive.ValueAlways(u"LowPassType", highCutType, highCutType);
    }
    // Comes last because it needs the loaded cut frequencies and types.
    if (!archive.IsSaving())
        UpdateFilters();
}
