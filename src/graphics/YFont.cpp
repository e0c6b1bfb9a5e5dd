#include "graphics/YFont.h"

#include <cmath>

#include "graphics/YFontSearch.h"
#include "graphics/YFreeType.h"
#include "io/YInvalidFile.h"
#include "io/YPath.h"

std::shared_ptr<FT_LibraryRec_> YGetFreeType() {
    static std::weak_ptr<FT_LibraryRec_> shared;
    std::shared_ptr<FT_LibraryRec_> library = shared.lock();
    if (!library) {
        FT_Library created = nullptr;
        if (FT_Init_FreeType(&created) != 0)
            YRaise(YErrorCode::Graphics, u"Could not start the font library.");
        library.reset(created, FT_Done_FreeType);
        shared = library;
    }
    return library;
}

static constexpr FT_Fixed kOne = 0x10000;

struct YFont::Face {
    std::shared_ptr<FT_LibraryRec_> library = YGetFreeType();
    YSharedBufferRef file;  // read for every glyph
    FT_Face face = nullptr;
    FT_Fixed widening = kOne;  // kept here, as FreeType tells it only from 2.11, and hosts lend older ones

    ~Face() { FT_Done_Face(face); }
    bool Has(char16_t character) const { return FT_Get_Char_Index(face, character) != 0; }
    int SetSize(double height, double width) const {
        return height >= 0 && width >= 0 ? FT_Set_Char_Size(face, static_cast<FT_F26Dot6>(width * 64),
                                                            static_cast<FT_F26Dot6>(height * 64), 0, 0)
                                         : FT_Set_Pixel_Sizes(face, static_cast<FT_UInt>(std::max(-width, 0.0)),
                                                              static_cast<FT_UInt>(std::max(-height, 0.0)));
    }
};

YFont::YFont() = default;
YFont::~YFont() = default;

void YFont::Unload() {
    ClearGlyphs();
    face_.reset();
    descriptor_ = {};
    ascent_ = descent_ = lineHeight_ = 0;
}

void YFont::LoadSystemFont(const YString& name, bool bold, bool italic, bool acceptOtherStyle) {
    LoadFromFile(YFontList::System().Find(name, bold, italic, acceptOtherStyle).path);
    SetStyle(bold, italic);
}

void YFont::LoadFromFile(const YString& path) {
    auto face = std::make_unique<Face>();
    const int error = FT_New_Face(face->library.get(), YPathToBytes(path).c_str(), 0, &face->face);
    Open(std::move(face), error);
    descriptor_.path = path;
}

void YFont::LoadFromMemory(YSharedBufferRef file) {
    auto face = std::make_unique<Face>();
    face->file = std::move(file);
    const auto* data = reinterpret_cast<const FT_Byte*>(face->file.GetData());
    const int error =
        FT_New_Memory_Face(face->library.get(), data, static_cast<FT_Long>(face->file.GetSize()), 0, &face->face);
    Open(std::move(face), error);
}

void YFont::Open(std::unique_ptr<Face> face, int error) {
    Unload();
    if (error != 0)
        YRaiseInvalidFile(error == FT_Err_Unknown_File_Format ? u"Unknown font file format."
                                                              : u"Invalid font file format.");
    face_ = std::move(face);
    descriptor_.SetFromFace(*face_->face);
}

void YFont::ClearGlyphs() {
    latin_ = {};
    others_.clear();
    substitutes_.clear();
}

void YFont::SetStyle(bool bold, bool italic) {
    ClearGlyphs();
    const bool widen = bold && !descriptor_.bold, slant = italic && !descriptor_.italic;
    if (!widen && !slant)
        return;
    descriptor_.bold |= widen;
    descriptor_.italic |= slant;
    FT_Matrix matrix{widen ? kOne * 5 / 4 : kOne, slant ? kOne / 4 : 0, 0, kOne};
    if (face_) {
        FT_Set_Transform(face_->face, &matrix, nullptr);
        face_->widening = matrix.xx;
    }
}

void YFont::SetSize(double height, double width) {
    constexpr double kLargest = 10000;  // pixels
    const auto refuse = [] { YRaise(u"Unable to accept required font size."); };
    if (!face_ || !(std::abs(height) <= kLargest) || !(std::abs(width) <= kLargest))
        refuse();
    ClearGlyphs();
    const int error = face_->SetSize(height, width);
    const FT_Size_Metrics& metrics = face_->face->size->metrics;
    if (error != 0 || metrics.height <= 0)
        refuse();
    size_ = {height, width};
    ascent_ = static_cast<int>(metrics.ascender / 64);
    descent_ = static_cast<int>(-metrics.descender / 64);
    lineHeight_ = std::max(static_cast<int>(metrics.height / 64), ascent_ + descent_);
}

const YGlyph& YFont::GetGlyph(char16_t character) {
    std::unique_ptr<YGlyph>& glyph = character < latin_.size() ? latin_[character] : others_[character];
    if (!glyph)
        glyph = std::make_unique<YGlyph>(Render(character));
    return *glyph;
}

// Where no font has it, the own one draws the box that stands for unknown letters.
const YFont::Face& YFont::GetFaceWith(char16_t character) {
    constexpr char16_t kFirstForeign = 0xA0;  // below there are control characters, which nobody draws
    if (character < kFirstForeign || face_->Has(character))
        return *face_;
    for (const auto& substitute : substitutes_)
        if (substitute->Has(character))
            return *substitute;
    const auto found = YFindFontWith(character, descriptor_.bold);
    auto substitute = std::make_unique<Face>();
    if (!found || FT_New_Face(substitute->library.get(), found->path.c_str(), found->index, &substitute->face) != 0 ||
        !substitute->Has(character) || substitute->SetSize(size_.height, size_.width) != 0)
        return *face_;
    return *substitutes_.emplace_back(std::move(substitute));
}

// In steps of 1/64 pixel, so that sums are exact in any order.
static double GetNaturalAdvance(const FT_GlyphSlotRec_& slot, FT_Fixed widening) {
    if (slot.format != FT_GLYPH_FORMAT_OUTLINE)
        return static_cast<double>(slot.advance.x) / 64;
    return std::round(static_cast<double>(FT_MulFix(slot.linearHoriAdvance, widening)) / 1024) / 64;
}

static YAlphaMask CopyMask(const FT_Bitmap& bitmap) {
    YAlphaMask mask;
    const bool isBits = bitmap.pixel_mode == FT_PIXEL_MODE_MONO;  // eight pixels in a byte
    if ((!isBits && bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) || !bitmap.buffer)
        return mask;  // a picture in colours, or nothing at all
    mask.Create(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
    for (int y = 0; y < mask.GetHeight(); y++) {
        // With a negative pitch the buffer begins with the bottom row.
        const int row = bitmap.pitch >= 0 ? y : y - (mask.GetHeight() - 1);
        const uint8_t* pixels = bitmap.buffer + ptrdiff_t{row} * bitmap.pitch;
        for (int x = 0; x < mask.GetWidth(); x++)
            mask.GetRow(y)[x] = !isBits ? pixels[x] : pixels[x / 8] & (0x80 >> x % 8) ? 255 : 0;
    }
    mask.BuildRuns();
    return mask;
}

// Letters are fitted to whole rows, but keep their own widths, so that they stand evenly. A character that the face
// cannot draw is an empty glyph without an advance.
YGlyph YFont::Render(char16_t character) {
    YGlyph glyph;
    if (!face_)
        return glyph;
    const Face& used = GetFaceWith(character);
    FT_Face face = used.face;
    if (FT_Load_Char(face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_FORCE_AUTOHINT) != 0)
        return glyph;
    glyph.advance = GetNaturalAdvance(*face->glyph, used.widening);
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(face->glyph, &shape) != 0)
        return glyph;
    for (int step = 0; step < YGlyph::kSteps; step++) {
        FT_Vector pen{64 * step / YGlyph::kSteps, 0};
        FT_Glyph drawn = shape;
        if (FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_LIGHT, &pen, false) != 0)
            break;
        const auto* picture = reinterpret_cast<FT_BitmapGlyph>(drawn);
        glyph.images[step] = {picture->left, ascent_ - picture->top, CopyMask(picture->bitmap)};
        if (drawn != shape)
            FT_Done_Glyph(drawn);
    }
    FT_Done_Glyph(shape);
    return glyph;
}

int YFont::GetTextWidth(std::u16string_view text) {
    double width = 0;
    for (char16_t character : text)
        width += GetAdvance(character);
    return YWholePixels(width);
}

auto YFont::GetCharsFittingWidth(std::u16string_view text, int width) -> Fit {
    int count = 0;
    double used = 0;
    for (char16_t character : text) {
        if (character == u'\n')
            break;
        if (character >= u' ' || character == u'\t') {
            const double advance = GetAdvance(character);
            if (advance > width - used)
                break;
            used += advance;
        }
        count++;
    }
    return {count, YWholePixels(used)};
}

auto YFont::GetWrapLength(std::u16string_view text, int width) -> Fit {
    const Fit whole = GetCharsFittingWidth(text, width);
    if (whole.count == static_cast<int>(text.size()))
        return whole;
    // The character that did not fit may be a blank or a line feed; the line ends behind it then.
    for (int last = whole.count; last >= 0; last--)
        if (text[last] <= u' ')
            return {last + 1, GetCharsFittingWidth(text.substr(0, last), width).width};
    return whole;
}
