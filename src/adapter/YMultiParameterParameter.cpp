/*
 * Turns the place of a control into positions of one target, through a shape or through banks, and
 * keeps what a moving switch and the learning must remember between calls. GetShaped reads the
 * computer that Prepare builds, so a changed shape has no effect before Prepare. CatchUp
 * recognises an undisturbed parameter by the position that EndStep recorded. StartLearning resets
 * the extremes that Learn widens and HasLearned judges.
 */
#include "adapter/YMultiParameterParameter.h"

#include <algorithm>
#include <cmath>

#include "plugin/YAudioPlugin.h"

void YMultiParameterParameter::Init(const YAudioPlugin& plugin, int newIndex) {
    index = newIndex;
    name = plugin.GetParameterID(newIndex);
    ClearBanks();
}

void YMultiParameterParameter::Serialize(YXMLArchive& archive, int bankCount) {
    archive.Value(u"ParameterEnabled", enabled, true);
    archive.ValueAlways(u"ParameterName", name, {});
    archive.Value(u"Value", range.value, 0.5);
    archive.Value(u"MaxValue", range.maxValue, 1);
    archive.Value(u"Range", range.width, 1);
    YSerializeRangeMode(archive, range.mode, YRangeMode::UpAndDown);
    archive.Value(u"Invert", inverts, false);
    archive.Value(u"UseFirstRange", usesFirstRange, false);
    if (archive.Sub(u"Shape", [this](YXMLArchive& item) { shape.Serialize(item); }))
        archive.Value(u"ShapeEnabled", hasShape, false);
    if (bankCount == 0)
        return;

    archive.Value(u"Interpolate", interpolates, true);
    const std::span<float> stored = std::span(banks).first(bankCount);
    if (archive.IsSaving())
        return archive.GetItem().WriteBinary(std::as_bytes(stored), false);
    archive.GetItem().ReadBinary(std::as_writable_bytes(stored), false);
    // NaN fails the comparison too, so it becomes an empty bank just like a negative number.
    for (float& position : stored)
        position = position >= 0 ? std::min(position, 1.0f) : kEmptyBank;
}

void YMultiParameterParameter::Prepare() {
    if (hasShape)
        computer_.Build(shape);
}

double YMultiParameterParameter::GetShaped(double source) const {
    return hasShape ? computer_.Evaluate(source) : source;
}

double YMultiParameterParameter::GetBankPosition(double bank) const {
    constexpr double kRounding = 1e-5;  // of single floats, as hosts keep them
    // Adding a half before cutting rounds to the nearest, as a bank is never negative: without
    // interpolation 1.5 reads bank 2.
    const int nearest = static_cast<int>(bank + 0.5);
    if (!interpolates || std::abs(bank - nearest) < kRounding)
        return banks[nearest];
    const int lower = static_cast<int>(bank);
    const int upper = std::min(lower + 1, kMaxBanks - 1);
    return std::lerp(banks[lower], banks[upper], bank - lower);
}

double YMultiParameterParameter::CatchUp(double position, double from, double next, double end, double largestStep) {
    if (position != reached_)  // the switch begins, or somebody else has moved the parameter
        offset_ = position - from;
    // The offset shrinks towards 0 by at most the largest step, so a parameter beside the way
    // joins it gradually.
    offset_ -= std::clamp(offset_, -largestStep, largestStep);
    // Never lead away from the end. With position 0.8, from 0.2, next 0.25, end 1 and step 0.1 the
    // sum would be 0.75, so the parameter waits at 0.8.
    if (offset_ != 0 && std::abs(next + offset_ - end) > std::abs(position - end))
        offset_ = position - next;
    return next + offset_;
}

void YMultiParameterParameter::StartLearning(double position, bool mustMove) {
    start_ = position;
    lowest_ = 1;
    highest_ = 0;
    hasMoved_ = false;
    mustMove_ = mustMove;
}

void YMultiParameterParameter::Learn(double position) {
    lowest_ = std::min(lowest_, position);
    highest_ = std::max(highest_, position);
    hasMoved_ |= position != start_;
    if (lowest_ < highest_)
        range = {lowest_, highest_, highest_ - lowest_, YRangeMode::Interval};
    else if (hasMoved_)  // a switch that was clicked once
        range = {start_, position, std::abs(position - start_), YRangeMode::Interval};
}

// Without mustMove an untouched target stays wanted; one that was seen needs a range with two
// different ends.
bool YMultiParameterParameter::HasLearned() const {
    return hasMoved_ || (!mustMove_ && (lowest_ > highest_ || range.value != range.maxValue));
}
