/*
 * Checks that a reallocate function fetched earlier still releases through the functions installed
 * now.
 */
#include "core/YAllocation.h"

#include <gtest/gtest.h>

#include "core/YException.h"

TEST(Allocation, ReallocatingUsesTheFunctionsOfTheHost) {
    static int released;
    const YAllocationFunctions own = YGetAllocationFunctions();
    static auto ownRelease = own.release;
    YAllocationFunctions host = own;
    host.release = [](void* memory) { released++, ownRelease(memory); };
    YSetAllocationFunctions(host);
    void* memory = own.reallocate(nullptr, 16);
    ASSERT_NE(memory, nullptr);
    // Growing calls no release, size 0 releases and gives null, and null with size 0 releases
    // nothing: one call in all.
    EXPECT_EQ(own.reallocate(own.reallocate(memory, 4096), 0), nullptr);
    EXPECT_EQ(own.reallocate(nullptr, 0), nullptr);
    EXPECT_EQ(released, 1);
    YSetAllocationFunctions(own);
    EXPECT_THROW(own.release(nullptr), YException);
}
