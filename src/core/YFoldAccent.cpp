/*
 * Replaces an accented character by its base through a binary search, which needs the included
 * table sorted by its accented column; a character that isn't listed comes back unchanged.
 */
#include <algorithm>

#include "core/YString.h"

namespace {

struct AccentedCharacter {
    char16_t accented;
    char16_t base;
};
constexpr AccentedCharacter kAccentedCharacters[] = {
#include "core/YAccentTable.inc"
};

}  // namespace

char16_t YFoldAccent(char16_t character) {
    if (character < 192)
        return character;
    const auto* found = std::ranges::lower_bound(kAccentedCharacters, character, {}, &AccentedCharacter::accented);
    return found != std::end(kAccentedCharacters) && found->accented == character ? found->base : character;
}
