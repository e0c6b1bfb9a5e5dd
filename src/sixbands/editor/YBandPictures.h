#pragma once

#include <array>
#include <memory>

#include "graphics/YBitmap.h"
#include "signal/YAudioFilters.h"

class YControl;

// A small picture of the response of each type of band, from the resources. Without them it is empty.
class YBandPictures {
public:
    explicit YBandPictures(const YControl& owner);  // in whose style they are shown

    const std::shared_ptr<const YBitmap>& Get(YAudioFilters::FilterType type) const {
        return pictures_[static_cast<int>(type)];
    }

private:
    std::array<std::shared_ptr<const YBitmap>, YEnumCount<YAudioFilters::FilterType>> pictures_;
};
