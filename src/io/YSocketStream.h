#pragma once

#include "io/YNetEntity.h"
#include "io/YStream.h"

// What comes and goes through a connection. It belongs to one thread, which waits for the other end as long as its
// patience lasts.
class YSocketStream : public YStream {
public:
    YSocketStream() = default;
    ~YSocketStream() override { Close(); }
    YSocketStream(const YSocketStream&) = delete;
    YSocketStream& operator=(const YSocketStream&) = delete;

    void SetPatience(const YNetPatience& patience) { patience_ = patience; }
    const YNetPatience& GetPatience() const { return patience_; }
    const YNetEntity& GetLocal() const { return local_; }

    void Write(const void* data, size_t count) override;
    size_t Read(void* buffer, size_t count) override;  // fewer bytes than asked for only when the other end has closed
    bool IsOpen() override { return socket_ >= 0; }
    void Close();

protected:
    size_t Receive(void* buffer, size_t count);  // what is there, at least one byte; 0 at the end
    void WaitFor(short events, const YNetPatience& patience) const;

    YNetEntity local_;
    int socket_ = -1;
    bool hasEnded_ = true;

private:
    YNetPatience patience_;
};
