#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <stop_token>

#include "core/YString.h"

void YRaiseIfCancelled(const std::stop_token& cancel);

// How long somebody waits for the network: until a time, or until he is asked to stop.
struct YNetPatience {
    std::chrono::steady_clock::time_point deadline = std::chrono::steady_clock::time_point::max();
    std::stop_token cancel;

    // The next piece of the wait, short enough to notice soon that it was cancelled. Raises when the wait is over.
    std::chrono::milliseconds NextWait() const;
};

// One end of a connection, by its IPv4 address.
class YNetEntity {
public:
    // Takes "192.168.1.20" as it is and looks other names up. Raises when there is no such host.
    void Resolve(const YString& host, const YNetPatience& patience);
    // Looks up who has the address. Without an answer the host has no name.
    void SetAddress(uint32_t address, const YNetPatience& patience);
    void SetLocalEnd(int socket);  // this machine, by the address that the connection comes from

    uint32_t GetAddress() const { return address_; }  // in network byte order
    const YString& GetHostName() const { return hostName_; }

private:
    uint32_t address_ = 0;
    YString hostName_;
};

std::optional<uint32_t> YParseIPv4Text(const YString& text);  // in network byte order
YString YIPv4ToText(uint32_t address);
YString YPortToText(uint16_t port);
