#pragma once

#include "core/YEvent.h"
#include "core/YRelaxed.h"
#include "io/YXMLArchive.h"

// Keeps settings of one object, its target, in a document of the user. All programs of the user share the document, so
// every call reads it anew. That takes time: any thread but the audio thread.
class YPresetManagerBase : public YObject {
public:
    explicit YPresetManagerBase(YString prefix) : prefix_(std::move(prefix)) {}  // of the document's name

    // These apply presets to the target. False when there is none, or no document that can be read.
    bool LoadPresetRelative(int step);  // from the current one; after the last comes the first
    bool LoadPresetByIndex(int index);  // among all presets as YCollectPresets finds them
    bool LoadRandomPreset();
    void LoadPreset(const YXMLItem& preset);  // raises when it is damaged
    // Crosses some presets at random and applies the result. Answers 0 when there are too few.
    int GenerateRandomPreset();

    // These keep the target's settings. They raise when the document can't be read or written; it is untouched then.
    void StoreNewPreset(const YString& name);
    bool ReplaceCurrentPreset();  // false when there is no current one

    // For whoever shows and edits the document.
    int CountPresets() const;
    YXMLItem ReadDocument() const;  // an empty one when there is no file yet; raises when it can't be read
    // Reads the document, lets the function change it and saves it, while others wait to do the same. Nothing is saved
    // when the function answers false, and so does this. YFindPresetItem finds items of an earlier reading again.
    bool EditDocument(const std::function<bool(YXMLItem& document)>& change);
    YXMLItem MakePreset(const YString& name);  // of the target's present settings; no attribute for an empty name
    YString GetPresetFileName() const { return prefix_ + u"presets.xml"; }
    YString GetPresetFilePath() const;
    const YString& GetPrefix() const { return prefix_; }

    void SerializeCurrentPresetIndex(YXMLArchive& archive);  // as a part of the target's own settings
    YRelaxed<int> currentPresetIndex = 0;                    // -1: none of the document

    YEvent<YOnNotifyParams> onPresetLoaded;  // on the GUI thread, after each preset that was applied
    std::unique_ptr<YObject> window;         // the preset window, if an editor has opened one

    // The online exchange; no endpoint means none.
    YString exchangeEndpoint;
    int exchangeIntervalDays = 7;

protected:
    virtual void StoreSettings(YXMLItem& preset) = 0;
    virtual void LoadSettings(const YXMLItem& preset) = 0;

private:
    bool LoadChosen(const std::function<int64_t(int count)>& choose);
    void ApplySettings(const YXMLItem& content);

    YString prefix_;
};
