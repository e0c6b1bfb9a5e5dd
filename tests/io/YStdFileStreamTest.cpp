/*
 * Tests file streams in their three modes and the console stream on real files. Replace writes
 * beside the old file and puts the new one in place on Close, so most tests look at what is in the
 * folder before and after that. Links, permissions, long names and pipes are covered because
 * replacing a file could lose or break them.
 */
#include "io/YStdFileStream.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "core/YException.h"
#include "io/YConsoleStream.h"
#include "io/YPath.h"
#include "support/TestFolder.h"

namespace {

// Close is what makes the new contents visible; a stream that is destroyed without it leaves the
// old file.
void Save(const std::string& path, std::string_view text) {
    YStdFileStream file(YPathFromBytes(path), YStdFileStream::Mode::Replace);
    file.Write(text.data(), text.size());
    file.Close();
}

}  // namespace

TEST(FileStream, TheOldFileStaysUntilTheNewOneIsClosed) {
    const TestFolder folder;
    const std::string path = folder / "a.xml";
    Save(path, "old");
    {
        YStdFileStream abandoned(YPathFromBytes(path), YStdFileStream::Mode::Replace);
        abandoned.Write("half of a", 9);
        // Even flushed data must not show under the real name before Close.
        abandoned.Flush();
        EXPECT_EQ(folder.ReadFile("a.xml"), "old");
    }
    EXPECT_EQ(folder.ReadFile("a.xml"), "old");
    Save(path, "new");
    EXPECT_EQ(folder.ReadFile("a.xml"), "new");
    // Neither the abandoned stream nor the closed one may leave a temporary file behind.
    EXPECT_EQ(folder.CountFiles(), 1);
}

TEST(FileStream, ChangesAFileInPlace) {
    const TestFolder folder;
    Save(folder / "a", "one two");
    // A second name for the same file shows that it is changed in place; a replaced file would
    // leave the old text under this name.
    std::filesystem::create_hard_link(folder / "a", folder / "same");
    YStdFileStream file(YPathFromBytes(folder / "a"), YStdFileStream::Mode::Change);
    file.Write("O", 1);
    char next;
    // Reading and writing share one position: O goes to 0, "n" is read at 1 and E goes to 2.
    EXPECT_EQ(file.Read(&next, 1), 1u);
    file.Write("E", 1);
    file.Seek(0, YSeekOrigin::End);
    file.Write("!!", 2);
    EXPECT_EQ(file.GetSize(), 9);
    // "OnE two!!" has nine bytes, so cutting at 8 removes the last mark.
    file.Seek(8);
    file.Truncate();
    file.Close();
    EXPECT_EQ(folder.ReadFile("same"), "OnE two!");
    // Change needs an existing file and doesn't create one.
    EXPECT_THROW(YStdFileStream(YPathFromBytes(folder / "none"), YStdFileStream::Mode::Change), YException);
}

TEST(ConsoleStream, ReadsAndWritesWhatTheProgramWasGiven) {
    const TestFolder folder;
    folder.WriteFile("input", "one\r\ntwo");
    // Keeps the real standard input, so that it can be put back at the end for the tests that
    // follow.
    const int input = dup(STDIN_FILENO);
    ASSERT_TRUE(std::freopen((folder / "input").c_str(), "r", stdin));
    testing::internal::CaptureStdout();
    YString first, second;
    {
        YConsoleStream console;
        console.ReadStringLine(first);
        console.ReadStringLine(second);
        console.WriteLine(u"é");
        console.Flush();
    }
    // Destroying the first console must not close the standard output of the program.
    YConsoleStream().WriteLine(u"still open");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "\xC3\xA9\nstill open\n");
    EXPECT_EQ(first + second, u"onetwo");
    dup2(input, STDIN_FILENO);
    close(input);
    // Reading to the end has set the end-of-file flag of stdin, which dup2 doesn't clear.
    std::clearerr(stdin);
}

TEST(FileStream, ReplacingKeepsLinksAndPermissions) {
    const TestFolder folder;
    Save(folder / "real", "old");
    // Only the owner may read this file, and the file that takes its place must not be open to
    // others.
    chmod((folder / "real").c_str(), 0600);
    std::filesystem::create_symlink("real", folder / "link");
    Save(folder / "link", "new");
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
    EXPECT_EQ(folder.ReadFile("real"), "new");
    struct stat file;
    stat((folder / "real").c_str(), &file);
    EXPECT_EQ(file.st_mode & 0777, 0600u);
}

TEST(FileStream, ReplacingALinkMakesTheFileWhereItLeads) {
    namespace fs = std::filesystem;
    const TestFolder folder;
    fs::create_directories(folder / "home/settings");
    // A relative link counts from its own folder, so this one leads to home/next and from there to
    // disk/file.
    fs::create_symlink("../next", folder / "home/settings/link");
    fs::create_symlink(folder / "disk/file", folder / "home/next");
    // A missing target folder is an error. The link must not be replaced by a plain file instead,
    // which the check at the end confirms.
    EXPECT_THROW(Save(folder / "home/settings/link", "new"), YException) << "the disk isn't there";
    fs::create_directory(folder / "disk");
    Save(folder / "home/settings/link", "new");
    EXPECT_EQ(folder.ReadFile("disk/file"), "new");
    fs::create_symlink("circle", folder / "circle");
    EXPECT_THROW(Save(folder / "circle", "new"), YException);
    for (const char* link : {"home/settings/link", "home/next", "circle"})
        EXPECT_TRUE(fs::is_symlink(folder / link)) << link;
}

TEST(FileStream, TakesTheLongestNameOfTheSystem) {
    const TestFolder folder;
    // The usual limit is 255 bytes, not characters. A temporary name made by adding to a name this
    // long wouldn't fit, and shortening it could cut through a character of two or three bytes.
    for (const std::string& name : {std::string(255, 'a'), std::string(251, 'b'), "\xC3\xB6" + std::string(253, 'c'),
                                    std::string(249, 'd') + "\xE2\x82\xAC\xE2\x82\xAC"}) {
        Save(folder / name, name);
        EXPECT_EQ(folder.ReadFile(name), name);
    }
    EXPECT_EQ(folder.CountFiles(), 4);
}

TEST(FileStream, APipeIsNoFile) {
    const TestFolder folder;
    mkfifo((folder / "pipe").c_str(), 0600);
    std::filesystem::create_symlink("pipe", folder / "link");
    // Opening a pipe for reading normally waits for a writer, so the test would hang if the stream
    // didn't refuse it.
    EXPECT_THROW(YStdFileStream(YPathFromBytes(folder / "pipe"), YStdFileStream::Mode::Read), YException);
    for (const char* name : {"pipe", "link"})
        EXPECT_THROW(Save(folder / name, "new"), YException) << name;
    EXPECT_TRUE(std::filesystem::is_fifo(folder / "pipe"));
    EXPECT_EQ(folder.CountFiles(), 2);
    // A device can be read although it is no regular file either.
    YStdFileStream device(u"/dev/zero", YStdFileStream::Mode::Read);
    char zero = 1;
    EXPECT_EQ(device.Read(&zero, 1), 1u);
}

TEST(FileStream, ReadsSeeksAndMeasures) {
    const TestFolder folder;
    Save(folder / "a", "one\ntwo\n");
    YStdFileStream file(YPathFromBytes(folder / "a"), YStdFileStream::Mode::Read);
    EXPECT_EQ(file.ReadRequiredLine(), u"one");
    EXPECT_EQ(file.GetPosition(), 4);
    EXPECT_EQ(file.GetSize(), 8);
    // Two bytes before the end of eight is position 6, so only "o" and the line break are left,
    // although ten bytes are asked for.
    file.Seek(-2, YSeekOrigin::End);
    char rest[10];
    EXPECT_EQ(file.Read(rest, 10), 2u);
    EXPECT_TRUE(file.IsEndOfStream());
    file.Close();
    EXPECT_THROW(file.GetSize(), YException);
}

TEST(FileStream, SaysWhichFileCannotBeUsed) {
    const TestFolder folder;
    const YString missing = YPathFromBytes(folder / "none/a");
    for (const auto mode : {YStdFileStream::Mode::Read, YStdFileStream::Mode::Replace}) {
        try {
            // Both modes must fail in the constructor, so Replace doesn't wait until Close to
            // report a missing folder.
            YStdFileStream file(missing, mode);
            ADD_FAILURE();
        } catch (const YException& failure) {
            EXPECT_EQ(failure.GetCode(), YErrorCode::Open);
            EXPECT_GE(failure.GetMessage().FindNoCase(missing), 0) << failure.GetMessage();
        }
    }
    EXPECT_THROW(YStdFileStream(YPathFromBytes(folder / ""), YStdFileStream::Mode::Replace), YException);
}
