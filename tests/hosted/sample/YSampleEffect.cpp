/*
 * Holds the sound processing, the parameter texts and the state that both plug-in formats share.
 * Parameters are kept from 0 to 1 and become decibels or percent only for texts and gains. They
 * are atomic and read at the start of each block, so another thread may set them during Process.
 * The delay line and its position are plain members, so Start must not run at the same time as
 * Process.
 */
#include "hosted/sample/YSampleEffect.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "core/YStringFormatRef.h"

namespace {

constexpr double kLowestGain = -60, kHighestGain = 20;  // dB

// The saved state is the raw memory of this struct, so the order and types of its fields are the
// format.
struct YState {
    char mark[4] = {'Y', 'S', 'm', 'p'};
    int notes;
    double values[YSampleEffect::kParameterCount];
    double bypassed;
};

// 0.75 gives -60 + 0.75 * 80 = 0 dB and so a factor of 1.
float GainFrom01(double value) {
    return static_cast<float>(std::pow(10, (kLowestGain + value * (kHighestGain - kLowestGain)) / 20));
}

}  // namespace

YString YSampleEffect::GetParameterName(int index) {
    static constexpr std::u16string_view names[] = {u"Left - Gain", u"Right - Gain", u"Mix"};
    return YString(names[index]);
}

YString YSampleEffect::GetParameterText(int index, double value) {
    return index < 2 ? YFormat(u"{0;.2} dB", kLowestGain + value * (kHighestGain - kLowestGain))
                     : YFormat(u"{0;.2} %", value * 100);
}

std::optional<double> YSampleEffect::ParseParameterText(int index, const YString& text) {
    int read = 0;
    // Only the count of characters read matters here: 0 means that no number was found. For a
    // gain, -20 then becomes (-20 + 60) / 80 = 0.5.
    text.ToInt64(10, &read);
    if (read == 0)
        return {};
    const double number = text.ToDouble();
    return std::clamp(index < 2 ? (number - kLowestGain) / (kHighestGain - kLowestGain) : number / 100, 0.0, 1.0);
}

std::vector<std::byte> YSampleEffect::SaveState() const {
    YState state{.notes = notes_, .bypassed = bypassed_ ? 1.0 : 0.0};
    std::copy(values_.begin(), values_.end(), state.values);
    const auto bytes = std::as_bytes(std::span(&state, 1));
    return {bytes.begin(), bytes.end()};
}

bool YSampleEffect::LoadState(std::span<const std::byte> bytes) {
    YState state;
    // Checked before any member is written, so a refused state changes nothing.
    if (bytes.size() < sizeof state || std::memcmp(bytes.data(), state.mark, sizeof state.mark) != 0)
        return false;
    std::memcpy(&state, bytes.data(), sizeof state);
    std::copy_n(state.values, kParameterCount, values_.begin());
    bypassed_ = state.bypassed > 0.5;
    notes_ = state.notes;
    return true;
}

void YSampleEffect::Start() {
    delay_ = {};
    position_ = 0;
}

void YSampleEffect::Process(std::array<const float*, 2> inputs, std::array<float*, 2> outputs, int frames,
                            bool replacing) {
    const float mix = bypassed_ ? 0 : static_cast<float>(values_[2]);
    // A mix of 0 gives a gain of 1. Bypassing uses that too, so the sound is still late by
    // kLatency.
    const float gains[] = {1 - mix + mix * GainFrom01(values_[0]), 1 - mix + mix * GainFrom01(values_[1])};
    for (int i = 0; i < frames; i++) {
        // Inputs and outputs may be the same memory, also crosswise.
        const float samples[] = {inputs[0] ? inputs[0][i] : 0, inputs[1] ? inputs[1][i] : 0};
        for (int channel = 0; channel < 2; channel++) {
            float& delayed = delay_[channel][position_];
            // The slot gives back what was stored 64 frames ago and takes the new sample in the
            // same step.
            const float sample = std::exchange(delayed, samples[channel]) * gains[channel];
            if (outputs[channel])
                outputs[channel][i] = replacing ? sample : outputs[channel][i] + sample;
        }
        position_ = (position_ + 1) % kLatency;
    }
}
