/*
 * Checks how lists treat places out of range and equal names, and how a map compares its keys.
 */
#include "core/YList.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/YStringMap.h"

using testing::ElementsAre;

TEST(List, LimitsPlacesAndRefusesToRemoveWhatIsNotThere) {
    YList<int> list{1, 2, 3};
    // Insert moves a place into range and returns it: -5 becomes 0, and 99 becomes 4, the end of
    // four items. RemoveAt throws instead.
    EXPECT_EQ(list.Insert(-5, 0), 0);
    EXPECT_EQ(list.Insert(99, 4), 4);
    list.Move(0, 99);
    EXPECT_THAT(list, ElementsAre(1, 2, 3, 4, 0));
    EXPECT_THROW(list.RemoveAt(5), YException);
    EXPECT_THROW(list.RemoveAt(-1), YException);
    EXPECT_EQ(list.RemoveAt(1), 2);
    list.Truncate(99);
    list.Truncate(2);
    EXPECT_THAT(list, ElementsAre(1, 3));
    list.Truncate(-1);
    // Nothing is left to move, and that is no error.
    list.Move(0, 1);
    EXPECT_TRUE(list.IsEmpty());
}

TEST(List, KeepsASortedOrderWithNewOnesInFront) {
    YStringList names{u"A", u"B", u"c"};
    // Equal but for case, the new "b" goes before "B", which moves "c" to 3.
    EXPECT_EQ(names.AddSorted(u"b", YNameLess()), 1);
    EXPECT_EQ(names.FindSorted(u"C", {}, YNameLess()), 3);
    EXPECT_EQ(names.FindSorted(u"d", {}, YNameLess()), -1);
}

TEST(StringMap, FindsNamesAsPeopleWriteThem) {
    YStringMap<int> map;
    map.Set(u"Résumé", 1);
    map.Set(u"RESUME", 2);
    ASSERT_EQ(map.GetCount(), 1);
    EXPECT_EQ(*map.Find(u"resume"), 2);
    EXPECT_TRUE(map.Remove(u"resumé"));
    EXPECT_EQ(map.Find(u"resume"), nullptr);
}
