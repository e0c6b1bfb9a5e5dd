/*
 * Serves HTTP on the loopback address with a single thread. For each connection that thread reads
 * one request, notes it, lets the test's function answer and closes the socket. No call on a
 * socket waits longer than one step before the flag isOver_ is looked at again, so the destructor
 * can end the thread at any time. The list of requests is shared with the test's thread and
 * guarded by the mutex.
 */
#include "support/TestServer.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>

namespace {

constexpr int kStep = 10;  // milliseconds between two looks whether the test is over

// Also true when the other side has hung up or the socket has failed; the send or recv that
// follows finds that out.
bool IsReady(int socket, short events, int milliseconds) {
    pollfd state{socket, events, 0};
    return poll(&state, 1, milliseconds) > 0;
}

}  // namespace

bool TestServer::Client::Send(std::string_view bytes) const {
    while (!bytes.empty() && !isOver_) {
        if (!IsReady(socket_, POLLOUT, kStep))
            continue;
        // A client that has gone must not end the whole test program by SIGPIPE. Without waiting,
        // send takes what fits now, and the loop sends the rest.
        const ssize_t sent = send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (sent <= 0)
            return false;
        bytes.remove_prefix(static_cast<size_t>(sent));
    }
    return !isOver_;
}

void TestServer::Client::Wait(int milliseconds) const {
    char next;
    for (int waited = 0; !isOver_ && (milliseconds < 0 || waited < milliseconds); waited += kStep) {
        // Peeking leaves the bytes in place. A result of 0 means that the client has closed its
        // side.
        if (IsReady(socket_, POLLIN, kStep) && recv(socket_, &next, 1, MSG_PEEK) <= 0)
            return;
    }
}

TestServer::TestServer(Answer answer) : answer_(std::move(answer)), listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port is still 0 here, so the system picks a free one, and getsockname tells which. The
    // thread starts last, when all that it uses is set.
    bind(listener_, reinterpret_cast<const sockaddr*>(&address), size);
    listen(listener_, 10);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { Serve(); });
}

TestServer::TestServer(std::string reply)
    : TestServer([reply = std::move(reply)](const Client& client, const std::string&) { client.Send(reply); }) {}

TestServer::~TestServer() {
    isOver_ = true;
    // The thread still polls the listener until it has ended, so closing comes after.
    thread_.join();
    close(listener_);
}

std::vector<std::string> TestServer::GetRequests() const {
    const std::lock_guard lock(mutex_);
    return requests_;
}

std::string TestServer::Reply(std::string_view body, std::string_view status) {
    return "HTTP/1.0 " + std::string(status) + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           std::string(body);
}

void TestServer::Serve() {
    while (!isOver_) {
        if (!IsReady(listener_, POLLIN, kStep))
            continue;
        const int socket = accept(listener_, nullptr, nullptr);
        const std::string request = ReadRequest(socket);
        {
            // Noted before the answer goes out: a client that has its answer finds its request in
            // GetRequests(). The lock is gone again by then, so the answer may call that, too.
            const std::lock_guard lock(mutex_);
            requests_.push_back(request);
        }
        answer_(Client(socket, isOver_), request);
        close(socket);
    }
}

std::string TestServer::ReadRequest(int socket) const {
    std::string request;
    const auto isWhole = [&] {
        const size_t headerEnd = request.find("\r\n\r\n");
        const size_t length = request.find("Content-Length: ");
        if (headerEnd == std::string::npos)
            return false;
        // Without a length, npos is greater than headerEnd and the header is enough. With
        // headerEnd at 60 and "Content-Length: 5", the request is whole from 60 + 4 + 5 = 69 bytes
        // on; stoul stops at the end of the line.
        return length > headerEnd || request.size() >= headerEnd + 4 + std::stoul(request.substr(length + 16));
    };
    while (!isOver_ && !isWhole()) {
        if (!IsReady(socket, POLLIN, kStep))
            continue;
        char block[4096];
        const ssize_t count = recv(socket, block, sizeof block, 0);
        if (count <= 0)
            break;
        request.append(block, static_cast<size_t>(count));
    }
    return request;
}
