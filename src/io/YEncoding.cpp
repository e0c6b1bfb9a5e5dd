/*
 * Turns bytes into UTF-16 text and back, with one codec for each encoding that FindCodec knows by
 * name. For reading, a codec hands a small decoder to DecodeText or DecodeLine, which feed it
 * single bytes and see from the place it answers whether a character is complete. A half-read
 * character waits in the decoder, which is made anew for each call, so the codecs themselves never
 * change.
 */
#include "io/YEncoding.h"

#include <algorithm>
#include <vector>

#include "core/YException.h"
#include "core/YUtf.h"

namespace {

struct CodePage {
    // Places without a name are null, which HasName skips.
    const char16_t* names[6];  // the first one is its own
    char16_t characters[128];  // of the bytes 0x80 to 0xFF; U+FFFD where there is none
};
constexpr CodePage kCodePages[] = {
#include "io/YCodePages.inc"
};

// Decoders take one byte after the other, write the characters it completes (up to two) and answer the place behind
// them, as YUtf8Decoder does.
struct AsciiDecoder {
    // Bytes from 0x80 up keep their value in the low half of the character: 0xE9 becomes U+FFE9.
    // AsciiCodec::Write cuts the upper half off and has 0xE9 again.
    char16_t* Take(unsigned char byte, char16_t* out) {
        *out = static_cast<char16_t>(byte < 0x80 ? byte : 0xFF00 + byte);
        return out + 1;
    }
};

struct CodePageDecoder {
    const CodePage& page;

    char16_t* Take(unsigned char byte, char16_t* out) {
        *out = byte < 0x80 ? byte : page.characters[byte - 0x80];
        return out + 1;
    }
};

struct Utf16Decoder {
    // The first byte of a pair, or -1 when none waits. Zero can't stand for that, as it is a byte
    // like the others.
    int low = -1;

    char16_t* Take(unsigned char byte, char16_t* out) {
        // The unmoved place tells the caller that no character is complete yet. Of the bytes AC 20
        // the first is kept, and the second gives 0xAC | 0x20 << 8 = U+20AC.
        if (low < 0) {
            low = byte;
            return out;
        }
        *out = static_cast<char16_t>(low | byte << 8);
        low = -1;
        return out + 1;
    }
};

// What the codecs share: only the decoder differs.
template <class Decoder>
YString DecodeText(Decoder decoder, std::string_view bytes) {
    // One character for each byte is room enough: two bytes of UTF-16 give one character, four
    // bytes of UTF-8 a pair.
    std::u16string text(bytes.size(), u'\0');
    char16_t* out = text.data();
    for (char byte : bytes) {
        char16_t* next = decoder.Take(static_cast<unsigned char>(byte), out);
        // The text is filled with zeros, so *out is also 0 while a character is still incomplete.
        // Without the look at `next` the first half of a character would end the text.
        if (next != out && *out == 0)
            break;
        out = next;
    }
    return YString({text.data(), out});
}

template <class Decoder>
bool DecodeLine(Decoder decoder, YReadBuffer& buffer, YString& line) {
    line.Clear();
    char16_t characters[256];
    char16_t* out = characters;
    for (int byte; (byte = buffer.Take()) >= 0;) {
        char16_t* next = decoder.Take(static_cast<unsigned char>(byte), out);
        // Either the character is incomplete or it is a carriage return, whose place the next one
        // overwrites because `out` stays.
        if (next == out || *out == u'\r')
            continue;
        // The end mark is taken from the buffer but not added to the line. An empty line answers
        // true here, which tells it from the end of the data.
        if (*out == u'\n' || *out == 0) {
            line.Append({characters, out});
            return true;
        }
        out = next;
        // A decoder may write two characters at once, so two places must be free before each call.
        // With 255 of the 256 filled only one would be left.
        if (out >= std::end(characters) - 1) {
            line.Append({characters, out});
            out = characters;
        }
    }
    line.Append({characters, out});
    // A last line without a line feed still counts if it has any characters.
    return !line.IsEmpty();
}

class AsciiCodec : public YEncoding::Codec {
public:
    YString GetName() const override { return u"ascii"; }
    YString Decode(std::string_view bytes) const override { return DecodeText(AsciiDecoder(), bytes); }
    std::string Encode(std::u16string_view text) const override { return YString(text).ToAscii(); }
    bool ReadLine(YReadBuffer& buffer, YString& line) const override {
        return DecodeLine(AsciiDecoder(), buffer, line);
    }
    // Bytes that were read as ASCII go out as they came in, so accents stay here.
    void Write(YWriteBuffer& buffer, std::u16string_view text) const override {
        buffer.Write(std::string(text.begin(), text.end()));
    }
};

class Utf8Codec : public YEncoding::Codec {
public:
    YString GetName() const override { return u"utf8"; }
    YString Decode(std::string_view bytes) const override { return DecodeText(YUtf8Decoder(), bytes); }
    std::string Encode(std::u16string_view text) const override { return YUtf8FromUtf16(text); }
    bool ReadLine(YReadBuffer& buffer, YString& line) const override {
        return DecodeLine(YUtf8Decoder(), buffer, line);
    }
};

class Utf16Codec : public YEncoding::Codec {
public:
    YString GetName() const override { return u"utf16"; }
    YString Decode(std::string_view bytes) const override { return DecodeText(Utf16Decoder(), bytes); }
    std::string Encode(std::u16string_view text) const override {
        std::string bytes;
        bytes.reserve(2 * text.size());
        // The low byte goes first, whatever the order of the machine: U+20AC becomes AC 20.
        for (char16_t character : text) {
            bytes += static_cast<char>(character);
            bytes += static_cast<char>(character >> 8);
        }
        return bytes;
    }
    // Has to be called before the text is read, as the decoder doesn't know the mark and would
    // answer it as the character U+FEFF.
    void ReadHeader(YStream& stream) const override {
        char mark[2];
        stream.ReadExactly(mark, 2);
        if (std::string_view(mark, 2) != "\xFF\xFE")
            YRaise(u"Invalid UTF8 header.");
    }
    void WriteHeader(YStream& stream) const override { stream.Write("\xFF\xFE", 2); }
    bool ReadLine(YReadBuffer& buffer, YString& line) const override {
        return DecodeLine(Utf16Decoder(), buffer, line);
    }
};

class TableCodec : public YEncoding::Codec {
public:
    explicit TableCodec(const CodePage& page) : page_(page) {}

    YString GetName() const override { return YString(std::u16string_view(page_.names[0])); }
    YString Decode(std::string_view bytes) const override { return DecodeText(CodePageDecoder{page_}, bytes); }
    std::string Encode(std::u16string_view text) const override {
        std::string bytes;
        bytes.reserve(text.size());
        for (char16_t character : text) {
            // The place in the table gives the byte: a character found at 0x69 is written as 0x80
            // + 0x69 = 0xE9. Below 0x80 the character is its own byte, and one that is in neither
            // half is left out.
            const char16_t* found = std::ranges::find(page_.characters, character);
            if (character < 0x80)
                bytes += static_cast<char>(character);
            else if (found != std::end(page_.characters))
                bytes += static_cast<char>(0x80 + (found - page_.characters));
        }
        return bytes;
    }
    bool ReadLine(YReadBuffer& buffer, YString& line) const override {
        return DecodeLine(CodePageDecoder{page_}, buffer, line);
    }

private:
    const CodePage& page_;
};

bool HasName(const CodePage& page, std::u16string_view name) {
    return std::ranges::any_of(page.names, [&](const char16_t* own) { return own && YSameName(own, name); });
}

}  // namespace

void YEncoding::Codec::WriteLine(YWriteBuffer& buffer, std::u16string_view text) const {
    Write(buffer, text);
    // The line feed takes the way of the text, so that UTF-16 gets two bytes for it.
    Write(buffer, u"\n");
}

const YEncoding::Codec& YEncoding::FindCodec(std::u16string_view name) {
    static const AsciiCodec ascii;
    static const Utf8Codec utf8;
    static const Utf16Codec utf16;
    // Built once, in the order of kCodePages, so that the index of a page is also that of its
    // codec. The vector must not change later, since callers keep references into it.
    static const std::vector<TableCodec> tables(std::begin(kCodePages), std::end(kCodePages));

    if (name.empty())
        return ascii;
    if (YSameName(name, u"utf8") || YSameName(name, u"utf-8"))
        return utf8;
    if (YSameName(name, u"utf16") || YSameName(name, u"utf-16"))
        return utf16;
    const auto* page = std::ranges::find_if(kCodePages, [&](const CodePage& each) { return HasName(each, name); });
    if (page == std::end(kCodePages))
        YRaise(u"No codec found for encoding {0}.", YString(name));
    return tables[page - kCodePages];
}
