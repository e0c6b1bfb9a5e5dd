/*
 * Keeps each setting as an attribute or sub-item of one of two stored configurations. The switches
 * are numbers in the plug-in configuration; editor mode, editor sizes and the default state are in
 * the global one. Nothing is held here between calls: a getter loads the configuration anew, and a
 * setter passes the save call a function that changes the item.
 */
#include "plugin/YUserSettings.h"

#include "core/YStringFormatRef.h"
#include "core/YStringScanRef.h"
#include "io/YConfiguration.h"

namespace {

constexpr char16_t kSurround[] = u"Surround";
constexpr char16_t kConfirmation[] = u"ConfirmationEnabled";
constexpr char16_t kTabletMode[] = u"TabletMode";
constexpr char16_t kPresetExchange[] = u"OnlinePresetExchange";
constexpr char16_t kEditorMode[] = u"EditorMode";
constexpr char16_t kDefaultSettings[] = u"DefaultSettings";

bool GetSwitch(std::u16string_view name, bool fallback) {
    // Every number but 0 counts as on; the fallback goes in as 0 or 1.
    return YLoadPluginConfiguration().GetAttributeInt(name, fallback) != 0;
}
void SetSwitch(std::u16string_view name, bool on) {
    YSavePluginConfiguration([=](YXMLItem& item) { item.SetAttributeInt(name, on); });
}
// A product named Alpha uses the key AlphaDefaultSize, so a product that is renamed no longer
// finds its size.
YString GetSizeKey(const YString& productName) { return productName + u"DefaultSize"; }

}  // namespace

bool YUserSettings::GetSurround() { return GetSwitch(kSurround, false); }
void YUserSettings::SetSurround(bool on) { SetSwitch(kSurround, on); }
bool YUserSettings::GetConfirmationEnabled() { return GetSwitch(kConfirmation, true); }
void YUserSettings::SetConfirmationEnabled(bool on) { SetSwitch(kConfirmation, on); }
bool YUserSettings::GetTabletMode() { return GetSwitch(kTabletMode, false); }
void YUserSettings::SetTabletMode(bool on) { SetSwitch(kTabletMode, on); }
void YUserSettings::SetOnlinePresetExchange(bool on) { SetSwitch(kPresetExchange, on); }

bool YUserSettings::GetOnlinePresetExchange() {
    // The function reads the attribute again from the item it is given, so a choice found there is
    // written back, not replaced. The result comes from a new load afterwards and is off if the
    // attribute is still missing.
    if (!YLoadPluginConfiguration().HasAttribute(kPresetExchange))
        YGuard("GetOnlinePresetExchange", [] {
            // A disk that didn't answer may do so now: then the user's choice holds.
            YSavePluginConfiguration(
                [](YXMLItem& item) { item.SetAttributeInt(kPresetExchange, item.GetAttributeInt(kPresetExchange)); });
        });
    return GetSwitch(kPresetExchange, false);
}

YEditorMode YUserSettings::GetEditorMode() {
    return YEnumParse<YEditorMode>(YLoadGlobalConfiguration().GetAttribute(kEditorMode));
}

void YUserSettings::SetEditorMode(YEditorMode mode) {
    YSaveGlobalConfiguration([=](YXMLItem& item) { item.SetAttribute(kEditorMode, YEnumName(mode)); });
}

YAudioPluginEditor::Size YUserSettings::GetDefaultEditorSize(const YString& productName) {
    const YString text = YLoadGlobalConfiguration().GetAttribute(GetSizeKey(productName));
    for (const std::u16string_view form : {u"{0},{1}", u"{0};{1}"}) {
        // New for each form, so that a width read by a form that fails can't reach the result.
        // 800;600 fails with the comma and fits the second form.
        YAudioPluginEditor::Size size;
        if (YStringScanRef(form, text).ReadInt32(size.width).ReadInt32(size.height).GetPlaceholdersMet() == 2)
            return size;
    }
    return {};
}

void YUserSettings::SetDefaultEditorSize(const YString& productName, YAudioPluginEditor::Size size) {
    YSaveGlobalConfiguration([&](YXMLItem& item) {
        // The form that the getter tries first.
        item.SetAttribute(GetSizeKey(productName), YFormat(u"{0},{1}", size.width, size.height));
    });
}

void YUserSettings::ResetDefaultEditorSize(const YString& productName) {
    YSaveGlobalConfiguration([&](YXMLItem& item) { item.RemoveAttribute(GetSizeKey(productName)); });
}

std::optional<YXMLItem> YUserSettings::GetDefaultSettings() {
    const YXMLItem configuration = YLoadGlobalConfiguration();
    // Points into the local configuration, which must live until the state is loaded.
    const YXMLItem* embedded = configuration.FindSubItem(kDefaultSettings);
    if (!embedded)
        return {};
    YXMLItem state;
    embedded->LoadEmbeddedDocument(state, true);
    return state;
}

void YUserSettings::SetDefaultSettings(const YXMLItem& state) {
    YSaveGlobalConfiguration(
        [&](YXMLItem& item) { item.GetOrAddSubItem(kDefaultSettings).EmbedDocument(state, true); });
}
