/*
 * Drives the value classes through their different faces: plain value, position from 0 to 1,
 * index, text and XML attributes. The faces share one stored number or choice, so a test usually
 * sets it through one and reads it through another. Setters and steps answer whether the value
 * changed, which is how a caller can tell an edit from a mere confirmation. Numbers beyond the
 * range end up at the nearer limit.
 */
#include "io/YValue.h"

#include <gtest/gtest.h>

#include "io/YUnitValues.h"
#include "io/YValueChoice.h"
#include "io/YValueScalePower.h"

namespace {

enum class Colour { Red, Green, Blue };

YXMLItem ItemWith(std::initializer_list<YAttribute> attributes) {
    YXMLItem item(u"value");
    for (const auto& [name, value] : attributes)
        item.SetAttribute(name, value);
    return item;
}

}  // namespace

// A specialization must stand in a namespace that encloses its template, so it cannot move into
// the unnamed one above. It also has to come before the first use of YValueEnum<Colour>.
template <>
struct YEnumTable<Colour> {
    // Stands in the order of the enumerators; swapping two names would store one colour under the
    // name of another.
    static constexpr std::u16string_view names[] = {u"red", u"green", u"blue"};
    static constexpr Colour fallback = Colour::Red;
};

TEST(Value, LivesWhereItsOwnerKeepsIt) {
    double variable = 5;
    std::atomic<double> shared = 5;
    double behind = 5;
    // The same number in four homes: inside the value, in a plain variable, in an atomic one, and
    // behind a pair of functions. The last three must show the change outside as well, which the
    // sum of 7 + 7 + 7 proves.
    YValueNumber<double> values[] = {
        {5.0, 0, 10},
        {&variable, 0, 10},
        {&shared, 0, 10},
        {{[&] { return behind; }, [&](double value) { behind = value; }}, 0, 10},
    };
    for (auto& value : values) {
        EXPECT_TRUE(value.SetNormalized(0.7));
        EXPECT_EQ(value.Get(), 7);
        EXPECT_FALSE(value.Set(7));
    }
    EXPECT_EQ(variable + shared + behind, 21);
    // Writing to the variable directly goes past the range check, so 99 stays there until Clamp
    // brings it down to 10.
    variable = 99;
    values[1].Clamp();
    EXPECT_EQ(variable, 10);
}

TEST(Value, ControlsTakeAStateOrABinding) {
    bool outside = false;
    YValueRef<bool> state;
    state.Take(&outside);
    // Once a variable is bound, a plain state is written through to it and does not replace the
    // binding.
    state.Take(true);
    EXPECT_TRUE(outside);
    // An empty argument reads as false, although true was taken just before.
    state.Take({});
    EXPECT_FALSE(state.Get());
}

TEST(Value, FrequenciesMoveOnALogarithmicScale) {
    YValueFrequency value(1000, 20, 20000);
    // Halfway between 20 and 20000 on a logarithmic scale is 20 * sqrt(1000) = 632.46, not the
    // arithmetic middle of 10010.
    value.SetNormalized(0.5);
    EXPECT_NEAR(value.Get(), 632.46, 0.01);
    // A fine step is a thousandth of the way, counted in position and not in hertz.
    EXPECT_TRUE(value.StepFine(1));
    EXPECT_NEAR(value.GetNormalized(), 0.501, 1e-9);
    EXPECT_TRUE(value.SetText(u"12.5 kHz"));
    EXPECT_FALSE(value.SetText(value.GetText()));
    EXPECT_EQ(value.GetTextForNormalized(1), u"20.0 kHz");

    // Zero has no logarithm, so a range that begins there needs its own treatment to keep both
    // ends reachable.
    YValueFrequency fromZero(0, 0, 1000);
    EXPECT_EQ(fromZero.GetNormalized(), 0);
    EXPECT_TRUE(fromZero.SetNormalized(1));
    EXPECT_NEAR(fromZero.Get(), 1000, 1e-6);
}

TEST(Value, EnterInAnUntouchedFieldChangesNothing) {
    YValueFrequency value(1000, 20, 20000);
    value.SetNormalized(0.5);
    // The field shows 632 Hz for 632.46. Text equal to what is shown counts as no edit, or
    // pressing Enter would cut off the fraction.
    EXPECT_FALSE(value.SetText(value.GetText()));
    EXPECT_NEAR(value.Get(), 632.46, 0.01);
    // Stored text is taken at its word, even when it equals what is shown.
    value.SetStoredText(u"632 Hz");
    EXPECT_EQ(value.Get(), 632);
}

TEST(Value, TemplatesReadWhatPeopleType) {
    const struct {
        YString format, text;
        int result;
    } cases[] = {{u"{0} dB", u" 9 dB", 9},  {u"{0} dB", u"9", 9},     {u" {0} dB ", u"9 dB", 9},
                 {u"0x{0;x}", u"0x1F", 31}, {u"{0;x}", u" ff ", 255}, {u"{0;x}", u"no", 5}};
    for (const auto& [format, text, result] : cases) {
        // Starting at 5 makes a refusal visible: "no" is not hexadecimal and leaves the 5. The
        // fixed parts of a template and the blanks around it may be missing from the text.
        YValueNumber<int> value(5, 0, 1000);
        value.SetTemplate(format);
        value.SetText(text);
        EXPECT_EQ(value.Get(), result) << format << " of " << text;
    }
}

TEST(Value, IntegersHaveSteps) {
    YValueNumber<int> value(0, 0, 127);
    EXPECT_EQ(value.GetStepCount(), 128);
    // 0.5 * 127 = 63.5, which rounds up to 64.
    value.SetNormalized(0.5);
    EXPECT_EQ(value.Get(), 64);
    struct {
        // The rows build on each other, starting from 64: 3 notches move by 1, 8 notches by 2 in
        // either direction, 0 not at all, and a huge turn stops at 127.
        int notches, result;
    } cases[] = {{3, 65}, {8, 67}, {-8, 65}, {0, 65}, {100000, 127}};
    for (auto [notches, result] : cases) {
        value.StepFine(notches);
        EXPECT_EQ(value.Get(), result) << notches;
    }
    value.SetIndex(5);
    EXPECT_EQ(value.GetIndex(), 5);
    EXPECT_EQ(value.GetTextForIndex(7), u"7");

    // The width of this range does not fit into a signed 64-bit number, and neither does a step of
    // 2^62 added to the maximum. The step must be refused without overflowing on the way.
    YValueNumber<int64_t> wide(INT64_MAX, INT64_MIN, INT64_MAX);
    EXPECT_FALSE(wide.Step(1, 62));
    EXPECT_TRUE(wide.Step(-1, 0));
}

TEST(Value, ArrowKeysDoubleTheirStepUpToTheCoarseOne) {
    YValueNumber<double> value(50, 0, 100);
    struct {
        // The step is a thousandth of the range, doubled exponent times: 0.1, then 0.2. With
        // exponent 10 it would be 102.4, but it is held at a hundredth of the range, which is 1.
        int direction, exponent;
        double result;
    } cases[] = {{1, 0, 50.1}, {-1, 1, 49.9}, {1, 10, 50.9}};
    for (auto [direction, exponent, result] : cases) {
        value.Step(direction, exponent);
        EXPECT_NEAR(value.Get(), result, 1e-9);
    }
}

TEST(Value, GridsKeepTheirSteps) {
    YValueStepDouble value(0.0, 0.25, 0, 1);
    // 0.375 lies exactly between 0.25 and 0.5 and goes up.
    value.Set(0.375);
    EXPECT_EQ(value.Get(), 0.5);
    EXPECT_TRUE(value.StepFine(1));
    EXPECT_EQ(value.Get(), 0.75);
    // The new maximum has to apply before the value, or 3.1 would be held at the old limit of 1. A
    // step of 0 cannot serve as a grid, yet the value still lands on one.
    value.ReadSettingsXml(ItemWith({{u"step", u"0"}, {u"max", u"10"}, {u"value", u"3.1"}}));
    EXPECT_EQ(value.Get(), 3);
}

TEST(Value, LoadingNeverLeavesTheRange) {
    YValueNumber<double> real(5, 0, 10);
    YValueNumber<float> single(5, 0, 10);
    YValueNumber<int> whole(5, 0, 10);
    YValueNumber<short> small(5, 0, 10);
    YValueEnum<Colour> choice(Colour::Green);
    YValue* values[] = {&real, &single, &whole, &small, &choice};
    // These go beyond the range, beyond a double, beyond 64 bits and beyond 16 bits, or are no
    // numbers at all. Comparisons with nan are false, so a nan that slipped through would fail the
    // checks below.
    for (const YString& text :
         YStringList{u"1e9", u"-1e999", u"nan", u"text", u"", u"99999999999999999999", u"65536"}) {
        for (YValue* value : values) {
            value->LoadXml(ItemWith({{u"value", text}}));
            EXPECT_GE(value->GetNormalized(), 0) << text;
            EXPECT_LE(value->GetNormalized(), 1) << text;
        }
        EXPECT_TRUE(real.Get() >= 0 && real.Get() <= 10) << text;
        EXPECT_TRUE(whole.Get() >= 0 && whole.Get() <= 10) << text;
        EXPECT_TRUE(small.Get() >= 0 && small.Get() <= 10) << text;
    }
    // Moving to 0 first shows that an item without the attribute brings back the default of 5
    // instead of leaving the value alone.
    real.SetNormalized(0);
    real.LoadXml(YXMLItem(u"empty"));
    EXPECT_EQ(real.Get(), 5);
}

TEST(Value, DocumentsKeepItExactly) {
    YXMLItem item(u"settings");
    YValueNumber<double> third(1.0 / 3, 0, 1);
    third.SetId(u"Third");
    // Needs 61 bits, while a double holds 53, so a detour through floating point would lose the
    // final 1.
    YValueNumber<int64_t> large((1LL << 60) + 1, 0, INT64_MAX);
    YValueEnum<Colour> colour(Colour::Blue);
    colour.SetId(u"Colour");
    for (const YValue* value :
         {static_cast<YValue*>(&third), static_cast<YValue*>(&large), static_cast<YValue*>(&colour)})
        value->SaveXml(item);
    EXPECT_EQ(item.GetAttribute(u"third"), u"0.333333333333");
    EXPECT_EQ(item.GetAttribute(u"colour"), u"blue");
    // Both values move away first, so that only a working load can bring them back.
    large.Set(0);
    colour.Set(Colour::Red);
    large.LoadXml(item);
    colour.LoadXml(item);
    EXPECT_EQ(large.Get(), (1LL << 60) + 1);
    EXPECT_EQ(colour.Get(), Colour::Blue);
}

TEST(Value, LayoutsGiveRangeAndFormat) {
    YValueNumber<double> value;
    // The value 99 is held at the maximum of 24, and the default format is replaced by one with a
    // sign and one decimal.
    value.ReadSettingsXml(ItemWith({{u"id", u"Gain"},
                                    {u"min", u"-24"},
                                    {u"max", u"24"},
                                    {u"value", u"99"},
                                    {u"inc", u"0.5"},
                                    {u"format", u"{0;+.1} dB"}}));
    EXPECT_EQ(value.GetId(), u"Gain");
    EXPECT_EQ(value.GetText(), u"+24.0 dB");
    // A format that names an argument which does not exist is ignored. The earlier format, range
    // and increment of 0.5 stay, so one step down shows +23.5 dB.
    value.ReadSettingsXml(ItemWith({{u"format", u"{99}"}}));
    value.StepFine(-1);
    EXPECT_EQ(value.GetText(), u"+23.5 dB");
    EXPECT_TRUE(value.SetText(u"-3 dB"));
    EXPECT_TRUE(value.SetText(u"3"));
    EXPECT_FALSE(value.SetText(u"loud"));
    EXPECT_EQ(value.Get(), 3);
}

TEST(Value, AListHoldsOneOfItsNames) {
    int index = 60;
    // Construction already corrects the bound variable: 60 becomes 7, the last of eight names.
    YValueList list(&index, {u"a", u"b", u"c", u"d", u"e", u"f", u"g", u"h"});
    EXPECT_EQ(index, 7);
    struct {
        // The middle separates the fourth name from the fifth, and position 1 must give the last
        // name, not one past the end.
        double position;
        int index;
    } cases[] = {{0.49, 3}, {0.5, 4}, {1, 7}, {0, 0}};
    for (auto [position, expected] : cases) {
        list.SetNormalized(position);
        EXPECT_EQ(index, expected) << position;
    }
    // The first name is the end of the way; stepping down does not wrap round to the last.
    EXPECT_FALSE(list.Step(-1, 0));
    EXPECT_TRUE(list.SetText(u"C"));
    EXPECT_FALSE(list.SetText(u"none"));
    EXPECT_EQ(list.GetText(), u"c");
    EXPECT_TRUE(list.SetIndex(100));
    EXPECT_EQ(index, 7);

    // With no names there is no valid index, so showing, stepping and asking for the position must
    // do without one.
    YValueList empty(0, {});
    EXPECT_EQ(empty.GetText(), u"");
    EXPECT_FALSE(empty.StepFine(1));
    EXPECT_EQ(empty.GetNormalized(), 0);
}

TEST(Value, AnUnknownNameGivesTheFallbackOfItsEnumeration) {
    YValueEnum<Colour> colour(Colour::Blue);
    colour.ReadSettingsXml(ItemWith({{u"value", u"GREEN"}}));
    EXPECT_EQ(colour.Get(), Colour::Green);
    // The value from the layout has become the default too, so there is nothing to reset.
    EXPECT_FALSE(colour.ResetToDefault());
    // Unlike a list, which refuses an unknown name, an enumeration goes to its fallback, even
    // though Green was set.
    colour.SetText(u"mauve");
    EXPECT_EQ(colour.Get(), Colour::Red);
}

TEST(Value, ScalesAreFinerNearTheMinimum) {
    YValueScaleSqr square(std::make_unique<YValuePercents>(0, 0, 1));
    // Position 0.5 stands for 0.5^2 = 0.25 of the range, and asking for the position must undo the
    // square.
    square.SetNormalized(0.5);
    EXPECT_EQ(square.GetText(), u"25.0%");
    EXPECT_EQ(square.GetNormalized(), 0.5);
    EXPECT_EQ(square.GetTextForNormalized(1), u"100.0%");
    YValueScalePower<4> fourth(std::make_unique<YValuePercents>(0, 0, 1));
    // 400 fine steps lead to position 0.4, and 0.4^4 = 0.0256 shows as 2.6%.
    fourth.StepFine(400);
    EXPECT_EQ(fourth.GetText(), u"2.6%");
}

TEST(Value, AHookShowsAndReadsInItsPlace) {
    YValueNumber<double> value(0, 0, 10);
    // One function serves both directions: an empty text only asks for what to show, any other
    // text is to be read first. It sets 20 for "on", beyond the range, which ends as 10.
    value.SetTextHook([&](const YString& text) {
        if (!text.IsEmpty())
            value.Set(text == u"off" ? 0 : 20);
        return value.Get() > 0 ? YString(u"on") : YString(u"off");
    });
    EXPECT_EQ(value.GetText(), u"off");
    EXPECT_TRUE(value.SetText(u"on"));
    EXPECT_EQ(value.Get(), 10);
    EXPECT_EQ(value.GetText(), u"on");
    // ToText goes round the hook and gives the number itself.
    EXPECT_EQ(value.ToText(), u"10.0000");
}
