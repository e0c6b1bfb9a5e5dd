/*
 * Feeds a queue blocks of uneven size and checks order, delay and refusal.
 */
#include "core/YArrayQueue.h"

#include <gmock/gmock.h>

#include <numeric>

TEST(ArrayQueue, GivesValuesInTheOrderInWhichTheyCame) {
    YArrayQueue<float> queue;
    float next = 0, expected = 0;
    std::vector<float> block(200);
    for (int appended : {3, 5, 100, 1, 64, 37, 200}) {  // the ring wraps and grows on the way
        std::iota(block.begin(), block.begin() + appended, next);
        next += appended;
        queue.Append(std::span(block).first(appended));
        // Taking half leaves a growing rest: of 3 values 1 goes and 2 stay, then 5 more make 7, of
        // which 3 go.
        std::vector<float> taken(queue.GetCount() / 2);
        queue.Take(taken);
        for (float value : taken)
            ASSERT_EQ(value, expected++) << "after a block of " << appended;
    }
    EXPECT_EQ(queue.GetCount(), next - expected);
}

TEST(ArrayQueue, DelaysByWhatItHolds) {
    YArrayQueue<float> line;
    // Three zeros in front delay each sample by three steps.
    line.AppendCopies(0, 3);
    std::vector<float> output;
    for (float sample : {1.0f, 2.0f, 3.0f, 4.0f, 5.0f}) {
        line.Append({{sample}});
        line.Take({&output.emplace_back(), 1});
    }
    EXPECT_THAT(output, testing::ElementsAre(0, 0, 0, 1, 2));
    // The line still holds 3, 4 and 5. Dropping one leaves two places, and Fill overwrites those
    // without adding any.
    line.Drop(1);
    line.Fill(7);
    std::vector<float> rest(2);
    line.Take(rest);
    EXPECT_THAT(rest, testing::ElementsAre(7, 7));
}

TEST(ArrayQueue, KeepsEverythingWhenAskedForTooMuch) {
    YArrayQueue<float> queue;
    queue.AppendCopies(1, 4);
    std::vector<float> tooMany(5);
    // The count is checked before anything is taken, so a failed Take loses nothing.
    EXPECT_THROW(queue.Take(tooMany), YException);
    EXPECT_EQ(queue.GetCount(), 4);
}
