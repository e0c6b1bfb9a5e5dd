/*
 * Reads, builds and writes packages of three parts: a header of twelve bytes, the index document
 * and the bytes of the resources. Loading and building fill a fresh pack and move it into place as
 * the last step, so an exception leaves the old contents alone. ReadIndex turns the elements of
 * the index into entries that point into data_, which lies in owned_ or, after LoadFromMemory, in
 * the caller's memory. Compressed resources are inflated only when GetMemoryStream is called.
 */
#include "io/YResourcePack.h"

#include <array>

#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "io/YZLibStream.h"

namespace {

constexpr size_t kMaxResourceSize = 256 << 20;  // a few bytes of compressed data can stand for gigabytes

// In front of the index; the numbers start with their lowest byte.
struct Header {
    static constexpr size_t kSize = 12;
    uint32_t indexSize = 0;
    uint32_t dataSize = 0;

    static Header Read(YStream& stream) {
        std::array<unsigned char, kSize> bytes;
        stream.ReadExactly(bytes.data(), bytes.size());
        const auto number = [&](size_t at) {
            // The top byte is widened first, because as an int a value of 0x80 or more would be
            // shifted into the sign bit. The bytes 10 02 00 00 (hex) give 0x210, which is 528.
            return bytes[at] | bytes[at + 1] << 8 | bytes[at + 2] << 16 | uint32_t{bytes[at + 3]} << 24;
        };
        // The first four bytes are read but not looked at; Write puts zeros there.
        return {number(4), number(8)};
    }
    void Write(YStream& stream) const {
        for (const uint32_t number : {0u, indexSize, dataSize}) {
            for (int shift = 0; shift < 32; shift += 8) {
                const auto byte = static_cast<unsigned char>(number >> shift);
                stream.Write(&byte, 1);
            }
        }
    }
};

// Grows with what is really there, because the size may be damaged.
void AppendBytes(YStream& stream, size_t count, YSharedBuffer& bytes) {
    // A header that promises gigabytes in front of a short stream costs at most one more step of 1
    // MiB before ReadExactly raises.
    constexpr size_t kStep = 1 << 20;
    while (count > 0) {
        const size_t step = std::min(count, kStep);
        bytes.resize(bytes.size() + step);
        stream.ReadExactly(bytes.data() + bytes.size() - step, step);
        count -= step;
    }
}

bool IsResource(const YXMLItem& element) {
    constexpr std::u16string_view kStart = u"resource";
    return YSameName(element.GetName().View().substr(0, kStart.size()), kStart);
}

int64_t GetRequiredNumber(const YXMLItem& element, std::u16string_view name) {
    return element.GetRequiredAttribute(name).ToInt64();
}

}  // namespace

YMemoryStream YResource::GetMemoryStream() const {
    YMemoryStream source(stored);
    if (!isCompressed)
        return source;
    YMemoryStream result;
    YZLibStream inflated(source, YZLibStream::Mode::Decompress);
    char block[1 << 14];
    while (const size_t count = inflated.Read(block, sizeof block)) {
        result.Write(block, count);
        // Checked after each block, so the result passes the limit by at most 16 KiB before this
        // raises.
        if (result.Span().size() > kMaxResourceSize)
            YRaise(YErrorCode::Data, u"The resource \"{0}\" is too large.", id);
    }
    // Writing left the position at the end, but the caller reads from the start.
    result.Seek(0);
    return result;
}

void YResourcePack::LoadFromMemory(std::span<const std::byte> package) {
    YResourcePack loaded;
    loaded.Read(package);
    *this = std::move(loaded);
}

void YResourcePack::LoadFromStream(YStream& stream) {
    YSharedBuffer bytes;
    // The header alone tells how much more belongs to the package. Nothing behind it is asked for,
    // so the stream may go on with other data.
    AppendBytes(stream, Header::kSize, bytes);
    YMemoryStream start{std::span<const std::byte>(bytes)};
    const Header header = Header::Read(start);
    // Widened before adding, since two sizes of 3 GB would wrap around in 32 bits.
    AppendBytes(stream, size_t{header.indexSize} + header.dataSize, bytes);

    YResourcePack loaded;
    // The buffer gets its owner before Read cuts spans out of it, so that they point into memory
    // the pack keeps.
    loaded.owned_ = YSharedBufferRef(std::move(bytes));
    loaded.Read(loaded.owned_.Span());
    *this = std::move(loaded);
}

void YResourcePack::LoadFile(const YString& path) {
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    LoadFromStream(file);
}

void YResourcePack::Read(std::span<const std::byte> package) {
    YMemoryStream stream(package);
    const Header header = Header::Read(stream);
    // Header::Read has raised already if there were fewer than kSize bytes, so this cut stays
    // inside the package.
    const auto rest = package.subspan(Header::kSize);
    // Only too few bytes are an error; what follows the data is ignored.
    if (rest.size() < size_t{header.indexSize} + header.dataSize)
        YStream::RaiseMissingData();
    YMemoryStream index(rest.first(header.indexSize));
    index_.LoadCompressed(index);
    data_ = rest.subspan(header.indexSize, header.dataSize);
    ReadIndex();
}

void YResourcePack::ReadIndex() {
    for (const auto& element : index_.GetOrAddSubItem(u"resources").GetSubItems()) {
        if (!IsResource(*element))
            continue;
        const YString& id = element->GetRequiredAttribute(u"id");
        const int64_t offset = GetRequiredNumber(*element, u"offset");
        const int64_t size = GetRequiredNumber(*element, u"size");
        const auto room = static_cast<int64_t>(data_.size());
        // The size is compared with the room behind the offset, because the sum of two huge
        // numbers could overflow. With 100 bytes of data and offset 90, size 10 passes and size 11
        // raises.
        if (offset < 0 || size < 0 || offset > room || size > room - offset)
            YRaise(YErrorCode::Data, u"The resource \"{0}\" lies outside its package.", id);
        const bool isCompressed = element->GetAttributeInt(u"compressed") != 0;
        const auto stored = data_.subspan(static_cast<size_t>(offset), static_cast<size_t>(size));
        // The entry keeps a pointer to its element, which therefore has to stay in the index as
        // long as the entry is used.
        resources_.Add({id, stored, isCompressed, element.get()});
    }
}

void YResourcePack::Build(const YXMLItem& index, const YString& folder) {
    YResourcePack built;
    built.index_ = index;
    YMemoryStream data;
    for (const auto& element : built.index_.GetOrAddSubItem(u"resources").GetSubItems()) {
        if (!IsResource(*element))
            continue;
        YStdFileStream file(YCombinePath(folder, element->GetRequiredAttribute(u"filename")),
                            YStdFileStream::Mode::Read);
        // Offsets count from the start of the data, not of the package. Two plain files of 10 and
        // 20 bytes get offset 0 with size 10 and offset 10 with size 20.
        const int64_t offset = data.GetPosition();
        if (element->GetAttributeInt(u"compressed") != 0) {
            YZLibStream deflated(data, YZLibStream::Mode::Compress);
            file.CopyTo(deflated);
            // Brings out what the compressor still holds; without it, the size taken below would
            // be too small.
            deflated.Finish();
        } else {
            file.CopyTo(data);
        }
        element->SetAttributeInt(u"offset", offset);
        element->SetAttributeInt(u"size", data.GetPosition() - offset);
        // The file's name serves only for building and doesn't go into the package.
        element->RemoveAttribute(u"filename");
    }
    // The order matters: data_ is a view of owned_, and ReadIndex cuts the resources out of data_
    // by the offsets set above.
    built.owned_ = data.ShareBuffer();
    built.data_ = built.owned_.Span();
    built.ReadIndex();
    *this = std::move(built);
}

void YResourcePack::Save(YStream& stream) const {
    // The index goes to memory first, because the header in front of it needs its size.
    YMemoryStream index;
    index_.Save(index, YXMLLayout::Compact);
    // The header has 32 bits for the size. This raises before a byte has reached the stream.
    if (data_.size() > UINT32_MAX)
        YRaise(YErrorCode::Data, u"The package is too large.");
    const Header header{static_cast<uint32_t>(index.Span().size()), static_cast<uint32_t>(data_.size())};
    header.Write(stream);
    stream.Write(index.Span().data(), index.Span().size());
    stream.Write(data_.data(), data_.size());
}

const YResource* YResourcePack::FindResource(std::u16string_view id) const {
    // Of several entries with the same id, the first one in the index wins.
    const auto found = std::ranges::find_if(resources_, [&](const YResource& r) { return YSameName(r.id, id); });
    return found != resources_.end() ? &*found : nullptr;
}

const YResource& YResourcePack::GetResource(std::u16string_view id) const {
    const YResource* resource = FindResource(id);
    if (!resource)
        YRaise(u"Cannot find requested resource ({0}).", id);
    return *resource;
}
