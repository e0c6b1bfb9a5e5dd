#include "io/YTextReader.h"

namespace {

bool IsUtf16(const YEncoding::Codec* codec) { return codec == &YEncoding::FindCodec(u"utf-16"); }

}  // namespace

YTextReader::YTextReader(YStream& stream, std::u16string_view encoding, size_t blockSize)
    : buffer_(stream, blockSize),
      codec_(&YEncoding::FindCodec(encoding)),
      mayHaveMark_(codec_ == &YEncoding::FindCodec(u"utf-8")) {
    codec_->ReadHeader(stream);
}

bool YTextReader::ReadLine(YString& line) {
    if (mayHaveMark_ && buffer_.Skip("\xFF\xFE"))
        codec_ = &YEncoding::FindCodec(u"utf-16");
    mayHaveMark_ = false;
    return codec_->ReadLine(buffer_, line);
}

void YTextReader::SetDeclaredEncoding(std::u16string_view name) {
    const YEncoding::Codec* declared = &YEncoding::FindCodec(name);
    // The declaration could be read, so the text has one or two bytes for a letter as it had until now.
    if (IsUtf16(declared) == IsUtf16(codec_))
        codec_ = declared;
}
