#pragma once

#include <array>
#include <memory>
#include <unordered_map>

#include "core/YSharedBuffer.h"
#include "graphics/YFontDescriptor.h"
#include "graphics/YGlyph.h"

// A face at a size. Load it, then SetStyle and SetSize. A font without a face measures and draws nothing.
// GUI thread only.
class YFont {
public:
    YFont();
    ~YFont();
    YFont(const YFont&) = delete;
    YFont& operator=(const YFont&) = delete;

    // All three raise when there is no usable font; the font has no face then.
    void LoadSystemFont(const YString& name, bool bold, bool italic, bool acceptOtherStyle = true);
    void LoadFromFile(const YString& path);
    void LoadFromMemory(YSharedBufferRef file);
    void Unload();

    // Slants and widens a face that lacks what is asked for.
    void SetStyle(bool bold, bool italic);
    // In pixels; width 0 means as high. Negative sizes are rounded to whole pixels. Raises when the face refuses.
    void SetSize(double height, double width = 0);
    void SetCharSpacing(int pixels) { charSpacing_ = pixels; }  // behind every character

    const YFontDescriptor& GetDescriptor() const { return descriptor_; }
    int GetAscent() const { return ascent_; }    // from the top of a line to its baseline
    int GetDescent() const { return descent_; }  // from there to the bottom
    int GetLineHeight() const { return lineHeight_; }
    int GetCharSpacing() const { return charSpacing_; }
    const YGlyph& GetGlyph(char16_t character);

    int GetTextWidth(std::u16string_view text);
    struct Fit {
        int count;  // characters
        int width;  // pixels
    };
    Fit GetCharsFittingWidth(std::u16string_view text, int width);  // up to a line feed
    Fit GetWrapLength(std::u16string_view text, int width);         // the first line of a text that wraps at blanks

private:
    struct Face;  // the open face with the data it reads from

    void Open(std::unique_ptr<Face> face, int error);
    void ClearGlyphs();
    const Face& GetFaceWith(char16_t character);
    YGlyph Render(char16_t character);
    double GetAdvance(char16_t character) { return GetGlyph(character).advance + charSpacing_; }

    YFontDescriptor descriptor_;
    std::unique_ptr<Face> face_;
    std::vector<std::unique_ptr<Face>> substitutes_;  // of other fonts, for letters that the own one lacks
    std::array<std::unique_ptr<YGlyph>, 256> latin_;  // rendered at their first use, like the others
    std::unordered_map<char16_t, std::unique_ptr<YGlyph>> others_;
    struct {
        double height = 0, width = 0;
    } size_;  // as SetSize was told
    int ascent_ = 0;
    int descent_ = 0;
    int lineHeight_ = 0;
    int charSpacing_ = 0;
};
