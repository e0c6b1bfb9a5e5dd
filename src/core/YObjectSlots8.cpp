/*
 * Keeps objects and plain numbers under tags in a vector that is searched from the front. The
 * setters all go through Set, which replaces the slot of a known tag, so no tag occurs twice.
 */
#include "core/YObjectSlots8.h"

#include <algorithm>

const YObjectSlots8::Slot* YObjectSlots8::Find(uint32_t tag) const {
    const auto found = std::ranges::find(slots_, tag, &Slot::tag);
    return found == slots_.end() ? nullptr : &*found;
}

// What the tag held before ends last, when the table is whole again: its destructor may ask the table.
void YObjectSlots8::Set(Slot slot) {
    const auto found = std::ranges::find(slots_, slot.tag, &Slot::tag);
    if (found == slots_.end())
        slots_.push_back(std::move(slot));
    else
        std::swap(*found, slot);
}

void YObjectSlots8::SetOwned(uint32_t tag, std::unique_ptr<YObject> object) {
    // The plain pointer is stored beside the owner, so GetObject needn't know whether the slot
    // owns its object.
    YObject* const known = object.get();
    Set({tag, known, 0, std::move(object)});
}

void YObjectSlots8::SetObject(uint32_t tag, YObject* object) { Set({tag, object}); }

void YObjectSlots8::SetValue(uint32_t tag, intptr_t value) { Set({tag, nullptr, value}); }

YObject* YObjectSlots8::GetObject(uint32_t tag) const {
    const Slot* slot = Find(tag);
    return slot ? slot->object : nullptr;
}

// Only an unknown tag answers missing; one filled by SetOwned answers 0.
intptr_t YObjectSlots8::GetValue(uint32_t tag, intptr_t missing) const {
    const Slot* slot = Find(tag);
    return slot ? slot->value : missing;
}

void YObjectSlots8::Remove(uint32_t tag) {
    const auto found = std::ranges::find(slots_, tag, &Slot::tag);
    if (found == slots_.end())
        return;
    // Moved out first, so that an owned object ends on return, after the slot is erased.
    const Slot removed = std::move(*found);
    slots_.erase(found);
}

// The table is already empty when the old slots end, so a destructor that looks up a tag finds
// nothing.
void YObjectSlots8::Clear() { const std::vector<Slot> removed = std::exchange(slots_, {}); }
