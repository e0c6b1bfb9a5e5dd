#include "adapter_editor/StyledEditor.h"
#include "io/YModule.h"
#include "io/YPath.h"

struct StyleMenu : testing::Test, StyledEditor {};

TEST_F(StyleMenu, BecomesLargerAndRemembersIt) {
    const auto before = plugin.GetEditor()->GetSize();
    user->WhenIdle([&] {  // the third entry of the menu
        for (const int key : {native::kHome, native::kDown, native::kDown, native::kEnter})
            user->Key(key);
    });
    user->WhenIdle([&] {
        YControl& dialog = *Window().FindBlockingDialog();
        for (const std::u16string_view name : {u"resizex", u"resizey"})
            dynamic_cast<YTracker&>(*FindControl(dialog, name)).SetNormalized(0.6);
    });
    user->WhenIdle([&] { Window().FindBlockingDialog()->CloseWindow(1); });
    for (const auto& button : Window().GetExtraCaptionButtons())
        if (button->name == u"settings") {
            button->OnStyleButtonClick(Window(), false);
            break;
        }
    for (int i = 0; i < 5; i++)
        Tick();
    EXPECT_GT(host.size.width, before.width * 5 / 4);
    YXMLItem stored;
    stored.LoadFile(YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"Style.cfg"));
    EXPECT_EQ(stored.GetName(), u"StyleConfiguration");
    EXPECT_EQ(stored.GetAttribute(u"ResizeX"), u"1.5");
}
