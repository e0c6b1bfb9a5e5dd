#pragma once

#include <map>
#include <memory>
#include <variant>
#include <vector>

#include "controls/YSTMLAttributes.h"
#include "core/YObject.h"

// Pictures that a rich text shows by a number: <img number=0>, or by up to four letters: <img id=abcd>.
class YSTMLImageTable {
public:
    using Image = std::variant<std::shared_ptr<const YBitmap>, YStdIcon, YStdBitmap>;

    static uint32_t MakeId(std::u16string_view letters);
    void Insert(uint32_t id, Image image) { images_[id] = std::move(image); }
    const YBitmap* Find(uint32_t id, const YDrawer& drawer) const;  // null when there is none

private:
    std::map<uint32_t, Image> images_;
};

// With what a document is measured and painted.
struct YSTMLContext {
    YDrawer& drawer;
    const YSTMLImageTable& images;
    YStdFont font;  // of text that names no other
    YColor color;   // the same
};

// A part of a rich text. Once the text is read nothing in it changes: copies of a content share it, and whatever
// depends on the width is computed on the way. Inverted means that light and dark have changed places.
class YSTMLItem : public YObject {
public:
    virtual int GetHeight(const YSTMLContext& context, YSize room) const = 0;  // of the room, as it is painted
    virtual YSize Measure(const YSTMLContext& context, int width) const = 0;   // what it takes of that width
    virtual int GetMinimalWidth(const YSTMLContext& context) const = 0;
    virtual int GetMinimalHeight(const YSTMLContext& context) const = 0;
    virtual void Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const = 0;
    virtual bool IsMultiLine() const { return false; }
};

// What lies behind a paragraph, a row or a cell.
struct YSTMLFill {
    bool invert = false;
    uint8_t alpha = 0;  // of the text colour
    YColor color;

    void Read(const YSTMLAttributes& attributes);
    // Answers whether what stands on it is inverted.
    bool Paint(const YSTMLContext& context, YRect rect, bool inverted, int border = 0, int borderAlpha = 255) const;
};
void YPaintSTMLGradient(YDrawer& drawer, const YRect& rect, YColor color);  // a little darker or lighter in the middle

// Items below one another.
class YSTMLContainer : public YSTMLItem {
public:
    template <class Item>
    Item& Add(std::unique_ptr<Item> item) {
        Item& added = *item;
        items_.push_back(std::move(item));
        return added;
    }

    int GetHeight(const YSTMLContext& context, YSize room) const override;
    YSize Measure(const YSTMLContext& context, int width) const override;
    int GetMinimalWidth(const YSTMLContext& context) const override;
    int GetMinimalHeight(const YSTMLContext& context) const override;
    void Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const override;
    bool IsMultiLine() const override;

private:
    std::vector<std::unique_ptr<YSTMLItem>> items_;
};
