/*
 * Keeps one module object for the whole library and counts its users. The first
 * YEnsureModuleInstance creates and initializes it; the release that brings the count to 0 deletes
 * it, which runs the release actions. Creation and deletion hold moduleLock, while look-ups only
 * read the atomic pointer.
 */
#include "io/YModule.h"

#include <dlfcn.h>

#include <atomic>
#include <filesystem>
#include <optional>

#include "core/YTranslation.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"

namespace {

std::span<const std::byte> registeredPackage;

// Held while the module is made and while it ends: no thread that a release action waits for may take it.
std::mutex moduleLock;
int moduleUsers = 0;
std::atomic<YModule*> moduleInstance = nullptr;

// The pointer is cleared after the destructor has run, so release actions can still reach the
// module through YGetModuleInstance.
void DeleteModule() {
    delete moduleInstance.load();
    moduleInstance = nullptr;
}

YString FindOwnFile() {
    Dl_info library = {};
    // Any address inside this library will do; the system answers the file that it was loaded
    // from.
    dladdr(&registeredPackage, &library);
    const std::string_view name = library.dli_fname ? library.dli_fname : "";
    if (name.find('/') != std::string_view::npos)
        return YMakeAbsolutePath(YPathFromBytes(name));
    std::error_code failure;  // a program that was found along the search path knows only its name
    return YPathFromBytes(std::filesystem::read_symlink("/proc/self/exe", failure).native());
}

}  // namespace

YModule::~YModule() {
    const auto takeLast = [this]() -> std::optional<std::function<void()>> {
        // Held only while an action is taken out, not while it runs: an action may call AtRelease,
        // which needs the same lock.
        const std::lock_guard guard(releaseLock_);
        if (releaseActions_.IsEmpty())
            return {};
        return releaseActions_.RemoveAt(releaseActions_.GetCount() - 1);
    };
    while (const auto action = takeLast())
        YGuard("YModule::~YModule", *action);
    YInstallTranslations({});
}

void YModule::Initialize() {
    filePath_ = FindOwnFile();
    name_ = YRemoveFileExtension(filePath_);
    YGuard("YModule::Initialize", [&] {  // without pictures the plug-in still plays
        const YString packageFile = YChangeFileExtension(filePath_, u"yrf");
        if (!registeredPackage.empty())
            resources_.LoadFromMemory(registeredPackage);
        else if (YFile::Exists(packageFile))
            resources_.LoadFile(packageFile);
    });
}

intptr_t YModule::CallService(const char* name, void* value) {
    // A service may answer -1 itself, so the number alone doesn't prove that the service is
    // missing.
    const Service* service = services_.Find(YString(name));
    return service ? (*service)(value) : -1;
}

void YModule::AtRelease(std::function<void()> action) {
    const std::lock_guard guard(releaseLock_);
    releaseActions_.Add(std::move(action));
}

YString YModule::GetDataPath(const YString& name) {
    const YString path = YCombinePath(YFile::GetSystemPath(YSystemFolder::UserData), name);
    YGuard("YModule::GetDataPath", [&] { YFile::CreatePath(path); });  // who writes there hears of the failure
    return path;
}

YString YModule::LoadDocumentation(const YString& name) const {
    return YGuard("YModule::LoadDocumentation", YString(), [&] {
        const YString fileName = name + u".txt";
        const YString path = YCombinePath(YCombinePath(GetGlobalDataPath(), documentationFolder_), fileName);
        // Looked up anew at each call, so a file that the user adds counts without a restart.
        if (YFile::Exists(path))
            return YStdFileStream(path, YStdFileStream::Mode::Read).ReadAllAsText(true);
        return resources_.HasResource(fileName) ? resources_.GetResource(fileName).GetMemoryStream().ReadAllAsText(true)
                                                : YString();
    });
}

// Keeps only a view: the bytes must still be there when Initialize loads them.
void YRegisterResourcePackage(std::span<const std::byte> package) { registeredPackage = package; }

YModule& YEnsureModuleInstance(const YCreateModule& create) {
    const std::lock_guard guard(moduleLock);
    if (moduleUsers == 0) {
        // Set before Initialize, so that code called from there already finds the module. When a
        // module exists, create isn't called.
        moduleInstance = create().release();
        try {
            moduleInstance.load()->Initialize();
        } catch (...) {
            // The count is still 0 here, so the next call starts afresh.
            DeleteModule();
            throw;
        }
    }
    moduleUsers++;
    return *moduleInstance;
}

void YReleaseModuleInstance() {
    const std::lock_guard guard(moduleLock);
    // After two successful calls of YEnsureModuleInstance the first release goes from 2 to 1 and
    // the second deletes. A surplus call does nothing.
    if (moduleUsers > 0 && --moduleUsers == 0)
        DeleteModule();
}

bool YHasModuleInstance() { return moduleInstance != nullptr; }

YModule& YGetModuleInstance() {
    // Read once, so that the pointer that was tested is the one that is returned. It adds no user;
    // the caller must already be one.
    YModule* module = moduleInstance;
    if (!module)
        YRaise(YErrorCode::NotReady, u"The library has not been initialized.");
    return *module;
}
