#pragma once

#include <utility>
#include <vector>

#include "io/YTCPClient.h"

// One request to a web server and its reply: open it, send it, then read the body. What the server sends is bounded in
// time and size, so whoever waits gets an answer or an exception.
class YHTTPStream : public YTCPClient {
public:
    using Fields = std::vector<std::pair<YString, YString>>;  // names and values of a form

    // Connect and prepare a GET or a POST; the fields go behind the path or into the body.
    void OpenGet(const YString& host, const YString& path, const Fields& fields = {}, uint16_t port = 80);
    void Open(const YString& host, const YString& path, const Fields& fields = {}, uint16_t port = 80);

    // True for a status of 2xx. Follows that many redirections.
    bool SendRequest(int redirections = 1);
    int GetStatus() const { return status_; }  // -1 before a reply
    const YString& GetReason() const { return reason_; }
    const YString& GetHeader(std::u16string_view name) const;  // raises when missing

    size_t Read(void* buffer, size_t count) override;  // of the body; raises when it is shorter than announced
    int64_t GetSize() override { return bodySize_.value_or(0); }  // as announced

    // How long a request may take from its start to the last byte of its reply.
    std::chrono::milliseconds requestTime{30000};
    std::chrono::milliseconds timePerMegabyteSent{10000};

private:
    void Prepare(const YString& host, const YString& path, uint16_t port);
    std::string MakeRequest() const;
    void ReadReplyHeader();
    void ReadStatus(const YString& line);
    void ReadHeaderLine(const YString& line);
    void FollowRedirection();

    YString host_;
    YString path_;                     // with the fields of a GET
    std::optional<std::string> form_;  // the body of a POST
    int status_ = -1;
    YString reason_;
    Fields headers_;

    std::optional<int64_t> bodySize_;
    int64_t bytesLeft_ = 0;  // that may still come
    std::vector<char> buffer_;
    size_t bufferPosition_ = 0;
};

// One request to an address such as "http://host/page" and the whole body of its reply. Any status but 2xx raises.
std::string YGetPage(const YString& url, const YHTTPStream::Fields& fields = {}, const std::stop_token& cancel = {});
std::string YPostForm(const YString& url, const YHTTPStream::Fields& fields, const std::stop_token& cancel = {});
