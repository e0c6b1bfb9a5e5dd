/*
 * Runs a whole window system on a memory backend, with the textured style, and uses its windows as
 * a user with a mouse would. The fixture opens one window with a graph in it; its helpers move the
 * pointer, press and release, and pump the messages in between so that the steps take effect one
 * at a time. The last test needs no window system: it lays out rows of controls in scaled styles
 * and looks for cut-off ones.
 */
#include "controls/YButton.h"
#include "controls/YDialogButtons.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

// Windows in the standard look, used by mouse alone.

namespace {

struct Graph : YControl {
    explicit Graph(YControl* parent) : YControl(parent, u"graph") { placing.minimalClientSize = {300, 200}; }
    YAxes GetAdaptFlags() const override { return {true, true}; }
};

struct StandardWindow : testing::Test {
    StandardWindow()
        : windows(std::make_unique<YWindowSystemNative>(std::make_unique<native::MemoryBackend>()),
                  std::make_unique<YTexturedStyle>()),
          window(nullptr, {}, u"Quellform") {
        window.SetClientControl(&window.AddChild<Graph>());
        window.ShowWindow();
        window.ActivateWindow();
        Pump();
    }

    YWindowSystemNative& System() { return static_cast<YWindowSystemNative&>(windows.GetSystem()); }
    native::MemoryBackend& User() { return static_cast<native::MemoryBackend&>(System().GetDesktop().GetBackend()); }
    void Pump() { System().ProcessPendingMessages(); }
    YRect Rect() { return System().GetRect(window); }
    void Drag(YPoint from, YPoint by) {  // from a point in the window
        // Worked out before the press, as the window and with it Rect() may move during the drag.
        const YPoint start = from + Rect().TopLeft(), end = start + by;
        User().MoveTo({start.x, start.y});
        User().Press();
        Pump();
        User().MoveTo({end.x, end.y});
        Pump();
        User().Release();
        Pump();
    }
    void Click(YPoint point) { Drag(point, {}); }

    // Declared before window, so the system exists when the window is made and outlives it.
    YWindows windows;
    YWindow window;
};

}  // namespace

TEST_F(StandardWindow, MovesByItsCaptionAndResizesByItsBorders) {
    const YRect before = Rect();
    Drag({60, 12}, {-40, 30});
    EXPECT_EQ(Rect(), before.MovedBy({-40, 30}));
    const YRect moved = Rect();
    Drag({moved.Width() - 1, 100}, {50, 0});
    EXPECT_EQ(Rect(), (YRect{moved.left, moved.top, moved.right + 50, moved.bottom}));
    Drag({0, 100}, {-30, 0});
    EXPECT_EQ(Rect().left, moved.left - 30);
    Drag({0, 100}, {500, 0});
    // Corners are inclusive, hence the + 1: with a right edge at 500 and a least width of 300 the
    // left edge stops at 201, and 201 to 500 are 300 pixels.
    EXPECT_EQ(Rect(),
              (YRect{moved.right + 50 - window.GetMinimalSize().width + 1, moved.top, moved.right + 50, moved.bottom}))
        << "the other border stays when it can't be smaller";
    Drag({100, 100}, {10, 10});
    EXPECT_EQ(Rect().top, moved.top) << "the content moves nothing";
}

TEST_F(StandardWindow, ItsCaptionButtonsWork) {
    const YRect before = Rect();
    // 14 pixels from the right edge lies the last caption button, which hides the window; its
    // neighbour is one button width and a gap of 2 to the left. That one fills the screen, 1920 by
    // 1040 with inclusive corners, and a second click restores the old rectangle.
    const int edge = before.Width() - 14;
    const YControl& caption = window.FindDeepestChildAt({edge, 14});
    ASSERT_EQ(caption.GetControlType(), YControlType::CaptionButton);
    const int step = caption.GetSize().width + 2;
    Click({edge - step, 14});
    EXPECT_EQ(Rect(), (YRect{0, 0, 1919, 1039}));
    // The width is read again, as the button has moved with the right edge.
    Click({Rect().Width() - 14 - step, 14});
    EXPECT_EQ(Rect(), before);
    Click({edge, 14});
    EXPECT_FALSE(window.IsWindowVisible());
}

TEST_F(StandardWindow, ADialogAnswersByItsButtonsAndBlocksWhatLiesBelow) {
    YWindow dialog(&window, {}, u"Save the preset?");
    YOkCancelButtons row(dialog);
    dialog.AddLayout<YLayoutTop>().Add(
        dialog.AddChild<YStatic>(u"text", YContentDataRef::FromText(u"There is one with this name.")));
    int clicksBelow = 0;
    window.GetClientControl()->OnMouseClick(YMouseClick::Left).AddHandler(&window, [&](const YOnClickParams&) {
        clicksBelow++;
    });
    const auto click = [&](const YControl& control) {
        const YPoint point = control.GetScreenOrigin() + YPoint{5, 5};
        User().Advance(100);  // right after a window was hidden no click counts
        User().Click({point.x, point.y});
    };
    // Queued before ShowModal, which returns only once the dialog has been answered. The click
    // below comes first, while the dialog is still open, and must neither reach the graph nor end
    // the dialog.
    User().WhenIdle([&] {
        const YPoint below = Rect().TopLeft() + YPoint{20, 60};
        User().Click({below.x, below.y});
    });
    User().WhenIdle([&] { click(row.ok); });
    EXPECT_EQ(dialog.ShowModal(), static_cast<int>(YModalValue::Ok));
    User().WhenIdle([&] { click(*row.cancel); });
    EXPECT_EQ(dialog.ShowModal(), static_cast<int>(YModalValue::Cancel));
    EXPECT_EQ(clicksBelow, 0);
}

// Scales such as 1.1 need rounding to whole pixels, and one pixel missing per row adds up to seven
// at the last of seven rows. So the last child of each panel is checked: its visible part must be
// as large as the control itself and at least 22 scaled pixels high.
TEST(StandardLook, CutsOffNoRowAtAnyScale) {
    for (int percent = 100; percent <= 250; percent += 10) {
        YXMLItem configuration;
        configuration.SetAttributeDouble(u"ResizeX", percent / 100.0);
        configuration.SetAttributeDouble(u"ResizeY", percent / 100.0);
        YTexturedStyle style;
        style.ApplyConfiguration(configuration);
        style.LoadDefinition();
        // Declared after the style, so that it is destroyed before the style it points to.
        YControl root(nullptr);
        root.SetStyle(&style);
        root.SetControlType(YControlType::Window);
        root.GetWindowOptions().savesFile = false;
        auto& columns = root.AddLayout<YLayoutHorizontal>();
        auto& table = root.AddChild<YPanel>();
        auto& bands = root.AddChild<YPanel>();
        columns.Add(table);
        columns.Add(bands);
        auto& grid = table.AddLayout<YLayoutGrid>(2);
        for (int i = 0; i < 7; i++) {
            grid.Add(table.AddChild<YStatic>(YString(), YContentDataRef::FromText(u"Ratio")));
            grid.Add(table.AddChild<YButton>(YString(), YContentDataRef::FromText(u"On")));
            bands.AddLayout<YLayoutTop>().Add(bands.AddChild<YButton>(YString(), YContentDataRef::FromText(u"On")));
        }
        root.PrepareShow();
        for (const YControl* panel : {&table, &bands}) {
            const YControl& last = *panel->GetChildren().back();
            EXPECT_GE(last.GetVisibleRect().Height(), style.ScaleY(22)) << percent;
            EXPECT_EQ(last.GetVisibleRect(), last.GetRect()) << percent;
        }
    }
}
