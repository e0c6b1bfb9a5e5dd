/*
 * Turns fixed designs and the side chain's settings into filters for a given rate. SetRate builds
 * what needs none of the settings here, SetFilters decides from them whether the two cuts exist at
 * all, and Serialize only passes values to the archive. So SetFilters has to run again after a
 * change of enabled, a cut frequency or its Q, and both after a change of rate.
 */
#include "effect/YFollowerSideChain.h"

#include <cmath>

using YAudioFilters::FilterType;

namespace {

struct Design {
    FilterType type;
    double frequency;
    double q;
    double gain = 0;
};

// One row for each element of bandFilters, in the same order. The transform in SetRate doesn't
// check the size of its target, so a fifth row would be written past the end.
constexpr Design kBandFilters[] = {
    {FilterType::HighPass, 93.99895, 0.273167},
    {FilterType::LowShelf, 22.271989, 0.457839, -17.494531},
    {FilterType::Peak, 1371.2859, 2.248291, -3},
    {FilterType::HighShelf, 6396.5235, 0.41, 13.152},
};
constexpr Design kAllPasses[][4] = {
    {{FilterType::AllPass, 11629.519168, 0.089854},
     {FilterType::AllPass, 13678.52373, 0.282245},
     {FilterType::AllPass, 10391.091572, 0.365443},
     {FilterType::AllPass, 72.411621, 0.289566}},
    {{FilterType::AllPass, 14284.124297, 0.186869},
     {FilterType::AllPass, 16529.744963, 0.106929},
     {FilterType::AllPass, 15265.468762, 0.432385},
     {FilterType::AllPass, 222.787805, 0.342432}},
};

// The filter takes the gain before the frequency, unlike the order of the fields in Design.
YAudioFilters::Filter Build(const Design& design, double rate) {
    YAudioFilters::Filter filter;
    filter.Design(design.type, design.gain, design.frequency, rate, design.q);
    return filter;
}

}  // namespace

void YFollowerSideChain::SetRate(double sampleRate) {
    const auto build = [=](const Design& design) { return Build(design, sampleRate); };
    std::ranges::transform(kBandFilters, bandFilters.begin(), build);
    for (size_t chain = 0; chain < allPasses.size(); chain++)
        std::ranges::transform(kAllPasses[chain], allPasses[chain].begin(), build);
    equalizer.SetRate(sampleRate);
}

void YFollowerSideChain::SetFilters(double rate) {
    constexpr double kLowest = 20, kHighest = 20000, kSmallest = 1;  // Hz; what cuts less is off
    // Emptied first, so that a cut stays absent when the side chain is disabled or reaches to the
    // end. A maxFrequency of 19999.5 builds nothing, 19999 just does.
    lowPass.reset();
    highPass.reset();
    if (enabled && std::abs(maxFrequency - kHighest) >= kSmallest)
        lowPass = Build({FilterType::LowPass, maxFrequency, lowPassQ}, rate);
    if (enabled && std::abs(minFrequency - kLowest) >= kSmallest)
        highPass = Build({FilterType::HighPass, minFrequency, highPassQ}, rate);
}

void YFollowerSideChain::Serialize(YXMLArchive& archive) {
    archive.ValueAlways(u"LinkChannels", linkChannels, linkChannels);
    archive.ValueAlways(u"SideChainPlay", play, play);
    archive.ValueAlways(u"SideChainSecondaryChannel", secondaryChannel, secondaryChannel);
    archive.ValueAlways(u"EnabledSideChain", enabled, enabled);
    archive.ValueAlways(u"DynamicsPsychoAcousticPrefiltering", psychoAcousticPrefiltering, psychoAcousticPrefiltering);
    archive.ValueAlways(u"ThreePhaseFiltering", threePhaseFiltering, threePhaseFiltering);
    archive.ValueAlways(u"SideChainEqEnabled", equalizerEnabled, equalizerEnabled);
    archive.SubOrEmpty(u"SideChainEq", [this](YXMLArchive& item) { equalizer.Serialize(item); });
}
