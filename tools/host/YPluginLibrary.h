#pragma once

#include <filesystem>

// A plug-in's shared library, loaded as hosts load it: with its symbols for itself, and never linked against.
class YPluginLibrary {
public:
    // Takes a library or a VST 3 bundle. Throws when it can't be loaded.
    explicit YPluginLibrary(const std::filesystem::path& path);
    YPluginLibrary(const YPluginLibrary&) = delete;
    YPluginLibrary& operator=(const YPluginLibrary&) = delete;
    ~YPluginLibrary();

    // Null when the library has no such function.
    template <class Function>
    Function Find(const char* name) const {
        return reinterpret_cast<Function>(FindSymbol(name));
    }

    void* Handle() const { return handle_; }

private:
    void* FindSymbol(const char* name) const;

    void* handle_;
};
