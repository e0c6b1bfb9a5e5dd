/*
 * Asks the server in a background job and then shows one of three outcomes: no answer, nothing
 * new, or a newer version with the offer to open its page. The optional `version` keeps them
 * apart, as no value means failure and an empty string means nothing new.
 */
#include "adapter/editor/YUpdateCheck.h"

#include "controls/YControl.h"
#include "core/YEdition.h"
#include "core/YVersion.h"
#include "io/YFile.h"
#include "io/YHTTPStream.h"
#include "io/YMemoryStream.h"
#include "windows/YBackgroundJob.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

// The version that the server offers; empty when it has none but this one.
YString ReadNewVersion(const std::string& reply) {
    constexpr int kLongest = 1000;
    YMemoryStream lines(std::as_bytes(std::span(reply)));
    // A first line other than "OK" counts as nothing new, not as a failed connection.
    if (!YSameName(lines.ReadRequiredLine().TrimmedCopy(), u"OK"))
        return {};
    const YString version = lines.ReadRequiredLine().TrimmedCopy();
    return YSameName(version, YString(kVersionText)) ? YString() : version.Mid(0, kLongest);
}

}  // namespace

void YCheckForUpdates(YControl& owner, const YMaker& maker) {
    const YString product(kFullEdition.productName);  // of both editions
    const YString page = maker.GetPage(u"/updatecheck.php");
    // The job's lambda copies this pointer, so the string lives as long as either side needs it.
    const auto reply = std::make_shared<std::string>();
    // Found before the wait, since `owner` may be gone after it.
    YControl& window = owner.GetTopLevel();
    std::optional<YString> version;  // none: no answer
    try {
        const auto ask = [=](const std::stop_token& cancel) {
            *reply = YGetPage(page, {{u"cmd", u"check"}, {u"product", product}}, cancel);
        };
        // When the job reports false, the check ends without a message.
        if (!YBackgroundJob::Run(owner, {YTranslate(u"Check for updates"), ask}))
            return;
        // A YException from the job or from reading the reply leaves `version` without a value,
        // which leads to the connection message below.
        version = ReadNewVersion(*reply);
    } catch (const YException&) {
    }
    // The window may have been closed during the wait, so its address is looked up before it
    // becomes the parent of a message.
    if (!YWindows::Get()->IsRegisteredWindow(&window))
        return;
    const auto translate = [](const YString& text) { return YContentDataRef::FromText(YTranslate(text)); };
    if (!version)
        return YMessageBoxError(
            translate(u"Couldn't connect to Arvenlab server. Please check your internet connection."), &window);
    if (version->IsEmpty())
        return YMessageBoxInformation(translate(u"No new updates have been found."), &window);
    const YString question =
        YFormat(YTranslate(u"There is a newer version {0} available. Would you like to proceed to the download page?"),
                *version);
    if (YMessageBoxQuestion(YContentDataRef::FromText(question), &window, true))
        YFile::ExecuteWWW(page + u"?cmd=redirect&product=" + product);
}
