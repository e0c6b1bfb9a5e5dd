#include "adapter/editor/YMainMenu.h"

#include "adapter/editor/SettingsWindow.h"
#include "adapter/editor/YEditorWindows.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "lists/YMenu.h"
#include "plugin/YUserSettings.h"
#include "windows/YMessageBox.h"
#include "windows/YTexturedStyleConfiguration.h"
#include "windows/YWindows.h"

namespace {

enum Command {
    kMIDISettings = 0,
    kStyle = 1,
    kSettings = 20,
    kStoreSize = 21,
    kStoreSettings = 22,
    kResetSize = 23,
    kEditorMode = 30
};  // kEditorMode + the mode

class MainMenu : public YMenu {
public:
    MainMenu(YAudioPlugin::YEditor& editor, YArvenlabAudioEffectPlugin& plugin)
        : YMenu(&editor, u"MixerModeMenu"), editor_(editor), plugin_(plugin) {
        Add(u"Settings", u"Displays plugin processing settings defining mostly audio quality and performance.",
            YStdIcon::Process, kSettings);
        Add(u"MIDI settings", u"Displays a setup for external MIDI controllers.", YStdIcon::Process, kMIDISettings);
        Add(u"Style", u"Shows a style configuration, which defines appearance and size of the plugin.", YStdIcon::Eye,
            kStyle);
        AddSeparator();
        Add(u"Set default editor size",
            u"Sets current size of the GUI as default for all new instances of this plugin.", YStdIcon::Process,
            kStoreSize);
        Add(u"Reset default editor size and style", u"Reverts to original style and default size of the GUI.",
            YStdIcon::Process, kResetSize);
        Add(u"Set default settings",
            u"Sets current settings as defaults which will be used everytime the plugin is open.", YStdIcon::Process,
            kStoreSettings);
        AddSeparator();
        const YEditorMode present = YUserSettings::GetEditorMode();
        for (int i = 0; i < YEnumCount<YEditorMode>; i++)
            Add(YEnumName(static_cast<YEditorMode>(i)),
                u"Changes the editor mode for all instances of the plugin, the change may need restart of your host.",
                static_cast<YEditorMode>(i) == present ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, kEditorMode + i);
    }

    void Execute() {
        try {
            Execute(GetChosenId());
        } catch (const YException& failure) {
            if (editor_.IsAttached())
                YMessageBoxError(YContentDataRef::FromText(failure.GetMessage()), &editor_);
        }
    }

private:
    void Add(const YString& title, const YString& description, YStdIcon icon, int command) {
        AddItem(std::make_unique<YMenuItem>(YTranslate(title), YTranslate(description), icon, command));
    }
    void Inform(const YString& text) { YMessageBoxInformation(YContentDataRef::FromText(YTranslate(text)), &editor_); }

    void Execute(int command) {
        switch (command) {
            case kSettings:
                return YShowSettingsWindow(editor_, plugin_);
            case kMIDISettings:
                return YShowControllerEditor(editor_, plugin_);
            case kStyle:
                return EditStyle();
            case kStoreSize:
                StoreSize();
                return Inform(u"Default editor size has successfuly been set.");
            case kStoreSettings:
                editor_.GetPlugin().SetDefaultSettingsToCurrent();
                return Inform(u"Default settings have successfuly been set.");
            case kResetSize:
                return ResetSizeAndStyle();
            default:
                YUserSettings::SetEditorMode(static_cast<YEditorMode>(command - kEditorMode));
                editor_.RecreateEditor();
        }
    }

    static YString GetStyleFile() { return YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"Style.cfg"); }

    void EditStyle() {
        YStyle& style = YWindows::Get()->GetDefaultStyle();
        YXMLItem before, chosen(u"StyleConfiguration");
        style.StoreConfiguration(before);
        const YSize size = editor_.GetSize();
        YShowStyleConfiguration(style, editor_);
        style.StoreConfiguration(chosen);
        chosen.SaveFile(GetStyleFile(), YXMLLayout::Indented);
        if (editor_.IsAttached())
            FollowStyle(before, chosen, size);
    }

    // Other sizes need an editor that is built for them. Else it goes back to the size that it had before the user
    // tried some.
    void FollowStyle(const YXMLItem& before, const YXMLItem& chosen, YSize size) {
        for (const std::u16string_view name : {u"Style", u"ResizeX", u"ResizeY"})
            if (before.GetAttribute(name) != chosen.GetAttribute(name))
                return editor_.RecreateEditor();
        editor_.SetWindowRect(size.ToRect());
        editor_.RequestSize(size);
    }

    void StoreSize() {
        const YSize size = editor_.GetSize();
        YUserSettings::SetDefaultEditorSize(editor_.GetPlugin().productName, {size.width, size.height});
    }

    void ResetSizeAndStyle() {
        const YString question = YTranslate(u"Are you sure you want to reset the default editor size and style?");
        if (!YMessageBoxQuestion(YContentDataRef::FromText(question), &editor_, false))
            return;
        YUserSettings::ResetDefaultEditorSize(editor_.GetPlugin().productName);
        const YString style = GetStyleFile();
        if (YFile::Exists(style))
            YFile::Delete(style);
        Inform(
            u"Default editor size and style has successfuly been reverted to original settings. Please restart your "
            u"host for the changes to take effect.");
    }

    YAudioPlugin::YEditor& editor_;
    YArvenlabAudioEffectPlugin& plugin_;
};

}  // namespace

void YShowMainMenu(YAudioPlugin::YEditor& editor, YArvenlabAudioEffectPlugin& plugin) {
    MainMenu menu(editor, plugin);
    if (menu.ShowModal() == 1)
        menu.Execute();
}
