/*
 * Mirrors the folders of a preset document as tree items that refer to it instead of copying it,
 * so the document must outlive the tree.
 */
#include "presets/editor/PresetTree.h"

YPresetManagerBase::PresetTree::PresetTree(const YXMLItem& folder) : folder(folder) {
    for (const auto& item : folder.GetSubItems())
        if (YSameName(item->GetName(), u"Directory"))
            AddItem(std::make_unique<PresetTree>(*item));
}

YPresetManagerBase::PresetTree* YPresetManagerBase::PresetTree::Find(const YXMLItem& wanted) {
    // Compares addresses, so an equal folder of another document isn't found.
    if (&folder == &wanted)
        return this;
    for (const auto& item : GetChildren())
        if (PresetTree* found = static_cast<PresetTree&>(*item).Find(wanted))
            return found;
    return nullptr;
}

YString YPresetManagerBase::PresetTree::GetText() const {
    return GetParent() ? folder.GetAttribute(u"Name") : YString();
}

YContentDataRef YPresetManagerBase::PresetTree::GetContent(const YControl&) const {
    if (GetParent())
        return YContentDataRef::FromText(GetText());
    // The root stands for the document itself and has no name to show.
    YContentDataRef content = YContentDataRef::FromText(YTranslate(u"Default"));
    content.Edit().font = YStdFont::Italic;
    return content;
}
