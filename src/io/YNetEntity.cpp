#include "io/YNetEntity.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>

#include "core/YException.h"
#include "core/YKeepLibrary.h"

namespace {

// The system can't be asked to give up a look-up, so a thread of its own does it. Nobody waits for its end: it shares
// this record with whoever wants the answer, and nothing else.
struct LookUp {
    std::string name;
    std::mutex mutex;
    std::condition_variable changed;
    bool hasEnded = false;
    std::optional<uint32_t> address;
};

void Run(const std::shared_ptr<LookUp>& lookUp) {
    addrinfo wanted = {};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    const bool isKnown = getaddrinfo(lookUp->name.c_str(), nullptr, &wanted, &found) == 0 && found;
    const std::lock_guard lock(lookUp->mutex);
    if (isKnown)
        lookUp->address = reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr.s_addr;
    if (found)
        freeaddrinfo(found);
    lookUp->hasEnded = true;
    lookUp->changed.notify_all();
}

std::optional<uint32_t> FindAddress(const YString& name, const YNetPatience& patience) {
    YKeepLibraryLoaded();  // a look-up may return late
    const auto lookUp = std::make_shared<LookUp>();
    lookUp->name = name.ToUtf8();
    std::thread(Run, lookUp).detach();
    std::unique_lock lock(lookUp->mutex);
    while (!lookUp->hasEnded)
        lookUp->changed.wait_for(lock, patience.NextWait());
    return lookUp->address;
}

}  // namespace

void YRaiseIfCancelled(const std::stop_token& cancel) {
    if (cancel.stop_requested())
        YRaise(u"Processing has been cancelled.");
}

std::chrono::milliseconds YNetPatience::NextWait() const {
    using namespace std::chrono;
    YRaiseIfCancelled(cancel);
    const auto now = steady_clock::now();
    if (now >= deadline)
        YRaise(YErrorCode::Network, u"The server has not answered in time.");
    return std::min(ceil<milliseconds>(deadline - now), 50ms);
}

void YNetEntity::Resolve(const YString& host, const YNetPatience& patience) {
    address_ = YParseIPv4Text(host);
    if (!address_)
        address_ = FindAddress(host, patience);
    if (!address_)
        YRaise(YErrorCode::Network, u"Could not resolve network name \"{0}\".", host);
    hostName_ = host;
}

std::optional<uint32_t> YParseIPv4Text(const YString& text) {
    in_addr address;
    return inet_pton(AF_INET, text.ToUtf8().c_str(), &address) == 1 ? std::optional(address.s_addr) : std::nullopt;
}

YString YIPv4ToText(uint32_t address) {
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &address, text, sizeof text);
    return YString(text);
}
