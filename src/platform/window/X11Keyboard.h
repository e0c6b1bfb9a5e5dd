#pragma once

#include <xcb/xcb.h>

#include <cstdint>
#include <memory>
#include <string>

struct xkb_context;
struct xkb_keymap;
struct xkb_state;
struct xkb_compose_state;

namespace native {

// Tells what a key of the user's layout means and what it writes, accents that need two strokes included.
class X11Keyboard {
public:
    explicit X11Keyboard(xcb_connection_t* connection);

    bool HearChange(const xcb_generic_event_t& event);  // answers whether it was about the layout

    // `state` is the modifier mask of the key event.
    int KeyOf(xcb_keycode_t code, std::uint16_t state);
    xcb_keycode_t CodeOf(int key);                                   // 0: the keyboard has none
    std::u16string TextOf(xcb_keycode_t code, std::uint16_t state);  // only once for each press

private:
    struct FreeContext {
        void operator()(xkb_context* context) const;
    };
    struct FreeKeymap {
        void operator()(xkb_keymap* keymap) const;
    };
    struct FreeState {
        void operator()(xkb_state* state) const;
    };
    struct FreeCompose {
        void operator()(xkb_compose_state* compose) const;
    };

    void Reload();
    void Update(std::uint16_t state);

    xcb_connection_t* connection_;
    bool knowsServer_ = false;                       // by XKB; else only the keysyms are known
    std::uint8_t changeEvent_ = XCB_MAPPING_NOTIFY;  // how the server tells of another layout
    std::unique_ptr<xkb_context, FreeContext> context_;
    std::unique_ptr<xkb_keymap, FreeKeymap> keymap_;
    std::unique_ptr<xkb_state, FreeState> state_;
    std::unique_ptr<xkb_compose_state, FreeCompose> compose_;  // null where the system has no tables
};

}  // namespace native
