#include "platform/window/X11Keyboard.h"

#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon-x11.h>
#include <xkbcommon/xkbcommon.h>

#define explicit explicit_  // the C header names a field so
#include <xcb/xkb.h>
#undef explicit

#include <clocale>
#include <filesystem>

#include "platform/window/ClipboardFormats.h"
#include "platform/window/Keys.h"
#include "platform/window/OptionalCalls.h"
#include "platform/window/X11Connection.h"

namespace native {

namespace {

struct ServerKeyboard : OptionalCalls {
    static const ServerKeyboard& Get() {
        static const ServerKeyboard calls;
        return calls;
    }

    decltype(&xkb_x11_setup_xkb_extension) setUp = nullptr;
    decltype(&xkb_x11_get_core_keyboard_device_id) getDevice = nullptr;
    decltype(&xkb_x11_keymap_new_from_device) makeKeymap = nullptr;
    decltype(&xcb_xkb_per_client_flags) setFlags = nullptr;
    decltype(&xcb_xkb_per_client_flags_reply) getFlagsReply = nullptr;
    decltype(&xcb_xkb_select_events) selectEvents = nullptr;

private:
    ServerKeyboard() {
        // libxkbcommon-x11 reads what the libxkbcommon in use keeps inside, so both must come from the same folder.
        // Some hosts bring an old libxkbcommon alone.
        Dl_info used{};
        dladdr(reinterpret_cast<void*>(&xkb_context_new), &used);
        std::error_code failure;
        const std::string folder = std::filesystem::canonical(used.dli_fname, failure).parent_path();
        void* keymaps = dlopen((folder + "/libxkbcommon-x11.so.0").c_str(), RTLD_NOW);
        void* extension = dlopen("libxcb-xkb.so.1", RTLD_NOW);
        Find(keymaps, "xkb_x11_setup_xkb_extension", setUp);
        Find(keymaps, "xkb_x11_get_core_keyboard_device_id", getDevice);
        Find(keymaps, "xkb_x11_keymap_new_from_device", makeKeymap);
        Find(extension, "xcb_xkb_per_client_flags", setFlags);
        Find(extension, "xcb_xkb_per_client_flags_reply", getFlagsReply);
        Find(extension, "xcb_xkb_select_events", selectEvents);
    }
};

// Detectable auto-repeat: a key that is held repeats its press without releases between.
void StopRepeatedReleases(const ServerKeyboard& server, xcb_connection_t* connection) {
    constexpr std::uint32_t kFlag = XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT;
    const auto cookie = server.setFlags(connection, XCB_XKB_ID_USE_CORE_KBD, kFlag, kFlag, 0, 0, 0);
    Reply<xcb_xkb_per_client_flags_reply_t>(server.getFlagsReply(connection, cookie, nullptr));
}

// Whoever uses XKB hears nothing of a new layout otherwise.
void AskForChanges(const ServerKeyboard& server, xcb_connection_t* connection) {
    constexpr std::uint16_t kEvents = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
    constexpr std::uint16_t kParts = XCB_XKB_MAP_PART_KEY_TYPES | XCB_XKB_MAP_PART_KEY_SYMS |
                                     XCB_XKB_MAP_PART_MODIFIER_MAP | XCB_XKB_MAP_PART_VIRTUAL_MODS;
    server.selectEvents(connection, XCB_XKB_ID_USE_CORE_KBD, kEvents, 0, kEvents, kParts, kParts, nullptr);
}

std::string NameOf(xcb_keysym_t keysym) {
    char name[64];
    xkb_keysym_get_name(keysym == XKB_KEY_Mode_switch ? XKB_KEY_ISO_Level3_Shift : keysym, name, sizeof name);
    return name;
}

// The keyboard of a server without XKB. It gives each key one pair of keysyms, without and with Shift, and
// another one for AltGr, or Mode_switch as it was called then. Newer servers, which hide the extension from programs
// that they don't trust, have the pair of a second layout in between, and say that AltGr is held while it is active.
std::string DescribeKeys(xcb_connection_t* connection) {
    const int first = xcb_get_setup(connection)->min_keycode, last = xcb_get_setup(connection)->max_keycode;
    const auto keysCookie = xcb_get_keyboard_mapping(connection, static_cast<xcb_keycode_t>(first),
                                                     static_cast<std::uint8_t>(last - first + 1));
    const auto modifiersCookie = xcb_get_modifier_mapping(connection);
    const Reply<xcb_get_keyboard_mapping_reply_t> keys(xcb_get_keyboard_mapping_reply(connection, keysCookie, nullptr));
    const Reply<xcb_get_modifier_mapping_reply_t> modifiers(
        xcb_get_modifier_mapping_reply(connection, modifiersCookie, nullptr));
    if (!keys || !modifiers)
        return {};
    std::string codes, symbols;
    const int columns = keys->keysyms_per_keycode;
    const xcb_keysym_t* row = xcb_get_keyboard_mapping_keysyms(keys.get());
    bool hasSecondLayout = false;
    for (int i = 0; i <= last - first && columns > 4; i++)
        hasSecondLayout |= row[i * columns + 2] && row[i * columns + 2] != row[i * columns];
    const int withAltGr = columns > 4 && !hasSecondLayout ? 4 : 2;
    for (int code = first; code <= last; code++, row += columns) {
        const auto at = [&](int column) { return column < columns ? row[column] : XKB_KEY_NoSymbol; };
        const auto pairAt = [&](int column) {
            if (at(column + 1))
                return NameOf(at(column)) + "," + NameOf(at(column + 1));
            // A letter that stands alone means both of its cases.
            return NameOf(xkb_keysym_to_lower(at(column))) + "," + NameOf(xkb_keysym_to_upper(at(column)));
        };
        const std::string number = std::to_string(code);
        codes += "<" + number + ">=" + number + ";";
        // What the number pad writes without Num Lock stays so with it.
        const bool writes = at(0) >= XKB_KEY_KP_Multiply && at(0) <= XKB_KEY_KP_Equal;
        symbols += "key <" + number + ">{" + (writes ? "type=\"FOUR_LEVEL\"," : "") + "[" + pairAt(0) + "," +
                   pairAt(at(withAltGr) ? withAltGr : 0) + "]" + (hasSecondLayout ? ",[" + pairAt(2) + "]" : "") + "};";
    }
    const xcb_keycode_t* code = xcb_get_modifier_mapping_keycodes(modifiers.get());
    for (const std::string modifier : {"Shift", "Lock", "Control", "Mod1", "Mod2", "Mod3", "Mod4", "Mod5"})
        for (int i = 0; i < modifiers->keycodes_per_modifier; i++, code++)
            if (*code)
                symbols += "modifier_map " + modifier + "{<" + std::to_string(*code) + ">};";
    return "xkb_keymap{xkb_keycodes{" + codes + "};xkb_types{include \"complete\"};xkb_compat{include \"complete\"};" +
           "xkb_symbols{" + symbols + "};};";
}

// Edits, moves or belongs to the number pad, instead of only writing.
bool IsCommand(xkb_keysym_t keysym) { return keysym >= XKB_KEY_BackSpace && keysym <= XKB_KEY_Delete; }

}  // namespace

void X11Keyboard::FreeContext::operator()(xkb_context* context) const { xkb_context_unref(context); }
void X11Keyboard::FreeKeymap::operator()(xkb_keymap* keymap) const { xkb_keymap_unref(keymap); }
void X11Keyboard::FreeState::operator()(xkb_state* state) const { xkb_state_unref(state); }
void X11Keyboard::FreeCompose::operator()(xkb_compose_state* compose) const { xkb_compose_state_unref(compose); }

X11Keyboard::X11Keyboard(xcb_connection_t* connection)
    : connection_(connection), context_(xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES)) {
    // A library that the host brings along may look for the descriptions of keyboards where none are.
    xkb_context_include_path_append_default(context_.get());
    xkb_context_include_path_append(context_.get(), "/usr/share/X11/xkb");
    const ServerKeyboard& server = ServerKeyboard::Get();
    if (server.isThere &&
        server.setUp(connection, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
                     XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, &changeEvent_, nullptr)) {
        knowsServer_ = true;
        StopRepeatedReleases(server, connection);
        AskForChanges(server, connection);
    }
    Reload();

    const auto makeTable = [&](const char* locale) {
        return xkb_compose_table_new_from_locale(context_.get(), locale, XKB_COMPOSE_COMPILE_NO_FLAGS);
    };
    xkb_compose_table* table = makeTable(std::setlocale(LC_CTYPE, nullptr));
    if (!table)  // the name doesn't tell the encoding, as "es_CU", and stands for a table that can't be read
        table = makeTable("en_US.UTF-8");
    if (table)
        compose_.reset(xkb_compose_state_new(table, XKB_COMPOSE_STATE_NO_FLAGS));
    xkb_compose_table_unref(table);
}

bool X11Keyboard::HearChange(const xcb_generic_event_t& event) {
    if (EventType(event) != changeEvent_ && EventType(event) != XCB_MAPPING_NOTIFY)
        return false;
    Reload();
    return true;
}

void X11Keyboard::Reload() {
    const ServerKeyboard& server = ServerKeyboard::Get();
    const std::int32_t device = knowsServer_ ? server.getDevice(connection_) : -1;
    keymap_.reset(device < 0 ? xkb_keymap_new_from_string(context_.get(), DescribeKeys(connection_).c_str(),
                                                          XKB_KEYMAP_FORMAT_TEXT_V1, XKB_KEYMAP_COMPILE_NO_FLAGS)
                             : server.makeKeymap(context_.get(), connection_, device, XKB_KEYMAP_COMPILE_NO_FLAGS));
    state_.reset(keymap_ ? xkb_state_new(keymap_.get()) : nullptr);
}

void X11Keyboard::Update(std::uint16_t state) {
    xkb_state_update_mask(state_.get(), state & 0xFF, 0, 0, 0, 0, state >> 13 & 3);
}

int X11Keyboard::KeyOf(xcb_keycode_t code, std::uint16_t state) {
    if (!state_)
        return 0;
    Update(state);
    const xkb_keysym_t written = xkb_state_key_get_one_sym(state_.get(), code);
    // Shortcuts of a layout without Latin letters are those of its neighbour.
    const xkb_layout_index_t active = state >> 13 & 3, count = xkb_keymap_num_layouts_for_key(keymap_.get(), code);
    for (xkb_layout_index_t i = 0; i < count; i++) {
        const xkb_keysym_t* keysyms = nullptr;
        if (xkb_keymap_key_get_syms_by_level(keymap_.get(), code, (active + i) % count, 0, &keysyms) != 1)
            continue;
        // The number pad writes or moves, as Num Lock says, and some layouts have arrows on letters.
        const bool meansOther = IsCommand(written) || (IsCommand(keysyms[0]) && xkb_keysym_to_utf32(written));
        if (const int key = KeyFromKeysym(meansOther ? written : keysyms[0]))
            return key;
    }
    return 0;
}

xcb_keycode_t X11Keyboard::CodeOf(int key) {
    constexpr int kFirst = 8, kLast = 255;
    for (int code = kFirst; code <= kLast; code++)
        if (KeyOf(static_cast<xcb_keycode_t>(code), 0) == key)
            return static_cast<xcb_keycode_t>(code);
    return 0;
}

std::u16string X11Keyboard::TextOf(xcb_keycode_t code, std::uint16_t state) {
    if (!state_ || state & XCB_MOD_MASK_1)  // with Alt a key is a command
        return {};
    Update(state);
    char text[64] = {};
    xkb_compose_status status = XKB_COMPOSE_NOTHING;
    if (compose_ && xkb_compose_state_feed(compose_.get(), xkb_state_key_get_one_sym(state_.get(), code)) ==
                        XKB_COMPOSE_FEED_ACCEPTED)
        status = xkb_compose_state_get_status(compose_.get());
    if (status == XKB_COMPOSE_COMPOSED)
        xkb_compose_state_get_utf8(compose_.get(), text, sizeof text);
    else if (status == XKB_COMPOSE_NOTHING)
        xkb_state_key_get_utf8(state_.get(), code, text, sizeof text);
    if (text[0] == '\x7F')  // Delete writes nothing
        return {};
    return FromUtf8(text);
}

}  // namespace native
