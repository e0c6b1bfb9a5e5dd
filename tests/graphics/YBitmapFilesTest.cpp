/*
 * Saves and loads pictures through memory streams and checks the pixels, the kind of bitmap and
 * the messages of failures. MakePNG and MakeTGA put files together byte by byte, so that formats
 * which saving does not produce can be read as well. Alpha masks get the same treatment in their
 * own format. The last test damages such files at random and expects each to be either read or
 * refused with a YException.
 */
#include <zlib.h>

#include <random>

#include "Pictures.h"
#include "io/YMemoryStream.h"
#include "support/TestFolder.h"

using Bytes = std::vector<uint8_t>;

static std::span<const std::byte> AsBytes(const Bytes& bytes) { return std::as_bytes(std::span(bytes)); }

static Bytes ToPNG(const YBitmap& bitmap) {
    YMemoryStream stream;
    bitmap.SavePNG(stream);
    // The span points into the stream, which ends with this function, so the bytes are copied out.
    const auto* data = reinterpret_cast<const uint8_t*>(stream.Span().data());
    return {data, data + stream.Span().size()};
}
static YBitmap FromPNG(const Bytes& bytes) {
    YMemoryStream stream(AsBytes(bytes));
    YBitmap bitmap;
    bitmap.LoadPNG(stream);
    return bitmap;
}
static YBitmap FromTGA(const Bytes& bytes) {
    YMemoryStream stream(AsBytes(bytes));
    YBitmap bitmap;
    bitmap.LoadTGA(stream);
    return bitmap;
}

// Returns an empty string if the body throws nothing. Exceptions of other kinds pass through and
// fail the test.
template <class Body>
static std::string MessageOf(Body body) {
    try {
        body();
    } catch (const YException& exception) {
        return exception.what();
    }
    return "";
}

static void PutChunk(Bytes& png, const char* type, const Bytes& data) {
    // PNG stores numbers with the highest byte first.
    const auto put = [&](uint32_t value) {
        for (int shift = 24; shift >= 0; shift -= 8)
            png.push_back(uint8_t(value >> shift));
    };
    put(uint32_t(data.size()));
    // The checksum covers the type and the data but not the length, so the start is taken after
    // the length has been written.
    const size_t start = png.size();
    png.insert(png.end(), type, type + 4);
    png.insert(png.end(), data.begin(), data.end());
    put(uint32_t(crc32(0, png.data() + start, uInt(png.size() - start))));
}

// A PNG of one row of 8 pixels in any pixel format.
static Bytes MakePNG(int bits, int colorType, const Bytes& row, const Bytes& palette = {}, const Bytes& alphas = {}) {
    Bytes png{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    // The first eight bytes are the width 8 and the height 1. Palette and transparency follow only
    // if given, and in this order, because PNG wants both before the pixels and the palette first.
    PutChunk(png, "IHDR", {0, 0, 0, 8, 0, 0, 0, 1, uint8_t(bits), uint8_t(colorType), 0, 0, 0});
    if (!palette.empty())
        PutChunk(png, "PLTE", palette);
    if (!alphas.empty())
        PutChunk(png, "tRNS", alphas);
    // The leading 0 is the filter byte of the row, for no filter. The longest row used, 8 pixels
    // of 8 bytes, makes 65 bytes with it, so 200 are plenty for the packed data.
    Bytes raw{0}, packed(200);
    raw.insert(raw.end(), row.begin(), row.end());
    uLongf size = packed.size();
    compress(packed.data(), &size, raw.data(), raw.size());
    packed.resize(size);
    PutChunk(png, "IDAT", packed);
    PutChunk(png, "IEND", {});
    return png;
}

static Bytes Repeat(int times, const Bytes& part) {
    Bytes all;
    for (int i = 0; i < times; i++)
        all.insert(all.end(), part.begin(), part.end());
    return all;
}

TEST(PNG, ComesBackAsItWasSaved) {
    const YBitmap saved = Patterned(31, 17);
    const YBitmap loaded = FromPNG(ToPNG(saved));
    EXPECT_TRUE(std::ranges::equal(loaded.GetPixels(), saved.GetPixels()));

    YBitmap::Palette palette;
    for (int i = 0; i < 256; i++)
        palette[i] = {i, 255 - i, 7};
    YBitmap indexed;
    indexed.CreateIndexed(5, 2, palette);
    indexed.GetIndexRow(1)[4] = 200;
    // A palette that is opaque throughout is saved without a tRNS chunk; one colour with alpha 254
    // is enough to need it. Both forms must come back with the same palette.
    for (int alpha : {255, 254}) {
        indexed.GetPalette()[3].alpha = uint8_t(alpha);
        const Bytes png = ToPNG(indexed);
        const std::string text(png.begin(), png.end());
        EXPECT_EQ(text.find("tRNS") != std::string::npos, alpha != 255);
        const YBitmap back = FromPNG(png);
        ASSERT_TRUE(back.IsIndexed());
        EXPECT_EQ(back.GetPalette(), indexed.GetPalette());
        EXPECT_EQ(back.GetIndexRow(1)[4], 200);
    }
}

TEST(PNG, ReadsEveryPixelFormat) {
    // Grey without transparency loads as an indexed picture. Four bits are spread over the full
    // range, so 5 becomes 0x55, and of 16 bits the upper byte stays. The tRNS bytes {0, 9} name
    // the grey value 9, whose pixels become clear. For a palette they are alphas in order: a
    // single 33 belongs to colour 0, so colour 1 stays opaque.
    struct {
        const char* name;
        Bytes png;
        bool indexed;
        YColor first;
    } cases[] = {
        {"grey, 4 bits", MakePNG(4, 0, {0x5F, 0, 0, 0}), true, YColor::Grey(0x55)},
        {"grey, 16 bits", MakePNG(16, 0, Repeat(8, {0x80, 0x10})), true, YColor::Grey(0x80)},
        {"grey with a transparent value", MakePNG(8, 0, Repeat(8, {9}), {}, {0, 9}), false, YColor::Grey(9, 0)},
        {"grey with alpha", MakePNG(8, 4, Repeat(8, {9, 77})), false, YColor::Grey(9, 77)},
        {"colours", MakePNG(8, 2, Repeat(8, {1, 2, 3})), false, YColor(1, 2, 3)},
        {"colours of 16 bits with alpha", MakePNG(16, 6, Repeat(8, {1, 1, 2, 2, 3, 3, 4, 4})), false, {1, 2, 3, 4}},
        {"palette, 1 bit", MakePNG(1, 3, {0x80}, {1, 2, 3, 4, 5, 6}, {0, 55}), true, {4, 5, 6, 55}},
        {"palette, 8 bits", MakePNG(8, 3, Repeat(8, {1}), {1, 2, 3, 4, 5, 6}, {33}), true, {4, 5, 6}},
    };
    for (const auto& [name, png, indexed, first] : cases) {
        const YBitmap bitmap = FromPNG(png);
        EXPECT_EQ(bitmap.GetBounds(), YRect(0, 0, 7, 0)) << name;
        EXPECT_EQ(bitmap.IsIndexed(), indexed) << name;
        EXPECT_EQ(bitmap.GetDrawable().pixels[0], first) << name;
    }
}

TEST(PNG, FilesAreReplacedAndFailuresTold) {
    const TestFolder folder;
    const YString path((folder / "picture.png").c_str());
    Filled(3, 2, kWhite).SavePNGFile(path);
    YBitmap bitmap = Filled(1, 1, kBlack);
    bitmap.LoadPNGFile(path);
    EXPECT_EQ(bitmap.GetBounds(), YRect(0, 0, 2, 1));

    // Loading this fails, and the bitmap must keep the 3 by 2 picture that it had.
    folder.WriteFile("picture.png", "no picture");
    EXPECT_EQ(MessageOf([&] { bitmap.LoadPNGFile(path); }), "Error loading a PNG file.");
    EXPECT_EQ(bitmap.GetBounds(), YRect(0, 0, 2, 1));
    // The empty picture has to be refused before the file is opened for writing, as the text in it
    // must survive.
    EXPECT_EQ(MessageOf([&] { YBitmap(0, 5).SavePNGFile(path); }), "Empty image cannot be saved to PNG.");
    EXPECT_EQ(folder.ReadFile("picture.png"), "no picture");
}

static Bytes MakeTGA(int type, int width, int height, int bits, int descriptor, const Bytes& data, int colors = 0,
                     int colorBits = 0, int idLength = 0) {
    // This is the header of 18 bytes, with the lower byte of a number first. The upper bytes of
    // width and height are fixed at 0, so neither may exceed 255; the number of colours has both
    // bytes.
    Bytes tga{uint8_t(idLength),
              uint8_t(colors > 0),
              uint8_t(type),
              0,
              0,
              uint8_t(colors),
              uint8_t(colors >> 8),
              uint8_t(colorBits),
              0,
              0,
              0,
              0,
              uint8_t(width),
              0,
              uint8_t(height),
              0,
              uint8_t(bits),
              uint8_t(descriptor)};
    // The identification stands between header and data. Its filling differs from the pixels in
    // use, so a reader that fails to skip it gives a wrong colour.
    tga.resize(tga.size() + idLength, 0xEE);
    tga.insert(tga.end(), data.begin(), data.end());
    return tga;
}

TEST(TGA, ReadsEveryPixelFormat) {
    // The descriptor 0x20 means that the top row comes first; with 0 the file starts at the
    // bottom. Colours are stored as blue, green, red, so 1, 2, 3 is read as {3, 2, 1}. In packed
    // files 0x82 repeats one pixel 2 + 1 = 3 times and 1 announces two single pixels, five in all.
    // A run of 0xFF would be 128 pixels, and those beyond the picture are dropped.
    struct {
        const char* name;
        Bytes tga;
        YColor first, last;
    } cases[] = {
        {"grey", MakeTGA(3, 1, 2, 8, 0x20, {5, 6}), YColor::Grey(5), YColor::Grey(6)},
        {"bottom-up", MakeTGA(3, 1, 2, 8, 0, {5, 6}), YColor::Grey(6), YColor::Grey(5)},
        {"16 bits", MakeTGA(2, 2, 1, 16, 0x20, {0xFF, 0x7F, 0xFF, 0xFF}), YColor::Grey(248, 0), YColor::Grey(248, 128)},
        {"24 bits", MakeTGA(2, 2, 1, 24, 0x20, {1, 2, 3, 4, 5, 6}), {3, 2, 1}, {6, 5, 4}},
        {"32 bits", MakeTGA(2, 1, 1, 32, 0x20, {1, 2, 3, 4}), {3, 2, 1, 4}, {3, 2, 1, 4}},
        {"with an identification", MakeTGA(3, 1, 1, 8, 0x20, {5}, 0, 0, 200), YColor::Grey(5), YColor::Grey(5)},
        {"packed", MakeTGA(10, 5, 1, 24, 0x20, {0x82, 1, 2, 3, 1, 4, 5, 6, 7, 8, 9}), {3, 2, 1}, {9, 8, 7}},
        {"packed too far", MakeTGA(11, 2, 1, 8, 0x20, {0xFF, 7}), YColor::Grey(7), YColor::Grey(7)},
        {"colour-mapped", MakeTGA(1, 2, 1, 8, 0x20, {1, 2, 3, 4, 5, 6, 1, 0}, 2, 24), {6, 5, 4}, {3, 2, 1}},
        {"colour-mapped and packed",
         MakeTGA(9, 2, 1, 8, 0x20, {1, 2, 3, 9, 0x81, 0}, 1, 32),
         {3, 2, 1, 9},
         {3, 2, 1, 9}},
    };
    for (const auto& [name, tga, first, last] : cases) {
        const YBitmap bitmap = FromTGA(tga);
        EXPECT_EQ(bitmap.GetDrawable().pixels.front(), first) << name;
        EXPECT_EQ(bitmap.GetDrawable().pixels.back(), last) << name;
    }
    // A height of 0 gives an empty picture, with or without a colour map; a width of 0 is refused
    // in the next test.
    EXPECT_TRUE(FromTGA(MakeTGA(2, 3, 0, 24, 0, {})).IsEmpty());
    EXPECT_TRUE(FromTGA(MakeTGA(1, 3, 0, 8, 0, {}, 2, 24)).IsEmpty());
}

TEST(TGA, RefusesWhatItCannotRead) {
    const std::string invalid = "Invalid file contents. ";
    // The limits are tried from just outside: 17 bytes where a header has 18, 257 colours where an
    // index has 8 bits, 5 bytes of pixels where 6 are due, and a run whose pixel lacks its third
    // byte.
    struct {
        Bytes tga;
        std::string message;
    } cases[] = {
        {Bytes(17), invalid + "No TGA header present."},
        {MakeTGA(2, 0, 1, 24, 0, {}), invalid + "Invalid TGA header."},
        {MakeTGA(1, 1, 1, 8, 0, {1, 2, 0}, 1, 16), invalid + "Invalid TGA header."},
        {MakeTGA(1, 1, 1, 8, 0, {}, 257, 24), invalid + "Invalid TGA header."},
        {MakeTGA(2, 2, 1, 24, 0, {1, 2, 3, 4, 5}), "Could not read required data from stream."},
        {MakeTGA(10, 9, 1, 24, 0, {0x81, 1, 2}), "Could not read required data from stream."},
    };
    for (const auto& [tga, message] : cases)
        EXPECT_EQ(MessageOf([&] { FromTGA(tga); }), message);
}

TEST(AlphaMask, IsReadFromItsOwnFormat) {
    // Unlike PNG, this format stores the lowest byte first.
    const auto put = [](Bytes& file, uint32_t value) {
        for (int shift = 0; shift < 32; shift += 8)
            file.push_back(uint8_t(value >> shift));
    };
    Bytes file;
    // The first two numbers are the width 11 and the height 50. These five take up 20 bytes, so
    // byte 20 is the state of the first sector, which is damaged below.
    for (uint32_t value : {11u, 50u, 0x00040001u, 0u, 0u})
        put(file, value);
    // State 0 is followed by one value for the whole sector. A sector has 16 rows, so these three
    // reach down to row 47.
    for (uint32_t sector : {0u, 0u, 0u}) {
        put(file, sector);
        put(file, 200);
    }
    put(file, 1);
    // State 1 is followed by 256 values, one for each pixel. Row 49 is the second row of this
    // sector, so column 10 holds 16 + 10 = 26.
    for (int i = 0; i < 256; i++)
        file.push_back(uint8_t(i));
    file.insert(file.end(), {'M', 'A', 'S', 'K'});

    YAlphaMask mask;
    mask.LoadFromMemory(AsBytes(file));
    EXPECT_EQ(mask.GetBounds(), YRect(0, 0, 10, 49));
    EXPECT_EQ(mask.GetPixel(10, 47), 200);
    EXPECT_EQ(mask.GetPixel(10, 49), 26);

    const auto load = [&](size_t at, uint8_t value) {
        Bytes damaged = file;
        damaged[at] = value;
        return MessageOf([&] { mask.LoadFromMemory(AsBytes(damaged)); });
    };
    EXPECT_EQ(load(20, 2), "Invalid file contents. Invalid sector state.");
    EXPECT_EQ(load(file.size() - 1, 'X'), "Invalid file contents. No alpha mask terminator found.");
    EXPECT_EQ(MessageOf([&] { mask.LoadFromMemory(AsBytes(file).first(file.size() - 2)); }),
              "Could not read required data from stream.");
    // The failed loads must not have changed the height of the mask.
    EXPECT_EQ(mask.GetHeight(), 50);
}

TEST(PictureFiles, DamagedOnesAreReadOrRefused) {
    // The PNG files have to stay in front, because isPNG below goes by the index.
    std::vector<Bytes> files{
        ToPNG(Patterned(9, 7)),
        MakePNG(1, 3, {0x80}, {1, 2, 3, 4, 5, 6}, {0, 55}),
        MakePNG(16, 0, Repeat(8, {0x80, 0x10})),
        MakeTGA(2, 4, 4, 32, 0x20, Repeat(16, {1, 2, 3, 4})),
        MakeTGA(10, 9, 3, 24, 0, Repeat(9, {0x82, 1, 2, 3})),
        MakeTGA(9, 8, 4, 8, 0x20, Repeat(40, {1, 2, 3}), 20, 24),
    };
    // The fixed seed makes the same damage in each run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto below = [&](size_t limit) { return size_t(random() % limit); };
    int read = 0, refused = 0;
    for (int i = 0; i < 100000; i++) {
        const size_t which = below(files.size());
        const bool isPNG = which < 3;
        Bytes file = files[which];
        // Changes one to four bytes; about a quarter of the files are also cut, sometimes down to
        // nothing.
        for (size_t change = below(4) + 1; change > 0; change--)
            file[below(file.size())] = uint8_t(random());
        if (below(4) == 0)
            file.resize(below(file.size()));
        if (isPNG)  // else no damage would get past the checksums
            for (size_t at = 8; at + 12 <= file.size();) {
                const size_t size = size_t(file[at]) << 24 | file[at + 1] << 16 | file[at + 2] << 8 | file[at + 3];
                // A damaged size may be huge, so it is compared with what is left instead of being
                // added to the position. The loop condition has made sure that the subtraction
                // does not go below zero.
                if (size > file.size() - at - 12)
                    break;
                // Covers the 4 bytes of the type and the data, as PutChunk does, and goes where
                // the old checksum stood.
                const uLong sum = crc32(0, file.data() + at + 4, uInt(size + 4));
                for (int byte = 0; byte < 4; byte++)
                    file[at + 8 + size + byte] = uint8_t(sum >> (24 - 8 * byte));
                at += 12 + size;
            }
        try {
            const YBitmap bitmap = isPNG ? FromPNG(file) : FromTGA(file);
            YBitmap screen(20, 20, YBitmap::Kind::System);
            // Drawing makes use of the pixels, so a picture that loaded with a wrong size or index
            // would be noticed here rather than pass as read.
            screen.BitBlt(screen.GetBounds(), bitmap, {}, 255, YColorOp::Alphablend);
            read++;
        } catch (const YException&) {
            refused++;
        }
    }
    // Both outcomes must occur, or the damage would be too heavy or too light to test anything.
    EXPECT_GT(read, 0);
    EXPECT_GT(refused, 0);
}
