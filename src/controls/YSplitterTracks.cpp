/*
 * Shares a length among tracks and moves the bars between them. Weights are the lasting
 * proportions; sizes are the fractional pixels that Fit derives from them, and GetSpan rounds
 * these to whole ones. Fit has to run before spans mean anything, as a new track has size 0.
 */
#include "controls/YSplitterTracks.h"

#include <cmath>

int YSplitterTracks::GetMinimalLength(int bar) const {
    // Summed in 64 bits, so that large minimal sizes do not overflow before the clamp.
    int64_t length = int64_t{bar} * std::max(0, GetCount() - 1);
    for (const Track& track : tracks_)
        length += track.minimal;
    return YClampCoordinate(length);
}

void YSplitterTracks::Fit(int length, int bar) {
    const double total = std::max(0, length - bar * (GetCount() - 1));
    double sum = 0, missing = 0, spare = 0;
    for (const Track& track : tracks_)
        sum += std::max(track.weight, 1.0);
    for (Track& track : tracks_) {
        track.size = std::clamp(std::max(track.weight, 1.0) * total / sum, 1.0, std::max(total, 1.0));
        (track.size < track.minimal ? missing : spare) += std::abs(track.size - track.minimal);
    }
    // When the minimal sizes do not fit together, the proportional sizes stay.
    if (spare < missing - 0.5)  // not by rounding alone
        return;
    for (Track& track : tracks_) {  // the first ones give way first
        // Three tracks of 100 with minimal sizes 1, 1 and 150 miss 50: the first gives it all, and
        // they become 50, 100 and 150.
        const double given = std::min(std::max(track.size - track.minimal, 0.0), missing);
        track.size = std::max<double>(track.size - given, track.minimal);
        missing -= given;
    }
}

double YSplitterTracks::GetKept(int index) const {
    return tracks_[index].size > 0 ? tracks_[index].size : tracks_[index].weight;
}

YSpan YSplitterTracks::GetSpan(int index, int bar) const {
    double start = 0;
    for (int i = 0; i < index; i++)
        start += tracks_[i].size + bar;
    // Both ends are rounded from the running sum, so rounding errors do not pile up and a bar
    // keeps its full width between neighbours.
    return {static_cast<int>(std::lround(start)), static_cast<int>(std::lround(start + tracks_[index].size)) - 1};
}

int YSplitterTracks::FindBar(int position, int bar) const {
    for (int i = 0; i + 1 < GetCount(); i++)
        if (const int start = GetSpan(i, bar).last + 1; position >= start && position < start + bar)
            return i;
    return -1;
}

void YSplitterTracks::MoveBar(int index, int position, int bar) {
    Track &before = tracks_[index], &after = tracks_[index + 1];
    const double both = before.size + after.size;
    const double wanted = std::min<double>(position - GetSpan(index, bar).first, both - after.minimal);
    // The minimal size of the track before the bar is applied last, so it wins when there is no
    // room for both.
    before.size = std::max<double>(before.minimal, wanted);
    after.size = std::max(both - before.size, 1.0);
    // Sizes become weights, otherwise the next Fit would undo the drag.
    for (Track& track : tracks_)
        track.weight = track.size;
}
