#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

namespace test {

// A display of 1920 x 1080 that nobody sees, for as long as this object lives. DISPLAY names it. Throws when a program
// that it needs is missing: a test in a real window never passes unseen.
class XServer {
public:
    explicit XServer(bool withWindowManager = false, int bitsOfColor = 24);
    ~XServer();
    XServer(const XServer&) = delete;
    XServer& operator=(const XServer&) = delete;

private:
    void StartWindowManager();
    void Start(const std::vector<std::string>& command, int inherited = -1);

    std::vector<pid_t> programs_;
};

}  // namespace test
