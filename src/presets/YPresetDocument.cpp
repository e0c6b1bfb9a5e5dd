/*
 * Works on trees in which "Directory" items are folders and "preset" items the presets: it
 * gathers, packs, merges and marks them, and finds one again in another tree. A packed preset has
 * its name and mark as attributes beside the packed content, so a tree can be searched and marked
 * without unpacking. Packing clears the item first, which is why loading packs before it marks. An
 * item is known by its own name and those of its folders; CopyPlace and YFindPresetItem count
 * namesakes by the same rule and must change together.
 */
#include "presets/YPresetDocument.h"

#include <set>

#include "core/YStringList.h"
#include "io/YMemoryStream.h"
#include "io/YStdFileStream.h"

namespace {

bool IsPreset(const YXMLItem& item) { return YSameName(item.GetName(), u"preset"); }
bool IsFolder(const YXMLItem& item) { return YSameName(item.GetName(), u"Directory"); }

// A folder's own presets come before those of its subfolders, whatever their order in the
// document: a folder with P1 followed by a preset P2 gives P2, P1. The pointers belong to the tree
// and end with its items.
void Collect(const YXMLItem& folder, std::vector<YXMLItem*>& presets) {
    for (const auto& item : folder.GetSubItems())
        if (IsPreset(*item))
            presets.push_back(item.get());
    for (const auto& item : folder.GetSubItems())
        if (IsFolder(*item))
            Collect(*item, presets);
}

// False when it would be too large to be read again.
bool Compress(YXMLItem& preset, const YString& name) {
    YMemoryStream text;
    preset.Save(text, YXMLLayout::Compact);
    // Measured before Clear, so a preset that is too large stays as it was. YGetPresetContent
    // unpacks with the same limit.
    if (text.Span().size() > kMaxPresetSize)
        return false;
    // The other attributes survive only inside the packed text. The name passed in must be a copy,
    // since the item's own is cleared here.
    preset.Clear();
    preset.SetAttribute(u"name", name);
    preset.SetAttributeInt(u"compressed", 1);
    preset.WriteBinary(text.Span(), true);
    return true;
}

// Order counts too: the same attributes or sub-items in another order make two items unequal, and
// so does a different ExchangeIndex.
bool IsEqual(const YXMLItem& a, const YXMLItem& b) {
    const auto sameAttribute = [](const YAttribute& x, const YAttribute& y) {
        return x.name == y.name && x.value == y.value;
    };
    const auto sameItem = [](const auto& x, const auto& y) { return IsEqual(*x, *y); };
    return a.GetName() == b.GetName() && a.GetText() == b.GetText() &&
           std::ranges::equal(a.GetAttributes(), b.GetAttributes(), sameAttribute) &&
           std::ranges::equal(a.GetSubItems(), b.GetSubItems(), sameItem);
}

// A folder without a name counts as one with an empty name.
const YString* FindName(const YXMLItem& item) {
    static constexpr YString kEmpty;
    const YString* name = item.FindAttribute(u"name");
    return name || !IsFolder(item) ? name : &kEmpty;
}

// The items beside one that have its kind and name, itself included. Nothing for presets without a name.
std::vector<YXMLItem*> FindNamesakes(const YXMLItem& folder, const YXMLItem& item) {
    std::vector<YXMLItem*> namesakes;
    const YString* name = FindName(item);
    // The item may come from another tree than the folder, since only kind and name are compared.
    for (const auto& candidate : folder.GetSubItems()) {
        const YString* other = FindName(*candidate);
        if (name && other && YSameName(*name, *other) && YSameName(candidate->GetName(), item.GetName()))
            namesakes.push_back(candidate.get());
    }
    return namesakes;
}

// Compares addresses, so twins with equal content stay apart. An item that isn't in the list gives
// the list's size.
size_t FindPlace(const std::vector<YXMLItem*>& namesakes, const YXMLItem& item) {
    return static_cast<size_t>(std::ranges::find(namesakes, &item) - namesakes.begin());
}

// Climbs to the root first and builds the way down on return, so the outline takes the root's
// place and each level hangs in the copy of its parent.
YXMLItem& CopyPlace(const YXMLItem& item, YXMLItem& outline) {
    if (!item.GetParent())
        return outline;
    YXMLItem& folder = CopyPlace(*item.GetParent(), outline);
    if (!IsFolder(item))
        return folder.AddSubItem(std::make_unique<YXMLItem>(item));
    // All folders of the same name are made, empty, so that number and place match when
    // YFindPresetItem counts them. For the second of two "Bass" folders both are added and the one
    // at place 1 is returned. This index works because the copied parent held nothing before.
    const auto namesakes = FindNamesakes(*item.GetParent(), item);
    for (size_t i = 0; i < namesakes.size(); i++)
        folder.AddSubItem(u"Directory").SetAttribute(u"Name", item.GetAttribute(u"Name"));
    return *folder.GetSubItems()[FindPlace(namesakes, item)];
}

}  // namespace

std::vector<YXMLItem*> YCollectPresets(const YXMLItem& folder) {
    std::vector<YXMLItem*> presets;
    Collect(folder, presets);
    return presets;
}

YXMLItem YGetPresetContent(const YXMLItem& preset) {
    // Without this attribute the preset is its own content and comes back as a copy.
    if (!preset.HasAttribute(u"compressed"))
        return preset;
    YMemoryStream bytes;
    preset.ReadBinaryStream(bytes, false);
    YXMLItem content;
    content.LoadCompressed(bytes, kMaxPresetSize);
    return content;
}

YString YGetPresetCaption(const YXMLItem& preset) {
    const YString* name = preset.FindAttribute(u"name");
    // An empty name gets a caption of its own, while a missing one gives an empty text.
    return name && name->IsEmpty() ? YTranslate(u"Unnamed preset") : name ? *name : YString();
}

int YCompressPresets(YXMLItem& document) {
    int count = 0;
    const bool allNamed = document.Walk([&](YXMLItem& item) {
        if (!IsPreset(item))
            return true;
        const YString* name = item.FindAttribute(u"name");
        // Compress clears the item, so the name is copied for it, and afterwards the pointer is
        // only compared with null. Presets that are packed already or too large don't count.
        if (name && !item.HasAttribute(u"compressed"))
            count += Compress(item, YString(*name));
        return name != nullptr;
    });
    return allNamed ? count : 0;
}

int YMergePresets(YXMLItem& target, const YXMLItem& source, int exchangeIndex) {
    // Holds the names of this level before the merge and isn't extended: with A and B here and B,
    // C, C in the source, both C are added and the count is 2. Presets without a name are added
    // each time.
    std::set<YString, YNameLess> names;
    for (const auto& item : target.GetSubItems())
        if (const YString* name = IsPreset(*item) ? item->FindAttribute(u"name") : nullptr)
            names.insert(*name);
    int count = 0;
    for (const auto& item : source.GetSubItems()) {
        const YString* name = item->FindAttribute(u"name");
        if (!IsPreset(*item) || (name && names.contains(*name)))
            continue;
        target.AddSubItem(std::make_unique<YXMLItem>(*item)).SetAttributeInt(u"ExchangeIndex", exchangeIndex);
        count++;
    }
    // A folder whose name exists here is merged level by level; a new one is copied whole, and all
    // its presets are marked and counted.
    for (const auto& item : source.GetSubItems()) {
        if (!IsFolder(*item))
            continue;
        const YString& name = item->GetRequiredAttribute(u"Name");
        if (YXMLItem* folder = target.FindSubItemWithAttribute(u"Directory", u"Name", name))
            count += YMergePresets(*folder, *item, exchangeIndex);
        else
            count += YMarkExchangeIndex(target.AddSubItem(std::make_unique<YXMLItem>(*item)), true, exchangeIndex);
    }
    return count;
}

// Returns how many presets this call has marked. Without overwrite, those that carry a mark keep
// it.
int YMarkExchangeIndex(YXMLItem& folder, bool overwrite, int exchangeIndex) {
    int count = 0;
    for (YXMLItem* preset : YCollectPresets(folder)) {
        if (!overwrite && preset->HasAttribute(u"ExchangeIndex"))
            continue;
        preset->SetAttributeInt(u"ExchangeIndex", exchangeIndex);
        count++;
    }
    return count;
}

// The item may lie in another tree, such as an outline. Its folders are looked up from the root
// down, the root standing for the document whatever its name, and a folder that can't be found
// ends the search with null.
YXMLItem* YFindPresetItem(YXMLItem& document, const YXMLItem& item) {
    if (!item.GetParent())
        return &document;
    const YXMLItem* folder = YFindPresetItem(document, *item.GetParent());
    if (!folder)
        return nullptr;
    // An exact twin wins, so an unchanged preset is found even among namesakes. Folders aren't
    // compared by content, since an outline has only the way down in them.
    if (!IsFolder(item))
        for (const auto& candidate : folder->GetSubItems())
            if (IsEqual(*candidate, item))
                return candidate.get();
    // Otherwise the name decides, if it is clear. A changed preset "Lead" is found if there was
    // one and still is one; with two the answer is null. The second of two "Bass" folders is the
    // second again as long as there are two. A changed preset without a name has no namesakes and
    // gives null.
    const auto before = FindNamesakes(*item.GetParent(), item);
    const auto now = FindNamesakes(*folder, item);
    const bool isClear = before.size() == now.size() && (now.size() == 1 || (IsFolder(item) && !now.empty()));
    return isClear ? now[FindPlace(before, item)] : nullptr;
}

YXMLItem YOutlinePreset(const YXMLItem& preset) {
    YXMLItem outline;
    CopyPlace(preset, outline);
    return outline;
}

YXMLItem YLoadPresetFolder(const YString& path) {
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    YXMLItem folder;
    if (!folder.LoadRemains(file))
        YRaise(YErrorCode::Data, u"File \"{0}\" is damaged.", path);
    const auto belongs = [](const auto& item) { return IsPreset(*item) || IsFolder(*item); };
    // A root of another kind passes if it holds a preset or folder directly; deeper ones don't
    // help.
    if (!IsFolder(folder) && std::ranges::none_of(folder.GetSubItems(), belongs))
        YRaise(YErrorCode::Data, u"File \"{0}\" holds no presets.", path);
    // Whatever the root was, it becomes a bare folder and loses its old name.
    folder.SetName(u"Directory");
    folder.RemoveAllAttributes();
    folder.SetText({});
    YCompressPresets(folder);  // later, that would take the marks away
    // Replaces any marks that came with the file.
    YMarkExchangeIndex(folder, true, 0);
    return folder;
}
