#pragma once

#include <string>
#include <string_view>

// The characters that mark-up can't hold as they are: & < > ' " and the line feed.
struct YMLEntities {
    // Numbers such as "&#233;" and "&#xE9;" count, too. Names match without regard to case. What stands for no
    // character stays as written.
    static void Decode(std::string& utf8);
    static void Escape(std::u16string_view text, std::string& utf8);  // appends to utf8
};
