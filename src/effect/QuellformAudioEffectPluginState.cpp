#include <algorithm>

#include "effect/QuellformAudioEffectPlugin.h"

// Everything that is no parameter.
void QuellformAudioEffectPlugin::SerializeExtras(YXMLArchive& archive) {
    const auto serialize = [&](std::u16string_view name, auto& value, auto missing) {
        auto plain = value.Get();
        archive.ValueAlways(name, plain, missing);
        value = plain;
    };
    // Host and sound move the curves too. The lock is held only while one is copied: no block waits for a document.
    const auto serializeCurve = [&](std::u16string_view name, Curve& curve) {
        YEnvelope copy;
        {
            YLockGuard guard(GetLock());
            copy = curve.envelope;
        }
        archive.GetItem().GetOrAddSubItem(name);  // a missing one is empty
        archive.Sub(name, [&](YXMLArchive& item) { copy.Serialize(item); });
        if (!archive.IsSaving())
            curve.envelope = copy;
    };
    serializeCurve(u"graph", customShape);
    serialize(u"LookAheadDelay", lookAhead_, lookAhead_.Get());
    GetFollower().Serialize(archive);
    serialize(u"EnabledCustomShape", customShapeOn, false);
    serialize(u"Expander1", expander1, false);
    serialize(u"Expander2", expander2, false);
    serialize(u"AttackMode", attackShape, YDynamicsProcessorFollower::Shape::Fast);
    serialize(u"ReleaseMode", releaseShape, YDynamicsProcessorFollower::Shape::Slow);
    archive.Sub(u"CustomShapes", [this](YXMLArchive& item) { GetFollower().SerializeCustomShapes(item); });
    serializeCurve(u"Equalizer", equalizer);
    serializeCurve(u"ThresholdGraph", threshold);
    serialize(u"ShowEqualizerGraph", showEqualizer, false);
    serialize(u"ShowThresholdGraph", showThreshold, false);
    serialize(u"LastThreshold", lastThreshold_, -1.0);
    serialize(u"SideChain", sideChain, false);
}

void QuellformAudioEffectPlugin::StoreSettings(YXMLItem& item) {
    YPlugin::StoreSettings(item);
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    SerializeExtras(archive);
}

void QuellformAudioEffectPlugin::LoadSettings(const YXMLItem& item) {
    YXMLItem copy = item;
    YLockGuard guard(GetLock());
    YXMLArchive archive(copy, YXMLArchive::Mode::Load);
    SerializeExtras(archive);
    lastThreshold_ = std::clamp(lastThreshold_.Get(), kLowestLevel, 0.0);
    // A missing or broken curve must not silence anything.
    if (customShape.envelope.points.size() < 2)
        customShape.envelope.SetLine(0, 1);
    if (equalizer.envelope.points.size() < 2)
        equalizer.envelope.SetLine(0, 0);
    if (threshold.envelope.points.size() < 2)
        threshold.envelope.SetLine(lastThreshold_, lastThreshold_);
    MakeRoom();
    RebuildBandCurves();
    YPlugin::LoadSettings(item);
    if (editorOpen_)
        NotifyHost(YPluginNotification::ParametersChanged);
}
