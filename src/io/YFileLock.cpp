#include "io/YFileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "core/YException.h"
#include "io/YPath.h"

YFileLock::YFileLock(const YString& path)
    : descriptor_(open(YPathToBytes(path + u".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666)) {
    if (descriptor_ < 0)
        YRaise(YErrorCode::Open, u"File \"{0}\" could not be locked. {1}", path, YGetLastErrorText());
    while (flock(descriptor_, LOCK_EX) != 0 && errno == EINTR)
        continue;
}

YFileLock::~YFileLock() { close(descriptor_); }
