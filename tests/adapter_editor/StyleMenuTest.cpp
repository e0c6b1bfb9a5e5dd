#include "adapter_editor/EditorFixture.h"
#include "io/YModule.h"
#include "io/YPath.h"

namespace {

YControl* FindControl(YControl& in, std::u16string_view name) {
    if (in.GetName() == name)
        return &in;
    for (const auto& child : in.GetChildren())
        if (YControl* found = FindControl(*child, name))
            return found;
    return nullptr;
}

// An editor in the standard look, as a host shows it.
struct StyledEditor : testing::Test, TestLibrary {
    StyledEditor() {
        plugin.host = &host;
        YSetEditorMakers(plugin);
        plugin.CreateEditor();
        const auto size = plugin.GetEditor()->GetSize();
        plugin.GetEditor()->AttachTo(user->MakeHostWindow({100, 20, 100 + size.width, 20 + size.height}));
        Tick();
    }
    ~StyledEditor() override { plugin.DestroyEditor(); }

    YControl& Window() { return static_cast<YEditorInHost&>(*plugin.GetEditor()).GetWindow(); }
    void Tick() {
        user->Advance(50);
        plugin.GetEditor()->RunTurn();
        plugin.GetEditor()->RunTurn();
    }

    native::MemoryBackend* user = new native::MemoryBackend;
    YWindows windows{std::make_unique<YWindowSystemNative>(std::unique_ptr<native::MemoryBackend>(user)),
                     std::make_unique<YTexturedStyle>()};
    RecordingHost host;
    TestPlugin plugin{kFullEdition};
};

}  // namespace

TEST_F(StyledEditor, BecomesLargerAndRemembersIt) {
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
