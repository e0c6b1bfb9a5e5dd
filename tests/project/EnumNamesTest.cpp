/*
 * Turns values of many enumerations into names with YEnumName and the capitals of those names back
 * into values with YEnumParse. One typed test runs once per type in the list, counting from 0 to
 * YEnumCount, so the values must follow one another without gaps. An unknown name is tried last.
 */
#include <gtest/gtest.h>

#include "controls/YButton.h"
#include "core/YLocale.h"
#include "core/YThread.h"
#include "effect/YDynamicsProcessorFollower.h"
#include "graphs/YEnvelope.h"
#include "plugin/YChannelMode.h"
#include "plugin/YEditorMode.h"
#include "signal/YAudioFilters.h"
#include "sixbands/YEqualizerBase.h"

template <class E>
class EnumNames : public testing::Test {};

// Every enumeration whose names stand in documents or layouts.
using Enums =
    testing::Types<YThread::Priority, YLocale::Language, YLocale::Country, YAudioFilters::FilterType,
                   YEnvelopePointType, YEnvelopeSmoothingType, YChannelMode, YEditorMode, YHighPassType, YLowPassType,
                   YDynamicsProcessorFollower::Shape, YBitmapFill, YColorOp, YStdFont, YStdColor, YStdBitmap,
                   YStdCursor, YStdMetric, YStdIcon, YCheckBoxState, YControlType, YCaptionType, YModalValue>;
TYPED_TEST_SUITE(EnumNames, Enums);

TYPED_TEST(EnumNames, EachNameInCapitalsGivesItsValueBack) {
    // A table with a member `error` makes the parser throw on an unknown name; another table
    // supplies `fallback`. The `if constexpr` below discards the other branch, so a strict table
    // needs no `fallback`.
    constexpr bool isStrict = requires { YEnumTable<TypeParam>::error; };
    for (int i = 0; i < YEnumCount<TypeParam>; i++) {
        const YString name = YEnumName(static_cast<TypeParam>(i));
        EXPECT_EQ(static_cast<int>(YEnumParse<TypeParam>(name.ToUpper())), i) << name;
    }
    if constexpr (isStrict)
        EXPECT_THROW(YEnumParse<TypeParam>(u"no such name"), YException);
    else
        EXPECT_EQ(YEnumParse<TypeParam>(u"no such name"), YEnumTable<TypeParam>::fallback);
}
