#pragma once

#include <functional>
#include <mutex>

#include "core/YStringMap.h"
#include "io/YConsoleStream.h"
#include "io/YResourcePack.h"

// The library inside its process: where its files lie, what it brings along, and what must end with it.
class YModule : public YObject {
public:
    YModule() = default;
    ~YModule() override;
    YModule(const YModule&) = delete;
    YModule& operator=(const YModule&) = delete;

    // Finds the library's file and loads its resources: those that it was built with, else the package beside it.
    virtual void Initialize();

    const YString& GetFilePath() const { return filePath_; }
    const YString& GetModuleName() const { return name_; }  // of the file, without folder and type
    YResourcePack& GetResources() { return resources_; }

    YConsoleStream& GetConsole() { return console_; }

    // What libraries of the maker do for each other, by name: a service gets one value and answers a number.
    using Service = std::function<intptr_t(void* value)>;
    void AddService(const YString& name, Service service) { services_.Set(name, std::move(service)); }
    virtual intptr_t CallService(const char* name, void* value);  // -1 when there is none; runs in this library

    // Runs when the last plug-in has gone, the last action first. Threads end and shared tables empty themselves here.
    // An action may add another one, which runs next.
    void AtRelease(std::function<void()> action);  // any thread

    // Folders for what users keep; each is made when it is missing.
    YString GetModuleDataPath() const { return GetDataPath(name_); }     // of this product
    static YString GetGlobalDataPath() { return GetDataPath(u"Data"); }  // of all products of the maker
    static YString GetDataPath(const YString& name);

    // A help text: the user's file "<name>.txt" in the documentation folder of the global data, else the resource
    // "<name>.txt"; empty when there is neither.
    YString LoadDocumentation(const YString& name) const;
    void SetDocumentationFolder(const YString& name) { documentationFolder_ = name; }

private:
    YString filePath_;
    YString name_;
    YString documentationFolder_ = u"Doc";
    YResourcePack resources_;
    YConsoleStream console_;
    YStringMap<Service> services_;
    std::mutex releaseLock_;
    YList<std::function<void()>> releaseActions_;
};

// The package that the library was built with. It is registered before the first plug-in is made.
void YRegisterResourcePackage(std::span<const std::byte> package);

// The one module object is there as long as anybody needs it, whichever format the plug-ins have: every successful
// call of the first function is answered by one call of the second.
using YCreateModule = std::function<std::unique_ptr<YModule>()>;
YModule& YEnsureModuleInstance(const YCreateModule& create);
void YReleaseModuleInstance();
YModule& YGetModuleInstance();  // raises when there is none
bool YHasModuleInstance();
