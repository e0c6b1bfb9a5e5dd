/*
 * Loads a library, hands it this side's memory functions and lock if it exports
 * YLibraryDLLInitialize, and keeps the module it answers for CallService.
 */
#include "io/YLoadedLibrary.h"

#include <dlfcn.h>

#include "core/YKeepLibrary.h"
#include "io/YLibraryHostRecord.h"
#include "io/YPath.h"

// RTLD_NOW resolves all functions at once, so a missing one fails here and not at some later call.
YLoadedLibrary::YLoadedLibrary(const YString& path) : handle_(dlopen(YPathToBytes(path).c_str(), RTLD_NOW)) {
    if (!handle_)
        YRaise(YErrorCode::Open, u"Dynamic link library has not been loaded.");
    YKeepLibraryLoaded();  // the other one goes on using what it is handed
    const YLibraryHostRecord record{&YGetAllocationFunctions(), &YGetLibraryLock(), path.View().data(),
                                    path.View().size()};
    const auto initialize =
        reinterpret_cast<YModule* (*)(const YLibraryHostRecord*)>(GetProcAddress("YLibraryDLLInitialize"));
    // A library without this function still loads; GetProcAddress works, and only CallService
    // raises.
    if (initialize)
        module_ = initialize(&record);
}

YLoadedLibrary::~YLoadedLibrary() { dlclose(handle_); }

void* YLoadedLibrary::GetProcAddress(const char* name) const { return dlsym(handle_, name); }

intptr_t YLoadedLibrary::CallService(const char* name, void* value) const {
    if (!module_)
        YRaise(u"The library does not support Arvenlab service access.");
    return module_->CallService(name, value);
}
