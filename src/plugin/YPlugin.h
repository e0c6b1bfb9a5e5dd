#pragma once

#include <functional>
#include <map>
#include <memory>

#include "core/YEventTarget.h"
#include "core/YLock.h"
#include "plugin/YPluginCallback.h"
#include "plugin/YPluginDescription.h"
#include "presets/YPresetManagerBase.h"

class YControl;
class YPlugin;
class YPluginParameters;

// Makes what an effect shows beside its parameters, inside the control that takes its graphs. The panel of parameters
// has room for buttons in the headers of its groups; null in programs that show the parameters by themselves.
using YMakeEffectEditor = std::unique_ptr<YObject> (*)(YPlugin& effect, YPluginParameters* panel, YControl& graphs);

// An effect as its host sees it: parameters, settings and an editor behind one dispatcher.
class YPlugin : public YEventTarget {
public:
    YPluginDescription& GetDescription() { return description_; }
    // Guards everything that processing uses. The plug-in object lends its own, so that both share one.
    YLock& GetLock() const { return *lock_; }
    void SetLock(YLock& lock) { lock_ = &lock; }

    virtual intptr_t Dispatch(YPluginOpcode opcode, const YPluginNotifyParams& block);  // -1 for what it doesn't know
    virtual void OnParameterChange(int) {}
    virtual void UpdateProcessing() {}  // takes over all parameters; takes the lock

    // The effect's own editor. Whoever makes the effect knows what it looks like. GUI thread.
    void SetEditorMaker(YMakeEffectEditor make) { makeEditor_ = make; }
    void CreateEditor(YControl* graphs, YPluginParameters* panel);  // in place of an earlier one
    void DestroyEditor();                                           // before the controls that it was made for
    YObject* GetEditor() const { return editor_.get(); }
    bool IsEditorOpen() const { return description_.state->editorOpen; }  // somebody looks; any thread

    virtual void StoreSettings(YXMLItem& item);
    void LoadSettings(const YXMLItem& item) { ReadSettings(item)(); }
    // The two halves of loading: this one reads, while everything plays on, and its answer takes over what it has read.
    // The item has to live until then.
    virtual std::function<void()> ReadSettings(const YXMLItem& item);
    virtual void StoreGroup(int start, YXMLItem& item) const;  // a group header and what follows it
    virtual void LoadGroup(int start, const YXMLItem& item);
    virtual void Morph(double amount);  // moves all randomisable parameters at random; 1 draws them anew
    // Both read preset files: modulators and groups get a mixture of their presets, but not all modulators each time.
    void RandomizeModulators();
    void RandomizeGroups();
    YPresetManagerBase* FindGroupPresets(int group) const;  // null for a group without
    void CommitValues();

    // Parameters that change while the sound runs ask for an update; it happens once, before the next block.
    void RequestUpdate() { updatePending_ = true; }
    void RunPendingUpdate();

    void NotifyHost(YPluginNotification notification, int value = 0) const;

protected:
    void AddGroupPresets(int group, YString prefix);  // of the document's name

    YPluginDescription description_;

private:
    void SetEditor(std::unique_ptr<YObject> editor);

    YPluginCallback host_;
    YLock ownLock_;
    YLock* lock_ = &ownLock_;
    YRelaxed<bool> updatePending_ = false;
    YMakeEffectEditor makeEditor_ = nullptr;
    std::unique_ptr<YObject> editor_;
    std::map<int, std::unique_ptr<YPresetManagerBase>> groupPresets_;
};
