#include "host/YSongPosition.h"

#include <algorithm>
#include <cmath>

// Hosts compute bar starts with small errors, and mean the nearest beat of the time signature.
static double SnapToBeat(double barStart, int denominator) {
    const int beatsPerQuarter = std::max(denominator / 4, 1);
    return std::floor(barStart * beatsPerQuarter + 0.5) / beatsPerQuarter;
}

// A song that starts with a jump counts as playing from the next block on.
static void Follow(bool isPlaying, YMIDIState& transport) {
    constexpr double kLeap = 2;  // quarter notes
    if (!isPlaying) {
        transport.isPlaying = false;
        return;
    }
    const double position = transport.position;
    if (std::abs(transport.lastPosition - position) <= kLeap)
        transport.isPlaying = true;
    transport.lastPosition = position;
}

void YSongPosition::ApplyTo(YMIDIState& transport) const {
    transport.hasPosition = position && std::isfinite(*position);
    if (transport.hasPosition)
        transport.position = *position;
    if (tempo && std::isfinite(*tempo) && *tempo > 0)
        transport.tempo = *tempo;
    if (numerator && denominator && *numerator > 0 && *denominator > 0) {
        transport.numerator = *numerator;
        transport.denominator = *denominator;
    }
    if (barStart && std::isfinite(*barStart))
        transport.barStart = SnapToBeat(*barStart, transport.denominator);
    if (loop) {
        transport.loopStart = loop->start;
        transport.loopEnd = loop->end;
    }
    if (isPlaying)
        Follow(*isPlaying, transport);
}
