#include "io/YDocumentEncoding.h"
#include "io/YMemoryStream.h"
#include "io/YStdFileStream.h"
#include "io/YXMLTreeBuilder.h"
#include "io/YZLibStream.h"

namespace {

constexpr size_t kMaxSize = 256 << 20;  // a few bytes of compressed data can stand for gigabytes

std::string ReadAll(YStream& stream) {
    std::string bytes;
    for (size_t size = 0;;) {
        if (size > kMaxSize)
            YRaise(YErrorCode::Data, u"The document is too large.");
        bytes.resize(std::max<size_t>(size * 2, 1 << 16));
        const size_t count = stream.Read(bytes.data() + size, bytes.size() - size);
        size += count;
        if (count == 0) {
            bytes.resize(size);
            return bytes;
        }
    }
}

// The header of a zlib stream. Mark-up, blanks and byte order marks all begin differently.
bool IsCompressed(std::string_view bytes) {
    if (bytes.size() < 2)
        return false;
    const int method = static_cast<unsigned char>(bytes[0]);
    const int flags = static_cast<unsigned char>(bytes[1]);
    return (method & 15) == 8 && (method * 256 + flags) % 31 == 0;
}

// False when there is no mark-up at all.
bool Parse(std::string bytes, YXMLItem& item) {
    const std::string utf8 = YDecodeDocumentStart(std::move(bytes));
    YXMLItem root;
    YXMLTreeBuilder builder(root);
    if (!builder.Parse(utf8))
        return false;
    if (!builder.HasElement())
        YRaise(YErrorCode::Data, u"The XML does not contain any elements.");
    item = std::move(root);
    return true;
}

}  // namespace

bool YXMLItem::Load(YStream& stream) { return Parse(ReadAll(stream), *this); }

void YXMLItem::LoadFile(const YString& path) {
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    Load(file);
}

void YXMLItem::LoadCompressed(YStream& stream) {
    std::string bytes = ReadAll(stream);
    if (IsCompressed(bytes)) {
        YMemoryStream compressed(std::as_bytes(std::span(bytes)));
        YZLibStream inflated(compressed, YZLibStream::Mode::Decompress);
        bytes = ReadAll(inflated);
    }
    if (!Parse(std::move(bytes), *this))
        YRaise(YErrorCode::Data, u"The XML does not contain any elements.");
}
