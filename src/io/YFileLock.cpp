#include "io/YFileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "core/YException.h"
#include "io/YPath.h"

YFileLock::YFileLock(const YString& path) {
    const std::string name = YPathToBytes(path + u".lock");
    descriptor_ = open(name.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);  // network drives lock only what is writable
    if (descriptor_ < 0)  // writing may be refused, as where root has made the file
        descriptor_ = open(name.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0666);
    if (descriptor_ < 0)
        YRaise(YErrorCode::Open, u"File \"{0}\" could not be locked. {1}", path, YGetLastErrorText());
    while (flock(descriptor_, LOCK_EX) != 0 && errno == EINTR)
        continue;
}

YFileLock::~YFileLock() { close(descriptor_); }
