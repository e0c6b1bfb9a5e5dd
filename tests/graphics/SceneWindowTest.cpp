/*
 * Shows the scene in a real X11 window and compares the screen with the same scene painted in
 * memory. Paint messages redraw the invalid rectangle into a kept layer and present it, while
 * WillShow pumps messages until the screen agrees. The tests cover and uncover the window, then
 * embed it in a host that is resized, moved to another parent and destroyed.
 */
#include <bit>

#include "Scene.h"
#include "window/DisplayTest.h"

namespace native {

namespace {

// Paints as a window of the library does: only what is invalid, into a picture that it keeps.
class SceneWindowTest : public DisplayTest {
protected:
    SceneWindowTest() {
        YDrawerToYBitmap drawer(inMemory);
        scene.Paint(drawer);
        onMessage = [this](Message& message) {
            if (message.kind == Kind::Paint)
                Paint(message.rect);
            // The host test needs a capture that is still held when the host goes.
            if (message.kind == Kind::MouseDown)
                desktop.Capture(window);
            return 0;
        };
    }

    void Paint(const Rect& rect) {
        YDrawerToYBitmap drawer(layer);
        // The right and bottom of a native Rect lie outside it, those of a clip rectangle inside:
        // {0, 0, 900, 720} becomes {0, 0, 899, 719}.
        drawer.SetClipRect({rect.left, rect.top, rect.right - 1, rect.bottom - 1});
        scene.Paint(drawer);
        const auto* pixels = reinterpret_cast<const std::uint32_t*>(std::as_const(layer).GetPixels().data());
        desktop.Present(window, pixels, Scene::kWidth, rect);
        x11.Pointer();  // the server has drawn it when it answers
    }

    // Whether the upper left part of the scene is on the screen, pixel for pixel.
    bool Shows(int width, int height) {
        // The pixels are read from the root window, so anything that lies over the window counts
        // as a difference.
        const Rect place = desktop.GetRect(window);
        const auto shown =
            other.Pixels(other.connection.Root(), {place.left, place.top, place.left + width, place.top + height});
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) {
                const YColor pixel = std::as_const(inMemory).GetRow(y)[x];
                // The mask keeps the lower 24 bits, so the top byte has no say.
                if (shown[size_t(y) * width + x] != (std::bit_cast<std::uint32_t>(pixel) & 0xFFFFFF))
                    return false;
            }
        return true;
    }
    bool WillShow(int width, int height) {
        return PumpUntil([=, this] { return Shows(width, height); });
    }

    Scene scene;
    YBitmap inMemory{Scene::kWidth, Scene::kHeight, YBitmap::Kind::System};
    YBitmap layer{Scene::kWidth, Scene::kHeight, YBitmap::Kind::System};
    WindowId window = desktop.Create(nullptr, "Scene", {10, 50, 10 + Scene::kWidth, 50 + Scene::kHeight});
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Display, SceneWindowTest, testing::Bool(), DisplayTest::NameOfCase);

TEST_P(SceneWindowTest, AFreeWindowShowsWhatIsInMemory) {
    desktop.Show(window, ShowAs::Normal);
    EXPECT_TRUE(WillShow(Scene::kWidth, Scene::kHeight));
    // Covers a piece from the middle of the window. Once it is gone, that piece must be painted
    // again.
    const xcb_window_t cover = other.MakeWindow({300, 200, 700, 600});
    EXPECT_FALSE(Shows(Scene::kWidth, Scene::kHeight));
    xcb_destroy_window(other.connection, cover);
    other.Sync();
    EXPECT_TRUE(WillShow(Scene::kWidth, Scene::kHeight));
}

TEST_P(SceneWindowTest, TheWindowOfAHostShowsWhatIsInMemory) {
    const xcb_window_t host = other.MakeWindow({10, 50, 920, 800}, XCB_NONE, GetParam());
    const auto sizeHost = [&](std::uint32_t width, std::uint32_t height) {
        const std::uint32_t size[] = {width, height};
        xcb_configure_window(other.connection, host, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
        other.Sync();
    };
    desktop.Attach(window, host);
    desktop.Show(window, ShowAs::Normal);
    EXPECT_TRUE(WillShow(Scene::kWidth, Scene::kHeight));

    // The host now cuts off the window, so just the part inside it can be compared.
    sizeHost(400, 300);
    EXPECT_TRUE(WillShow(400, 300));
    xcb_unmap_window(other.connection, host);
    other.Sync();
    // A window manager gives an unmapped window back to the root in its own time. Moving the host
    // before that could be undone by it.
    ASSERT_TRUE(PumpUntil([&] { return other.ParentOf(host) == other.connection.Root(); })) << "free of its frame";
    const xcb_window_t second = other.MakeWindow({940, 50, 1900, 1000});
    xcb_reparent_window(other.connection, host, second, 20, 30);
    xcb_map_window(other.connection, host);
    sizeHost(Scene::kWidth, Scene::kHeight);
    EXPECT_TRUE(WillShow(Scene::kWidth, Scene::kHeight)) << "in another window of the host";

    // The host now starts at (960, 80), so this press falls inside the window.
    other.MoveTo(1000, 100);
    other.Press();
    ASSERT_TRUE(PumpUntil([&] { return desktop.CaptureWindow() == window; }));
    xcb_destroy_window(other.connection, host);
    other.Sync();
    // Destroying an X window takes its children along, so attachment and capture must both end,
    // and the same window must then be able to go into the second host.
    EXPECT_TRUE(PumpUntil([&] { return !desktop.IsAttached(window) && !desktop.CaptureWindow(); }));
    other.Release();
    desktop.Attach(window, second);
    desktop.Show(window, ShowAs::Normal);
    EXPECT_TRUE(WillShow(Scene::kWidth, Scene::kHeight)) << "after its first host has gone";
}

}  // namespace native
