#pragma once

#include "io/YModule.h"

// A library of the same maker, for as long as this object lives. It gets this library's memory functions and lock.
class YLoadedLibrary {
public:
    explicit YLoadedLibrary(const YString& path);  // raises when it can't be loaded
    ~YLoadedLibrary();
    YLoadedLibrary(const YLoadedLibrary&) = delete;
    YLoadedLibrary& operator=(const YLoadedLibrary&) = delete;

    void* GetProcAddress(const char* name) const;               // null when it exports nothing of that name
    intptr_t CallService(const char* name, void* value) const;  // asks the library's module; raises when there is none

private:
    void* handle_;
    YModule* module_ = nullptr;
};
