/*
 * Picks a reader by the file's extension, or tries all five in turn when the extension is foreign,
 * and takes over the result. A known extension binds: if its reader fails, the error goes to the
 * caller and no other format is tried.
 */
#include "core/YException.h"
#include "io/YAudioReaders.h"
#include "io/YStdFileStream.h"

namespace {

using Reader = YAudioSample (*)(YStream&);

Reader FindReader(const YString& path) {
    const YString extension = YGetFileExtension(path);
    if (YSameName(extension, u"mp3"))
        return YReadMPEG;
    if (YSameName(extension, u"flac"))
        return YReadFLAC;
    if (YSameName(extension, u"wav"))
        return YReadWAV;
    // Three letters cover both aif and aiff.
    if (YSameName(std::u16string_view(extension).substr(0, 3), u"aif"))
        return YReadAIFF;
    if (YSameName(extension, u"yaf"))
        return YReadYAF;
    return nullptr;
}

YAudioSample ReadFile(const YString& path, Reader reader) {
    YStdFileStream file(path, YStdFileStream::Mode::Read);
    return reader(file);
}

YAudioSample ReadUnknownFile(const YString& path) {
    for (Reader reader : {YReadWAV, YReadAIFF, YReadYAF, YReadFLAC, YReadMPEG}) {
        try {
            // Opens the file anew for each try, so every reader starts at the first byte.
            return ReadFile(path, reader);
        } catch (const YException&) {  // the next format, then
        }
    }
    YRaise(u"Unknown audio format {0}.", path);
}

}  // namespace

void YAudioSample::LoadFile(const YString& path) {
    const Reader reader = FindReader(path);
    YAudioSample loaded = reader ? ReadFile(path, reader) : ReadUnknownFile(path);
    if (loaded.GetLength() < 1)
        throw YException(u"Empty audio file.");
    // The assignment below replaces the name as well, so the owner's is carried over first.
    loaded.name = name;
    *this = std::move(loaded);
}
