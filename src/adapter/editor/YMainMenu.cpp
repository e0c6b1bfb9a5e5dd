#include "adapter/editor/YMainMenu.h"

#include "adapter/editor/NoteWindow.h"
#include "adapter/editor/SettingsWindow.h"
#include "adapter/editor/YEditorWindows.h"
#include "adapter/editor/YUpdateCheck.h"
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
    kHome = 10,
    kContact = 11,
    kMail = 12,
    kTutorials = 13,
    kUpdates = 15,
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
            u"Sets current settings as defaults which will be used every time the plugin is opened.", YStdIcon::Process,
            kStoreSettings);
        AddSeparator();
        const YEditorMode present = YUserSettings::GetEditorMode();
        for (int i = 0; i < YEnumCount<YEditorMode>; i++)
            Add(YEnumName(static_cast<YEditorMode>(i)),
                u"Changes the editor mode for all instances of the plugin, the change may need restart of your host.",
                static_cast<YEditorMode>(i) == present ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, kEditorMode + i);
        AddSeparator();
        AddMakerItems();
    }

    void Execute() {
        YString failure;
        try {
            Execute(GetChosenId());
        } catch (const YException& exception) {
            failure = exception.GetMessage();
        }
        if (!failure.IsEmpty() && editor_.IsAttached())
            YMessageBoxError(YContentDataRef::FromText(failure), &editor_);
    }

private:
    YMenuItem& Add(const YString& title, const YString& description, YStdIcon icon, int command) {
        return AddItem(std::make_unique<YMenuItem>(YTranslate(title), YTranslate(description), icon, command));
    }
    void AddMakerItems() {
        const YString web(maker_.web), mail(maker_.mail);
        const auto add = [this](const YString& address, const YString& title, const YString& description, YStdIcon icon,
                                int command) {
            const bool isKnown = !address.IsEmpty();
            Add(title, isKnown ? description : YString(u"Not available in this version."), icon, command).isEnabled =
                isKnown;
        };
        add(web, u"Check for updates", u"Checks Arvenlab server for potential updates.", YStdIcon::Process, kUpdates);
        add(web, u"Home", u"Opens " + web, YStdIcon::WWW, kHome);
        add(web, u"Audio tutorials", u"Opens Arvenlab audio processing tutorials page.", YStdIcon::WWW, kTutorials);
        add(web, u"Contact support", u"Lets you write a message to Arvenlab.", YStdIcon::Pencil, kContact);
        add(mail, u"Mail support", u"Opens " + mail + u" in your mail client.", YStdIcon::Mail, kMail);
    }
    void Inform(const YString& text) { YMessageBoxInformation(YContentDataRef::FromText(YTranslate(text)), &editor_); }

    void Execute(int command) {
        switch (command) {
            case kHome:
                return YFile::ExecuteWWW(maker_.GetPage(u"/plugins/product.php?id=") + product_);
            case kContact:
                NoteWindow(editor_, maker_).ShowModal();
                return;
            case kMail:
                return MailSupport();
            case kTutorials:
                return YFile::ExecuteWWW(maker_.GetPage(u"/audiotutorials/"));
            case kUpdates:
                return YCheckForUpdates(editor_, maker_);
            case kSettings:
                return YShowSettingsWindow(editor_, plugin_);
            case kMIDISettings:
                return YShowControllerEditor(editor_, plugin_);
            case kStyle:
                return EditStyle();
            case kStoreSize:
                StoreSize();
                return Inform(u"Default editor size has successfully been set.");
            case kStoreSettings:
                editor_.GetPlugin().SetDefaultSettingsToCurrent();
                return Inform(u"Default settings have successfully been set.");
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

    void MailSupport() {
        try {
            YFile::ExecuteMail(YString(maker_.mail), product_);
        } catch (const YException&) {
            YRaise(u"Could not open your mail client. There is probably none configured in your system.");
        }
    }

    void StoreSize() {
        const YSize size = editor_.GetSize();
        YUserSettings::SetDefaultEditorSize(editor_.GetPlugin().productName, {size.width, size.height});
    }

    void ResetSizeAndStyle() {
        if (!YConfirmLoss(u"Are you sure you want to reset the default editor size and style?", &editor_, false))
            return;
        YUserSettings::ResetDefaultEditorSize(editor_.GetPlugin().productName);
        const YString style = GetStyleFile();
        if (YFile::Exists(style))
            YFile::Delete(style);
        Inform(
            u"Default editor size and style have successfully been reverted to original settings. Please restart your "
            u"host for the changes to take effect.");
    }

    YAudioPlugin::YEditor& editor_;
    YArvenlabAudioEffectPlugin& plugin_;
    const YMaker& maker_ = *plugin_.GetEdition().maker;
    const YString product_{kFullEdition.productName};  // the maker's pages know both editions by it
};

}  // namespace

void YShowMainMenu(YAudioPlugin::YEditor& editor, YArvenlabAudioEffectPlugin& plugin) {
    MainMenu menu(editor, plugin);
    if (menu.ShowModal() == 1)
        menu.Execute();
}
