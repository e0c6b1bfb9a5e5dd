#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/window/Message.h"
#include "platform/window/X11Connection.h"

namespace native {

// Takes files that are dragged from other programs onto our windows.
class X11Drop {
public:
    explicit X11Drop(X11Connection& connection) : connection_(connection) {}

    // Tells other programs whether the window takes files.
    void Accept(xcb_window_t window, bool accept);

    void Hear(const xcb_client_message_event_t& message);
    Point Place() const { return place_; }  // of the present drag, on the screen
    // Answers the dropped files when this event brings them.
    std::vector<std::string> Receive(const xcb_selection_notify_event_t& event);

private:
    void Answer(const std::string& type, xcb_window_t window, bool accepted);

    X11Connection& connection_;
    xcb_window_t source_ = XCB_NONE;  // of the present drag
    bool hasFiles_ = false;
    Point place_;
};

// The local files among the lines of a "text/uri-list".
std::vector<std::string> FilesOfUriList(std::string_view list);

}  // namespace native
