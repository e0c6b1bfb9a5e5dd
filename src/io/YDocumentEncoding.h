#pragma once

#include "core/YString.h"

// Documents are read and written as UTF-8; here is where those in other encodings are converted.

bool YIsUnicode(std::u16string_view encoding);  // UTF-8 and UTF-16, which a document shows by its first bytes
std::string YDecodeDocument(std::string_view bytes, const YString& encoding);
std::string YEncodeDocument(std::string utf8, const YString& encoding);

// A whole document as UTF-8 up to the declaration of another encoding: takes the byte order mark away.
std::string YDecodeDocumentStart(std::string bytes);
