/*
 * Turns stored bytes back into a tree or into binary content. Input is first gathered in memory
 * under a size limit, unpacked or decoded from hexadecimal digits where needed, and turned from
 * marked UTF-16 into UTF-8. A YXMLTreeBuilder then fills a separate root, which is moved over the
 * target only once an element was read. Parse lets a fault in the mark-up reach the caller,
 * whereas LoadRemains keeps what was built before it.
 */
#include <algorithm>

#include "io/YEncoding.h"
#include "io/YHexaStream.h"
#include "io/YMemoryStream.h"
#include "io/YStdFileStream.h"
#include "io/YXMLTreeBuilder.h"
#include "io/YZLibStream.h"

namespace {

constexpr size_t kBlockSize = 1 << 16;

// The limit is checked after each block, so the string outgrows it by one block at most. On an
// unpacking stream it counts the unpacked bytes, and unpacking stops as soon as they are too many.
std::string ReadAll(YStream& stream, size_t maxSize = YXMLItem::kMaxSize) {
    std::string bytes;
    const auto block = std::make_unique_for_overwrite<char[]>(kBlockSize);
    while (const size_t count = stream.Read(block.get(), kBlockSize)) {
        bytes.append(block.get(), count);
        if (bytes.size() > maxSize)
            YRaise(YErrorCode::Data, u"The document is too large.");
    }
    return bytes;
}

// The bytes that an item's text stands for.
std::string DecodeBinary(const YString& text, bool compressed) {
    const std::string digits = text.ToUtf8();
    YMemoryStream source(std::as_bytes(std::span(digits)));
    YHexaStream binary(source);
    if (!compressed)
        return ReadAll(binary);
    YZLibStream inflated(binary, YZLibStream::Mode::Decompress);
    return ReadAll(inflated);
}

// The header of a zlib stream. Mark-up, blanks and byte order marks all begin differently.
bool IsCompressed(std::string_view bytes) {
    if (bytes.size() < 2)
        return false;
    const int method = static_cast<unsigned char>(bytes[0]);
    const int flags = static_cast<unsigned char>(bytes[1]);
    // The low four bits of the first byte name the method, 8 for deflate, and both bytes as one
    // big-endian number must divide by 31. For 0x78 0x9C that is 120 * 256 + 156 = 30876 = 31 *
    // 996. A '<' is 0x3C and fails at once, with 12 in its low bits.
    return (method & 15) == 8 && (method * 256 + flags) % 31 == 0;
}

[[noreturn]] void RaiseNoElements() { YRaise(YErrorCode::Data, u"The XML does not contain any elements."); }

// Bytes without the mark pass through unchanged; another encoding is left to the declaration,
// which the tree builder handles.
std::string DecodeMarked(std::string bytes) {
    constexpr std::string_view kUtf16Mark = "\xFF\xFE";
    if (!bytes.starts_with(kUtf16Mark))
        return bytes;
    return YEncoding::FindCodec(u"utf-16").Decode(bytes.substr(kUtf16Mark.size())).ToUtf8();
}

// False when there is no mark-up at all.
bool Parse(std::string bytes, YXMLItem& item) {
    // A root of its own keeps the target intact when the parser raises or finds no mark-up.
    YXMLItem root;
    YXMLTreeBuilder builder(root);
    if (!builder.Parse(DecodeMarked(std::move(bytes))))
        return false;
    if (!builder.HasElement())
        RaiseNoElements();
    item = std::move(root);
    return true;
}

}  // namespace

bool YXMLItem::Load(YStream& stream) { return Parse(ReadAll(stream), *this); }

void YXMLItem::LoadFile(const YString& path) {
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    Load(file);
}

bool YXMLItem::LoadRemains(YStream& stream) {
    const std::string bytes = DecodeMarked(ReadAll(stream));
    // An empty document has lost nothing, so it counts as complete, and the item keeps its
    // content.
    if (bytes.empty())
        return true;
    YXMLItem root;
    YXMLTreeBuilder builder(root);
    try {
        builder.Parse(bytes);
    } catch (const YException&) {
        // What came before the fault stands in the tree.
    }
    if (builder.HasElement())
        *this = std::move(root);
    // The builder answers from its own counters, so it doesn't matter that root may have been
    // moved away.
    return builder.IsComplete();
}

void YXMLItem::LoadCompressed(YStream& stream, size_t maxSize) {
    std::string bytes = ReadAll(stream, maxSize);
    if (IsCompressed(bytes)) {
        YMemoryStream compressed(std::as_bytes(std::span(bytes)));
        YZLibStream inflated(compressed, YZLibStream::Mode::Decompress);
        // The limit holds for the packed and the unpacked bytes separately. The packed ones are
        // replaced only after ReadAll has returned, as the streams still read from them until
        // then.
        bytes = ReadAll(inflated, maxSize);
    }
    if (!Parse(std::move(bytes), *this))
        RaiseNoElements();
}

void YXMLItem::ReadBinary(std::span<std::byte> bytes, bool compressed) const {
    const std::string content = DecodeBinary(text_, compressed);
    // Too short a content raises before the first byte is copied; from a longer one, only the
    // beginning is taken.
    if (content.size() < bytes.size())
        YRaise(YErrorCode::Data, u"Value doesn't have correct format.");
    std::copy_n(reinterpret_cast<const std::byte*>(content.data()), bytes.size(), bytes.begin());
}

void YXMLItem::ReadBinaryStream(YStream& stream, bool compressed) const {
    const std::string content = DecodeBinary(text_, compressed);
    const int64_t start = stream.GetPosition();
    stream.Write(content.data(), content.size());
    stream.Seek(start);
}

void YXMLItem::LoadEmbeddedDocument(YXMLItem& document, bool compressed) const {
    if (!Parse(DecodeBinary(text_, compressed), document))
        RaiseNoElements();
}
