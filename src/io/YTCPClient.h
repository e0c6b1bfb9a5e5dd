#pragma once

#include "io/YSocketStream.h"

// The client's side of a TCP connection.
class YTCPClient : public YSocketStream {
public:
    std::chrono::milliseconds connectTime{10000};  // at most, with the look-up of the name

    void Connect(const YString& host, uint16_t port);  // closes a former connection; port 0: the same port as before
    const YNetEntity& GetRemote() const { return remote_; }
    uint16_t GetPort() const { return port_; }

private:
    YNetEntity remote_;
    uint16_t port_ = 0;
};
