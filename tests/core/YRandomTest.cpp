/*
 * Checks that a seed fixes the low 15 bits of the draws that follow, and that two new seeds
 * differ.
 */
#include "core/YRandom.h"

#include <gtest/gtest.h>

TEST(Random, TheSameSeedGivesTheSameDraws) {
    for (const auto& [seed, first, second] : {std::tuple{0u, 38, 7719}, {1u, 41, 18467}}) {
        YRandom::SetSeed(seed);
        EXPECT_EQ(YRandom::Draw() & 0x7FFF, first);
        EXPECT_EQ(YRandom::Draw() & 0x7FFF, second);
    }
    EXPECT_NE(YRandom::NewSeed(), YRandom::NewSeed());
}
