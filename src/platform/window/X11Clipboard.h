#pragma once

#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <stop_token>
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

    // For the end of the last window: what was copied can be pasted until somebody copies something else, also when the
    // host puts the library away meanwhile.
    static void LeaveAlone(std::unique_ptr<X11ClipboardOwner> owner);

private:
    using Items = std::shared_ptr<const std::vector<ClipboardItem>>;

    struct Transfer {  // data that is too long for one message go piece by piece
        xcb_window_t requestor;
        xcb_atom_t property, type;
        Items items;  // keeps `rest` alive
        std::span<const std::byte> rest;
    };

    bool OwnsClipboard();
    void Run();
    void Serve();
    void Answer(const xcb_selection_request_event_t& request);
    bool Deliver(const xcb_selection_request_event_t& request, xcb_atom_t property);
    void Continue(const xcb_property_notify_event_t& event);

    X11Connection connection_;
    xcb_window_t window_;
    int wakeUp_;       // an event descriptor
    std::mutex lock_;  // for all that follows
    bool ends_ = false;
    bool isAlone_ = false;  // belongs to its thread
    Items items_;
    std::list<Transfer> transfers_;
    std::thread thread_;
};

// Fetches the first of these types that the clipboard has, from whoever owns it.
std::optional<ClipboardItem> PasteFromX11(std::span<const std::string> types, const std::stop_token& stop = {});

}  // namespace native
