/*
 * Finds the desktop's picture for a file by going from the ending of its name to a type, from the
 * type to icon names, and from these to a png in the folder of a theme. The tables are read once,
 * at the first request, and live until the module is released. Pictures are kept by size and type.
 * Nothing here takes a lock, so the calls have to come from one thread.
 */
#include "lists/YFileIcons.h"

#include <map>
#include <tuple>

#include "core/YStringMap.h"
#include "graphics/YBitmap.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "lists/YFolderLook.h"

namespace {

using Names = YStringMap<YString>;

constexpr int64_t kLargestIcon = 4096;  // pixels

// The first value stays. As the user's data folder is read before the system's, his own entries
// win.
void SetNew(Names& names, const YString& name, const YString& value) {
    if (!names.Find(name))
        names.Set(name, value);
}

// What can't be read counts as missing.
template <class Use>
void ReadLines(const YString& file, char16_t separator, Use use) {
    if (YFile::Exists(file))
        YGuard("YFindFileIcon", [&] {
            YStdFileStream stream(file, YStdFileStream::Mode::Read);
            for (YString line; stream.ReadStringLine(line);)
                use(YSplit(line, separator));
        });
}

// The desktop keeps all of this in small text files: the ending of a name tells the type of a file, the type tells
// names for its icon, and themes say in which folders the pictures lie.
class DesktopIcons {
public:
    DesktopIcons() {
        for (const YString& data : data_) {
            ReadLines(data + u"/mime/globs2", u':', [&](const YStringList& parts) {  // 50:text/plain:*.txt
                // The example puts "txt" with the value "text/plain" into types_. Patterns that
                // don't start with "*.", such as a whole file name, are passed over, and so are
                // lines with more than three parts.
                if (parts.GetCount() == 3 && parts[2].View().starts_with(u"*."))
                    SetNew(types_, parts[2].Mid(2, parts[2].GetLength()), parts[1]);
            });
            ReadLines(data + u"/mime/generic-icons", u':', [&](const YStringList& parts) {
                if (parts.GetCount() == 2)
                    SetNew(genericNames_, parts[0], parts[1]);
            });
        }
        for (const std::u16string_view theme : {u"default", u"Adwaita", u"hicolor"})
            AddTheme(YString(theme));
    }

    std::shared_ptr<const YBitmap> Find(const YString& fileName, int size) {
        const YString type = FindType(fileName);
        auto& known = icons_[size];
        // A null picture is stored too, so a type without an icon isn't searched for on the disk
        // again.
        if (!known.Find(type))
            known.Set(type, Load(type, size));
        return *known.Find(type);
    }

private:
    struct Folder {
        YString path;
        int theme;  // the first one counts most
        int size = 0;
        bool isOfFiles = false;
    };

    // Adds a theme and then, depth first, those it inherits, each with a higher number and so a
    // lower rank. A name that is already known returns at once, which also ends the recursion when
    // themes inherit each other.
    void AddTheme(const YString& name) {
        if (std::ranges::find(themes_, name) != themes_.end())
            return;
        themes_.Add(name);
        const int theme = themes_.GetCount();
        YStringList parents;
        for (const YString& data : data_) {
            const YString root = data + u"/icons/" + name;
            // Keys fill the last entry, so there has to be one of this theme before the first
            // section is read. Each section then adds its own: "[48x48/mimetypes]" becomes that
            // folder below the root.
            folders_.push_back({root, theme});
            ReadLines(root + u"/index.theme", u'=', [&](const YStringList& parts) {
                const YString key = parts.IsEmpty() ? YString() : parts[0].TrimmedCopy();
                if (key.View().starts_with(u'['))
                    folders_.push_back({YCombinePath(root, key.Mid(1, key.GetLength() - 2)), theme});
                else if (parts.GetCount() == 2 && key == u"Inherits" && parents.IsEmpty())
                    parents = YSplit(parts[1], u',');
                else if (parts.GetCount() == 2 && key == u"Size")
                    folders_.back().size = static_cast<int>(std::clamp<int64_t>(parts[1].ToInt64(), 0, kLargestIcon));
                else if (parts.GetCount() == 2 && key == u"Context")
                    folders_.back().isOfFiles = YSameName(parts[1].TrimmedCopy(), u"MimeTypes");
            });
        }
        // Only now is the context of each section known. This drops the root entry and sections
        // that aren't folders of file types.
        std::erase_if(folders_, [](const Folder& folder) { return !folder.isOfFiles; });
        for (const YString& parent : parents)
            AddTheme(parent.TrimmedCopy());
    }

    // "a.tar.gz" is a file of the type "tar.gz", if there is one.
    YString FindType(const YString& fileName) const {
        // Going from left to right tries the longest ending first, "tar.gz" before "gz". The
        // search starts at 1, so the leading dot of a hidden file begins no ending.
        for (int dot = fileName.FindChar(u'.', 1); dot >= 0; dot = fileName.FindChar(u'.', dot + 1))
            if (const YString* type = types_.Find(fileName.View().substr(static_cast<size_t>(dot) + 1)))
                return *type;
        return u"application/octet-stream";
    }

    // For "text/plain" the names are "text-plain", then the generic name from the table, then
    // "text-x-generic". Each is sought in all themes before the next, so the exact name in the
    // last theme beats a generic one in the first.
    std::shared_ptr<const YBitmap> Load(const YString& type, int size) const {
        YString ownName = type;
        ownName.ReplaceChar(u'/', u"-");
        const YString* genericName = genericNames_.Find(type);
        const YString kind = type.Mid(0, type.FindChar(u'/')) + u"-x-generic";
        for (const YString& name : {ownName, genericName ? *genericName : kind, kind}) {
            const YString file = FindPicture(name + u".png", size);
            if (!file.IsEmpty())
                return YLoadIcon(file, size);
        }
        return nullptr;
    }

    // From the first theme that has it: the next larger one, else the largest.
    YString FindPicture(const YString& name, int size) const {
        // Tuples compare from the left, and false comes before true. For 32 pixels and the sizes
        // 16, 48 and 256 in one theme, 48 wins with (false, 16) over 256 with (false, 224) and 16
        // with (true, 16). With only 16 and 24 it is 24, by (true, 8).
        const auto rank = [=](const Folder& folder) {
            return std::tuple(folder.theme, folder.size < size, std::abs(folder.size - size));
        };
        const Folder* best = nullptr;
        // The rank is compared first, so the disk is asked only about folders that would beat the
        // best one so far.
        for (const Folder& folder : folders_)
            if ((!best || rank(folder) < rank(*best)) && YFile::Exists(YCombinePath(folder.path, name)))
                best = &folder;
        return best ? YCombinePath(best->path, name) : YString();
    }

    const YString data_[2] = {YGetPathDirectory(YFile::GetSystemPath(YSystemFolder::UserStartMenu)),
                              YGetPathDirectory(YFile::GetSystemPath(YSystemFolder::StartMenu))};
    Names types_;         // by the ending of the name
    Names genericNames_;  // of icons, by type
    YStringList themes_;
    std::vector<Folder> folders_;
    std::map<int, YStringMap<std::shared_ptr<const YBitmap>>> icons_;  // by size and type
};

}  // namespace

std::shared_ptr<const YBitmap> YFindFileIcon(const YString& fileName, int size) {
    static std::unique_ptr<DesktopIcons> icons;
    if (!YHasModuleInstance())
        return nullptr;
    if (!icons) {
        // Registered anew whenever the tables are built; after the release the pointer is null,
        // and a later module starts afresh.
        YGetModuleInstance().AtRelease([] { icons.reset(); });
        icons = std::make_unique<DesktopIcons>();
    }
    return icons->Find(fileName, size);
}
