#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "graphics/YBaseBitmap.h"
#include "graphics/YColor.h"

class YBitmap;
class YStream;

// A picture of coverages without colour: 0 transparent to 255 opaque. Glyphs and the shapes of windows are masks;
// YDrawer::AlphaMaskBlt paints a colour through them.
class YAlphaMask : public YBaseBitmap {
public:
    void Create(int width, int height);  // all transparent
    void Reset() { Create(0, 0); }

    uint8_t GetPixel(int x, int y) const { return GetRow(y)[x]; }
    const uint8_t* GetRow(int y) const { return values_.data() + size_t(y) * width_; }
    uint8_t* GetRow(int y) { return values_.data() + size_t(y) * width_; }

    // Neighbours in one row that are not transparent, from first to last.
    struct Run {
        int row;
        int first;
        int last;
        bool operator==(const Run&) const = default;
    };
    // All runs of values from `least` on, by row and then by column. Windows take their shape from them.
    std::vector<Run> FindRuns(uint8_t least) const;
    // With runs only the pixels in them are painted, without them every pixel is, the transparent ones too. Runs are a
    // snapshot: build them after the last change.
    void BuildRuns() {
        runs_ = FindRuns(1);
        hasRuns_ = true;
    }
    std::span<const Run> GetRuns() const { return runs_; }
    bool HasRuns() const { return hasRuns_; }

    // Makes the bitmap as large as the mask, in this colour, with the mask in its alpha.
    void ToTintedBitmap(YBitmap& bitmap, YColor color) const;

    // The mask format of the library's own files. Raises when the data is damaged; the mask then stays as it was.
    void Load(YStream& stream);
    void LoadFromMemory(std::span<const std::byte> data);

private:
    std::vector<uint8_t> values_;  // row after row
    std::vector<Run> runs_;
    bool hasRuns_ = false;
};
