#pragma once

#include <xcb/xcb.h>

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace native {

struct FreeReply {
    void operator()(void* reply) const { std::free(reply); }
};
template <typename T>
using Reply = std::unique_ptr<T, FreeReply>;

// A connection of our own to the X server that the environment names. What goes wrong on it reaches nobody else in the
// process.
class X11Connection {
public:
    X11Connection();  // throws std::runtime_error when there is no display
    ~X11Connection();
    X11Connection(const X11Connection&) = delete;
    X11Connection& operator=(const X11Connection&) = delete;

    operator xcb_connection_t*() const { return connection_; }
    xcb_screen_t& Screen() const { return *screen_; }
    xcb_window_t Root() const { return screen_->root; }
    int Descriptor() const { return xcb_get_file_descriptor(connection_); }

    bool IsFar();  // each answer takes some milliseconds, as with "ssh -X"

    xcb_atom_t Atom(const std::string& name);
    bool KnowsAtom(std::string_view name);  // false when no program has ever named it

    struct Property {
        xcb_atom_t type = XCB_ATOM_NONE;  // stays so when the window has no such property
        std::vector<std::byte> bytes;

        std::vector<std::uint32_t> Numbers() const;
        std::string Text() const;
    };
    Property GetProperty(xcb_window_t window, xcb_atom_t property, bool remove = false);
    void SetNumbers(xcb_window_t window, const std::string& property, const std::string& type,
                    std::span<const std::uint32_t> numbers);
    void SetAtoms(xcb_window_t window, const std::string& property, std::span<const std::string> names);
    void SetText(xcb_window_t window, xcb_atom_t property, xcb_atom_t type, std::string_view text);
    void SendMessage(xcb_window_t to, xcb_window_t about, const std::string& type, std::span<const std::uint32_t> data,
                     std::uint32_t eventMask = 0);

    // Waits for the next event, at most until then; null when none came.
    Reply<xcb_generic_event_t> NextEvent(std::chrono::steady_clock::time_point until);

private:
    xcb_connection_t* connection_ = nullptr;
    xcb_screen_t* screen_ = nullptr;
    std::map<std::string, xcb_atom_t> atoms_;
};

inline int EventType(const xcb_generic_event_t& event) { return event.response_type & 0x7F; }

}  // namespace native
