#pragma once

#include <algorithm>
#include <vector>

#include "core/YString.h"

// Finds many rows by their texts: exactly that text, else without regard to case.
class YTextIndex {
public:
    // Each row has a GetText; those without text are never found.
    template <class Rows>
    explicit YTextIndex(const Rows& rows) {
        int row = 0;
        for (const auto& item : rows) {
            if (YString text = item->GetText(); !text.IsEmpty())
                texts_.push_back({YString::HashNoCase(text), row, std::move(text)});
            row++;
        }
        std::ranges::sort(texts_, {}, [](const Text& text) { return std::pair(text.hash, text.row); });
    }

    int Find(const YString& text) const {  // -1 when there is none
        int similar = -1;
        const uint32_t hash = YString::HashNoCase(text);
        for (auto place = std::ranges::lower_bound(texts_, hash, {}, &Text::hash);
             place != texts_.end() && place->hash == hash; ++place) {
            if (place->text == text)
                return place->row;
            if (similar < 0 && YSameName(place->text, text))
                similar = place->row;
        }
        return similar;
    }

private:
    struct Text {
        uint32_t hash;
        int row;
        YString text;
    };
    std::vector<Text> texts_;
};
