#include "presets/YPresetManagerBase.h"

#include <cmath>

#include "core/YRandom.h"
#include "io/YFile.h"
#include "io/YFileLock.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "presets/YPresetDocument.h"

namespace {

// An empty document when there is no file yet. Whatever else can't be read as one raises, so that nobody replaces it.
YXMLItem LoadDocument(const YString& path, const YString& rootName) {
    YXMLItem document(rootName);
    if (!YFile::Exists(path))
        return document;
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    if (!document.Load(file) && file.GetSize() > 0)
        YRaise(YErrorCode::Data, u"File \"{0}\" holds no presets.", path);
    return document;
}

// Older versions kept the presets one folder higher. What the document already has stays in the old file's backup.
void MoveEarlierPresets(const YString& earlierPath, const YString& path) {
    const YFileLock lock(path);
    if (!YFile::Exists(earlierPath))
        return;
    YXMLItem document = LoadDocument(path, {});
    if (YMergePresets(document, LoadDocument(earlierPath, {}), 0) > 0)
        document.SaveFile(path, YXMLLayout::Indented);
    YFile::Rename(earlierPath, earlierPath + u".bak");
}

// Presets to cross: those in folders made for it, or else all.
struct Pool {
    std::vector<YXMLItem*> presets;
    bool multi;  // mixes half of them

    int CountCrossings() const {
        const int count = static_cast<int>(presets.size());
        return multi ? std::clamp(count / 2, 1, 8) : std::clamp(static_cast<int>(std::pow(count, 0.3333)), 1, 5);
    }
    YXMLItem TakeOne() {
        const auto place = presets.begin() + YRandom::Draw() % presets.size();
        const YXMLItem* preset = *place;
        presets.erase(place);
        return YGetPresetContent(*preset);
    }
};

Pool ChoosePool(const YXMLItem& document) {
    const auto find = [&](std::u16string_view name) {
        return document.FindSubItemWithAttribute(u"Directory", u"Name", name);
    };
    const YXMLItem* single = find(u"Randomizer");
    const YXMLItem* multi = !single || (YRandom::Draw() & 1) ? find(u"Randomizer Multi") : nullptr;
    return {YCollectPresets(multi ? *multi : single ? *single : document), multi != nullptr};
}

}  // namespace

YString YPresetManagerBase::GetPresetFilePath() const {
    const YString folder = YFile::GetSystemPath(YSystemFolder::UserData);
    const YString path = YCombinePath(folder, GetPresetFileName());
    const YString earlierPath = YCombinePath(YGetPathDirectory(folder), GetPresetFileName());
    if (YFile::Exists(earlierPath) && YFile::Exists(path))
        YGuard("YPresetManagerBase::GetPresetFilePath", [&] { MoveEarlierPresets(earlierPath, path); });
    return path;
}

YXMLItem YPresetManagerBase::ReadDocument() const { return LoadDocument(GetPresetFilePath(), prefix_ + u"presets"); }

bool YPresetManagerBase::EditDocument(const std::function<bool(YXMLItem& document)>& change) {
    const YString path = GetPresetFilePath();
    YFile::CreatePath(YGetPathDirectory(path));
    const YFileLock lock(path);
    YXMLItem document = LoadDocument(path, prefix_ + u"presets");
    if (!change(document))
        return false;
    document.SaveFile(path, YXMLLayout::Indented);
    return true;
}

int YPresetManagerBase::CountPresets() const {
    try {
        return static_cast<int>(YCollectPresets(ReadDocument()).size());
    } catch (const YException&) {
        return 0;
    }
}

void YPresetManagerBase::LoadPreset(const YXMLItem& preset) { ApplySettings(YGetPresetContent(preset)); }

void YPresetManagerBase::ApplySettings(const YXMLItem& content) {
    LoadSettings(content);
    if (YGlobalEventProcessor().IsPumped())
        onPresetLoaded.Post(YGlobalEventProcessor(), {nullptr, this});
}

bool YPresetManagerBase::LoadChosen(const std::function<int64_t(int count)>& choose) {
    YXMLItem document;
    try {
        document = ReadDocument();
    } catch (const YException&) {
        return false;
    }
    const std::vector<YXMLItem*> presets = YCollectPresets(document);
    const int count = static_cast<int>(presets.size());
    const int64_t index = count == 0 ? -1 : choose(count);
    if (index < 0 || index >= count)
        return false;
    currentPresetIndex = static_cast<int>(index);  // before a damaged preset raises: the next step leads past it
    LoadPreset(*presets[index]);
    currentPresetIndex = static_cast<int>(index);  // the settings brought the index with which they were stored
    return true;
}

bool YPresetManagerBase::LoadPresetRelative(int step) {
    return LoadChosen([&](int count) {
        int64_t index = int64_t{currentPresetIndex} + step;
        if (index < 0)
            index = std::max<int64_t>(0, index + 100 * int64_t{count});
        return index % count;
    });
}

bool YPresetManagerBase::LoadPresetByIndex(int index) {
    return LoadChosen([&](int) { return index; });
}

bool YPresetManagerBase::LoadRandomPreset() {
    return LoadChosen([](int count) { return YRandom::Draw() % count; });
}

int YPresetManagerBase::GenerateRandomPreset() {
    YXMLItem document;
    try {
        document = ReadDocument();
    } catch (const YException&) {
        return 0;
    }
    Pool pool = ChoosePool(document);
    const int count = static_cast<int>(pool.presets.size());
    if (count <= 1)
        return 0;
    const int crossings = pool.CountCrossings();
    YXMLItem result = pool.TakeOne();
    for (int i = 0; i < crossings; i++) {
        YXMLItem other = pool.TakeOne();
        result.CrossOver(other, true);
    }
    result.GetOrAddSubItem(u"ActivePreset").SetAttributeInt(u"Edit", 1);  // the full editor shows what came out
    ApplySettings(result);
    return pool.multi ? count * count : count;
}

YXMLItem YPresetManagerBase::MakePreset(const YString& name) {
    YXMLItem preset(u"preset");
    StoreSettings(preset);
    if (!name.IsEmpty())
        preset.SetAttribute(u"name", name);
    return preset;
}

void YPresetManagerBase::StoreNewPreset(const YString& name) {
    const YXMLItem preset = MakePreset(name);
    EditDocument([&](YXMLItem& document) {
        document.AddSubItem(std::make_unique<YXMLItem>(preset));
        YCompressPresets(document);
        return true;
    });
}

bool YPresetManagerBase::ReplaceCurrentPreset() {
    YXMLItem preset = MakePreset({});
    return EditDocument([&](YXMLItem& document) {
        const std::vector<YXMLItem*> presets = YCollectPresets(document);
        const size_t index = static_cast<size_t>(currentPresetIndex);
        if (index >= presets.size())
            return false;
        if (const YString* name = presets[index]->FindAttribute(u"name"))
            preset.SetAttribute(u"name", *name);
        *presets[index] = preset;
        YCompressPresets(document);
        return true;
    });
}

void YPresetManagerBase::SerializeCurrentPresetIndex(YXMLArchive& archive) {
    archive.ValueAlways(u"CurrentPresetIndex", currentPresetIndex, currentPresetIndex);
}
