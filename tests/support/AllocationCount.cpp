#include "support/AllocationCount.h"

#include <cstddef>

static thread_local long count = 0;

long AllocationCount() { return count; }

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)

// Both sanitizers bring it; not every compiler has the header for it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, std::size_t),
                                                         void (*)(const volatile void*));

static const int installed = __sanitizer_install_malloc_and_free_hooks(
    [](const volatile void*, std::size_t) { count++; }, [](const volatile void*) {});

#else

// The program's own functions come before those of the C library, also for libraries that are loaded later.
extern "C" {
void* __libc_malloc(std::size_t size);
void* __libc_calloc(std::size_t number, std::size_t size);
void* __libc_realloc(void* block, std::size_t size);
void* __libc_memalign(std::size_t alignment, std::size_t size);

void* malloc(std::size_t size) { return count++, __libc_malloc(size); }
void* calloc(std::size_t number, std::size_t size) { return count++, __libc_calloc(number, size); }
void* realloc(void* block, std::size_t size) { return count++, __libc_realloc(block, size); }
void* aligned_alloc(std::size_t alignment, std::size_t size) { return count++, __libc_memalign(alignment, size); }
int posix_memalign(void** block, std::size_t alignment, std::size_t size) {
    *block = (count++, __libc_memalign(alignment, size));
    return *block ? 0 : 12;  // ENOMEM
}
}

#endif
