/*
 * Sends one HTTP request over a TCP connection and reads the reply. OpenGet or Open stores the
 * request and connects, SendRequest writes it and reads the header, and Read then hands out the
 * body; this order is needed. One byte budget, bytesLeft_, first limits the header and then the
 * body, and one deadline covers the whole exchange, redirections included. YGetPage and YPostForm
 * run all these steps through Request.
 */
#include "io/YHTTPStream.h"

#include <cstring>

#include "core/YException.h"
#include "io/YPath.h"
#include "io/YURL.h"

namespace {

constexpr size_t kBufferSize = 4096;
constexpr int64_t kMaxHeaderSize = 64 << 10;
constexpr int64_t kMaxBodySize = 16 << 20;

// The pairs a, 1 and b, 2 become "a=1&b=2". Only values are encoded; names go in as they are.
YString EncodeFields(const YHTTPStream::Fields& fields) {
    YString encoded;
    for (const auto& [name, value] : fields)
        encoded.Append(encoded.IsEmpty() ? u"" : u"&").Append(name).Append(u"=").Append(YURLEncode(value));
    return encoded;
}

bool HasProtocol(std::u16string_view location) {
    return location.substr(std::min(location.find_first_of(u":/?"), location.size())).starts_with(u"://");
}

// Where a page leads to: "/x" stands at the root of the server, "x" beside the page, "?x" asks the page itself.
YString ResolvePath(const YString& page, const YString& location) {
    if (location.View().starts_with(u'/'))
        return location;
    // The old query is dropped first: from "/a/b?x=1", the location "?y=2" leads to "/a/b?y=2".
    const YString path(page.View().substr(0, page.View().find(u'?')));
    return location.View().starts_with(u'?') ? path + location : YCombinePath(YGetPathDirectory(path), location);
}

std::string Request(const YString& url, const YHTTPStream::Fields& fields, const std::stop_token& cancel,
                    decltype(&YHTTPStream::Open) open) {
    const YURLParts parts = YSplitURL(url);
    YHTTPStream stream;
    // Must come before opening, because connecting already obeys it. Prepare replaces only the
    // deadline and keeps the cancel token.
    stream.SetPatience({.cancel = cancel});
    (stream.*open)(parts.host, parts.path, fields, parts.port);
    if (!stream.SendRequest())
        YRaise(YErrorCode::HttpReply, u"The server has refused the request ({0} {1}).", stream.GetStatus(),
               stream.GetReason());
    std::string body;
    char block[4096];
    while (const size_t count = stream.Read(block, sizeof block))
        body.append(block, count);
    return body;
}

}  // namespace

void YHTTPStream::OpenGet(const YString& host, const YString& path, const Fields& fields, uint16_t port) {
    // Without a form, MakeRequest sends a GET, even if this object sent a POST before.
    form_.reset();
    const YString separator = path.FindChar(u'?') < 0 ? u"?" : u"&";
    Prepare(host, fields.empty() ? path : path + separator + EncodeFields(fields), port);
}

void YHTTPStream::Open(const YString& host, const YString& path, const Fields& fields, uint16_t port) {
    form_ = EncodeFields(fields).ToUtf8();
    Prepare(host, path, port);
}

void YHTTPStream::Prepare(const YString& host, const YString& path, uint16_t port) {
    // Whole megabytes only: a form of 2.5 MB counts as 2, which with the preset times gives 30 + 2
    // * 10 = 50 seconds.
    const auto megabytes = static_cast<int64_t>(form_ ? form_->size() >> 20 : 0);
    YNetPatience patience = GetPatience();
    patience.deadline = std::chrono::steady_clock::now() + requestTime + megabytes * timePerMegabyteSent;
    SetPatience(patience);
    status_ = -1;
    host_ = host;
    path_ = path;
    Connect(host, port);
}

bool YHTTPStream::SendRequest(int redirections) {
    const std::string request = MakeRequest();
    Write(request.data(), request.size());
    ReadReplyHeader();
    // When no redirection is left, a 3xx status makes the answer false like any other failure.
    // form_ is untouched, so a POST is repeated as a POST at the new place.
    if (redirections > 0 && status_ / 100 == 3) {
        FollowRedirection();
        return SendRequest(redirections - 1);
    }
    return status_ / 100 == 2;
}

std::string YHTTPStream::MakeRequest() const {
    // HTTP/1.0 keeps the server from sending the body in chunks, which Read could not take apart.
    std::string request = (form_ ? "POST " : "GET ") + YURLEncodePath(path_).ToUtf8() + " HTTP/1.0\r\n";
    if (form_)
        request +=
            "Content-Type: application/x-www-form-urlencoded\r\nContent-Length: " + std::to_string(form_->size()) +
            "\r\n";
    request += "Host: " + host_.ToUtf8() + ":" + std::to_string(GetPort()) + "\r\nConnection: Close\r\n\r\n";
    return request + form_.value_or("");
}

void YHTTPStream::ReadReplyHeader() {
    headers_.clear();
    bodySize_.reset();
    // Bytes left over from the reply before a redirection must not be taken for the start of the
    // next one.
    buffer_.clear();
    bufferPosition_ = 0;
    bytesLeft_ = kMaxHeaderSize;
    YString line;
    if (!ReadStringLine(line))
        YRaise(YErrorCode::HttpReply, u"Invalid HTTP reply header.");
    ReadStatus(line);
    while (ReadStringLine(line)) {
        if (line.IsEmpty()) {
            // The budget changes from header to body here. Body bytes that came along with the
            // header are still in buffer_, where Read finds them.
            bytesLeft_ = bodySize_.value_or(kMaxBodySize);
            return;
        }
        ReadHeaderLine(line);
    }
    YRaise(YErrorCode::HttpReply, u"YHTTPStream reading HTTP reply header.");
}

void YHTTPStream::ReadStatus(const YString& line) {
    const int blank = line.FindChar(u' ');
    if (blank < 0)
        YRaise(YErrorCode::HttpReply, u"Invalid HTTP reply header line.");
    // In "HTTP/1.1 404 Not Found" the blank is at 8, the status is the three characters from 9,
    // and the reason is the rest from 12 without its leading blank.
    status_ = static_cast<int>(line.Mid(blank + 1, 3).ToInt64());
    reason_ = line.Mid(blank + 4, line.GetLength()).TrimmedCopy();
}

void YHTTPStream::ReadHeaderLine(const YString& line) {
    const int colon = line.FindChar(u':');
    if (colon < 0)
        YRaise(YErrorCode::HttpReply, u"YHTTPStream invalid HTTP reply header line.");
    const YString name = line.Mid(0, colon).TrimmedCopy();
    const YString value = line.Mid(colon + 1, line.GetLength()).TrimmedCopy();
    if (YSameName(name, u"Content-Length") && !value.IsEmpty() && value.IsAllDigits()) {
        bodySize_ = value.ToInt64();
        // Up to 18 digits always fit into 64 bits; a longer number might not, so its converted
        // value isn't relied on.
        if (value.GetLength() > 18 || *bodySize_ > kMaxBodySize)
            YRaise(YErrorCode::HttpReply, u"The server has sent too much.");
    }
    headers_.emplace_back(name, value);
}

const YString& YHTTPStream::GetHeader(std::u16string_view name) const {
    // If the server repeats a header, the first one counts.
    const auto found = std::ranges::find_if(headers_, [&](const auto& field) { return YSameName(field.first, name); });
    if (found == headers_.end())
        YRaise(YErrorCode::HttpReply, u"Requested HTTP header not found.");
    return found->second;
}

void YHTTPStream::FollowRedirection() {
    const YString& location = GetHeader(u"Location");
    uint16_t port = GetPort();
    // "//host/page" names a host but no protocol, so "http:" is put before it for YSplitURL. Any
    // other location without a protocol stays on the present host and port.
    const bool isOnAnyHost = location.View().starts_with(u"//");
    if (isOnAnyHost || HasProtocol(location)) {
        const YURLParts target = YSplitURL(isOnAnyHost ? u"http:" + location : location);
        host_ = target.host;
        path_ = target.path;
        port = target.port;
    } else {
        path_ = ResolvePath(path_, location);
    }
    Connect(host_, port);
}

size_t YHTTPStream::Read(void* buffer, size_t count) {
    // Never asks for more than was announced, so after the last byte count becomes 0 and the
    // caller sees the end.
    if (bodySize_)
        count = std::min(count, static_cast<size_t>(bytesLeft_));
    size_t done = 0;
    while (done < count) {
        if (bufferPosition_ == buffer_.size()) {
            buffer_.resize(kBufferSize);
            buffer_.resize(Receive(buffer_.data(), kBufferSize));
            bufferPosition_ = 0;
        }
        const size_t step = std::min(count - done, buffer_.size() - bufferPosition_);
        // Nothing in the buffer even after Receive means that no more will come.
        if (step == 0)
            break;
        std::memcpy(static_cast<char*>(buffer) + done, buffer_.data() + bufferPosition_, step);
        bufferPosition_ += step;
        done += step;
    }
    // Without an announced size the budget is 16 MiB, and going below zero raises. With one, count
    // was limited above, so only a reply that ends early can fail.
    bytesLeft_ -= static_cast<int64_t>(done);
    if (bytesLeft_ < 0)
        YRaise(YErrorCode::HttpReply, u"The server has sent too much.");
    if (bodySize_ && done < count)
        YRaise(YErrorCode::HttpReply, u"The server's reply is incomplete.");
    return done;
}

std::string YGetPage(const YString& url, const YHTTPStream::Fields& fields, const std::stop_token& cancel) {
    return Request(url, fields, cancel, &YHTTPStream::OpenGet);
}

std::string YPostForm(const YString& url, const YHTTPStream::Fields& fields, const std::stop_token& cancel) {
    return Request(url, fields, cancel, &YHTTPStream::Open);
}
