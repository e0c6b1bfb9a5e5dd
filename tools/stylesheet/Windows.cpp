/*
 * Builds sample windows out of real controls, paints them through an in-memory window backend and
 * saves each one as a PNG. WriteWindows drives it all: it sets up backend, style and window
 * system, then makes the Gallery, the Plugin and the Editor in turn. The Fill functions populate
 * containers that the window structs have created and placed. The dialog, the error and the menu
 * are modal and owned by the Editor, so their pictures are taken by a callback that is queued
 * before each modal call and closes it afterwards. The window system must exist before the first
 * window and outlive the last.
 */
#include "Windows.h"

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "adapter/editor/YSetEditorMakers.h"
#include "controls/YButtonWithInfo.h"
#include "controls/YCheckBoxWithInfo.h"
#include "controls/YColorBox.h"
#include "controls/YComboEdit.h"
#include "controls/YDialogButtons.h"
#include "controls/YEdit.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YPanelGradient.h"
#include "controls/YProgressBar.h"
#include "controls/YRotator.h"
#include "controls/YSelector.h"
#include "controls/YSwitcher.h"
#include "controls/YTabSet.h"
#include "controls/YTracker.h"
#include "controls/YVector2DEditor.h"
#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "controls/YZoomer.h"
#include "effect/QuellformAudioEffectPlugin.h"
#include "graphs/editor/YEnvelopeEditorControl.h"
#include "io/YPath.h"
#include "io/YValueChoice.h"
#include "io/YValueNumber.h"
#include "lists/YListBox.h"
#include "lists/YMenu.h"
#include "lists/YMenuBar.h"
#include "lists/YStringListBoxItem.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "plugin/editor/YEditorInHost.h"
#include "style/YTexturedStyle.h"
#include "windows/YMessageBox.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(text); }

// The template is set on the concrete number type before the value is handed over as a plain
// YValue, so callers give range and format in one call and keep no access to either.
std::unique_ptr<YValue> Number(double value, double minimum, double maximum, const YString& format) {
    auto number = std::make_unique<YValueNumber<double>>(value, minimum, maximum);
    number->SetTemplate(format);
    return number;
}

// The index counts from zero: Choice(1, {Peak, RMS}) starts at RMS.
std::unique_ptr<YValue> Choice(int index, std::initializer_list<YString> items) {
    return std::make_unique<YValueList>(index, YStringList(items));
}

// The caption doubles as the control's name. The panel becomes a child of the parent here but gets
// no place: the caller must add it to a layout or make it the client control.
YPanel& AddPanel(YControl& parent, const YString& caption) {
    auto& panel = parent.AddChild<YPanel>(caption);
    panel.SetCaption(caption, YCaptionType::Normal);
    panel.SetHelp(u"What it does.");
    return panel;
}

// Bypass goes into a layout at the right, while everything else sits in one container at the left,
// which has a horizontal layout of its own. The container is needed because the bar's left layout
// receives a single control.
void FillToolBar(YControl& bar) {
    auto& right = bar.AddLayout<YLayoutRight>();
    auto& bypass = bar.AddChild<YButton>(u"bypass", Text(u"Bypass"));
    bypass.switchable = true;
    bypass.SetSwitched(true);
    right.Add(bypass);
    auto& left = bar.AddLayout<YLayoutLeft>();
    auto& row = bar.AddChild<YContainer>();
    left.Add(row);
    auto& cells = row.AddLayout<YLayoutHorizontal>();
    auto& name = row.AddChild<YEdit>(u"name", u"Calm vocal", false);
    name.placing.minimalClientSize.width = 130;
    cells.Add(name);
    // Text and pictures take the same path, since both arrive as content. The button is returned
    // so that a caller can go on to change it, as the two arrows do when they drop their
    // background.
    const auto add = [&](YContentDataRef content) -> YButton& {
        auto& button = row.AddChild<YButton>(YString(), std::move(content));
        button.placing.ratio.width = 0;
        cells.Add(button);
        return button;
    };
    add(Text(u"Save"));
    add(YContentDataRef::FromPicture(YStdIcon::Left)).ShowBackground(false);
    add(YContentDataRef::FromPicture(YStdIcon::Right)).ShowBackground(false);
    auto& states = row.AddChild<YSelector>(u"states", Choice(0, {u"A", u"B", u"C", u"D"}));
    cells.Add(states);
}

// The grid must be the first thing the panel gets, because the labelled rows that follow rely on
// the panel having a layout.
void FillDynamics(YControl& panel) {
    panel.AddLayout<YLayoutGrid>(2);
    const auto add = [&](const YString& label, std::unique_ptr<YValue> value) {
        // The label is passed twice, once as visible content and once as a plain string, so a
        // changed label changes both.
        YAddLabeledValue(panel, YLabeledValueKind::Tracker, Text(label), label, std::move(value));
    };
    add(u"Threshold", Number(-24, -80, 0, u"{0;.1} dB"));
    add(u"Ratio", Number(3, 1, 20, u"{0;.2} : 1"));
    add(u"Attack", Number(12, 0, 100, u"{0;.1} ms"));
    add(u"Release", Number(180, 0, 1000, u"{0;.0} ms"));
    panel.AddLabeledRow(Text(u"Detector"), panel.AddChild<YSwitcher>(u"detector", Choice(1, {u"Peak", u"RMS"})));
    // Fetches the grid made at the top of this function. The cast is unchecked, so it holds only
    // while that grid is the last layout of the panel; a layout added in between would be taken
    // for it.
    auto& grid = static_cast<YLayoutGrid&>(*panel.GetLayouts().back());
    // Writing out std::pair for one entry gives the whole list its element type; with bare braces
    // throughout, the loop would not compile. YString is spelled out there so that the pairs hold
    // strings and not character pointers.
    for (const auto& [label, isOn] : {std::pair(YString(u"Auto gain"), true), {YString(u"Link bands"), false}}) {
        auto& box = panel.AddChild<YCheckBox>(label, Text(label), isOn ? YCheckBoxState::On : YCheckBoxState::Off);
        grid.Add(box);
    }
}

// Lays three dials, a list and a progress bar side by side in one horizontal layout, in the order
// in which they are added to it.
void FillOutput(YControl& panel) {
    auto& row = panel.AddLayout<YLayoutHorizontal>();
    for (const auto& [label, value] :
         {std::pair(YString(u"Input"), 0.0), {YString(u"Mix"), 40.0}, {YString(u"Output"), -12.0}}) {
        // The three dials share one range and unit, so a start value must lie between -50 and 50.
        auto& dial = panel.AddChild<YRotator>(label, Number(value, -50, 50, u"{0;.1} dB"));
        row.Add(dial);
    }
    auto& list = panel.AddChild<YListBoxT<YStringListBoxItem>>(u"list");
    for (const auto* text : {u"Warm tape", u"Calm vocal", u"Bright room", u"Soft drums", u"Wide pad", u"Dark keys"})
        list.AddItem(std::make_unique<YStringListBoxItem>(YString(std::u16string_view(text))));
    // Selection comes after the items have been added, as the index refers to one of them.
    list.SetSelected(1);
    row.Add(list);
    auto& progress = panel.AddChild<YProgressBar>();
    progress.SetValue(45);
    row.Add(progress);
}

// The parts are added from the edges inwards: tool bar and tabs at the top, Output at the bottom,
// Dynamics at the right, and last the curve as the client control. The tabs get captions but no
// pages, so the panels around them do not depend on the chosen tab.
struct Editor : YWindow {
    Editor() : YWindow(nullptr, u"editor", u"Quellform") {
        GetWindowOptions().savesFile = false;
        auto& bar = AddChild<YContainer>();
        AddLayout<YLayoutTop>().Add(bar);
        FillToolBar(bar);
        auto& tabs = AddChild<YTabSet>(u"tabs");
        for (const auto* name : {u"Dynamics", u"Equalizer", u"Advanced"})
            tabs.AddTab(Text(YString(std::u16string_view(name))));
        AddLayout<YLayoutTop>().Add(tabs);
        auto& output = AddPanel(*this, u"Output");
        AddLayout<YLayoutBottom>().Add(output);
        FillOutput(output);
        auto& dynamics = AddPanel(*this, u"Dynamics");
        AddLayout<YLayoutRight>().Add(dynamics);
        FillDynamics(dynamics);
        auto& curve = AddPanel(*this, u"Transfer curve");
        // The constructor's body runs after the members have been initialised, so the control
        // receives the address of an envelope that already has its four points.
        curve.SetClientControl(&curve.AddChild<YEnvelopeEditorControl>(u"curve", &envelope_));
        curve.placing.minimalClientSize = {360, 200};
        SetClientControl(&curve);
    }

private:
    // Called on the spot to build the envelope, because the points are pushed one by one. They are
    // listed with rising x, from 0 to 1; the first names its type so that the others can be plain
    // braces.
    YEnvelope envelope_ = [] {
        YEnvelope envelope;
        for (const YPointF place : {YPointF{0, 0.05}, {0.3, 0.3}, {0.55, 0.65}, {1, 0.8}})
            envelope.points.push_back({.x = place.x, .y = place.y});
        return envelope;
    }();
};

// The entry point that Plugin hands to Initialize. With a null instance, a new effect is made and
// receives the opcode; otherwise the instance must be a YPlugin pointer that was turned into
// void*, since the cast cannot check it. The block is dereferenced in either case and so must not
// be null.
intptr_t CallEffect(void* instance, int32_t opcode, YPluginNotifyParams* block) {
    YPlugin* effect = instance ? static_cast<YPlugin*>(instance) : new QuellformAudioEffectPlugin(kFullEdition);
    return effect->Dispatch(static_cast<YPluginOpcode>(opcode), *block);
}

// The plug-in object with its editor in a host's window.
struct Plugin : YArvenlabAudioEffectPlugin {
    // The order matters: the editor makers are registered before CreateEditor, and the editor can
    // be fetched and measured only once it exists. The cast relies on those makers producing a
    // YEditorInHost.
    explicit Plugin(native::MemoryBackend& desktop) {
        Initialize(kFullEdition, CallEffect);
        YSetEditorMakers(*this);
        CreateEditor();
        editor = static_cast<YEditorInHost*>(GetEditor());
        // The host's window gets exactly the size the editor reports, so the picture has neither a
        // margin nor a cut edge.
        const auto [width, height] = editor->GetSize();
        editor->AttachTo(desktop.MakeHostWindow({0, 0, width, height}));
        // Lets the editor live for a while before its picture is taken: five steps of 50 move the
        // backend's clock by 250 in all, and the editor gets a turn after each step.
        for (int turn = 0; turn < 5; turn++) {
            desktop.Advance(50);
            editor->RunTurn();
        }
    }
    // The editor is destroyed while the plug-in object is still whole, before the base class
    // destructor runs.
    ~Plugin() override {
        DestroyEditor();
        presetStepper.Stop();
    }

    // Borrowed from GetEditor and set in the constructor. It must not be used once DestroyEditor
    // has run.
    YEditorInHost* editor;
};

// Whatever the editor does not show.
struct Gallery : YWindow {
    Gallery() : YWindow(nullptr, u"gallery", u"Gallery") {
        GetWindowOptions().savesFile = false;
        auto& menu = AddChild<YMenuBar>();
        menu.Add(Text(u"Presets"));
        menu.Add(Text(u"Settings"));
        AddLayout<YLayoutTop>().Add(menu);
        auto& columns = AddLayout<YLayoutHorizontal>();
        auto& left = AddPanel(*this, u"Settings");
        auto& right = AddPanel(*this, u"More");
        columns.Add(left);
        columns.Add(right);

        auto& settings = left.AddLayout<YLayoutGrid>(1);
        // Adds a control to the grid and returns it with its own type, so that the tab set below
        // can still be set up through the result without a cast.
        const auto add = [&]<class Control>(Control& control) -> Control& {
            settings.Add(control);
            return control;
        };
        add(left.AddChild<YButtonWithInfo>(u"online", u"Get more presets",
                                           u"Shows what other musicians have shared, and brings it to you.",
                                           YStdIcon::WWW));
        add(left.AddChild<YCheckBoxWithInfo>(u"tablet", u"Tablet mode", u"For fingers and pens in place of a mouse.",
                                             YCheckBoxState::On));
        auto& tabs = add(left.AddChild<YTabSet>(u"plain", true));
        tabs.SetControlType(YControlType::NoBackground);
        for (const auto* name : {u"Left", u"Right", u"Both"})
            tabs.AddTab(Text(YString(std::u16string_view(name))));
        add(left.AddChild<YPanelGradientRed>(u"red", Text(u"The trial has ended")));
        add(left.AddChild<YPanelGradientBlack>(u"black", Text(u"Hold Shift for fine steps")));

        auto& rows = right.AddLayout<YLayoutGrid>(2);
        rows.Add(right.AddChild<YVector2DEditor>(u"direction", YVector2DT<double>{0.5, -0.7}));
        // The text contains a line break, which is why the editor is switched to several lines
        // right after.
        auto& text = right.AddChild<YEdit>(u"text", u"Several lines of a text\nthat somebody has written", false);
        text.SetMultiLine(true);
        text.SetTextLines(4);
        rows.Add(text);
        right.AddLabeledRow(Text(u"Colour"), right.AddChild<YColorBox>());
        right.AddLabeledRow(Text(u"Combo"), right.AddChild<YComboEdit>(u"combo", u"Choose or write"));
        right.AddLabeledRow(Text(u"Zoom"), right.AddChild<YZoomer>(u"zoom", YAxis::X));
        YAddLabeledValue(right, YLabeledValueKind::Knob, Text(u"Width"), u"width", Number(30, 0, 100, u"{0;.0} %"));
        YAddLabeledValue(right, YLabeledValueKind::Button, Text(u"Band"), u"band", Number(3, 1, 5, u"{0;.0}"));
        // Combines the switched-on state with a missing background, which the bypass button in the
        // tool bar does not show.
        auto& pressed = right.AddChild<YButton>(u"flat", Text(u"Flat, on"));
        pressed.ShowBackground(false);
        pressed.switchable = true;
        pressed.SetSwitched(true);
        rows.Add(pressed);
    }
};

// A modal child of the given owner, which must therefore outlive it. WriteWindows passes the
// Editor, declared before the dialog.
struct Dialog : YWindow {
    explicit Dialog(YControl& owner) : YWindow(&owner, u"dialog", u"Save preset") {
        GetWindowOptions().savesFile = false;
        const YOkCancelButtons buttons(*this);
        auto& rows = AddLayout<YLayoutGrid>(2);
        AddLabeledRow(Text(u"Name"), AddChild<YEdit>(u"name", u"Calm vocal", false));
        AddLabeledRow(Text(u"Folder"), AddChild<YSwitcher>(u"folder", Choice(0, {u"Voices", u"Drums"})));
        auto& box = AddChild<YCheckBox>(u"default", Text(u"Load it at every start"));
        rows.Add(box, 2);
    }
};

}  // namespace

// The percentage goes only into the file names; the real scale comes from the configuration. The
// caller must keep the two in step, and the folder must exist already.
void WriteWindows(const YXMLItem& configuration, const YString& folder, int percent) {
    auto backend = std::make_unique<native::MemoryBackend>();
    // Taken before the pointer is moved into the window system. The move hands over ownership but
    // leaves the object where it is, so the reference can go on advancing time and pressing keys.
    native::MemoryBackend& user = *backend;
    auto style = std::make_unique<YTexturedStyle>();
    style->ApplyConfiguration(configuration);
    // Declared ahead of all windows in this function, so it is destroyed after them.
    YWindows windows(std::make_unique<YWindowSystemNative>(std::move(backend)), std::move(style));
    YWindowSystem& system = windows.GetSystem();

    // Saves whichever window is active, so that modal windows need not be passed in. Without an
    // active window it returns and writes no file. Pending messages are handled first so that
    // outstanding painting reaches the image. With the name menu and 125 percent the file is
    // menu-125.png.
    const auto save = [&](const char16_t* name) {
        const YControl* window = system.GetActiveWindow();
        if (!window)
            return;
        system.ProcessPendingMessages();
        window->GetWindowRecord().image.SavePNGFile(
            YCombinePath(folder, YFormat(u"{0}-{1}.png", YString(std::u16string_view(name)), percent)));
    };
    // For windows that are not modal. Activation is essential here, because save asks the system
    // for the active window and does not use the one given.
    const auto saveWindow = [&](YWindow& window, const char16_t* name) {
        window.ShowWindow();
        window.ActivateWindow();
        system.ProcessPendingMessages();
        save(name);
    };
    {
        // The scope ends the gallery before the next window appears, so it cannot be mistaken for
        // the active one later.
        Gallery gallery;
        saveWindow(gallery, u"gallery");
    }
    {
        // The editor sits in a host's window, so its image is read from its own window record and
        // not through save. Its constructor has already run the turns it needs.
        const Plugin plugin(user);
        plugin.editor->GetWindow().GetWindowRecord().image.SavePNGFile(
            YCombinePath(folder, YFormat(u"quellform-{0}.png", percent)));
    }
    // Lives to the end of the function, as it owns the dialog, the error and the menu.
    Editor editor;
    saveWindow(editor, u"editor");

    // Must be called before the modal call it belongs to, since that call does not return until
    // its window closes. When the backend falls idle inside it, the callback saves the active
    // window and presses Escape, which ends the call.
    const auto saveAndClose = [&](const char16_t* name) {
        // The name is copied because this parameter is gone by the time the callback runs. What is
        // captured by reference belongs to WriteWindows, which is still waiting in the modal call.
        user.WhenIdle([&, name] {
            save(name);
            user.Key(native::kEscape);
        });
    };
    Dialog dialog(editor);
    saveAndClose(u"dialog");
    dialog.ShowModal();
    // Queued anew for each modal window, as one callback presses Escape once.
    saveAndClose(u"error");
    YMessageBoxError(Text(u"The preset can't be saved: there is no room on the disk."), &editor);
    YMenu menu(&editor, u"menu");
    menu.AddItem(std::make_unique<YMenuItem>(u"Copy", YStdIcon::ClipboardCopy, 1));
    // One entry is disabled so that the picture shows both kinds.
    menu.AddItem(std::make_unique<YMenuItem>(u"Paste", YStdIcon::ClipboardPaste, 2)).isEnabled = false;
    menu.AddSeparator();
    menu.AddItem(std::make_unique<YMenuItem>(u"Reset to default", YStdIcon::Default, 3));
    saveAndClose(u"menu");
    menu.ShowModal();
}
