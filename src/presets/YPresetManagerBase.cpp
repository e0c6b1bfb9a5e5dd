/*
 * Applies presets from the shared file to the target, stores the target's settings there and
 * remembers which preset is current. Each reading makes new items, so the current preset is kept
 * as an index and an outline of its folders and name, not as a pointer. LoadChosen picks a preset,
 * LoadPreset applies it and SetCurrentPreset notes it. Changes go through EditDocument, under the
 * file's lock, while the outline has a mutex of its own.
 */
#include "presets/YPresetManagerBase.h"

#include <cmath>

#include "core/YRandom.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "presets/YPresetDocument.h"

namespace {

constexpr YString kCurrentPreset = u"CurrentPreset";  // its folder and name, among the settings of a project

// Older versions kept the presets one folder higher. What the document already has stays in the old file's backup.
void MoveEarlierPresets(const YString& earlierPath, const YPresetFile& file) {
    const YXMLItem earlier = YPresetFile{earlierPath}.Read();
    file.Edit([&](YXMLItem& document) { return YMergePresets(document, earlier, 0) > 0; });
    // Not reached when Edit raises, so a failed merge leaves the earlier file for the next try.
    // Once it is renamed, GetFile finds nothing more to move.
    YFile::Rename(earlierPath, YFile::FindBackupPath(earlierPath));
}

// Presets to cross: those in folders made for it, or else all.
struct Pool {
    std::vector<YXMLItem*> presets;
    bool multi;  // mixes half of them

    // With multi, 10 presets give 5 crossings and 20 give 8, the limit. Otherwise 100 presets give
    // 4, from a cube root of about 4.64. From two presets on, there is always one more preset than
    // crossings, so TakeOne doesn't run dry.
    int CountCrossings() const {
        const int count = static_cast<int>(presets.size());
        return multi ? std::clamp(count / 2, 1, 8) : std::clamp(static_cast<int>(std::pow(count, 0.3333)), 1, 5);
    }
    YXMLItem TakeOne() {
        const auto place = presets.begin() + YRandom::Draw() % presets.size();
        const YXMLItem* preset = *place;
        // Taken out so that it isn't drawn twice. The pointers lead into the document, which has
        // to outlive the pool.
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
    // Without either folder the whole document is the pool. When the draw asks for the multi
    // folder and it is missing, the single one is used.
    return {YCollectPresets(multi ? *multi : single ? *single : document), multi != nullptr};
}

}  // namespace

YPresetFile YPresetManagerBase::GetFile() const {
    const YString folder = YFile::GetSystemPath(YSystemFolder::UserData);
    const YPresetFile file{YCombinePath(folder, GetPresetFileName()), prefix_ + u"presets", factoryResource};
    const YString earlierPath = YCombinePath(YGetPathDirectory(folder), GetPresetFileName());
    if (YFile::Exists(earlierPath) && YFile::Exists(file.path))
        YGuard("YPresetManagerBase::GetFile", [&] { MoveEarlierPresets(earlierPath, file); });
    return file;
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
    // LoadSettings may reach SerializeCurrentPresetIndex, which overwrites both index and outline,
    // so both are put aside here.
    const int index = currentPresetIndex;
    YXMLItem current = CopyCurrentPreset();
    LoadSettings(content);
    currentPresetIndex = index;  // the settings brought the one with which they were stored
    KeepCurrentPreset(std::move(current));
    if (YGlobalEventProcessor().IsPumped())
        onPresetLoaded.Post(YGlobalEventProcessor(), {nullptr, this});
}

// Where the current preset has gone, the next one has its place. Without any, the first step leads to either end.
int64_t YPresetManagerBase::FindStart(YXMLItem& document, int direction) const {
    const std::vector<YXMLItem*> presets = YCollectPresets(document);
    if (const YXMLItem* current = FindCurrentPreset(document))
        return std::ranges::find(presets, current) - presets.begin();
    // If the preset at 4 has gone, a step forward goes from 3 to 4, where its successor now is,
    // and a step back goes from 4 to 3. With -1 the place is 0: forward leads from -1 to the
    // first, backward from 0 to -1, which LoadPresetRelative turns into the last.
    const int place = std::max<int>(0, currentPresetIndex);
    return direction > 0 ? place - 1 : place;
}

bool YPresetManagerBase::LoadChosen(const Choice& choose, int direction) {
    YXMLItem document;
    try {
        document = ReadDocument();
    } catch (const YException&) {
        return false;
    }
    const std::vector<YXMLItem*> presets = YCollectPresets(document);
    const int count = static_cast<int>(presets.size());
    int64_t index = count == 0 ? -1 : choose(FindStart(document, direction), count);
    if (index < 0 || index >= count)
        return false;
    // Of 5 presets, 4 is followed by (4 + 5 + 1) % 5 = 0, and backward 0 is followed by 4. The
    // bound on i ends the search even when none is offered.
    for (int i = 0; i < count && direction != 0 && isOffered && !isOffered(*presets[index]); i++)
        index = (index + count + direction) % count;
    currentPresetIndex = static_cast<int>(index);  // before a damaged preset raises: the next step leads past it
    // Without an outline FindCurrentPreset goes by the index alone, so the next step starts here
    // even if this preset fails to load.
    KeepCurrentPreset(YXMLItem());
    LoadPreset(*presets[index]);
    SetCurrentPreset(*presets[index]);
    return true;
}

bool YPresetManagerBase::LoadPresetRelative(int step) {
    return LoadChosen(
        [&](int64_t start, int count) {
            int64_t index = start + step;
            // A negative remainder would be no index, hence the shift. Of 10 presets, 3 back from
            // the first gives -3 + 1000 = 997 and so 7. What is still negative after it becomes
            // the first preset.
            if (index < 0)
                index = std::max<int64_t>(0, index + 100 * int64_t{count});
            return index % count;
        },
        step < 0 ? -1 : 1);
}

bool YPresetManagerBase::LoadPresetByIndex(int index) {
    return LoadChosen([&](int64_t, int) { return index; });
}

bool YPresetManagerBase::LoadRandomPreset() {
    return LoadChosen([](int64_t, int count) { return YRandom::Draw() % count; }, 1);
}

int YPresetManagerBase::GenerateRandomPreset() {
    YXMLItem document;
    try {
        document = ReadDocument();
    } catch (const YException&) {
        return 0;
    }
    Pool pool = ChoosePool(document);
    if (isOffered)
        std::erase_if(pool.presets, [this](const YXMLItem* preset) { return !isOffered(*preset); });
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
    // SetCurrentPreset isn't called, so the preset loaded before stays current, and
    // ReplaceCurrentPreset would write the crossing into that one.
    ApplySettings(result);
    return pool.multi ? count * count : count;
}

YXMLItem YPresetManagerBase::MakePreset(const YString& name) {
    YXMLItem preset(u"preset");
    StoreSettings(preset);
    preset.RemoveSubItemsNamed(kCurrentPreset);
    if (!name.IsEmpty())
        preset.SetAttribute(u"name", name);
    return preset;
}

YPresetFile::Outcome YPresetManagerBase::StoreNewPreset(const YString& name) {
    const YXMLItem preset = MakePreset(name);
    return EditDocument([&](YXMLItem& document) {
        // A preset outside the folders comes before those in them, so their indexes rise by one.
        // An index noted earlier may then mean a neighbour, which FindCurrentPreset notices by the
        // outline.
        document.AddSubItem(std::make_unique<YXMLItem>(preset));
        YCompressPresets(document);
        return true;
    });
}

void YPresetManagerBase::SetCurrentPreset(const YXMLItem& preset) {
    const YXMLItem* document = &preset;
    while (document->GetParent())
        document = document->GetParent();
    const std::vector<YXMLItem*> presets = YCollectPresets(*document);
    const auto place = std::ranges::find(presets, &preset);
    currentPresetIndex = place == presets.end() ? -1 : static_cast<int>(place - presets.begin());
    KeepCurrentPreset(YOutlinePreset(preset));
}

// Whoever loads a project takes this lock while the sound waits, so nobody holds it for longer than these take.
YXMLItem YPresetManagerBase::CopyCurrentPreset() const {
    const std::lock_guard lock(currentPresetLock_);
    return currentPreset_;
}

void YPresetManagerBase::KeepCurrentPreset(YXMLItem outline) {
    const std::lock_guard lock(currentPresetLock_);
    // The old outline is now in the parameter, which is destroyed after the lock is released, so
    // freeing it keeps nobody waiting.
    std::swap(currentPreset_, outline);
}

YXMLItem* YPresetManagerBase::FindByName(YXMLItem& document) const {
    const YXMLItem outline = CopyCurrentPreset();
    const std::vector<YXMLItem*> current = YCollectPresets(outline);
    return current.empty() ? nullptr : YFindPresetItem(document, *current.front());
}

// The index tells presets of the same name apart, and is all that older projects know.
YXMLItem* YPresetManagerBase::FindCurrentPreset(YXMLItem& document) const {
    if (YXMLItem* named = FindByName(document))
        return named;
    const std::vector<YXMLItem*> presets = YCollectPresets(document);
    const int index = currentPresetIndex;
    if (index < 0 || index >= static_cast<int>(presets.size()))
        return nullptr;
    const YXMLItem outline = CopyCurrentPreset();
    const std::vector<YXMLItem*> current = YCollectPresets(outline);
    YXMLItem& there = *presets[index];
    if (current.empty())
        return &there;
    const YXMLItem& wanted = *current.front();
    const YXMLItem* folder = YFindPresetItem(document, *wanted.GetParent());  // null when it has been renamed
    // Suppose two presets "Pad" in one folder, at 4 and 5: the name alone can't decide, but index
    // 5 with the same caption and folder does. If "Lead" is at 5 by now, the answer is null.
    const bool isMeant =
        YGetPresetCaption(wanted) == YGetPresetCaption(there) && (!folder || folder == there.GetParent());
    return isMeant ? &there : nullptr;
}

YPresetFile::Outcome YPresetManagerBase::ReplaceCurrentPreset(const std::function<void(YXMLItem& content)>& change) {
    YXMLItem settings = change ? YXMLItem() : MakePreset({});
    return EditDocument([&](YXMLItem& document) {
        // The index isn't asked here: when the outline fits several presets, nothing is replaced.
        YXMLItem* preset = FindByName(document);
        if (!preset)
            return false;
        if (change) {
            settings = YGetPresetContent(*preset);
            settings.SetName(preset->GetName());  // others may have called it anything
            change(settings);
        }
        if (const YString* name = preset->FindAttribute(u"name"))
            settings.SetAttribute(u"name", *name);
        // Copied before the assignment discards it, and set again after compressing, which takes
        // marks away. Without a function it stays empty, and the preset becomes the user's own.
        const YString exchangeIndex = change ? preset->GetAttribute(u"ExchangeIndex") : YString();
        *preset = std::move(settings);
        YCompressPresets(document);
        if (!exchangeIndex.IsEmpty())
            preset->SetAttribute(u"ExchangeIndex", exchangeIndex);
        SetCurrentPreset(*preset);
        return true;
    });
}

void YPresetManagerBase::SerializeCurrentPresetIndex(YXMLArchive& archive) {
    archive.ValueAlways(u"CurrentPresetIndex", currentPresetIndex, currentPresetIndex);
    YXMLItem& settings = archive.GetItem();
    if (!archive.IsSaving()) {
        const YXMLItem* stored = settings.FindSubItem(kCurrentPreset);
        // Without a stored outline the old one is cleared too, or it would be held against an
        // index from another project.
        return KeepCurrentPreset(stored ? *stored : YXMLItem());
    }
    settings.RemoveSubItemsNamed(kCurrentPreset);
    YXMLItem outline = CopyCurrentPreset();
    if (outline.GetSubItems().empty())
        return;
    outline.SetName(kCurrentPreset);
    for (YXMLItem* preset : YCollectPresets(outline)) {
        const YString name = preset->GetAttribute(u"name");
        // Only the name goes into the project, not the settings that the preset holds; it is read
        // beforehand because clearing drops it.
        preset->Clear();
        preset->SetAttribute(u"name", name);
    }
    settings.AddSubItem(std::make_unique<YXMLItem>(std::move(outline)));
}
