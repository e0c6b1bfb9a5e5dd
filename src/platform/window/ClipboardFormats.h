#pragma once

#include <cstddef>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "platform/window/Backend.h"

namespace native {

// Translates between the library's format numbers and the names and text codes that other programs use.
class ClipboardFormats {
public:
    static constexpr int kText8 = 1, kText16 = 13;

    int Number(const std::string& name);  // the same name gives the same number
    std::vector<ClipboardItem> ToItems(int format, std::span<const std::byte> bytes) const;
    std::vector<std::string> TypesOf(int format) const;  // in which it may come, the best one first
    std::vector<std::byte> FromOutside(int format, ClipboardItem item) const;

private:
    std::map<std::string, int> names_;
};

std::string ToUtf8(std::u16string_view text);
std::u16string FromUtf8(std::string_view text);  // damaged bytes become U+FFFD

}  // namespace native
