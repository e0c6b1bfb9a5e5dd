/*
 * Turns levels into gains through a transfer curve that is prepared once and then applied to whole
 * blocks. Build moves the curve's points onto the scale of the mode and has the computer join
 * them; TakePieces then copies the result into pieces that hold the distance from the line where
 * output equals input. Compute goes from levels to positions, from positions to offsets and from
 * offsets to gains. Both share mode_, highest_ and pieces_ without a lock, so Build must not run
 * during Compute.
 */
#include "effect/YTransferGain.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "signal/YVectorClones.h"
#include "signal/YVectorMath.h"

namespace {

constexpr float kSilence = 1e-10f;  // on the logarithmic scale, what is this quiet passes unchanged
constexpr float kMostGain = 1000;   // 60 dB
// Silence is some 500 dB below all that is heard. So a smooth curve would swing up by hundreds of them before it falls
// there, and raise what is quiet to full level.
constexpr double kMostSwing = 1;    // 20 dB
constexpr float kRounding = 1e-5f;  // positions are exact to this; a curve that keeps to its points isn't touched

}  // namespace

double YTransferGain::ToScale(double level, YTransferMode mode) {
    switch (mode) {
        case YTransferMode::Linear:
            return level;
        case YTransferMode::Squared:
            return std::sqrt(level);
        default:
            // The floor keeps silence finite: level 0 stands at -30, and FromScale makes 1e-30 of
            // that, not 0.
            return std::log10(std::max(level, 1e-30));
    }
}

double YTransferGain::FromScale(double position, YTransferMode mode) {
    switch (mode) {
        case YTransferMode::Linear:
            return position;
        case YTransferMode::Squared:
            return position * position;
        default:
            return std::pow(10, position);
    }
}

void YTransferGain::Reserve(size_t points) {
    points_.points.reserve(points);
    computer_.Reserve(points);
    pieces_.reserve(2 * points + 1);
}

void YTransferGain::Build(const YEnvelope& curve, YTransferMode mode) {
    // Assigning the points reuses the memory from Reserve as long as they fit.
    points_.points = curve.points;
    for (YEnvelope::Point& point : points_.points) {
        point.x = ToScale(point.x, mode);
        point.y = ToScale(point.y, mode);
    }
    // Wide enough for the logarithmic scale, where ToScale puts no level below -30.
    points_.minX = points_.minY = -300;
    points_.maxX = points_.maxY = 300;
    points_.NormalizePoints();
    computer_.Build(points_, mode == YTransferMode::Logarithmic ? kMostSwing : std::numeric_limits<double>::infinity());
    // The highest of the points, not of the curve between them: ComputeGains holds a smooth curve
    // that overshoots down to this.
    const auto highest = std::ranges::max_element(points_.points, {}, &YEnvelope::Point::y);
    highest_ = highest == points_.points.end() ? 0 : static_cast<float>(highest->y);
    mode_ = mode;
    TakePieces();
}

// True if both pieces are straight and lie on one line. With a0 = 0 and a1 = -0.5 at x = -2, the
// line is at -0.5 where x = -1, so a piece that starts there with a0 = -0.5 and the same a1 adds
// nothing.
bool YTransferGain::Piece::Continues(const Piece& before) const {
    const auto isStraight = [](const Piece& piece) {
        return !piece.bezier && piece.a2 == 0 && piece.a3 == 0 && piece.a4 == 0;
    };
    const float expected = before.a0 + before.a1 * (x - before.x);
    return isStraight(*this) && isStraight(before) && std::abs(a1 - before.a1) < 1e-6f &&
           std::abs(a0 - expected) < 1e-6f;
}

void YTransferGain::TakePieces() {
    using Kind = YEnvelopeComputer::Item::Kind;
    const auto items = computer_.GetItems();
    pieces_.clear();
    const auto isKnown = [](const auto& item) { return item.kind == Kind::Polynomial || item.kind == Kind::Bezier; };
    // With a kind that has no formula here pieces_ stays empty, and Compute asks the computer for
    // one level after the other.
    if (!std::ranges::all_of(items, isKnown))
        return;

    // The first piece begins below all positions, so it fills every offset of a block; Compute
    // leaves them uninitialized.
    double from = -1e30;
    for (const YEnvelopeComputer::Item& item : items) {
        Piece piece{};
        piece.from = static_cast<float>(from);
        piece.x = static_cast<float>(item.startX);
        // Output minus position is stored, so startX leaves a0 here and u leaves a polynomial by
        // taking 1 from its slope: 0.5 becomes -0.5. The a1 of a Bézier piece belongs to t, so
        // ComputeBezier subtracts u itself.
        piece.a0 = static_cast<float>(item.a[0] - item.startX);
        piece.a1 = static_cast<float>(item.a[1]);
        piece.a2 = static_cast<float>(item.a[2]);
        piece.bezier = item.kind == Kind::Bezier;
        if (piece.bezier) {
            piece.k = static_cast<float>(item.a[3]);
            piece.g = static_cast<float>(item.a[4]);
        } else {
            piece.a1 = static_cast<float>(item.a[1] - 1);
            piece.a3 = static_cast<float>(item.a[3]);
            piece.a4 = static_cast<float>(item.a[4]);
        }
        // Items without width are dropped, and so are those on the line of the last kept piece.
        // That one then reaches further by itself, as pieces store no end.
        if (item.endX > from && (pieces_.empty() || !piece.Continues(pieces_.back())))
            pieces_.push_back(piece);
        from = std::max(from, item.endX);
    }
}

// Levels to positions on the scale of the curve.
QUELLFORM_VECTOR_CLONES
static void ComputePositions(float* positions, const float* levels, size_t count, YTransferMode mode) {
    if (mode == YTransferMode::Logarithmic)
        for (size_t i = 0; i < count; i++)
            positions[i] = YVectorLog10(levels[i]);
    else if (mode == YTransferMode::Squared)
        for (size_t i = 0; i < count; i++)
            positions[i] = std::sqrt(levels[i]);
    else
        std::copy_n(levels, count, positions);
}

// Positions below `from` keep the offset of an earlier piece. So pieces must come in ascending
// order: the last one that begins at or below a position wins.
QUELLFORM_VECTOR_CLONES
static void ComputePolynomial(float* offsets, const float* positions, size_t count, float from, float x, float a0,
                              float a1, float a2, float a3, float a4) {
    for (size_t i = 0; i < count; i++) {
        const float u = positions[i] - x;
        const float offset = a0 + u * (a1 + u * (a2 + u * (a3 + u * a4)));
        offsets[i] = positions[i] >= from ? offset : offsets[i];
    }
}

// Solves u = 2kt + gt² for t, in a form that also works with g = 0. With k = 0.25, g = 0.5 and u =
// 0.375 the root is 0.5 and t = 0.375 / 0.75 = 0.5. The tiny addend prevents 0 / 0 where k and u
// are both 0.
QUELLFORM_VECTOR_CLONES
static void ComputeBezier(float* offsets, const float* positions, size_t count, float from, float x, float a0, float a1,
                          float a2, float k, float g) {
    for (size_t i = 0; i < count; i++) {
        const float u = positions[i] - x;
        const float root = k * k + g * u;
        const float t = u / (k + std::sqrt(root > 0 ? root : 0) + 1e-30f);
        const float offset = a0 + t * (a1 + t * a2) - u;
        offsets[i] = positions[i] >= from ? offset : offsets[i];
    }
}

QUELLFORM_VECTOR_CLONES
static void ComputeGains(float* gains, const float* offsets, const float* positions, const float* levels, float highest,
                         size_t count, YTransferMode mode) {
    const float top = highest + kRounding;
    if (mode == YTransferMode::Logarithmic)
        for (size_t i = 0; i < count; i++) {
            // An offset is the logarithm of the gain. At level 0.1 the position is -1; an offset
            // of 0.5 would give -0.5, but with the top at -0.6 only 0.4 is left, a gain of about
            // 2.5.
            const float room = top - positions[i];
            const float gain = YVectorExp10(offsets[i] < room ? offsets[i] : room);
            gains[i] = levels[i] > kSilence ? (gain < kMostGain ? gain : kMostGain) : 1;
        }
    else
        for (size_t i = 0; i < count; i++) {
            const float room = top - positions[i];
            // Output position over input position, hence levels above 0. Squared needs the square
            // of it: level 0.25 stands at 0.5, an offset of -0.25 halves that, and the gain is
            // 0.25. Negative ratios become 0 first, or squaring would make them loud.
            const float ratio = 1 + (offsets[i] < room ? offsets[i] : room) / positions[i];
            const float above0 = ratio > 0 ? ratio : 0;
            const float gain = mode == YTransferMode::Squared ? above0 * above0 : above0;
            gains[i] = gain < kMostGain ? gain : kMostGain;
        }
}

void YTransferGain::Compute(std::span<float> gains, std::span<const float> levels) {
    constexpr size_t kBlock = 256;
    alignas(64) float positions[kBlock];
    alignas(64) float offsets[kBlock];
    for (size_t done = 0; done < levels.size(); done += kBlock) {
        const size_t count = std::min(kBlock, levels.size() - done);
        ComputePositions(positions, levels.data() + done, count, mode_);
        if (pieces_.empty())
            for (size_t i = 0; i < count; i++)
                offsets[i] = static_cast<float>(computer_.Evaluate(positions[i]) - positions[i]);
        for (const Piece& p : pieces_) {
            if (p.bezier)
                ComputeBezier(offsets, positions, count, p.from, p.x, p.a0, p.a1, p.a2, p.k, p.g);
            else
                ComputePolynomial(offsets, positions, count, p.from, p.x, p.a0, p.a1, p.a2, p.a3, p.a4);
        }
        ComputeGains(gains.data() + done, offsets, positions, levels.data() + done, highest_, count, mode_);
    }
}
