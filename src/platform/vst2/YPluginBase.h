#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/vst2/ForkCheck.h"
#include "platform/vst2/Interface.h"
#include "platform/vst2/YEffectEditor.h"
#include "platform/vst2/YEventBlock.h"

namespace Vst2 {

// Base of a VST 2.4 plug-in. It owns the record that the host holds, turns the host's opcodes into the operations
// below and keeps what a broken host sends away from them: indexes are always in range, pointers are never null and
// values lie between 0 and 1. What an operation throws is answered as failure.
//
// The host destroys the effect through its record; until then it lives as long as the process. Hosts ask for names,
// parameters, rates and block sizes at any time, also before Open and from several threads.
class YPluginBase {
public:
    // The host may be null here, or ignore all calls: it doesn't know this effect before it has its record.
    explicit YPluginBase(Dispatcher host);
    virtual ~YPluginBase();
    YPluginBase(const YPluginBase&) = delete;
    YPluginBase& operator=(const YPluginBase&) = delete;

    AEffect* Record() { return &record_; }

protected:
    // Audio. Blocks have any length from 1 on. Inputs and outputs may be the same memory, and several outputs may be;
    // the two tables belong to the host and are only read. No inputs at all: the table is null. Audio thread.
    virtual void Process(const float* const* inputs, float* const* outputs, int frames, bool replacing) = 0;
    // What comes with the next block, in the host's order; AsMidiEvent reads one. Audio thread.
    virtual void ProcessEvents(std::span<const VstEvent* const>) {}

    // Set-up. Rate and block size come again at any time.
    virtual void Open() {}
    virtual void SetSampleRate(float) {}
    virtual void SetBlockSize(int) {}
    virtual void Resume() {}  // the only sure signs that the host starts and stops
    virtual void Suspend() {}

    // Parameters, on any thread.
    virtual void SetParameter(int, float) {}
    virtual float GetParameter(int) { return 0; }
    virtual std::string GetParameterName(int) { return {}; }     // hosts restore by it: differs within 63 bytes
    virtual std::string GetParameterDisplay(int) { return {}; }  // without the unit
    virtual std::string GetParameterLabel(int) { return {}; }    // the unit
    // Reads a value from its text. A null text only asks whether this works.
    virtual bool SetParameterText(int, const char*) { return false; }

    // State. Loading answers whether it worked; when it didn't, nothing has changed.
    virtual std::vector<std::byte> SaveState() { return {}; }
    virtual bool LoadState(std::span<const std::byte>) { return false; }

    // Description, as UTF-8.
    virtual std::string GetEffectName() { return {}; }
    virtual std::string GetVendorName() { return {}; }
    virtual std::string GetProductName() { return GetEffectName(); }
    virtual int GetVendorVersion() { return 0; }  // one byte for each component, the major one on top
    virtual Category GetCategory() { return Category::Effect; }
    virtual int CanDo(std::string_view) { return 0; }  // 1 yes, -1 no, 0 never heard of it

    // Channels. The record comes cleared.
    virtual bool GetInputProperties(int, VstPinProperties&) { return false; }
    virtual bool GetOutputProperties(int, VstPinProperties&) { return false; }
    virtual bool SetSpeakerArrangement(const VstSpeakerArrangement*, const VstSpeakerArrangement*) { return false; }

    void SetParameterCount(int count) { record_.numParams = count; }
    void SetChannels(int inputs, int outputs);
    void SetUniqueId(int id) { record_.uniqueID = id; }
    void SetFlag(EffectFlag flag, bool on);
    void SetEditor(std::unique_ptr<YEffectEditor> editor);  // also tells the host that there is one

    // Calls to the host. It may call back into the plug-in meanwhile: hold no lock.
    std::intptr_t CallHost(HostOpcode opcode, int index = 0, std::intptr_t value = 0, void* pointer = nullptr,
                           float option = 0);
    int GetHostVersion() { return static_cast<int>(CallHost(HostOpcode::Version)); }
    std::string GetHostName();
    void WantMidi() { CallHost(HostOpcode::WantMidi, 0, 1); }
    ProcessLevel GetProcessLevel() { return static_cast<ProcessLevel>(CallHost(HostOpcode::GetCurrentProcessLevel)); }
    // Null when the host has none at the moment. Valid until the next call; look at its flags.
    const VstTimeInfo* GetTimeInfo(int wantedFlags);
    void SetLatency(int samples);
    void SendEvents(YEventBlock& events) { CallHost(HostOpcode::ProcessEvents, 0, 0, events.Get()); }
    bool SizeWindow(int width, int height) { return CallHost(HostOpcode::SizeWindow, width, height) != 0; }

    void UpdateDisplay() { CallHost(HostOpcode::UpdateDisplay); }  // hosts also take it for a change of the state

    // A control is moved: BeginEdit, any number of Automate, EndEdit.
    void BeginEdit(int parameter) { CallHost(HostOpcode::BeginEdit, parameter); }
    void Automate(int parameter, float value) { CallHost(HostOpcode::Automate, parameter, 0, nullptr, value); }
    void EndEdit(int parameter) { CallHost(HostOpcode::EndEdit, parameter); }

private:
    std::intptr_t Dispatch(EffectOpcode opcode, int index, std::intptr_t value, void* pointer, float option);
    std::intptr_t DispatchParameter(EffectOpcode, int index, std::intptr_t value, void* pointer, float option);
    std::intptr_t DispatchDescription(EffectOpcode, int index, std::intptr_t value, void* pointer, float option);
    std::intptr_t DispatchChannels(EffectOpcode, int index, std::intptr_t value, void* pointer, float option);
    std::intptr_t DispatchEditor(EffectOpcode, int index, std::intptr_t value, void* pointer, float option);
    std::intptr_t GetState(void* pointer);
    std::intptr_t SetState(const void* data, std::intptr_t size);
    std::intptr_t ReadEvents(const void* pointer);
    std::intptr_t GetEditorRect(ERect** rect);
    bool IsParameter(int index) const { return index >= 0 && index < record_.numParams; }

    const ForkCheck forkCheck_;
    Dispatcher host_;
    AEffect record_{};
    ERect editorRect_{};            // the host reads it after the call
    std::vector<std::byte> state_;  // the host reads it until it asks for the next one
    std::unique_ptr<YEffectEditor> editor_;

    friend struct YPluginEntry;  // the functions in the record
};

// Copies as much of the text as fits with its terminator, and cuts UTF-8 only between characters.
void CopyText(std::string_view text, std::span<char> buffer);

}  // namespace Vst2
