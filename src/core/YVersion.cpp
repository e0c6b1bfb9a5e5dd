/*
 * Turns two macros of the build into constants that are initialized at compile time.
 */
#include "core/YVersion.h"

constinit const char* const kVersionText = VERSION_TEXT;
constinit const int kVersionNumber = VERSION_NUMBER;
