#pragma once

#include <utility>

#include "platform/vst3/Unknown.h"

namespace Vst3 {

// Holds one reference of a counted object.
template <class T>
class YRef {
public:
    YRef() = default;
    explicit YRef(T* borrowed) : object_(borrowed) {
        if (object_)
            object_->addRef();
    }
    YRef(const YRef& other) : YRef(other.object_) {}
    YRef(YRef&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    YRef& operator=(YRef other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~YRef() {
        if (object_)
            object_->release();
    }

    // Takes over the reference that came with the pointer.
    static YRef Adopt(T* object) {
        YRef ref;
        ref.object_ = object;
        return ref;
    }

    T* Get() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }
    explicit operator bool() const { return object_ != nullptr; }

private:
    T* object_ = nullptr;
};

// Asks an object, which may be null, for another of its interfaces.
template <class Interface>
YRef<Interface> Query(FUnknown* object) {
    void* found = nullptr;
    if (!object || object->queryInterface(Interface::iid.bytes, &found) != kResultOk)
        return {};
    return YRef<Interface>::Adopt(static_cast<Interface*>(found));
}

}  // namespace Vst3
