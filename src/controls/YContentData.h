#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <variant>

#include "controls/YAlignment.h"
#include "core/YString.h"
#include "graphics/YDrawer.h"
#include "style/YStyleIds.h"

class YContentData;
class YXMLItem;

// Content of a kind of its own, such as rich text. Sizes are without borders. The drawer answers fonts and colours; a
// content tells which ones it wants.
class YContentDrawer : public YObject {
public:
    virtual std::unique_ptr<YContentDrawer> Clone() const = 0;
    virtual YSize GetNaturalSize(const YContentData& content, YDrawer& drawer) const = 0;
    virtual int GetNaturalHeight(const YContentData& content, YDrawer& drawer) const = 0;
    virtual int GetMinimalWidth(const YContentData& content, YDrawer& drawer) const = 0;
    virtual int GetWidthForHeight(const YContentData& content, YDrawer& drawer, int height) const = 0;
    virtual YSize GetSizeForWidth(const YContentData& content, YDrawer& drawer, int width) const = 0;
    virtual bool IsMultiLine() const { return false; }  // its height depends on its width
    virtual void Paint(const YContentData& content, YDrawer& drawer, const YRect& rect) const = 0;
};

// What a control shows: a text, a picture or both, or content of another kind. Captions, rows and menu items are
// contents, too. Held by a YContentDataRef.
class YContentData {
public:
    using Picture = std::variant<std::monostate, std::shared_ptr<const YBitmap>, std::shared_ptr<const YAlphaMask>,
                                 YStdIcon, YStdBitmap, std::function<const YBitmap*()>>;
    enum class PictureSide { Right, Left, Below, Above };  // of the text

    void SetText(YString text);
    void SetTextProvider(std::function<YString()> provider);  // asked again whenever the text is needed
    bool HasText() const { return hasText_; }
    YString GetText() const { return provider_ ? provider_() : text_; }

    void SetDrawer(std::unique_ptr<YContentDrawer> drawer);  // in place of text and picture
    YContentDrawer* GetDrawer() const { return drawer_.get(); }

    void Reset();  // nothing is shown; own colour, borders and alignment stay
    bool IsEmpty() const;
    bool IsMultiLine() const;

    YTextFlags textFlags = YTextFlags::Middle;
    uint8_t textOpacity = 255;
    YStdColor textColor = YStdColor::Text;
    std::optional<YColor> ownTextColor;
    std::optional<YStdFont> font;  // none: the one of the control

    Picture picture;
    PictureSide pictureSide = PictureSide::Left;
    YPictureFlags pictureFlags = YPictureFlags::Middle;
    uint8_t pictureOpacity = 255;
    YStdColor maskColor = YStdColor::Shape;  // in which a mask is painted

    int space = 0;               // between text and picture, at least the style's
    std::optional<int> borderX;  // none: the style's
    std::optional<int> borderY;
    YAlignment alignment{YAlign::Start, YAlign::Start};  // of text and picture together

    // Pixels, with borders.
    YSize GetNaturalSize(YDrawer& drawer) const;
    int GetNaturalHeight(YDrawer& drawer) const;
    int GetMinimalWidth(YDrawer& drawer) const;
    int GetWidthForHeight(YDrawer& drawer, int height) const;
    YSize GetSizeForWidth(YDrawer& drawer, int width) const;
    void Paint(YDrawer& drawer, const YRect& rect) const;

    void LoadFromXml(const YXMLItem& item);

private:
    struct Measures;
    void PaintPicture(YDrawer& drawer, const YRect& place) const;

    bool hasText_ = false;
    YString text_;
    std::function<YString()> provider_;
    std::shared_ptr<YContentDrawer> drawer_;  // shared by copies: nobody changes it after SetDrawer
};

// A content that many may show. Copies are cheap and share it; Edit gives the caller one of its own.
class YContentDataRef {
public:
    YContentDataRef();  // an empty content
    explicit YContentDataRef(YContentData content);

    // One line, in the middle of the height.
    static constexpr YTextFlags kLine = YTextFlags::SingleLine | YTextFlags::Middle;

    static YContentDataRef FromText(YString text, YTextFlags flags = kLine);
    static YContentDataRef FromPicture(YContentData::Picture picture, YPictureFlags flags = YPictureFlags::Middle);
    static YContentDataRef FromTextAndPicture(YString text, YContentData::Picture picture,
                                              YContentData::PictureSide side = YContentData::PictureSide::Left);
    static YContentDataRef FromDrawer(std::unique_ptr<YContentDrawer> drawer);
    static YContentDataRef FromMarkup(const YString& markup);  // see YEscapeMarkup

    const YContentData& operator*() const { return *data_; }
    const YContentData* operator->() const { return data_.get(); }
    YContentData& Edit();
    bool IsSameAs(const YContentDataRef& other) const { return data_ == other.data_; }

private:
    std::shared_ptr<YContentData> data_;
};

// For texts that come from outside, such as names of files and presets, before they stand in mark-up.
YString YEscapeMarkup(std::u16string_view text);
