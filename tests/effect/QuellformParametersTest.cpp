/*
 * Checks the table of parameters that MakeQuellformParameters builds for an edition. Values are
 * turned into text and read back, and the tables of the two editions are compared entry by entry.
 * QuellformParameter serves as the index into the table, so its order must match.
 */
#include "effect/QuellformParameters.h"

#include <gtest/gtest.h>

using P = QuellformParameter;

TEST(QuellformParameters, ShowAndReadTheirValues) {
    const std::vector<YParameterInfo> parameters = MakeQuellformParameters(kFullEdition);
    // A ratio below 1 stands for 1 : (2 - value), so 0.75 shows as 1 : 1.25, and the typed 4:5,
    // which is the same ratio, reads as 0.75 again.
    struct {
        P place;
        double value;
        std::u16string_view text;
        std::u16string_view typed;  // gives the same value
    } cases[] = {
        {P::Ratio1, 5, u"Infinity", u"infinity"},   {P::Ratio1, 3, u"3.00 : 1", u"3"},
        {P::Ratio1, 0.5, u"1 : 1.50", u"1:1.5"},    {P::Threshold1, 0.1, u"-40.0 dB", u"-40"},
        {P::Ratio1, 0.75, u"1 : 1.25", u"4:5"},     {P::Ratio1, 1.5, u"1.50 : 1", u"3:2"},
        {P::GateBottom, 0, u"silence", u"silence"}, {P::InputGain, -6, u"-6.00 dB", u"-6"},
        {P::RMSLength, 0, u"Peak", u"0"},           {P::LookAhead, 0, u"Disabled", u"disabled"},
        {P::Attack, 0.025, u"25 ms", u"25"},        {P::Smoothness, 0.05, u"5.0%", u"5"},
        {P::Quality, 1, u"Medium", u"medium"},      {P::UseMaximum, 1, u"On", u"1"},
    };
    for (auto [place, value, text, typed] : cases) {
        const YParameterInfo& parameter = parameters[static_cast<size_t>(place)];
        EXPECT_EQ(parameter.GetTextOf(value), YString(text));
        // Text that cannot be read counts as -1, a value that no case has, so it fails here.
        EXPECT_NEAR(parameter.ParseText(YString(text)).value_or(-1), value, 1e-9) << parameter.name.ToUtf8();
        EXPECT_NEAR(parameter.ParseText(YString(typed)).value_or(-1), value, 1e-9) << parameter.name.ToUtf8();
    }
}

// Projects made with one edition sound the same in the other.
TEST(QuellformParameters, OfTheReducedEditionAreOnlyHidden) {
    const std::vector<YParameterInfo> full = MakeQuellformParameters(kFullEdition);
    const std::vector<YParameterInfo> reduced = MakeQuellformParameters(kReducedEdition);
    int hidden = 0;
    for (size_t i = 0; i < full.size(); i++) {
        EXPECT_EQ(full[i].identifier, reduced[i].identifier);
        EXPECT_EQ(full[i].value, reduced[i].value);
        EXPECT_FALSE(full[i].hidden);
        hidden += reduced[i].hidden;
    }
    // Hiding one parameter more or fewer in the reduced edition means changing this number.
    EXPECT_EQ(hidden, 14);
}
