#pragma once

#include <vector>

#include "core/YEvent.h"
#include "plugin/YParameterInfo.h"
#include "plugin/YProcessingState.h"

class YAudioPlugin;
class YAudioPluginAutomation;
class YEnvelope;
class YMIDIProcessor;

// A modulator or curve of the effect that the host's parameter list shows with parameters of its own. The effect
// computes modulators anew in UpdateProcessing.
struct YSpecialParameterInfo {
    enum class Type {
        SignalGenerator = 0,
        SignalGeneratorWithHarmonics = 1,
        ADSR = 2,
        Graph = 3,
        Envelope = 4,
        Own = 5,  // the effect itself makes what shows them
    };

    Type type;
    YString name;
    YObject* object = nullptr;                    // of modulators: a YSignalGenerator or a YADSR, as the type says
    YEnvelope* envelope = nullptr;                // for curves
    YEvent<YOnNotifyParams>* onChange = nullptr;  // of a curve or a YADSR, when the user has changed it
    const std::function<bool()>* isHeld{};        // whether a hand draws this curve right now; GUI thread
    const YRelaxed<bool>* isDrawn = nullptr;      // whether this curve is the user's; else the effect computes it
    int orderKey = 0;                             // places its parameters in the host's list
    int randomDivisor = 1;                        // a random draw changes the modulator once in so many times
    // For the type Own. Names and order key are those of what it answers.
    std::function<std::unique_ptr<YAudioPluginAutomation>(YAudioPlugin& plugin)> makeAutomation{};
};

// Where the effect's own editor stands in the panel of parameters.
enum class YEffectEditorPlace {
    AmongGroups,  // the editor adds its controls to the place of the groups
    FillsRight,   // beside the groups, with all the room that they leave
    RightEdge,    // as wide as it must be; the groups take the rest
    LastColumn,   // groups, its smaller controls and its graphs in three columns
};

// What an effect tells its host about itself.
struct YPluginDescription {
    std::vector<YParameterInfo> parameters;  // neither grows nor moves once the effect is made
    std::vector<YSpecialParameterInfo> specialParameters;
    // An effect whose parameters come and go while it runs has a second list, which stands behind the first. No host
    // counts these parameters nor any special ones of such an effect. The list only changes between the notifications
    // TemporaryParametersEnd and TemporaryParametersChanged.
    bool hasTemporaryParameters = false;
    std::vector<YParameterInfo> temporaryParameters;
    std::vector<YSpecialParameterInfo> temporarySpecialParameters;
    int GetParameterCount() const { return static_cast<int>(parameters.size() + temporaryParameters.size()); }
    YParameterInfo& GetParameter(int index) {
        const size_t place = index;
        return place < parameters.size() ? parameters[place] : temporaryParameters[place - parameters.size()];
    }

    YRelaxed<int> maxInputBuses = 1;  // 2 while the effect listens to a side chain
    int inputBuses = 1;
    int maxBlockLength = INT32_MAX;
    bool wantsTransport = false;
    bool showsReductionMeter = false;
    YEffectEditorPlace editorPlace = YEffectEditorPlace::AmongGroups;
    bool scrollsPanel = true;                 // where the panel of parameters may scroll at all
    YMIDIProcessor* midiProcessor = nullptr;  // null when the effect takes no MIDI
    YProcessingState ownState;
    YProcessingState* state = &ownState;  // the plug-in object puts its own in place
};
