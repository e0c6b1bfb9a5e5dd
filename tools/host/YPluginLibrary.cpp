/*
 * Loads a plug-in's shared library, given directly or as a bundle directory, and keeps it loaded
 * for the object's lifetime; symbols found in it are invalid afterwards.
 */
#include "tools/host/YPluginLibrary.h"

#include <dlfcn.h>

#include "core/YException.h"

// A bundle holds the library under its own name.
static std::filesystem::path FindLibrary(std::filesystem::path path) {
    path = std::filesystem::absolute(path).lexically_normal();
    // A trailing slash leaves no file name, so it is cut off.
    if (!path.has_filename())
        path = path.parent_path();
    if (!std::filesystem::is_directory(path))
        return path;
    // Foo.vst3 becomes Foo.vst3/Contents/x86_64-linux/Foo.so.
    return path / "Contents" / "x86_64-linux" / path.filename().replace_extension(".so");
}

YPluginLibrary::YPluginLibrary(const std::filesystem::path& path)
    : handle_(dlopen(FindLibrary(path).c_str(), RTLD_NOW | RTLD_LOCAL)) {
    if (!handle_)
        throw YException(YFormat(u"The plug-in can't be loaded: {0}", std::string_view(dlerror())));
}

YPluginLibrary::~YPluginLibrary() { dlclose(handle_); }

void* YPluginLibrary::FindSymbol(const char* name) const { return dlsym(handle_, name); }
