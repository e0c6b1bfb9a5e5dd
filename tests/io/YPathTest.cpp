/*
 * Checks the path functions with tables of inputs and results: joining, finding the folder, making
 * paths absolute or relative, and converting between file name bytes and text. Apart from the
 * current directory they work on the text alone, so the paths needn't exist.
 */
#include "io/YPath.h"

#include <gtest/gtest.h>

// Steps up stop at the root or the drive, so "/a" with "../../c" gives "/c", but a relative folder
// keeps those it can't resolve. A leading slash in the second path doesn't make it absolute.
TEST(Path, JoinsFoldersWithPathsInsideThem) {
    const struct {
        YString folder, relative, joined;
    } cases[] = {
        {u"/a/b", u"c", u"/a/b/c"},
        {u"/a/b/", u"c", u"/a/b/c"},
        {u"/", u"a", u"/a"},
        {u"/a/b", u"../c", u"/a/c"},
        {u"/a/b", u"../../c", u"/c"},
        {u"/a", u"../../c", u"/c"},
        {u"/a", u"/x", u"/a/x"},
        {u"/a", u"./x", u"/a/x"},
        {u"/a", u"", u"/a"},
        {u"", u"x", u"x"},
        {u"", u"/", u"/"},
        {u"/a", u"..", u"/"},
        {u"..", u"..", u"../.."},
        {u"a", u"../../b", u"../b"},
        {u"C:/a/b", u"../../c", u"C:/c"},
        {u"/docs", u"..x/y", u"/docs/..x/y"},
    };
    for (const auto& [folder, relative, joined] : cases)
        EXPECT_EQ(YCombinePath(folder, relative), joined) << folder << " + " << relative;
}

// A backslash separates folders only in a path with a drive; elsewhere it is part of a name.
TEST(Path, FindsTheFolderOfAPath) {
    const struct {
        YString path, folder;
    } cases[] = {{u"/a/b.txt", u"/a"}, {u"/a", u"/"},           {u"/", u""},        {u"b.txt", u""},
                 {u"C:/a/b", u"C:/a"}, {u"C:\\a\\b", u"C:\\a"}, {u"/a/b\\c", u"/a"}};
    for (const auto& [path, folder] : cases)
        EXPECT_EQ(YGetPathDirectory(path), folder) << path;
}

TEST(Path, MakesPathsAbsolute) {
    const struct {
        YString path, absolute;
    } cases[] = {{u"", u""},
                 {u"/", u"/"},
                 {u"/a/b/", u"/a/b"},
                 {u"/a\\b", u"/a\\b"},
                 {u"C:\\Data\\Presets\\", u"C:/Data/Presets"},
                 {u"a\\b", YCombinePath(YGetCurrentDirectory(), u"a/b")}};
    for (const auto& [path, absolute] : cases)
        EXPECT_EQ(YMakeAbsolutePath(path), absolute) << path;
    EXPECT_EQ(YGetCurrentDirectory()[0], u'/');
}

// Case matters, and a path on another drive comes back unchanged because no relative path leads
// there.
TEST(Path, MakesPathsRelative) {
    const struct {
        YString path, base, relative;
    } cases[] = {{u"/Data/Sub/File", u"/Data", u"Sub/File"},
                 {u"/Data/Other", u"/Data/Sub/Deep", u"../../Other"},
                 {u"/Data", u"/Data", u""},
                 {u"/data/x", u"/Data", u"../data/x"},
                 {u"/a", u"/", u"a"},
                 {u"D:/X", u"C:/Data", u"D:/X"}};
    for (const auto& [path, base, relative] : cases)
        EXPECT_EQ(YMakeRelativePath(path, base), relative) << path << " from " << base;
}

// Names on Linux are bytes and may be invalid UTF-8, yet must come back unchanged. One name holds
// a real U+FFFD before a bad byte, so putting U+FFFD for bad bytes couldn't be undone.
TEST(Path, KeepsNamesThatAreNoText) {
    for (const std::string name : {"plain", "Gr\xC3\xB6\xC3\x9F\x65", "Gr\xF6\xDF\x65", "\xC3", "a\xEF\xBF\xBD\xFF",
                                   "\xF0\x9F\x8E\xB5\xF0\x9F", "\xED\xB2\x80"})
        EXPECT_EQ(YPathToBytes(YPathFromBytes(name)), name);
    EXPECT_EQ(YPathFromBytes("Gr\xC3\xB6\xC3\x9F\x65"), u"Größe");
}
