#pragma once

#include "core/YException.h"

// Refuses the contents of a file; the reason is a sentence of its own.
[[noreturn]] inline void YRaiseInvalidFile(const YString& reason) {
    throw YException(YTranslate(u"Invalid file contents. ") + YTranslate(reason), YErrorCode::Data);
}
