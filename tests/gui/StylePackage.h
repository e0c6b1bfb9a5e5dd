/*
 * Provides the style tests with packages made in memory and with controls that paint themselves
 * into a bitmap. StylePackage completes a definition, writes the pictures it asks for into a
 * temporary folder and packs everything into bytes, which LoadInto gives to a style. StyledWindow
 * passes a pointer to that style to its root control, so the style should be declared before it.
 * Controls added to the window then take their sizes and their looks from the style.
 */
#pragma once

#include <functional>
#include <map>

#include "controls/YControlContent.h"
#include "io/YMemoryStream.h"
#include "io/YResourcePack.h"
#include "style/YDrawerUsingStyle.h"
#include "style/YTexturedStyle.h"
#include "support/TestFolder.h"

// Builds packages from KnownStyle.xml, with grey pictures of the right sizes. A test may change the definition first.
class StylePackage {
public:
    explicit StylePackage(const std::function<void(YXMLItem&)>& change = {}) {
        definition_.LoadFile(YString(QUELLFORM_SOURCES "/tests/gui/KnownStyle.xml"));
        ShareCaptions();
        AddPictures(definition_);
        for (int i = 0; i < YEnumCount<YStdIcon>; i++)
            AddPicture("icon" + YEnumName(static_cast<YStdIcon>(i)).ToUtf8(), 16, 16);
        for (int i = 0; i < YEnumCount<YStdCursor>; i++)
            AddPicture("cursor" + YEnumName(static_cast<YStdCursor>(i)).ToUtf8(), 32, 32);
        AddFile("fontregular", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
        AddFile("fontbold", "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf");
        // Runs after the resources were entered and before packing, so a change can also touch or
        // break the entries for pictures and fonts.
        if (change)
            change(definition_);
        YResourcePack pack;
        pack.Build(definition_, u"/");
        pack.Save(bytes_);
    }

    // The length is passed along because the bytes may contain zeros, which would otherwise end
    // the string early.
    std::string GetBytes() const { return {reinterpret_cast<const char*>(bytes_.Span().data()), bytes_.Span().size()}; }
    // Loading the resources is not enough: the definition among them has to be read afterwards.
    // Either step may throw for a damaged package.
    void LoadInto(YTexturedStyle& style) const {
        YMemoryStream stream(bytes_.Span());
        style.LoadResources(stream);
        style.LoadDefinition();
    }

private:
    // Takes the common captions out of the definition and gives each of these five items its own
    // copies. The detached original is destroyed at the end.
    void ShareCaptions() {
        const std::unique_ptr<YXMLItem> captions = definition_.Detach(definition_.GetRequiredSubItem(u"captions"));
        for (const std::u16string_view name : {u"window", u"panel", u"control", u"edit", u"menu"})
            for (const auto& caption : captions->GetSubItems())
                definition_.GetRequiredSubItem(name).AddSubItem(std::make_unique<YXMLItem>(*caption));
    }

    void AddPictures(const YXMLItem& item) {
        static const std::map<std::string, std::pair<int, int>> kSizes = {
            {"valuefield", {24, 22}}, {"dial65", {65, 65}},  {"dial41", {41, 41}},  {"dot11", {11, 11}},
            {"dot7", {7, 7}},         {"hscroll", {43, 14}}, {"vscroll", {14, 43}}, {"knobvalue", {101, 41}}};
        for (const auto& subItem : item.GetSubItems()) {
            if (const YString* id = subItem->FindAttribute(u"id"); id && YSameName(subItem->GetName(), u"image")) {
                const auto size = kSizes.find(id->ToUtf8());
                // Zero means that the name begins with the word, so a longer name starting with
                // "check" counts too, but not one that has it further on.
                const bool isMark = id->FindNoCase(u"check") == 0 || id->FindNoCase(u"radio") == 0;
                const auto [width, height] = size != kSizes.end() ? size->second
                                             : isMark             ? std::pair(16, 16)
                                                                  : std::pair(24, 24);
                AddPicture(id->ToUtf8(), width, height);
            }
            AddPictures(*subItem);
        }
    }

    void AddPicture(const std::string& id, int width, int height) {
        const std::string name = id + ".tga";
        std::string file(18, '\0');  // no picture here is larger than a byte can tell
        file[2] = 2;                 // true colour
        // Width and height take two bytes each, low byte first. The high bytes stay zero, so
        // neither may exceed 255.
        file[12] = static_cast<char>(width);
        file[14] = static_cast<char>(height);
        file[16] = 32;
        file[17] = 0x28;  // from the top down, with opacity
        // Each pixel takes four bytes: a picture of 16 x 16 has 256 pixels and thus 1024 bytes
        // after the header of 18.
        const size_t count = static_cast<size_t>(width) * height;
        files_.WriteFile(name, file + std::string(count, 'd').append(count * 3, '\xff'));
        AddFile(id, files_ / name);
    }

    void AddFile(const std::string& id, const std::string& path) {
        YXMLItem& resource = definition_.GetOrAddSubItem(u"resources").AddSubItem(u"resource");
        resource.SetAttribute(u"id", YString(id));
        // The pack is built with "/" as its base, so the leading slash is cut off here. The path
        // must therefore be absolute.
        resource.SetAttribute(u"filename", YString(path.substr(1)));
    }

    TestFolder files_;
    YXMLItem definition_;
    YMemoryStream bytes_;
};

// A control of any type whose state and value a test sets, in a window with the style.
class StyledControl : public YControlContent {
public:
    StyledControl(YControl* parent, YControlType type) : YControlContent(parent, {}) {
        // The type comes first, because the default size that the style gives depends on it.
        SetControlType(type);
        ApplyStyleDefaultSize();
    }
    // Answering from the fields lets a test show any look and state without moving a mouse or
    // setting real values.
    YControlLook GetLook() const override { return look; }
    YDrawState GetDrawState() const override { return state; }

    // Paints just the background, at the control's present size. A control without a size gives an
    // empty picture, so callers must check before reading pixels.
    YBitmap PaintAlone() {
        YBitmap picture(GetSize().width, GetSize().height, YBitmap::Kind::System);
        YDrawerUsingStyle drawer(picture, *this, GetStyle());
        PaintBackground(drawer);
        return picture;
    }

    YControlLook look;
    YDrawState state;
};

struct StyledWindow {
    explicit StyledWindow(YTexturedStyle& style) {
        root.SetStyle(&style);
        root.SetControlType(YControlType::Window);
        // Keeps these windows from writing state files, as no folder is set up for them here.
        root.GetWindowOptions().savesFile = false;
    }
    StyledControl& Add(YControlType type) { return root.AddChild<StyledControl>(type); }

    YControl root{nullptr, u"root"};
};
