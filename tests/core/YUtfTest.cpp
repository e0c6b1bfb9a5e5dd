/*
 * Checks the conversion between UTF-8 and UTF-16 with tables of sound and damaged input, then with
 * single code points there and back. Stray or cut-off units are dropped, and a malformed sequence
 * of full length becomes U+0001.
 */
#include "core/YUtf.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(Utf, ReadsUtf8AndRepairsDamage) {
    // A lead byte takes as many bytes as it announces: in C3 x y z the x goes with C3 into U+0001,
    // and y and z remain.
    struct {
        std::string bytes;
        std::u16string text;
    } cases[] = {
        {"", u""},
        {"A\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80", u"A\u00E9\u20AC\U0001F600"},
        {"x\0y"s, u"x\0y"s},
        {"\xEF\xBB\xBFx\xEF\xBB\xBF", u"x"},  // byte order marks
        {"x\x80\xFFy", u"xy"},                // bytes that start nothing
        {"\xC3xyz", u"\u0001yz"},
        {"\xE2\x82\xC3\xA9", u"\u0001"},
        {"x\xF0\x9F\x98", u"x"},  // cut off
    };
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(YUtf16FromUtf8(bytes), text) << testing::PrintToString(bytes);
}

TEST(Utf, WritesUtf8WithoutLoneSurrogates) {
    // A high surrogate uses up the unit behind it: of D800 D800 DC00 the first two go together,
    // then the lone DC00 is dropped.
    struct {
        std::u16string text;
        std::string bytes;
    } cases[] = {
        {u"", ""},
        {u"\U0001F600x", "\xF0\x9F\x98\x80x"},
        {u"x\0y"s, "x\0y"s},
        {{0xD800, u'x', u'y'}, "y"},
        {{0xDC00, u'x'}, "x"},
        {{u'x', 0xD800}, "x"},
        {{0xD800, 0xD800, 0xDC00}, ""},
    };
    for (const auto& [text, bytes] : cases)
        EXPECT_EQ(YUtf8FromUtf16(text), bytes) << testing::PrintToString(text);
}

TEST(Utf, EveryCharacterSurvivesBothDirections) {
    for (char32_t code = 0; code <= 0x10FFFF; code++) {
        // The reader drops U+FEFF as a byte order mark, and single surrogates are no characters.
        if (code == 0xFEFF || (code >= 0xD800 && code < 0xE000))
            continue;
        std::u16string text;
        // 0xD7C0 is 0xD800 less 0x10000 >> 10: U+1F600 gives D83D and DE00.
        if (code >= 0x10000)
            text += static_cast<char16_t>(0xD7C0 + (code >> 10));
        text += static_cast<char16_t>(code < 0x10000 ? code : 0xDC00 + (code & 0x3FF));
        ASSERT_EQ(YUtf16FromUtf8(YUtf8FromUtf16(text)), text) << std::hex << static_cast<uint32_t>(code);
    }
}
