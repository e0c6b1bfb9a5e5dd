/*
 * Gives a generator's settings their first values and carries them to and from XML. The mode goes
 * first, because it decides what follows: the shape with its curve, steps, custom cycle and
 * operations, or the harmonics. On loading, the shape and the depths are clamped right after they
 * are read, so values out of range in an archive don't reach the wave.
 */
#include "modulators/YSignalSettings.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

namespace {

void SerializeShare(YXMLArchive& archive, std::u16string_view name, double& value, double missing) {
    archive.ValueAlways(name, value, missing);
    if (!archive.IsSaving())
        value = std::clamp(value, 0.0, 1.0);
}

}  // namespace

YSignalSettings::YSignalSettings() {
    envelope.minY = -1;
    envelope.SetLine(0, 0);
    // Runs before the inner points go in, so only the ends get a fixed height and the peaks at
    // 0.25 and 0.75 stay free.
    for (YEnvelope::Point& end : envelope.points)
        end.flags |= YEnvelope::Point::FixedY;
    envelope.points.insert(envelope.points.begin() + 1, {{.x = 0.25, .y = 1}, {.x = 0.75, .y = -1}});
    steps.count = 8;
    for (size_t i = 0; i < steps.levels.size(); i++)
        steps.levels[i] = i % 2 == 0 ? 1.0f : -1.0f;
}

void YSignalSettings::Serialize(YXMLArchive& archive) {
    archive.ValueAlways(u"Mode", mode, YSignalGeneratorMode::Normal);
    if (mode == YSignalGeneratorMode::Normal)
        SerializeShape(archive);
    else
        archive.Sub(u"Harmonics", [&](YXMLArchive& item) { harmonics.Serialize(item); });
}

void YSignalSettings::SerializeShape(YXMLArchive& archive) {
    archive.ValueAlways(u"value", shape, shape);
    if (!archive.IsSaving())
        shape = std::clamp(shape, 0.0, 15.0);
    SerializeShare(archive, u"Smoothness", smoothness, smoothness);
    SerializeShare(archive, u"EnvelopeDepth", envelopeDepth, 0);
    archive.Sub(u"Envelope", [&](YXMLArchive& item) { envelope.Serialize(item); });
    archive.Sub(u"Step", [&](YXMLArchive& item) {
        SerializeShare(item, u"StepDepth", stepDepth, 0);
        item.Value(u"StepBaseLowest", steps.risesFromLowest, true);
        steps.Serialize(item, u"StepItemCount", true);
    });
    SerializeCustomCycle(archive);
    archive.SubOrEmpty(u"Operations", [&](YXMLArchive& item) { operations.Serialize(item); });
}

void YSignalSettings::SerializeCustomCycle(YXMLArchive& archive) {
    constexpr std::u16string_view kName = u"CustomSample";
    // Without a cycle to store, the item of an earlier save has to go, or the next load would
    // bring the old sound back.
    if (archive.IsSaving() && customCycle.empty())
        return archive.GetItem().RemoveSubItemsNamed(kName);
    const bool exists = archive.Sub(kName, [&](YXMLArchive& item) {
        SerializeShare(item, u"Depth", customDepth, 0);
        if (item.IsSaving())
            return item.GetItem().WriteBinary(std::as_bytes(std::span(customCycle)), true);
        customCycle.resize(YSignalCycle::kLength);
        item.GetItem().ReadBinary(std::as_writable_bytes(std::span(customCycle)), true);
        YCopyFiniteFloats(customCycle, customCycle);
        YClampFloats(customCycle, -1, 1);
    });
    if (exists)
        return;
    // Loading settings that hold no sound must not leave the cycle of the previous ones in place.
    customCycle.clear();
    customDepth = 0;
}
