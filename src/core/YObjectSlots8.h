#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "core/YObject.h"

// The tag of an attachment from its four characters: YTag("EdPt").
constexpr uint32_t YTag(const char (&name)[5]) {
    uint32_t tag = 0;
    for (int i = 3; i >= 0; i--)
        tag = tag << 8 | static_cast<unsigned char>(name[i]);
    return tag;
}

// What others attach to an object, each thing under a tag of its own: objects that end with the table, objects that
// belong to someone else, and plain numbers. A tag holds one thing; setting it again replaces that.
class YObjectSlots8 {
public:
    YObjectSlots8() = default;
    ~YObjectSlots8() { Clear(); }  // what hangs there may ask the table while it ends
    // What hangs on an object stays with it: a copy begins with none, and an object that is assigned to keeps its own.
    YObjectSlots8(const YObjectSlots8&) noexcept {}
    YObjectSlots8& operator=(const YObjectSlots8&) noexcept { return *this; }

    void SetOwned(uint32_t tag, std::unique_ptr<YObject> object);
    void SetObject(uint32_t tag, YObject* object);
    void SetValue(uint32_t tag, intptr_t value);

    bool Has(uint32_t tag) const { return Find(tag) != nullptr; }
    YObject* GetObject(uint32_t tag) const;  // null when there is none
    template <class T>
    T* Get(uint32_t tag) const {  // null also when it is of another class
        return dynamic_cast<T*>(GetObject(tag));
    }
    intptr_t GetValue(uint32_t tag, intptr_t missing = 0) const;

    void Remove(uint32_t tag);
    void Clear();

private:
    struct Slot {
        uint32_t tag;
        YObject* object = nullptr;
        intptr_t value = 0;
        std::unique_ptr<YObject> owned;
    };
    const Slot* Find(uint32_t tag) const;
    void Set(Slot slot);

    std::vector<Slot> slots_;
};
