#pragma once

#include <span>
#include <vector>

#include "graphs/YEnvelopeComputer.h"

enum class YTransferMode { Linear, Squared, Logarithmic };

// Turns many levels into gains through one transfer curve. The mode is the scale on which the curve's points are
// joined: Logarithmic gives the classic ratios, the others compress more and more.
class YTransferGain {
public:
    // Where a level stands on the scale of a mode, and back.
    static double ToScale(double level, YTransferMode mode);
    static double FromScale(double position, YTransferMode mode);

    void Reserve(size_t points);  // curves of so many don't allocate when they are built

    // The curve leads from input to output level, both as amplitudes. A broken one leaves everything as it was. Where a
    // smooth one overshoots, no level comes out above its highest point.
    void Build(const YEnvelope& curve, YTransferMode mode);

    // gains[i] = output / input at levels[i], which is above 0. Audio thread.
    void Compute(std::span<float> gains, std::span<const float> levels);

private:
    // Where the curve leaves the line on which output equals input: start + slope * u + …, with u = position - x.
    struct Piece {
        float from;  // position where it begins; the piece before ends there
        float x;
        float a0, a1, a2, a3, a4;
        float k, g;  // of a Bézier piece: t = u / (k + sqrt(k² + g u))
        bool bezier;

        bool Continues(const Piece& before) const;
    };
    void TakePieces();

    YTransferMode mode_ = YTransferMode::Logarithmic;
    YEnvelope points_;  // on the scale of the mode
    YEnvelopeComputer computer_;
    std::vector<Piece> pieces_;  // empty when the curve has shapes that only the computer knows
    float highest_ = 0;          // position of the highest point
};
