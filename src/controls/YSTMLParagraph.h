#pragma once

#include "controls/YSTMLObject.h"
#include "graphics/YTextFlags.h"

// A piece of text in one look, or a picture that stands among the words like a character.
struct YSTMLRun {
    YString text;
    std::unique_ptr<YSTMLObject> object;
    std::optional<YStdFont> font;    // none: that of the document
    std::optional<YStdColor> color;  // the same
    uint8_t alpha = 255;
    bool isHighlighted = false;  // stands on the colour of the text

    bool IsEmpty() const { return !object && text.IsEmpty(); }
    int GetLength() const { return object ? 1 : text.GetLength(); }
};

// Text that wraps at blanks. It holds at least one run, and as an empty one it is still a line high.
class YSTMLParagraph : public YSTMLItem {
public:
    explicit YSTMLParagraph(YTextFlags flags) : flags(flags) {}
    void Read(const YSTMLAttributes& attributes);

    int GetHeight(const YSTMLContext& context, YSize room) const override {
        return Measure(context, room.width).height;
    }
    YSize Measure(const YSTMLContext& context, int width) const override;
    int GetMinimalWidth(const YSTMLContext& context) const override;
    int GetMinimalHeight(const YSTMLContext& context) const override;
    void Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const override;
    bool IsMultiLine() const override { return !(flags & YTextFlags::SingleLine); }

    std::vector<YSTMLRun> runs;
    YTextFlags flags;  // no vertical ones
    YSTMLFill fill;

private:
    class Source;
};
