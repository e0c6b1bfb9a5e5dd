#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/StyledEditor.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "lists/YListBox.h"
#include "lists/YStringListBoxItem.h"

namespace {

YString RepeatWord(int times) {
    YString text;
    for (int i = 0; i < times; i++)
        text.Append(u"endlessly ");
    return text;
}

struct WindowSizes : testing::Test, StyledEditor {
    YControl& GetOpened() { return *Window().GetWindowRecord().owned.back(); }
    int MeasureWidth(YControl& window) {
        window.InvalidateMinimalSizes();
        return window.GetMinimalSize().width;
    }
    void NameMultiParameters(const YString& name) {
        for (int i = 0; i < YMultiParameters::kCount; i++)
            plugin.multiParameters[i].Edit(
                [&](YMultiParameterSettings& settings) { settings.name = settings.targets[0].name = name; });
        plugin.stateLoads.Raise();
        Tick();
    }
};

}  // namespace

TEST_F(WindowSizes, LongNamesWidenNoWindow) {
    const int editor = MeasureWidth(Window());
    YShowMultiParameterEditor(Window(), plugin, 0);
    const int multiParameter = MeasureWidth(GetOpened());
    NameMultiParameters(RepeatWord(30));
    EXPECT_EQ(MeasureWidth(Window()), editor);
    EXPECT_EQ(MeasureWidth(GetOpened()), multiParameter);
}

TEST_F(WindowSizes, TheMIDISettingsOpenAsTheyWereClosed) {
    windows.stateFolder = YGetModuleInstance().GetModuleDataPath();
    YSize size;
    for (int i = 0; i < 2; i++) {
        YShowControllerEditor(Window(), plugin);
        if (i > 0)
            EXPECT_EQ(GetOpened().GetSize(), size);
        size = GetOpened().GetSize();
        GetOpened().CloseAll();
        Tick();
    }
}

TEST_F(WindowSizes, ANewMultiparameterNamesWhatItWouldMove) {
    YShowMultiParameterEditor(Window(), plugin, 0);
    const YString name = plugin.GetParameterID(0);
    EXPECT_FALSE(name.IsEmpty());
    auto& list = dynamic_cast<YListBoxT<YStringListBoxItem>&>(*FindControl(GetOpened(), u"List"));
    EXPECT_EQ(list.GetItemAt(0).text, name);
    EXPECT_EQ(dynamic_cast<YButton&>(*FindControl(GetOpened(), u"Parameter")).GetContent()->GetText(), name);
}
