/*
 * Loads a TGA picture from a stream into a bitmap, either with a palette or with colours in the
 * pixels. LoadTGA reads header, id, palette and pixel data in the order of the stream, so no step
 * can be moved before another. ReadPixels unpacks the data and ToColor turns its bytes into
 * colours. The picture is built in a local bitmap and moved over at the end, so an error raised on
 * the way leaves the old content as it was.
 */
#include "graphics/YBitmap.h"
#include "io/YInvalidFile.h"
#include "io/YStream.h"

namespace {

// Made of bytes only, so it has no padding and can be read straight from the stream. Word joins
// the two-byte numbers, low byte first: 0x40, 0x01 is 320.
struct TGAHeader {
    uint8_t idLength;
    uint8_t colorMapType;
    uint8_t imageType;
    uint8_t firstColor[2];
    uint8_t colorCount[2];
    uint8_t colorBits;
    uint8_t origin[4];
    uint8_t width[2];
    uint8_t height[2];
    uint8_t pixelBits;
    uint8_t descriptor;

    bool IsColorMapped() const { return colorMapType != 0; }
    bool IsRunLength() const { return imageType & 8; }
    bool IsTopDown() const { return descriptor & 0x20; }
};
static_assert(sizeof(TGAHeader) == 18);

constexpr int Word(const uint8_t* bytes) { return bytes[0] | bytes[1] << 8; }

// The bytes of `count` pixels, unpacked. They grow with the data that comes, whatever size a damaged header tells.
std::vector<uint8_t> ReadPixels(YStream& stream, size_t count, size_t pixelSize, bool runLength) {
    constexpr size_t kBlock = 1 << 16;
    const size_t total = count * pixelSize;
    std::vector<uint8_t> bytes;
    const auto read = [&](size_t size) {
        // Growing may move the bytes, so the place to read to is worked out only afterwards.
        bytes.resize(bytes.size() + size);
        stream.ReadExactly(bytes.data() + bytes.size() - size, size);
    };
    while (bytes.size() < total) {
        if (!runLength) {
            read(std::min(kBlock, total - bytes.size()));
            continue;
        }
        uint8_t packet;
        stream.ReadExactly(&packet, 1);
        // The low seven bits hold the number of pixels less one: 0x83 with 3 bytes a pixel means 4
        // pixels, 12 bytes, of which 3 are read and 9 repeated. The limit keeps a last packet that
        // is too long from running past the total.
        const size_t size = std::min(((packet & 0x7F) + 1) * pixelSize, total - bytes.size());
        if (packet & 0x80) {
            read(pixelSize);
            // Looking back by one pixel repeats it byte by byte, whatever its size.
            for (size_t i = pixelSize; i < size; i++)
                bytes.push_back(bytes[bytes.size() - pixelSize]);
        } else {
            read(size);
        }
    }
    return bytes;
}

YColor ToColor(const uint8_t* bytes, int pixelBits) {
    switch (pixelBits) {
        case 8:
            return YColor::Grey(bytes[0]);
        case 16: {
            const int value = Word(bytes);
            // Five bits times 8 reach 248 at most.
            const auto channel = [=](int shift) { return (value >> shift & 0x1F) * 8; };
            return {channel(10), channel(5), channel(0), value & 0x8000 ? 128 : 0};
        }
        case 24:
            return {bytes[2], bytes[1], bytes[0]};
        default:
            return {bytes[2], bytes[1], bytes[0], bytes[3]};
    }
}

}  // namespace

void YBitmap::LoadTGA(YStream& stream, Kind kind) {
    TGAHeader header;
    if (stream.Read(&header, sizeof header) < sizeof header)
        YRaiseInvalidFile(u"No TGA header present.");
    // Large enough for the longest id that a one-byte length can tell. The text is read only to
    // get past it.
    uint8_t id[255];
    stream.ReadExactly(id, header.idLength);

    const int width = Word(header.width), height = Word(header.height), colorCount = Word(header.colorCount);
    // The colours are stored by their index below, hence the limit of 256.
    const bool wrongColors = header.IsColorMapped() && (colorCount > 256 || header.colorBits < 24);
    const bool wrongPixels =
        !header.IsColorMapped() && (header.pixelBits % 8 != 0 || header.pixelBits < 8 || header.pixelBits > 32);
    if (width < 1 || wrongColors || wrongPixels)
        YRaiseInvalidFile(u"Invalid TGA header.");

    YBitmap loaded;
    // No rows make an empty bitmap, while a width of 0 is refused above.
    if (height == 0) {
        *this = std::move(loaded);
        return;
    }
    const size_t count = CountPixels(width, height);
    if (header.IsColorMapped()) {
        Palette palette;
        // Entries of 25 to 31 bits are read as three bytes and become opaque.
        const int colorBits = header.colorBits < 32 ? 24 : 32;
        for (int i = 0; i < colorCount; i++) {
            uint8_t color[4];
            stream.ReadExactly(color, colorBits / 8);
            palette[i] = ToColor(color, colorBits);
        }
        const std::vector<uint8_t> indices = ReadPixels(stream, count, 1, header.IsRunLength());
        loaded.CreateIndexed(width, height, palette);
        // Copies all rows in one go, which relies on them following each other in memory without
        // gaps.
        std::ranges::copy(indices, loaded.GetIndexRow(0));
    } else {
        const int pixelSize = header.pixelBits / 8;
        const std::vector<uint8_t> bytes = ReadPixels(stream, count, pixelSize, header.IsRunLength());
        loaded.Create(width, height, kind);
        const uint8_t* next = bytes.data();
        for (YColor& pixel : loaded.GetPixels()) {
            pixel = ToColor(next, header.pixelBits);
            next += pixelSize;
        }
    }
    // Without the flag the lowest row comes first in the stream.
    if (!header.IsTopDown())
        loaded.FlipVertical();
    *this = std::move(loaded);
}
