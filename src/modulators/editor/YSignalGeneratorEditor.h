#pragma once

#include "controls/YPanel.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YGraphEditor.h"
#include "modulators/editor/YHarmonicsGraph.h"

class YButton;
class YEnvelopeEditor;
class YLayoutSwitch;
class YSignalGeneratorEditorAdvanced;
class YSignalGeneratorEditorHarmonicsGenerator;
class YSignalGeneratorViewer;
class YSignalShapeMenu;
class YStepSequencerEditor;

// Edits a signal generator: its shape, made from predefined and drawn ones and from steps, or its harmonics. Further
// windows stand behind its buttons and end with it. Its presets are in its caption bar, once the owner gives it one.
//
// The cycle is computed anew after every change, which onNotify and the generator's onEdited tell. Whoever changes the
// generator beside the editor calls Actualise, or the generator's onMoved.
class YSignalGeneratorEditor : public YControl {
public:
    // Without a generator it edits one of its own and keeps it with its state. Values are trackers or buttons, below
    // each other or, when it is wide, in two columns.
    explicit YSignalGeneratorEditor(YControl* parent, YString name = {}, YSignalGenerator* generator = nullptr,
                                    YLabeledValueKind valueKind = YLabeledValueKind::Tracker, bool isWide = false);
    ~YSignalGeneratorEditor() override;

    YSignalGenerator& GetGenerator() { return generator_; }
    YLabeledValueKind GetValueKind() const { return valueKind_; }

    // To be called after the user has changed a setting, also in one of the windows. The second form tells which.
    void FinishEdit();
    void FinishEdit(YSignalEdit kind, int index = 0);
    void OnHarmonicChanged(int number);  // of the shape: even numbers are levels, odd ones phases

    void Actualise() override;
    YAxes GetAdaptFlags() const override { return {true, true}; }
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    void AddModes();
    void AddMode(YLayout& column, const YString& name, YSignalGeneratorMode mode, YContentDataRef picture,
                 const YString& help);
    void AddShapePage(bool isWide);
    void AddSettings(YControl& panel, bool isWide);
    YControlValue& AddSetting(YControl& panel, const YString& label, const YString& name, const YString& help,
                              std::unique_ptr<YValue> value);
    void AddHarmonicsPage();
    void AddGraph(YLayout& column, const YString& name, const YString& help, YHarmonicsGraph& graph,
                  const YAxisRenderer& axis, YSignalEdit kind);

    void Tell(YSignalEdit kind, int index);
    YSignalGeneratorMode GetMode() const;
    void ShowMode();
    void UpdateHarmonicAxis();
    void ConvertToHarmonics();
    void RandomizeHarmonics();
    void ShowShapeMenu();
    void TakeShapeMenu();

    void ShowAdvanced();
    void ShowHarmonicsGenerator();
    void ShowStepSequencer();
    void TakeSteps();
    void ShowCustomShape();

    const std::unique_ptr<YSignalGenerator> own_;
    YSignalGenerator& generator_;
    const YLabeledValueKind valueKind_;

    YContainer* shapePage_ = nullptr;
    YContainer* harmonicsPage_ = nullptr;
    YLayoutSwitch* pages_ = nullptr;
    YButton* convert_ = nullptr;
    std::vector<YControlValue*> values_;
    YHarmonicsGraph magnitudes_;
    YHarmonicsGraph phases_;
    YAxisRendererList harmonicAxis_;
    const YAxisRendererPercents levelAxis_{0, 100, 50};
    YAxisRendererList phaseAxis_;

    std::unique_ptr<YSignalShapeMenu> shapeMenu_;
    std::unique_ptr<YSignalGeneratorEditorAdvanced> advanced_;
    std::unique_ptr<YSignalGeneratorEditorHarmonicsGenerator> harmonicsGenerator_;
    std::unique_ptr<YStepSequencerEditor> stepEditor_;
    YStepArray shownSteps_;  // in that window
    std::unique_ptr<YEnvelopeEditor> customShape_;
};

// Lets layouts contain a <signalgeneratoreditor>. Programs that want it call this once, when they start.
void YRegisterModulatorControls();
