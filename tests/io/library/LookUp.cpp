#include "core/YException.h"
#include "io/YTCPClient.h"

// In a library of its own, so that a test can unload it. Gives up before the name is found.
extern "C" __attribute__((visibility("default"))) void LookUp(const char* name) {
    YTCPClient client;
    client.connectTime = std::chrono::milliseconds(50);
    YGuard("LookUp", [&] { client.Connect(YString(name), 80); });
}
