#pragma once

#include <atomic>
#include <type_traits>

#include "platform/vst2/ForkCheck.h"
#include "platform/vst2/LibraryEnd.h"
#include "platform/vst3/Unknown.h"

namespace Vst3 {

// Base of a counted object with these interfaces. It starts with one reference, for who made it, and deletes itself
// with the last one. Every interface also answers for those it extends.
template <class First, class... Others>
class YObjectWith : public First, public Others... {
public:
    YObjectWith() = default;
    YObjectWith(const YObjectWith&) = delete;
    YObjectWith& operator=(const YObjectWith&) = delete;

    tresult queryInterface(const char* iid, void** object) override {
        if (!object)
            return kInvalidArgument;
        // FUnknown comes from the first interface, so that one object has one identity.
        *object = Find<First>(static_cast<First*>(this), iid);
        ((*object = *object ? *object : Find<Others>(static_cast<Others*>(this), iid)), ...);
        if (!*object)
            return kNoInterface;
        addRef();
        return kResultOk;
    }
    std::uint32_t addRef() override { return ++references_; }
    std::uint32_t release() override {
        const std::uint32_t left = --references_;
        if (left == 0 && !LibraryEnd::HasCome() && !IsInForkedProcess())
            delete this;
        return left;
    }

protected:
    virtual ~YObjectWith() = default;

    bool IsInForkedProcess() const { return forkCheck_.IsInForkedProcess(); }

private:
    template <class Interface>
    static void* Find(Interface* object, const char* iid) {
        if (Interface::iid.Matches(iid))
            return object;
        if constexpr (!std::is_same_v<Interface, FUnknown>)
            return Find<typename Interface::Parent>(object, iid);
        else
            return nullptr;
    }

    std::atomic<std::uint32_t> references_{1};
    const ForkCheck forkCheck_;
};

}  // namespace Vst3
