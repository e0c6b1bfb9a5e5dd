/*
 * Builds the editor's menu, shows it, and runs the chosen action once the menu has returned. Each
 * item added through Add has its action in a list, and its number there is its id, which leads
 * Execute back to it. Actions report failure by exception, which Execute turns into a message. The
 * largest action edits the style: it remembers sizes and scale beforehand, then brings open
 * editors, the style file and the stored default sizes into line with the choice.
 */
#include "adapter/editor/YMainMenu.h"

#include <cmath>
#include <functional>
#include <map>
#include <vector>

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

// What EditStyle remembers of an editor. The present size is what it returns to if the style stays
// the same; the wanted size is the basis for rescaling, so that a limit set by the screen isn't
// scaled along.
struct EditorSize {
    YSize present;
    YSize wanted;  // where the screen has less room
};
// The sizes of all editors in this process, also of closed ones.
using EditorSizes = std::map<YAudioPlugin::YEditor*, EditorSize>;

EditorSizes GetEditorSizes() {
    EditorSizes sizes;
    for (YControl* window : YWindows::Get()->GetWindows())
        if (auto* editor = dynamic_cast<YAudioPlugin::YEditor*>(window))
            sizes[editor] = {editor->GetSize(), editor->GetWantedSize()};
    return sizes;
}

class MainMenu : public YMenu {
public:
    MainMenu(YAudioPlugin::YEditor& editor, YArvenlabAudioEffectPlugin& plugin)
        : YMenu(&editor, u"MixerModeMenu"), editor_(editor), plugin_(plugin) {
        AddSettings();
        AddSeparator();
        AddDefaults();
        AddSeparator();
        AddModes();
        AddSeparator();
        AddMakerItems();
    }

    void Execute() {
        // The message is kept and shown after the handler, so the exception is gone before a modal
        // box opens. It needs the editor as its owner, and an action may have ended with the
        // editor no longer attached; then the failure stays silent.
        YString failure;
        try {
            // The id is used unchecked, so this may be called only after the menu has ended with a
            // choice.
            actions_[GetChosenId()]();
        } catch (const YException& exception) {
            failure = exception.GetMessage();
        }
        if (!failure.IsEmpty() && editor_.IsAttached())
            YMessageBoxError(YContentDataRef::FromText(failure), &editor_);
    }

private:
    YMenuItem& Add(const YString& title, const YString& description, YStdIcon icon, std::function<void()> action) {
        // The id is the place of the action in the list: the third item gets 2. Separators take no
        // number. Items must come through here, or ids and actions no longer match. Texts are
        // translated here too, so callers pass them untranslated.
        actions_.push_back(std::move(action));
        return AddItem(std::make_unique<YMenuItem>(YTranslate(title), YTranslate(description), icon,
                                                   static_cast<int>(actions_.size()) - 1));
    }

    void AddSettings() {
        Add(u"Settings", u"Displays plug-in processing settings defining mostly audio quality and performance.",
            YStdIcon::Process, [this] { YShowSettingsWindow(editor_, plugin_); });
        Add(u"MIDI settings", u"Displays a setup for external MIDI controllers.", YStdIcon::Process,
            [this] { YShowControllerEditor(editor_, plugin_); });
        Add(u"Style", u"Shows a style configuration, which defines appearance and size of the plug-in.", YStdIcon::Eye,
            [this] { EditStyle(); });
    }

    void AddDefaults() {
        Add(u"Set default editor size",
            u"Sets current size of the GUI as default for all new instances of this plug-in.", YStdIcon::Process,
            [this] { StoreSize(); });
        Add(u"Reset default editor size and style", u"Reverts to original style and default size of the GUI.",
            YStdIcon::Process, [this] { ResetSizeAndStyle(); });
        Add(u"Set default settings",
            u"Sets current settings as defaults which will be used every time the plug-in is opened.",
            YStdIcon::Process, [this] { StoreSettings(); });
    }

    void AddModes() {
        const YEditorMode present = YUserSettings::GetEditorMode();
        for (int i = 0; i < YEnumCount<YEditorMode>; i++) {
            const auto mode = static_cast<YEditorMode>(i);
            // The mode is captured by value, since the loop goes on long before the action runs.
            // The box that is checked shows the stored mode, read once when the menu is built.
            Add(YEnumName(mode),
                u"Changes the editor mode for all instances of the plug-in, the change may need restart of your host.",
                mode == present ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, [=, this] { SetMode(mode); });
        }
    }

    void AddMakerItems() {
        const YString web(maker_.web), mail(maker_.mail);
        const auto add = [this](const YString& address, const YString& title, const YString& description, YStdIcon icon,
                                std::function<void()> action) {
            // Without an address the item stays in the menu, but disabled and with a description
            // that says so. So its action can count on the address being there.
            const bool isKnown = !address.IsEmpty();
            Add(title, isKnown ? description : YString(u"Not available in this version."), icon, std::move(action))
                .isEnabled = isKnown;
        };
        add(web, u"Check for updates", u"Checks Arvenlab server for potential updates.", YStdIcon::Process,
            [this] { YCheckForUpdates(editor_, maker_); });
        add(web, u"Home", u"Opens " + web, YStdIcon::WWW,
            [this] { YFile::ExecuteWWW(maker_.GetPage(u"/plugins/product.php?id=") + product_); });
        add(web, u"Audio tutorials", u"Opens Arvenlab audio processing tutorials page.", YStdIcon::WWW,
            [this] { YFile::ExecuteWWW(maker_.GetPage(u"/audiotutorials/")); });
        add(web, u"Contact support", u"Lets you write a message to Arvenlab.", YStdIcon::Pencil,
            [this] { NoteWindow(editor_, maker_).ShowModal(); });
        add(mail, u"Mail support", u"Opens " + mail + u" in your mail client.", YStdIcon::Mail,
            [this] { MailSupport(); });
    }

    void Inform(const YString& text) { YMessageBoxInformation(YContentDataRef::FromText(YTranslate(text)), &editor_); }

    void SetMode(YEditorMode mode) {
        // Stored first, so that the setting is in place when the editor is built anew. The wanted
        // size is handed over, or an editor cut down by a small screen would stay small. Other
        // open editors aren't rebuilt here.
        YUserSettings::SetEditorMode(mode);
        editor_.RecreateEditor(editor_.GetWantedSize());
    }

    static YString GetStyleFile() { return YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"Style.cfg"); }

    void EditStyle() {
        YStyle& style = YWindows::Get()->GetDefaultStyle();
        YXMLItem before, chosen(u"StyleConfiguration");
        // The style dialog works on this very style object, so the old configuration and the sizes
        // have to be taken before it opens.
        style.StoreConfiguration(before);
        const EditorSizes sizes = GetEditorSizes();
        // Without a confirmed choice no file is written and no size is changed.
        if (!YShowStyleConfiguration(style, editor_))
            return;
        style.StoreConfiguration(chosen);
        // The windows are listed afresh, because an editor may have been closed while the dialog
        // was open and its old pointer must not be used. An editor that is new since then has no
        // known size and is left as it is.
        for (const auto& [editor, present] : GetEditorSizes())
            if (const auto known = sizes.find(editor); known != sizes.end())
                FollowStyle(*editor, known->second, before, chosen);
        chosen.SaveFile(GetStyleFile(), YXMLLayout::Indented);

        for (const YEdition* edition : {&kFullEdition, &kReducedEdition}) {  // both editions share the style
            const YString product(edition->productName);
            // A width of 0 means that no default is stored for this edition, and it stays that
            // way. A stored one was chosen at the old scale and has to grow along, or new editors
            // would open in the wrong proportion to their contents.
            if (const auto [width, height] = YUserSettings::GetDefaultEditorSize(product); width > 0) {
                const YSize grown = Grow({width, height}, before, chosen);
                YUserSettings::SetDefaultEditorSize(product, {grown.width, grown.height});
            }
        }
    }

    // From the scale of one style to that of another.
    static YSize Grow(YSize size, const YXMLItem& before, const YXMLItem& chosen) {
        // Divides the new scale by the old one; a missing attribute counts as 1. A width of 800
        // becomes 1000 when ResizeX goes from 1 to 1.25, and 801 becomes 1001 after rounding.
        // Width and height have separate scales.
        const auto grow = [&](int length, std::u16string_view name) {
            const double growth = chosen.GetAttributeDouble(name, 1) / before.GetAttributeDouble(name, 1);
            return static_cast<int>(std::lround(length * growth));
        };
        return {grow(size.width, u"ResizeX"), grow(size.height, u"ResizeY")};
    }

    // Another style or scale needs an editor that is built for it. Else it goes back to the size that it had before the
    // user tried some.
    static void FollowStyle(YAudioPlugin::YEditor& editor, const EditorSize& size, const YXMLItem& before,
                            const YXMLItem& chosen) {
        const YSize wanted = Grow(size.wanted, before, chosen);
        // Compares the resulting sizes rather than the scales, so a change that rounding swallows
        // causes no rebuild. The name of the style is compared as well, since a style may change
        // at the same scale.
        if (wanted != size.wanted || before.GetAttribute(u"Style") != chosen.GetAttribute(u"Style"))
            return editor.RecreateEditor(wanted);
        // Back to the size that the editor really had, not to the wanted one, which the screen may
        // not have room for.
        editor.SetWindowRect(size.present.ToRect());
        editor.RequestSize(size.present);
    }

    void MailSupport() {
        try {
            YFile::ExecuteMail(YString(maker_.mail), product_);
        } catch (const YException&) {
            // Replaces whatever went wrong by a text that helps the user; it reaches him through
            // Execute.
            YRaise(u"Could not open your mail client. There is probably none configured in your system.");
        }
    }

    void StoreSize() {
        // Takes the size that the user sees, not the wanted one. It is stored under the product
        // name of this editor's own plug-in, so the other edition keeps its default.
        const YSize size = editor_.GetSize();
        YUserSettings::SetDefaultEditorSize(editor_.GetPlugin().productName, {size.width, size.height});
        Inform(u"Default editor size has successfully been set.");
    }

    void StoreSettings() {
        editor_.GetPlugin().SetDefaultSettingsToCurrent();
        Inform(u"Default settings have successfully been set.");
    }

    void ResetSizeAndStyle() {
        if (!YConfirmLoss(u"Are you sure you want to reset the default editor size and style?", &editor_, false))
            return;
        YUserSettings::ResetDefaultEditorSize(editor_.GetPlugin().productName);
        const YString style = GetStyleFile();
        // No file means that there is no stored style to remove. The style in use isn't touched,
        // which is why the message asks for a restart.
        if (YFile::Exists(style))
            YFile::Delete(style);
        Inform(
            u"Default editor size and style have successfully been reverted to original settings. Please restart your "
            u"host for the changes to take effect.");
    }

    YAudioPlugin::YEditor& editor_;
    YArvenlabAudioEffectPlugin& plugin_;
    // Initialised from plugin_, so it has to be declared after it.
    const YMaker& maker_ = *plugin_.GetEdition().maker;
    const YString product_{kFullEdition.productName};  // the maker's pages know both editions by it
    std::vector<std::function<void()>> actions_;       // by the number of their row
};

}  // namespace

void YShowMainMenu(YAudioPlugin::YEditor& editor, YArvenlabAudioEffectPlugin& plugin) {
    MainMenu menu(editor, plugin);
    // Any other result means that nothing was chosen. The actions refer to the menu object, so
    // they run while it still exists, though no longer on screen.
    if (menu.ShowModal() == 1)
        menu.Execute();
}
