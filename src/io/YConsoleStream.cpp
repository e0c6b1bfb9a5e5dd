/*
 * Passes bytes to C's stdout and stdin and raises when writing falls short; reading returns a
 * smaller count instead.
 */
#include "io/YConsoleStream.h"

#include <cstdio>

#include "core/YException.h"

static void RaiseUnless(bool isWritten) {
    if (!isWritten)
        YRaise(YErrorCode::Data, u"Error writing to file \"{0}\". Probably disk full.", u"stdout");
}

void YConsoleStream::Write(const void* data, size_t count) {
    RaiseUnless(std::fwrite(data, 1, count, stdout) == count);
}

size_t YConsoleStream::Read(void* buffer, size_t count) { return std::fread(buffer, 1, count, stdin); }

// stdout may hold bytes back, so a failure to write what Write has accepted can show up only here.
void YConsoleStream::Flush() { RaiseUnless(std::fflush(stdout) == 0); }
