/*
 * Runs the online exchange of presets as a background job, either on request or unasked when one
 * is due. Both ways call Begin first, which reports a damaged file and checks that the window is
 * still there, and then start the same work. The exchange and the number of presets it added live
 * in one shared object, since the job's callbacks need them too. On request the result is always
 * told once the job has run; unasked, only new presets lead to a call.
 */
#include "presets/editor/YPresetTrade.h"

#include "controls/YControl.h"
#include "presets/YPresetExchange.h"
#include "presets/YPresetManagerBase.h"
#include "presets/editor/YPresetMenu.h"
#include "windows/YBackgroundJob.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

// Held by shared pointers in the callbacks, so it lasts until the last of them is gone, even if
// the function that made it has returned.
struct Exchange {
    Exchange(const YPresetManagerBase& manager, const YString& endpoint)
        : exchange(manager.GetFile(), manager.GetPrefix(), endpoint) {}
    YPresetExchange exchange;
    int added = 0;
};

YBackgroundWork MakeWork(const std::shared_ptr<Exchange>& shared) {
    return {.text = YTranslate(u"Searching for internet connection for online preset exchange"),
            .run = [shared](const std::stop_token& cancel) { shared->added = shared->exchange.Run(cancel); },
            .steps = YPresetExchange::kSteps,
            .getStep = [shared] { return shared->exchange.step.load(); },
            .nextText = YTranslate(u"Performing online preset exchange")};
}

// Tells of a damaged file before anything else can fail. False when the user has closed the window meanwhile.
bool Begin(YControl& owner, const YPresetExchange& exchange) {
    // Taken before the message, because the owner may be gone after it. Afterwards only the
    // address is compared, and nothing is read through it.
    const YControl& window = owner.GetTopLevel();
    YShowPresetBackup(owner, exchange.Begin());
    return YWindows::Get()->IsRegisteredWindow(&window);
}

}  // namespace

void YExchangePresets(YControl& owner, const YPresetManagerBase& manager, const YString& endpoint) {
    YShowFailure(owner, [&] {
        const auto shared = std::make_shared<Exchange>(manager, endpoint);
        // The order matters: if the window has gone, the owner must not be used to start a job.
        if (!Begin(owner, shared->exchange) || !YBackgroundJob::Run(owner, MakeWork(shared)))
            return;
        const YString text =
            shared->added > 0
                ? YFormat(YTranslate(u"{0} presets have been added."), shared->added)
                : YTranslate(
                      u"There are no new presets available. Note that presets are managed by our administrators "
                      u"and this is done usually once a week.");
        YMessageBoxInformation(YContentDataRef::FromText(text), &owner);
    });
}

void YExchangePresetsWhenDue(YControl& owner, const YPresetManagerBase& manager, const YXMLItem& document,
                             std::function<void()> onNewPresets) {
    if (manager.exchangeEndpoint.IsEmpty() || !YPresetExchange::IsDue(document, manager.exchangeIntervalDays))
        return;
    YGuard("YExchangePresetsWhenDue", [&] {
        const auto shared = std::make_shared<Exchange>(manager, manager.exchangeEndpoint);
        if (Begin(owner, shared->exchange))
            YBackgroundJob::RunBeside(owner, MakeWork(shared), [shared, onNewPresets = std::move(onNewPresets)] {
                if (shared->added > 0)
                    onNewPresets();
            });
    });
}
