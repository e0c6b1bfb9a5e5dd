/*
 * Takes the calls that a host makes through the function pointers of an AEffect record, checks
 * what they carry and passes them to the plug-in's virtual methods. YPluginEntry finds the object
 * behind the record and stops exceptions. An opcode then moves along a chain of Dispatch methods,
 * from general ones over parameters, description and channels to the editor, until one knows it;
 * audio and parameter values have entries of their own. State and the editor's rectangle go back
 * as addresses of members, so they outlast the call. CallHost carries requests the other way.
 */
#include "platform/vst2/YPluginBase.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

#include "platform/vst2/LibraryEnd.h"

namespace Vst2 {
namespace {

// What fits every buffer that hosts are known to offer, with the terminator.
constexpr std::size_t kShortText = 25;  // values and units
constexpr std::size_t kLongText = 64;   // names

// More events than this in one block are a damaged count.
constexpr int kMostEvents = 1 << 16;

// Takes a function instead of a finished text, so that the buffer is already ended when the text
// gets made. If getText throws, the entry answers 0 and the host still finds an empty string. The
// size counts the terminator.
template <class Text>
void WriteText(void* pointer, std::size_t size, Text getText) {
    if (!pointer)
        return;
    char* buffer = static_cast<char*>(pointer);
    buffer[0] = 0;  // stays when the text can't be made
    CopyText(getText(), {buffer, size});
}

// Some opcodes send an address as a number. What can't be one is a broken host's.
template <class T>
T* AsAddress(std::intptr_t value) {
    // Small numbers, negative ones and those from 2^47 on are refused, and so are misaligned ones:
    // for a type aligned to 8, 0x10008 passes but 0x10004 gives null.
    constexpr std::intptr_t kFirst = 0x10000, kEnd = std::intptr_t{1} << 47;
    return value >= kFirst && value < kEnd && value % alignof(T) == 0 ? reinterpret_cast<T*>(value) : nullptr;
}

template <class T>
T* AsAddress(void* pointer) {
    return AsAddress<T>(reinterpret_cast<std::intptr_t>(pointer));
}

VstKeyCode ReadKey(int character, std::intptr_t virtualKey, float modifiers) {
    // Tested before the cast, since converting a float that int can't hold is undefined. NaN fails
    // both comparisons, so it ends as 0, as 256 does; 3.0 becomes 3.
    const bool known = modifiers >= 0 && modifiers <= 255;
    return {static_cast<char16_t>(character), static_cast<int>(virtualKey), known ? static_cast<int>(modifiers) : 0};
}

}  // namespace

// The functions that the host calls. Nothing thrown may reach it.
struct YPluginEntry {
    // The constructor stored the object as a YPluginBase*, so the cast back has to name that same
    // type. Once LibraryEnd has come, the answer is null and the entries do nothing but return.
    static YPluginBase* From(AEffect* record) {
        return record && !LibraryEnd::HasCome() ? static_cast<YPluginBase*>(record->object) : nullptr;
    }

    static std::intptr_t Dispatch(AEffect* record, std::int32_t opcode, std::int32_t index, std::intptr_t value,
                                  void* pointer, float option) try {
        YPluginBase* effect = From(record);
        if (!effect)
            return 0;
        // Handled here and not in the chain, because the object must not be deleted while one of
        // its own methods runs. The record is a member, so the host's pointer to it ends with the
        // object. A forked process keeps the object but gets the same answer.
        if (static_cast<EffectOpcode>(opcode) == EffectOpcode::Close) {
            if (!effect->forkCheck_.IsInForkedProcess())
                delete effect;
            return 1;
        }
        return effect->Dispatch(static_cast<EffectOpcode>(opcode), index, value, pointer, option);
    } catch (...) {
        return 0;
    }

    static void Process(AEffect* record, float** inputs, float** outputs, std::int32_t frames, bool replacing) try {
        // Null inputs are let through on purpose: they stand for an effect without inputs. Without
        // outputs or frames there is nothing to do.
        if (YPluginBase* effect = From(record); effect && outputs && frames > 0)
            effect->Process(inputs, outputs, frames, replacing);
    } catch (...) {
    }

    // Two functions, since hosts tell by their addresses which way a plug-in works.
    static void ProcessAdding(AEffect* record, float** inputs, float** outputs, std::int32_t frames) {
        Process(record, inputs, outputs, frames, false);
    }
    static void ProcessReplacing(AEffect* record, float** inputs, float** outputs, std::int32_t frames) {
        Process(record, inputs, outputs, frames, true);
    }

    static void SetParameter(AEffect* record, std::int32_t index, float value) try {
        // The test for finite values can't be left to the clamp, which returns NaN unchanged.
        // Infinity is dropped as well, while 1.5 is set as 1.
        if (YPluginBase* effect = From(record); effect && effect->IsParameter(index) && std::isfinite(value))
            effect->SetParameter(index, std::clamp(value, 0.0f, 1.0f));
    } catch (...) {
    }

    static float GetParameter(AEffect* record, std::int32_t index) try {
        YPluginBase* effect = From(record);
        return effect && effect->IsParameter(index) ? effect->GetParameter(index) : 0;
    } catch (...) {
        return 0;
    }
};

// The record starts zeroed, so numParams is 0 and each parameter index is refused until
// SetParameterCount has run. The channel numbers and flags are defaults that a derived class may
// change. The host is stored but not called yet.
YPluginBase::YPluginBase(Dispatcher host) : host_(host) {
    record_.magic = kEffectMagic;
    record_.dispatcher = YPluginEntry::Dispatch;
    record_.process = YPluginEntry::ProcessAdding;
    record_.processReplacing = YPluginEntry::ProcessReplacing;
    record_.setParameter = YPluginEntry::SetParameter;
    record_.getParameter = YPluginEntry::GetParameter;
    record_.numInputs = 1;
    record_.numOutputs = 2;
    record_.flags = kCanReplacing | kProgramChunks;
    record_.ioRatio = 1;
    record_.version = 1;
    record_.object = this;
}

// The derived part is already gone when editor_ is released here, so an editor's destructor must
// not reach into it.
YPluginBase::~YPluginBase() = default;

void YPluginBase::SetChannels(int inputs, int outputs) {
    record_.numInputs = inputs;
    record_.numOutputs = outputs;
}

void YPluginBase::SetFlag(EffectFlag flag, bool on) {
    record_.flags = on ? record_.flags | flag : record_.flags & ~flag;
}

// Ownership moves first and the flag follows from the result, so the two can't disagree. Passing
// null releases the editor and clears the flag.
void YPluginBase::SetEditor(std::unique_ptr<YEffectEditor> editor) {
    editor_ = std::move(editor);
    SetFlag(kHasEditor, editor_ != nullptr);
}

// Without a host the answer is 0, which the helpers in the header turn into version 0, no time
// info or a refused window size.
std::intptr_t YPluginBase::CallHost(HostOpcode opcode, int index, std::intptr_t value, void* pointer, float option) {
    return host_ ? host_(&record_, static_cast<std::int32_t>(opcode), index, value, pointer, option) : 0;
}

std::string YPluginBase::GetHostName() {
    // Zeroed, so a host that ignores the call leaves an empty name.
    char name[256] = {};  // hosts are told to write 64 at most
    CallHost(HostOpcode::GetProductString, 0, 0, name);
    // Ends the text inside the array even when the host has filled all 256 bytes.
    name[std::size(name) - 1] = 0;
    return name;
}

// The host answers with an address in the form of a number; 0 becomes the null pointer.
const VstTimeInfo* YPluginBase::GetTimeInfo(int wantedFlags) {
    return reinterpret_cast<const VstTimeInfo*>(CallHost(HostOpcode::GetTime, 0, wantedFlags));
}

void YPluginBase::SetLatency(int samples) {
    // A block and a loaded state may tell it at the same moment.
    std::atomic_ref(record_.initialDelay).store(samples, std::memory_order_relaxed);
    // Comes after the store, because the host may read the new delay from the record during this
    // call.
    CallHost(HostOpcode::IOChanged);
}

// Each group of opcodes passes on what isn't its own. Unknown ones end as 0, which means "not supported".
std::intptr_t YPluginBase::Dispatch(EffectOpcode opcode, int index, std::intptr_t value, void* pointer, float option) {
    switch (opcode) {
        case EffectOpcode::Open:
            Open();
            return 0;
        case EffectOpcode::SetSampleRate:
            // The rate travels in option. A bad one is ignored, so the plug-in keeps the rate it
            // had.
            if (std::isfinite(option) && option > 0)
                SetSampleRate(option);
            return 0;
        case EffectOpcode::SetBlockSize:
            // The value is wider than int on 64-bit systems; the upper limit keeps the cast from
            // changing it.
            if (value > 0 && value <= std::numeric_limits<int>::max())
                SetBlockSize(static_cast<int>(value));
            return 0;
        case EffectOpcode::MainsChanged:
            value ? Resume() : Suspend();
            return 0;
        case EffectOpcode::SetProcessPrecision:
            return value == 0;  // 32-bit samples
        case EffectOpcode::ProcessEvents:
            return ReadEvents(pointer);
        case EffectOpcode::GetChunk:
            return GetState(pointer);
        case EffectOpcode::SetChunk:
            return SetState(pointer, value);
        default:
            return DispatchParameter(opcode, index, value, pointer, option);
    }
}

std::intptr_t YPluginBase::DispatchParameter(EffectOpcode opcode, int index, std::intptr_t value, void* pointer,
                                             float option) {
    const auto write = [&](std::size_t size, std::string (YPluginBase::*getText)(int)) {
        // The index is checked inside the function, so a wrong one still leaves an ended, empty
        // text in the buffer. The call through the member pointer is virtual and reaches the
        // derived class.
        WriteText(pointer, size, [&] { return IsParameter(index) ? (this->*getText)(index) : std::string(); });
        return 0;
    };
    switch (opcode) {
        case EffectOpcode::GetParamName:
            return write(kLongText, &YPluginBase::GetParameterName);
        case EffectOpcode::GetParamDisplay:
            return write(kShortText, &YPluginBase::GetParameterDisplay);
        case EffectOpcode::GetParamLabel:
            return write(kShortText, &YPluginBase::GetParameterLabel);
        case EffectOpcode::CanBeAutomated:
            return IsParameter(index);
        case EffectOpcode::String2Parameter:
            // A null pointer is passed on, since it asks whether texts can be read at all.
            return IsParameter(index) && SetParameterText(index, static_cast<const char*>(pointer));
        default:
            return DispatchDescription(opcode, index, value, pointer, option);
    }
}

std::intptr_t YPluginBase::DispatchDescription(EffectOpcode opcode, int index, std::intptr_t value, void* pointer,
                                               float option) {
    // Unlike the parameter texts this answers 1, even when the text is empty.
    const auto write = [&](std::string (YPluginBase::*getText)()) {
        WriteText(pointer, kLongText, [&] { return (this->*getText)(); });
        return 1;
    };
    switch (opcode) {
        case EffectOpcode::GetEffectName:
            return write(&YPluginBase::GetEffectName);
        case EffectOpcode::GetVendorString:
            return write(&YPluginBase::GetVendorName);
        case EffectOpcode::GetProductString:
            return write(&YPluginBase::GetProductName);
        case EffectOpcode::GetProgramName:
        case EffectOpcode::GetProgramNameIndexed:
            WriteText(pointer, kShortText, [] { return std::string(); });
            return 0;
        case EffectOpcode::GetVendorVersion:
            return GetVendorVersion();
        case EffectOpcode::GetVstVersion:
            return kVersion;
        case EffectOpcode::GetPlugCategory:
            return static_cast<int>(GetCategory());
        case EffectOpcode::CanDo:
            // A string_view can't be made from a null pointer, hence the test.
            return pointer ? CanDo(static_cast<const char*>(pointer)) : 0;
        default:
            return DispatchChannels(opcode, index, value, pointer, option);
    }
}

std::intptr_t YPluginBase::DispatchChannels(EffectOpcode opcode, int index, std::intptr_t value, void* pointer,
                                            float option) {
    const auto fill = [&](bool (YPluginBase::*getProperties)(int, VstPinProperties&)) {
        VstPinProperties* properties = AsAddress<VstPinProperties>(pointer);
        if (!properties || index < 0)
            return false;
        // The getter fills a local record first, so the host's one stays untouched when it answers
        // false.
        VstPinProperties known{};
        if (!(this->*getProperties)(index, known))
            return false;
        std::memcpy(properties, &known, offsetof(VstPinProperties, future));  // some hosts' record ends there
        return true;
    };
    switch (opcode) {
        case EffectOpcode::GetInputProperties:
            return fill(&YPluginBase::GetInputProperties);
        case EffectOpcode::GetOutputProperties:
            return fill(&YPluginBase::GetOutputProperties);
        case EffectOpcode::SetSpeakerArrangement:
            // One arrangement comes as a number and the other as a pointer. Either turns to null
            // when it can't be an address.
            return SetSpeakerArrangement(AsAddress<const VstSpeakerArrangement>(value),
                                         AsAddress<const VstSpeakerArrangement>(pointer));
        case EffectOpcode::GetSpeakerArrangement:
            // None is offered, but hosts read both pointers.
            for (void** arrangement : {AsAddress<void*>(value), AsAddress<void*>(pointer)})
                if (arrangement)
                    *arrangement = nullptr;
            return 0;
        default:
            return DispatchEditor(opcode, index, value, pointer, option);
    }
}

std::intptr_t YPluginBase::DispatchEditor(EffectOpcode opcode, int index, std::intptr_t value, void* pointer,
                                          float option) {
    // Has to precede the test for an editor, because the host's pointer is set even when there is
    // none.
    if (opcode == EffectOpcode::EditGetRect)
        return GetEditorRect(AsAddress<ERect*>(pointer));
    if (!editor_)
        return 0;
    switch (opcode) {
        case EffectOpcode::EditOpen:
            return pointer && editor_->Open(reinterpret_cast<std::uintptr_t>(pointer));
        case EffectOpcode::EditClose:
            // A forked process leaves the editor alone, as it does with the whole object on Close.
            if (!forkCheck_.IsInForkedProcess())
                editor_->Close();
            return 0;
        case EffectOpcode::EditIdle:
            editor_->Idle();
            return 0;
        case EffectOpcode::EditKeyDown:
            return editor_->OnKeyDown(ReadKey(index, value, option));
        case EffectOpcode::EditKeyUp:
            return editor_->OnKeyUp(ReadKey(index, value, option));
        default:
            return 0;
    }
}

std::intptr_t YPluginBase::ReadEvents(const void* pointer) {
    const VstEvents* events = static_cast<const VstEvents*>(pointer);
    // The count becomes the length of the span, so a damaged one would lead past the host's array.
    // 0 is valid and passes an empty span; 65536 is the highest accepted.
    if (!events || events->numEvents < 0 || events->numEvents > kMostEvents)
        return 0;
    ProcessEvents({events->events, static_cast<std::size_t>(events->numEvents)});
    return 1;
}

std::intptr_t YPluginBase::GetState(void* pointer) {
    if (!pointer)
        return 0;
    // Built in a local first: if saving throws or yields nothing, the state handed out earlier
    // stays in place.
    std::vector<std::byte> state = SaveState();
    if (state.empty())
        return 0;
    // This releases the bytes of the previous state, so the host's older address is void from here
    // on.
    state_ = std::move(state);
    *static_cast<void**>(pointer) = state_.data();
    return static_cast<std::intptr_t>(state_.size());
}

std::intptr_t YPluginBase::SetState(const void* data, std::intptr_t size) {
    // Sizes pass through 32 bits in some hosts, as Qtractor, so nothing longer can be meant.
    if (!data || size <= 0 || size > std::numeric_limits<std::int32_t>::max())
        return 0;
    // The span looks into the host's memory, so LoadState has to copy what it wants to keep.
    return LoadState({static_cast<const std::byte*>(data), static_cast<std::size_t>(size)});
}

// Hosts read the rectangle without looking at the answer, so there is always one.
std::intptr_t YPluginBase::GetEditorRect(ERect** rect) {
    if (!rect)
        return 0;
    *rect = &editorRect_;
    // Without an editor the rectangle keeps its last content, which is all zeros if there never
    // was one.
    if (!editor_)
        return 0;
    const YEditorSize size = editor_->GetSize();
    // The fields have 16 bits. A width of 40000 becomes 32767, where a bare cast would give
    // -25536.
    const auto pixels = [](int length) { return static_cast<std::int16_t>(std::clamp(length, 0, 32767)); };
    // Top and left aren't named and so become 0, which makes bottom and right the height and
    // width.
    editorRect_ = {.bottom = pixels(size.height), .right = pixels(size.width)};
    return 1;
}

// The buffer needs room for at least the terminator; with size 0 the subtraction would wrap
// around.
void CopyText(std::string_view text, std::span<char> buffer) {
    std::size_t length = std::min(text.size(), buffer.size() - 1);
    const auto continues = [](char byte) { return (byte & 0xC0) == 0x80; };
    // text[length] is the first byte left out. While it continues a character, the cut moves back
    // to that character's start: "aé" has the bytes 61 C3 A9, and a buffer of 3 first allows 2; A9
    // continues, so length drops to 1, C3 doesn't, and "a" remains.
    if (length < text.size())
        while (length > 0 && continues(text[length]))
            length--;
    std::copy_n(text.begin(), length, buffer.begin());
    buffer[length] = 0;
}

}  // namespace Vst2
