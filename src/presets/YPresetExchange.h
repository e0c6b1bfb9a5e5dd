#pragma once

#include <atomic>
#include <stop_token>

#include "presets/YPresetFile.h"

// Trades presets with the maker's service: fetches what others have published, then sends the user's own. It holds all
// that it needs, for it takes a thread of its own.
class YPresetExchange {
public:
    static constexpr int kSteps = 4;

    // The name is the one under which the service knows the presets. The endpoint is an address of http.
    YPresetExchange(YPresetFile file, YString name, YString endpoint)
        : file_(std::move(file)), name_(std::move(name)), endpoint_(std::move(endpoint)) {}

    // Comes first and notes the time, so that a service that is down isn't asked again each time.
    YPresetFile::Outcome Begin() const;
    // Answers how many presets are new. Raises when the service can't be used or the user has cancelled; whatever came
    // before that is kept.
    int Run(std::stop_token cancel = {});
    std::atomic<int> step = 0;  // how far it is, for whoever shows that

    // Whether the last exchange is so many days ago that the next one may start by itself.
    static bool IsDue(const YXMLItem& document, int intervalDays);

private:
    YXMLItem Download(const std::stop_token& cancel) const;
    int Merge(YXMLItem& received, YXMLItem& merged) const;
    void Upload(const YXMLItem& presets, const std::stop_token& cancel) const;
    void MarkOwnPresets(const YXMLItem& before) const;

    YPresetFile file_;
    YString name_;
    YString endpoint_;
};
