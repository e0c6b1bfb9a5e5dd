/*
 * Holds the one table of allocation functions in use; the defaults wrap malloc, realloc and free
 * and raise on failure.
 */
#include "core/YAllocation.h"

#include <cstdlib>

#include "core/YException.h"

namespace {

void* CheckMemory(void* memory) {
    if (!memory)
        YRaise(u"Out of memory.");
    return memory;
}

void* Allocate(size_t size) { return CheckMemory(std::malloc(size)); }

void Release(void* memory) {
    if (!memory)
        throw YException(u"NULL cannot be released.");
    std::free(memory);
}

// Null memory and size 0 go through the installed table, so a host's own functions serve them.
void* Reallocate(void* memory, size_t size) {
    if (size > 0)
        return memory ? CheckMemory(std::realloc(memory, size)) : YGetAllocationFunctions().allocate(size);
    if (memory)
        YGetAllocationFunctions().release(memory);
    return nullptr;
}

void DoNothing() {}

// constinit makes the table ready before constructors of global objects run.
constinit YAllocationFunctions current{Allocate, Release, Reallocate, DoNothing, DoNothing};

}  // namespace

void YSetAllocationFunctions(const YAllocationFunctions& functions) { current = functions; }

const YAllocationFunctions& YGetAllocationFunctions() { return current; }
