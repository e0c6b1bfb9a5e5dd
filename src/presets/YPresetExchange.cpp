/*
 * Fetches presets from a service, merges them into the user's file and sends back those that count
 * as the user's own. Run takes Download, Merge, Upload and MarkOwnPresets in this order, and the
 * file is locked only during Merge and MarkOwnPresets, not while the network is in use.
 * ExchangeIndex decides what is sent: a preset without one is the user's own, and any number keeps
 * it back.
 */
#include "presets/YPresetExchange.h"

#include <unordered_set>

#include "core/YDateTime.h"
#include "io/YHTTPStream.h"
#include "io/YHexaStream.h"
#include "io/YMemoryStream.h"
#include "presets/YPresetDocument.h"

namespace {

constexpr size_t kMaxPresets = 10000;
constexpr int64_t kMaxExchangeIndex = 999999999;

[[noreturn]] void RaiseNoService() { YRaise(YErrorCode::Network, u"Could not access the preset exchange server."); }

// A number that nobody can have written counts as missing.
int64_t GetExchangeIndex(const YXMLItem& item, int64_t missing) {
    const int64_t index = item.GetAttributeInt(u"ExchangeIndex", missing);
    // Within this range Merge can add one and still fit an int: 999999999 gives 1000000000.
    return index >= 0 && index <= kMaxExchangeIndex ? index : missing;
}

void Check(const YXMLItem& received, const std::stop_token& cancel) {
    const std::vector<YXMLItem*> presets = YCollectPresets(received);
    if ((received.GetAttributes().empty() && received.GetSubItems().empty()) || presets.size() > kMaxPresets)
        RaiseNoService();
    // Unpacking each preset here lets damaged or oversized ones raise before Merge touches the
    // file. A cancel leaves the same way, and Download's handler tells the two apart.
    for (const YXMLItem* preset : presets) {
        const bool isReadable = YSameName(YGetPresetContent(*preset).GetName(), u"preset");
        if (!preset->HasAttribute(u"name") || !isReadable || cancel.stop_requested())
            RaiseNoService();
    }
    // YMergePresets raises at a folder without a name, so a single one refuses the whole reply
    // beforehand.
    received.Walk([](const YXMLItem& item) {
        if (YSameName(item.GetName(), u"Directory") && !item.HasAttribute(u"Name"))
            RaiseNoService();
        return true;
    });
}

bool IsOwn(const YXMLItem& preset) { return !preset.HasAttribute(u"ExchangeIndex"); }

bool HasTellingName(const YXMLItem& preset) {
    const YString name = preset.GetAttribute(u"name");
    // "Warm Pad" passes, "Preset 12" and "My presets" don't.
    return !name.IsEmpty() && name.FindNoCase(u"preset") < 0;
}

// Removes all but these presets and the folders that hold some.
template <class IsKept>
void KeepPresets(YXMLItem& folder, const IsKept& isKept) {
    folder.RemoveSubItemsIf([&](YXMLItem& item) {
        if (YSameName(item.GetName(), u"preset"))
            return !isKept(item);
        if (!YSameName(item.GetName(), u"Directory"))
            return true;
        // The folder is thinned out first, so that one whose last preset has just gone is removed
        // as well, and so are folders that held only such folders.
        KeepPresets(item, isKept);
        return item.GetSubItems().empty();
    });
}

std::string ToBytes(const YXMLItem& preset) {
    YMemoryStream stream;
    preset.Save(stream, YXMLLayout::Compact);
    return std::string(stream.ShareBuffer().Text());
}

}  // namespace

bool YPresetExchange::IsDue(const YXMLItem& document, int intervalDays) {
    constexpr int64_t kSecondsPerDay = 86400;
    const YString* last = document.FindAttribute(u"LastOnlineExchange");
    return !last || YGuard("YPresetExchange::IsDue", true, [&] {
        const int64_t passed = YDateTime::Now().ToSeconds() - YDateTime::Parse(*last).ToSeconds();
        // A time in the future, as after the clock was set back, counts as due. With 7 days the
        // limit is 604800 seconds, and exactly that many aren't enough.
        return passed < 0 || passed > intervalDays * kSecondsPerDay;
    });
}

YPresetFile::Outcome YPresetExchange::Begin() const {
    return file_.Edit([](YXMLItem& document) {
        document.SetAttribute(u"LastOnlineExchange", YDateTime::Now().FormatDateTime());
        return true;
    });
}

int YPresetExchange::Run(std::stop_token cancel) {
    YXMLItem received = Download(cancel);
    step = 1;
    YXMLItem merged;
    const int added = Merge(received, merged);
    step = 2;
    YXMLItem upload = merged;
    KeepPresets(upload, [](const YXMLItem& preset) { return IsOwn(preset) && HasTellingName(preset); });
    if (!upload.GetSubItems().empty()) {
        Upload(upload, cancel);
        step = 3;
        MarkOwnPresets(merged);
    }
    step = kSteps;
    return added;
}

YXMLItem YPresetExchange::Download(const std::stop_token& cancel) const {
    try {
        const std::string reply = YPostForm(endpoint_, {{u"id", name_}, {u"cmd", u"receive"}}, cancel);
        YMemoryStream digits(std::as_bytes(std::span(reply)));
        YHexaStream bytes(digits);
        YXMLItem received;
        received.LoadCompressed(bytes, kMaxPresetSize);
        Check(received, cancel);
        return received;
    } catch (const YException&) {
        // After a cancel this raises first; other failures, a damaged reply included, become the
        // same network error.
        YRaiseIfCancelled(cancel);
        RaiseNoService();
    }
}

// Answers the number of new presets and a copy of the document with them.
int YPresetExchange::Merge(YXMLItem& received, YXMLItem& merged) const {
    int added = 0;
    file_.Edit([&](YXMLItem& document) {
        const int64_t known = GetExchangeIndex(document, 0);
        // With 5 known and 3, 5 and 7 received, 3 is dropped and the document gets 8. When nothing
        // new comes, highest stays 4 and the document keeps 5. The result is at least 1, which
        // leaves 0 to MarkOwnPresets. A preset without a valid number gives -1 and is dropped.
        int64_t highest = std::max<int64_t>(known - 1, 0);
        KeepPresets(received, [&](const YXMLItem& preset) {
            const int64_t index = GetExchangeIndex(preset, -1);
            highest = std::max(highest, index);
            return index >= known;
        });
        YCompressPresets(received);  // later, that would take the marks away
        // What is still too large would slow down each reading of the file.
        KeepPresets(received, [](const YXMLItem& preset) {
            return preset.HasAttribute(u"compressed") && preset.GetSubItems().empty();
        });
        const int exchangeIndex = static_cast<int>(highest + 1);
        added = YMergePresets(document, received, exchangeIndex);
        document.SetAttributeInt(u"ExchangeIndex", exchangeIndex);
        merged = document;
        return true;
    });
    return added;
}

void YPresetExchange::Upload(const YXMLItem& presets, const std::stop_token& cancel) const {
    YMemoryStream bytes;
    presets.SaveCompressed(bytes);
    try {
        const YHTTPStream::Fields form{{u"id", name_}, {u"cmd", u"send"}, {u"data", bytes.ReadAllAsHex(true)}};
        const std::string reply = YPostForm(endpoint_, form, cancel);
        // Only the first line counts, without the carriage return it may end with. When there is
        // no line break, substr takes the whole reply.
        if (!YSameName(YString(reply.substr(0, reply.find('\n'))).TrimmedCopy(), u"OK"))
            RaiseNoService();
    } catch (const YException&) {
        YRaiseIfCancelled(cancel);
        RaiseNoService();
    }
}

// Marked presets aren't sent again. Those that were stored or changed meanwhile stay unmarked.
void YPresetExchange::MarkOwnPresets(const YXMLItem& before) const {
    std::unordered_set<std::string> known;
    for (const YXMLItem* preset : YCollectPresets(before))
        if (IsOwn(*preset))
            known.insert(ToBytes(*preset));
    file_.Edit([&](YXMLItem& document) {
        for (YXMLItem* preset : YCollectPresets(document))
            if (IsOwn(*preset) && known.contains(ToBytes(*preset)))
                preset->SetAttributeInt(u"ExchangeIndex", 0);
        return true;
    });
}
