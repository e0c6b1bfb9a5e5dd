#include <algorithm>

#include "effect/QuellformAudioEffectPlugin.h"

using Shape = YDynamicsProcessorFollower::Shape;

// Host and sound move the curves, too. They are copied and exchanged as a whole, and no block waits for a document.
struct QuellformAudioEffectPlugin::Drawings {
    YEnvelope customShape;
    YEnvelope customAttack;
    YEnvelope customRelease;
    YEnvelope equalizer;
    YEnvelope threshold;
    double lastThreshold;
    double thresholdBeforeCapture;

    void Serialize(YXMLArchive& archive);
};

void QuellformAudioEffectPlugin::Drawings::Serialize(YXMLArchive& archive) {
    const auto serialize = [](YEnvelope& curve) { return [&](YXMLArchive& item) { curve.Serialize(item); }; };
    archive.SubOrEmpty(u"graph", serialize(customShape));
    archive.Sub(u"CustomShapes", [&](YXMLArchive& item) {
        item.Sub(u"CustomAttackShape", serialize(customAttack));
        item.Sub(u"CustomReleaseShape", serialize(customRelease));
    });
    archive.SubOrEmpty(u"Equalizer", serialize(equalizer));
    archive.ValueAlways(u"LastThreshold", lastThreshold, -1);
    archive.Value(u"ThresholdBeforeCapture", thresholdBeforeCapture, 0);
    if (!archive.IsSaving())
        lastThreshold = std::clamp(lastThreshold, kLowestLevel, 0.0);
    // The threshold curve moves along with processor 1's threshold, out of the range in which it is drawn, and comes
    // back from there. It is at most 160 dB away from it; at the very edge of what is read, rounding would change it.
    const double minY = std::exchange(threshold.minY, lastThreshold + 3 * kLowestLevel);
    const double maxY = std::exchange(threshold.maxY, lastThreshold - 3 * kLowestLevel);
    archive.SubOrEmpty(u"ThresholdGraph", serialize(threshold));
    threshold.minY = minY;
    threshold.maxY = maxY;
    if (!archive.IsSaving())
        FillEmptyCurves(customShape, equalizer, threshold, lastThreshold);
}

// Without any point a curve would turn everything down halfway.
void QuellformAudioEffectPlugin::FillEmptyCurves(YEnvelope& shape, YEnvelope& equalizer, YEnvelope& threshold,
                                                 double level) {
    const auto fill = [](YEnvelope& curve, double start, double end) {
        if (curve.points.empty())
            curve.SetLine(start, end);
    };
    fill(shape, 0, 1);
    fill(equalizer, 0, 0);
    fill(threshold, level, level);
}

QuellformAudioEffectPlugin::Drawings QuellformAudioEffectPlugin::CopyDrawings() {
    YLockGuard guard(GetLock());
    return {customShape.envelope,   GetFollower().customAttack, GetFollower().customRelease,
            equalizer.envelope,     threshold.envelope,         lastThreshold_,
            thresholdBeforeCapture_};
}

void QuellformAudioEffectPlugin::SerializeSwitches(YXMLArchive& archive) {
    archive.ValueAlways(u"LookAheadDelay", lookAhead_, lookAhead_);
    GetFollower().Serialize(archive);
    archive.ValueAlways(u"EnabledCustomShape", customShapeOn, false);
    archive.ValueAlways(u"Expander1", expander1, false);
    archive.ValueAlways(u"Expander2", expander2, false);
    archive.ValueAlways(u"AttackMode", attackShape, Shape::Fast);
    archive.ValueAlways(u"ReleaseMode", releaseShape, Shape::Slow);
    archive.ValueAlways(u"ShowEqualizerGraph", showEqualizer, false);
    archive.ValueAlways(u"ShowThresholdGraph", showThreshold, false);
    archive.ValueAlways(u"SideChain", sideChain, sideChain);  // a preset for the side chain leaves it as it is
}

void QuellformAudioEffectPlugin::StoreSettings(YXMLItem& item) {
    YPlugin::StoreSettings(item);
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    CopyDrawings().Serialize(archive);
    SerializeSwitches(archive);
}

// A block hears either all or nothing of it. The old curves end without the lock.
std::function<void()> QuellformAudioEffectPlugin::ReadSettings(const YXMLItem& item) {
    const auto drawings = std::make_shared<Drawings>(CopyDrawings());
    YXMLArchive archive(item);
    drawings->Serialize(archive);
    return [this, &item, drawings, loadParameters = YPlugin::ReadSettings(item)] {
        {
            YLockGuard guard(GetLock());
            Exchange(*drawings);
            YXMLArchive switches(item);
            SerializeSwitches(switches);
            MakeRoom();
            RebuildBandCurves();
            loadParameters();
            settingsLoads.Raise();
        }
        if (IsEditorOpen())
            NotifyHost(YPluginNotification::ParametersChanged);
    };
}

void QuellformAudioEffectPlugin::Exchange(Drawings& drawings) {
    std::swap(customShape.envelope, drawings.customShape);
    std::swap(GetFollower().customAttack, drawings.customAttack);
    std::swap(GetFollower().customRelease, drawings.customRelease);
    std::swap(equalizer.envelope, drawings.equalizer);
    std::swap(threshold.envelope, drawings.threshold);
    lastThreshold_ = drawings.lastThreshold;
    thresholdBeforeCapture_ = drawings.thresholdBeforeCapture;
}
