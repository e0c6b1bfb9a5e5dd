#pragma once

#include <dlfcn.h>

namespace native {

// Calls of libraries that a desktop may lack. The plug-in must load there, too, so whoever derives from this opens the
// libraries when they are needed. They stay open.
struct OptionalCalls {
    bool isThere = true;  // all that were looked for

protected:
    template <class Function>
    void Find(void* library, const char* name, Function& function) {
        function = library ? reinterpret_cast<Function>(dlsym(library, name)) : nullptr;
        isThere &= function != nullptr;
    }
};

}  // namespace native
