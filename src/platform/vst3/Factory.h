/*
 * Declares how a host lists the classes of a library and creates objects from them. The host calls
 * the entry function, gets a factory, reads the class records by index from 0 up to countClasses()
 * - 1, and passes the cid of a chosen record to createInstance. The three factory interfaces
 * extend one another, so that the newer ones keep the older operations at their places and add
 * richer records behind them. The records are plain bytes of fixed layout, checked at the end.
 */
#pragma once

#include "platform/vst3/Unknown.h"

// How a host learns which classes a library has, and makes objects of them.
namespace Vst3 {

enum FactoryFlag : std::int32_t { kUnicode = 16 };

inline constexpr std::int32_t kManyInstances = 0x7FFFFFFF;
// Hosts compare this text with the category of a class to find the audio effects, so its spelling
// is part of the interface.
inline constexpr char kAudioEffectCategory[] = "Audio Module Class";

struct PFactoryInfo {
    char vendor[64];
    char url[256];
    char email[128];
    std::int32_t flags;
};

struct PClassInfo {
    char cid[16];
    std::int32_t cardinality;
    char category[32];
    char name[64];
};

// Begins like PClassInfo, field for field, and goes on at offset 116, where that record ends.
struct PClassInfo2 {
    char cid[16];
    std::int32_t cardinality;
    char category[32];
    char name[64];
    std::uint32_t classFlags;
    char subCategories[128];
    char vendor[64];
    char version[64];
    char sdkVersion[64];
};

// Only name, vendor, version and sdkVersion are wide here; the category texts remain char. The
// name takes 128 bytes instead of 64, so classFlags moves from 116 to 52 + 128 = 180.
struct PClassInfoW {
    char cid[16];
    std::int32_t cardinality;
    char category[32];
    char16_t name[64];
    std::uint32_t classFlags;
    char subCategories[128];
    char16_t vendor[64];
    char16_t version[64];
    char16_t sdkVersion[64];
};

class IPluginFactory : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x7A4D811C, 0x52114A1F, 0xAED9D2EE, 0x0B43BF9F};

    virtual tresult getFactoryInfo(PFactoryInfo* info) = 0;
    virtual std::int32_t countClasses() = 0;
    virtual tresult getClassInfo(std::int32_t index, PClassInfo* info) = 0;
    // Both identifiers are 16 raw bytes, not text.
    virtual tresult createInstance(const char* cid, const char* iid, void** object) = 0;
};

class IPluginFactory2 : public IPluginFactory {
public:
    using Parent = IPluginFactory;
    static constexpr YUid iid{0x0007B650, 0xF24B4C0B, 0xA464EDB9, 0xF00B2ABB};

    virtual tresult getClassInfo2(std::int32_t index, PClassInfo2* info) = 0;
};

class IPluginFactory3 : public IPluginFactory2 {
public:
    using Parent = IPluginFactory2;
    static constexpr YUid iid{0x4555A2AB, 0xC1234E57, 0x9B122910, 0x36878931};

    virtual tresult getClassInfoUnicode(std::int32_t index, PClassInfoW* info) = 0;
    // Gives the factory a host object before any class is initialized; the pointer is borrowed
    // like others that go into a call.
    virtual tresult setHostContext(FUnknown* context) = 0;
};

// What a library exports, with C linkage. Entry and exit come in pairs, maybe several times; the host releases the
// factory before the exit.
using ModuleEntryFunction = bool (*)(void* library);
using ModuleExitFunction = bool (*)();
using GetPluginFactoryFunction = IPluginFactory* (*)();

static_assert(sizeof(PFactoryInfo) == 452 && offsetof(PFactoryInfo, url) == 64);
static_assert(offsetof(PFactoryInfo, email) == 320 && offsetof(PFactoryInfo, flags) == 448);
static_assert(sizeof(PClassInfo) == 116 && offsetof(PClassInfo, cardinality) == 16);
static_assert(offsetof(PClassInfo, category) == 20 && offsetof(PClassInfo, name) == 52);
static_assert(sizeof(PClassInfo2) == 440 && offsetof(PClassInfo2, cardinality) == 16);
static_assert(offsetof(PClassInfo2, category) == 20 && offsetof(PClassInfo2, name) == 52);
static_assert(offsetof(PClassInfo2, classFlags) == 116 && offsetof(PClassInfo2, subCategories) == 120);
static_assert(offsetof(PClassInfo2, vendor) == 248 && offsetof(PClassInfo2, version) == 312);
static_assert(offsetof(PClassInfo2, sdkVersion) == 376);
static_assert(sizeof(PClassInfoW) == 696 && offsetof(PClassInfoW, cardinality) == 16);
static_assert(offsetof(PClassInfoW, category) == 20 && offsetof(PClassInfoW, name) == 52);
static_assert(offsetof(PClassInfoW, classFlags) == 180 && offsetof(PClassInfoW, subCategories) == 184);
static_assert(offsetof(PClassInfoW, vendor) == 312 && offsetof(PClassInfoW, version) == 440);
static_assert(offsetof(PClassInfoW, sdkVersion) == 568);

}  // namespace Vst3
