#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H

#include <memory>

// The library that reads font files, one for the process. Every open face holds it, so it goes with the last of them.
std::shared_ptr<FT_LibraryRec_> YGetFreeType();
