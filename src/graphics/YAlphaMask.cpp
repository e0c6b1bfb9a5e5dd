/*
 * Allocates masks, cuts them into horizontal runs, turns them into tinted pictures and reads them
 * from a stream. Sizes pass through CountPixels, so Create refuses a huge size before it
 * allocates. Load fills a mask of its own and moves it into place at the end, so a raise on the
 * way can't leave a half-read one. Runs don't follow the values: Create and Load leave none.
 */
#include "graphics/YAlphaMask.h"

#include "core/YException.h"
#include "graphics/YBitmap.h"
#include "io/YInvalidFile.h"
#include "io/YMemoryStream.h"

size_t YBaseBitmap::CountPixels(int width, int height) {
    if (width <= 0 || height <= 0)
        return 0;
    // Multiplied in 64 bits, as 65536 x 65536 would overflow an int.
    if (int64_t{width} * height > kMaxPixels)
        YRaise(YErrorCode::Graphics, u"The picture is too large.");
    return size_t(width) * size_t(height);
}

void YAlphaMask::Create(int width, int height) {
    values_.assign(CountPixels(width, height), 0);
    // If one side is 0 or less, both become 0, as IsEmpty looks at the width alone.
    width_ = values_.empty() ? 0 : width;
    height_ = values_.empty() ? 0 : height;
    runs_.clear();
    hasRuns_ = false;
}

std::vector<YAlphaMask::Run> YAlphaMask::FindRuns(uint8_t least) const {
    std::vector<Run> runs;
    for (int y = 0; y < height_; y++) {
        const uint8_t* row = GetRow(y);
        for (int x = 0; x < width_; x++) {
            if (row[x] < least)
                continue;
            const int first = x;
            // Stops at the first value below `least` or at the edge; the outer x++ may skip that
            // pixel. The row 0 9 9 0 9 with `least` 1 gives the runs 1..2 and 4..4.
            while (x < width_ && row[x] >= least)
                x++;
            runs.push_back({y, first, x - 1});
        }
    }
    return runs;
}

void YAlphaMask::ToTintedBitmap(YBitmap& bitmap, YColor color) const {
    bitmap.Create(width_, height_, YBitmap::Kind::System);
    auto pixel = bitmap.GetPixels().begin();
    for (uint8_t value : values_)
        *pixel++ = color.Faded(value);
}

namespace {

template <class Number>
Number ReadNumber(YStream& stream) {  // little-endian, as this machine
    Number number;
    stream.ReadExactly(&number, sizeof number);
    return number;
}

}  // namespace

void YAlphaMask::Load(YStream& stream) {
    constexpr int kSector = 16;  // the file holds squares of 16 x 16 values, also beyond the mask's edges
    const auto width = ReadNumber<int32_t>(stream), height = ReadNumber<int32_t>(stream);
    uint8_t unused[12];
    stream.ReadExactly(unused, sizeof unused);

    YAlphaMask mask;
    mask.Create(width, height);
    for (int top = 0; top < mask.height_; top += kSector) {
        for (int left = 0; left < mask.width_; left += kSector) {
            uint8_t sector[kSector * kSector];
            const auto state = ReadNumber<uint32_t>(stream);
            // The value takes four bytes in the stream, of which the lowest counts.
            if (state == 0)  // one value for all
                std::fill(std::begin(sector), std::end(sector), static_cast<uint8_t>(ReadNumber<uint32_t>(stream)));
            else if (state == 1)
                stream.ReadExactly(sector, sizeof sector);
            else
                YRaiseInvalidFile(u"Invalid sector state.");
            // A mask 20 wide has a second sector at 16, of which 4 columns are kept; the stream
            // still holds all 16.
            const int columns = std::min(kSector, mask.width_ - left);
            for (int y = 0; y < std::min(kSector, mask.height_ - top); y++)
                std::copy_n(sector + y * kSector, columns, mask.GetRow(top + y) + left);
        }
    }
    if (ReadNumber<uint32_t>(stream) != 0x4B53414D)  // "MASK"
        YRaiseInvalidFile(u"No alpha mask terminator found.");
    *this = std::move(mask);
}

void YAlphaMask::LoadFromMemory(std::span<const std::byte> data) {
    YMemoryStream stream(data);
    Load(stream);
}
