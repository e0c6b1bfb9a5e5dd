/*
 * Makes the library's module and sets its documentation folder before YModule::Initialize runs.
 */
#include "adapter/Module.h"

void Module::Initialize() {
    SetDocumentationFolder(u"DocEffects");
    YModule::Initialize();
}

std::unique_ptr<YModule> CreateModuleInstance() { return std::make_unique<Module>(); }
