/*
 * Posts a submission as a web form and takes an empty reply as success; other text from the server
 * becomes the message of the exception.
 */
#include "adapter/editor/YSubmission.h"

#include <chrono>

#include "core/YException.h"
#include "io/YHTTPStream.h"
#include "io/YMD5Stream.h"

void YSubmission::Post(const std::stop_token& cancel) const {
    constexpr int kLongestMessage = 1000;
    YMD5Stream hash;
    // The server has to join the same three strings in this order, without separators, to get the
    // same digest.
    hash.WriteString(checkCode + subject + email);
    hash.Finish();
    YHTTPStream::Fields form{{u"email", email}, {u"text", text}, {u"subject", subject}, {u"hash", hash.GetDigestHex()}};
    if (!attachmentName.IsEmpty()) {
        form.emplace_back(u"attachementname", attachmentName);
        form.emplace_back(u"attachementhex", attachment);
    }
    // A long reply, such as a whole error page, is cut to kLongestMessage characters.
    const std::string reply = YPostForm(address, form, cancel);
    if (!reply.empty())
        throw YException(YString(reply).Mid(0, kLongestMessage));
}

YString YMakeSubmissionCheckCode(int year, const YMaker& maker) {
    // In 2024 a key of 100 gives "2124".
    return YString::FromInteger(int64_t{year} + maker.key);
}

YString YMakeSubmissionCheckCode(const YMaker& maker) {
    using namespace std::chrono;
    const year_month_day today(floor<days>(system_clock::now()));
    return YMakeSubmissionCheckCode(static_cast<int>(today.year()), maker);
}
