/*
 * Checks the MD5 stream against well-known digests, and uses a small hash of its own to show how
 * the base class cuts input into blocks. Data goes in through Write, Finish pads and closes the
 * message, and the digest is read after that.
 */
#include "io/YMD5Stream.h"

#include <gtest/gtest.h>

#include "core/YException.h"

TEST(MD5Stream, GivesTheKnownDigests) {
    // Fifty-six bytes leave no room in a 64-byte block for the padding byte and the eight-byte
    // length, so the last case needs a second block.
    const struct {
        std::string message;
        YString digest;
    } cases[] = {
        {"", u"D41D8CD98F00B204E9800998ECF8427E"},
        {"abc", u"900150983CD24FB0D6963F7D28E17F72"},
        {"message digest", u"F96B697D7CB7938D525A2F31AAF161D0"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         u"57EDF4A22BE3C955AC49DA2E2107B67A"},
        {std::string(56, 'a'), u"3B0C8AC703F828B04C6C197006D17218"},
    };
    YMD5Stream stream;
    for (const auto& [message, digest] : cases) {
        // With 63 the 80-byte message arrives as 63 and 17 bytes, so a block is completed across
        // two writes.
        for (size_t piece : {1, 63, 200}) {
            stream.Reset();
            for (size_t at = 0; at < message.size(); at += piece)
                stream.Write(message.data() + at, std::min(piece, message.size() - at));
            stream.Finish();
            EXPECT_EQ(stream.GetDigestHex(), digest) << message << " in pieces of " << piece;
        }
    }
    EXPECT_THROW(stream.ReadAllAsText(false), YException);
}

namespace {

// Lists its blocks, and has the last one as its digest.
class BlockList : public YHashStream {
public:
    explicit BlockList(size_t blockSize) : YHashStream(blockSize) {}
    size_t GetDigestSize() const override { return last_.size(); }
    void WriteDigest(YStream& target) const override { target.Write(last_.data(), last_.size()); }
    int count = 0;

private:
    void ProcessBlock(std::span<const std::byte> block) override {
        last_.assign(block.begin(), block.end());
        count++;
    }
    std::vector<std::byte> last_;
};

}  // namespace

TEST(HashStream, CutsAMessageIntoBlocksAndFillsTheLastOne) {
    BlockList stream(4);
    stream.Write("abcdefgh", 8);
    stream.Finish();
    EXPECT_EQ(stream.count, 2);
    // No Reset is needed after Finish here: "ijkl" fills the third block, and "m" with three zero
    // bytes the fourth.
    stream.Write("ijklm", 5);
    stream.Finish();
    EXPECT_EQ(stream.count, 4);
    EXPECT_EQ(stream.GetDigestHex(), u"6D000000");
    try {
        BlockList(0).Write("a", 1);
        ADD_FAILURE();
    } catch (const YException& failure) {
        EXPECT_STREQ(failure.what(), "Cryptographic hash stream has not been initialized.");
    }
}
