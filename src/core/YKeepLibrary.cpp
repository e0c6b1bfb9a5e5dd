/*
 * Finds the library by this function's own address and reopens it with RTLD_NODELETE.
 */
#include "core/YKeepLibrary.h"

#include <dlfcn.h>

void YKeepLibraryLoaded() {
    Dl_info library;
    if (dladdr(reinterpret_cast<void*>(&YKeepLibraryLoaded), &library))
        dlopen(library.dli_fname, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}
