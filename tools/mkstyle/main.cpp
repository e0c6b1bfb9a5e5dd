#include <array>
#include <cstdio>

#include "Pictures.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "io/YResourcePack.h"
#include "io/YStdFileStream.h"

// Draws the pictures of the standard style and packs them with its definition and fonts.

namespace {

// Every size that the settings offer, and those that desktops like: what is drawn for its size is sharp.
constexpr int kPercents[] = {80, 90, 100, 110, 120, 125, 130, 140, 150, 160, 170, 175, 180, 190, 200};

void SaveTGA(const YBitmap& picture, const YString& path) {
    const int width = picture.GetWidth(), height = picture.GetHeight();
    constexpr uint8_t kTrueColor = 2, kBits = 32, kTopDownWithAlpha = 0x28;
    std::array<uint8_t, 18> header = {0, 0, kTrueColor};
    const auto writeLength = [&](size_t at, int length) {
        header[at] = static_cast<uint8_t>(length);
        header[at + 1] = static_cast<uint8_t>(length >> 8);
    };
    writeLength(12, width);
    writeLength(14, height);
    header[16] = kBits;
    header[17] = kTopDownWithAlpha;
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    file.Write(header.data(), header.size());
    for (int y = 0; y < height; y++)
        file.Write(picture.GetRow(y), sizeof(YColor) * width);
    file.Close();
}

class Packer {
public:
    Packer(YXMLItem& definition, YString folder)
        : resources_(definition.GetOrAddSubItem(u"resources")), folder_(std::move(folder)) {
        YFile::CreatePath(folder_);
    }

    YXMLItem& AddFile(const YString& id, const YString& path, bool isCompressed) {
        YXMLItem& item = resources_.AddSubItem(u"resource");
        item.SetAttribute(u"id", id);
        item.SetAttribute(u"filename", YMakeRelativePath(path, u"/"));
        item.SetAttributeInt(u"compressed", isCompressed);
        return item;
    }

    YXMLItem& AddPicture(const Picture& picture, int percent) {
        const YString name = YString(picture.id);
        const YString id = percent == 100 ? name : YFormat(u"{0}@{1}", name, percent);
        Canvas canvas(picture.width, picture.height, percent / 100.0);
        picture.draw(canvas);
        const YString path = YCombinePath(folder_, id + u".tga");
        SaveTGA(canvas.Finish(), path);
        return AddFile(id, path, true);
    }

    void AddPictures(const std::vector<Picture>& pictures) {
        for (const Picture& picture : pictures)
            for (const int percent : kPercents)
                AddPicture(picture, percent);
    }

private:
    YXMLItem& resources_;
    YString folder_;
};

// The caption bars are written once and serve every element that may have one.
void ShareCaptions(YXMLItem& definition) {
    const std::unique_ptr<YXMLItem> captions = definition.Detach(definition.GetRequiredSubItem(u"captions"));
    for (const std::u16string_view name : {u"window", u"panel", u"control", u"edit", u"menu"})
        for (const auto& caption : captions->GetSubItems())
            if (YXMLItem& element = definition.GetRequiredSubItem(name); !element.HasSubItem(caption->GetName()))
                element.AddSubItem(std::make_unique<YXMLItem>(*caption));
}

void Make(const YString& definitionPath, const YString& fontFolder, const YString& notice, const YString& packagePath) {
    YXMLItem definition;
    definition.LoadFile(definitionPath);
    ShareCaptions(definition);
    Packer packer(definition, YCombinePath(YGetPathDirectory(packagePath), u"pictures"));
    packer.AddPictures(GetIcons());
    packer.AddPictures(GetElements());
    for (const Cursor& cursor : GetCursors()) {
        YXMLItem& item = packer.AddPicture(cursor.picture, 100);
        item.SetAttributeInt(u"hotx", cursor.hotSpot.x);
        item.SetAttributeInt(u"hoty", cursor.hotSpot.y);
    }
    packer.AddFile(u"fontregular", fontFolder + u"/Roboto-Regular.ttf", false);
    packer.AddFile(u"fontbold", fontFolder + u"/Roboto-Bold.ttf", false);
    packer.AddFile(u"notice", notice, false);  // copies of the fonts carry their licence

    YResourcePack pack;
    pack.Build(definition, u"/");
    YStdFileStream package(packagePath, YStdFileStream::Mode::Replace);
    pack.Save(package);
    package.Close();
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 5) {
        std::fputs("Usage: mkstyle DEFINITION.xml FONT-FOLDER NOTICE PACKAGE.yrf\n", stderr);
        return 2;
    }
    try {
        const auto path = [&](int index) { return YMakeAbsolutePath(YPathFromBytes(argv[index])); };
        Make(path(1), path(2), path(3), path(4));
        return 0;
    } catch (const YException& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
