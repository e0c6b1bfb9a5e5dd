#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "io/YXMLArchive.h"
#include "plugin/YAudioPluginAdapter.h"
#include "plugin/YAudioPluginAutomation.h"
#include "plugin/YAudioPluginEditor.h"
#include "plugin/YAudioPluginLocks.h"
#include "plugin/YChangeCounter.h"
#include "plugin/YChannelMode.h"
#include "plugin/YMIDIProcessor.h"
#include "plugin/YParameterNames.h"
#include "plugin/YParameterRamps.h"
#include "plugin/YProcessingFrame.h"

// The plug-in object, whatever the host and the effect are. A host adapter drives it: channels and sample rate,
// blocks, parameters, MIDI, the state and the editor. What stands behind it derives from it and fills the hooks.
class YAudioPlugin : public YMIDIProcessor, private YProcessingFrame::Effect {
public:
    using AutomationAdapter = YAudioPluginAutomation;
    using Automations = std::vector<std::unique_ptr<AutomationAdapter>>;
    class YEditor;                                                   // what is drawn, see plugin/editor
    static constexpr int kBusStride = YProcessingFrame::kBusStride;  // pointers that each bus has in a channel array

    // Names and buses. They are fixed before a host sees the object.
    YString productName;
    YString makerName = u"Arvenlab";
    std::vector<YString> inputNames;  // of all buses, one after the other
    std::vector<YString> outputNames;
    int channelsPerBus = 2;
    bool wantsTransport = false;
    static constexpr bool kAcceptsMIDI = true;
    static constexpr bool kSendsMIDI = false;

    // The host adapter puts itself here.
    YAudioPluginAdapter* host = nullptr;
    int hostFrameHeight = 80;  // around the editor: title, tools and borders in pixels, which no host tells

    // Set-up: channels and rate, then Start, then blocks. InitProcessing takes over new settings while a sound plays
    // on: the effect goes on with it, unless it gets other channels or another rate.
    void SetChannelCounts(int inputs, int outputs);  // sets up by itself when one changes
    void SetSampleRate(double newRate);
    void InitProcessing();
    void Start();                 // the next sound begins from silence; blocks that come meanwhile are silent
    void Pause();                 // the same, but as loud as before; locks nothing
    int GetChannelCount() const;  // that the effect gets of each bus
    virtual int GetInputBusCount() const;
    int GetTotalLatency() const;  // in samples of the host, as the next one
    int GetTailSamples() const;   // -1: unknown
    void UpdateLatency();         // tells the host if it has changed

    // Channel arrays hold kBusStride pointers for each bus. What the host leaves out is null. Not replacing means
    // adding to the outputs. Audio thread; waits while the whole state changes, a fraction of a millisecond.
    void ProcessBlock(const float* const* inputs, float* const* outputs, int samples, bool replace) noexcept;
    // The host bounces: a block may take its time, and everything that it asks for is done in it.
    YRelaxed<bool> isOffline = false;

    // Parameters as the host sees them: positions from 0 to 1 in one list whose order never changes. Any thread. An
    // index outside the list changes nothing and answers 0 or an empty text; positions are limited to the range.
    int GetParameterCount() const { return parameters_.GetCount(); }
    int GetTotalParameterCount() const;  // with the temporary ones, which only the plug-in object itself moves
    void SetParameter(int index, double position) noexcept;
    bool SetParameterIfChanged(int index, double position) noexcept;  // answers whether it has
    // For what moves parameters in place of the user: MIDI, or another parameter, the mover.
    void MoveParameter(int index, double position, int mover = -1) noexcept;
    double GetParameter(int index) const noexcept;
    YString GetParameterName(int index) const noexcept;
    YString GetParameterID(int index) const noexcept;  // differs for each; stored settings name parameters by it
    YString GetParameterValueName(int index) const noexcept;
    YString GetParameterValueNameFrom01(int index, double position) const noexcept;
    // Nothing for a text that holds no value. Changes nothing.
    std::optional<double> ParseParameterValueName(int index, const YString& text) const noexcept;
    AutomationAdapter::Type GetParameterType(int index) const noexcept;
    double GetParameterDefaultValue(int index) const noexcept;
    std::optional<double> GetStoredPosition(int index) const noexcept;  // nothing where the settings hold none

    // Finds a parameter by the text that stored settings hold; -1 when there is none.
    int FindParameterIndexExact(const YString& id) const;
    int FindParameterIndex(const YString& id) const;  // also by older names

    // Parameters are added while the object is made; AssignParameterIndices ends that.
    template <class Automation>
    Automation& AddAutomationAdapter(std::unique_ptr<Automation> automation) {
        Automation& added = *automation;
        parameters_.automations.push_back(std::move(automation));
        return added;
    }
    void AssignParameterIndices();
    const Automations& GetAutomationAdapters() const { return parameters_.automations; }
    // Temporary ones may come and go at any time, in place of those before. They stand behind the host's.
    void SetTemporaryAutomations(Automations automations);
    template <class Visit>
    void VisitAllAutomations(const Visit& visit) const {
        for (const auto& automation : parameters_.automations)
            visit(*automation);
        const YLockGuard guard(locks.state);  // the temporary ones stay meanwhile
        for (const auto& automation : temporaryParameters_.automations)
            visit(*automation);
    }

    // Tells the host of changes that it didn't make itself.
    virtual void SendAutomation(int index, double position);
    // For changes of many parameters at once: the host hears of those that stand elsewhere afterwards. Under the state
    // lock, or the change may take back what the host sets meanwhile, and nobody says so.
    void SendChangesToHost(const std::function<void()>& change);
    void SetBypass(bool isBypassed);

    // Saves or loads everything. A block that comes meanwhile sounds as if nobody saved.
    virtual void Store(YXMLArchive& archive) = 0;
    // The same as the block of bytes that hosts keep in their projects. What can't be a state changes nothing.
    void SaveState(YStream& stream);
    void LoadState(YStream& stream);     // raises when it refuses
    void SetDefaultSettingsToCurrent();  // what a new instance starts with
    bool LoadDefaultSettings();          // false when the user stored none

    // The editor exists from the first time that a host opens it. GUI thread.
    void SetEditorMaker(YMakeAudioPluginEditor make) { makeEditor_ = make; }
    bool CreateEditor();   // any thread; false when there is no display
    void DestroyEditor();  // at the latest in the destructor of the last class
    YAudioPluginEditor* GetEditor() const { return editor_.get(); }
    virtual void SetEditorOpen(bool open) { editorOpen_ = open; }
    bool IsEditorOpen() const { return editorOpen_; }
    virtual void ProcessUpdate() {}  // by the editor's timer

    mutable YAudioPluginLocks locks;

    // What the editor's timer looks at.
    YChangeCounter stateLoads;
    YChangeCounter parameterChanges;  // then each adapter's TakeChanged tells which
    YChangeCounter userEdits;         // of what no parameter shows; the host hears of them when the hand lets go
    YChangeCounter setUps;            // of the processing; meters begin anew

    // Settings of the processing. All but bypass take effect with the next InitProcessing.
    YRelaxed<bool> bypass = false;
    YRelaxed<bool> agc = false;           // the output becomes as loud as the input
    YRelaxed<bool> measuresGain = false;  // the same while somebody wants to know that gain; no state holds it
    YRelaxed<YChannelMode> channelMode = YChannelMode::LeftRight;
    std::array<YRelaxed<bool>, kBusStride> surroundChannels{true, true, true, true, true, true, true, true};
    YRelaxed<int> oversampling = 1;
    YRelaxed<YOversampler::Filter> oversamplingFilter = YOversampler::Filter::LinearPhase;
    double GetAGCGain() const;  // 0 while nothing is measured
    void ForgetLoudness();      // the effect changes, and AGC is to listen anew

    // A rehearsal: an object that nobody hears is set up like another one and plays what that one has heard last, with
    // settings of its own. So AGC knows how loud these are before they are heard.
    struct Loudness {
        double input = 0;  // mean powers
        double output = 0;
    };
    // The last inputs, enough for so much output. Under the editor lock; none while AGC is off.
    YSoundHistory::Sound CopyLastSound(double seconds) const;
    void SetUpLike(const YAudioPlugin& heard);
    Loudness PlayUnheard(const YSoundHistory::Sound& sound, double measuredSeconds);  // at the end

    void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) override;

protected:
    // Hooks for derived classes, called under the state lock. The first two belong to the set-up, the others to the
    // audio thread.
    virtual void InitEffect(int, double) {}  // the effect begins anew: how many channels it gets, at which rate
    virtual void UpdateEffect() {}           // the effect takes over all settings, and its sound goes on
    virtual void BeforeProcess() {}          // once for each block; may set the limits below
    virtual void Process(const float* const* inputs, float* const* outputs, int samples) = 0;
    void ProcessBypassed(const float* const*, const float* const*, int) override {}  // only looks at what passes by
    void ProcessPassingChannel(std::span<float>, int /*channel*/) override {}        // which the effect doesn't get
    void ForgetSound() override {}         // what it heard before is long gone
    virtual void OnParametersChanged() {}  // values moved within a block
    virtual void BeginTransition() {}      // to settings that it has just got
    YTransition GetTransition() const override { return {}; }
    int GetLookAhead() const override { return 0; }
    virtual float GetOutputClipLevel() const { return -1; }  // for what oversampling gives back; -1: no limit
    virtual int GetLatency() const { return 0; }
    virtual int GetMaxLatency() const { return GetLatency(); }  // with any settings
    virtual int GetTailLength() const { return -1; }

    // Before a block that nobody waits for, with nothing locked: what other threads do for a playing host is done here.
    virtual void BeforeOfflineBlock() {}

    void BeginAnew();  // what Start does; raises when it fails, and then blocks are silent
    // Sets everything up, under the editor lock and the state lock. The host hears of the latency when that has ended.
    void PrepareProcessing();
    void PrepareHistory();  // before that, under the editor lock alone: a block would have to wait

    bool IsAGCHeard() const;
    void TakeOverLoudness(YAudioPlugin& rehearsal, bool mayRaise = true);  // with its settings, under the state lock

    int maxPieceLength_ = INT32_MAX;  // no call of Process gets more samples
    int rampPieceLength_ = 256;       // while parameters ramp to new values

private:
    struct Parameter {
        AutomationAdapter* automation;
        int place;
    };
    struct ParameterList {
        Automations automations;
        std::vector<Parameter> parameters;  // in the host's order

        int GetCount() const { return static_cast<int>(parameters.size()); }
        void Number(int first);
    };
    using ChannelPointers = YProcessingFrame::Pointers;

    YProcessingFrame::Channels GetWantedChannels() const;
    void ReportLatency(int latency);

    // A block reaches the effect in pieces. Song and parameters go on from one to the next, through the whole block.
    void StartPieces(int samples);
    void ProcessPiece(const ChannelPointers& inputs, const ChannelPointers& outputs, int samples) override;
    void GoOn(int samples);
    void FinishPieces();

    void BuildNames();
    const Parameter* FindParameter(int index) const;
    // Null for the host's parameters, which stay for ever: only a temporary one might end while it is used.
    YLock* GetLockFor(int index) const { return index < GetParameterCount() ? nullptr : &locks.state; }
    template <class Answer, class Question>
    Answer Ask(const char* method, int index, Answer failure, Question ask) const noexcept;

    ParameterList parameters_;
    ParameterList temporaryParameters_;  // under the state lock, as what follows
    YParameterNames names_;
    YParameterRamps ramps_;
    bool isRamping_ = false;
    int samplesLeft_ = 0;  // of the block
    YProcessingFrame frame_{*this};
    bool isSetUp_ = false;  // where memory was short, only a part is: then nothing plays until the next set-up

    YRelaxed<int> hostInputs_ = -1;  // channels; -1: not yet told
    YRelaxed<int> hostOutputs_ = -1;
    YRelaxed<double> hostSampleRate_ = 44100;
    YRelaxed<int> reportedLatency_ = 0;
    YRelaxed<bool> isPaused_ = false;  // until the next block

    YMakeAudioPluginEditor makeEditor_ = nullptr;
    std::unique_ptr<YAudioPluginEditor> editor_;
    YLock editorMaking_;  // taken before every other lock
    YRelaxed<bool> editorOpen_ = false;
};
