#pragma once

#include <cstddef>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/vst3/Component.h"
#include "platform/vst3/Controller.h"
#include "platform/vst3/View.h"
#include "platform/vst3/YBusList.h"
#include "platform/vst3/YObjectWith.h"
#include "platform/vst3/YParameterContainer.h"
#include "platform/vst3/YRef.h"

namespace Vst3 {

// Base of a VST 3 plug-in whose audio component and edit controller are one object. It answers the host's interfaces
// and turns them into the operations below, which see only arguments that make sense: identifiers are known, pointers
// are not null, values lie between 0 and 1. What an operation throws is answered as failure.
//
// Process runs on the audio thread, everything else on the host's GUI thread, also at the same time.
class YPluginBase : public YObjectWith<IComponent, IAudioProcessor, IEditController, IEditController2, IUnitInfo,
                                       IMidiMapping, IConnectionPoint> {
protected:
    // Set-up. Hosts initialise again after they have terminated: buses and parameters are made here each time, and
    // the base drops them after Terminate. The context may be null. Answers whether the plug-in can be used.
    virtual bool Initialize(FUnknown* context) = 0;
    virtual void Terminate() {}
    virtual void SetupProcessing(const ProcessSetup&) {}
    // The scanners of Ardour and Carla activate without a set-up. Memory is made here, not in Process.
    virtual void SetActive(bool) {}
    // On any thread, also without SetActive. No block comes while it is off.
    virtual void SetProcessing(bool) {}
    // Changes the audio buses to what comes nearest to the wish: one arrangement for each bus, maybe for fewer than
    // there are. The base tells the host whether it was met.
    virtual void RequestArrangements(std::span<const SpeakerArrangement>, std::span<const SpeakerArrangement>) {}

    // Audio thread. Each call of the host begins with its mode; offline nobody waits for it. Without sound it only
    // brings values.
    virtual void BeginProcess(ProcessMode, bool /*hasSound*/) {}
    // The last value of each changed parameter comes before the block, also when there is no block;
    // Process comes only with samples. Its buses and pointers may be missing, see ProcessData. The silence flags of
    // the outputs are cleared already.
    virtual void ChangeParameter(std::uint32_t id, double value) = 0;
    virtual void Process(const ProcessData& data) = 0;

    virtual std::uint32_t GetLatencySamples() { return 0; }
    virtual std::uint32_t GetTailSamples() { return kNoTail; }

    // State. The bytes to load may be followed by others that mean nothing: Ardour writes two blocks in a row.
    // Loading answers whether it worked; when it didn't, nothing has changed.
    virtual std::vector<std::byte> SaveState() = 0;
    virtual bool LoadState(std::span<const std::byte> state) = 0;

    // Parameters as the host's GUI sees them. A new value must be in the next state, also when no audio runs.
    virtual double GetParameter(std::uint32_t id) = 0;
    virtual void SetParameter(std::uint32_t id, double value) = 0;
    virtual std::u16string GetParameterText(std::uint32_t id, double value) = 0;
    virtual std::optional<double> ParseParameterText(std::uint32_t, std::u16string_view) { return {}; }
    // The parameter that stands for a MIDI controller, kAftertouch or kPitchBend.
    virtual std::optional<std::uint32_t> GetControllerParameter(int) { return {}; }

    // A new view with one reference, or null when there is no editor. Hosts also ask only to learn that.
    virtual IPlugView* CreateView() { return nullptr; }

    YBusList& Buses() { return buses_; }
    YParameterContainer& Parameters() { return parameters_; }

    // Calls to the host, on its GUI thread if it has one. It may call back into the plug-in meanwhile: hold no lock.
    // A control is moved: BeginEdit, any number of PerformEdit, EndEdit.
    void BeginEdit(std::uint32_t id);
    void PerformEdit(std::uint32_t id, double value);
    void EndEdit(std::uint32_t id);
    void RestartComponent(RestartFlag what);
    bool SetDirty();  // the state has changed beside the parameters; false: the host can't hear it

public:
    // IPluginBase, for both sides
    tresult initialize(FUnknown* context) final;
    tresult terminate() final;

    // IComponent
    tresult getControllerClassId(char*) final { return kNotImplemented; }  // the host asks this object itself
    tresult setIoMode(std::int32_t) final { return kNotImplemented; }
    std::int32_t getBusCount(MediaType type, BusDirection direction) final;
    tresult getBusInfo(MediaType type, BusDirection direction, std::int32_t index, BusInfo& info) final;
    tresult getRoutingInfo(RoutingInfo&, RoutingInfo&) final { return kNotImplemented; }
    tresult activateBus(MediaType type, BusDirection direction, std::int32_t index, TBool on) final;
    tresult setActive(TBool on) final;
    tresult setState(IBStream* stream) final;  // also IEditController: both sides store the same block
    tresult getState(IBStream* stream) final;

    // IAudioProcessor
    tresult setBusArrangements(SpeakerArrangement* inputs, std::int32_t numIns, SpeakerArrangement* outputs,
                               std::int32_t numOuts) final;
    tresult getBusArrangement(BusDirection direction, std::int32_t index, SpeakerArrangement& arrangement) final;
    tresult canProcessSampleSize(SampleSize size) final;
    std::uint32_t getLatencySamples() final;
    tresult setupProcessing(ProcessSetup& setup) final;
    tresult setProcessing(TBool on) final;
    tresult process(ProcessData& data) final;
    std::uint32_t getTailSamples() final;

    // IEditController
    tresult setComponentState(IBStream*) final { return kNotImplemented; }
    std::int32_t getParameterCount() final { return parameters_.GetCount(); }
    tresult getParameterInfo(std::int32_t index, ParameterInfo& info) final;
    tresult getParamStringByValue(std::uint32_t id, double value, char16_t* text) final;
    tresult getParamValueByString(std::uint32_t id, char16_t* text, double& value) final;
    double normalizedParamToPlain(std::uint32_t, double value) final { return value; }
    double plainParamToNormalized(std::uint32_t, double plain) final { return plain; }
    double getParamNormalized(std::uint32_t id) final;
    tresult setParamNormalized(std::uint32_t id, double value) final;
    tresult setComponentHandler(IComponentHandler* handler) final;
    IPlugView* createView(const char* name) final;

    // IEditController2
    tresult setKnobMode(std::int32_t) final { return kResultFalse; }
    tresult openHelp(TBool) final { return kResultFalse; }
    tresult openAboutBox(TBool) final { return kResultFalse; }

    // IUnitInfo: all parameters are in the root unit, and there are no program lists
    std::int32_t getUnitCount() final { return 1; }
    tresult getUnitInfo(std::int32_t index, UnitInfo& info) final;
    std::int32_t getProgramListCount() final { return 0; }
    tresult getProgramListInfo(std::int32_t, ProgramListInfo&) final { return kResultFalse; }
    tresult getProgramName(std::int32_t, std::int32_t, char16_t*) final { return kResultFalse; }
    tresult getProgramInfo(std::int32_t, std::int32_t, const char*, char16_t*) final { return kResultFalse; }
    tresult hasProgramPitchNames(std::int32_t, std::int32_t) final { return kResultFalse; }
    tresult getProgramPitchName(std::int32_t, std::int32_t, std::int16_t, char16_t*) final { return kResultFalse; }
    std::int32_t getSelectedUnit() final { return kRootUnit; }
    tresult selectUnit(std::int32_t unit) final { return unit == kRootUnit ? kResultOk : kResultFalse; }
    tresult getUnitByBus(std::int32_t, std::int32_t, std::int32_t, std::int32_t, std::int32_t&) final {
        return kResultFalse;
    }
    tresult setUnitProgramData(std::int32_t, std::int32_t, IBStream*) final { return kResultFalse; }

    // IMidiMapping
    tresult getMidiControllerAssignment(std::int32_t bus, std::int16_t channel, std::int16_t controller,
                                        std::uint32_t& id) final;

    // IConnectionPoint: hosts connect the two sides, here one object with itself. There is nothing to tell.
    tresult connect(IConnectionPoint*) final { return kResultOk; }
    tresult disconnect(IConnectionPoint*) final { return kResultOk; }
    tresult notify(IMessage*) final { return kResultFalse; }

private:
    YRef<IComponentHandler> GetHandler();

    bool initialized_ = false;
    YBusList buses_;
    YParameterContainer parameters_;
    std::mutex handlerLock_;  // not held while the host is called
    YRef<IComponentHandler> handler_;
};

}  // namespace Vst3
