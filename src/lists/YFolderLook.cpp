/*
 * Finds the picture and the font that a folder brings along for its own display. FindFile lets
 * only regular files through, YLoadIcon reads a PNG and shrinks it, and a YException while loading
 * ends in null or an empty optional.
 */
#include "lists/YFolderLook.h"

#include <filesystem>

#include "core/YEnum.h"
#include "graphics/YBitmap.h"
#include "io/YPath.h"
#include "io/YXMLItem.h"

namespace {

// Devices would never end.
std::optional<YString> FindFile(const YString& folder, std::u16string_view name) {
    const YString path = YCombinePath(folder, name);
    std::error_code failure;
    // With the error code given, is_regular_file doesn't throw, and a path that can't be examined
    // counts as missing.
    return std::filesystem::is_regular_file(YPathToBytes(path), failure) ? std::optional(path) : std::nullopt;
}

void FitInto(YBitmap& picture, int size) {
    const int longer = std::max(picture.GetWidth(), picture.GetHeight());
    if (longer <= size)
        return;
    // At size 16 a picture of 64 by 32 becomes 16 by 8; one of 100 by 1 would get the height 0
    // without the lower limit.
    const auto reduce = [&](int length) { return std::max(1, length * size / longer); };
    picture.Resize(reduce(picture.GetWidth()), reduce(picture.GetHeight()));
}

}  // namespace

YString YGetShownName(YString name) {
    name.ReplaceChar(u'\n', u" ");
    return name;
}

std::shared_ptr<const YBitmap> YLoadFolderIcon(const YString& folder, int size) {
    const auto file = FindFile(folder, u".directoryicon");
    return file ? YLoadIcon(*file, size) : nullptr;
}

std::shared_ptr<const YBitmap> YLoadIcon(const YString& file, int size) {
    try {
        auto icon = std::make_shared<YBitmap>();
        icon->LoadPNGFile(file);
        FitInto(*icon, size);
        return icon;
    } catch (const YException&) {
        return nullptr;
    }
}

std::shared_ptr<const YBitmap> YFindFolderIcon(YString folder, int size) {
    // Begins with the folder itself; a picture that can't be read is passed over like a missing
    // one.
    for (; !folder.IsEmpty(); folder = YGetPathDirectory(folder))
        if (auto icon = YLoadFolderIcon(folder, size))
            return icon;
    return nullptr;
}

std::optional<YStdFont> YLoadFolderFont(const YString& folder) {
    const auto file = FindFile(folder, u".dirsettings");
    if (!file)
        return {};
    try {
        YXMLItem settings;
        settings.LoadFile(*file);
        const YString* font = settings.FindAttribute(u"font");
        return font ? std::optional(YEnumParse<YStdFont>(*font)) : std::nullopt;
    } catch (const YException&) {
        return {};
    }
}
