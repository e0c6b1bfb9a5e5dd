#pragma once

#include <list>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include "platform/window/Backend.h"
#include "platform/window/X11Connection.h"

namespace native {

// What was copied lives here, on a connection and a thread of its own, so that other programs can paste it while nobody
// pumps our messages. The thread begins with the first copy and sleeps until somebody asks.
class X11ClipboardOwner {
public:
    X11ClipboardOwner();
    ~X11ClipboardOwner();

    void Offer(std::vector<ClipboardItem> items);  // throws std::runtime_error when another program won't let go

private:
    using Items = std::shared_ptr<const std::vector<ClipboardItem>>;

    struct Transfer {  // data that is too long for one message go piece by piece
        xcb_window_t requestor;
        xcb_atom_t property, type;
        Items items;  // keeps `rest` alive
        std::span<const std::byte> rest;
    };

    bool OwnsClipboard();
    void Serve();
    void Answer(const xcb_selection_request_event_t& request);
    bool Deliver(const xcb_selection_request_event_t& request, xcb_atom_t property);
    void Continue(const xcb_property_notify_event_t& event);

    X11Connection connection_;
    xcb_window_t window_;
    int wakeUp_;       // an event descriptor
    std::mutex lock_;  // for all that follows
    bool ends_ = false;
    Items items_;
    std::list<Transfer> transfers_;
    std::thread thread_;
};

// Fetches the first of these types from whoever owns the clipboard; false when there is none.
bool PasteFromX11(std::span<const std::string> types, std::vector<std::byte>& bytes);

}  // namespace native
