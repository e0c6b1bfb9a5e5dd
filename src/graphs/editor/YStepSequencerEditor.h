#pragma once

#include "controls/YWindow.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YStepSequencerGraphBase.h"
#include "presets/YPresetManagerT.h"

class YControlValue;

// Edits a sequence of steps, which changes at once; every answer but Ok puts back what was there before. Shown by
// ShowModeless. Changes are told by onNotify.
class YStepSequencerEditor : public YWindow {
public:
    YStepSequencerEditor(YControl* owner, YString name, const YString& caption, YStepArray& steps,
                         bool hasShapes = false, YLock* dataLock = nullptr);

    YStepSequencerGraphBase& GetGraph() { return graph_; }  // tells which step was changed

    // See YPresetManagerT.
    void StorePresetSettings(YXMLItem& preset) const;
    void LoadPresetSettings(const YXMLItem& preset);

    void OnClosed() override;

private:
    YControlValue& AddCount();
    void AddBaseButton();
    void AddShapes();
    void Edit(const std::function<void(YStepArray&)>& change);
    void ShowChange();  // and tells it
    void UpdateAxes();

    YStepSequencerGraphBase graph_;
    const YStepArray before_;
    YAxisRendererList stepAxis_;
    std::optional<YAxisRendererPercents> levelAxis_;
    YPresetManagerT<YStepSequencerEditor> presetManager_{*this, u"YStepSequence"};
    YControlValue* count_ = nullptr;
    YGraphEditor* editor_ = nullptr;
};
