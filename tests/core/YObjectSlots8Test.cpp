/*
 * Checks with a counter of living objects that the slots destroy what they own, whether it is
 * replaced, removed or left at the end, but leave alone what they merely point to. In the second
 * test an owned object queries the same slots from its destructor, so lookups run while the
 * container is being taken apart.
 */
#include "core/YObjectSlots8.h"

#include <gtest/gtest.h>

namespace {

struct Attachment : YObject {
    explicit Attachment(int& alive) : alive(alive) { alive++; }
    ~Attachment() override { alive--; }
    int& alive;
};
struct Other : YObject {};

// Looks at its end for what else hangs there.
struct Curious : YObject {
    Curious(const YObjectSlots8& slots, int& found) : slots(slots), found(found) {}
    ~Curious() override {
        for (uint32_t tag = 0; tag < 3; tag++)
            found += slots.Get<Attachment>(tag) != nullptr;
    }
    const YObjectSlots8& slots;
    int& found;
};

}  // namespace

TEST(ObjectSlots, KeepWhatTheyOwnAndOnlyNameTheRest) {
    int alive = 0;
    Attachment outside(alive);
    {
        YObjectSlots8 slots;
        for (uint32_t tag = 0; tag < 20; tag++)
            slots.SetOwned(tag, std::make_unique<Attachment>(alive));
        EXPECT_EQ(alive, 21);
        // The new object counts up and the replaced one down, so Remove alone takes 21 to 20.
        slots.SetOwned(0, std::make_unique<Attachment>(alive));
        slots.Remove(5);
        EXPECT_EQ(alive, 20);
        slots.SetObject(YTag("EdPt"), &outside);
        // A value put where an owned object was ends that object: 20 becomes 19.
        slots.SetValue(7, -3);
        EXPECT_EQ(alive, 19);
        EXPECT_EQ(slots.Get<Attachment>(0x74506445), &outside);
        EXPECT_EQ(slots.Get<Other>(YTag("EdPt")), nullptr);
        EXPECT_EQ(slots.GetObject(5), nullptr);
        EXPECT_EQ(slots.GetValue(7), -3);
        EXPECT_EQ(slots.GetValue(5, 99), 99);
    }
    EXPECT_EQ(alive, 1);
}

TEST(ObjectSlots, MayBeAskedWhileTheyEnd) {
    int alive = 0;
    int found = 0;
    {
        YObjectSlots8 slots;
        slots.SetOwned(0, std::make_unique<Attachment>(alive));
        slots.SetOwned(1, std::make_unique<Curious>(slots, found));
        slots.SetOwned(2, std::make_unique<Attachment>(alive));
    }
    EXPECT_EQ(alive, 0);
    // All three lookups must give null, whichever neighbours still live at that moment.
    EXPECT_EQ(found, 0);
}
