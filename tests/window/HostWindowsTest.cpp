/*
 * Checks that ResizeHostWindows passes an editor's growth on to the windows around it, or refuses
 * and leaves all sizes alone. Another program plays the host with an outer and an inner window,
 * and the sizes are read back from the server rather than from our own records.
 */
#include "platform/window/HostWindows.h"

#include "DisplayTest.h"

namespace native {

using HostWindowsTest = DisplayTest;
INSTANTIATE_TEST_SUITE_P(Display, HostWindowsTest, testing::Bool(), DisplayTest::NameOfCase);

TEST_P(HostWindowsTest, GrowWithTheEditorWhereTheyCan) {
    struct {
        std::string host;
        Point size;   // of its window, around an editor of 300 by 200
        int largest;  // width that it allows; 0: any
        bool canGrow;
    } const cases[] = {{"with a bar of tools", {300, 230}, 0, true},
                       {"of fixed size", {300, 200}, 300, false},
                       {"with tracks beside the editor", {900, 600}, 0, false}};
    for (const auto& [host, size, largest, canGrow] : cases) {
        const xcb_window_t outer = other.MakeWindow({100, 100, 100 + size.x, 100 + size.y}, XCB_NONE, true);
        // In these hints 32 is the flag for a largest size, and the eighth and ninth numbers are
        // that width and height. Only the width limits here.
        if (largest)
            other.connection.SetNumbers(outer, "WM_NORMAL_HINTS", "WM_SIZE_HINTS",
                                        std::vector<std::uint32_t>{32, 0, 0, 0, 0, 0, 0, std::uint32_t(largest), 9999,
                                                                   0, 0, 0, 0, 0, 0, 0, 0, 0});
        // The editor's place is at the bottom: in a window 230 high it reaches from 30 to 230,
        // below the bar.
        const xcb_window_t inner = other.MakeWindow({0, size.y - 200, 300, size.y}, outer);
        Rest();
        const auto sizeOf = [&](xcb_window_t window) {
            const Reply<xcb_get_geometry_reply_t> place(
                xcb_get_geometry_reply(other.connection, xcb_get_geometry(other.connection, window), nullptr));
            return Point{place->width, place->height};
        };
        EXPECT_EQ(ResizeHostWindows(inner, {300, 200}, {500, 350}), canGrow) << host;
        Rest();
        // From 300 by 200 to 500 by 350 is 200 by 150 more, so the outer window of 300 by 230 must
        // become 500 by 380.
        const Point more = canGrow ? Point{200, 150} : Point{};
        EXPECT_EQ(sizeOf(inner), (Point{300 + more.x, 200 + more.y})) << host;
        EXPECT_EQ(sizeOf(outer), (Point{size.x + more.x, size.y + more.y})) << host;
        xcb_destroy_window(other.connection, outer);
    }
}

}  // namespace native
