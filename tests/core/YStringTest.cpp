/*
 * Pins down the text class and what is built on it: copying, editing, UTF-8 conversion, comparison
 * without accents, splitting, paths, numbers, and templates that format values and read them back.
 * Allocation counts show that copies share their characters until one changes. Ranges and numbers
 * that make no sense give empty text or zero, while a bad hexadecimal digit or a malformed
 * template place throws.
 */
#include "core/YStringScanRef.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/YCharFilter.h"
#include "core/YStringList.h"
#include "support/AllocationCount.h"

TEST(String, ChangingACopyLeavesTheOriginalAlone) {
    const YString constant = u"abc";
    YString owned = constant + u"def";
    YString copy = owned;
    // The source is the very text that grows, so its characters must outlast a move to a larger
    // buffer.
    copy.Append(copy).Insert(0, u">");
    EXPECT_EQ(constant, u"abc");
    EXPECT_EQ(owned, u"abcdef");
    EXPECT_EQ(copy, u">abcdefabcdef");
    copy = copy.Mid(1, 3);
    EXPECT_EQ(copy, constant);
}

TEST(String, CopiesAndConstantsAllocateNothingAndGrowthIsRare) {
    const YString owned = YString::FromInteger(12345);
    YString text;
    const long before = AllocationCount();
    // All three are made after the count is read, so the constant, the copy and the Mid over the
    // whole text must each do without an allocation.
    for (const YString& original : {YString(u"constant"), owned, owned.Mid(0, INT32_MAX)})
        text = original;
    EXPECT_EQ(AllocationCount(), before);
    // Capacity has to grow by a factor: doubling from 5 characters passes 100000 after 15 steps,
    // well below the limit of 20.
    for (int i = 0; i < 100000; i++)
        text.AppendChar(u'x');
    EXPECT_GT(AllocationCount(), before);
    EXPECT_LT(AllocationCount(), before + 20);
}

TEST(String, RangesOutsideTheTextAreCutOrEmpty) {
    const YString text = u"abcd";
    EXPECT_EQ(text.Mid(2, 100), u"cd");
    EXPECT_EQ(text.Mid(4, 1), u"");
    EXPECT_EQ(text.Mid(-1, 3), u"");
    YString cut = text;
    cut.Remove(1, 100);
    cut.Remove(-1, 1);
    EXPECT_EQ(cut, u"a");
    EXPECT_EQ(YString().FindChar(u'a'), -1);
    EXPECT_EQ(text.FindLastChar(u'c'), 2);
}

TEST(String, EditsText) {
    YString text = u" 12 one, ONE\t";
    // The replacement contains the searched word, so the search must go on behind it, and the
    // count stays 2.
    EXPECT_EQ(text.ReplaceAllNoCase(u"one", u"two one"), 2);
    text.Trim();
    EXPECT_EQ(text, u"12 two one, two one");
    text.TrimLeftSpacesAndDigits();
    EXPECT_EQ(text.ReplaceChar(u' ', u"__"), 3);
    EXPECT_EQ(text, u"two__one,__two__one");
    text.Filter(YCharFilter::AlphaStrictFilter);
    EXPECT_EQ(text.ToUpper(), u"TWOONETWOONE");
}

TEST(String, TextFromOutsideIsUtf8) {
    // The literal is split because an e right after \x9F would be read as one more hexadecimal
    // digit.
    EXPECT_EQ(YString("Gr\xC3\xB6\xC3\x9F"
                      "e \xF0\x9F\x8E\xB5"),
              u"Größe \U0001F3B5");
    EXPECT_EQ(YString(u"Größe \U0001F3B5").ToUtf8(),
              "Gr\xC3\xB6\xC3\x9F"
              "e \xF0\x9F\x8E\xB5");
}

TEST(String, NamesMatchWithoutCaseAndAccents) {
    EXPECT_TRUE(YSameName(u"Résumé", u"RESUME"));
    // Names that count as equal must hash alike, or a lookup by hash would miss them.
    EXPECT_EQ(YString::HashNoCase(u"Résumé"), YString::HashNoCase(u"RESUME"));
    EXPECT_NE(YString::Compare(u"Résumé", u"RESUME"), 0);
    EXPECT_EQ(YString::Compare(u"Résumé", u"Resume"), 0);
    EXPECT_LT(YString::CompareNoCase(u"abc", u"ABCD"), 0);
    EXPECT_GT(YString::CompareNoCase(u"b", u"ab"), 0);
    EXPECT_FALSE(YSameName(u"Æ", u"AE"));
    EXPECT_EQ(YString(u"naïve").ToAscii(), "naive");
}

TEST(String, RecognisesNamesByTheirWords) {
    EXPECT_EQ(YString::WordMatchScore(u"Band 1 Gain", u"Gain Band 1"), INT32_MAX);
    EXPECT_EQ(YString::WordMatchScore(u"Low Cut", u"High Cut"), 1);
    EXPECT_EQ(YString::WordMatchScore(u"Attack", u"Release"), 0);
}

TEST(String, SplitsAndJoins) {
    // Empty parts at either end vanish and the inner one stays, whereas YSplitByString keeps a
    // leading one.
    EXPECT_EQ(YSplit(u",,a,,b,", u','), (YStringList{u"a", u"", u"b"}));
    EXPECT_EQ(YSplitByString(u", a, b", u", "), (YStringList{u"", u"a", u"b"}));
    EXPECT_EQ(YJoin({u"a", u"b"}, u" - "), u"a - b");
    EXPECT_EQ(YJoinWithDash(u"a", u""), u"a");
}

TEST(String, KnowsThePartsOfAPath) {
    EXPECT_EQ(YGetFileExtension(u"c:\\dir.x\\name"), u"");
    // In a path that starts with a slash the backslash belongs to the name; after a drive letter
    // it separates.
    EXPECT_EQ(YGetFileName(u"/m/AC\\DC.xml"), u"AC\\DC.xml");
    EXPECT_EQ(YGetFileExtension(u"/m/a\\b.c/noext"), u"");
    EXPECT_EQ(YChangeFileExtension(u"/m/a.b\\c", u"so"), u"/m/a.so");
    EXPECT_EQ(YRemoveFileExtension(u"c:\\dir\\name.tar.gz"), u"name.tar");
    EXPECT_EQ(YChangeFileExtension(u"/a.b/c", u"so"), u"/a.b/c.so");
}

TEST(String, WritesAndReadsNumbersInAnyLocale) {
    EXPECT_EQ(YString::FromDouble(0.5, 6), u"0.500000");
    // This rounds to zero, so the sign must go too; -0.006 rounds to -0.01 and keeps it.
    EXPECT_EQ(YString::FromDouble(-0.004, 2), u"0.00");
    EXPECT_EQ(YString::FromDouble(-0.006, 2), u"-0.01");
    EXPECT_EQ(YString::FromDouble(1.0 / 3, 12), u"0.333333333333");
    EXPECT_EQ(YString::FromInteger(-42, 10, 5, u'0'), u"-00042");
    // The magnitude doesn't fit into int64_t, so plain negation would overflow.
    EXPECT_EQ(YString::FromInteger(INT64_MIN), u"-9223372036854775808");
    // Reading stops at the first character that doesn't fit: 0x10 gives the 0 before the x, and a
    // comma is no decimal point. Words such as nan, which strtod accepts, give 0.
    struct {
        YString text;
        double value;
    } cases[] = {{u" -1.5e2x", -150}, {u"+3", 3},   {u"+-3", 0}, {u"nan", 0},
                 {u"inf", 0},         {u"0x10", 0}, {u"0,5", 0}, {u"", 0}};
    for (const auto& [text, value] : cases)
        EXPECT_EQ(text.ToDouble(), value) << text;
    int read = 0;
    EXPECT_EQ(YString(u"12ab").ToInt64(16, &read), 0x12AB);
    EXPECT_EQ(read, 4);
    EXPECT_THROW(YHexDigitValue(u'G'), YException);
}

TEST(MessageTemplate, FormatsItsArguments) {
    EXPECT_EQ(YFormat(u"{+0.2} dB", 1.5), u"+1.50 dB");
    EXPECT_EQ(YFormat(u"{+0.2} dB", 0.0), u"0.00 dB");
    EXPECT_EQ(YFormat(u"{0;+.02}", 0.25), u"+0.25");
    EXPECT_EQ(YFormat(u"{0}", 3.14159), u"3.1416");
    EXPECT_EQ(YFormat(u"{1}{0}", u"A", u"B"), u"BA");
    EXPECT_EQ(YFormat(u"{0}{1}", u"A", u"B"), u"AB");
    EXPECT_EQ(YFormat(u"{0:04}-{1:02}-{2:02}", 2012, 7, 31), u"2012-07-31");
    EXPECT_EQ(YFormat(u"{0x;02}{1x;02}", 255, 1), u"FF01");
    EXPECT_EQ(YFormat(u"{0}{1} ({2+} cents)", u"C", 5, 12), u"C5 (+12 cents)");
    EXPECT_EQ(YFormat(u"100 {{percent}}"), u"100 {percent}");
    // When a number occurs twice, the last place gets the argument and the earlier one stays
    // empty.
    EXPECT_EQ(YFormat(u"{0} and {0}", u"x"), u" and x");
    EXPECT_EQ(YFormat(u"{0 5}", 42), u"   42");
}

TEST(MessageTemplate, RefusesWhatItCannotFill) {
    EXPECT_THROW(YFormat(u"{0"), YException);
    EXPECT_THROW(YFormat(u"{32}"), YException);
    EXPECT_THROW(YFormat(u"{-1}"), YException);
    EXPECT_EQ(YFormat(u"no place", 1, 2, 3), u"no place");
}

TEST(MessageTemplate, ReadsBackWhatItShows) {
    double decibels = 0;
    YStringScanRef(u"{0;.1} dB", u"-3.5 dB").ReadDouble(decibels);
    EXPECT_EQ(decibels, -3.5);

    // The text ends before the fourth place, so the last -1 has to survive.
    int32_t parts[4] = {-1, -1, -1, -1};
    YStringScanRef scan(u"{0:02}:{1:02}:{2:02}.{3}", u"12:30:05");
    for (int32_t& part : parts)
        scan.ReadInt32(part);
    EXPECT_THAT(parts, testing::ElementsAre(12, 30, 5, -1));

    int32_t number = 7;
    EXPECT_EQ(YStringScanRef(u"{0}", u"abc").ReadInt32(number).GetPlaceholdersMet(), 0);
}
