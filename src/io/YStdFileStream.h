#pragma once

#include <cstdio>
#include <memory>

#include "io/YStream.h"

// A file on disk. Opened for replacing, it fills a temporary file beside the old one, which Close() puts in the old
// one's place. Until then, and whenever something fails, the old file stays as it is. Opened for changing, the file
// itself is written to, from its start on.
class YStdFileStream : public YStream {
public:
    enum class Mode { Read, Replace, Change };

    YStdFileStream(const YString& path, Mode mode);
    ~YStdFileStream() override;  // without Close(), what was to replace a file is dropped

    void Close();  // reports what could not be written

    void Write(const void* data, size_t count) override;
    size_t Read(void* buffer, size_t count) override;
    void Seek(int64_t offset, YSeekOrigin origin = YSeekOrigin::Start) override;
    int64_t GetPosition() override;
    int64_t GetSize() override;
    bool IsEndOfStream() override { return GetPosition() >= GetSize(); }
    void Flush() override;
    void Truncate() override;
    bool IsOpen() override { return file_ != nullptr; }

private:
    struct CloseFile {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };

    void OpenTemporary();
    std::FILE* GetFile() const;  // raises when closed
    [[noreturn]] void RaiseNotCreated() const;
    [[noreturn]] void RaiseNotWritten() const;

    YString path_;
    Mode mode_;
    std::string target_;     // the file to replace, behind any link
    std::string temporary_;  // empty unless replacing
    std::unique_ptr<std::FILE, CloseFile> file_;
};
