/*
 * Draws the channels of a sound one after another into a picture, then softens the whole.
 * YDrawAudioImage cuts the view to the frames that exist and hands each channel to an
 * AudioPainter. With no more samples than pixels along the time, the painter strokes a line
 * through them; otherwise it draws for each pixel the span between its lowest and highest sample.
 * Both ways place values with ToPixel and turn the picture with At, so the rest needn't know which
 * way time runs.
 */
#include "graphics/YAudioImage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "core/YException.h"
#include "graphics/YPixelOp.h"
#include "graphics/YStroke.h"
#include "io/YAudioSample.h"
#include "signal/YVectorClones.h"

namespace {

constexpr int kOpacity = 240;

struct Levels {
    float lowest;
    float highest;
};

// Needs at least one sample, as the lanes start from the first. Of 35 samples 32 go through the
// lanes side by side and the last 3 through lane 0; the lanes are joined at the end.
QUELLFORM_VECTOR_CLONES Levels GetLevels(std::span<const float> samples) {
    constexpr size_t kLanes = 16;  // that a processor compares side by side
    std::array<float, kLanes> lowest, highest;
    lowest.fill(samples[0]);
    highest.fill(samples[0]);
    const size_t whole = samples.size() / kLanes * kLanes;
    for (size_t i = 0; i < whole; i += kLanes)
        for (size_t lane = 0; lane < kLanes; lane++) {
            lowest[lane] = std::min(lowest[lane], samples[i + lane]);
            highest[lane] = std::max(highest[lane], samples[i + lane]);
        }
    for (size_t i = whole; i < samples.size(); i++) {  // clang can't link clones that loop over a span
        lowest[0] = std::min(lowest[0], samples[i]);
        highest[0] = std::max(highest[0], samples[i]);
    }
    return {std::ranges::min(lowest), std::ranges::max(highest)};
}

double ToDecibelScale(double sample, double range) {
    const double level = std::abs(sample);
    // The floor also keeps 0 away from the logarithm. With a range of 90, full scale gives 1, -45
    // dB gives 0.5, and louder samples give more than 1.
    return level < std::pow(10, -range / 20) ? 0 : 20 * std::log10(level) / range + 1;
}

double Map(double sample, YAudioImageMapping mapping) {
    switch (mapping) {
        case YAudioImageMapping::Linear:
            return sample;
        case YAudioImageMapping::Absolute:
            return std::abs(sample);
        case YAudioImageMapping::Square:
            return sample * sample;
        case YAudioImageMapping::Decibels90:
            return ToDecibelScale(sample, 90);
        case YAudioImageMapping::Decibels120:
            return ToDecibelScale(sample, 120);
    }
    return 0;
}

// Draws channels by pixels of time and of value, whichever way the two lie in the picture.
class AudioPainter {
public:
    AudioPainter(YBitmap& bitmap, const YAudioImageView& view)
        : bitmap_(bitmap),
          view_(view),
          length_(view.isVertical ? bitmap.GetHeight() : bitmap.GetWidth()),
          height_(view.isVertical ? bitmap.GetWidth() : bitmap.GetHeight()) {}

    // Spans need more samples than pixels, so that no pixel is left without one.
    void Draw(std::span<const float> samples, YColor color) {
        if (samples.size() <= static_cast<size_t>(length_))
            DrawLine(samples, color);
        else
            DrawSpans(samples, color);
    }

private:
    // From the highest value on.
    double ToPixel(float sample) const {
        constexpr double kFarthest = 1 << 24;
        const double range = view_.maxValue - view_.minValue;
        // With 100 pixels for -1 to 1, a linear 0.5 lands at (1 - 0.5) * 100 / 2 = 25. minValue
        // itself lands at 100, one past the last pixel.
        const double pixel = (view_.maxValue - Map(sample, view_.mapping)) * height_ / range;
        // Bounds the value so that DrawSpan can cast it to int. The constants stand first on
        // purpose: a comparison with NaN is false, so NaN comes out as kFarthest.
        return std::max(-kFarthest, std::min(kFarthest, pixel));
    }

    YPointF At(double time, double value) const {
        return view_.isVertical ? YPointF{value, length_ - 1 - time} : YPointF{time, value};
    }

    void DrawLine(std::span<const float> samples, YColor color) {
        std::vector<YPointF> points;
        points.reserve(samples.size() + 1);
        // Several samples are led in from the middle of the picture. A single one gets its own
        // height here and again at the far end, which makes a level line.
        points.push_back(At(0, samples.size() == 1 ? ToPixel(samples[0]) : height_ / 2));
        // Five samples over 100 pixels lie 25 apart, the last at 100. The lower bound of 1 avoids
        // a division by zero for a single sample.
        const double step = static_cast<double>(length_) / std::max<size_t>(samples.size() - 1, 1);
        for (size_t i = 0; i < samples.size(); i++)
            points.push_back(At(samples.size() == 1 ? length_ : i * step, ToPixel(samples[i])));
        const YRect& clip = bitmap_.GetClipRect();
        bitmap_.AlphaMaskBlt(clip, YStrokePolyline(points, view_.lineWidth, clip), {}, color.WithAlpha(kOpacity),
                             YColorOp::Overlay);
    }

    // From the lowest to the highest sample of each pixel, and on to those of the pixel before.
    void DrawSpans(std::span<const float> samples, YColor color) {
        Levels previous{};
        for (int time = 0; time < length_; time++) {
            // The end of one pixel is the start of the next, so no sample is lost or counted
            // twice: 10 samples over 4 pixels split at 0, 2, 5, 7 and 10.
            const size_t first = time * samples.size() / length_, end = (time + 1) * samples.size() / length_;
            const Levels levels = GetLevels(samples.subspan(first, end - first));
            // Stretches the span until it touches the one before, so that steep waves have no
            // gaps: 0.5..0.6 after 0.1..0.2 becomes 0.2..0.6. Both sides are worked out from the
            // old `previous` before it is replaced.
            previous = {std::min(std::max(levels.lowest, -1.0f), previous.highest),
                        std::max(std::min(levels.highest, 1.0f), previous.lowest)};
            const auto [lowest, highest] = previous;
            // The other mappings fold negative samples upwards, so the ends of a span across zero
            // don't bound it: -0.3..0.5 is drawn from the bottom edge up to 0.5.
            if (view_.mapping != YAudioImageMapping::Linear && lowest < 0 && highest > 0)
                DrawSpan(time, height_ - 1, ToPixel(std::max(-lowest, highest)), color);
            else
                DrawSpan(time, ToPixel(highest), ToPixel(lowest), color);
        }
    }

    void DrawSpan(int time, double value, double otherValue, YColor color) {
        // The two values come in either order: under Absolute, -0.8..-0.2 has its lowest sample
        // nearer the top.
        const int first = static_cast<int>(std::min(value, otherValue));
        // A flat stretch still gets the full line width.
        const int last = std::max(static_cast<int>(std::max(value, otherValue)), first + view_.lineWidth - 1);
        const YPointF a = At(time, first), b = At(time, last);
        const YRect span =
            YRect{static_cast<int>(a.x), static_cast<int>(a.y), static_cast<int>(b.x), static_cast<int>(b.y)}.Intersect(
                bitmap_.GetClipRect());
        for (int y = span.top; y <= span.bottom; y++) {
            YColor* row = bitmap_.GetRow(y);
            for (int x = span.left; x <= span.right; x++)
                Mix(row[x], color);
        }
    }

    // Where channels cover each other, both colours show, on dark and on light backgrounds.
    static void Mix(YColor& pixel, YColor color) {
        constexpr int kHalf = 128;
        // DrawSpans visits a pixel once per channel, so in a picture that began transparent any
        // alpha here comes from an earlier channel.
        if (pixel.alpha == 0)
            pixel = color;
        else
            YCombine<YColorOp::Alphablend>(pixel, color, kHalf);
        pixel.alpha = kOpacity;
    }

    YBitmap& bitmap_;
    const YAudioImageView& view_;
    int length_;  // pixels along the time
    int height_;  // pixels along the values
};

}  // namespace

void YDrawAudioImage(YBitmap& bitmap, const YAudioSample& sample, const YAudioImageView& view) {
    if (bitmap.GetWidth() < 1 || bitmap.GetHeight() < 1)
        throw YException(u"Bitmap is not initialized.");
    if (sample.GetLength() < 1)
        return;
    // The view may reach beyond the sound at both ends. If nothing remains, first exceeds last and
    // no channel is drawn.
    const int64_t first = std::max<int64_t>(view.first, 0);
    const int64_t last = std::min(view.last, sample.GetLength() - 1);
    AudioPainter painter(bitmap, view);
    for (int channel = 0; first <= last && channel < sample.GetChannelCount(); channel++)
        painter.Draw(sample.GetChannel(channel).subspan(first, last - first + 1),
                     channel % 2 == 0 ? view.evenColor : view.oddColor);
    constexpr float kSoftness = 0.2f;
    // Must follow the last channel: blurred edges have some alpha, and Mix would take them for
    // another channel's paint.
    bitmap.Blur(kSoftness);
}
