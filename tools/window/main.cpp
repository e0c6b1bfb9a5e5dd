#include <cstdio>

#include "controls/YButton.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "controls/YWindow.h"
#include "style/YTexturedStyle.h"
#include "windows/YBaseStyleConfiguration.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

// Opens a window with nested panels and grids, in the standard look: something to resize, click and tab through.

namespace {

YContentDataRef Text(std::u16string_view text) { return YContentDataRef::FromText(YString(text)); }

// Shows where the pointer was pressed, and takes whatever room is left.
class Field : public YControl {
public:
    explicit Field(YControl* parent) : YControl(parent, u"field") {
        SetControlType(YControlType::Control);
        placing.minimalClientSize = {150, 60};
        OnMouseClick(YMouseClick::Left).AddHandler(this, [this](const YOnClickParams& click) {
            mark_ = YPoint{click.x, click.y} - GetWindowPosition();
            Invalidate();
        });
    }
    YAxes GetAdaptFlags() const override { return {true, true}; }
    void Paint(YDrawer& drawer) override {
        constexpr int kRadius = 5;
        drawer.FillCircle(mark_, drawer.ScaleX(kRadius), drawer.GetColor(YStdColor::Highlight));
    }

private:
    YPoint mark_{20, 20};
};

void FillPanel(YControl& panel, std::u16string_view caption) {
    panel.SetCaption(YString(caption), YCaptionType::Normal);
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    grid.fillsHeight = true;
    for (const std::u16string_view name : {u"Threshold", u"Ratio", u"Attack"}) {
        YStatic& label = panel.AddChild<YStatic>(YString(), Text(name), true);
        YButton& button = panel.AddChild<YButton>(YString(name), Text(u"On"));
        button.switchable = true;
        label.placing.ratio.height = button.placing.ratio.height = 0;  // the field below takes all the height
        grid.Add(label);
        grid.Add(button);
    }
    grid.Add(panel.AddChild<Field>(), 2);
}

void ShowStyle(YWindow& owner) {
    YBaseStyleConfiguration window(&owner, dynamic_cast<YTexturedStyle&>(YWindows::Get()->GetDefaultStyle()));
    window.ShowModal();
    window.FinishChange();
}

void FillWindow(YWindow& window) {
    YControl& row = window.AddChild<YContainer>(u"row");
    window.AddLayout<YLayoutBottom>().Add(row);
    auto& buttons = row.AddLayout<YLayoutRight>();
    buttons.Add(row.AddChild<YButton>(u"style", Text(u"Style"), [&](const YOnClickParams&) { ShowStyle(window); }));
    buttons.Add(row.AddChild<YButton>(u"close", Text(u"Close"), [&](const YOnClickParams&) { window.CloseWindow(0); }));

    YControl& desk = window.AddChild<YContainer>(u"desk");
    window.SetClientControl(&desk);
    auto& grid = desk.AddLayout<YLayoutGrid>(2);
    grid.fillsHeight = true;
    for (const std::u16string_view caption : {u"Gate", u"Processor 1", u"Processor 2", u"Output"}) {
        YControl& panel = desk.AddChild<YPanel>(YString(caption));
        FillPanel(panel, caption);
        grid.Add(panel);
    }
}

}  // namespace

int main(int argc, char** argv) {
    try {
        YXMLItem configuration;
        configuration.SetAttribute(u"ResizeX", YString(argc > 1 ? argv[1] : "1"));
        configuration.SetAttribute(u"ResizeY", YString(argc > 1 ? argv[1] : "1"));
        auto style = std::make_unique<YTexturedStyle>();
        style->ApplyConfiguration(configuration);
        YWindows windows(std::make_unique<YWindowSystemNative>(), std::move(style));
        YWindow window(nullptr, {}, u"Quellform");
        FillWindow(window);
        window.onClosed.AddHandler(&window, [&](const YOnNotifyParams&) { windows.GetSystem().Quit(); });
        window.ShowWindow();
        window.ActivateWindow();
        windows.GetSystem().RunMessageLoop();
        return 0;
    } catch (const YException& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
