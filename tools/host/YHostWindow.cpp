/*
 * Opens an X11 window on a connection of its own, has the editor open inside it and carries events
 * between the two. The owner calls Serve again and again; each round waits briefly, handles the
 * events that came and gives the editor its turn. Sizes travel both ways, and size_ holds the last
 * one agreed on, which keeps the two sides from answering each other forever.
 */
#include "tools/host/YHostWindow.h"

#include <poll.h>

#include <cstdlib>
#include <cstring>

#include "core/YException.h"

namespace {

constexpr int kServeMs = 20;

// XCB allocates replies and events with malloc, so they go back through free.
template <class T>
using Owned = std::unique_ptr<T, decltype([](T* memory) { std::free(memory); })>;

}  // namespace

YHostWindow::YHostWindow(YHostedEditor& editor, const std::string& title)
    : editor_(editor), connection_(xcb_connect(nullptr, nullptr)), size_(editor.GetSize()) {
    xcb_connection_t* x = connection_.get();
    // xcb_connect doesn't answer null on failure; the error has to be asked for.
    if (xcb_connection_has_error(x))
        throw YException(u"There is no display to show the editor on.");
    if (size_.width < 1 || size_.height < 1)
        throw YException(u"The plug-in has no editor to show.");
    const xcb_screen_t* screen = xcb_setup_roots_iterator(xcb_get_setup(x)).data;
    window_ = xcb_generate_id(x);
    // The values must stand in the order of their mask bits, back pixel before event mask.
    const std::uint32_t values[] = {screen->black_pixel, XCB_EVENT_MASK_STRUCTURE_NOTIFY};
    xcb_create_window(x, XCB_COPY_FROM_PARENT, window_, screen->root, 0, 0, static_cast<std::uint16_t>(size_.width),
                      static_cast<std::uint16_t>(size_.height), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, screen->root_visual,
                      XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK, values);
    xcb_change_property(x, XCB_PROP_MODE_REPLACE, window_, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, 8,
                        static_cast<std::uint32_t>(title.size()), title.data());
    // Having announced this protocol, the window gets a message when the user closes it, instead
    // of being cut off by the window manager.
    closing_ = GetAtom("WM_DELETE_WINDOW");
    xcb_change_property(x, XCB_PROP_MODE_REPLACE, window_, GetAtom("WM_PROTOCOLS"), XCB_ATOM_ATOM, 32, 1, &closing_);
    xcb_map_window(x, window_);
    // Requests wait in a buffer until now, and the editor needs the window to exist.
    xcb_flush(x);

    // Set before Open, so that a size wished for during opening is already heard.
    editor_.onWish = [this](YHostedEditor::YSize size) {
        SetSize(size);
        return true;
    };
    isOpen_ = editor_.Open(window_);
    if (!isOpen_)
        throw YException(u"The editor refused to open.");
}

YHostWindow::~YHostWindow() {
    if (!isOpen_)  // the plug-in may have gone
        return;
    // The window ends with connection_, which is destroyed after this body, so the editor must
    // close first.
    editor_.Close();
    editor_.onWish = [](YHostedEditor::YSize) { return false; };
}

xcb_atom_t YHostWindow::GetAtom(const char* name) {
    const auto cookie = xcb_intern_atom(connection_.get(), false, static_cast<std::uint16_t>(std::strlen(name)), name);
    const Owned<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(connection_.get(), cookie, nullptr));
    return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

void YHostWindow::SetSize(YHostedEditor::YSize size) {
    size_ = size;
    const std::uint32_t values[] = {static_cast<std::uint32_t>(size.width), static_cast<std::uint32_t>(size.height)};
    xcb_configure_window(connection_.get(), window_, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
    xcb_flush(connection_.get());
}

bool YHostWindow::Handle(const xcb_generic_event_t& event) {
    // The top bit marks events sent by another client, as the window manager's closing message is.
    switch (event.response_type & 0x7F) {
        case XCB_CLIENT_MESSAGE:
            return reinterpret_cast<const xcb_client_message_event_t&>(event).data.data32[0] != closing_;
        case XCB_CONFIGURE_NOTIFY: {
            const auto& change = reinterpret_cast<const xcb_configure_notify_event_t&>(event);
            const YHostedEditor::YSize size{change.width, change.height};
            // Also stops the echo of SetSize. If the user drags to 500 x 300 and the editor
            // settles on 400 x 300, the window is set back, and the event for that equals size_.
            if (change.window != window_ || size == size_)
                return true;
            size_ = editor_.Resize(size);
            if (size_ != size)
                SetSize(size_);
            return true;
        }
        default:
            return true;
    }
}

bool YHostWindow::Serve() {
    pollfd state{xcb_get_file_descriptor(connection_.get()), POLLIN, 0};
    poll(&state, 1, kServeMs);
    // One wake-up can stand for several events, so the queue is emptied.
    while (const Owned<xcb_generic_event_t> event{xcb_poll_for_event(connection_.get())})
        if (!Handle(*event))
            return false;
    editor_.Serve();
    return !xcb_connection_has_error(connection_.get());
}

// The round of Serve lets the editor run without its window. isOpen_ stays set, so the destructor
// still closes the editor.
void YHostWindow::DestroyFirst() {
    xcb_destroy_window(connection_.get(), window_);
    xcb_flush(connection_.get());
    Serve();
}
