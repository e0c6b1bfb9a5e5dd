#include "effect/YFollowerSideChain.h"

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
