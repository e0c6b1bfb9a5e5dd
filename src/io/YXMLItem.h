#pragma once

#include <functional>

#include "core/YList.h"
#include "core/YObject.h"
#include "io/YMLParser.h"
#include "io/YStream.h"

enum class YXMLLayout {
    Compact,   // line breaks only after the root and its children; for what is compressed anyway
    Indented,  // for files that people open
};

// One element of a document: a name, a text, attributes and sub-items in their order. Everything that is stored
// goes through it. Names match without regard to accents and ASCII case; the first spelling stays.
class YXMLItem {
public:
    // What is read and written at most. A few bytes of compressed data can stand for gigabytes, and trees are copied
    // and freed level by level on the stack.
    static constexpr int kMaxDepth = 1000;
    static constexpr int kMaxCount = 5'000'000;  // elements; a captured threshold alone has a thousand
    static constexpr size_t kMaxSize = 256 << 20;

    explicit YXMLItem(YString name = {}) : name_(std::move(name)) {}
    YXMLItem(const YXMLItem& other);  // with the whole tree below it, without what is attached
    YXMLItem& operator=(const YXMLItem& other);
    YXMLItem(YXMLItem&& other) noexcept;
    YXMLItem& operator=(YXMLItem&& other) noexcept;  // the place in the parent stays
    ~YXMLItem();

    const YString& GetName() const { return name_; }
    void SetName(YString name) { name_ = std::move(name); }
    const YString& GetText() const { return text_; }
    void SetText(YString text) { text_ = std::move(text); }
    YXMLItem* GetParent() const { return parent_; }

    std::span<const YAttribute> GetAttributes() const { return attributes_; }  // sorted by name
    const YString* FindAttribute(std::u16string_view name) const;              // null when there is none
    bool HasAttribute(std::u16string_view name) const { return FindAttribute(name) != nullptr; }
    YString GetAttribute(std::u16string_view name, const YString& fallback = {}) const;
    const YString& GetRequiredAttribute(std::u16string_view name) const;  // raises when missing
    int64_t GetAttributeInt(std::u16string_view name, int64_t fallback = 0) const;
    double GetAttributeDouble(std::u16string_view name, double fallback = 0) const;  // fallback when not finite, too
    void SetAttribute(std::u16string_view name, YString value);
    void SetAttributeInt(std::u16string_view name, int64_t value);
    void SetAttributeUInt64(std::u16string_view name, uint64_t value);
    void SetAttributeFloat(std::u16string_view name, float value);    // six decimals
    void SetAttributeDouble(std::u16string_view name, double value);  // twelve significant digits
    void RemoveAttribute(std::u16string_view name);
    void RemoveAllAttributes() { attributes_.clear(); }

    std::span<const std::unique_ptr<YXMLItem>> GetSubItems() const { return items_; }
    YXMLItem* FindSubItem(std::u16string_view name) const;  // the first; null when there is none
    bool HasSubItem(std::u16string_view name) const { return FindSubItem(name) != nullptr; }
    YXMLItem& GetRequiredSubItem(std::u16string_view name) const;  // raises when missing
    YXMLItem& GetOrAddSubItem(std::u16string_view name);
    YXMLItem* FindSubItemWithAttribute(std::u16string_view name, std::u16string_view attribute,
                                       std::u16string_view value) const;
    YXMLItem& AddSubItem(YString name);
    YXMLItem& AddSubItem(std::unique_ptr<YXMLItem> item);
    std::unique_ptr<YXMLItem> Detach(YXMLItem& subItem);  // takes it out; its owner is the caller now
    void Delete();                                        // this item leaves its parent and ends
    void RemoveAllSubItems() { items_.clear(); }
    void RemoveSubItemsNamed(std::u16string_view name);
    template <class Condition>
    void RemoveSubItemsIf(const Condition& condition) {  // asks once for each, in their order
        std::erase_if(items_, [&](const auto& item) { return condition(*item); });
    }
    void Clear();  // text, attributes and sub-items; the name stays

    // An object that the item carries, and that ends with it. It stays when the item is read or assigned anew.
    void Attach(std::unique_ptr<YObject> object) { attached_ = std::move(object); }
    YObject* GetAttached() const { return attached_.get(); }

    // Every item below this one, each before its own sub-items. The function may delete the item that it is given;
    // false ends the walk.
    bool Walk(const std::function<bool(YXMLItem&)>& visit) const;

    void Save(YStream& stream, YXMLLayout layout, const YString& encoding = u"utf-8") const;
    void SaveFile(const YString& path, YXMLLayout layout, const YString& encoding = u"utf-8") const;
    void SaveCompressed(YStream& stream, const YString& encoding = u"utf-8") const;  // one zlib stream, compact
    void SaveCompressedFile(const YString& path, const YString& encoding = u"utf-8") const;

    // Each replaces this item by what it reads; on any failure the item is what it was.
    bool Load(YStream& stream);  // false when there is no mark-up at all
    void LoadFile(const YString& path);
    // Takes what can be read of a damaged document. False when that isn't all: keep the file before you write over it.
    bool LoadRemains(YStream& stream);
    // Compressed or plain. Raises when there is no element, or more text than that.
    void LoadCompressed(YStream& stream, size_t maxSize = kMaxSize);

    // Bytes as the item's text, in hexadecimal digits.
    void WriteBinary(std::span<const std::byte> bytes, bool compress);
    void ReadBinary(std::span<std::byte> bytes, bool compressed) const;  // raises unless the text holds that many
    void WriteBinaryStream(YStream& stream, bool compress);              // from its start
    void ReadBinaryStream(YStream& stream, bool compressed) const;       // leaves the stream where the bytes begin
    void EmbedDocument(const YXMLItem& document, bool compress);
    void LoadEmbeddedDocument(YXMLItem& document, bool compressed) const;

    // Mixes another tree into this one at random, by the library-wide random state; uses the other one up.
    void CrossOver(YXMLItem& other, bool recursive);

private:
    friend class YXMLTreeBuilder;  // the reader fills items in place
    std::vector<YAttribute>::iterator FindPlace(std::u16string_view name);

    YString name_;
    YString text_;
    std::vector<YAttribute> attributes_;
    std::vector<std::unique_ptr<YXMLItem>> items_;
    YXMLItem* parent_ = nullptr;
    std::unique_ptr<YObject> attached_;
};
