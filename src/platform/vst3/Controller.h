/*
 * Declares the binary interfaces through which a host reads and changes a plug-in's parameters,
 * and those it offers in return. The host asks the edit controller for parameters, units and MIDI
 * assignments, while the controller reports the user's edits through the handler it was given in
 * setComponentHandler. Parent names the interface that each one extends, and queryInterface in
 * YObjectWith climbs along it. Since operations are called by their position, a new, removed or
 * moved one would shift those behind it without any error from the compiler. The assertions at the
 * end hold the records to their layout in the same way.
 */
#pragma once

#include "platform/vst3/Unknown.h"

// The side of a plug-in that shows and changes its parameters, and what the host offers to it. Everything here is
// called on the host's GUI thread.
namespace Vst3 {

class IPlugView;

// Bits that may be combined: 0x1 | 0x10000 = 0x10001 is a bypass that can be automated.
enum ParameterFlag : std::int32_t {
    kCanAutomate = 0x1,
    kIsReadOnly = 0x2,
    kIsList = 0x8,
    kIsHidden = 0x10,
    kIsBypass = 0x10000,
};

// Units form a tree through their parent's number. The root has number 0, so "no parent" and "no
// list" need a value below every index and are -1.
inline constexpr std::int32_t kRootUnit = 0;
inline constexpr std::int32_t kNoParentUnit = -1;
inline constexpr std::int32_t kNoProgramList = -1;

// Numbers of IMidiMapping: 0 to 127 are MIDI controllers.
inline constexpr int kAftertouch = 128;
inline constexpr int kPitchBend = 129;
// An upper bound and not a controller itself: 129 is the last number that can be assigned, 130 is
// refused.
inline constexpr int kMidiControllerCount = 130;

// Holds its texts in place and has no pointers, so a plain assignment gives the host a complete
// copy.
struct ParameterInfo {
    std::uint32_t id;  // up to 0x7FFFFFFF
    String128 title;
    String128 shortTitle;
    String128 units;
    std::int32_t stepCount;  // 0 continuous, 1 switch, n: n + 1 values
    double defaultNormalizedValue;
    std::int32_t unitId;
    std::int32_t flags;
};

// Implemented by the host and called by the plug-in. One gesture of the user is beginEdit, then
// performEdit for the values on the way, then endEdit with the same id; hosts record automation by
// these brackets. Values are normalized, from 0 to 1.
class IComponentHandler : public FUnknown {
public:
    using Parent = FUnknown;
    // Stored with the most significant byte of each word first, so this one begins with the bytes
    // 93 A0 BE A3. Matches compares all 16 bytes.
    static constexpr YUid iid{0x93A0BEA3, 0x0BD045DB, 0x8E890B0C, 0xC1E46AC6};

    virtual tresult beginEdit(std::uint32_t id) = 0;
    virtual tresult performEdit(std::uint32_t id, double value) = 0;
    virtual tresult endEdit(std::uint32_t id) = 0;
    virtual tresult restartComponent(std::int32_t flags) = 0;
};

// Not an extension of IComponentHandler but an interface beside it, which a host may lack. It has
// to be queried from the handler, as YPluginBase::SetDirty does.
class IComponentHandler2 : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0xF040B4B3, 0xA36045EC, 0xABCDC045, 0xB4D5A2CC};

    virtual tresult setDirty(TBool state) = 0;
    virtual tresult requestOpenEditor(const char* name) = 0;
    virtual tresult startGroupEdit() = 0;
    virtual tresult finishGroupEdit() = 0;
};

// Bits for restartComponent. One call can report several changes: 0x4 | 0x10 = 0x14 stands for new
// values and new titles.
enum RestartFlag : std::int32_t {
    kReloadComponent = 0x1,
    kIoChanged = 0x2,
    kParamValuesChanged = 0x4,
    kLatencyChanged = 0x8,
    kParamTitlesChanged = 0x10,
};

class IHostApplication : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x58E595CC, 0xDB2D4969, 0x8B6AAF8C, 0x36A664E5};

    virtual tresult getName(char16_t* name) = 0;  // String128
    virtual tresult createInstance(const char* cid, const char* iid, void** object) = 0;
};

// Extends IPluginBase, so three operations of FUnknown and two of IPluginBase come first, and
// setComponentState is number 5 counted from 0.
class IEditController : public IPluginBase {
public:
    using Parent = IPluginBase;
    static constexpr YUid iid{0xDCD7BBE3, 0x7742448D, 0xA874AACC, 0x979C759E};

    // Brings the controller the state that the processing part saved, so that both show the same
    // values; setState and getState carry what belongs to the controller itself.
    virtual tresult setComponentState(IBStream* state) = 0;
    virtual tresult setState(IBStream* state) = 0;
    virtual tresult getState(IBStream* state) = 0;
    virtual std::int32_t getParameterCount() = 0;
    virtual tresult getParameterInfo(std::int32_t index, ParameterInfo& info) = 0;
    virtual tresult getParamStringByValue(std::uint32_t id, double value, char16_t* text) = 0;  // String128
    virtual tresult getParamValueByString(std::uint32_t id, char16_t* text, double& value) = 0;
    virtual double normalizedParamToPlain(std::uint32_t id, double value) = 0;
    virtual double plainParamToNormalized(std::uint32_t id, double plain) = 0;
    virtual double getParamNormalized(std::uint32_t id) = 0;
    virtual tresult setParamNormalized(std::uint32_t id, double value) = 0;
    // A null handler takes the former one away; YPluginBase::terminate uses it so.
    virtual tresult setComponentHandler(IComponentHandler* handler) = 0;
    virtual IPlugView* createView(const char* name) = 0;
};

class IEditController2 : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x7F4EFE59, 0xF3204967, 0xAC27A3AE, 0xAFB63038};

    virtual tresult setKnobMode(std::int32_t mode) = 0;
    virtual tresult openHelp(TBool onlyCheck) = 0;
    virtual tresult openAboutBox(TBool onlyCheck) = 0;
};

// Only pointers to it are passed here, so the declaration is enough.
class IMessage;

class IConnectionPoint : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x70A4156F, 0x6E6E4026, 0x989148BF, 0xAA60D8D1};

    virtual tresult connect(IConnectionPoint* other) = 0;
    virtual tresult disconnect(IConnectionPoint* other) = 0;
    virtual tresult notify(IMessage* message) = 0;
};

struct UnitInfo {
    std::int32_t id;
    std::int32_t parentUnitId;
    String128 name;
    std::int32_t programListId;
};

struct ProgramListInfo {
    std::int32_t id;
    String128 name;
    std::int32_t programCount;
};

class IUnitInfo : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x3D4BD6B5, 0x913A4FD2, 0xA886E768, 0xA5EB92C1};

    virtual std::int32_t getUnitCount() = 0;
    virtual tresult getUnitInfo(std::int32_t index, UnitInfo& info) = 0;
    virtual std::int32_t getProgramListCount() = 0;
    virtual tresult getProgramListInfo(std::int32_t index, ProgramListInfo& info) = 0;
    virtual tresult getProgramName(std::int32_t listId, std::int32_t program, char16_t* name) = 0;
    virtual tresult getProgramInfo(std::int32_t listId, std::int32_t program, const char* attribute,
                                   char16_t* value) = 0;
    virtual tresult hasProgramPitchNames(std::int32_t listId, std::int32_t program) = 0;
    virtual tresult getProgramPitchName(std::int32_t listId, std::int32_t program, std::int16_t pitch,
                                        char16_t* name) = 0;
    virtual std::int32_t getSelectedUnit() = 0;
    virtual tresult selectUnit(std::int32_t unit) = 0;
    virtual tresult getUnitByBus(std::int32_t mediaType, std::int32_t direction, std::int32_t bus, std::int32_t channel,
                                 std::int32_t& unit) = 0;
    virtual tresult setUnitProgramData(std::int32_t listOrUnit, std::int32_t program, IBStream* data) = 0;
};

class IMidiMapping : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0xDF0FF9F7, 0x49B74669, 0xB63AB732, 0x7ADBF5E5};

    // The answer goes into id. YPluginBase leaves id as it was when no parameter is assigned.
    virtual tresult getMidiControllerAssignment(std::int32_t bus, std::int16_t channel, std::int16_t controller,
                                                std::uint32_t& id) = 0;
};

// Each text takes 128 * 2 = 256 bytes, so after the 4 bytes of id they start at 4, 260 and 516 and
// end at 772. With stepCount the next offset is 776, a multiple of 8, and the double needs no
// padding before it.
static_assert(sizeof(ParameterInfo) == 792 && alignof(ParameterInfo) == 8 && offsetof(ParameterInfo, title) == 4);
static_assert(offsetof(ParameterInfo, shortTitle) == 260 && offsetof(ParameterInfo, units) == 516);
static_assert(offsetof(ParameterInfo, stepCount) == 772 && offsetof(ParameterInfo, defaultNormalizedValue) == 776);
static_assert(offsetof(ParameterInfo, unitId) == 784 && offsetof(ParameterInfo, flags) == 788);
// Two numbers of 4 bytes, then 256 bytes of name, put programListId at 264 and the end at 268.
static_assert(sizeof(UnitInfo) == 268 && offsetof(UnitInfo, parentUnitId) == 4 && offsetof(UnitInfo, name) == 8);
static_assert(offsetof(UnitInfo, programListId) == 264);
static_assert(sizeof(ProgramListInfo) == 264 && offsetof(ProgramListInfo, name) == 4);
static_assert(offsetof(ProgramListInfo, programCount) == 260);

}  // namespace Vst3
