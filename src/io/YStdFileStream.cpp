#include "io/YStdFileStream.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <climits>
#include <filesystem>

#include "core/YException.h"
#include "io/YPath.h"

namespace {

bool IsSameFile(int descriptor, const std::string& path) {
    struct stat open, named;
    return fstat(descriptor, &open) == 0 && stat(path.c_str(), &named) == 0 && open.st_dev == named.st_dev &&
           open.st_ino == named.st_ino;
}

// A link stays a link: what it leads to is replaced, or made when nothing is there yet. Empty when nobody can say where
// that is.
std::string FollowLinks(std::filesystem::path path) {
    constexpr int kMostLinks = 40;  // as for the system
    for (int i = 0; i < kMostLinks; i++) {
        std::error_code failure;
        const std::filesystem::path next = std::filesystem::read_symlink(path, failure);
        if (failure == std::errc::invalid_argument || failure == std::errc::no_such_file_or_directory)  // no link
            return path;
        if (failure)
            break;
        path = path.parent_path() / next;
    }
    return {};
}

bool IsPipe(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0 && S_ISFIFO(status.st_mode);
}

// A name beside the target. The system takes none that is longer than the longest name of a file.
std::string GetTemporaryPath(const std::string& target, int number) {
    const std::string ending = ".new" + std::to_string(number);
    const size_t longest = target.rfind('/') + 1 + NAME_MAX - ending.size();
    size_t length = std::min(target.size(), longest);
    while (length < target.size() && (target[length] & 0xC0) == 0x80)  // within a character
        length--;
    return target.substr(0, length) + ending;
}

}  // namespace

YStdFileStream::YStdFileStream(const YString& path, Mode mode) : path_(path), mode_(mode) {
    if (mode == Mode::Replace) {
        target_ = FollowLinks(YPathToBytes(path));
        OpenTemporary();
        return;
    }
    const std::string name = YPathToBytes(path);
    if (!IsPipe(name))  // opening one would wait for somebody to write into it
        file_.reset(std::fopen(name.c_str(), mode == Mode::Read ? "rbe" : "r+be"));
    if (!file_)
        YRaise(YErrorCode::Open, u"File \"{0}\" could not be opened. Make sure it exists.", path_);
}

YStdFileStream::~YStdFileStream() {
    if (file_ && !temporary_.empty())
        unlink(temporary_.c_str());
}

// The lock on the temporary file tells one that is being written from one that a crash left behind, which is used
// again. So no crash leaves more than one.
void YStdFileStream::OpenTemporary() {
    struct stat old;
    const bool replaces = stat(target_.c_str(), &old) == 0;
    if (target_.empty() || (replaces && !S_ISREG(old.st_mode)))
        RaiseNotCreated();
    for (int number = 0;;) {
        temporary_ = GetTemporaryPath(target_, number);
        const int descriptor = open(temporary_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0666);
        if (descriptor < 0)
            RaiseNotCreated();
        if (flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
            close(descriptor);
            number++;
            continue;
        }
        if (!IsSameFile(descriptor, temporary_)) {  // the one who had the lock has renamed it meanwhile
            close(descriptor);
            continue;
        }
        if (replaces)
            fchmod(descriptor, old.st_mode & 07777);
        file_.reset(fdopen(descriptor, "w+b"));
        if (ftruncate(descriptor, 0) != 0)
            RaiseNotCreated();
        return;
    }
}

void YStdFileStream::Close() {
    if (!file_)
        return;
    if (mode_ != Mode::Read && (std::fflush(file_.get()) != 0 || fsync(fileno(file_.get())) != 0))
        RaiseNotWritten();
    if (!temporary_.empty() && rename(temporary_.c_str(), target_.c_str()) != 0)
        RaiseNotCreated();
    temporary_.clear();
    file_.reset();
}

void YStdFileStream::Write(const void* data, size_t count) {
    if (std::fwrite(data, 1, count, GetFile()) < count)
        RaiseNotWritten();
}

size_t YStdFileStream::Read(void* buffer, size_t count) {
    const size_t found = std::fread(buffer, 1, count, GetFile());
    if (found < count && std::ferror(GetFile()))
        YRaise(YErrorCode::Data, u"Error reading from file \"{0}\".", path_);
    return found;
}

void YStdFileStream::Seek(int64_t offset, YSeekOrigin origin) {
    const int from = origin == YSeekOrigin::Start ? SEEK_SET : origin == YSeekOrigin::End ? SEEK_END : SEEK_CUR;
    if (fseeko(GetFile(), offset, from) != 0)
        YRaise(YErrorCode::Data, u"Could not perform file seek.");
}

int64_t YStdFileStream::GetPosition() { return ftello(GetFile()); }

int64_t YStdFileStream::GetSize() {
    if (mode_ != Mode::Read)
        Flush();
    struct stat file;
    return fstat(fileno(GetFile()), &file) == 0 ? file.st_size : 0;
}

void YStdFileStream::Flush() {
    if (std::fflush(GetFile()) != 0)
        RaiseNotWritten();
}

void YStdFileStream::Truncate() {
    const int64_t size = GetPosition();
    Flush();
    if (ftruncate(fileno(GetFile()), size) != 0)
        RaiseNotWritten();
}

std::FILE* YStdFileStream::GetFile() const {
    if (!file_)
        YRaise(YErrorCode::NotReady, u"File stream is not initialized.");
    return file_.get();
}

void YStdFileStream::RaiseNotCreated() const {
    YRaise(YErrorCode::Open,
           u"File \"{0}\" could not be created. Make sure there is no write-protected file already existing.", path_);
}

void YStdFileStream::RaiseNotWritten() const {
    YRaise(YErrorCode::Data, u"Error writing to file \"{0}\". Probably disk full.", path_);
}
