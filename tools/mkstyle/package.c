// The style package as a constant of the library.
__asm__(
    ".section .rodata\n"
    ".balign 16\n"
    ".globl quellform_style_package\n"
    ".hidden quellform_style_package\n"
    "quellform_style_package:\n"
    ".incbin \"" PACKAGE
    "\"\n"
    ".globl quellform_style_package_end\n"
    ".hidden quellform_style_package_end\n"
    "quellform_style_package_end:\n"
    ".byte 0\n"
    ".text\n");
