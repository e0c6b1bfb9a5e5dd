#include "io/YModule.h"

asm(".pushsection .rodata\n"
    ".balign 16\n"
    "packageStart: .incbin \"" QUELLFORM_PACKAGE
    "\"\n"
    "packageEnd: .byte 0\n"
    ".popsection");

extern const std::byte packageStart[] asm("packageStart");
extern const std::byte packageEnd[] asm("packageEnd");

// Before any plug-in can be made: when the library is loaded.
[[maybe_unused]] const bool isRegistered = (YRegisterResourcePackage({packageStart, packageEnd}), true);
