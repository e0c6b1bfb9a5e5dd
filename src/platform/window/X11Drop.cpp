/*
 * Plays the receiving side of the XDND protocol. Hear notes the source and whether it offers files
 * when a drag enters, answers each position, and asks for the data on a drop. The data comes later
 * as a selection event, which Receive turns into paths before it tells the source that the drop is
 * finished. The source and the offer noted on entering apply until the next drag enters.
 */
#include "platform/window/X11Drop.h"

#include <algorithm>
#include <charconv>

namespace native {

namespace {

constexpr std::uint32_t kVersion = 5;

// "a%20b" becomes "a b". A percent sign without two hexadecimal digits behind it stays as it is,
// as in "%zz" or a final "%2".
std::string Decoded(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); i++) {
        unsigned char code = 0;
        const char* digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            decoded += static_cast<char>(code);
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

}  // namespace

void X11Drop::Accept(xcb_window_t window, bool accept) {
    if (accept)
        connection_.SetNumbers(window, "XdndAware", "ATOM", std::vector{kVersion});
    else
        xcb_delete_property(connection_, window, connection_.Atom("XdndAware"));
}

void X11Drop::Hear(const xcb_client_message_event_t& message) {
    const std::uint32_t* data = message.data.data32;
    const auto is = [&](const char* type) { return message.type == connection_.Atom(type); };
    if (is("XdndEnter")) {
        source_ = data[0];
        // The message has room for three types; unused places are zero.
        std::vector<std::uint32_t> types(data + 2, data + 5);
        if (data[1] & 1)  // more than three
            types = connection_.GetProperty(source_, connection_.Atom("XdndTypeList")).Numbers();
        hasFiles_ = std::ranges::count(types, connection_.Atom("text/uri-list")) > 0;
    } else if (is("XdndPosition")) {
        // Both coordinates share one number, x in the upper half: 0x012C0064 is (300, 100). The
        // signed type keeps places left of or above the origin negative.
        place_ = {static_cast<std::int16_t>(data[2] >> 16), static_cast<std::int16_t>(data[2] & 0xFFFF)};
        Answer("XdndStatus", message.window, hasFiles_);
    } else if (is("XdndDrop")) {
        // Only starts the transfer; the result arrives as an event for Receive. Without files
        // there is nothing to wait for, so the source hears the end at once.
        if (hasFiles_)
            xcb_convert_selection(connection_, message.window, connection_.Atom("XdndSelection"),
                                  connection_.Atom("text/uri-list"), connection_.Atom("QUELLFORM_DROP"), data[2]);
        else
            Answer("XdndFinished", message.window, false);
    }
}

std::vector<std::string> X11Drop::Receive(const xcb_selection_notify_event_t& event) {
    if (event.selection != connection_.Atom("XdndSelection"))
        return {};
    // No property means that the source couldn't deliver. The list is then empty, and the source
    // still gets its final answer, as a refusal.
    const std::string list =
        event.property ? connection_.GetProperty(event.requestor, event.property, true).Text() : std::string();
    std::vector<std::string> files = FilesOfUriList(list);
    Answer("XdndFinished", event.requestor, !files.empty());
    return files;
}

void X11Drop::Answer(const std::string& type, xcb_window_t window, bool accepted) {
    const std::uint32_t action = accepted ? connection_.Atom("XdndActionCopy") : 0;
    // The two messages place the action differently. The zeros of the status are an empty
    // rectangle, which asks the source to keep reporting each move.
    if (type == "XdndStatus")
        connection_.SendMessage(source_, source_, type, std::vector<std::uint32_t>{window, accepted, 0, 0, action});
    else
        connection_.SendMessage(source_, source_, type, std::vector<std::uint32_t>{window, accepted, action});
}

std::vector<std::string> FilesOfUriList(std::string_view list) {
    static constexpr std::string_view kScheme = "file:";
    std::vector<std::string> files;
    while (!list.empty()) {
        const std::size_t end = std::min(list.find_first_of("\r\n"), list.size());
        std::string_view line = list.substr(0, end);
        // Takes one character of the line end. With "\r\n" an empty line follows, which the test
        // for the scheme skips.
        list.remove_prefix(std::min(end + 1, list.size()));
        if (!line.starts_with(kScheme))
            continue;
        line.remove_prefix(kScheme.size());
        if (line.starts_with("//"))  // the name of this computer may follow
            line.remove_prefix(std::min(line.find('/', 2), line.size()));
        if (line.starts_with('/'))
            files.push_back(Decoded(line));
    }
    return files;
}

}  // namespace native
