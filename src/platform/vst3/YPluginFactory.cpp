/*
 * Answers a host that asks what the library holds and then makes its one effect. The three class
 * queries share one template, which fills whichever structure the host passed from the same
 * description. Creation compares the class identifier, calls the description's function and asks
 * the new object for the wanted interface, so the host ends up with a single reference.
 */
#include "platform/vst3/YPluginFactory.h"

#include <string_view>

#include "platform/vst3/Text.h"

namespace Vst3 {
namespace {

template <class Character, std::size_t size>
void Write(Character (&field)[size], const char* text) {
    CopyText(std::string_view(text), std::span<Character>(field));
}

template <class ClassInfo>
tresult Describe(const YClassDescription& effect, std::int32_t index, ClassInfo* info) {
    if (!info || index != 0)
        return kInvalidArgument;
    *info = {};
    std::copy_n(effect.id.bytes, 16, info->cid);
    info->cardinality = kManyInstances;
    Write(info->category, kAudioEffectCategory);
    Write(info->name, effect.name);
    // PClassInfo lacks these fields, so the test is made at compile time and one body serves all
    // three structures.
    if constexpr (requires { info->subCategories; }) {  // the vendor stays empty: the factory's applies
        Write(info->subCategories, effect.subCategories);
        Write(info->version, effect.version);
        Write(info->sdkVersion, effect.sdkVersion);
    }
    return kResultOk;
}

}  // namespace

tresult YPluginFactory::queryInterface(const char* iid, void** object) {
    if (!object)
        return kInvalidArgument;
    // One pointer serves all four, because each interface extends the one before it.
    const bool known = FUnknown::iid.Matches(iid) || IPluginFactory::iid.Matches(iid) ||
                       IPluginFactory2::iid.Matches(iid) || IPluginFactory3::iid.Matches(iid);
    *object = known ? this : nullptr;
    if (!known)
        return kNoInterface;
    addRef();
    return kResultOk;
}

tresult YPluginFactory::getFactoryInfo(PFactoryInfo* info) {
    if (!info)
        return kInvalidArgument;
    *info = {.flags = kUnicode};
    Write(info->vendor, factory_.vendor);
    Write(info->url, factory_.url);
    Write(info->email, factory_.email);
    return kResultOk;
}

tresult YPluginFactory::getClassInfo(std::int32_t index, PClassInfo* info) { return Describe(effect_, index, info); }
tresult YPluginFactory::getClassInfo2(std::int32_t index, PClassInfo2* info) { return Describe(effect_, index, info); }
tresult YPluginFactory::getClassInfoUnicode(std::int32_t index, PClassInfoW* info) {
    return Describe(effect_, index, info);
}

tresult YPluginFactory::createInstance(const char* cid, const char* iid, void** object) {
    if (!object)
        return kInvalidArgument;
    *object = nullptr;
    if (!effect_.id.Matches(cid))
        return kNoInterface;
    FUnknown* effect = nullptr;
    try {
        effect = effect_.create();
    } catch (...) {
    }
    if (!effect)
        return kNoInterface;
    // A successful query adds the host's reference to the one from create, and release then drops
    // ours. After a failed query, release gives up the only reference.
    const tresult result = effect->queryInterface(iid, object);
    effect->release();
    return result;
}

}  // namespace Vst3
