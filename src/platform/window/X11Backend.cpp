/*
 * Drives windows on an X server over one XCB connection: their making and placing, pixels, focus,
 * grabs, cursors, screens and clipboard. A WindowId leads to a record in windows_, and ids_ leads
 * back from the server's handle. The record outlives the handle, so a window can be dropped and
 * made anew with the same title, cursor and shape. A window is either free, a child of the root
 * that a window manager may handle, or hosted in a foreign window, and many methods branch on
 * window.host. While isFar_ is set, answers about host, pointer and screens are kept to save round
 * trips.
 */
#include "platform/window/X11Backend.h"

#include <sys/eventfd.h>
#include <unistd.h>
#include <xcb/randr.h>
#include <xcb/render.h>
#include <xcb/xcbext.h>
#include <xcb/xfixes.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>

#include "platform/window/ClipboardFormats.h"
#include "platform/window/ClipboardRequest.h"
#include "platform/window/Keys.h"
#include "platform/window/X11Protocol.h"

namespace native {

namespace {

constexpr std::uint32_t kWindowEvents =
    XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE |
    XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE |
    XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION |
    XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW;
// A pointer grab takes pointer events only, and the server refuses a mask with key bits. TryGrab
// asks for the keyboard separately.
constexpr std::uint32_t kGrabEvents = XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
                                      XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_ENTER_WINDOW |
                                      XCB_EVENT_MASK_LEAVE_WINDOW;

constexpr std::uint32_t kForWindowManager =  // who hears a message to the root window
    XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;

// How long after GiveFocus a refused request may still be repeated.
constexpr int kFocusPatienceMs = 1000;
constexpr int kFarPauseMs = 20;  // between two looks at a host: each answer wakes it

}  // namespace

// The visual comes first, since colour map, drawing context and windows all depend on its depth.
// The extensions after it are optional: without them windows stay rectangular, the whole display
// counts as one screen, and MakeCursor answers 0.
X11Backend::X11Backend()
    : keyboard_(connection_),
      drop_(connection_),
      wakeUp_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)),
      isXwayland_(connection_.KnowsAtom("RANDR Emulation")) {  // no other server has it
    // Depth 24 is preferred because it has no alpha that would have to be filled in. FindVisual
    // leaves depth_ and alpha_ at the last depth tried, so the order of the two calls counts.
    if (!FindVisual(24) && !FindVisual(32))
        throw std::runtime_error("The display shows too few colours.");
    colors_ = xcb_generate_id(connection_);
    xcb_create_colormap(connection_, XCB_COLORMAP_ALLOC_NONE, colors_, connection_.Root(), visual_);

    // A drawing context works with drawables of the depth it was made for, and no window of that
    // depth exists yet. A pixmap of one pixel lends its depth, and the context stays valid after
    // the pixmap has gone.
    const xcb_pixmap_t pixmap = xcb_generate_id(connection_);
    xcb_create_pixmap(connection_, depth_, pixmap, connection_.Root(), 1, 1);
    context_ = xcb_generate_id(connection_);
    xcb_create_gc(connection_, context_, pixmap, 0, nullptr);
    xcb_free_pixmap(connection_, pixmap);

    // Never mapped. Reparent makes a window as its child before moving it to the host, so the
    // window never turns up on the root, where a window manager could claim it.
    hiddenParent_ = xcb_generate_id(connection_);
    xcb_create_window(connection_, XCB_COPY_FROM_PARENT, hiddenParent_, connection_.Root(), 0, 0, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);

    const auto has = [&](xcb_extension_t& extension) {
        return xcb_get_extension_data(connection_, &extension)->present != 0;
    };
    if (has(xcb_xfixes_id)) {
        // XFixes wants to hear the client's version before any other request of it, and regions as
        // window shapes came with version 2.
        const Reply<xcb_xfixes_query_version_reply_t> version(
            xcb_xfixes_query_version_reply(connection_, xcb_xfixes_query_version(connection_, 2, 0), nullptr));
        hasShapes_ = version && version->major_version >= 2;
    }
    if (has(xcb_randr_id)) {
        const Reply<xcb_randr_query_version_reply_t> version(
            xcb_randr_query_version_reply(connection_, xcb_randr_query_version(connection_, 1, 5), nullptr));
        // Monitors came with RandR 1.5: 1.4 fails here, while 1.6 and 2.0 pass.
        hasMonitors_ = version && (version->major_version > 1 || version->minor_version >= 5);
    }
    if (has(xcb_render_id)) {
        Reply<xcb_render_query_version_reply_t>(
            xcb_render_query_version_reply(connection_, xcb_render_query_version(connection_, 0, 5), nullptr));
        const Reply<xcb_render_query_pict_formats_reply_t> formats(
            xcb_render_query_pict_formats_reply(connection_, xcb_render_query_pict_formats(connection_), nullptr));
        // Looks for 32-bit pixels with alpha in the top byte and red in the next one, as
        // MakeCursor uploads them. If several formats fit, the last one stays.
        if (formats)
            for (auto format = xcb_render_query_pict_formats_formats_iterator(formats.get()); format.rem;
                 xcb_render_pictforminfo_next(&format))
                if (format.data->depth == 32 && format.data->direct.alpha_mask == 0xFF &&
                    format.data->direct.alpha_shift == 24 && format.data->direct.red_shift == 16)
                    cursorFormat_ = format.data->id;
    }
}

// Sets depth_ and alpha_ even when it finds nothing. At depth 32, alpha_ makes painted pixels
// opaque: Put turns 0x00336699 into 0xFF336699. The red mask makes sure that colours of the form
// 0xRRGGBB can go out without swapping bytes.
bool X11Backend::FindVisual(std::uint8_t depth) {
    depth_ = depth;
    alpha_ = depth == 32 ? 0xFF000000 : 0;
    for (auto offer = xcb_screen_allowed_depths_iterator(&connection_.Screen()); offer.rem; xcb_depth_next(&offer))
        for (auto visual = xcb_depth_visuals_iterator(offer.data); visual.rem; xcb_visualtype_next(&visual)) {
            const bool fits = offer.data->depth == depth && visual.data->_class == XCB_VISUAL_CLASS_TRUE_COLOR &&
                              visual.data->red_mask == 0xFF0000;
            // The first fitting visual is kept, but the root's own one replaces it if it fits too.
            if (fits && (!visual_ || visual.data->visual_id == connection_.Screen().root_visual))
                visual_ = visual.data->visual_id;
        }
    return visual_ != 0;
}

X11Backend::~X11Backend() {
    close(wakeUp_);
    if (clipboard_)
        X11ClipboardOwner::LeaveAlone(std::move(clipboard_));
}

// Throws for an unknown id, and gives XCB_NONE for a window whose handle was dropped.
xcb_window_t X11Backend::Handle(WindowId window) const { return windows_.at(window).handle; }

// Null for a handle that isn't ours. The second lookup can't fail, because DropHandle removes the
// entry in ids_ before DestroyWindow erases the record.
X11Backend::Window* X11Backend::Find(xcb_window_t handle) {
    const auto id = ids_.find(handle);
    return id == ids_.end() ? nullptr : &windows_.at(id->second);
}

void X11Backend::CreateWindow(WindowId id, const std::string& title, Rect rect, WindowId owner) {
    windows_[id] = {.title = title, .rect = rect, .owner = owner};
    MakeHandle(id, connection_.Root());
}

// A window that changes between free and hosted becomes a new one for the server, so that no window manager lays claim
// to it.
void X11Backend::Reparent(WindowId id, std::uintptr_t host, Rect rect) {
    Window& window = windows_.at(id);
    // This also clears `mapped`, so the window stays hidden after the change until Map is called.
    DropHandle(window);
    window.rect = rect;
    window.host = XCB_NONE;
    // The record stays without a handle, and Place and Map then do nothing on the server.
    if (!host && xcb_connection_has_error(connection_))
        return;  // the host closes an editor that is gone already
    MakeHandle(id, host ? hiddenParent_ : connection_.Root());
    if (!host)
        return;
    const auto parent = static_cast<xcb_window_t>(host);
    // XEMBED version 0 with the flag that asks to be shown. It is set before the move, so an
    // embedder can read it as soon as the window arrives.
    connection_.SetNumbers(window.handle, "_XEMBED_INFO", "_XEMBED_INFO", std::vector<std::uint32_t>{0, 1});
    if (!PutInto(parent, window.handle))
        throw std::runtime_error("The window of the host is gone.");
    // Set only after the move has worked. When PutInto fails, the window remains below
    // hiddenParent_ and doesn't count as hosted.
    window.host = parent;
}

// Pure Data 0.53 hands over a window that the server hasn't heard of yet, since its own connection holds it back. On
// Wayland others hand over a small number that no window of a program can have.
bool X11Backend::PutInto(xcb_window_t parent, xcb_window_t handle) {
    constexpr int kPatienceMs = 1000;
    constexpr std::chrono::milliseconds kPause{5};
    // The upper bits of a resource id name the client that made it. With a mask of 0x1FFFFF,
    // 0x04A00003 has such bits and may still appear, while 7 has none and is given up at the first
    // error.
    const bool mayAppear = parent & ~xcb_get_setup(connection_)->resource_id_mask;
    for (const std::int64_t end = NowMs() + kPatienceMs;; std::this_thread::sleep_for(kPause)) {
        const auto cookie = xcb_reparent_window_checked(connection_, handle, parent, 0, 0);
        const Reply<xcb_generic_error_t> error(xcb_request_check(connection_, cookie));
        // Only an unknown window is worth another try. Success and any other error end the loop at
        // once, and so does an id that can't appear. Otherwise it tries again every 5 ms for about
        // a second, blocking the thread meanwhile.
        if (!error || error->error_code != XCB_WINDOW || !mayAppear || NowMs() > end)
            return !error;
    }
}

void X11Backend::MakeHandle(WindowId id, xcb_window_t parent) {
    Window& window = windows_.at(id);
    window.handle = xcb_generate_id(connection_);
    // The values must stand in the order of their mask bits. Border and colour map can't be left
    // out: by default they come from the parent, and the server refuses that when depth or visual
    // differ. The gravity keeps the picture at the top left while the size changes.
    const std::uint32_t values[] = {0, XCB_GRAVITY_NORTH_WEST, kWindowEvents, colors_};
    const auto cookie = xcb_create_window_checked(
        connection_, depth_, window.handle, parent, static_cast<std::int16_t>(window.rect.left),
        static_cast<std::int16_t>(window.rect.top), static_cast<std::uint16_t>(SizeOf(window.rect.Width())),
        static_cast<std::uint16_t>(SizeOf(window.rect.Height())), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, visual_,
        XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY | XCB_CW_EVENT_MASK | XCB_CW_COLORMAP, values);
    // Waits for the server's verdict, so that a failure shows here as an exception and the handle
    // enters ids_ only if the window exists.
    const Reply<xcb_generic_error_t> error(xcb_request_check(connection_, cookie));
    if (error || xcb_connection_has_error(connection_)) {  // somebody may have closed the connection with a window
        window.handle = XCB_NONE;
        throw std::runtime_error("The display could not make a window.");
    }
    ids_[window.handle] = id;
    ApplyLook(window);
}

// Puts the record back into the state without a server window. Title, cursor, shape and limits
// stay, and MakeHandle uses them for the next handle. Works on a record without a handle, too.
void X11Backend::DropHandle(Window& window) {
    if (window.handle) {
        ids_.erase(window.handle);
        xcb_destroy_window(connection_, window.handle);
    }
    window.handle = window.host = XCB_NONE;
    window.mapped = window.minimised = window.embedded = window.framed = false;
    window.checkAt = 0;
    // top_ was found by way of a hosted window, and the next host may lie in another top window.
    if (std::exchange(window.view, {}))
        top_ = {};
    // LookAtHost may have questions under way. Nobody will fetch their answers now, and XCB would
    // keep them in its queue.
    if (const unsigned asked = std::exchange(window.askedOrigin, {}).sequence) {
        xcb_discard_reply(connection_, window.askedState.sequence);
        xcb_discard_reply(connection_, asked);
    }
    // With hovered_ at 0, GrabHelp only gives the F1 key back to the host.
    if (hovered_ && &windows_.at(hovered_) == &window) {
        hovered_ = 0;
        GrabHelp();
    }
}

void X11Backend::DestroyWindow(WindowId id) {
    DropHandle(windows_.at(id));
    windows_.erase(id);
    Flush();
}

// Sends the whole look stored in the record, for a new handle as well as after a change. The title
// goes into two properties, because older window managers and tools read WM_NAME alone.
void X11Backend::ApplyLook(const Window& window) {
    connection_.SetText(window.handle, connection_.Atom("_NET_WM_NAME"), connection_.Atom("UTF8_STRING"), window.title);
    connection_.SetText(window.handle, XCB_ATOM_WM_NAME, connection_.Atom("UTF8_STRING"), window.title);
    xcb_change_window_attributes(connection_, window.handle, XCB_CW_CURSOR,
                                 std::vector{static_cast<std::uint32_t>(window.cursor)}.data());
    drop_.Accept(window.handle, window.acceptsFiles);
    // A shape without a value leaves the rectangle as it is. A shape that is set but has no parts
    // makes an empty region, and nothing of the window remains visible.
    if (!window.shape || !hasShapes_)
        return;
    std::vector<xcb_rectangle_t> parts;
    for (const Rect& part : *window.shape)
        parts.push_back({static_cast<std::int16_t>(part.left), static_cast<std::int16_t>(part.top),
                         static_cast<std::uint16_t>(part.Width()), static_cast<std::uint16_t>(part.Height())});
    const xcb_xfixes_region_t region = xcb_generate_id(connection_);
    // The bounding shape: it cuts off painting and also lets clicks outside it through to what
    // lies below.
    constexpr xcb_shape_kind_t kOutline = 0;
    xcb_xfixes_create_region(connection_, region, static_cast<std::uint32_t>(parts.size()), parts.data());
    xcb_xfixes_set_window_shape_region(connection_, window.handle, kOutline, 0, 0, region);
    // The server has copied the region into the window's shape, so it can go at once.
    xcb_xfixes_destroy_region(connection_, region);
}

void X11Backend::Place(WindowId id, Rect rect) {
    Window& window = windows_.at(id);
    // Stored even without a handle, since MakeHandle takes position and size from here.
    window.rect = rect;
    if (!window.handle)
        return;
    window.placedAt = NowMs();
    // The hints go out before the request itself, so that a window manager that checks one against
    // the other reads the new numbers.
    if (!window.host)
        TellSizes(window);
    const std::uint32_t values[] = {static_cast<std::uint32_t>(rect.left), static_cast<std::uint32_t>(rect.top),
                                    SizeOf(rect.Width()), SizeOf(rect.Height())};
    xcb_configure_window(connection_, window.handle,
                         XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT,
                         values);
}

// A hosted window goes through LookAtHost and may get a kept answer, while a free one asks the
// server at each call. If the question fails, the position last asked for or reported has to do.
Point X11Backend::Origin(WindowId id) {
    Window& window = windows_.at(id);
    if (window.host)
        return LookAtHost(window).origin;
    const auto cookie = xcb_translate_coordinates(connection_, window.handle, connection_.Root(), 0, 0);
    const Reply<xcb_translate_coordinates_reply_t> place(xcb_translate_coordinates_reply(connection_, cookie, nullptr));
    return place ? Point{place->dst_x, place->dst_y} : Point{window.rect.left, window.rect.top};
}

bool X11Backend::IsHostVisible(WindowId id) {
    Window& window = windows_.at(id);
    return !window.host || LookAtHost(window).isVisible;
}

// On a display that is far away the last answer counts until the next one has arrived.
const X11Backend::HostView& X11Backend::LookAtHost(Window& window) {
    // A sequence number other than 0 means that a question is still under way, so no second one is
    // sent. Otherwise two go out together: first the host's state, then our place on the root.
    if (!window.askedOrigin.sequence) {
        if (isFar_ && window.view && NowMs() - window.askedAt < kFarPauseMs)
            return *window.view;
        window.askedAt = NowMs();
        window.askedState = xcb_get_window_attributes(connection_, window.host);
        window.askedOrigin = xcb_translate_coordinates(connection_, window.handle, connection_.Root(), 0, 0);
    }
    void* answer = nullptr;
    // Waits only if the display is near or there is no earlier view to give. Otherwise it polls:
    // if a question sent at 0 ms is answered after 50 ms, calls until then get the old view, and
    // the first call after that gets the new one.
    if (!isFar_ || !window.view)
        answer = xcb_wait_for_reply(connection_, window.askedOrigin.sequence, nullptr);
    else if (!xcb_poll_for_reply(connection_, window.askedOrigin.sequence, &answer, nullptr))
        return *window.view;
    const Reply<xcb_translate_coordinates_reply_t> place(static_cast<xcb_translate_coordinates_reply_t*>(answer));
    // Asked before the origin, and the server answers in order, so this reply is here already and
    // costs no further wait.
    const Reply<xcb_get_window_attributes_reply_t> state(
        xcb_get_window_attributes_reply(connection_, window.askedState, nullptr));
    window.askedOrigin = {};
    const HostView view{.isVisible = state && state->map_state == XCB_MAP_STATE_VIEWABLE,
                        .isFrame = state && state->override_redirect,
                        .origin = place ? Point{place->dst_x, place->dst_y} : Point{window.rect.left, window.rect.top}};
    if (window.view != view)
        top_ = {};  // the host may have moved it to another window
    window.view = view;
    return *window.view;
}

void X11Backend::Map(WindowId id, ShowAs how) {
    Window& window = windows_.at(id);
    if (!window.handle)
        return;
    // Only a window manager can minimise, and only a free window. Without one, Minimised ends in
    // the plain unmapping below.
    const bool byManager = how == ShowAs::Minimised && !window.host && HasWindowManager();
    // An empty request that marks a point in the stream. Events carry the number of the last
    // request handled, so those with a lower number were sent before the change that follows.
    window.mapRequest = xcb_no_operation(connection_).sequence;
    window.minimised = how == ShowAs::Minimised;
    if (byManager) {
        // A manager minimises only what it manages, so a hidden window is mapped first. `mapped`
        // stays true while it is minimised.
        if (!std::exchange(window.mapped, true)) {
            TellWindowManager(window);
            xcb_map_window(connection_, window.handle);
        }
        connection_.SendMessage(connection_.Root(), window.handle, "WM_CHANGE_STATE", std::vector{kIconic},
                                kForWindowManager);
        return;
    }
    window.mapped = how != ShowAs::Hidden && how != ShowAs::Minimised;
    if (!window.mapped) {
        xcb_unmap_window(connection_, window.handle);
        if (window.host)
            return;
        // Also tells a window manager that had minimised the window.
        xcb_unmap_notify_event_t gone{};
        // A minimised window may be unmapped already, and then the real request above causes no
        // event. ICCCM has the client send this one to the root to withdraw the window.
        gone.response_type = XCB_UNMAP_NOTIFY;
        gone.event = connection_.Root();
        gone.window = window.handle;
        xcb_send_event(connection_, 0, connection_.Root(), kForWindowManager, reinterpret_cast<const char*>(&gone));
        return;
    }
    if (!window.host) {
        // The server looks at this flag at the moment of mapping. A popup with it bypasses the
        // window manager, so it must be set before, and taken back when the same window is later
        // shown in another way.
        const std::uint32_t unmanaged = how == ShowAs::Popup;
        xcb_change_window_attributes(connection_, window.handle, XCB_CW_OVERRIDE_REDIRECT, &unmanaged);
        TellWindowManager(window);
    }
    xcb_map_window(connection_, window.handle);
    if (how == ShowAs::Popup)
        Raise(id);
}

// The library paints captions and borders itself.
void X11Backend::TellWindowManager(const Window& window) {
    static const std::string kState = "_NET_WM_STATE";
    const auto set = [&](const std::string& property, const std::string& type, std::vector<std::uint32_t> numbers) {
        connection_.SetNumbers(window.handle, property, type, numbers);
    };
    set("_MOTIF_WM_HINTS", "_MOTIF_WM_HINTS", {2, 0, 0, 0, 0});
    set("WM_HINTS", "WM_HINTS", {3, 1, 1, 0, 0, 0, 0, 0, 0});  // takes input, begins in the normal state
    set("_NET_WM_PID", "CARDINAL", {static_cast<std::uint32_t>(getpid())});
    // WM_CLASS holds two strings, each with a closing zero: 9 + 1 + 9 + 1 = 20 bytes. Without the
    // length the view would end at the first zero.
    connection_.SetText(window.handle, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING,
                        std::string_view("quellform\0Quellform\0", 20));
    // Without "_NET_WM_PING": desktops would take a host that is busy for dead and offer to end it.
    connection_.SetAtoms(window.handle, "WM_PROTOCOLS", std::vector<std::string>{"WM_DELETE_WINDOW"});
    connection_.SetAtoms(
        window.handle, "_NET_WM_WINDOW_TYPE",
        std::vector<std::string>{window.owner ? "_NET_WM_WINDOW_TYPE_DIALOG" : "_NET_WM_WINDOW_TYPE_NORMAL"});
    const Window* hosted = FindHosted(window);
    std::vector<std::string> states;
    if (!hosted)  // else they would also cover the host's dialogs
        states.push_back(kState + "_ABOVE");
    if (window.owner)
        states.insert(states.end(), {kState + "_SKIP_TASKBAR", kState + "_SKIP_PAGER"});
    connection_.SetAtoms(window.handle, kState, states);
    const auto owner = windows_.find(window.owner);
    const bool isOwnerFree = owner != windows_.end() && !owner->second.host && owner->second.mapped;
    // A free owner that is shown comes first, then the host's top window. If there is neither, the
    // property isn't touched.
    if (const xcb_window_t below = isOwnerFree ? owner->second.handle : hosted ? TopOfHost(*hosted) : XCB_NONE)
        set("WM_TRANSIENT_FOR", "WINDOW", {below});
    TellSizes(window);
}

// Fills the 18 numbers of WM_SIZE_HINTS: flags first, then position, size, and the limits at 5 to
// 8. Position and size are marked as chosen by both user and program, so that the manager keeps
// them instead of placing the window itself. Without limits the flags are 15 | 512 = 527.
void X11Backend::TellSizes(const Window& window) {
    constexpr std::uint32_t kChosen = 1 | 2 | 4 | 8, kGravity = 512;
    std::vector<std::uint32_t> hints(18);
    hints[0] = kChosen | kGravity;
    hints[1] = static_cast<std::uint32_t>(window.rect.left);
    hints[2] = static_cast<std::uint32_t>(window.rect.top);
    hints[3] = SizeOf(window.rect.Width());
    hints[4] = SizeOf(window.rect.Height());
    // Limits count only if a largest size is set. A smallest size alone is not passed on.
    if (window.largest != Point{}) {
        hints[0] |= kSmallest | kLargest;
        hints[5] = SizeOf(window.smallest.x);
        hints[6] = SizeOf(window.smallest.y);
        hints[7] = SizeOf(window.largest.x);
        hints[8] = SizeOf(window.largest.y);
    }
    // Static gravity: the position means the window itself, not a frame that the manager might put
    // around it.
    hints[17] = XCB_GRAVITY_STATIC;
    connection_.SetNumbers(window.handle, "WM_NORMAL_HINTS", "WM_SIZE_HINTS", hints);
}

// The editor that a window belongs to. Where none is known, any of them.
const X11Backend::Window* X11Backend::FindHosted(const Window& window) const {
    // Climbs from owner to owner, beginning with the window itself, so an editor finds itself and
    // a dialog of a dialog finds the editor at the end of the chain.
    for (const Window* owner = &window; owner;) {
        if (owner->host)
            return owner;
        const auto next = windows_.find(owner->owner);
        owner = next == windows_.end() ? nullptr : &next->second;
    }
    const auto any = std::ranges::find_if(windows_, [](const auto& entry) { return entry.second.host != XCB_NONE; });
    return any == windows_.end() ? nullptr : &any->second;
}

// The window of the host that its user moves about, so that our free windows stay above it.
xcb_window_t X11Backend::TopOfHost(const Window& hosted) {
    // A near display is asked each time. A far one keeps the answer for the same host until
    // LookAtHost sees a change or a handle with a view is dropped.
    if (!isFar_ || top_.first != hosted.host || !top_.second)
        top_ = {hosted.host, FindTop(hosted.host)};
    return top_.second;
}

xcb_window_t X11Backend::FindTop(xcb_window_t window) {
    const xcb_atom_t managed = connection_.Atom("WM_STATE");
    for (;;) {
        // Window managers put WM_STATE on the windows they manage, so the climb stops below the
        // manager's own frame. Without a manager it ends at the last window before the root.
        if (connection_.GetProperty(window, managed).type)
            return window;
        const Reply<xcb_query_tree_reply_t> tree(
            xcb_query_tree_reply(connection_, xcb_query_tree(connection_, window), nullptr));
        // A failed question means that the window has gone, and then there is no top window to
        // name.
        if (!tree || !tree->parent || tree->parent == connection_.Root())
            return tree ? window : static_cast<xcb_window_t>(XCB_NONE);
        window = tree->parent;
    }
}

// The property on the root can outlive a manager that crashed. So the window it names must exist
// and name itself as well, which a leftover number fails to do.
bool X11Backend::HasWindowManager() {
    const xcb_atom_t check = connection_.Atom("_NET_SUPPORTING_WM_CHECK");
    const std::vector<std::uint32_t> manager = connection_.GetProperty(connection_.Root(), check).Numbers();
    return !manager.empty() && connection_.GetProperty(manager[0], check).Numbers() == manager;
}

void X11Backend::Raise(WindowId id) {
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(connection_, windows_.at(id).handle, XCB_CONFIG_WINDOW_STACK_MODE, &above);
}

void X11Backend::SetTitle(WindowId id, const std::string& title) {
    windows_.at(id).title = title;
    ApplyLook(windows_.at(id));
}

void X11Backend::SetShape(WindowId id, std::span<const Rect> parts) {
    windows_.at(id).shape.emplace(parts.begin(), parts.end());
    ApplyLook(windows_.at(id));
}

void X11Backend::SetLimits(WindowId id, Point smallest, Point largest) {
    Window& window = windows_.at(id);
    window.smallest = smallest;
    window.largest = largest;
    TellSizes(window);
}

void X11Backend::AcceptFiles(WindowId id, bool accept) {
    Window& window = windows_.at(id);
    if (std::exchange(window.acceptsFiles, accept) != accept)
        drop_.Accept(window.handle, accept);
}

// Asks at once and leaves the wish in focus_. A new window is often not visible yet and gets
// refused, and AskAgainForFocus repeats the request while FindWanted allows it.
void X11Backend::GiveFocus(WindowId id) {
    focus_ = id;
    focusAskedAt_ = NowMs();
    focusArrived_ = false;
    AskForFocus();
}

const X11Backend::Window* X11Backend::FindWanted() {
    const auto wanted = windows_.find(focus_);
    // Asked at 5000, a repeat at 6000 still goes out and one at 6001 doesn't. Without the limit, a
    // late try could pull the focus away from a window that the user has chosen since.
    const bool isOver = NowMs() - focusAskedAt_ > kFocusPatienceMs;
    return isOver || wanted == windows_.end() || !wanted->second.mapped ? nullptr : &wanted->second;
}

void X11Backend::AskForFocus() {
    const Window* window = FindWanted();
    if (!window)
        return;
    // In XEMBED the embedder decides about the focus, so it is asked first. The direct request
    // below follows in either case.
    if (window->embedded)
        connection_.SendMessage(window->host, window->host, "_XEMBED",
                                std::vector<std::uint32_t>{XCB_CURRENT_TIME, kRequestFocus});
    // If the window vanishes, the focus falls back to its parent. The number of the request lets a
    // later answer be matched to it.
    focusRequest_ = xcb_set_input_focus(connection_, XCB_INPUT_FOCUS_PARENT, window->handle, XCB_CURRENT_TIME).sequence;
}

// Until the window has appeared, server and window manager refuse.
void X11Backend::AskAgainForFocus() {
    if (!focusArrived_)
        AskForFocus();
}

// 0 only releases. An active grab is given up before the next one, since TryGrab does nothing
// while grabbed_ is set. The wish stays in grabWanted_ if the server refuses.
void X11Backend::Grab(WindowId popup) {
    grabWanted_ = popup;
    if (std::exchange(grabbed_, false)) {
        xcb_ungrab_pointer(connection_, XCB_CURRENT_TIME);
        xcb_ungrab_keyboard(connection_, XCB_CURRENT_TIME);
    }
    TryGrab();
}

// Refused while the host holds a button or the popup has not appeared: Read tries again.
void X11Backend::TryGrab() {
    if (!grabWanted_ || grabbed_)
        return;
    const xcb_window_t popup = windows_.at(grabWanted_).handle;
    // The 1 lets our own windows receive pointer events as usual. What happens elsewhere is
    // reported to the popup, which can so notice a click outside.
    const auto cookie = xcb_grab_pointer(connection_, 1, popup, kGrabEvents, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC,
                                         XCB_NONE, XCB_NONE, XCB_CURRENT_TIME);
    const Reply<xcb_grab_pointer_reply_t> pointer(xcb_grab_pointer_reply(connection_, cookie, nullptr));
    grabbed_ = pointer && pointer->status == XCB_GRAB_STATUS_SUCCESS;
    if (!grabbed_)
        return;
    const auto keys =
        xcb_grab_keyboard(connection_, 1, popup, XCB_CURRENT_TIME, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
    // Waits for the answer and drops it: the pointer alone decides whether the grab counts as
    // held.
    Reply<xcb_grab_keyboard_reply_t>(xcb_grab_keyboard_reply(connection_, keys, nullptr));
}

// F1 is offered to the editor below the pointer first, but many hosts give the keyboard to a window of theirs beside
// it, and the server tells us nothing. So the key is taken from them while the pointer stands there. Those that speak
// XEMBED hand it on themselves.
void X11Backend::GrabHelp() {
    // Any key with any modifier: this clears all four grabs made below, before the editor under
    // the pointer may have changed the host.
    if (helpHost_)
        xcb_ungrab_key(connection_, XCB_GRAB_ANY, helpHost_, XCB_MOD_MASK_ANY);
    const Window* editor = hovered_ ? &windows_.at(hovered_) : nullptr;
    // No grab is needed where the key arrives anyway: with the focus in a window of ours, or in a
    // host that speaks XEMBED.
    if (!editor || !editor->host || editor->embedded || FindFocused())
        return;
    const xcb_keycode_t key = keyboard_.CodeOf(kF1);
    if (!key)
        return;
    helpHost_ = TopOfHost(*editor);
    helpEditor_ = editor->handle;
    constexpr std::uint16_t kCaps = XCB_MOD_MASK_LOCK, kNum = XCB_MOD_MASK_2, kBoth = kCaps | kNum;
    // A key grab fits one exact state of the modifiers. Without the extra three, F1 would go to
    // the host as soon as Caps Lock or Num Lock is on. Num Lock is usually the second modifier.
    for (std::uint16_t locks : {std::uint16_t{0}, kCaps, kNum, kBoth})
        xcb_grab_key(connection_, 0, helpHost_, locks, key, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
}

Point X11Backend::Pointer() { return AskPointer().place; }
std::uint8_t X11Backend::Modifiers() { return AskPointer().modifiers; }

// On a far display the first answer is kept until pointer_ is set anew or reset. A failed question
// stores a default state, so the result can be read in any case.
const X11Backend::PointerState& X11Backend::AskPointer() {
    if (isFar_ && pointer_)
        return *pointer_;
    const Reply<xcb_query_pointer_reply_t> pointer(
        xcb_query_pointer_reply(connection_, xcb_query_pointer(connection_, connection_.Root()), nullptr));
    pointer_ = PointerState();
    if (pointer)
        pointer_ = {{pointer->root_x, pointer->root_y}, ModifiersOf(pointer->mask)};
    return *pointer_;
}

void X11Backend::Warp(Point pointer) {
    warpRequest_ = xcb_warp_pointer(connection_, XCB_NONE, connection_.Root(), 0, 0, 0, 0,
                                    static_cast<std::int16_t>(pointer.x), static_cast<std::int16_t>(pointer.y))
                       .sequence;
    // Has to come before the question, or a far display would answer with the old place and wait
    // for nothing.
    pointer_.reset();
    Pointer();  // the move has happened when the answer is here, or a drag loses half of its way
}

std::string X11Backend::TitleUnderPointer() {
    // Goes down from the root to the child under the pointer, one level at a time, and stops at
    // the first window with a title. The outermost title wins, and the loop ends where there is no
    // further child.
    for (xcb_window_t window = connection_.Root(); window;) {
        const Reply<xcb_query_pointer_reply_t> pointer(
            xcb_query_pointer_reply(connection_, xcb_query_pointer(connection_, window), nullptr));
        window = pointer ? pointer->child : static_cast<xcb_window_t>(XCB_NONE);
        if (const std::string title = window ? TitleOf(window) : ""; !title.empty())
            return title;
    }
    return {};
}

std::string X11Backend::TitleOf(xcb_window_t handle) {
    const std::string title = connection_.GetProperty(handle, connection_.Atom("_NET_WM_NAME")).Text();
    return title.empty() ? connection_.GetProperty(handle, XCB_ATOM_WM_NAME).Text() : title;
}

// Decides whether a key that we don't use goes to the host, and to which window. From a dialog of
// ours only plain Space gets through, and not while the host shows a modal dialog. From an editor
// a letter goes to whoever made the target window, but Escape and Enter only to clients that
// listen for keys there.
void X11Backend::PassKeyToHost(WindowId id, std::uint64_t press) {
    xcb_key_press_event_t event = UnpackKey(press);
    const int key = keyboard_.KeyOf(event.detail, event.state);
    const bool isPlain = !(event.state & (XCB_MOD_MASK_SHIFT | XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_1));
    const Window& window = windows_.at(id);
    const bool isFromDialog = !window.host;  // ours lie in no window of the host
    if (isFromDialog && !(isPlain && key == kSpace))
        return;  // of their keys the host hears Space alone, which plays
    // A dialog has no host of its own, so the key goes to that of the editor it belongs to.
    const Window* hosted = FindHosted(window);
    const xcb_window_t top = hosted ? TopOfHost(*hosted) : XCB_NONE;
    if (!top)
        return;
    // While the host has the focus, and only the pointer stands over the editor, Enter is its own.
    if (isPlain && event.detail == keyboard_.CodeOf(kEnter) && FindFocused() && IsOfQt(top))
        return;
    // It could press a button of the host's dialog.
    const bool couldAnswerHost = key == kEscape || key == kEnter || HasModalDialog(top);
    // Even Space could press the focused button of a modal dialog, so from our dialogs nothing
    // goes out then.
    if (isFromDialog && couldAnswerHost)
        return;

    // Newer toolkits listen for keys in another way, and hear of these only what goes to whoever made the window. What
    // could press a button there goes only to those who do listen for them.
    std::uint32_t listeners = XCB_EVENT_MASK_NO_EVENT;  // whoever made the window
    if (couldAnswerHost || isFromDialog)
        listeners = event.response_type == XCB_KEY_PRESS ? XCB_EVENT_MASK_KEY_PRESS : XCB_EVENT_MASK_KEY_RELEASE;
    // JUCE puts a window of its own around the editor that swallows keys.
    event.event = hosted->embedded || (hosted->framed && couldAnswerHost) ? hosted->host : top;
    event.root = connection_.Root();
    event.same_screen = 1;
    // The 1 lets the event climb to the parents if no client listens at the target. With an empty
    // mask it goes straight to the maker of the window.
    xcb_send_event(connection_, 1, event.event, listeners, reinterpret_cast<const char*>(&event));
}

// Qt presses a button by the main Enter, as in Audacity 4 the one that switches the effect off. JUCE has the first of
// these properties, too, and GTK the second one.
bool X11Backend::IsOfQt(xcb_window_t top) {
    return connection_.GetProperty(top, connection_.Atom("_XEMBED_INFO")).type &&
           connection_.GetProperty(top, connection_.Atom("WM_CLIENT_LEADER")).type;
}

// Toolkits hand what their windows hear on to the dialog that is open.
bool X11Backend::HasModalDialog(xcb_window_t top) {
    const xcb_atom_t state = connection_.Atom("_NET_WM_STATE"), modal = connection_.Atom("_NET_WM_STATE_MODAL");
    // The bits of an id that name its client. With a mask of 0x1FFFFF, 0x02600001 and 0x02600042
    // belong to one program, and 0x02800001 to another.
    const std::uint32_t program = ~xcb_get_setup(connection_)->resource_id_mask;
    auto windows = connection_.GetProperty(connection_.Root(), connection_.Atom("_NET_CLIENT_LIST")).Numbers();
    windows.push_back(top);  // also without a window manager
    return std::ranges::any_of(windows, [&](xcb_window_t window) {
        // The client is compared first, so only windows of the host's program cost a round trip
        // for their state.
        return (window & program) == (top & program) &&
               std::ranges::count(connection_.GetProperty(window, state).Numbers(), modal) > 0;
    });
}

// Uploads the pixels into a pixmap and has the Render extension make a cursor from it. Render
// expects colours that are already multiplied by their alpha. The caller gives the result back
// through FreeCursor; 0 stands for no cursor, and a window then shows that of its parent.
CursorId X11Backend::MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot) {
    if (!cursorFormat_ || width <= 0 || pixels.empty())
        return 0;
    const auto columns = static_cast<std::uint16_t>(width);
    // The height follows from the number of pixels: 1024 at a width of 32 make 32 rows. An
    // incomplete last row is left out.
    const auto rows = static_cast<std::uint16_t>(pixels.size() / static_cast<std::size_t>(width));
    const xcb_pixmap_t pixmap = xcb_generate_id(connection_);
    xcb_create_pixmap(connection_, 32, pixmap, connection_.Root(), columns, rows);
    const xcb_gcontext_t context = xcb_generate_id(connection_);
    xcb_create_gc(connection_, context, pixmap, 0, nullptr);
    xcb_put_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, pixmap, context, columns, rows, 0, 0, 0, 32,
                  columns * rows * 4u, reinterpret_cast<const std::uint8_t*>(pixels.data()));
    const xcb_render_picture_t picture = xcb_generate_id(connection_);
    xcb_render_create_picture(connection_, picture, pixmap, cursorFormat_, 0, nullptr);
    const xcb_cursor_t cursor = xcb_generate_id(connection_);
    xcb_render_create_cursor(connection_, cursor, picture, static_cast<std::uint16_t>(hotSpot.x),
                             static_cast<std::uint16_t>(hotSpot.y));
    // The cursor doesn't need its sources any more, so all three helpers can go.
    xcb_render_free_picture(connection_, picture);
    xcb_free_gc(connection_, context);
    xcb_free_pixmap(connection_, pixmap);
    return cursor;
}

void X11Backend::FreeCursor(CursorId cursor) {
    if (!cursor)
        return;
    // Records must forget the id, or the next ApplyLook would send a cursor that no longer exists.
    for (auto& [id, window] : windows_)
        if (window.cursor == cursor)
            window.cursor = 0;  // the server keeps showing it until the next one comes
    xcb_free_cursor(connection_, static_cast<xcb_cursor_t>(cursor));
}

void X11Backend::SetCursor(WindowId id, CursorId cursor) {
    Window& window = windows_.at(id);
    // Sends nothing if the cursor is the same, so repeated calls cost no request.
    if (std::exchange(window.cursor, cursor) == cursor)
        return;
    const auto value = static_cast<std::uint32_t>(cursor);
    xcb_change_window_attributes(connection_, window.handle, XCB_CW_CURSOR, &value);
}

// `pixels` points at the corner of the whole picture, not of `rect`, and `stride` counts pixels,
// not bytes. The rectangle must have a width, since the number of rows in a request is divided by
// it.
void X11Backend::Put(WindowId id, const std::uint32_t* pixels, int stride, Rect rect) {
    const Window& window = windows_.at(id);
    const int width = rect.Width();
    // The server's limit counts units of four bytes, and 64 bytes are left for the head of the
    // request. With a limit of 65535 units, 262076 bytes remain. A row of 800 pixels takes 3200,
    // so 81 rows fit, and 600 rows go out in eight requests.
    const std::uint32_t largest = xcb_get_maximum_request_length(connection_) * 4 - 64;
    const int rowsAtOnce = std::max(static_cast<int>(largest / (static_cast<std::uint32_t>(width) * 4)), 1);
    for (int top = rect.top; top < rect.bottom; top += rowsAtOnce) {
        const int rows = std::min(rowsAtOnce, rect.bottom - top);
        const std::uint32_t* first = pixels + std::ptrdiff_t(top) * stride + rect.left;
        // The protocol wants rows without gaps, and depth 32 wants its alpha filled in. If neither
        // applies, the pixels go out straight from the caller's memory. rows_ is a member so that
        // its memory serves the next strip and the next call.
        if (stride != width || alpha_) {
            rows_.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(rows));
            for (int y = 0; y < rows; y++)
                std::transform(first + std::ptrdiff_t(y) * stride, first + std::ptrdiff_t(y) * stride + width,
                               rows_.begin() + std::ptrdiff_t(y) * width,
                               [this](std::uint32_t pixel) { return pixel | alpha_; });
            first = rows_.data();
        }
        xcb_put_image(connection_, XCB_IMAGE_FORMAT_Z_PIXMAP, window.handle, context_,
                      static_cast<std::uint16_t>(width), static_cast<std::uint16_t>(rows),
                      static_cast<std::int16_t>(rect.left), static_cast<std::int16_t>(top), 0, depth_,
                      static_cast<std::uint32_t>(width * rows * 4), reinterpret_cast<const std::uint8_t*>(first));
    }
}

// Writes plain text with a font of the server, so it needs no painting of our own. It clears the
// whole window first.
void X11Backend::DrawLines(WindowId id, std::span<const std::string> lines, Point first, int lineHeight) {
    const Window& window = windows_.at(id);
    const xcb_font_t font = xcb_generate_id(connection_);
    xcb_open_font(connection_, font, 5, "fixed");
    const xcb_gcontext_t context = xcb_generate_id(connection_);
    // In the order of the mask bits: foreground, background, font. The foreground is light at
    // first, because the filling uses it, and turns dark afterwards for the letters.
    const std::uint32_t colors[] = {0xF0F0F0 | alpha_, 0xF0F0F0 | alpha_, font};
    xcb_create_gc(connection_, context, window.handle, XCB_GC_FOREGROUND | XCB_GC_BACKGROUND | XCB_GC_FONT, colors);
    const xcb_rectangle_t all{0, 0, static_cast<std::uint16_t>(window.rect.Width()),
                              static_cast<std::uint16_t>(window.rect.Height())};
    xcb_poly_fill_rectangle(connection_, window.handle, context, 1, &all);
    const std::uint32_t black = 0x101010 | alpha_;
    xcb_change_gc(connection_, context, XCB_GC_FOREGROUND, &black);
    for (const std::string& line : lines) {
        std::vector<xcb_char2b_t> characters;
        // The server takes two bytes for each character, the high one first: U+00E9 becomes 0x00,
        // 0xE9. A character beyond 16 bits arrives as two units.
        for (char16_t unit : FromUtf8(line))
            characters.push_back({static_cast<std::uint8_t>(unit >> 8), static_cast<std::uint8_t>(unit)});
        // The request stores the length in one byte, so a longer line is cut off at 255 units.
        characters.resize(std::min<std::size_t>(characters.size(), 255));
        // The position is that of the baseline, so the step comes before the drawing and the first
        // line ends up one line height below `first`.
        first.y += lineHeight;
        xcb_image_text_16(connection_, static_cast<std::uint8_t>(characters.size()), window.handle, context,
                          static_cast<std::int16_t>(first.x), static_cast<std::int16_t>(first.y), characters.data());
    }
    xcb_free_gc(connection_, context);
    xcb_close_font(connection_, font);
}

std::vector<Screen> X11Backend::Screens() {
    // On a far display the list is kept as long as it has entries. AskScreens returns at least
    // one, so an empty list means that nobody has asked yet or that it was cleared.
    if (!isFar_ || screens_.empty())
        screens_ = AskScreens();
    return screens_;
}

std::vector<Screen> X11Backend::AskScreens() {
    std::vector<Screen> screens;
    if (hasMonitors_) {
        const Reply<xcb_randr_get_monitors_reply_t> monitors(xcb_randr_get_monitors_reply(
            connection_, xcb_randr_get_monitors(connection_, connection_.Root(), 1), nullptr));
        if (monitors)
            for (auto monitor = xcb_randr_get_monitors_monitors_iterator(monitors.get()); monitor.rem;
                 xcb_randr_monitor_info_next(&monitor)) {
                const xcb_randr_monitor_info_t& info = *monitor.data;
                const Rect bounds{info.x, info.y, info.x + info.width, info.y + info.height};
                // The primary monitor goes to the front, and the others keep the server's order.
                // The work area begins as the full monitor and is narrowed below if the desktop
                // tells one.
                screens.insert(info.primary ? screens.begin() : screens.end(), Screen{bounds, bounds});
            }
    }
    // Without RandR 1.5, or if it names no monitor, the whole display is one screen.
    if (screens.empty()) {
        const Rect whole{0, 0, connection_.Screen().width_in_pixels, connection_.Screen().height_in_pixels};
        screens.push_back({whole, whole});
    }
    // One rectangle for each virtual desktop, around all monitors.
    const auto numbers = [&](const char* name) {
        return connection_.GetProperty(connection_.Root(), connection_.Atom(name)).Numbers();
    };
    const std::vector<std::uint32_t> areas = numbers("_NET_WORKAREA"), current = numbers("_NET_CURRENT_DESKTOP");
    // Each desktop takes four numbers: left, top, width and height. Those of desktop 2 begin at
    // index 8, so the list needs at least 12.
    const std::size_t first = current.empty() ? 0 : current[0] * std::size_t{4};
    // Properties may be left over from a manager that has gone, so they count only while one is
    // running. A list that is too short is ignored as well.
    if (!HasWindowManager() || areas.size() < first + 4)
        return screens;
    const auto at = [&](std::size_t i) { return static_cast<int>(areas[first + i]); };
    for (Screen& screen : screens) {
        // Cuts the common area down to each monitor: an area of 3840 by 1050 from the corner
        // leaves 1920, 0, 3840, 1050 of a right monitor with bounds 1920, 0, 3840, 1080. Where
        // nothing is left, the full monitor stays.
        const Rect left = screen.bounds.Common({at(0), at(1), at(0) + at(2), at(1) + at(3)});
        if (!left.IsEmpty())
            screen.workArea = left;
    }
    return screens;
}

void X11Backend::OfferClipboard(std::vector<ClipboardItem> items) {
    // Made with the first offer, so a program that never copies has no owner, and the destructor
    // has none to hand over.
    if (!clipboard_)
        clipboard_ = std::make_unique<X11ClipboardOwner>();
    clipboard_->Offer(std::move(items));
}

std::shared_ptr<ClipboardRequest> X11Backend::RequestClipboard(std::vector<std::string> types,
                                                               std::function<void()> onEnd) {
    // Takes the types along by value and nothing of this object, so the fetch doesn't depend on
    // the backend or on the caller's list. The token lets it be stopped early.
    const auto fetch = [types = std::move(types)](const std::stop_token& stop) { return PasteFromX11(types, stop); };
    return std::make_shared<ClipboardRequest>(fetch, std::move(onEnd));
}

}  // namespace native
