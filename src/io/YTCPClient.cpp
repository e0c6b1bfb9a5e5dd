/*
 * Opens a TCP connection within a limited time: it closes the old socket, resolves the host,
 * starts a non-blocking connect and waits for its outcome. hasEnded_ is cleared only once the
 * connection stands.
 */
#include "io/YTCPClient.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>

#include "core/YException.h"

void YTCPClient::Connect(const YString& host, uint16_t port) {
    Close();
    if (port != 0)
        port_ = port;
    YNetPatience patience = GetPatience();
    // The look-up and the connect below share this one deadline, so a slow look-up leaves less
    // time for connecting.
    patience.deadline = std::min(patience.deadline, std::chrono::steady_clock::now() + connectTime);
    remote_.Resolve(host, patience);

    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, IPPROTO_TCP);
    if (socket_ < 0)
        YRaise(YErrorCode::Network, u"Could not create TCP socket.");
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(port_);
    address.sin_addr.s_addr = remote_.GetAddress();
    int failure = connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 ? 0 : errno;
    if (failure == EINPROGRESS) {
        WaitFor(POLLOUT, patience);
        // The socket turns writable after a refusal too, so only SO_ERROR tells how the connect
        // ended.
        socklen_t size = sizeof failure;
        getsockopt(socket_, SOL_SOCKET, SO_ERROR, &failure, &size);
    }
    if (failure != 0) {
        Close();
        YRaise(YErrorCode::Network, u"Could not connect to a TCP server (host {0}, port {1}, code {2}).",
               YIPv4ToText(remote_.GetAddress()), YPortToText(port_), failure);
    }
    local_.SetLocalEnd(socket_);
    hasEnded_ = false;
}
