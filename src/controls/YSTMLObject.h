/*
 * Declares the objects that a rich text draws, with the settings they read from the markup. A
 * derived class supplies its drawing and, where it has one, a natural size; the base class answers
 * the questions of a layout from that size and the given lengths, and finds the place before it
 * lets the derived class draw. Measuring and painting are const, so Read has to come first.
 */
#pragma once

#include "controls/YAlignment.h"
#include "controls/YSTMLItem.h"

// The numeric values are used for placing, 0 for the start, 1 for the middle and 2 for the end, so
// the order must stay in both enumerations.
enum class YHorizontalObjectLayout { Left, Center, Right };
enum class YVerticalObjectLayout { Top, Center, Bottom };

template <>
struct YEnumTable<YHorizontalObjectLayout> {
    // In the order of the enumerators, as nothing else here ties a name to its value.
    static constexpr std::u16string_view names[] = {u"Left", u"Center", u"Right"};
    static constexpr YHorizontalObjectLayout fallback = YHorizontalObjectLayout::Left;
};
template <>
struct YEnumTable<YVerticalObjectLayout> {
    static constexpr std::u16string_view names[] = {u"Top", u"Center", u"Bottom"};
    static constexpr YVerticalObjectLayout fallback = YVerticalObjectLayout::Top;
};

// Something drawn in a rich text: a picture among the words, or a part of its own between paragraphs.
class YSTMLObject : public YSTMLItem {
public:
    virtual void Read(const YSTMLAttributes& attributes);
    // The natural size, which a paragraph reserves for a picture among its words. This one serves
    // objects that have none, such as a rectangle: width and height then decide, and one pixel
    // remains when neither is given.
    virtual YSize GetSize(const YSTMLContext&) const { return {1, 1}; }

    // The room is ignored, as the height of an object does not depend on the width it gets.
    int GetHeight(const YSTMLContext& context, YSize) const override { return GetOuterSize(context).height; }
    YSize Measure(const YSTMLContext& context, int) const override { return GetOuterSize(context); }
    int GetMinimalWidth(const YSTMLContext& context) const override { return GetOuterSize(context).width; }
    int GetMinimalHeight(const YSTMLContext& context) const override { return GetOuterSize(context).height; }
    void Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const override;

    YSTMLSize width;
    YSTMLSize height;
    YHorizontalObjectLayout horizontal = YHorizontalObjectLayout::Left;
    YVerticalObjectLayout vertical = YVerticalObjectLayout::Center;

protected:
    // Gets the final place, already aligned and cut to the room.
    virtual void PaintObject(const YSTMLContext& context, const YRect& rect, bool inverted) const = 0;

private:
    YSize GetOuterSize(const YSTMLContext& context) const;  // at least as large as the lengths that were given
};

class YSTMLImage : public YSTMLObject {
public:
    explicit YSTMLImage(std::variant<std::monostate, uint32_t, YStdIcon, YStdBitmap> image = {}) : image_(image) {}
    void Read(const YSTMLAttributes& attributes) override;
    YSize GetSize(const YSTMLContext& context) const override;

protected:
    void PaintObject(const YSTMLContext& context, const YRect& rect, bool inverted) const override;

private:
    const YBitmap* GetBitmap(const YSTMLContext& context) const;
    std::variant<std::monostate, uint32_t, YStdIcon, YStdBitmap> image_;  // a number is one of the image table
};

// A line between paragraphs.
class YSTMLLine : public YSTMLObject {
public:
    YSTMLLine() { width = {YSTMLSize::Kind::Percent, 100}; }
    void Read(const YSTMLAttributes& attributes) override;
    YSize GetSize(const YSTMLContext& context) const override;

protected:
    void PaintObject(const YSTMLContext& context, const YRect& rect, bool inverted) const override;

private:
    int thickness_ = 1;
    YStdColor color_ = YStdColor::Shape;
    uint8_t alpha_ = 200;
    // Kept free on both sides, as is the vertical space: by default the height is 1 + 2 * 6 = 13
    // pixels.
    int horizontalSpace_ = 6;
    int verticalSpace_ = 6;
};

class YSTMLRectangle : public YSTMLObject {
public:
    void Read(const YSTMLAttributes& attributes) override;

protected:
    void PaintObject(const YSTMLContext& context, const YRect& rect, bool inverted) const override;

private:
    YColor color_{255, 0, 0};
    YColor borderColor_;  // none
};

// A bar that shows a value, from a middle value to the left or the right.
class YSTMLIndicator : public YSTMLObject {
public:
    void Read(const YSTMLAttributes& attributes) override;

protected:
    void PaintObject(const YSTMLContext& context, const YRect& rect, bool inverted) const override;

private:
    YColor color_{255, 0, 0};
    YColor borderColor_{0, 0, 0};
    double value_ = 0;
    double minimum_ = 0;
    double maximum_ = 1;
    // Equal to the minimum by default, so the bar grows from the left edge.
    double middle_ = 0;
};
