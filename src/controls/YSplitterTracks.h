#pragma once

#include <vector>

#include "controls/YAxis.h"

// The columns or the rows of a splitter, with a bar between neighbours. Positions count from the first one's start.
class YSplitterTracks {
public:
    struct Track {
        double weight = 100;  // its share, whatever room there is at present
        double size = 0;      // pixels, once they were fitted
        int minimal = 1;
    };

    int GetCount() const { return static_cast<int>(tracks_.size()); }
    void SetCount(int count) { tracks_.resize(std::max(0, count)); }
    Track& operator[](int index) { return tracks_[index]; }
    const Track& operator[](int index) const { return tracks_[index]; }

    int GetMinimalLength(int bar) const;
    void Fit(int length, int bar);    // all together become so long
    double GetKept(int track) const;  // what a saved state holds
    YSpan GetSpan(int track, int bar) const;
    int FindBar(int position, int bar) const;        // the number of the track before it, or -1
    void MoveBar(int index, int position, int bar);  // the tracks behind its neighbours stay

private:
    std::vector<Track> tracks_;
};
