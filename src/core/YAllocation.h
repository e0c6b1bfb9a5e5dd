#pragma once

#include <cstddef>

// Memory that one library hands to another of the same maker goes through these functions. A host program may install
// its own before it creates a plug-in. What stays inside this library comes from the C++ library directly.
struct YAllocationFunctions {
    void* (*allocate)(size_t size);  // raises "Out of memory." in place of answering null, as does reallocate
    void (*release)(void* memory);   // raises for null
    void* (*reallocate)(void* memory, size_t size);  // null allocates; size 0 releases and answers null
    void (*reserved1)();                             // stored for the host, never called
    void (*reserved2)();
};

void YSetAllocationFunctions(const YAllocationFunctions& functions);
const YAllocationFunctions& YGetAllocationFunctions();
