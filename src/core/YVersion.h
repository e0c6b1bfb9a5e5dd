#pragma once

// The program's version, which the build takes from CMakeLists.txt.
extern const char* const kVersionText;  // as people read it: "7.10"
extern const int kVersionNumber;        // as projects store it: (major << 16) + (minor << 8) + patch
