#include "style/YStyleDefinition.h"

#include "style/YStyleReader.h"

namespace {

constexpr YControlType kFirstSizedType = YControlType::Panel;  // those before it have no size of their own

// Along which axis a metric grows with the style.
enum class Grows { Not, X, Y, Both };

Grows GrowthOf(YStdMetric metric) {
    switch (metric) {
        case YStdMetric::AlphaEnabled:
        case YStdMetric::AlphaDisabled:
            return Grows::Not;
        case YStdMetric::LayoutSpace:
        case YStdMetric::ScrollerLayoutSpace:
        case YStdMetric::ListBoxItemCheckBoxSize:
        case YStdMetric::TreeItemCheckBoxSize:
            return Grows::Both;
        case YStdMetric::ContentYSpace:
        case YStdMetric::ContentYBorder:
        case YStdMetric::ListBoxItemHeight:
        case YStdMetric::TreeItemHeight:
        case YStdMetric::MaxStdIconSizeY:
        case YStdMetric::MaxStdBitmapSizeY:
        case YStdMetric::HSplitterSize:
        case YStdMetric::WindowBorderSizeY:
            return Grows::Y;
        default:
            return Grows::X;
    }
}

class Loader {
public:
    Loader(YResourcePack& package, YStyleDefinition& definition)
        : package_(package), root_(package.GetIndex()), reader_(package, definition.settings), style_(definition) {}

    void Load() {
        LoadSizes();
        LoadMetrics();
        LoadPictures();
        LoadFonts();
        LoadCursors();
        LoadColors();
        LoadFrames();
        LoadButtons();
        LoadValueControls();
        LoadLists();
        FillBorders();
    }

private:
    using Type = YControlType;

    void LoadSizes() {
        const YXMLItem& defaults = root_.GetRequiredSubItem(u"defaultcontrolsizes");
        const YXMLItem& minimals = root_.GetRequiredSubItem(u"minimalcontrolsizes");
        constexpr int kLength = 12;
        const auto read = [](const YXMLItem& sizes, std::u16string_view type, YSize fallback) {
            return YSize{static_cast<int>(sizes.GetAttributeInt(YString(type) + u"x", fallback.width)),
                         static_cast<int>(sizes.GetAttributeInt(YString(type) + u"y", fallback.height))};
        };
        const YSize usual = read(defaults, {}, {kLength, kLength});
        const YSize least = read(minimals, {}, {kLength, kLength});
        for (int i = static_cast<int>(kFirstSizedType); i < YEnumCount<Type>; i++) {
            const std::u16string_view name = YEnumTable<Type>::names[i];
            const YSize minimal = read(minimals, name, usual);
            const YSize size = read(defaults, name, least.Raised(minimal));
            style_.types[i].minimalSize = {reader_.ScaleX(minimal.width), reader_.ScaleY(minimal.height)};
            style_.types[i].defaultSize = {reader_.ScaleX(size.width), reader_.ScaleY(size.height)};
        }
    }

    void Raise(Type type, YSize size) {
        YStyleDefinition::Type& record = style_.TypeOf(type);
        record.minimalSize = record.minimalSize.Raised(size);
        record.defaultSize = record.defaultSize.Raised(size);
    }

    void LoadMetrics() {
        for (int i = 0; i < YEnumCount<YStdMetric>; i++) {
            const int64_t value = root_.GetAttributeInt(YEnumTable<YStdMetric>::names[i]);
            const Grows growth = GrowthOf(static_cast<YStdMetric>(i));
            style_.metrics[i] = growth == Grows::X      ? reader_.ScaleX(value)
                                : growth == Grows::Y    ? reader_.ScaleY(value)
                                : growth == Grows::Both ? reader_.ScaleBoth(value)
                                                        : static_cast<int>(std::clamp<int64_t>(value, 0, 255));
        }
        Raise(Type::CheckBox, {style_.metrics[static_cast<int>(YStdMetric::CheckBoxIconSize)], 0});
    }

    void LoadPictures() {
        root_.GetRequiredAttribute(u"iconcolor");  // nothing is painted in it, but every complete definition has one
        const auto load = [&](auto& pictures, auto names, const YString& prefix, std::u16string_view inverts) {
            for (size_t i = 0; i < pictures.size(); i++) {
                pictures[i] = reader_.LoadIcon(prefix + names[i]);
                if (root_.GetAttributeInt(inverts) != 0)
                    pictures[i].InvertColors();
            }
        };
        load(style_.icons, YEnumTable<YStdIcon>::names, u"icon", u"inverticons");
        load(style_.bitmaps, YEnumTable<YStdBitmap>::names, u"bitmap", u"invertbitmaps");
    }

    void LoadFonts() {
        const YXMLItem& fonts = root_.GetRequiredSubItem(u"fonts");
        constexpr double kLarge4Factor = 3;  // of the size before it, when the definition has none of its own
        for (int i = 0; i < YEnumCount<YStdFont>; i++) {
            const std::u16string_view name = YEnumTable<YStdFont>::names[i];
            const bool isMissing = static_cast<YStdFont>(i) == YStdFont::Large4 && !fonts.HasSubItem(name);
            LoadFont(style_.fonts[i], fonts.GetRequiredSubItem(isMissing ? u"large3" : name),
                     isMissing ? kLarge4Factor : 1);
        }
    }

    struct FontSize {
        double height, width;
    };
    void LoadFont(YFont& font, const YXMLItem& element, double factor) {
        constexpr double kHeight = 12;
        const YStyleSettings& settings = style_.settings;
        const FontSize written{element.GetAttributeDouble(u"height", kHeight * factor) * factor,
                               element.GetAttributeDouble(u"width") * factor};
        FontSize size = written;
        if (!LoadSystemFace(font, element, factor, size)) {
            font.LoadFromMemory(GetFontFile(element.GetRequiredAttribute(u"id")));
            font.SetStyle(element.GetAttributeInt(u"bold") != 0, element.GetAttributeInt(u"italic") != 0);
        }
        // Letters that keep their shape grow only as far as there is room in both directions.
        const double growth = size.width > 0 ? settings.scaleY : std::min(settings.scaleX, settings.scaleY);
        SetFontSize(font, {size.height * growth, size.width * settings.scaleX});
        font.SetCharSpacing(reader_.ReadX(element, u"spacebetweenchars"));
    }

    // The first of the named faces that this computer has.
    static bool LoadSystemFace(YFont& font, const YXMLItem& element, double factor, FontSize& size) {
        for (const auto& face : element.GetSubItems()) {
            const YString name = face->GetAttribute(u"name");
            if (!YSameName(face->GetName(), u"face") || name.IsEmpty())
                continue;
            try {
                font.LoadSystemFont(name, face->GetAttributeInt(u"bold") != 0, face->GetAttributeInt(u"italic") != 0);
            } catch (const YException&) {
                continue;
            }
            if (face->HasAttribute(u"height"))
                size.height = face->GetAttributeDouble(u"height") * factor;
            if (face->HasAttribute(u"width"))
                size.width = face->GetAttributeDouble(u"width") * factor;
            return true;
        }
        return false;
    }

    // Faces with fixed sizes only refuse others: the next smaller one that they have is taken.
    static void SetFontSize(YFont& font, FontSize size) {
        constexpr double kLargest = 1000, kStep = 0.9;
        size = {std::clamp(size.height, 0.0, kLargest), std::clamp(size.width, 0.0, kLargest)};
        while (size.height >= 1) {
            try {
                return font.SetSize(size.height, size.width);
            } catch (const YException&) {
                size.height *= kStep;
            }
        }
    }

    const YSharedBufferRef& GetFontFile(const YString& id) {
        const auto [entry, isNew] = fontFiles_.try_emplace(id.ToLower().ToUtf8());
        if (isNew)
            entry->second = package_.GetResource(id).GetMemoryStream().ShareBuffer();
        return entry->second;
    }

    void LoadCursors() {
        constexpr int kMinimalAlpha = 50;
        for (int i = 0; i < YEnumCount<YStdCursor>; i++) {
            const YResource& resource = package_.GetResource(u"cursor" + YEnumName(static_cast<YStdCursor>(i)));
            YMemoryStream file = resource.GetMemoryStream();
            YBitmap image;
            image.LoadTGA(file);
            const YPoint hotSpot{static_cast<int16_t>(resource.element->GetAttributeInt(u"hotx")),
                                 static_cast<int16_t>(resource.element->GetAttributeInt(u"hoty"))};
            style_.cursors[i].SetImage(std::move(image), hotSpot,
                                       YStyleReader::ReadOpacity(*resource.element, u"minalpha", kMinimalAlpha));
        }
    }

    void LoadColors() {
        const YXMLItem& colors = root_.GetOrAddSubItem(u"colors");
        for (int i = 0; i < YEnumCount<YStdColor>; i++)
            style_.colors[i] = YParseHexColor(colors.GetRequiredAttribute(YEnumTable<YStdColor>::names[i]));
        if (colors.GetAttributeInt(u"highlightismain3") != 0)
            style_.colors[static_cast<int>(YStdColor::Highlight)] = style_.settings.mainColors[3].WithAlpha(255);
        const auto opacity = [&](std::u16string_view name) {
            return static_cast<float>(std::clamp(colors.GetAttributeDouble(name, 1), 0.0, 255.0));
        };
        style_.disabledOpacity = opacity(u"disabledalpha");
        style_.focusedOpacity = opacity(u"focusedalpha");
        style_.highlightedOpacity = opacity(u"highlightedalpha");
        style_.clickedOpacity = opacity(u"clickedalpha");

        const YXMLItem& rendering = root_.GetOrAddSubItem(u"contentrendering");
        for (int i = 0; i < YEnumCount<Type>; i++)
            if (const YXMLItem* item = rendering.FindSubItem(YEnumTable<Type>::names[i])) {
                style_.types[i].invert =
                    static_cast<int>(std::clamp<int64_t>(item->GetAttributeInt(u"invert", -1), -1, 2));
                style_.types[i].textShadow = YStyleReader::ReadOpacity(*item, u"textshadowalpha", 100);
            }
    }

    YStyleCaption ReadCaption(const YXMLItem& element) const {
        YStyleCaption caption;
        caption.image = reader_.ReadImageSet(element);
        caption.textColor = YStyleReader::ReadColor(element, u"captiontextcolor", YColor::Grey(255));
        caption.textOp = YEnumParse<YColorOp>(element.GetAttribute(u"captiontextop"));
        caption.font = YEnumParse<YStdFont>(element.GetAttribute(u"captionfont"));
        caption.height = reader_.ScaleY(element.GetRequiredAttribute(u"captionheight").ToInt64());
        caption.topBorder = reader_.ReadY(element, u"topborder");
        caption.imageHeight = reader_.ReadY(element, u"captionimageheight", caption.height);
        caption.contentBorder = {
            reader_.ReadX(element, u"contentleftborder"), reader_.ReadY(element, u"contenttopborder"),
            reader_.ReadX(element, u"contentrightborder"), reader_.ReadY(element, u"contentbottomborder")};
        caption.textOffset = reader_.ReadY(element, u"captiontextoffset");
        caption.backgroundBelow = element.GetAttributeInt(u"backgroundundercaption") != 0;
        caption.centred = element.GetAttributeInt(u"centertext", 1) != 0;
        return caption;
    }

    void LoadFrames() {
        const auto load = [&](YStyleCaptionedElement& frame, std::u16string_view name) {
            const YXMLItem& element = root_.GetRequiredSubItem(name);
            frame.image = reader_.ReadImageSet(element, u"image");
            frame.captions = {ReadCaption(element.GetRequiredSubItem(u"smallcaption")),
                              ReadCaption(element.GetRequiredSubItem(u"normalcaption")),
                              ReadCaption(element.GetRequiredSubItem(u"largecaption"))};
        };
        load(style_.window, u"window");
        const YXMLItem& window = root_.GetRequiredSubItem(u"window");
        const YSize usual = style_.window.image.border;
        style_.dialogBorder = {reader_.ReadX(window, u"dialogborderx", usual.width),
                               reader_.ReadY(window, u"dialogbordery", usual.height)};
        load(style_.panel, u"panel");
        load(style_.control, u"control");
        load(style_.edit, u"edit");
        load(style_.menu, u"menu");
        Raise(Type::Panel, style_.panel.image.GetMinimalSize());
        Raise(Type::Control, style_.control.image.GetMinimalSize());
        Raise(Type::Edit, style_.edit.image.GetMinimalSize());
        Raise(Type::Menu, style_.menu.image.GetMinimalSize());
    }

    void LoadButtons() {
        const auto loadButton = [&](YStyleButton& button, std::u16string_view name, Type type) {
            const YXMLItem& element = root_.GetRequiredSubItem(name);
            button = {reader_.ReadImageSet(element, u"image"),
                      {reader_.ReadX(element, u"contentmovex"), reader_.ReadY(element, u"contentmovey")}};
            Raise(type, button.image.GetMinimalSize());
        };
        loadButton(style_.button, u"button", Type::Button);
        loadButton(style_.captionButton, u"captionbutton", Type::CaptionButton);

        const auto readCheckBox = [&](const YXMLItem& element) {
            YStyleCheckBox box{reader_.ReadImageSet(element, u"image"), {}};
            for (int i = 0; i < YEnumCount<YCheckBoxState>; i++)
                box.marks[i] = reader_.ReadImageSet(element, YEnumTable<YCheckBoxState>::names[i]);
            return box;
        };
        style_.checkBox = readCheckBox(root_.GetRequiredSubItem(u"checkbox"));
        const YXMLItem* radio = root_.FindSubItem(u"radiobutton");
        style_.radioButton = radio ? readCheckBox(*radio) : style_.checkBox;
    }

    void LoadValueControls() {
        const auto loadBar = [&](YStyleValueBar& bar, std::u16string_view name, Type type) {
            const YXMLItem& element = root_.GetRequiredSubItem(name);
            bar.image = reader_.ReadImageSet(element, u"image");
            bar.selector = reader_.ReadImageSet(element, u"selector");
            bar.selectorOverlay = element.GetAttributeInt(u"selectoroverlay") != 0;
            bar.border = reader_.ReadX(element, u"bordersize");
            bar.hasValueButton = element.GetAttributeInt(u"enablevaluebutton") != 0;
            if (bar.hasValueButton)
                bar.valueButton = reader_.ReadImageSet(element, u"valuebutton");
            Raise(type, bar.image.GetMinimalSize());
        };
        loadBar(style_.tracker, u"tracker", Type::Tracker);
        loadBar(style_.progressBar, u"progressbar", Type::ProgressBar);

        // A style without dials is still one.
        YGuard("YStyleDefinition::Load", [&] { LoadDial(style_.rotator, u"rotator"); });
        YGuard("YStyleDefinition::Load", [&] {
            LoadDial(style_.knob, u"knob");
            const YStyleImageState& value = style_.knob.valueButton.SelectImage({});
            const YSize size = value.layers.empty() ? YSize{} : value.size;
            style_.TypeOf(Type::Knob).minimalSize = style_.TypeOf(Type::Knob).defaultSize = size;
        });

        const auto loadScrollBar = [&](YStyleScrollBar& bar, std::u16string_view name, Type type, YAxis axis) {
            const YXMLItem& element = root_.GetRequiredSubItem(name);
            bar.image = reader_.ReadImageSet(element, u"image");
            bar.thumb = reader_.ReadImageSet(element, u"locator");
            const int64_t arrow = element.GetRequiredAttribute(u"arrowsize").ToInt64();
            bar.arrowSize = axis == YAxis::X ? reader_.ScaleX(arrow) : reader_.ScaleY(arrow);
            Raise(type, bar.image.GetMinimalSize());
        };
        loadScrollBar(style_.hScrollBar, u"hscrollbar", Type::HScrollBar, YAxis::X);
        loadScrollBar(style_.vScrollBar, u"vscrollbar", Type::VScrollBar, YAxis::Y);
    }

    void LoadDial(YStyleDial& dial, std::u16string_view name) const {
        const YXMLItem& element = root_.GetRequiredSubItem(name);
        const auto read = [&](YStyleImageSet& set, std::u16string_view part) {
            if (const YXMLItem* item = element.FindSubItem(part))
                set = reader_.ReadImageSet(*item);
        };
        read(dial.image, u"image");
        read(dial.arc, u"arc");
        read(dial.selector, u"selector");
        read(dial.valueButton, u"valuebutton");
        dial.baseAngle = element.GetAttributeDouble(u"baseangle", dial.baseAngle);
        dial.selectorRatio = std::clamp(element.GetAttributeDouble(u"selectorratio", dial.selectorRatio), -1.0, 1.0);
    }

    void LoadLists() {
        const auto loadItems = [&](YStyleItems& items, std::u16string_view name, Type type) {
            const YXMLItem& element = root_.GetRequiredSubItem(name);
            items = {reader_.ReadImageSet(element, u"image"), reader_.ReadImageSet(element, u"item"),
                     reader_.ReadImageSet(element, u"selecteditem")};
            Raise(type, items.image.GetMinimalSize());
            Raise(type, items.item.GetMinimalSize());
        };
        loadItems(style_.tabSet, u"tabset", Type::TabSet);
        loadItems(style_.menuBar, u"menubar", Type::MenuBar);

        const YXMLItem& marks = root_.GetRequiredSubItem(u"controlcheckbox");
        for (int i = 0; i < YEnumCount<YCheckBoxState>; i++)
            style_.rowMarks[i] =
                reader_.LoadPicture(marks.GetRequiredAttribute(u"icon" + YEnumName(static_cast<YCheckBoxState>(i))));
        style_.rowMarkOpacity = YStyleReader::ReadOpacity(marks, u"alpha");

        const auto readRows = [&](std::u16string_view name) {
            const YXMLItem& element = root_.GetRequiredSubItem(name);
            return YStyleRows{reader_.ReadImageSet(element, u"selector"),
                              reader_.ReadImageSet(element, u"selecteditem")};
        };
        style_.listRows = readRows(u"listcontrol");
        style_.menuRows = readRows(u"menu");

        const YXMLItem& tree = root_.GetRequiredSubItem(u"treecontrol");
        style_.treeLine = YStyleReader::ReadColor(tree, u"linecolor", YColor::Grey(0, 160));
        style_.treeFill = YStyleReader::ReadColor(tree, u"fillcolor", YColor::Grey(192, 192));
        style_.treeCrossInset = reader_.ScaleBoth(tree.GetAttributeInt(u"parentcrossoffset", 3));

        const YXMLItem& splitter = root_.GetRequiredSubItem(u"splitter");
        style_.vSplitter = reader_.ReadImageSet(splitter, u"vimage");
        style_.hSplitter = reader_.ReadImageSet(splitter, u"himage");
    }

    void FillBorders() {
        const auto fill = [&](std::initializer_list<Type> types, const YStyleImageSet& image) {
            for (const Type type : types) {
                style_.TypeOf(type).border = image.border;
                style_.TypeOf(type).contentOffset = image.contentOffset;
            }
        };
        fill({Type::Window}, style_.window.image);
        fill({Type::Panel}, style_.panel.image);
        fill({Type::Control, Type::ListBox, Type::TreeControl}, style_.control.image);
        fill({Type::Edit, Type::Switcher}, style_.edit.image);
        fill({Type::Menu}, style_.menu.image);
        fill({Type::Button}, style_.button.image);
        fill({Type::CaptionButton}, style_.captionButton.image);
        fill({Type::CheckBox}, style_.checkBox.image);
        fill({Type::Tracker}, style_.tracker.image);
        fill({Type::ProgressBar}, style_.progressBar.image);
        fill({Type::Rotator}, style_.rotator.image);
        fill({Type::Knob}, style_.knob.image);
        fill({Type::HScrollBar}, style_.hScrollBar.image);
        fill({Type::VScrollBar}, style_.vScrollBar.image);
        fill({Type::TabSet}, style_.tabSet.image);
        fill({Type::MenuBar}, style_.menuBar.image);
    }

    YResourcePack& package_;
    YXMLItem& root_;
    YStyleReader reader_;
    YStyleDefinition& style_;
    std::map<std::string, YSharedBufferRef> fontFiles_;  // several fonts may come from one file
};

}  // namespace

std::unique_ptr<YStyleDefinition> YStyleDefinition::Load(YResourcePack& package, const YStyleSettings& settings) {
    auto definition = std::make_unique<YStyleDefinition>();
    definition->settings = settings;
    Loader(package, *definition).Load();
    return definition;
}
