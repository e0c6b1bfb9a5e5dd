/*
 * Escapes text for use in addresses and splits an HTTP address into host, path and port. Both
 * encoders run through one helper that works on UTF-8 bytes, and they differ only in which ASCII
 * characters stay. The splitter cuts the text up first and checks the pieces at the end, so a
 * rejected address raises and returns no parts.
 */
#include "io/YURL.h"

#include <algorithm>

#include "core/YCharFilter.h"
#include "core/YException.h"
#include "core/YUtf.h"

namespace {

template <class Stays>
YString Encode(std::u16string_view text, const Stays& stays) {
    static constexpr char16_t kDigits[] = u"0123456789ABCDEF";
    YString encoded;
    for (const char byte : YUtf8FromUtf16(text)) {
        const auto code = static_cast<unsigned char>(byte);
        // Bytes from 0x80 up do not reach the filter: "é" is C3 A9 in UTF-8 and becomes "%C3%A9".
        if (code < 0x80 && stays(code))
            encoded.AppendChar(code);
        else
            encoded.AppendChar(u'%').AppendChar(kDigits[code >> 4]).AppendChar(kDigits[code & 15]);
    }
    return encoded;
}

}  // namespace

YString YURLEncode(std::u16string_view text, std::u16string_view stays) {
    return Encode(text, [&](char16_t code) {
        return YCharFilter::AlphaStrictFilter.Accepts(code) || stays.find(code) != std::u16string_view::npos;
    });
}

YString YURLEncodePath(std::u16string_view path) {
    // A percent sign stays, so "a%20b" is not escaped twice.
    return Encode(path, [](char16_t code) { return code > u' ' && code != 0x7F; });
}

YURLParts YSplitURL(const YString& url) {
    constexpr std::u16string_view kProtocolEnd = u"://";
    constexpr int kHighestPort = 65535;
    const int protocolEnd = url.FindNoCase(kProtocolEnd);
    const bool isHttp = protocolEnd < 0 || YSameName(url.Mid(0, protocolEnd), u"http");
    std::u16string_view rest = url;
    if (protocolEnd >= 0)
        rest.remove_prefix(static_cast<size_t>(protocolEnd) + kProtocolEnd.size());
    const size_t pathStart = std::min(rest.find_first_of(u"/?"), rest.size());
    const std::u16string_view host = rest.substr(0, pathStart);
    const size_t hostEnd = std::min(host.find(u':'), host.size());

    YURLParts parts;
    parts.host = YString(host.substr(0, hostEnd));
    const std::u16string_view path = rest.substr(pathStart);
    // "host?a=b" has no slash, so its path becomes "/?a=b".
    parts.path = path.starts_with(u'/') ? YString(path) : u"/" + YString(path);
    // Kept in 64 bits for the check below: 70000 would wrap to 4464 in the 16 bits of the port.
    const int64_t port = YString(host.substr(std::min(hostEnd + 1, host.size()))).ToInt64();
    if (port != 0)
        parts.port = static_cast<uint16_t>(port);
    const bool isClean = std::ranges::none_of(rest, [](char16_t c) { return c <= u' ' || c == 0x7F; });
    if (!isHttp || !isClean || parts.host.IsEmpty() || port < 0 || port > kHighestPort)
        YRaise(YErrorCode::Argument, u"\"{0}\" is not an address that can be used.", url);
    return parts;
}
