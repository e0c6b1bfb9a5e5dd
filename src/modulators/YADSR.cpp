/*
 * Turns the settings of a note into a curve for the modulation to read. Rebuild works under the
 * lock: it places the ends of the stretches, fills envelope_ with either computed points or two
 * joined drawn curves, and then hands the result to computer_. Both ways of filling read ends_, so
 * FindEnds comes first.
 */
#include "modulators/YADSR.h"

#include <cmath>

namespace {

// The start and the ends of six stretches. MakePoints adds no more than these, so what the
// constructor reserves is enough.
constexpr size_t kMostPoints = 7;
constexpr double kSustainLength = 0.05;  // seconds; how long a note really lasts is its player's business

void StretchX(YEnvelope& envelope, double factor, double offset) {
    for (YEnvelope::Point& point : envelope.points)
        point.x = point.x * factor + offset;
}

void ScaleY(YEnvelope& envelope, double factor) {
    envelope.minY *= factor;
    envelope.maxY *= factor;
    for (YEnvelope::Point& point : envelope.points)
        point.y *= factor;
}

}  // namespace

YADSR::YADSR() {
    envelope_.points.reserve(kMostPoints);
    computer_.Reserve(kMostPoints);
    Rebuild();
}

void YADSR::Rebuild() {
    const YLockGuard guard(lock);
    FindEnds();
    if (isCustom)
        JoinCustomCurves();
    else
        MakePoints();
    computer_.Build(envelope_);
}

void YADSR::FindEnds() {
    // Drawn curves have no delay, hold or decay. With timeScale 2, attack 0.01 and release 0.1 the
    // ends are then 0, 0.02, 0.02, 0.02, 0.12 and 0.32.
    const double used = isCustom ? 0 : timeScale;
    ends_.delay = used * delay;
    ends_.attack = ends_.delay + timeScale * attack;
    ends_.hold = ends_.attack + used * hold;
    ends_.decay = ends_.hold + used * decay;
    ends_.sustain = ends_.decay + timeScale * kSustainLength;
    ends_.release = ends_.sustain + timeScale * release;
}

void YADSR::MakePoints() {
    envelope_.points.clear();
    const auto add = [&](double x, double y, double curvature, double smoothLeft, double smoothRight) {
        envelope_.points.push_back({.x = x,
                                    .y = y,
                                    .c = curvature,
                                    .smoothX1 = smoothLeft,
                                    .smoothX2 = smoothRight,
                                    .type = YEnvelopePointType::Quartic,
                                    .flags = YEnvelope::Point::Proportional});
    };
    add(0, 0, -attackShape, 0, 0);
    // A delay without length gets no point, which would share its x with the start.
    if (ends_.delay > 0)
        add(ends_.delay, 0, -attackShape, smoothing, smoothing);
    add(ends_.attack, 1, decayShape, smoothing, smoothing);
    if (ends_.hold > ends_.attack)
        add(ends_.hold, 1, decayShape, smoothing, smoothing);
    if (sustain != 1)
        add(ends_.decay, sustain, 0, smoothing, 0);
    add(ends_.sustain, sustain, releaseShape, 0, 0);
    add(ends_.release, 0, 0, 0, 0);
    envelope_.minX = 0;
    envelope_.maxX = ends_.release;
    envelope_.minY = 0;
    envelope_.maxY = 1;
}

void YADSR::JoinCustomCurves() {
    envelope_ = customAttack;
    StretchX(envelope_, ends_.attack, 0);
    envelope_.minX = 0;
    envelope_.maxX = ends_.release;

    drawnRelease_ = customRelease;
    StretchX(drawnRelease_, timeScale * release, ends_.sustain);
    std::vector<YEnvelope::Point>& points = drawnRelease_.points;
    // The release must start at the level where the attack ends: 0.8 brought to 0.6 takes a factor
    // of 0.75. A start near zero can't be scaled, as the division would blow up.
    if (!points.empty() && !envelope_.points.empty() && std::abs(points.front().y) >= 1e-50)
        ScaleY(drawnRelease_, envelope_.points.back().y / points.front().y);
    drawnRelease_.FitToRange();
    envelope_.points.insert(envelope_.points.end(), points.begin(), points.end());
    envelope_.NormalizePoints();
}
