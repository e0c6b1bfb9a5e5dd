// See Embed.cmake.
__asm__(".section .rodata\n"
        ".balign 16\n"
        ".globl " NAME ", " NAME "_end\n"
        ".hidden " NAME ", " NAME "_end\n"
        NAME ": .incbin \"" FILE "\"\n"
        NAME "_end: .byte 0\n"
        ".text\n");
