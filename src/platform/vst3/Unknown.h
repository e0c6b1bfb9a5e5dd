#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>

// The binary interface of VST 3 on 64-bit Linux. An interface is a class with only pure virtual operations and without
// a virtual destructor: the order of its operations is what host and plug-in agree on. Records and orders are fixed by
// every host there is.
//
// Pointers that a call hands out through queryInterface, createInstance, createView and GetPluginFactory carry one
// reference for the caller. Pointers that go into a call are borrowed: who keeps one adds a reference.
namespace Vst3 {

using tresult = std::int32_t;
using TBool = std::uint8_t;

enum : tresult {
    kNoInterface = -1,
    kResultOk = 0,
    kResultTrue = 0,
    kResultFalse = 1,
    kInvalidArgument = 2,
    kNotImplemented = 3,
    kInternalError = 4,
    kNotInitialized = 5,
    kOutOfMemory = 6,
};

// Names an interface or a class by 16 bytes. They are written as four words, the most significant byte first.
struct YUid {
    char bytes[16];

    constexpr YUid(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) : bytes{} {
        const std::uint32_t words[] = {a, b, c, d};
        for (int i = 0; i < 16; i++)
            bytes[i] = static_cast<char>(words[i / 4] >> (24 - 8 * (i % 4)));
    }
    explicit constexpr YUid(const char* text) : bytes{} {  // of 16 characters
        for (int i = 0; i < 16; i++)
            bytes[i] = text[i];
    }

    bool Matches(const char* other) const { return other && std::memcmp(bytes, other, sizeof bytes) == 0; }
};

using String128 = char16_t[128];

class FUnknown {
public:
    static constexpr YUid iid{0x00000000, 0x00000000, 0xC0000000, 0x00000046};

    virtual tresult queryInterface(const char* iid, void** object) = 0;
    virtual std::uint32_t addRef() = 0;
    virtual std::uint32_t release() = 0;

protected:
    ~FUnknown() = default;
};

class IPluginBase : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x22888DDB, 0x156E45AE, 0x8358B348, 0x08190625};

    virtual tresult initialize(FUnknown* context) = 0;
    virtual tresult terminate() = 0;
};

enum class SeekMode : std::int32_t { Start = 0, Here = 1, End = 2 };

// A short read or write is normal. The out pointers may be null.
class IBStream : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0xC3BF6EA2, 0x30994752, 0x9B6BF990, 0x1EE33E9B};

    virtual tresult read(void* buffer, std::int32_t size, std::int32_t* done) = 0;
    virtual tresult write(void* buffer, std::int32_t size, std::int32_t* done) = 0;
    virtual tresult seek(std::int64_t position, std::int32_t mode, std::int64_t* result) = 0;
    virtual tresult tell(std::int64_t* position) = 0;
};

}  // namespace Vst3
