/*
 * Keeps a VST 3 library started for as long as the object lives: the constructor enters it and
 * takes its factory, the destructor leaves it again, and in between the first class is described
 * and made through that factory.
 */
#include "tools/host/YVst3Module.h"

#include "core/YException.h"

using namespace Vst3;

YVst3Module::YVst3Module(const std::filesystem::path& path) : library_(path) {
    const auto entry = library_.Find<ModuleEntryFunction>("ModuleEntry");
    const auto getFactory = library_.Find<GetPluginFactoryFunction>("GetPluginFactory");
    // ModuleExit is looked up here already, so that the destructor can call it without a check.
    if (!entry || !getFactory || !library_.Find<ModuleExitFunction>("ModuleExit"))
        throw YException(YFormat(u"{0} is no VST 3 plug-in.", path.string()));
    if (!entry(library_.Handle()))
        throw YException(YFormat(u"{0} refused to start.", path.string()));
    factory_ = YRef<IPluginFactory>::Adopt(getFactory());
}

YVst3Module::~YVst3Module() {
    // The factory's code lies in the library, so it is released before the exit. library_ is
    // declared first and so destroyed last.
    factory_ = {};
    library_.Find<ModuleExitFunction>("ModuleExit")();
}

PClassInfo YVst3Module::GetClassInfo() const {
    PClassInfo info{};
    if (!factory_ || factory_->getClassInfo(0, &info) != kResultOk)
        throw YException(u"The library has no VST 3 classes.");
    return info;
}

YRef<IComponent> YVst3Module::CreateEffect() const {
    void* component = nullptr;
    factory_->createInstance(GetClassInfo().cid, IComponent::iid.bytes, &component);
    if (!component)
        throw YException(u"The library made no VST 3 effect.");
    return YRef<IComponent>::Adopt(static_cast<IComponent*>(component));
}
