/*
 * Checks how names turn into enum values through tables, for the languages and countries of a
 * locale and for a small enum with an error text.
 */
#include "core/YEnum.h"

#include <gtest/gtest.h>

#include "core/YLocale.h"

TEST(Locale, KnowsItsLanguagesAndCountries) {
    EXPECT_EQ(YEnumCount<YLocale::Language>, 142);
    EXPECT_EQ(YEnumCount<YLocale::Country>, 241);
    EXPECT_EQ(static_cast<int>(YEnumParse<YLocale::Language>(u"english")), 31);
    EXPECT_EQ(static_cast<int>(YEnumParse<YLocale::Country>(u"Germany")), 82);
    EXPECT_EQ(static_cast<int>(YEnumParse<YLocale::Country>(u"Zimbabwe")), 240);
}

// The place in `names` is the value. Empty text gives the fallback, while an unknown name throws,
// since this table has an error text.
enum class Strict { First, Second };
template <>
struct YEnumTable<Strict> {
    static constexpr std::u16string_view names[] = {u"first", u"second"};
    static constexpr Strict fallback = Strict::Second;
    static constexpr char16_t error[] = u"Invalid identifier to parse ({0}).";
};

TEST(Enum, AStrictOneRefusesUnknownNames) {
    EXPECT_EQ(YEnumParse<Strict>(u""), Strict::Second);
    try {
        YEnumParse<Strict>(u"third");
        FAIL();
    } catch (const YException& exception) {
        EXPECT_EQ(exception.GetMessage(), u"Invalid identifier to parse (third).");
    }
}
