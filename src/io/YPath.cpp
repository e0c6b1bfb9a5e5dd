/*
 * Converts paths between the system's bytes and UTF-16 text, and joins, cuts and compares that
 * text without asking the disk, except for the current directory. YCombinePath is the centre:
 * absolute and relative paths are both built through it, and it resolves only the dots at the
 * start of the relative part. YPathFromBytes and YPathToBytes are a pair, in which a byte that
 * isn't UTF-8 travels as one lone low surrogate.
 */
#include "io/YPath.h"

#include <algorithm>
#include <filesystem>

#include "core/YUtf.h"

namespace {

constexpr char16_t kByteEscape = 0xDC00;  // plus the byte, which is 0x80 or more

bool IsEscapedByte(char16_t character) { return character >= 0xDC80 && character <= 0xDCFF; }
bool IsHighSurrogate(char16_t character) { return (character & 0xFC00) == 0xD800; }

bool IsText(std::string_view bytes) { return YUtf8FromUtf16(YUtf16FromUtf8(bytes)) == bytes; }

// How many bytes a character takes that starts with this one.
size_t CharacterLength(unsigned char first) { return first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4; }

// A name on our own disks may hold a backslash; in a path from elsewhere it separates folders.
bool IsNative(std::u16string_view path) { return path.starts_with(u'/'); }

// Empty for "/" and for a name without a folder. "/a" has its separator at 0, so at least one
// character is kept and the result is "/".
std::u16string_view CutLastName(std::u16string_view path) {
    const int separator = YFindLastSeparator(path);
    if (separator < 0 || path == u"/")
        return {};
    return path.substr(0, static_cast<size_t>(std::max(separator, 1)));
}

std::u16string_view FirstName(std::u16string_view path) { return path.substr(0, path.find(u'/')); }

}  // namespace

YString YMakeAbsolutePath(const YString& path) {
    if (path.IsEmpty())
        return path;
    YString absolute = path;
    if (!IsNative(path))
        absolute.ReplaceChar(u'\\', u"/");
    // The length check keeps the slash of "/" itself.
    while (absolute.GetLength() > 1 && absolute.View().ends_with(u'/'))
        absolute.Remove(absolute.GetLength() - 1, 1);
    const bool hasDrive = path.GetLength() > 1 && path[1] == u':';
    return IsNative(path) || hasDrive ? absolute : YCombinePath(YGetCurrentDirectory(), absolute);
}

YString YGetCurrentDirectory() {
    // With an error code, current_path doesn't throw when the system fails but returns an empty
    // path, which becomes the empty text.
    std::error_code failure;
    return YPathFromBytes(std::filesystem::current_path(failure).native());
}

YString YCombinePath(const YString& folder, std::u16string_view relative) {
    if (folder.IsEmpty())
        return YString(relative);
    if (relative.starts_with(u'/'))
        relative.remove_prefix(1);
    std::u16string_view base = folder;
    if (base.size() > 1 && base.ends_with(u'/'))
        base.remove_suffix(1);

    // "/a/b" with "../../c" goes to "/a" with "../c", then to "/" with "c", and gives "/c". A base
    // without a root can run empty: "a" with "../../b" leaves "../b".
    while (!base.empty()) {
        const std::u16string_view name = FirstName(relative);
        // A base that ends in ".." can't be shortened, as cutting "../.." would climb less instead
        // of more. The new ".." is appended then, which YMakeRelativePath needs to stack several.
        const bool leadsOut = name == u".." && YGetFileName(YString(base)) != u"..";
        if (name != u"." && !leadsOut)
            break;
        if (leadsOut && base != u"/")
            base = CutLastName(base);
        relative.remove_prefix(std::min(name.size() + 1, relative.size()));
    }
    YString path{base};
    if (!base.empty() && !relative.empty() && base != u"/")
        path.AppendChar(u'/');
    return path.Append(relative);
}

YString YGetPathDirectory(const YString& path) { return YString(CutLastName(path)); }

YStringList YSplitPath(const YString& path) {
    YStringList names = YSplit(path, u'/');
    if (IsNative(path))
        names.Insert(0, u"/");
    return names;
}

YString YMakeRelativePath(const YString& path, const YString& base) {
    const YStringList names = YSplitPath(path);
    const YStringList baseNames = YSplitPath(base);
    // From base "/a/d" to "/a/b/c" the shared names are "/" and "a"; "d" is left over and gives
    // one "..", so the result is "../b/c". Equal paths give the empty path.
    const auto [name, baseName] = std::mismatch(names.begin(), names.end(), baseNames.begin(), baseNames.end());
    if (name == names.begin())
        return path;
    YString relative;
    for (auto left = baseNames.end() - baseName; left > 0; left--)
        relative = YCombinePath(relative, u"..");
    for (auto next = name; next != names.end(); ++next)
        relative = YCombinePath(relative, *next);
    return relative;
}

YString YPathFromBytes(std::string_view bytes) {
    if (IsText(bytes))
        return YString(bytes);
    YString path;
    while (!bytes.empty()) {
        const auto first = static_cast<unsigned char>(bytes[0]);
        const std::string_view character = bytes.substr(0, CharacterLength(first));
        const bool isText = IsText(character);
        if (isText)
            path.Append(YUtf16FromUtf8(character));
        else
            path.AppendChar(kByteEscape + first);
        // After a bad byte only that byte is dropped, since the next one may start a good
        // character.
        bytes.remove_prefix(isText ? character.size() : 1);
    }
    return path;
}

std::string YPathToBytes(std::u16string_view path) {
    std::string bytes;
    size_t done = 0;
    for (size_t i = 0; i < path.size(); i++) {
        // Behind a high surrogate this is the second half of a real character, not a byte. The
        // test of i against done also keeps i - 1 from being used at the very start.
        if (!IsEscapedByte(path[i]) || (i > done && IsHighSurrogate(path[i - 1])))
            continue;
        bytes += YUtf8FromUtf16(path.substr(done, i - done));
        bytes += static_cast<char>(path[i] - kByteEscape);
        done = i + 1;
    }
    return bytes + YUtf8FromUtf16(path.substr(done));
}
