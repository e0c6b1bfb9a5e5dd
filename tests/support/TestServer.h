#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A web server on this machine. It takes one request after the other and answers as the test says.
class TestServer {
public:
    class Client {
    public:
        explicit Client(int socket, const std::atomic<bool>& isOver) : socket_(socket), isOver_(isOver) {}
        bool Send(std::string_view bytes) const;  // false when the client has gone or the test is over
        void Wait(int milliseconds = -1) const;   // that long, or until one of these happens

    private:
        int socket_;
        const std::atomic<bool>& isOver_;
    };
    using Answer = std::function<void(const Client& client, const std::string& request)>;

    explicit TestServer(Answer answer);
    explicit TestServer(std::string reply);  // the same for every request
    ~TestServer();

    uint16_t GetPort() const { return port_; }
    std::string GetURL() const { return "http://127.0.0.1:" + std::to_string(port_); }
    std::vector<std::string> GetRequests() const;  // all so far

    static std::string Reply(std::string_view body, std::string_view status = "200 OK");

private:
    void Serve();
    std::string ReadRequest(int socket) const;

    Answer answer_;
    int listener_;
    uint16_t port_;
    std::atomic<bool> isOver_ = false;
    mutable std::mutex mutex_;
    std::vector<std::string> requests_;
    std::thread thread_;
};
