/*
 * Picks the backend by an exact match: "memory" gives MemoryBackend, while an unset variable or
 * any other text gives X11Backend.
 */
#include "platform/window/Backend.h"

#include <cstdlib>
#include <string_view>

#include "platform/window/MemoryBackend.h"
#include "platform/window/X11Backend.h"

namespace native {

std::unique_ptr<Backend> OpenBackend() {
    const char* wanted = std::getenv("QUELLFORM_WINDOWS");
    if (wanted && std::string_view(wanted) == "memory")
        return std::make_unique<MemoryBackend>();
    return std::make_unique<X11Backend>();
}

}  // namespace native
