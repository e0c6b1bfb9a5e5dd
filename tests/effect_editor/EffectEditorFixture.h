/*
 * Opens the effect's editor in a test window, with a simulated user to work it and a sound source
 * to feed the effect. The constructor builds the editor before it looks up the two graph editors
 * in it. The destructor takes the editor down while window and effect still exist, since members
 * die after the destructor's body. Tests press caption buttons or drag in the plots, and call Tick
 * where the effect has to catch up.
 */
#pragma once

#include "controls/YCaptionButton.h"
#include "effect/EffectFixture.h"
#include "effect/editor/CustomGraphEditor.h"
#include "effect/editor/ShapeEditor.h"
#include "effect/editor/YMakeQuellformEditor.h"
#include "gui/TestDesktop.h"

// Quellform's own editor in the window of a program that uses the effect alone, beside a sound that plays, and its
// user.
struct EffectEditorFixture {
    explicit EffectEditorFixture(const YString& stateFolder = {}) {
        desktop.windows.stateFolder = stateFolder;
        effect.SetEditorMaker(YMakeQuellformEditor);
        effect.CreateEditor(&window, nullptr);
        window.SetWindowRect(YRect::At({100, 50}, 800, 800));
        window.Open();
        analyser = &Find<QuellformAudioEffectPlugin::CustomGraphEditor>(u"analyser");
        shape = &Find<QuellformAudioEffectPlugin::ShapeEditor>(u"shapeeditor");
    }
    ~EffectEditorFixture() { effect.DestroyEditor(); }

    template <class Control>
    Control& Find(const YString& name) const {
        // Looks at direct children only, and the cast is unchecked: Control must be the child's
        // real type.
        for (const auto& child : window.GetClientControl()->GetChildren())
            if (child->GetName() == name)
                return static_cast<Control&>(*child);
        YRaise(u"No such control.");
    }

    // The editor's timer calls.
    void Tick() {
        effect.RunPendingUpdate();
        effect.ProcessUpdate();
        desktop.Pump();
    }
    // Hands the button the opposite of its present state, so a second press switches it off again.
    void Press(YControl& captioned, const YString& name) {
        for (const auto& button : captioned.GetExtraCaptionButtons())
            if (button->name == name)
                return button->OnStyleButtonClick(captioned, !button->switched.Get());
        YRaise(u"No such button.");
    }

    // Places in the analyser by frequency and level.
    YPoint At(double hertz, double dB) const {
        const YRect& plot = analyser->GetPlot();
        // 20 Hz gives x = 0 and 20000 Hz gives 1; 0 dB lies at the top, -20 dB a quarter down, -80
        // dB at the bottom.
        const double x = std::log10(hertz / 20) / 3, y = -dB / 80;
        return analyser->GetScreenOrigin() + YPoint{static_cast<int>(std::lround(std::lerp(plot.left, plot.right, x))),
                                                    static_cast<int>(std::lround(std::lerp(plot.top, plot.bottom, y)))};
    }
    void Drag(YPoint from, YPoint to) {
        desktop.user.MoveTo({from.x, from.y});
        desktop.user.Press();
        desktop.user.MoveTo({to.x, to.y});
        desktop.Pump();
        desktop.user.Release();
        desktop.Pump();
    }

    TestDesktop desktop;
    EffectFixture sound;
    QuellformAudioEffectPlugin& effect = sound.effect;
    TestWindow window;
    QuellformAudioEffectPlugin::CustomGraphEditor* analyser;
    QuellformAudioEffectPlugin::ShapeEditor* shape;
};

// A value of 0.1 gives -40 dB.
inline double ToDecibels(double threshold) { return 40 * std::log10(threshold); }  // of a threshold parameter
