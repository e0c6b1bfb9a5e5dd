#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/window/Backend.h"
#include "platform/window/X11Clipboard.h"
#include "platform/window/X11Connection.h"
#include "platform/window/X11Drop.h"
#include "platform/window/X11Keyboard.h"

namespace native {

// Real windows on an X server, free or inside the window of a host, with or without a window manager.
class X11Backend : public Backend {
public:
    X11Backend();  // throws std::runtime_error when there is no display
    ~X11Backend() override;

    void CreateWindow(WindowId window, const std::string& title, Rect rect, WindowId owner) override;
    void Reparent(WindowId window, std::uintptr_t host, Rect rect) override;
    void DestroyWindow(WindowId window) override;
    void Place(WindowId window, Rect rect) override;
    Point Origin(WindowId window) override;
    bool IsHostVisible(WindowId window) override;
    void Map(WindowId window, ShowAs how) override;
    void Raise(WindowId window) override;
    void SetTitle(WindowId window, const std::string& title) override;
    void SetShape(WindowId window, std::span<const Rect> parts) override;
    void SetLimits(WindowId window, Point smallest, Point largest) override;
    void AcceptFiles(WindowId window, bool accept) override;
    void GiveFocus(WindowId window) override;
    void Grab(WindowId popup) override;
    Point Pointer() override;
    std::uint8_t Modifiers() override;
    bool CanControlPointer() override { return !isXwayland_; }
    void Warp(Point pointer) override;
    std::string TitleUnderPointer() override;
    void PassKeyToHost(WindowId window, std::uint64_t press) override;
    CursorId MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot) override;
    void FreeCursor(CursorId cursor) override;
    void SetCursor(WindowId window, CursorId cursor) override;
    void Put(WindowId window, const std::uint32_t* pixels, int stride, Rect rect) override;
    void DrawLines(WindowId window, std::span<const std::string> lines, Point first, int lineHeight) override;
    std::vector<Screen> Screens() override;
    void OfferClipboard(std::vector<ClipboardItem> items) override;
    std::shared_ptr<ClipboardRequest> RequestClipboard(std::vector<std::string> types,
                                                       std::function<void()> onEnd) override;
    void Flush() override { xcb_flush(connection_); }
    void Read(const Report& report) override;
    void Wait(std::int64_t milliseconds) override;
    void Wake() override;
    std::int64_t NowMs() override;
    int Descriptor() override { return connection_.Descriptor(); }

    xcb_window_t Handle(WindowId window) const;  // none when the host has destroyed it

private:
    struct PointerState {
        Point place;  // on the screen
        std::uint8_t modifiers = 0;
    };

    // How the host shows an editor.
    struct HostView {
        bool isVisible = false;
        bool isFrame = false;  // its window is one that no window manager may touch
        Point origin;          // on the screen

        bool operator==(const HostView&) const = default;
    };
    struct Window {
        std::string title;
        Rect rect;
        WindowId owner = 0;
        bool acceptsFiles = false;
        Point smallest, largest;
        std::optional<std::vector<Rect>> shape;
        CursorId cursor = 0;

        xcb_window_t handle = XCB_NONE;
        xcb_window_t host = XCB_NONE;
        bool mapped = false;
        bool minimised = false;
        std::uint32_t mapRequest = 0;  // states from before it are out of date
        bool embedded = false;         // the host speaks XEMBED,
        bool framed = false;           // or only seems to: nobody in its frame hands a key on
        std::optional<HostView> view;  // as the server said last
        xcb_get_window_attributes_cookie_t askedState{};
        xcb_translate_coordinates_cookie_t askedOrigin{};  // 0 while no answer is on its way
        std::int64_t askedAt = 0;
        std::int64_t placedAt = 0;
        std::int64_t checkAt = 0;  // when to see where somebody else has put it; 0: no need
    };

    bool FindVisual(std::uint8_t depth);
    Window* Find(xcb_window_t handle);
    bool PutInto(xcb_window_t parent, xcb_window_t handle);  // false when there is no such parent
    void MakeHandle(WindowId id, xcb_window_t parent);
    void DropHandle(Window& window);
    void ApplyLook(const Window& window);
    void TellWindowManager(const Window& window);
    void TellSizes(const Window& window);
    const Window* FindHosted(const Window& window) const;
    xcb_window_t TopOfHost(const Window& hosted);
    xcb_window_t FindTop(xcb_window_t window);
    bool HasWindowManager();
    const Window* FindWanted();  // which is to have the focus, as long as there is hope
    void AskForFocus();
    void AskAgainForFocus();
    void NotePress(xcb_timestamp_t time);
    bool TakeFocus(WindowId id, int patienceMs);
    Window* FindFocused();       // null while another program has the focus
    bool IsFocusOnFreeWindow();  // or on its way there
    void TryGrab();
    void GrabHelp();
    std::string TitleOf(xcb_window_t handle);
    const HostView& LookAtHost(Window& window);
    const PointerState& AskPointer();
    std::vector<Screen> AskScreens();
    bool IsOfQt(xcb_window_t top);
    bool HasModalDialog(xcb_window_t top);

    void Hear(const xcb_generic_event_t& event, const Report& report);
    void HearButton(const xcb_button_press_event_t& event, Input input, const Report& report);
    void HearCrossing(const xcb_enter_notify_event_t& event, Input input, const Report& report);
    void HearKey(const xcb_key_press_event_t& event, Input input, const Report& report);
    void HearFocus(const xcb_generic_event_t& event, Input input, const Report& report);
    void HearExpose(const xcb_expose_event_t& event, Input input, const Report& report);
    void HearMessage(const xcb_client_message_event_t& event, Input input, const Report& report);
    void HearConfigure(const xcb_configure_notify_event_t& event, Window& window);
    void HearProperty(const xcb_property_notify_event_t& event, Window& window, Input input, const Report& report);
    void HearDrop(const xcb_selection_notify_event_t& event, Input input, const Report& report);
    void HearParent(const xcb_reparent_notify_event_t& event, Window& window, Input input, const Report& report);
    void LoseHost(Window& window, Input input, const Report& report);
    bool CheckPlaces(const Report& report);
    bool IsOlder(const xcb_generic_event_t& event, std::uint32_t request) const;

    X11Connection connection_;
    X11Keyboard keyboard_;
    std::map<xcb_keycode_t, int> keys_;  // what each press meant: its release may come after that of a modifier
    X11Drop drop_;
    std::unique_ptr<X11ClipboardOwner> clipboard_;  // made by the first copy
    int wakeUp_;                                    // an event descriptor

    xcb_visualid_t visual_ = 0;  // 24 bits of colour; screens with 16 or 30 have it only together with alpha
    std::uint8_t depth_ = 0;
    std::uint32_t alpha_ = 0;  // makes a pixel opaque there
    xcb_colormap_t colors_ = XCB_NONE;
    xcb_gcontext_t context_ = XCB_NONE;
    std::vector<std::uint32_t> rows_;  // pixels on their way
    // Some desktops take the focus from every window that they saw being made: those for a host are made in here.
    xcb_window_t hiddenParent_ = XCB_NONE;
    std::uint32_t cursorFormat_ = 0;  // 0 when the server can't show pictures as a pointer
    bool hasMonitors_ = false;
    bool hasShapes_ = false;
    // Xwayland says that it has moved the pointer, but the next movement comes from where the hand really is. And the
    // desktop behind it decides who has the focus.
    const bool isXwayland_;
    // The host mustn't wait all the time for a server that is far away. So these answers are kept for a while:
    const bool isFar_ = connection_.IsFar();
    std::optional<PointerState> pointer_;        // until the next Read; input tells it, too
    std::vector<Screen> screens_;                // until the next Read
    std::pair<xcb_window_t, xcb_window_t> top_;  // of a host's window, until another view of that is seen

    std::map<WindowId, Window> windows_;
    std::map<xcb_window_t, WindowId> ids_;

    WindowId focus_ = 0;  // the last window that was to have it
    bool focusArrived_ = true;
    std::int64_t focusAskedAt_ = 0;
    std::uint32_t focusRequest_ = 0;  // reports from before it are out of date
    WindowId grabWanted_ = 0;
    bool grabbed_ = false;
    WindowId hovered_ = 0;                // has the pointer
    std::uint8_t held_ = 0;               // buttons, as Modifier bits
    std::int64_t pressedAt_ = 0;          // a button in an embedded window, on Xwayland
    xcb_timestamp_t pressTime_ = 0;       // the same by the server's clock
    xcb_window_t helpHost_ = XCB_NONE;    // whose F1 we grab, or grabbed last,
    xcb_window_t helpEditor_ = XCB_NONE;  // for this window in it
    std::uint32_t warpRequest_ = 0;
    std::atomic<std::int64_t> readAgainAt_ = 0;  // Wait reads it without a lock
};

}  // namespace native
