#include "presets/YPresetDocument.h"

#include <set>

#include "core/YStringList.h"
#include "io/YMemoryStream.h"

namespace {

bool IsPreset(const YXMLItem& item) { return YSameName(item.GetName(), u"preset"); }
bool IsFolder(const YXMLItem& item) { return YSameName(item.GetName(), u"Directory"); }

void Collect(const YXMLItem& folder, std::vector<YXMLItem*>& presets) {
    for (const auto& item : folder.GetSubItems())
        if (IsPreset(*item))
            presets.push_back(item.get());
    for (const auto& item : folder.GetSubItems())
        if (IsFolder(*item))
            Collect(*item, presets);
}

void Compress(YXMLItem& preset, const YString& name) {
    YMemoryStream bytes;
    preset.SaveCompressed(bytes);
    preset.Clear();
    preset.SetAttribute(u"name", name);
    preset.SetAttributeInt(u"compressed", 1);
    preset.WriteBinaryStream(bytes, false);
}

bool IsEqual(const YXMLItem& a, const YXMLItem& b) {
    const auto sameAttribute = [](const YAttribute& x, const YAttribute& y) {
        return x.name == y.name && x.value == y.value;
    };
    const auto sameItem = [](const auto& x, const auto& y) { return IsEqual(*x, *y); };
    return a.GetName() == b.GetName() && a.GetText() == b.GetText() &&
           std::ranges::equal(a.GetAttributes(), b.GetAttributes(), sameAttribute) &&
           std::ranges::equal(a.GetSubItems(), b.GetSubItems(), sameItem);
}

}  // namespace

std::vector<YXMLItem*> YCollectPresets(const YXMLItem& folder) {
    std::vector<YXMLItem*> presets;
    Collect(folder, presets);
    return presets;
}

YXMLItem YGetPresetContent(const YXMLItem& preset) {
    if (!preset.HasAttribute(u"compressed"))
        return preset;
    YMemoryStream bytes;
    preset.ReadBinaryStream(bytes, false);
    YXMLItem content;
    content.LoadCompressed(bytes);
    return content;
}

YString YGetPresetCaption(const YXMLItem& preset) {
    const YString* name = preset.FindAttribute(u"name");
    return name && name->IsEmpty() ? YTranslate(u"Unnamed preset") : name ? *name : YString();
}

int YCompressPresets(YXMLItem& document) {
    int count = 0;
    const bool allNamed = document.Walk([&](YXMLItem& item) {
        if (!IsPreset(item))
            return true;
        const YString* name = item.FindAttribute(u"name");
        if (name && !item.HasAttribute(u"compressed")) {
            Compress(item, YString(*name));
            count++;
        }
        return name != nullptr;
    });
    return allNamed ? count : 0;
}

int YMergePresets(YXMLItem& target, const YXMLItem& source, int exchangeIndex) {
    std::set<YString, YNameLess> names;
    for (const auto& item : target.GetSubItems())
        if (IsPreset(*item))
            names.insert(item->GetRequiredAttribute(u"name"));
    int count = 0;
    for (const auto& item : source.GetSubItems()) {
        if (!IsPreset(*item) || names.contains(item->GetRequiredAttribute(u"name")))
            continue;
        target.AddSubItem(std::make_unique<YXMLItem>(*item)).SetAttributeInt(u"ExchangeIndex", exchangeIndex);
        count++;
    }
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

YXMLItem* YFindPresetItem(YXMLItem& document, const YXMLItem& item) {
    if (!item.GetParent())
        return &document;
    const YXMLItem* folder = YFindPresetItem(document, *item.GetParent());
    if (!folder)
        return nullptr;
    for (const auto& candidate : folder->GetSubItems())
        if (IsEqual(*candidate, item))
            return candidate.get();
    const YString* name = item.FindAttribute(u"name");
    return name ? folder->FindSubItemWithAttribute(item.GetName(), u"name", *name) : nullptr;
}
