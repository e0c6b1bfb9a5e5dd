#pragma once

#include "controls/YPanel.h"
#include "controls/YWindow.h"
#include "graphs/editor/YAudioImageGraph.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YLineGraphVertical.h"

class YMultiLineEdit;
class YSignalGeneratorEditor;
class YSignalHarmonics;

// Makes up the harmonics of a signal generator, from some settings and from one period of a sound. Stays open beside
// the generator's editor.
class YSignalGeneratorEditorHarmonicsGenerator : public YWindow {
public:
    explicit YSignalGeneratorEditorHarmonicsGenerator(YSignalGeneratorEditor& editor);

    void Actualise() override;

private:
    struct Picture {
        YGraphEditor* editor = nullptr;
        std::shared_ptr<const YAudioSample> sound;  // that is shown, although the generator may have another one
        YAudioImageGraph graph;
    };

    YPanel& AddPanel(const YString& name, const YString& caption, const YString& help);
    void AddGenerator();
    void AddPostProcessor();
    void AddSampleAnalyzer();
    void AddSetting(YPanel& panel, const YString& label, const YString& name, const YString& help, double& setting,
                    double minimum, double usual);
    YGraphEditor& AddGraph(YPanel& panel, YLayout& row, const YString& name, const YString& caption,
                           const YString& help);

    void Regenerate();
    void OnNewSeed();
    void OnAnalyseAudioFile();
    void ShowSound();  // with its analysis
    void ShowAnalysis();
    void ShowLog(const YString& text);
    void Show(Picture& picture, const std::shared_ptr<const YAudioSample>& sound);

    YSignalGeneratorEditor& editor_;
    YSignalHarmonics& harmonics_;
    std::vector<YControlValue*> values_;
    YMultiLineEdit* log_ = nullptr;
    YString shownPath_;  // of the sound
    Picture sample_;
    Picture period_;
    YLineGraphVertical position_;
    const YAxisRendererPercents levels_{-100, 100, 50};
};
