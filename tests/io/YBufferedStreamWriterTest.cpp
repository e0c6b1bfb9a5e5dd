/*
 * Checks that a buffered writer encodes its text, hands it on in blocks of 1024 bytes, and passes
 * on the rest, or the error of a full stream, when it is closed.
 */
#include "io/YBufferedStreamWriter.h"

#include <gmock/gmock.h>

#include "core/YException.h"
#include "io/YMemoryStream.h"

using namespace std::string_literals;
using testing::ElementsAre;

namespace {

// Keeps the size of each block it is given, until there is no room any more.
struct SmallDisk : YStream {
    size_t room = SIZE_MAX;
    std::vector<size_t> blocks;

    void Write(const void*, size_t count) override {
        if (count > room)
            YRaise(u"The disk is full.");
        room -= count;
        blocks.push_back(count);
    }
};

}  // namespace

TEST(BufferedStreamWriter, WritesTextInItsEncoding) {
    struct {
        YString encoding;
        std::string bytes;
    } cases[] = {
        {u"utf-8", "\xC3\xA9\n."},
        {u"utf-16", "\xFF\xFE\xE9\0\n\0.\0"s},
        {u"latin2", "\xE9\n."},
        {u"", "\xE9\n."},
    };
    for (const auto& [encoding, bytes] : cases) {
        YMemoryStream stream;
        {
            // The stream is compared only after this scope, since the writer's destructor hands on
            // the last bytes.
            YBufferedStreamWriter writer(stream, encoding);
            writer.WriteLine(u"\u00E9");
            writer.Write(u".");
        }
        EXPECT_EQ(stream.ShareBuffer().Text(), bytes) << encoding;
    }
}

TEST(BufferedStreamWriter, HandsOnFullBlocks) {
    SmallDisk disk;
    YBufferedStreamWriter writer(disk);
    // The sign takes three bytes, so 1000 of them make 3000 = 1024 + 1024 + 952. As 1024 is no
    // multiple of three, a block may end within a character.
    for (int i = 0; i < 1000; i++)
        writer.Write(u"\u20AC");
    EXPECT_THAT(disk.blocks, ElementsAre(1024, 1024));
    writer.Close();
    writer.Close();
    EXPECT_THAT(disk.blocks, ElementsAre(1024, 1024, 952));
}

TEST(BufferedStreamWriter, ReportsAFullDiskWhenClosed) {
    SmallDisk disk;
    disk.room = 3;
    YBufferedStreamWriter writer(disk);
    // Four bytes only fill the buffer, so the error can't show before Close.
    writer.Write(u"text");
    EXPECT_THROW(writer.Close(), YException);
}
