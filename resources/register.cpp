#include "io/YModule.h"

extern "C" const std::byte resource_package[], resource_package_end[];

// Before any plug-in can be made: when the library is loaded.
[[maybe_unused]] const bool isRegistered = (YRegisterResourcePackage({resource_package, resource_package_end}), true);
