/*
 * Builds a menu from a fresh read of the preset document and acts on the chosen entry. The chosen
 * id carries the decision: from 0 on it is an index into the presets listed in this run, below 0
 * it is one of the fixed commands. Storing a new preset asks for a name first if the look shows
 * names, and then passes the outcome on to the notice about a damaged file.
 */
#include "presets/editor/YPresetMenu.h"

#include <set>

#include "core/YStringList.h"
#include "lists/YMenu.h"
#include "presets/YPresetDocument.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"

namespace {

// Negative, so that they cannot collide with a preset's index.
constexpr int kEdit = -2, kAdd = -3, kClose = -4;  // presets have their places

YString FindFreeName(const YXMLItem& document, int number) {
    std::set<YString, YNameLess> names;
    for (const YXMLItem* preset : YCollectPresets(document))
        names.insert(YGetPresetCaption(*preset));
    YString name;
    // Counts up from the given number until the name is free: with 3 given and "Preset 3" taken,
    // it proposes "Preset 4". Names are equal when YNameLess puts neither first.
    do {
        name = YTranslate(u"Preset ") + YString::FromInteger(number++);
    } while (names.contains(name));
    return name;
}

void StoreNewPreset(YControl& owner, YPresetManagerBase& manager, const YPresetLook& look) {
    // A look without names stores under an empty name. Giving up the prompt yields no value, and
    // then nothing is stored.
    const auto name = look.HasNames() ? YAskPresetName(owner, manager, 0) : YString();
    if (name)
        YShowPresetBackup(owner, manager.StoreNewPreset(*name));
}

}  // namespace

bool YShowPresetMenu(YControl& owner, YPresetManagerBase& manager, const YPresetLook& look) {
    YXMLItem document;
    try {
        document = manager.ReadDocument();
    } catch (const YException&) {
        return true;
    }
    YMenu menu(&owner);
    // These point into the document above, which must therefore live until the choice is handled.
    std::vector<const YXMLItem*> presets;
    for (const auto& item : document.GetSubItems())
        if (look.IsListed(*item)) {
            // Counts only listed items, so the id fits the vector and not the document: if the
            // first of three items is not listed, the others get 0 and 1.
            const int place = static_cast<int>(presets.size());
            if (look.HasNames())
                menu.Add(YEscapeMarkup(YGetPresetCaption(*item)), std::nullopt, place);
            else
                menu.Add(look.GetContent(*item, menu), place);
            presets.push_back(item.get());
        }
    const YString edit = YTranslate(u"Shows a preset editor providing additional features.");
    menu.Add(YTranslate(u"Add"), edit, YStdIcon::Add, kAdd);
    menu.Add(YTranslate(u"Edit"), edit, YStdIcon::Process, kEdit);
    menu.Add(YTranslate(u"Close"), YTranslate(u"Closes this menu."), YStdIcon::Close, kClose);
    if (menu.ShowModal() != 1)
        return false;
    const int id = menu.GetChosenId();
    if (id == kAdd)
        StoreNewPreset(owner, manager, look);
    else if (id >= 0)
        manager.LoadPreset(*presets[id]);
    // After adding, loading or closing the answer is false, so only Edit asks for the window here.
    return id == kEdit;
}

std::optional<YString> YAskPresetName(YControl& owner, const YPresetManagerBase& manager, int count) {
    const YTextRequest request{.info = YContentDataRef::FromText(YTranslate(u"Enter name of the new preset")),
                               .text = FindFreeName(manager.ReadDocument(), count + 1)};
    std::optional<YString> name;
    // An empty name brings up the same proposal again; only a missing value, from giving up, ends
    // the loop without a name.
    do {
        name = YShowEditText(&owner, request);
    } while (name && name->IsEmpty());
    return name;
}

void YShowPresetBackup(YControl& owner, const YPresetFile::Outcome& outcome) {
    if (outcome.backup.IsEmpty())
        return;
    const YString text = YFormat(
        YTranslate(u"The file of presets was damaged. What could be read is kept, and \"{0}\" is a copy of the file."),
        outcome.backup);
    YMessageBoxInformation(YContentDataRef::FromText(text), &owner);
}
