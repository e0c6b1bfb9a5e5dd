/*
 * Parses pairs separated by a semicolon or a comma, with 0 for a missing second number, and
 * normalizes vectors.
 */
#include "core/YVector2DT.h"

#include <gtest/gtest.h>

TEST(Vector2D, ReadsBothSeparators) {
    EXPECT_EQ(YVector2DT<int>::Parse(u"640;480"), (YVector2DT<int>{640, 480}));
    EXPECT_EQ(YVector2DT<int>::Parse(u"640"), (YVector2DT<int>{640, 0}));
    EXPECT_EQ(YVector2DT<double>::Parse(u"-0.5,2.25"), (YVector2DT<double>{-0.5, 2.25}));
    EXPECT_EQ((YVector2DT<int>{640, -480}).ToText(), u"640,-480");
}

TEST(Vector2D, NormalizesAllButZero) {
    const auto unit = YVector2DT<double>{3, 4}.Normalized();
    EXPECT_DOUBLE_EQ(unit.x, 0.6);
    EXPECT_DOUBLE_EQ(unit.y, 0.8);
    // The length is 0 here, and dividing by it would give NaN.
    EXPECT_EQ((YVector2DT<double>{}.Normalized()), (YVector2DT<double>{}));
}
