/*
 * Four threads each copy one shared text and append to their copy 20000 times, which must leave
 * the other copies and the original as they were.
 */
#include <gtest/gtest.h>

#include <thread>
#include <vector>

#include "core/YString.h"

TEST(StringThreads, CopiesOfOneTextChangeIndependently) {
    const YString shared = YString(u"shared ") + u"text";
    std::vector<std::thread> threads;
    for (char16_t name = u'a'; name < u'e'; name++)
        threads.emplace_back([copy = shared, name] {
            for (int i = 0; i < 20000; i++) {
                YString own = copy;
                const YString other = own;
                own.AppendChar(name);
                // The shared text has 11 characters, so index 11 is the appended one.
                ASSERT_EQ(own[11], name);
                ASSERT_EQ(other.GetLength(), 11);
            }
        });
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(shared, u"shared text");
}
