#pragma once

#include <array>
#include <memory>

#include "io/YStream.h"

// Compresses what is written on its way to another stream, or reads what such a stream holds. The compressed side is
// one zlib stream.
class YZLibStream : public YStream {
public:
    enum class Mode { Compress, Decompress };
    static constexpr int kBestLevel = 9;

    YZLibStream(YStream& target, Mode mode, int level = kBestLevel);  // the target must outlive this one
    ~YZLibStream() override;

    void Write(const void* data, size_t count) override;
    void Finish();  // completes what was written; without it, the compressed data stays cut off
    void Close();   // raises when that was forgotten

    // Bytes that aren't compressed data, or end too early, raise.
    size_t Read(void* buffer, size_t count) override;
    int64_t GetPosition() override { return position_; }  // in uncompressed bytes
    bool IsEndOfStream() override { return ended_; }
    void Flush() override { target_.Flush(); }  // what the compressor still holds back comes with Finish
    YStream* GetSubStream() override { return &target_; }

private:
    struct State;
    void Deflate(int flush);

    YStream& target_;
    std::unique_ptr<State> state_;
    std::array<unsigned char, 8192> compressed_;
    int64_t position_ = 0;
    bool ended_ = false;
};
