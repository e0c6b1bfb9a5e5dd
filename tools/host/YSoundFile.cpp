#include "tools/host/YSoundFile.h"

#include <fcntl.h>
#include <unistd.h>

#include "core/YException.h"

namespace {

// Who writes WAV into a pipe can't go back to tell the length. Some programs leave a header by which the file ends
// where its samples begin.
void SkipWrongLength(SndfileHandle& file, const std::string& path) {
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    SndfileHandle(descriptor, false);  // reads the header
    sf_count_t start = lseek(descriptor, 0, SEEK_CUR);
    std::uint32_t told = 0;
    const bool endsThere = pread(descriptor, &told, sizeof told, 4) == sizeof told && told + 8 <= start;
    close(descriptor);
    if (!endsThere)
        return;
    const int format = SF_FORMAT_RAW | SF_ENDIAN_LITTLE | (file.format() & SF_FORMAT_SUBMASK);
    file = SndfileHandle(path, SFM_READ, format, file.channels(), file.samplerate());
    file.command(SFC_SET_RAW_START_OFFSET, &start, sizeof start);
    file.seek(0, SEEK_SET);  // or it goes on with the header
}

}  // namespace

YSoundFile::YSoundFile(const std::filesystem::path& path) : path_(path.string()), file_(path_) {
    if (!file_.rawHandle())
        throw YException(YFormat(u"{0} can't be read: {1}", path_, std::string_view(file_.strError())));
    if (const int type = file_.format() & SF_FORMAT_TYPEMASK;
        file_.frames() == 0 && (type == SF_FORMAT_WAV || type == SF_FORMAT_WAVEX))
        SkipWrongLength(file_, path_);
}

std::span<const float> YSoundFile::Read(int frames) {
    samples_.resize(static_cast<std::size_t>(frames) * file_.channels());
    const std::span<const float> read(samples_.data(), file_.readf(samples_.data(), frames) * file_.channels());
    hasSound_ = hasSound_ || !read.empty();
    if (!hasSound_)
        throw YException(YFormat(u"There is no sound in {0}.", path_));
    return read;
}
