/*
 * Turns host names into IPv4 addresses and back without letting a slow look-up hold up the caller
 * beyond its patience. Resolve and SetAddress pass the blocking system call to AskSystem, which
 * runs it in a detached thread and waits in short pieces. YNetPatience::NextWait sets each piece
 * and ends the wait by raising.
 */
#include "io/YNetEntity.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <unistd.h>

#include <climits>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>

#include "core/YException.h"
#include "core/YKeepLibrary.h"

namespace {

// The system can't be asked to give up a look-up, so a thread of its own does it. Nobody waits for its end: it shares
// this record with whoever wants the answer, and nothing else.
template <class Answer>
struct LookUp {
    std::mutex mutex;
    std::condition_variable changed;
    bool hasEnded = false;
    Answer answer;
};

// When NextWait raises, the caller leaves and the thread goes on; the shared pointer keeps the
// record alive until both are done. For that reason ask must own what it uses, as the lambdas here
// do by capturing values.
template <class Ask>
auto AskSystem(Ask ask, const YNetPatience& patience) {
    using Answer = decltype(ask());
    YKeepLibraryLoaded();  // a look-up may return late
    const auto lookUp = std::make_shared<LookUp<Answer>>();
    std::thread([lookUp, ask] {
        // Asked without the lock, or the waiting caller couldn't wake to check its patience.
        Answer answer = ask();
        const std::lock_guard lock(lookUp->mutex);
        lookUp->answer = std::move(answer);
        lookUp->hasEnded = true;
        lookUp->changed.notify_all();
    }).detach();
    std::unique_lock lock(lookUp->mutex);
    // The flag decides, not the wake-up, which may come from the time limit or without cause.
    while (!lookUp->hasEnded)
        lookUp->changed.wait_for(lock, patience.NextWait());
    return std::move(lookUp->answer);
}

std::optional<uint32_t> FindAddress(const std::string& name) {
    addrinfo wanted = {};
    // Only IPv4 results are wanted, which makes the cast to sockaddr_in below valid.
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(name.c_str(), nullptr, &wanted, &found) != 0 || !found)
        return {};
    const uint32_t address = reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr.s_addr;
    freeaddrinfo(found);
    return address;
}

std::string FindName(uint32_t address) {
    sockaddr_in known = {};
    known.sin_family = AF_INET;
    known.sin_addr.s_addr = address;
    char name[NI_MAXHOST] = "";
    // NI_NAMEREQD refuses to give the address as digits, so a host without a name leaves the text
    // empty.
    getnameinfo(reinterpret_cast<const sockaddr*>(&known), sizeof known, name, sizeof name, nullptr, 0, NI_NAMEREQD);
    return name;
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
    // With 120 ms left the waits are at most 50, 50 and 20 ms. Rounding up keeps a rest below 1 ms
    // from becoming a wait of 0.
    return std::min(ceil<milliseconds>(deadline - now), 50ms);
}

void YNetEntity::Resolve(const YString& host, const YNetPatience& patience) {
    std::optional<uint32_t> address = YParseIPv4Text(host);
    if (!address)
        address = AskSystem([name = host.ToUtf8()] { return FindAddress(name); }, patience);
    if (!address)
        YRaise(YErrorCode::Network, u"Could not resolve network name \"{0}\".", host);
    // Stored only after success: a failed look-up leaves the former host in place.
    address_ = *address;
    hostName_ = host;
}

void YNetEntity::SetAddress(uint32_t address, const YNetPatience& patience) {
    address_ = address;
    hostName_ = YString(AskSystem([address] { return FindName(address); }, patience));
}

void YNetEntity::SetLocalEnd(int socket) {
    sockaddr_in local = {};
    socklen_t size = sizeof local;
    char name[HOST_NAME_MAX + 1] = "";
    if (getsockname(socket, reinterpret_cast<sockaddr*>(&local), &size) != 0 || gethostname(name, sizeof name) != 0)
        YRaise(YErrorCode::Network, u"Could not resolve host network name.");
    address_ = local.sin_addr.s_addr;
    hostName_ = YString(name);
}

std::optional<uint32_t> YParseIPv4Text(const YString& text) {
    in_addr address;
    // Needs all four parts, so "192.168.1" is treated as a name. The bytes stay in network order,
    // as YIPv4ToText expects them.
    return inet_pton(AF_INET, text.ToUtf8().c_str(), &address) == 1 ? std::optional(address.s_addr) : std::nullopt;
}

YString YIPv4ToText(uint32_t address) {
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &address, text, sizeof text);
    return YString(text);
}

YString YPortToText(uint16_t port) { return YString::FromInteger(port); }
