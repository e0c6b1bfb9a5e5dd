#pragma once

#include <mutex>

#include "core/YEvent.h"
#include "core/YRelaxed.h"
#include "io/YXMLArchive.h"
#include "presets/YPresetFile.h"

// Keeps settings of one object, its target, in a document of the user. All programs of the user share the document, so
// every call reads it anew. That takes time: any thread but the audio thread.
class YPresetManagerBase : public YObject {
public:
    class PresetWindow;  // for all kinds of presets alike
    class PresetTree;

    explicit YPresetManagerBase(YString prefix) : prefix_(std::move(prefix)) {}  // of the document's name

    // These apply presets to the target. False when there is none, or no document that can be read.
    bool LoadPresetRelative(int step);  // from the current one; after the last comes the first
    bool LoadPresetByIndex(int index);  // among all presets as YCollectPresets finds them
    bool LoadRandomPreset();
    void LoadPreset(const YXMLItem& preset);  // raises when it is damaged
    // Crosses some presets at random and applies the result. Answers 0 when there are too few.
    int GenerateRandomPreset();

    // These keep the target's settings. They raise when the document can't be read or written; it is untouched then.
    YPresetFile::Outcome StoreNewPreset(const YString& name);
    // False when none was loaded, or it has gone. For the online exchange it is the user's own from then on, unless a
    // function only changes what it holds.
    YPresetFile::Outcome ReplaceCurrentPreset(const std::function<void(YXMLItem& content)>& change = {});

    // From now on this preset of a document counts as loaded. LoadPreset doesn't see to that, so call this afterwards.
    void SetCurrentPreset(const YXMLItem& preset);
    YXMLItem* FindCurrentPreset(YXMLItem& document) const;  // in a newer reading; null when there is none

    // For whoever shows and edits the document.
    int CountPresets() const;
    YPresetFile GetFile() const;  // for a thread that may outlive the manager
    YXMLItem ReadDocument() const { return GetFile().Read(); }
    // YFindPresetItem finds items of an earlier reading again.
    YPresetFile::Outcome EditDocument(const std::function<bool(YXMLItem& document)>& change) {
        return GetFile().Edit(change);
    }
    YXMLItem MakePreset(const YString& name);  // of the target's present settings; no attribute for an empty name
    YString GetPresetFileName() const { return prefix_ + u"presets.xml"; }
    const YString& GetPrefix() const { return prefix_; }

    // With its folder and name, as a part of the target's own settings. Older ones tell only the index.
    void SerializeCurrentPresetIndex(YXMLArchive& archive);
    YRelaxed<int> currentPresetIndex = -1;  // -1: none of the document

    YEvent<YOnNotifyParams> onPresetLoaded;  // on the GUI thread, after each preset that was applied
    std::unique_ptr<YObject> window;         // the preset window, if an editor has opened one
    YString factoryResource;                 // presets that the library brings along; empty for none

    // Presets that the target can't show fully stay in the document of all, at their places, but aren't offered. Null:
    // there are none.
    std::function<bool(const YXMLItem& preset)> isOffered;

    // The online exchange; no endpoint means none.
    YString exchangeEndpoint;
    int exchangeIntervalDays = 7;

protected:
    virtual void StoreSettings(YXMLItem& preset) = 0;
    virtual void LoadSettings(const YXMLItem& preset) = 0;

private:
    using Choice = std::function<int64_t(int64_t start, int count)>;
    // With a direction, 1 or -1, it passes over presets that aren't offered.
    bool LoadChosen(const Choice& choose, int direction = 0);
    int64_t FindStart(YXMLItem& document, int direction) const;
    YXMLItem* FindByName(YXMLItem& document) const;  // null also when several could be meant
    void ApplySettings(const YXMLItem& content);
    YXMLItem CopyCurrentPreset() const;
    void KeepCurrentPreset(YXMLItem outline);

    YString prefix_;
    mutable std::mutex currentPresetLock_;
    YXMLItem currentPreset_;  // as YOutlinePreset makes it
};
