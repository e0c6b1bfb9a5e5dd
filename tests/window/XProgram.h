#pragma once

#include <xcb/xcbext.h>

#include <functional>

#include "platform/window/Message.h"
#include "platform/window/X11Connection.h"

namespace native {

// To the program that has asked for a selection.
inline void TellThatItIsThere(X11Connection& connection, const xcb_selection_request_event_t& request) {
    xcb_selection_notify_event_t answer{};
    answer.response_type = XCB_SELECTION_NOTIFY;
    answer.requestor = request.requestor;
    answer.selection = request.selection;
    answer.target = request.target;
    answer.property = request.property;
    xcb_send_event(connection, 0, request.requestor, 0, reinterpret_cast<const char*>(&answer));
}

// Another program on the same display: it has windows of its own, and it can move the pointer and press keys.
class XProgram {
public:
    X11Connection connection;

    xcb_window_t MakeWindow(Rect rect, xcb_window_t parent = XCB_NONE, bool managed = false) {
        const xcb_window_t window = xcb_generate_id(connection);
        const std::uint32_t values[] = {0x202020, !managed, XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_KEY_PRESS};
        xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, parent ? parent : connection.Root(),
                          static_cast<std::int16_t>(rect.left), static_cast<std::int16_t>(rect.top),
                          static_cast<std::uint16_t>(rect.Width()), static_cast<std::uint16_t>(rect.Height()), 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                          XCB_CW_BACK_PIXEL | XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK, values);
        xcb_map_window(connection, window);
        Sync();
        return window;
    }

    void Sync() {
        Reply<xcb_get_input_focus_reply_t>(
            xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr));
    }

    // Asks the window manager, which answers one after the other: it has done all that it heard before when the
    // function says so. Without a manager that is at once.
    std::function<bool()> AskManager() {
        const auto has = [this](xcb_window_t window, const char* property) {
            return connection.GetProperty(window, connection.Atom(property)).type != XCB_ATOM_NONE;
        };
        if (!has(connection.Root(), "_NET_SUPPORTING_WM_CHECK"))
            return [] { return true; };
        const xcb_window_t window = xcb_generate_id(connection);
        xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, connection.Root(), 0, 0, 1, 1, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
        connection.SendMessage(connection.Root(), window, "_NET_REQUEST_FRAME_EXTENTS", {},
                               XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY);
        return [=] { return has(window, "_NET_FRAME_EXTENTS"); };
    }

    xcb_window_t ParentOf(xcb_window_t window) {
        const Reply<xcb_query_tree_reply_t> tree(
            xcb_query_tree_reply(connection, xcb_query_tree(connection, window), nullptr));
        return tree ? tree->parent : static_cast<xcb_window_t>(XCB_NONE);
    }

    Point SizeOf(xcb_window_t window) {
        const Reply<xcb_get_geometry_reply_t> size(
            xcb_get_geometry_reply(connection, xcb_get_geometry(connection, window), nullptr));
        return size ? Point{size->width, size->height} : Point{};
    }

    void MoveTo(int x, int y) { Fake(XCB_MOTION_NOTIFY, 0, x, y); }
    void MoveBy(int x, int y) { Fake(XCB_MOTION_NOTIFY, 1, x, y); }
    void Press(int button = 1) { Fake(XCB_BUTTON_PRESS, button); }
    void Release(int button = 1) { Fake(XCB_BUTTON_RELEASE, button); }
    void KeyDown(int code) { Fake(XCB_KEY_PRESS, code); }
    void KeyUp(int code) { Fake(XCB_KEY_RELEASE, code); }

    // From now on it owns the clipboard. Other programs get the text only while this one takes its events.
    void Copy(const std::string& text) {
        copied_ = text;
        const xcb_window_t window = MakeWindow({0, 0, 1, 1});
        xcb_unmap_window(connection, window);
        xcb_set_selection_owner(connection, window, connection.Atom("CLIPBOARD"), XCB_CURRENT_TIME);
        Sync();
    }
    // Answers false when it has met an error, at which many programs end.
    bool TakeEvents() {
        bool isFine = true;
        Sync();
        while (const Reply<xcb_generic_event_t> event{xcb_poll_for_event(connection)}) {
            isFine = isFine && event->response_type != 0;
            if (EventType(*event) == XCB_SELECTION_REQUEST) {
                Answer(reinterpret_cast<const xcb_selection_request_event_t&>(*event));
                Sync();
            }
        }
        return isFine;
    }

    // The colour of one pixel of the screen, without alpha.
    std::uint32_t ColorAt(int x, int y) { return Pixels(connection.Root(), {x, y, x + 1, y + 1})[0]; }

    std::vector<std::uint32_t> Pixels(xcb_drawable_t drawable, Rect rect, std::uint32_t mask = 0xFFFFFF) {
        const auto cookie =
            xcb_get_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, drawable, static_cast<std::int16_t>(rect.left),
                          static_cast<std::int16_t>(rect.top), static_cast<std::uint16_t>(rect.Width()),
                          static_cast<std::uint16_t>(rect.Height()), ~0u);
        const Reply<xcb_get_image_reply_t> image(xcb_get_image_reply(connection, cookie, nullptr));
        std::vector<std::uint32_t> pixels(static_cast<std::size_t>(rect.Width() * rect.Height()));
        if (image)
            std::copy_n(reinterpret_cast<const std::uint32_t*>(xcb_get_image_data(image.get())), pixels.size(),
                        pixels.begin());
        for (std::uint32_t& pixel : pixels)
            pixel &= mask;
        return pixels;
    }

private:
    void Answer(const xcb_selection_request_event_t& request) {
        connection.SetText(request.requestor, request.property, request.target, copied_);
        TellThatItIsThere(connection, request);
    }

    // A request of the extension XTEST, which has no package of its own on every system.
    void Fake(int type, int detail, int x = 0, int y = 0) {
        static xcb_extension_t extension{"XTEST", 0};
        struct {
            std::uint8_t major, minor;
            std::uint16_t length;
            std::uint8_t type, detail;
            std::uint16_t unused1;
            std::uint32_t time, root, unused2[2];
            std::int16_t x, y;
            std::uint32_t unused3;
            std::uint16_t unused4;
            std::uint8_t unused5, device;
        } request{};
        static_assert(sizeof request == 36);
        request.type = static_cast<std::uint8_t>(type);
        request.detail = static_cast<std::uint8_t>(detail);
        request.x = static_cast<std::int16_t>(x);
        request.y = static_cast<std::int16_t>(y);
        iovec parts[4]{};
        parts[2] = {&request, sizeof request};
        const xcb_protocol_request_t protocol{2, &extension, 2, 1};
        xcb_send_request(connection, 0, parts + 2, &protocol);
        Sync();
    }

    std::string copied_;
};

}  // namespace native
