/*
 * Reads the user's file of simple presets at the start and applies one of them on request. Start
 * fills presets_ through ReadFile, and Choose unpacks an entry and loads it into the plug-in. The
 * choice and the view, current and isEdited, go into the project with Serialize, which also runs
 * when settings are loaded.
 */
#include "adapter/YActivePresets.h"

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "io/YFile.h"
#include "io/YMemoryStream.h"
#include "io/YPath.h"

void YActivePresets::Start(bool applyFirst) {
    YGuard("YActivePresets::Start", [this] { ReadFile(); });
    // The file is read in any case, so the names are there even if other settings stay in force.
    // Without presets Choose(0) returns at once.
    if (!applyFirst)
        return;
    isEdited = false;
    Choose(0);
}

void YActivePresets::ReadFile() {
    const YString path = YCombinePath(YFile::GetSystemPath(YSystemFolder::UserData), u"Quellformpresets.active");
    if (!YFile::Exists(path))
        return;
    YXMLItem document;
    document.LoadFile(path);
    const YString prefix = document.GetAttribute(u"NamePrefix");
    for (const auto& item : document.GetSubItems())
        if (YSameName(item->GetName(), u"preset"))
            presets_.push_back({prefix + item->GetAttribute(u"Name"), *item});
}

void YActivePresets::Choose(int index) {
    if (index < 0 || index >= GetCount())
        return;
    // Set before the loading too, so that the choice stands even if the preset turns out to be
    // damaged.
    current = index;
    YGuard("YActivePresets::Choose", [&] {
        YMemoryStream stream;
        presets_[index].content.ReadBinaryStream(stream, false);
        YXMLItem settings;
        settings.LoadCompressed(stream);
        for (int i = 0; i < YMultiParameters::kCount; i++)  // the knobs of another preset would lead this one elsewhere
            YMultiParameters::AddMissing(settings, i, {});
        plugin_.LoadPresetSettings(settings);
        plugin_.controllers.PrepareForMultiParameters();
        current = index;  // the settings brought another one
        isEdited = false;
    });
}

void YActivePresets::Serialize(YXMLArchive& archive) {
    const bool isStored = archive.Sub(u"ActivePreset", [this](YXMLArchive& item) {
        if (!item.IsSaving() && item.GetItem().GetAttributes().empty())
            return;  // the document comes from somebody without active presets and tells nothing of the view
        // With presets the view is written even when it has its default value, so the item isn't
        // empty and the check above doesn't skip it on loading.
        if (GetCount() > 0)
            item.ValueAlways(u"Edit", isEdited, false);
        else
            item.Value(u"Edit", isEdited, false);
        item.Value(u"CurrentActivePreset", current, 0);
    });
    if (!isStored)
        isEdited = true;  // a document from before there were any
}
