#pragma once

#include "controls/YWindow.h"
#include "graphs/editor/YEnvelopeEditorControl.h"
#include "io/YUnitValues.h"

class YControlValue;
class YPanel;
class YSignalGeneratorEditor;
class YTracker;

// What changes the shape of a signal generator once its sources are mixed. Stays open beside the generator's editor.
class YSignalGeneratorEditorAdvanced : public YWindow {
public:
    explicit YSignalGeneratorEditorAdvanced(YSignalGeneratorEditor& editor);

    void Actualise() override;

private:
    struct Transformation {
        YEnvelopeEditorControl& control;
        YValueRef<bool> isEnabled;
    };

    YPanel& AddPanel(YControl& container, const YString& name, const YString& caption, const YString& help);
    void AddCustomSample(YControl& container);
    void AddShape(YControl& container);
    void AddHarmonics(YControl& container);
    // Without a label it stands in the row of the one before.
    YTracker& AddTracker(YPanel& panel, const YString& label, const YString& name, const YString& help,
                         std::unique_ptr<YValue> value, std::function<void()> onChanged);
    void AddTransformation(YLayout& row, const YString& name, const YString& caption, const YString& help,
                           YEnvelope& envelope, bool& isEnabled);
    void UpdateEnabledPanels();
    void OnLoadCustomSample();

    YSignalGeneratorEditor& editor_;
    YPanel* customSample_ = nullptr;
    std::vector<YControlValue*> values_;
    std::vector<Transformation> transformations_;
};
