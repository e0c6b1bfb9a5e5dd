/*
 * Resizes the windows around an editor through an X connection of its own. It climbs from the
 * parent towards the root, works out the new size of each window and checks it against the limits
 * the window states. Only when the whole chain has passed are the requests sent, so a refusal
 * leaves the sizes as they were.
 */
#include "platform/window/HostWindows.h"

#include "platform/window/X11Connection.h"
#include "platform/window/X11Protocol.h"

namespace native {

namespace {

constexpr int kMostAround = 80;  // pixels of tools and borders around an editor

// A window whose hints are absent or short sets no limits. The first number holds flags that tell
// which of the limits count.
bool CanHave(X11Connection& connection, xcb_window_t window, Point size) {
    const std::vector<std::uint32_t> hints = connection.GetProperty(window, XCB_ATOM_WM_NORMAL_HINTS).Numbers();
    if (hints.size() < 9)
        return true;
    const auto at = [&](std::size_t i) { return static_cast<int>(hints[i]); };
    const bool isTooSmall = hints[0] & kSmallest && (size.x < at(5) || size.y < at(6));
    const bool isTooLarge = hints[0] & kLargest && (size.x > at(7) || size.y > at(8));
    return !isTooSmall && !isTooLarge;
}

}  // namespace

bool ResizeHostWindows(std::uintptr_t parent, Point before, Point wish) {
    struct Window {
        xcb_window_t handle;
        std::uint32_t size[2];
    };
    X11Connection connection;
    const xcb_atom_t managed = connection.Atom("WM_STATE");
    std::vector<Window> windows;
    for (auto handle = static_cast<xcb_window_t>(parent); handle != connection.Root();) {
        const Reply<xcb_get_geometry_reply_t> place(
            xcb_get_geometry_reply(connection, xcb_get_geometry(connection, handle), nullptr));
        const Reply<xcb_query_tree_reply_t> tree(
            xcb_query_tree_reply(connection, xcb_query_tree(connection, handle), nullptr));
        if (!place || !tree)
            return false;
        // Example: an editor of 400 by 300 in a window of 410 by 340 has 10 by 40 around it, so a
        // wish for 500 by 350 asks for 510 by 390.
        const Point around{place->width - before.x, place->height - before.y};
        const Point size{wish.x + around.x, wish.y + around.y};
        if (std::max(around.x, around.y) > kMostAround || !CanHave(connection, handle, size))
            return false;
        windows.push_back({handle, {SizeOf(size.x), SizeOf(size.y)}});
        // The window manager sets WM_STATE on the windows it manages, so the climb ends here, with
        // this window included.
        if (connection.GetProperty(handle, managed).type)
            break;
        handle = tree->parent;
    }
    for (const Window& window : windows)
        xcb_configure_window(connection, window.handle, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT,
                             window.size);
    // What was asked may be lost when the connection ends before an answer.
    const auto end = xcb_get_input_focus(connection);
    return Reply<xcb_get_input_focus_reply_t>(xcb_get_input_focus_reply(connection, end, nullptr)) && !windows.empty();
}

}  // namespace native
