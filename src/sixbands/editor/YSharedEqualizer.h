#pragma once

#include "core/YEvent.h"
#include "core/YLock.h"
#include "graphs/editor/YGraph.h"
#include "io/YValueRef.h"
#include "sixbands/YEqualizerProcessor.h"

// An equalizer that the user edits while the sound reads it and the host moves its bands.
class YSharedEqualizer {
public:
    YSharedEqualizer(YEqualizerProcessor& equalizer, YLock& lock) : equalizer_(equalizer), lock_(lock) {}

    template <class Take>
    auto Read(Take take) const {
        const YLockGuard guard(lock_);
        return take(static_cast<const YEqualizerProcessor&>(equalizer_));
    }
    std::vector<YBandPoint> CopyBands() const;
    YGraphRanges GetRanges() const;  // of frequencies, as logarithms, and gains

    void Change(const std::function<void(YEqualizerProcessor&)>& change);  // the filters follow
    // The band stays inside its limits. Others hear of it by onBandChange.
    void ChangeBand(int band, const std::function<void(YBandPoint&)>& change);
    YEvent<YOnItemParams<int>> onBandChange;  // posted

    // A field of a band, for controls: a pointer to a member, or a function that answers a reference.
    template <class Field>
    auto Bind(int band, Field field) {
        using T = std::remove_cvref_t<std::invoke_result_t<Field, YBandPoint&>>;
        return YValueRef<T>(
            [=, this]() -> T { return std::invoke(field, CopyBands()[band]); },
            [=, this](T value) { ChangeBand(band, [&](YBandPoint& point) { std::invoke(field, point) = value; }); });
    }

private:
    YEqualizerProcessor& equalizer_;
    YLock& lock_;
};
