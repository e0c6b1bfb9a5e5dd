/*
 * Keeps the parameter records in the order of adding, which is the host's index, and a map from
 * identifier to index for lookups by id.
 */
#include "platform/vst3/YParameterContainer.h"

#include "platform/vst3/Text.h"

namespace Vst3 {

void YParameterContainer::Add(std::uint32_t id, std::u16string_view title, int stepCount, double defaultValue,
                              int flags, std::u16string_view units) {
    // Fields not named become zero, so unitId is kRootUnit and shortTitle is empty.
    ParameterInfo info{.id = id, .stepCount = stepCount, .defaultNormalizedValue = defaultValue, .flags = flags};
    CopyText(title, std::span<char16_t>(info.title));
    CopyText(units, std::span<char16_t>(info.units));
    // The size before push_back is the index of the new record: 0 for the first.
    places_[id] = parameters_.size();
    parameters_.push_back(info);
}

void YParameterContainer::Clear() {
    parameters_.clear();
    places_.clear();
}

const ParameterInfo* YParameterContainer::At(int index) const {
    return index >= 0 && index < GetCount() ? &parameters_[index] : nullptr;
}

const ParameterInfo* YParameterContainer::Find(std::uint32_t id) const {
    const auto place = places_.find(id);
    return place == places_.end() ? nullptr : &parameters_[place->second];
}

}  // namespace Vst3
