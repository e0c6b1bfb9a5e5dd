/*
 * Compares the codecs with Python's and with texts written out by hand. For the code pages, one
 * run of Python decodes the upper 128 bytes with each codec, the known differences are patched
 * into its answer, and then each byte is decoded and encoded again. The other tests cover the
 * look-up by name, characters of several bytes, and text that an encoding has no room for. The
 * code page test needs python3 on the path.
 */
#include "io/YEncoding.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <memory>

#include "core/YException.h"
#include "core/YUtf.h"

using namespace std::string_literals;

namespace {

// What Python makes of the bytes 0x80 to 0xFF, one line for each of its codecs.
std::vector<std::u16string> ReadUpperHalves(const std::vector<std::string>& pythonCodecs) {
    // The codecs go to the shell as bare words, so their names must hold nothing that it treats
    // specially. A byte without a character comes back as U+FFFD because of 'replace'.
    std::string command =
        "python3 -c \"import sys\n"
        "for codec in sys.argv[1:]:\n"
        "    text = bytes(range(128, 256)).decode(codec, 'replace')\n"
        "    sys.stdout.buffer.write(text.encode() + b'\\n')\"";
    for (const std::string& codec : pythonCodecs)
        command += " " + codec;
    const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(command.c_str(), "r"), pclose);

    std::vector<std::u16string> halves;
    // A line has 128 characters of at most three bytes in UTF-8 and a line feed, 385 bytes in all,
    // so it is never read in two pieces.
    char line[1024];
    while (std::fgets(line, sizeof line, output.get())) {
        halves.push_back(YUtf16FromUtf8(line));
        halves.back().pop_back();
    }
    return halves;
}

// Bytes that have another character, or none, in the edition of a standard that we read.
struct OtherEdition {
    // Both ends belong to the range, and the character 0xFFFD says that the bytes have none.
    int firstByte;
    int lastByte;
    char16_t character;
};

struct Page {
    YString name;
    std::string pythonCodec;
    std::vector<OtherEdition> others = {};
};

}  // namespace

TEST(Encoding, ReadsAndWritesCodePages) {
    const Page pages[] = {
        {u"KOI8-R", "koi8_r"},
        {u"koi8-ru", "koi8_u"},
        {u"latin2", "iso8859_2"},
        {u"latin3", "iso8859_3"},
        {u"latin4", "iso8859_4"},
        {u"cyrillic", "iso8859_5"},
        {u"arabic", "iso8859_6"},
        {u"greek", "iso8859_7", {{0xA4, 0xA5, 0xFFFD}, {0xAA, 0xAA, 0xFFFD}}},
        {u"hebrew", "iso8859_8", {{0xAF, 0xAF, 0x203E}, {0xFD, 0xFE, 0xFFFD}}},
        {u"latin5", "iso8859_9"},
        {u"latin6", "iso8859_10"},
        {u"iso-8859-13", "iso8859_13"},
        {u"latin8", "iso8859_14"},
        {u"latin10", "iso8859_16"},
        {u"cp850", "cp850"},
        {u"cp874", "cp874"},
        {u"cp866", "cp866"},
        {u"cp1250", "cp1250"},
        {u"cp1251", "cp1251"},
        {u"iso-8859-1", "cp1252"},
        {u"cp1253", "cp1253"},
        {u"cp1254", "cp1254"},
        {u"cp1255", "cp1255"},
        {u"cp1256", "cp1256"},
        {u"cp1257", "cp1257"},
        {u"cp1258", "cp1258"},
        {u"apple roman", "mac_roman"},
        {u"hp-roman8", "hp_roman8", {{0x80, 0x9F, 0xFFFD}}},
    };
    std::vector<std::string> pythonCodecs;
    for (const Page& page : pages)
        pythonCodecs.push_back(page.pythonCodec);
    std::vector<std::u16string> halves = ReadUpperHalves(pythonCodecs);
    // A codec that Python doesn't know ends its script early. The loop below would then read
    // behind the last line, as it pairs pages and lines by their index.
    ASSERT_EQ(halves.size(), std::size(pages));

    for (size_t i = 0; i < std::size(pages); i++) {
        // For "greek", the bytes 0xA4 and 0xA5 set the places 0x24 and 0x25 of its half to U+FFFD.
        for (const OtherEdition& other : pages[i].others)
            for (int byte = other.firstByte; byte <= other.lastByte; byte++)
                halves[i][byte - 0x80] = other.character;

        const YEncoding::Codec& codec = YEncoding::FindCodec(pages[i].name);
        for (int byte = 0x80; byte < 0x100; byte++) {
            const std::string bytes = {'a', static_cast<char>(byte)};
            const YString text = codec.Decode(bytes);
            EXPECT_EQ(text, std::u16string({u'a', halves[i][byte - 0x80]})) << pages[i].name << " " << byte;
            // U+FFFD stands for any byte without a character, so there is no way back from it.
            if (text[1] != 0xFFFD) {
                EXPECT_EQ(codec.Encode(text), bytes) << pages[i].name;
            }
        }
    }
}

TEST(Encoding, IsFoundByAnyOfItsNames) {
    struct {
        YString name, ownName;
    } cases[] = {{u"", u"ascii"},
                 {u"UTF-8", u"utf8"},
                 {u"utf16", u"utf16"},
                 {u"koi8-r", u"KOI8-R"},
                 {u"iso-8859-1", u"windows-1252"},
                 {u"ISO-8859-10:1992", u"ISO-8859-10"}};
    for (const auto& [name, ownName] : cases)
        EXPECT_EQ(YEncoding::FindCodec(name).GetName(), ownName);
    // A codec's own name need not be one to ask for: "ascii" is what a codec above calls itself,
    // yet looking it up throws.
    for (const YString& name : {YString(u"ascii"), YString(u"latin1"), YString(u"utf_8")})
        EXPECT_THROW(YEncoding::FindCodec(name), YException) << name;
}

TEST(Encoding, ConvertsWholeTexts) {
    struct {
        YString encoding;
        std::string bytes;
        YString text;
    } cases[] = {
        {u"utf-8", "\xC3\xA9\xF0\x9F\x98\x80z", u"\u00E9\U0001F600z"},
        {u"utf-16", "A\0\x41\x01\x3D\xD8\x00\xDE"s, u"A\u0141\U0001F600"},
        {u"windows-1252", "\x80 1\r\n", u"\u20AC 1\r\n"},
    };
    for (const auto& [encoding, bytes, text] : cases) {
        const YEncoding::Codec& codec = YEncoding::FindCodec(encoding);
        EXPECT_EQ(codec.Decode(bytes), text) << encoding;
        // Decoding ends at the first zero character. In UTF-16 that takes two zero bytes, so the
        // single one in "A\0" ends nothing.
        EXPECT_EQ(codec.Decode(bytes + "\0\0zz"s), text) << encoding << " goes on behind the end of the text";
        EXPECT_EQ(codec.Encode(text), bytes) << encoding;
    }
}

TEST(Encoding, LeavesOutOrSimplifiesWhatItCannotWrite) {
    // U+0100 has no byte in this code page and is left out, without an error or a substitute.
    EXPECT_EQ(YEncoding::FindCodec(u"windows-1252").Encode(u"a\u0100b"), "ab");
    EXPECT_EQ(YEncoding::FindCodec(u"").Encode(u"na\u00EFve"), "naive");
    // The byte isn't lost as U+FFFD but lands at 0xFF00 + 0xE9.
    EXPECT_EQ(YEncoding::FindCodec(u"").Decode("\xE9"), u"\uFFE9");
}
