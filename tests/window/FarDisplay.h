/*
 * Puts a relay between one program and the real server: it listens on a socket of its own, points
 * DISPLAY at it and copies bytes in both directions on two threads. Requests pass at once, while
 * every block of answers waits for the given time first. The object has to exist before the
 * program connects, and it takes one connection. The destructor joins the relay, so the program's
 * connection must have ended by then.
 */
#pragma once

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <string>
#include <thread>

namespace native {

// The display that DISPLAY names, for one program as far away as with "ssh -X": each answer takes that long at least.
// While this object lives, DISPLAY names the far one.
class FarDisplay {
public:
    explicit FarDisplay(std::chrono::milliseconds way) {
        const sockaddr_un address = AddressOf(far_);
        if (bind(listener_, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
            throw std::runtime_error("There is a display " + far_ + " already.");
        // Listening starts before DISPLAY changes and before the thread runs, so a program that
        // connects early waits in the queue instead of being refused.
        listen(listener_, 1);
        setenv("DISPLAY", far_.c_str(), 1);
        thread_ = std::thread([=, this] { Serve(way); });
    }
    ~FarDisplay() {  // behind the program's
        // Wakes accept() if no program ever came; the join below would otherwise wait for one.
        shutdown(listener_, SHUT_RDWR);
        thread_.join();
        close(listener_);
        unlink(AddressOf(far_).sun_path);
        setenv("DISPLAY", near_.c_str(), 1);
    }
    FarDisplay(const FarDisplay&) = delete;
    FarDisplay& operator=(const FarDisplay&) = delete;

private:
    static sockaddr_un AddressOf(const std::string& display) {
        sockaddr_un address{.sun_family = AF_UNIX, .sun_path = "/tmp/.X11-unix/X"};
        // Leaves out the colon: ":0" becomes "/tmp/.X11-unix/X0".
        std::strcat(address.sun_path, display.c_str() + 1);
        return address;
    }

    void Serve(std::chrono::milliseconds way) const {
        const int client = accept(listener_, nullptr, nullptr), server = socket(AF_UNIX, SOCK_STREAM, 0);
        const sockaddr_un address = AddressOf(near_);
        connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        std::thread requests([=] { Pass(client, server, {}); });
        Pass(server, client, way);
        requests.join();
        close(client);
        close(server);
    }

    static void Pass(int from, int to, std::chrono::milliseconds way) {
        char block[65536];
        for (ssize_t size; (size = recv(from, block, sizeof block, 0)) > 0;) {
            std::this_thread::sleep_for(way);
            send(to, block, static_cast<std::size_t>(size), MSG_NOSIGNAL);
        }
        // Ends both directions, so the other thread's recv() returns as well and both can be
        // joined.
        shutdown(to, SHUT_RDWR);
    }

    // Read before the constructor changes DISPLAY. The process id keeps tests that run side by
    // side apart.
    const std::string near_ = std::getenv("DISPLAY"), far_ = ":" + std::to_string(100'000 + getpid());
    const int listener_ = socket(AF_UNIX, SOCK_STREAM, 0);
    std::thread thread_;
};

}  // namespace native
