#pragma once

#include "io/YMemoryStream.h"
#include "io/YXMLItem.h"

// One picture, font or text of a package.
struct YResource {
    YString id;
    std::span<const std::byte> stored;
    bool isCompressed;
    const YXMLItem* element;  // of the index: it may tell more, such as a cursor's hot spot

    YMemoryStream GetMemoryStream() const;  // the bytes as they were packed; needs the package to stay
};

// A package of named resources: an index document, whose element "resources" names them, and their bytes. An element
// whose name starts with "resource" is one of them; others are left to those who know them.
class YResourcePack {
public:
    YResourcePack() = default;
    YResourcePack(YResourcePack&&) = default;
    YResourcePack& operator=(YResourcePack&&) = default;

    // Each replaces what the pack held; when it fails, the pack is what it was.
    void LoadFromMemory(std::span<const std::byte> package);  // which must outlive the pack
    void LoadFromStream(YStream& stream);
    void LoadFile(const YString& path);
    // Packs the files that the index names: "filename" tells each resource's file, relative to the folder, and
    // "compressed" whether to store it so.
    void Build(const YXMLItem& index, const YString& folder);

    void Save(YStream& stream) const;

    YXMLItem& GetIndex() { return index_; }
    bool HasResource(std::u16string_view id) const { return FindResource(id) != nullptr; }
    const YResource& GetResource(std::u16string_view id) const;  // raises when there is none

private:
    void Read(std::span<const std::byte> package);
    void ReadIndex();
    const YResource* FindResource(std::u16string_view id) const;

    YXMLItem index_;
    YSharedBufferRef owned_;
    std::span<const std::byte> data_;
    YList<YResource> resources_;
};
