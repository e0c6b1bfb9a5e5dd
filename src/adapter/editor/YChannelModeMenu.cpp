/*
 * Offers the channel modes in a modal menu, with the help text as the row, and puts the chosen one
 * into the plug-in, which then sets up its processing again.
 */
#include "adapter/editor/YChannelModeMenu.h"

#include "lists/YMenu.h"
#include "plugin/YUserSettings.h"

YString YChannelModeHelpText(YChannelMode mode) {
    const YChannelModeInfo& info = YGetChannelModeInfo(mode);
    const auto translate = [](std::u16string_view text) { return YEscapeMarkup(YTranslate(YString(text))); };
    return YFormat(u"<p><b>{0}</b><p>{1}", translate(info.name), translate(info.help));
}

bool YShowChannelModeMenu(YAudioPlugin& plugin, YControl& owner) {
    YMenu menu(&owner, u"ChannelModeMenu");
    for (int i = 0; i < YEnumCount<YChannelMode>; i++) {
        const auto mode = static_cast<YChannelMode>(i);
        YMenuItem& item =
            menu.AddItem(std::make_unique<YMenuItem>(YContentDataRef::FromMarkup(YChannelModeHelpText(mode)), i));
        // Surround stays in the list but cannot be chosen until the user settings allow it.
        item.isEnabled = mode != YChannelMode::Surround || YUserSettings::GetSurround();
    }
    menu.SetSelected(static_cast<int>(plugin.channelMode.Get()));
    if (menu.ShowModal() != 1)
        return false;
    // The item ids are the enum's own numbers, so the cast back needs no table.
    plugin.channelMode = static_cast<YChannelMode>(menu.GetChosenId());
    plugin.InitProcessing();
    plugin.userEdits.Raise();
    return true;
}
