/*
 * Describes installed fonts by name and style and finds them again. FreeType opens the first face
 * of each file just long enough to fill a descriptor, and the list is then sorted. Find walks it
 * from the front, so that order also decides which face stands in for a missing style.
 */
#include "graphics/YFontDescriptor.h"

#include "graphics/YFreeType.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"

void YFontDescriptor::SetFromFace(const FT_FaceRec_& face) {
    const YString family(face.family_name), styleName(face.style_name);
    bold = (face.style_flags & FT_STYLE_FLAG_BOLD) != 0;
    italic = (face.style_flags & FT_STYLE_FLAG_ITALIC) != 0;
    name = family;
    // "Book" is what some families call their regular face.
    for (std::u16string_view ordinary : {u"", u"regular", u"book", u"italic", u"bold"})
        if (YSameName(styleName, ordinary))
            return;
    name = family + u" " + styleName;
}

YFontList::YFontList(const YString& folder) {
    YStringList paths = YFile::GetFileList(folder, {.recursive = true});
    // Which of two like faces is found must not depend on the disk.
    paths.Sort([](const YString& a, const YString& b) { return a.View() < b.View(); });

    // These faces do not hold the library themselves, so this reference must outlast the last of
    // them.
    const auto library = YGetFreeType();
    for (const YString& path : paths) {
        FT_Face face = nullptr;
        // A file that FreeType cannot open is left out, and the others are still read.
        if (FT_New_Face(library.get(), YPathToBytes(path).c_str(), 0, &face) != 0)
            continue;
        YFontDescriptor descriptor{path};
        descriptor.SetFromFace(*face);
        FT_Done_Face(face);
        faces_.Add(std::move(descriptor));
    }
    faces_.Sort([](const YFontDescriptor& a, const YFontDescriptor& b) {
        const int order = YString::CompareNoCase(a.name, b.name);
        // Counts styles: 0 for plain, 1 for bold or italic, 2 for both.
        return order != 0 ? order < 0 : a.bold + a.italic < b.bold + b.italic;
    });
}

const YFontList& YFontList::System() {
    static std::unique_ptr<const YFontList> fonts;
    if (!fonts) {
        YGetModuleInstance().AtRelease([] { fonts.reset(); });
        fonts = std::make_unique<YFontList>(YFile::GetSystemPath(YSystemFolder::Fonts));
    }
    return *fonts;
}

const YFontDescriptor& YFontList::Find(const YString& name, bool bold, bool italic, bool acceptOtherStyle) const {
    const YFontDescriptor* other = nullptr;
    for (const YFontDescriptor& face : faces_) {
        if (!YSameName(face.name, name))
            continue;
        if (face.bold == bold && face.italic == italic)
            return face;
        // Keeps the first of this name: where only regular and bold exist, a wish for bold italic
        // gets regular.
        if (!other)
            other = &face;
    }
    if (!other)
        YRaise(u"Font {0} was not found in the system.", name);
    if (!acceptOtherStyle)
        YRaise(u"Font {0} was not found in the system with correct styles.", name);
    return *other;
}
