/*
 * Turns filter settings into the coefficients of one section, and delays streams through a ring
 * buffer. Design picks a first or second order formula and stores the result normalised; the other
 * filter methods then rescale, alter or evaluate those coefficients. The delay keeps its samples
 * in a ring that is read and overwritten at the same position, so its length is the delay. The
 * text function at the end describes a filter type for display.
 */
#include "signal/YAudioFilters.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

#include "signal/YVectorClones.h"
#include "signal/YVectorFloats.h"

using std::numbers::pi;

namespace YAudioFilters {

namespace {

Filter::Coefficients DesignFirstOrder(FilterType type, double w) {
    // The pole lies below 1 for every positive frequency, which keeps the filter stable. The
    // low-pass has gain 1 at 0 Hz, the high-pass at half the sample rate.
    const double pole = std::exp(-w);
    const double half = (1 + pole) / 2;
    switch (type) {
        case FilterType::LowPass6:
            return {.b0 = 1 - pole, .a1 = -pole};
        case FilterType::HighPass6:
            return {.b0 = half, .b1 = -half, .a1 = -pole};
        default:
            // Only the first-order all-pass gets here, as IsFirstOrder selects the types. Its
            // numerator mirrors the denominator, so the gain is 1 everywhere and only the phase
            // turns, from inverted at 0 Hz to unchanged at half the sample rate.
            return {.b0 = pole, .b1 = -1, .a1 = -pole};
    }
}

// The well-known biquad forms of an analogue prototype. A is the square root of the gain.
Filter::Coefficients DesignSecondOrder(FilterType type, double w, double q, double A) {
    const double c = std::cos(w);
    const double alpha = std::sin(w) / (2 * q);
    const double slope = 2 * std::sqrt(A) * alpha;
    double b0, b1, b2;
    // This denominator serves the types without gain; the peak and the shelves replace what
    // differs.
    double a0 = 1 + alpha, a1 = -2 * c, a2 = 1 - alpha;
    switch (type) {
        case FilterType::Peak:
            // At the centre frequency the gain is (alpha * A) / (alpha / A) = A², the full gain.
            b0 = 1 + alpha * A, b1 = -2 * c, b2 = 1 - alpha * A;
            a0 = 1 + alpha / A, a2 = 1 - alpha / A;
            break;
        case FilterType::LowShelf:
            b0 = A * ((A + 1) - (A - 1) * c + slope);
            b1 = 2 * A * ((A - 1) - (A + 1) * c);
            b2 = A * ((A + 1) - (A - 1) * c - slope);
            a0 = (A + 1) + (A - 1) * c + slope;
            a1 = -2 * ((A - 1) + (A + 1) * c);
            a2 = (A + 1) + (A - 1) * c - slope;
            break;
        case FilterType::HighShelf:
            b0 = A * ((A + 1) + (A - 1) * c + slope);
            b1 = -2 * A * ((A - 1) + (A + 1) * c);
            b2 = A * ((A + 1) + (A - 1) * c - slope);
            a0 = (A + 1) - (A - 1) * c + slope;
            a1 = 2 * ((A - 1) - (A + 1) * c);
            a2 = (A + 1) - (A - 1) * c - slope;
            break;
        case FilterType::LowPass:
            b0 = b2 = (1 - c) / 2, b1 = 1 - c;
            break;
        case FilterType::HighPass:
            b0 = b2 = (1 + c) / 2, b1 = -(1 + c);
            break;
        case FilterType::BandPass:
            b0 = alpha, b1 = 0, b2 = -alpha;
            break;
        case FilterType::Notch:
            b0 = b2 = 1, b1 = -2 * c;
            break;
        case FilterType::AllPass:
            b0 = 1 - alpha, b1 = -2 * c, b2 = 1 + alpha;
            break;
        default:
            YRaise(u"Invalid filter type.");
    }
    // Divided by a0, because Coefficients takes it to be 1.
    return {b0 / a0, b1 / a0, b2 / a0, a1 / a0, a2 / a0};
}

bool IsFirstOrder(FilterType type) {
    return type == FilterType::LowPass6 || type == FilterType::HighPass6 || type == FilterType::AllPass6;
}

}  // namespace

void Filter::Design(FilterType type, double gain, double frequency, double sampleRate, double q) {
    const double w = 2 * pi * frequency / sampleRate;
    // A gain of 12 dB gives A = 10^0.3, about 2, and thus an amplitude of about 4 at a peak. The
    // first-order types use neither gain nor q.
    const Coefficients designed =
        IsFirstOrder(type) ? DesignFirstOrder(type, w) : DesignSecondOrder(type, w, q, std::pow(10, gain / 40));
    coefficients_ = frequency < sampleRate / 2 ? designed : Coefficients();  // else it would swing up without end
    // The settings are kept as given even when the coefficients let everything pass, so the
    // getters tell what was asked for.
    type_ = type;
    gain_ = gain;
    frequency_ = frequency;
    q_ = q;
}

void Filter::ScaleOutput(double factor) {
    // Only the numerator is scaled: the poles, and with them the stability, stay as they are.
    coefficients_.b0 *= factor;
    coefficients_.b1 *= factor;
    coefficients_.b2 *= factor;
}

void Filter::SubtractInput() {
    // H - 1 has the numerator b - a over the same denominator, and a0 is 1. A filter that passes
    // everything becomes silence.
    coefficients_.b0 -= 1;
    coefficients_.b1 -= coefficients_.a1;
    coefficients_.b2 -= coefficients_.a2;
}

double Filter::GetMagnitude(double frequency, double sampleRate) const {
    // This is 1 / z on the unit circle, where H gives the response to a steady sine.
    const std::complex<double> z1 = std::polar(1.0, -2 * pi * frequency / sampleRate);
    const std::complex<double> z2 = z1 * z1;
    const auto& [b0, b1, b2, a1, a2] = coefficients_;
    return std::abs((b0 + b1 * z1 + b2 * z2) / (1.0 + a1 * z1 + a2 * z2));
}

bool Delay::SetLength(int length) {
    const int oldLength = GetLength();
    length = std::max(length, 1);
    if (length == oldLength)
        return false;
    // Puts the oldest sample first, so that the resampling sees the contents in order of time.
    std::ranges::rotate(ring_, ring_.begin() + position_);
    position_ = 0;
    // Resampling in place needs room for both lengths: from 100 to 150 the ring grows first, from
    // 150 to 100 it is cut only afterwards.
    ring_.resize(std::max(length, oldLength));
    YResampleFloatsInPlace(ring_, oldLength, length);
    ring_.resize(length);
    return true;
}

void Delay::Reserve(int largestLength) { ring_.reserve(largestLength); }

void Delay::Clear() {
    ring_.clear();
    position_ = 0;
}

// Each old value is read before it is overwritten, and each source value before its destination is
// written, so source and destination may be the same block. The ring must be separate from both.
QUELLFORM_VECTOR_CLONES static void Exchange(std::span<float> ring, const float* source, float* destination) {
#pragma GCC ivdep
    for (size_t i = 0; i < ring.size(); i++) {
        const float delayed = ring[i];
        ring[i] = source[i];
        destination[i] = delayed;
    }
}

void Delay::ProcessTo(std::span<const float> source, std::span<float> destination) {
    // Without a length, the loop below would make no progress and take a remainder by 0.
    if (ring_.empty()) {
        std::ranges::copy(source, destination.begin());
        return;
    }
    for (size_t done = 0; done < source.size();) {
        // Stops at the end of the ring: with 100 samples at position 70, a block of 50 is done as
        // 30 and 20, and the position ends at 20.
        const size_t count = std::min(source.size() - done, ring_.size() - position_);
        Exchange(std::span(ring_).subspan(position_, count), source.data() + done, destination.data() + done);
        done += count;
        position_ = (position_ + count) % ring_.size();
    }
}

}  // namespace YAudioFilters

YString YFilterTypeText(YAudioFilters::FilterType type, int order, std::u16string_view separator) {
    struct Description {
        std::u16string_view name;
        int slope;  // dB per octave of each order, 0 for types without one
    };
    // Indexed by the enum value, so the order must be that of FilterType. The assertion checks
    // only the number of entries.
    static constexpr Description descriptions[] = {
        {u"Peak", 0},       {u"Low-shelf", 0}, {u"High-shelf", 0}, {u"Low-pass", 12},
        {u"High-pass", 12}, {u"Low-pass", 6},  {u"High-pass", 6},  {u"Band-pass", 0},
        {u"Notch", 0},      {u"All-pass", 12}, {u"All-pass", 6},
    };
    static_assert(std::size(descriptions) == static_cast<size_t>(YAudioFilters::FilterType::Count));
    const auto& [name, slope] = descriptions[static_cast<int>(type)];
    if (slope == 0)
        return YString::FromConstant(name);
    // The slope grows with the order: a low-pass of 12 with order 2 is told as 24 dB/oct.
    return YFormat(u"{0}{2}({1} dB/oct)", name, slope * order, separator);
}
