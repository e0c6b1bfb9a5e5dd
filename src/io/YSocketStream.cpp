/*
 * Sends and receives through a connected socket, with a poll before each attempt. Write and
 * Receive wait in WaitFor and try again when the socket was only busy. Once hasEnded_ is set,
 * Receive answers 0 without touching the socket.
 */
#include "io/YSocketStream.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "core/YException.h"

namespace {

bool IsOnlyBusy() { return errno == EAGAIN || errno == EINTR; }

}  // namespace

void YSocketStream::Close() {
    if (socket_ >= 0)
        close(socket_);
    socket_ = -1;
    hasEnded_ = true;
}

void YSocketStream::WaitFor(short events, const YNetPatience& patience) const {
    pollfd state{socket_, events, 0};
    // A timeout or a signal just starts the next wait, so giving up is left to NextWait. Errors
    // and hangups end the wait too, whatever events were asked for; the send or recv that follows
    // then reports them.
    while (poll(&state, 1, static_cast<int>(patience.NextWait().count())) <= 0)
        continue;
}

void YSocketStream::Write(const void* data, size_t count) {
    if (!IsOpen())
        YRaise(YErrorCode::Network, u"Could not write to socket stream.");
    size_t sent = 0;
    while (sent < count) {
        WaitFor(POLLOUT, patience_);
        // Without the flag, a connection that the other end has closed would end the host's process.
        const ssize_t step = send(socket_, static_cast<const char*>(data) + sent, count - sent, MSG_NOSIGNAL);
        if (step > 0) {
            // send may take only a part; the next round goes on behind it.
            sent += static_cast<size_t>(step);
        } else if (!IsOnlyBusy()) {
            hasEnded_ = true;
            if (sent == 0)
                YRaise(YErrorCode::Network, u"All data were not sent before target disconnected.");
            YRaise(YErrorCode::Network, u"Not all data have been sent.");
        }
    }
}

size_t YSocketStream::Receive(void* buffer, size_t count) {
    if (!IsOpen())
        YRaise(YErrorCode::Network, u"The network socket stream has not been initialized.");
    while (!hasEnded_ && count > 0) {
        WaitFor(POLLIN, patience_);
        const ssize_t received = recv(socket_, buffer, count, 0);
        if (received > 0)
            return static_cast<size_t>(received);
        // Zero bytes mean that the other end has closed. A real error isn't raised but counts as
        // the end too.
        hasEnded_ = received == 0 || !IsOnlyBusy();
    }
    return 0;
}

size_t YSocketStream::Read(void* buffer, size_t count) {
    size_t received = 0;
    // Asks at least once, so even a read of zero bytes raises when the stream isn't open.
    do {
        const size_t step = Receive(static_cast<char*>(buffer) + received, count - received);
        if (step == 0)
            break;
        received += step;
    } while (received < count);
    return received;
}
