/*
 * Wraps one xcb connection and turns its pairs of request and reply into plain calls that wait. A
 * reply that doesn't come yields an empty value or false instead of an exception. Setters and
 * SendMessage queue a request without waiting for its outcome, and NextEvent flushes the queue
 * before it waits. Atoms are cached for each connection without a lock, so threads that share one
 * must take turns.
 */
#include "platform/window/X11Connection.h"

#include <poll.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace native {

namespace {

// Makes 2 GiB, so a property fits in one reply. The server deletes a property on reading only when
// nothing of it is left over, so removal depends on this, too.
constexpr std::uint32_t kWholeProperty = 1u << 29;  // in units of four bytes

}  // namespace

X11Connection::X11Connection() {
    int screen = 0;
    connection_ = xcb_connect(nullptr, &screen);
    if (xcb_connection_has_error(connection_)) {
        // xcb hands out an object even for a failed connection, and the destructor doesn't run
        // when the constructor throws.
        xcb_disconnect(connection_);
        throw std::runtime_error("There is no display to show windows on.");
    }
    xcb_screen_iterator_t screens = xcb_setup_roots_iterator(xcb_get_setup(connection_));
    // The display's name chooses the screen: ":0.1" gives 1, so the loop steps once past the
    // first.
    for (; screen > 0; screen--)
        xcb_screen_next(&screens);
    // Points into the setup data of the connection and is valid as long as that is.
    screen_ = screens.data;
}

X11Connection::~X11Connection() { xcb_disconnect(connection_); }

xcb_atom_t X11Connection::Atom(const std::string& name) {
    const auto known = atoms_.find(name);
    if (known != atoms_.end())
        return known->second;
    const auto cookie = xcb_intern_atom(connection_, 0, static_cast<std::uint16_t>(name.size()), name.data());
    const Reply<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(connection_, cookie, nullptr));
    // Not cached, so the next call asks again.
    if (!reply)
        return XCB_ATOM_NONE;
    return atoms_[name] = reply->atom;
}

bool X11Connection::IsFar() {
    constexpr int kTries = 5;  // a busy computer is late, too, but not each time
    constexpr std::chrono::milliseconds kNear{5};
    // One answer under five milliseconds settles it as near. Far takes five slow ones in a row, at
    // least 25 milliseconds in total.
    for (int i = 0; i < kTries; i++) {
        const auto start = std::chrono::steady_clock::now();
        // Atom would answer from its cache after the first time and measure nothing; this asks the
        // server on each call.
        KnowsAtom("ATOM");
        if (std::chrono::steady_clock::now() - start < kNear)
            return false;
    }
    return true;
}

bool X11Connection::KnowsAtom(std::string_view name) {
    // The 1 asks for existing names only, so the question doesn't create the atom.
    const auto cookie = xcb_intern_atom(connection_, 1, static_cast<std::uint16_t>(name.size()), name.data());
    const Reply<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(connection_, cookie, nullptr));
    return reply && reply->atom != XCB_ATOM_NONE;
}

std::vector<std::uint32_t> X11Connection::Property::Numbers() const {
    // An incomplete number at the end is dropped: ten bytes give two numbers.
    std::vector<std::uint32_t> numbers(bytes.size() / 4);
    for (std::size_t i = 0; i < numbers.size(); i++)
        std::memcpy(&numbers[i], &bytes[i * 4], 4);
    return numbers;
}

std::string X11Connection::Property::Text() const {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// With remove, the property is deleted in the same request that reads it, so no other write can
// slip in between.
X11Connection::Property X11Connection::GetProperty(xcb_window_t window, xcb_atom_t property, bool remove) {
    const auto cookie =
        xcb_get_property(connection_, remove, window, property, XCB_GET_PROPERTY_TYPE_ANY, 0, kWholeProperty);
    const Reply<xcb_get_property_reply_t> reply(xcb_get_property_reply(connection_, cookie, nullptr));
    if (!reply)
        return {};
    const auto* bytes = static_cast<const std::byte*>(xcb_get_property_value(reply.get()));
    return {reply->type, {bytes, bytes + xcb_get_property_value_length(reply.get())}};
}

void X11Connection::SetNumbers(xcb_window_t window, const std::string& property, const std::string& type,
                               std::span<const std::uint32_t> numbers) {
    // With format 32 the length counts numbers, not bytes.
    xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, window, Atom(property), Atom(type), 32,
                        static_cast<std::uint32_t>(numbers.size()), numbers.data());
}

void X11Connection::SetAtoms(xcb_window_t window, const std::string& property, std::span<const std::string> names) {
    std::vector<std::uint32_t> atoms;
    for (const std::string& name : names)
        atoms.push_back(Atom(name));
    SetNumbers(window, property, "ATOM", atoms);
}

void X11Connection::SetText(xcb_window_t window, xcb_atom_t property, xcb_atom_t type, std::string_view text) {
    xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, window, property, type, 8,
                        static_cast<std::uint32_t>(text.size()), text.data());
}

void X11Connection::SendMessage(xcb_window_t to, xcb_window_t about, const std::string& type,
                                std::span<const std::uint32_t> data, std::uint32_t eventMask) {
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = about;
    event.type = Atom(type);
    // A message holds five numbers. Further ones are cut off, and missing ones stay zero from the
    // initialization above.
    std::copy_n(data.begin(), std::min<std::size_t>(data.size(), 5), event.data.data32);
    xcb_send_event(connection_, 0, to, eventMask, reinterpret_cast<const char*>(&event));
}

Reply<xcb_generic_event_t> X11Connection::NextEvent(std::chrono::steady_clock::time_point until) {
    xcb_flush(connection_);
    for (;;) {
        // Looks in the queue before sleeping, because waiting for a reply may have read events
        // already. So an event that is there is returned even when the time has passed.
        if (xcb_generic_event_t* event = xcb_poll_for_event(connection_))
            return Reply<xcb_generic_event_t>(event);
        // Rounded up: with 0.4 ms left, rounding down would give 0 and end the wait too early.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - std::chrono::steady_clock::now());
        if (left.count() <= 0 || xcb_connection_has_error(connection_))
            return {};
        pollfd input{Descriptor(), POLLIN, 0};
        // The result doesn't matter, as the loop looks at the queue and the clock again, also
        // after a signal.
        poll(&input, 1, static_cast<int>(left.count()));
    }
}

}  // namespace native
