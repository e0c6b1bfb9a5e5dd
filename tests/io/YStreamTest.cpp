/*
 * Tests the stream base class and the memory, hexadecimal and zlib streams built on it. The last
 * two wrap another stream, so data is written through them into memory, the position is set back,
 * and it is read again and compared. Small helpers turn byte strings into streams and back, and
 * exceptions into messages that can be compared.
 */
#include <gtest/gtest.h>

#include "core/YException.h"
#include "io/YHexaStream.h"
#include "io/YMemoryStream.h"
#include "io/YZLibStream.h"

namespace {

// Goes back to the start, as writing leaves the position at the end and a read would find nothing.
YMemoryStream StreamOf(std::string_view bytes) {
    YMemoryStream stream;
    stream.Write(bytes.data(), bytes.size());
    stream.Seek(0);
    return stream;
}

std::string BytesOf(const YMemoryStream& stream) {
    return {reinterpret_cast<const char*>(stream.Span().data()), stream.Span().size()};
}

// Copies from the present position on, so tests can also use it after a seek or a partial read.
std::string ReadRest(YStream& stream) {
    YMemoryStream copy;
    stream.CopyTo(copy);
    return BytesOf(copy);
}

// Only a YException counts; anything else passes through and fails the test.
template <class Action>
YString FailureOf(Action action) {
    try {
        action();
    } catch (const YException& failure) {
        return failure.GetMessage();
    }
    return u"no failure";
}

// Makes the same letters from a to t on each run. The unsigned state wraps at 32 bits by
// definition, and its upper half is used because the low bits of such a generator repeat quickly.
std::string NoisyText(size_t size) {  // compresses a little
    std::string text(size, ' ');
    uint32_t state = 1;
    for (char& c : text)
        c = static_cast<char>('a' + ((state = state * 214013 + 2531011) >> 16) % 20);
    return text;
}

}  // namespace

TEST(Stream, SaysWhatItDoesNotOffer) {
    YStream stream;
    std::string line;
    EXPECT_EQ(FailureOf([&] { stream.ReadLine(line); }), u"Service \"read from stream\" is not implemented.");
    EXPECT_EQ(FailureOf([&] { stream.WriteLine(u"a"); }), u"Service \"write to stream\" is not implemented.");
    EXPECT_EQ(FailureOf([&] { stream.Seek(-1, YSeekOrigin::Current); }),
              u"Service \"backward seek in a stream\" is not implemented.");
}

TEST(Stream, ReadsLines) {
    // A zero byte ends a line just like a line break, and a line break at the very end doesn't add
    // an empty line. A single "\r" gives no line at all.
    const struct {
        std::string_view bytes;
        std::vector<std::u16string> lines;
    } cases[] = {
        {"ab\r\ncd", {u"ab", u"cd"}},
        {"\r", {}},
        {"\n\nx\n", {u"", u"", u"x"}},
        {std::string_view("a\0b", 3), {u"a", u"b"}},
        {"Gr\xC3\xB6\xC3\x9F\x65\n", {u"Größe"}},
    };
    for (const auto& [bytes, expected] : cases) {
        YMemoryStream stream = StreamOf(bytes);
        std::vector<std::u16string> lines;
        for (YString line; stream.ReadStringLine(line);)
            lines.emplace_back(line.View());
        EXPECT_EQ(lines, expected) << bytes;
    }
    YMemoryStream empty;
    EXPECT_EQ(FailureOf([&] { empty.ReadRequiredLine(); }), u"Could not load a line from stream.");
}

TEST(Stream, ConvertsToTextAndHexadecimalDigits) {
    YMemoryStream stream = StreamOf(std::string_view("A\0\r\xC3\xA9", 5));
    // As text, the zero byte and the "\r" together leave one line break. The hexadecimal form
    // keeps all five bytes, and gets them although the stream has just been read.
    EXPECT_EQ(stream.ReadAllAsText(false), u"A\né");
    EXPECT_EQ(stream.ReadAllAsHex(true), u"41000DC3A9");
    YMemoryStream copy;
    // Small and capital digits may be mixed, and the single F at the end is dropped because it
    // makes no whole byte.
    copy.WriteHexText(u"41000dC3A9F");
    EXPECT_EQ(BytesOf(copy), BytesOf(stream));
    EXPECT_THROW(copy.WriteHexText(u"0g"), YException);
}

TEST(MemoryStream, KeepsItsPositionInsideTheData) {
    // A target outside the data is moved to the nearest end: 5 - 20 gives 0, and 0 + 100 gives 10.
    // The two extreme offsets check that this also holds where a plain sum would overflow or lie
    // far out of range.
    const struct {
        int64_t start, offset;
        YSeekOrigin origin;
        int64_t position;
    } cases[] = {{0, -5, YSeekOrigin::Start, 0},     {0, 100, YSeekOrigin::Start, 10},
                 {5, -20, YSeekOrigin::Current, 0},  {5, 2, YSeekOrigin::Current, 7},
                 {0, 4, YSeekOrigin::End, 10},       {5, INT64_MAX, YSeekOrigin::Current, 10},
                 {5, INT64_MIN, YSeekOrigin::End, 0}};
    YMemoryStream stream = StreamOf("0123456789");
    for (const auto& [start, offset, origin, position] : cases) {
        stream.Seek(start);
        stream.Seek(offset, origin);
        EXPECT_EQ(stream.GetPosition(), position) << start << " " << offset;
    }
}

TEST(MemoryStream, OverwritesAndGrows) {
    YMemoryStream stream = StreamOf("abc");
    stream.Seek(1);
    // Overwrites "bc" and grows by three bytes. Cutting at 2 then leaves "a1", to which the
    // padding adds zeros.
    stream.Write("12345", 5);
    EXPECT_EQ(BytesOf(stream), "a12345");
    stream.Seek(2);
    stream.Truncate();
    stream.WritePadding(2);
    EXPECT_EQ(BytesOf(stream), std::string("a1\0\0", 4));
}

TEST(MemoryStream, WritingLeavesSharedAndBorrowedBytesAlone) {
    YMemoryStream stream = StreamOf("state");
    const YSharedBufferRef shared = stream.ShareBuffer();
    // The stream must take a copy of its own before it writes, as the buffer is now shared. The
    // same goes for the second stream made from it.
    stream.Write("XX", 2);
    YMemoryStream second(shared);
    second.Write("YY", 2);
    EXPECT_EQ(shared.Text(), "state");
    EXPECT_EQ(BytesOf(second), "YYate");
    const std::byte bytes[3] = {};
    YMemoryStream borrowing{std::span(bytes)};
    // The array is const, so the write has to go to a copy. It replaces the first of three bytes,
    // which leaves the size at 3.
    borrowing.Write("Z", 1);
    EXPECT_EQ(bytes[0], std::byte{0});
    EXPECT_EQ(borrowing.GetSize(), 3);
}

TEST(HexaStream, ReadsBackWhatItWrote) {
    const std::string bytes = NoisyText(5000) + std::string("\x00\x7F\xFF", 3);
    YMemoryStream digits;
    YHexaStream hexa(digits);
    hexa.Write(bytes.data(), bytes.size());
    EXPECT_TRUE(BytesOf(digits).ends_with("007FFF"));
    // Reading must stop at the last whole byte and ignore the digit left over.
    digits.Write("5", 1);  // half a byte
    hexa.Seek(0);
    EXPECT_EQ(ReadRest(hexa), bytes);
}

TEST(ZLibStream, ReadsBackWhatItWrote) {
    // Besides nothing and a single byte, the sizes lie at and around multiples of 4096, where an
    // error at the edge of a buffer would show.
    for (size_t size : {0, 1, 4095, 4096, 8192, 100000}) {
        const std::string bytes = NoisyText(size);
        YMemoryStream compressed;
        YZLibStream writer(compressed, YZLibStream::Mode::Compress);
        writer.Write(bytes.data(), size / 2);
        writer.Write(bytes.data() + size / 2, size - size / 2);
        // Close refuses as long as Finish hasn't written the end of the data, but the writer stays
        // usable, so both can follow in the right order.
        EXPECT_THROW(writer.Close(), YException) << "the end is missing";
        writer.Finish();
        writer.Close();
        // These two bytes are the zlib header for the strongest compression.
        EXPECT_TRUE(BytesOf(compressed).starts_with("\x78\xDA"));
        compressed.Seek(0);
        YZLibStream reader(compressed, YZLibStream::Mode::Decompress);
        EXPECT_EQ(ReadRest(reader), bytes) << size;
        EXPECT_EQ(reader.GetPosition(), static_cast<int64_t>(size));
        char more;
        EXPECT_EQ(reader.Read(&more, 1), 0u);
    }
}

TEST(ZLibStream, SkipsForwardOnly) {
    const std::string bytes = NoisyText(3000);
    YMemoryStream compressed;
    YZLibStream writer(compressed, YZLibStream::Mode::Compress);
    writer.Write(bytes.data(), bytes.size());
    writer.Finish();
    compressed.Seek(0);
    YZLibStream reader(compressed, YZLibStream::Mode::Decompress);
    // Skipping forward means decompressing 2900 bytes and dropping them. Going back throws, and
    // must leave the position where it was for the read below.
    reader.Seek(2900);
    EXPECT_THROW(reader.Seek(0), YException);
    EXPECT_EQ(ReadRest(reader), bytes.substr(2900));
}

TEST(ZLibStream, RefusesDamagedData) {
    const std::string bytes = NoisyText(20000);
    YMemoryStream whole;
    YZLibStream writer(whole, YZLibStream::Mode::Compress);
    writer.Write(bytes.data(), bytes.size());
    writer.Finish();
    std::string flipped = BytesOf(whole);
    // One changed bit in the middle must be noticed too, at the latest by the checksum that ends
    // zlib data. The case that lacks just the last byte cuts into that checksum.
    flipped[5000] ^= 0x10;
    const std::string damaged[] = {"",
                                   "no zlib",
                                   BytesOf(whole).substr(0, 9000),
                                   BytesOf(whole).substr(0, whole.Span().size() - 1),
                                   flipped,
                                   std::string("\x78\xBB\x01\x02\x03\x04", 6)};  // asks for a dictionary
    for (const std::string& data : damaged) {
        YMemoryStream source = StreamOf(data);
        // Creating the reader doesn't fail, not even on an empty source; the error comes with the
        // first reads.
        YZLibStream reader(source, YZLibStream::Mode::Decompress);
        EXPECT_EQ(FailureOf([&] { ReadRest(reader); }), u"Source compressed stream has invalid content.")
            << data.size();
    }
}
