/*
 * Loads and saves bitmaps as PNG through libpng, with a YStream as the source or target of the
 * bytes. Loading reads the header, creates a bitmap of the matching kind and lets libpng write
 * straight into its rows; saving hands the rows over one at a time. Errors inside libpng jump back
 * to the setjmp of the running reader or writer method, which returns false, and the bitmap
 * methods turn that into an exception.
 */
#include <png.h>

#include "graphics/YBitmap.h"
#include "io/YStdFileStream.h"

namespace {

// libpng reports errors by jumping out of its calls. So whatever needs a destructor lives outside the functions that
// call setjmp, and no exception of a stream passes through libpng.
[[noreturn]] void OnError(png_structp png, png_const_charp) { png_longjmp(png, 1); }
// Warnings are dropped and the work goes on.
void OnWarning(png_structp, png_const_charp) {}

YStream& StreamOf(png_structp png) { return *static_cast<YStream*>(png_get_io_ptr(png)); }

// Runs a stream operation for libpng and turns any exception into a libpng error. What the
// exception said is lost on the way.
template <class Body>
void CallStream(png_structp png, Body body) {
    bool failed = true;
    try {
        body(StreamOf(png));
        failed = false;
    } catch (...) {
    }
    // Raised only after the handler has ended: png_error jumps away, and from inside the handler
    // the caught exception would never be destroyed.
    if (failed)
        png_error(png, "stream");
}
void OnRead(png_structp png, png_bytep data, size_t count) {
    CallStream(png, [=](YStream& stream) { stream.ReadExactly(data, count); });
}
void OnWrite(png_structp png, png_bytep data, size_t count) {
    CallStream(png, [=](YStream& stream) { stream.Write(data, count); });
}
void OnFlush(png_structp png) {
    CallStream(png, [](YStream& stream) { stream.Flush(); });
}

[[noreturn]] void RaiseError() { YRaise(YErrorCode::General, u"Error loading a PNG file."); }

// Owns the libpng structures for one picture. ReadHeader must succeed before the size, the palette
// or the pixels are asked for.
class PNGReader {
public:
    explicit PNGReader(YStream& stream)
        : png_(png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning)),
          info_(png_ ? png_create_info_struct(png_) : nullptr) {
        if (!info_)
            throw YException(u"Could not initialize libpng.");
        // Only the address is kept, so the stream must outlive the reader.
        png_set_read_fn(png_, &stream, OnRead);
    }
    ~PNGReader() { png_destroy_read_struct(&png_, &info_, nullptr); }

    // Reads up to the pixels and asks for them as a byte each, or as blue, green, red and alpha.
    bool ReadHeader() {
        // Each method that calls libpng sets its own return point, as a jump into a function that
        // has already returned is undefined.
        if (setjmp(png_jmpbuf(png_)))
            return false;
        png_read_info(png_, info_);
        const int type = png_get_color_type(png_, info_);
        const bool transparent = png_get_valid(png_, info_, PNG_INFO_tRNS) != 0;
        // Grey with a transparent level needs alpha, so it is expanded to four channels instead of
        // getting a grey palette.
        isIndexed_ = type == PNG_COLOR_TYPE_PALETTE || (type == PNG_COLOR_TYPE_GRAY && !transparent);
        isGrey_ = type == PNG_COLOR_TYPE_GRAY;
        png_set_scale_16(png_);
        if (isIndexed_) {
            // Grey levels are stretched to 0..255, because GetPalette gives entry i the grey i: a
            // 4-bit 7 becomes 119. Palette indices are only unpacked, so a 7 stays 7.
            if (isGrey_)
                png_set_expand_gray_1_2_4_to_8(png_);
            else
                png_set_packing(png_);
        } else {
            // Turns a transparent colour into alpha first; the 255 added below then goes only to
            // pictures that still have none.
            png_set_expand(png_);
            png_set_gray_to_rgb(png_);
            png_set_add_alpha(png_, 255, PNG_FILLER_AFTER);
            png_set_bgr(png_);
        }
        png_set_interlace_handling(png_);
        // From here on libpng reports the row size after the conversions, which the next line
        // relies on.
        png_read_update_info(png_, info_);
        // LoadPNG provides rows of exactly this size: 100 pixels take 100 bytes when indexed,
        // otherwise 400. Any other size would not fit them.
        return png_get_rowbytes(png_, info_) == size_t(GetWidth()) * (isIndexed_ ? 1 : 4);
    }

    // Needs one pointer for each row of the picture. After a failure the rows may be partly
    // filled.
    bool ReadPixels(png_bytepp rows) {
        if (setjmp(png_jmpbuf(png_)))
            return false;
        png_read_image(png_, rows);
        return true;
    }

    int GetWidth() const { return static_cast<int>(png_get_image_width(png_, info_)); }
    int GetHeight() const { return static_cast<int>(png_get_image_height(png_, info_)); }
    bool IsIndexed() const { return isIndexed_; }

    YBitmap::Palette GetPalette() const {
        YBitmap::Palette palette;
        if (isGrey_) {
            for (int i = 0; i < 256; i++)
                palette[i] = YColor::Grey(i);
            return palette;
        }
        png_colorp colors = nullptr;
        png_bytep alphas = nullptr;
        int count = 0, alphaCount = 0;
        png_get_PLTE(png_, info_, &colors, &count);
        png_get_tRNS(png_, info_, &alphas, &alphaCount, nullptr);
        // The file may list fewer alphas than colours; with 16 colours and 3 alphas, entries 3 to
        // 15 become opaque.
        for (int i = 0; i < std::min(count, 256); i++)
            palette[i] = {colors[i].red, colors[i].green, colors[i].blue, i < alphaCount ? alphas[i] : 255};
        return palette;
    }

private:
    png_structp png_;
    png_infop info_;
    bool isIndexed_ = false;
    bool isGrey_ = false;
};

class PNGWriter {
public:
    explicit PNGWriter(YStream& stream)
        : png_(png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning)),
          info_(png_ ? png_create_info_struct(png_) : nullptr) {
        if (!info_)
            throw YException(u"Could not initialize libpng.");
        png_set_write_fn(png_, &stream, OnWrite, OnFlush);
    }
    ~PNGWriter() { png_destroy_write_struct(&png_, &info_); }

    bool Write(const YBitmap& bitmap) {
        if (setjmp(png_jmpbuf(png_)))
            return false;
        // The strongest compression, paid for with time.
        png_set_compression_level(png_, 9);
        png_set_IHDR(png_, info_, bitmap.GetWidth(), bitmap.GetHeight(), 8,
                     bitmap.IsIndexed() ? PNG_COLOR_TYPE_PALETTE : PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
                     PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        // The palette must be set before png_write_info, which writes it out.
        if (bitmap.IsIndexed())
            SetPalette(bitmap.GetPalette());
        else
            png_set_bgr(png_);
        png_write_info(png_, info_);
        for (int y = 0; y < bitmap.GetHeight(); y++)
            png_write_row(
                png_, bitmap.IsIndexed() ? bitmap.GetIndexRow(y) : reinterpret_cast<png_const_bytep>(bitmap.GetRow(y)));
        png_write_end(png_, nullptr);
        return true;
    }

private:
    // Stores all 256 entries, used or not. Alphas are added only if an entry is not opaque;
    // without them GetPalette reads every entry back as 255.
    void SetPalette(const YBitmap::Palette& palette) {
        png_color colors[256];
        png_byte alphas[256];
        bool opaque = true;
        for (int i = 0; i < 256; i++) {
            colors[i] = {palette[i].red, palette[i].green, palette[i].blue};
            alphas[i] = palette[i].alpha;
            opaque &= alphas[i] == 255;
        }
        png_set_PLTE(png_, info_, colors, 256);
        if (!opaque)
            png_set_tRNS(png_, info_, alphas, 256, nullptr);
    }

    png_structp png_;
    png_infop info_;
};

}  // namespace

void YBitmap::LoadPNG(YStream& stream) {
    PNGReader reader(stream);
    if (!reader.ReadHeader())
        RaiseError();
    // Filled separately, so this bitmap keeps its picture if anything fails before the final move.
    YBitmap loaded;
    // Points into the memory of `loaded`, which must therefore not be created anew before the
    // pixels are read.
    std::vector<png_bytep> rows(reader.GetHeight());
    if (reader.IsIndexed()) {
        loaded.CreateIndexed(reader.GetWidth(), reader.GetHeight(), reader.GetPalette());
        for (int y = 0; y < loaded.GetHeight(); y++)
            rows[y] = loaded.GetIndexRow(y);
    } else {
        loaded.Create(reader.GetWidth(), reader.GetHeight(), Kind::System);
        for (int y = 0; y < loaded.GetHeight(); y++)
            rows[y] = reinterpret_cast<png_bytep>(loaded.GetRow(y));
    }
    if (!reader.ReadPixels(rows.data()))
        RaiseError();
    *this = std::move(loaded);
}

void YBitmap::SavePNG(YStream& stream) const {
    if (IsEmpty())
        throw YException(u"Empty image cannot be saved to PNG.");
    // After a failure, the stream may already hold the beginning of a picture.
    if (!PNGWriter(stream).Write(*this))
        RaiseError();
}

void YBitmap::LoadPNGFile(const YString& fileName) {
    YStdFileStream file(fileName, YStdFileStream::Mode::Read);
    LoadPNG(file);
}

void YBitmap::SavePNGFile(const YString& fileName) const {
    YStdFileStream file(fileName, YStdFileStream::Mode::Replace);
    SavePNG(file);
    file.Close();
}
