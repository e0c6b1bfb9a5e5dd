#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/vst3/Controller.h"

namespace Vst3 {

// The parameters as the host sees them, in its order. Their values belong to the plug-in.
class YParameterContainer {
public:
    // Identifiers differ and lie between 0 and 0x7FFFFFFF. Longer titles are cut to 127 characters.
    void Add(std::uint32_t id, std::u16string_view title, int stepCount, double defaultValue, int flags,
             std::u16string_view units = {});
    void Clear();

    int GetCount() const { return static_cast<int>(parameters_.size()); }
    const ParameterInfo* At(int index) const;           // null when there is none
    const ParameterInfo* Find(std::uint32_t id) const;  // null when there is none

private:
    std::vector<ParameterInfo> parameters_;
    std::unordered_map<std::uint32_t, std::size_t> places_;
};

}  // namespace Vst3
