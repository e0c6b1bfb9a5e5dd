/*
 * Puts preset buttons on the caption bar of a control and connects them to a manager. Each click
 * runs its action through YShowFailure. Actions that load or generate presets pass their success
 * to ExplainUnless, and the others open a menu or the window. The manager owns that window, so
 * there is at most one for each manager.
 */
#include "presets/editor/YPresetButtons.h"

#include "controls/YControl.h"
#include "presets/editor/PresetWindow.h"
#include "presets/editor/YPresetMenu.h"
#include "windows/YMessageBox.h"

namespace {

// When no preset could be loaded, the document raises why it can't be read.
void ExplainUnless(bool isLoaded, const YPresetManagerBase& manager) {
    // Called only for the exception it may throw; the document is dropped. If it can be read, the
    // click ends without a message.
    if (!isLoaded)
        manager.ReadDocument();
}

YCaptionButton& AddButton(YControl& captioned, const YString& name, YContentDataRef content, const YString& help,
                          const std::function<void(YControl& captioned)>& action) {
    auto button = std::make_unique<YCaptionButton>(name, std::move(content));
    button->help = YTranslate(help);
    // The handler holds its own copy of the action, since the argument is gone by the time of a
    // click. It keeps only a reference to the control.
    button->onClick.AddHandler(&captioned, [&captioned, action](const YOnNotifyParams&) {
        YShowFailure(captioned, [&] { action(captioned); });
    });
    return captioned.AddCaptionButton(std::move(button));
}

}  // namespace

YCaptionButton& YAddPresetButtons(YControl& captioned, YPresetManagerBase& manager, YPresetButtonOptions options) {
    // Options are captured by value because the click comes after this function has returned. With
    // opensMenu, Ctrl has no effect here, and the window opens only if YShowPresetMenu answers
    // true.
    const auto open = [&manager, options](YControl& owner) {
        if (owner.GetKeyboardModifiers().Control() && !options.opensMenu)
            ExplainUnless(manager.LoadRandomPreset(), manager);
        else if (!options.opensMenu || YShowPresetMenu(owner, manager, options.look))
            YOpenPresetWindow(owner, manager, options.look);
    };
    YContentDataRef content = options.hasNavigation
                                  ? YContentDataRef::FromTextAndPicture(YTranslate(u"Presets"), YStdIcon::Process)
                                  : YContentDataRef::FromPicture(YStdIcon::Process);
    YCaptionButton& presets =
        AddButton(captioned, u"presetbutton", std::move(content),
                  u"<name>Presets button</name> displays a window where you can load and manage available presets. "
                  u"Hold <control>Ctrl</control> to load a random preset instead.",
                  open);
    if (options.hasNavigation) {
        AddButton(captioned, u"presetprevious", YContentDataRef::FromPicture(YStdIcon::Left),
                  u"<name><img icon=left> button</name> loads the previous preset. It replaces the present settings.",
                  [&manager](YControl&) { ExplainUnless(manager.LoadPresetRelative(-1), manager); });
        AddButton(captioned, u"presetnext", YContentDataRef::FromPicture(YStdIcon::Right),
                  u"<name><img icon=right> button</name> loads the next preset. It replaces the present settings.",
                  [&manager](YControl&) { ExplainUnless(manager.LoadPresetRelative(1), manager); });
    }
    return presets;
}

YCaptionButton& YAddRandomButton(YControl& captioned, YPresetManagerBase& manager) {
    return AddButton(captioned, u"Random", YContentDataRef::FromText(YTranslate(u"Random")),
                     u"<name>Random button</name> generates random settings using existing presets.",
                     [&manager](YControl&) { ExplainUnless(manager.GenerateRandomPreset() > 0, manager); });
}

void YOpenPresetWindow(YControl& owner, YPresetManagerBase& manager, const YPresetLook& look) {
    // The old window must be gone before the next one is built under the same name.
    manager.window.reset();  // with the questions over it
    auto window = std::make_unique<YPresetManagerBase::PresetWindow>(owner, manager, look);
    auto& opened = *window;
    // The manager owns the window before it is shown, so the reference taken above is what remains
    // to call it by.
    manager.window = std::move(window);
    opened.ShowModeless();
}
