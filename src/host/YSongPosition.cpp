#include "host/YSongPosition.h"

#include <algorithm>
#include <cmath>

// Hosts compute bar starts; the nearest beat of the time signature is what they mean.
static double SnapToBeat(double barStart, int denominator) {
    const int beatsPerQuarter = std::max(denominator / 4, 1);
    return std::floor(barStart * beatsPerQuarter + 0.5) / beatsPerQuarter;
}

void YSongPosition::ApplyTo(YMIDIState& transport) const {
    if (position && std::isfinite(*position))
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
}
