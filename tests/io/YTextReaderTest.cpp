/*
 * Decodes short byte strings held in memory and compares the lines that come out, turned into
 * UTF-8, with the expected ones. Each table row gets a fresh stream and reader for each pass,
 * because reading moves through both. The encoding is given at construction or declared once the
 * first line has been read, and a byte order mark in the text outweighs such a declaration.
 */
#include "io/YTextReader.h"

#include <gmock/gmock.h>

#include "core/YException.h"
#include "io/YMemoryStream.h"

using namespace std::string_literals;
using testing::ElementsAre;

namespace {

YMemoryStream StreamOf(const std::string& bytes) { return YMemoryStream(std::as_bytes(std::span(bytes))); }

std::vector<std::string> RemainingLines(YTextReader& reader) {
    std::vector<std::string> lines;
    for (YString line; reader.ReadLine(line);)
        lines.push_back(line.ToUtf8());
    return lines;
}

}  // namespace

TEST(TextReader, ReadsLinesInAnyEncodingAndBlockSize) {
    const std::string longLine(700, 'x');
    struct {
        YString encoding;
        // Rows with zero bytes need the s suffix, since a plain literal would end at the first
        // zero. In the UTF-16 row \x0A\x01 is one letter and no line break, and the odd z at the
        // end gives no line.
        std::string bytes;
        std::vector<std::string> lines;
    } cases[] = {
        {u"utf-8", "", {}},
        {u"utf-8", "one\r\n\ntwo\n", {"one", "", "two"}},
        {u"utf-8", "one\0two"s, {"one", "two"}},
        {u"utf-8", longLine + "\xC3\xA9" + longLine + "\nz", {longLine + "\xC3\xA9" + longLine, "z"}},
        {u"utf-16", "\xFF\xFE?\0\n\0\x0A\x01\r\0\n\0z"s, {"?", "\xC4\x8A"}},
        {u"koi8-r", "\xC1\n\xC2", {"\xD0\xB0", "\xD0\xB1"}},
    };
    for (const auto& [encoding, bytes, lines] : cases) {
        // Small blocks split characters and \r\n pairs, while the line of 1402 bytes is longer
        // than even the largest block.
        for (size_t blockSize : {1, 2, 3, 1024}) {
            YMemoryStream stream = StreamOf(bytes);
            YTextReader reader(stream, encoding, blockSize);
            EXPECT_EQ(RemainingLines(reader), lines) << encoding << ", blocks of " << blockSize;
        }
    }
}

TEST(TextReader, FollowsWhatTheTextSaysOfItself) {
    struct {
        std::string bytes;
        YString declared;
        std::string secondLine;
    } cases[] = {
        {"?\n\x80", u"windows-1252", "\xE2\x82\xAC"},
        {"\xFF\xFE?\0\n\0\xAC\x20"s, u"utf-16", "\xE2\x82\xAC"},
        // Stored by a program that converted the text, but not what it says.
        {"\xFF\xFE?\0\n\0\xAC\x20"s, u"utf-8", "\xE2\x82\xAC"},
        {"?\n\xE2\x82\xAC", u"utf-16", "\xE2\x82\xAC"},
    };
    for (const auto& [bytes, declared, secondLine] : cases) {
        YMemoryStream stream = StreamOf(bytes);
        YTextReader reader(stream);
        YString line;
        EXPECT_TRUE(reader.ReadLine(line));
        EXPECT_EQ(line, u"?");
        // The very next line must follow the declaration, except where the mark or the unmarked
        // first line contradicts it, as in the last two rows.
        reader.SetDeclaredEncoding(declared);
        EXPECT_THAT(RemainingLines(reader), ElementsAre(secondLine)) << declared;
    }
}

TEST(TextReader, RefusesUtf16WithoutItsMark) {
    // An empty text, half a mark, and a mark in big-endian order.
    for (const std::string& bytes : {""s, "\xFF"s, "\xFE\xFF\0A"s}) {
        YMemoryStream stream = StreamOf(bytes);
        EXPECT_THROW(YTextReader(stream, u"utf-16"), YException);
    }
}
