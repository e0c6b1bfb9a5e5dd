/*
 * Checks sizes, colours, icons, fonts and the loading and storing of textured styles. Tests use
 * either the known package, whose numbers and colours are given, or the style that the library
 * carries, which needs no package. Choices of scale and colour are applied first and take effect
 * with the LoadDefinition that follows. Controls are then painted into bitmaps, and single pixels
 * or whole pictures are compared. Tests of damaged input expect an exception and an unchanged
 * look, or a fallback to the library's own style.
 */
#include <cmath>
#include <limits>

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YPanel.h"
#include "controls/YWindowRecord.h"
#include "gui/StylePackage.h"
#include "io/YFile.h"
#include "support/TestHome.h"

namespace {

// Made at the first call and shared by all later ones, since building it writes and packs many
// files. It is const, so a test that needs a different definition builds its own package.
const StylePackage& GetKnownPackage() {
    static const StylePackage package;
    return package;
}

YXMLItem MakeConfiguration(double scale) {
    YXMLItem configuration;
    configuration.SetAttributeDouble(u"ResizeX", scale);
    configuration.SetAttributeDouble(u"ResizeY", scale);
    return configuration;
}

// LoadInto already reads the definition, but without the wanted scale. Hence it is read a second
// time once the scale is set.
struct KnownStyle : YTexturedStyle {
    explicit KnownStyle(double scale = 1) {
        GetKnownPackage().LoadInto(*this);
        ApplyColorsAndSize(MakeConfiguration(scale));
        LoadDefinition();
    }
};

std::string Text(YSize size) { return std::to_string(size.width) + " x " + std::to_string(size.height); }

std::string Text(const YRect& rect) {
    return std::to_string(rect.left) + ".." + std::to_string(rect.right) + ", " + std::to_string(rect.top) + ".." +
           std::to_string(rect.bottom);
}

// Allows a difference of 2 in each channel for rounding while colours are mixed. Opacity is not
// compared.
bool IsNear(YColor a, YColor b) {
    return std::abs(a.red - b.red) <= 2 && std::abs(a.green - b.green) <= 2 && std::abs(a.blue - b.blue) <= 2;
}

// From 1 to 21, as the guidelines for readable web pages compute it.
double GetContrast(YColor a, YColor b) {
    // Turns a channel from 0 to 255 into linear light. Up to 10 it is a plain division, as 10 /
    // 255 is just below the limit; from 11 on the power curve applies.
    const auto linear = [](int value) {
        const double level = value / 255.0;
        return level <= 0.03928 ? level / 12.92 : std::pow((level + 0.055) / 1.055, 2.4);
    };
    // The three weights add up to 1, so white has 1.05 and black 0.05, which gives the greatest
    // contrast of 21. The added 0.05 also prevents a division by zero for black.
    const auto light = [&](YColor color) {
        return 0.05 + 0.2126 * linear(color.red) + 0.7152 * linear(color.green) + 0.0722 * linear(color.blue);
    };
    return std::max(light(a), light(b)) / std::min(light(a), light(b));
}

}  // namespace

TEST(Style, GivesEachTypeItsSizesAtEveryScale) {
    using enum YControlType;
    const struct {
        YControlType type;
        // The minimal size in this table includes the border on both sides, unlike the one that
        // the style answers.
        YSize minimal, usual, border;
    } cases[] = {{Empty, {0, 0}, {0, 0}, {0, 0}},
                 {Window, {0, 0}, {0, 0}, {6, 6}},
                 {Panel, {16, 16}, {40, 40}, {5, 5}},
                 {Control, {16, 16}, {40, 40}, {3, 3}},
                 {Static, {12, 15}, {12, 17}, {0, 0}},
                 {Button, {24, 22}, {72, 24}, {8, 3}},
                 {CaptionButton, {16, 16}, {20, 18}, {0, 0}},
                 {CheckBox, {20, 18}, {72, 19}, {2, 1}},
                 {Tracker, {40, 20}, {160, 22}, {4, 3}},
                 {Rotator, {65, 81}, {65, 81}, {0, 0}},
                 {Knob, {101, 41}, {101, 41}, {23, 1}},
                 {HScrollBar, {42, 14}, {100, 14}, {0, 0}},
                 {VScrollBar, {14, 42}, {14, 100}, {0, 0}},
                 {Edit, {24, 21}, {96, 23}, {5, 3}},
                 {Switcher, {40, 21}, {96, 23}, {5, 3}},
                 {ProgressBar, {40, 15}, {140, 19}, {2, 1}},
                 {ListBox, {60, 44}, {120, 120}, {3, 3}},
                 {TreeControl, {60, 44}, {140, 160}, {3, 3}},
                 {TabSet, {40, 24}, {140, 26}, {0, 0}},
                 {Menu, {24, 12}, {60, 24}, {3, 3}},
                 {MenuBar, {24, 20}, {120, 22}, {0, 0}}};
    for (const double scale : {1.0, 1.25, 1.5, 2.0}) {
        KnownStyle style(scale);
        StyledWindow window(style);
        // Fractions are cut off, not rounded: 15 at a scale of 1.25 is 18.75 and must give 18.
        const auto scaled = [&](YSize size) {
            return Text(YSize{static_cast<int>(size.width * scale), static_cast<int>(size.height * scale)});
        };
        for (const auto& [type, minimal, usual, border] : cases) {
            SCOPED_TRACE(YEnumName(type).ToUtf8() + " at " + std::to_string(scale));
            const StyledControl& control = window.Add(type);
            // A button of at least 24 x 22 with a border of 8 x 3 has 8 x 16 inside. At 1.25 the
            // whole is 30 x 27 and the border 10 x 3, so the inside must be 10 x 21. Scaling the
            // inside by itself would give 20 rows and miss the sum.
            EXPECT_EQ(Text(style.GetTypeMinimalSize(control) + 2 * style.GetBorder(control)), scaled(minimal));
            EXPECT_EQ(Text(style.GetTypeDefaultSize(control)), scaled(usual));
            EXPECT_EQ(Text(style.GetBorder(control)), scaled(border));
        }
    }
}

TEST(Style, TintsSurfacesByTheMainColours) {
    KnownStyle style;
    StyledWindow window(style);
    const auto middleOf = [&](YControlType type, YControlLook look = {}) {
        StyledControl& control = window.Add(type);
        control.look = look;
        const YBitmap picture = control.PaintAlone();
        // A control without a size has no middle pixel, so the default colour stands in for it.
        return picture.GetWidth() ? picture.GetRow(picture.GetHeight() / 2)[picture.GetWidth() / 2] : YColor();
    };
    EXPECT_TRUE(IsNear(middleOf(YControlType::Panel), YParseHexColor(u"242A2D")));
    EXPECT_TRUE(IsNear(middleOf(YControlType::Edit), YParseHexColor(u"12181D")));
    // With the value at its end the filled part covers the middle, so this is the colour of the
    // bar and not of the surface under it.
    EXPECT_TRUE(IsNear(middleOf(YControlType::Tracker, {.to = 1}), YParseHexColor(u"775C08")));

    StyledControl& framed = window.Add(YControlType::Window);
    framed.SetSize({60, 60});
    framed.SetCaptionType(YCaptionType::Normal);
    const YBitmap picture = framed.PaintAlone();
    // Row 40 lies in the surface of the window, row 10 in its caption bar.
    EXPECT_TRUE(IsNear(picture.GetRow(40)[30], YParseHexColor(u"1E2225")));
    EXPECT_TRUE(IsNear(picture.GetRow(10)[30], YParseHexColor(u"162833")));
}

TEST(Style, ShowsTheValueOfATracker) {
    // These numbers make the columns below easy to work out: a border of 5, a value button of 40,
    // and a bar without round corners or side borders of its own.
    const StylePackage package([](YXMLItem& definition) {
        YXMLItem& tracker = definition.GetRequiredSubItem(u"tracker");
        tracker.SetAttributeInt(u"bordersize", 5);
        YXMLItem& button = tracker.GetRequiredSubItem(u"valuebutton");
        button.SetAttributeInt(u"minw", 40);
        YXMLItem& selector = tracker.GetRequiredSubItem(u"selector");
        selector.SetAttributeInt(u"cornersize", 0);
        selector.SetAttributeInt(u"rectangleborderx", 0);
    });
    YTexturedStyle style;
    package.LoadInto(style);
    StyledWindow window(style);
    StyledControl& tracker = window.Add(YControlType::Tracker);
    // Paints the tracker without a value and with one, and returns the last column in which the
    // middle rows differ, or -1 if they are the same. Comparing two pictures avoids any need to
    // know the colours. The given look stays set afterwards.
    const auto lastFilledColumn = [&](YControlLook look) {
        const int row = tracker.GetSize().height / 2;
        tracker.look = {.hasValueButton = look.hasValueButton};
        tracker.look.from = tracker.look.to = -1;
        const YBitmap empty = tracker.PaintAlone();
        tracker.look = look;
        const YBitmap filled = tracker.PaintAlone();
        int last = -1;
        for (int x = 0; x < filled.GetWidth(); x++)
            if (filled.GetRow(row)[x] != empty.GetRow(row)[x])
                last = x;
        return last;
    };
    tracker.SetSize({200, 22});
    // Between the borders lie 200 - 2 * 5 = 190 columns. Half of them is 95, and with the left
    // border that is 100. The next line goes the other way: (100 - 5) / 190 is 0.5.
    EXPECT_EQ(lastFilledColumn({.to = 0.5}), 100);
    EXPECT_DOUBLE_EQ(style.GetTrackerValueAt(tracker, 100), 0.5);
    // The button takes the columns 160 to 199 and 159 stays free, so the bar's part ends at 158,
    // less the border of 5.
    EXPECT_EQ(lastFilledColumn({.to = 1, .hasValueButton = true}), 158 - 5);
    EXPECT_EQ(Text(style.GetTrackerValueButtonRect(tracker)), "160..199, 0..21");
    tracker.SetSize({50, 22});
    // The look still asks for a value button, left from the painting above, so it is the width of
    // 50 that leaves no room for it.
    EXPECT_TRUE(style.GetTrackerValueButtonRect(tracker).IsEmpty());
}

TEST(Style, LightsTheRingOfADialWhereItsLookSays) {
    YTexturedStyle style;
    style.LoadDefinition();
    StyledWindow window(style);
    for (const YControlType type : {YControlType::Knob, YControlType::Rotator}) {
        StyledControl& dial = window.Add(type);
        // The value 0.5 is at the top of the dial. An arc from 0 to 0.45 ends before it and one
        // from 0.55 to 0.9 starts after it. From 0.55 down to 0.2 it crosses the top, so the order
        // of the two ends must not matter.
        const auto isLitAtTheTop = [&](double from, double to) {
            dial.look.from = from;
            dial.look.to = to;
            const YBitmap picture = dial.PaintAlone();
            // The knob's dial is a square as high as the control, with the value beside it, so its
            // middle follows from the height. The rotator has its value below, so there the width
            // counts.
            const int middle = type == YControlType::Knob ? dial.GetSize().height / 2 : dial.GetSize().width / 2;
            const YColor color = picture.GetRow(2)[middle];
            return color.red > color.blue + 100;  // the accent colour is a warm one
        };
        EXPECT_FALSE(isLitAtTheTop(0, 0.45)) << YEnumName(type);
        EXPECT_TRUE(isLitAtTheTop(0, 0.55)) << YEnumName(type);
        EXPECT_FALSE(isLitAtTheTop(0.55, 0.9)) << YEnumName(type);
        EXPECT_TRUE(isLitAtTheTop(0.55, 0.2)) << YEnumName(type) << ", left of the middle";
    }
}

TEST(Style, ItsTextsCanBeReadInEveryState) {
    using enum YControlType;
    YTexturedStyle style;
    style.LoadDefinition();
    StyledWindow window(style);
    for (const YControlType type : {Window, Panel, Control, Button, Tracker, Edit, Switcher, ProgressBar, Menu})
        for (const YDrawState state : {YDrawState{}, {.highlighted = true}, {.clicked = true}, {.enabled = false}}) {
            StyledControl& control = window.Add(type);
            control.SetSize({80, 40});
            // Fills trackers and progress bars up to the end, so that the text is measured on the
            // filled colour.
            control.look.to = 1;
            control.state = state;
            YBitmap picture = control.PaintAlone();
            const YPoint middle{picture.GetWidth() / 2, picture.GetHeight() / 2};
            // Kept before the pixel is painted over, as both colours are needed for the contrast.
            const YColor below = picture.GetRow(middle.y)[middle.x];
            // The text colour may let the surface shine through, so it is blended onto a single
            // pixel and the visible result is measured. The rectangle includes its edges, hence
            // equal corners mean one pixel. The required 4.5 is the usual minimum for normal text
            // on web pages.
            picture.FillRectangle({middle.x, middle.y, middle.x, middle.y},
                                  style.GetColor(YStdColor::Text, control, state), YColorOp::Alphablend);
            EXPECT_GE(GetContrast(below, picture.GetRow(middle.y)[middle.x]), 4.5)
                << YEnumName(type) << (state.enabled ? "" : ", disabled");
        }
}

TEST(Style, KeepsIconsSharp) {
    // Above 1, an icon held in one size grows only in steps of a half: at 1.1 and 1.25 it stays at
    // 16, at 1.5 it is 24. One of our own is drawn for the exact size with the fraction cut off,
    // so 1.1 gives 17.6 and thus 17.
    const struct {
        double scale;
        int drawnOnce;   // the size of an icon that the package holds in one size
        int drawnForIt;  // and of one of our own
    } cases[] = {{0.9, 14, 14}, {1, 16, 16}, {1.1, 16, 17}, {1.25, 16, 20}, {1.5, 24, 24}, {2, 32, 32}, {2.5, 40, 40}};
    for (const auto& [scale, drawnOnce, drawnForIt] : cases) {
        // The temporary style lives to the end of the statement, long enough for its icon to be
        // measured.
        EXPECT_EQ(KnownStyle(scale).GetIcon(YStdIcon::Ok)->GetWidth(), drawnOnce) << scale;
        YTexturedStyle own;
        own.ApplyColorsAndSize(MakeConfiguration(scale));
        own.LoadDefinition();
        EXPECT_EQ(own.GetIcon(YStdIcon::Ok)->GetWidth(), drawnForIt) << scale;
    }
}

// Has no expectations: it passes if no combination throws or crashes.
TEST(Style, PaintsEveryTypeInEveryState) {
    for (const double scale : {0.25, 1.0, 1.25, 1.5, 2.0}) {
        YTexturedStyle style;  // the one that the library carries
        style.ApplyColorsAndSize(MakeConfiguration(scale));
        style.LoadDefinition();
        StyledWindow window(style);
        for (int type = 0; type < YEnumCount<YControlType>; type++)
            for (int state = 0; state < 16; state++)
                for (const YSize size : {YSize{}, {1, 1}, {7, 200}, {300, 60}}) {
                    StyledControl& control = window.Add(static_cast<YControlType>(type));
                    // Deliberately out of range: the value runs from -1 to 2, and the thumb is
                    // longer than any of the sizes below.
                    control.look = {.from = -1, .to = 2, .hasValueButton = true, .thumb = {0, 400}};
                    // Each bit of the number stands for one flag, so 0 to 15 covers all
                    // combinations. For example, 5 sets the first and the third.
                    control.state = {(state & 1) != 0, (state & 2) != 0, (state & 4) != 0, (state & 8) != 0};
                    control.SetCaptionType(static_cast<YCaptionType>(state % YEnumCount<YCaptionType>));
                    // The empty size stands for the one that the control got from the style when
                    // it was made.
                    control.SetSize(size.IsEmpty() ? control.GetSize() : size);
                    control.PaintAlone();
                    // Otherwise 64 controls for each type would pile up in the window at every
                    // scale.
                    window.root.DeleteChild(control);
                }
    }
}

// A failed load must leave the style as it was, including its scale of 1.5, its pictures and its
// fonts.
TEST(Style, KeepsTheLookWhenAPackageIsDamaged) {
    KnownStyle style(1.5);
    StyledWindow window(style);
    StyledControl& button = window.Add(YControlType::Button);
    const auto paint = [&] {
        YBitmap picture = button.PaintAlone();
        const YDrawerUsingStyle lent(picture, button, style);
        // The width itself is not used. Measuring makes the font work with letters, some of them
        // beyond ASCII, which would fail if the failed load had taken its data away.
        lent.GetFont(YStdFont::Normal)->GetTextWidth(u"The font's file is still there: ÄÖÜ");
        return std::vector<YColor>(picture.GetPixels().begin(), picture.GetPixels().end());
    };
    const std::vector<YColor> before = paint();

    const std::pair<const char*, std::function<void(YXMLItem&)>> damages[] = {
        {"no fonts", [](YXMLItem& root) { root.GetRequiredSubItem(u"fonts").Delete(); }},
        {"no icon colour", [](YXMLItem& root) { root.RemoveAttribute(u"iconcolor"); }},
        {"no scroll bar", [](YXMLItem& root) { root.GetRequiredSubItem(u"vscrollbar").Delete(); }},
        {"unknown operation",
         [](YXMLItem& root) {
             root.GetRequiredSubItem(u"splitter").GetRequiredSubItem(u"himage").SetAttribute(u"op", u"Blend");
         }},
        {"a font that is none",
         [](YXMLItem& root) {
             // Names an existing resource of the wrong kind, a picture where a font is needed. The
             // last case does the opposite, so finding the resource must not be enough.
             root.GetRequiredSubItem(u"fonts").GetRequiredSubItem(u"bold").SetAttribute(u"id", u"iconok");
         }},
        {"a picture that is none",
         [](YXMLItem& root) { root.GetRequiredSubItem(u"controlcheckbox").SetAttribute(u"iconon", u"fontbold"); }},
    };
    for (const auto& [name, damage] : damages) {
        // The exception may come from building the package or from loading it; both count, as long
        // as the look stays the same.
        EXPECT_THROW(StylePackage(damage).LoadInto(style), YException) << name;
        EXPECT_EQ(paint(), before) << name;
    }
    const std::string whole = GetKnownPackage().GetBytes();
    // The cuts leave nothing, a few bytes, a larger part, and all but the last byte. LoadResources
    // has to notice each by itself, before any definition is read.
    for (const size_t length : {size_t{0}, size_t{11}, size_t{500}, whole.size() - 1}) {
        YMemoryStream cut(std::as_bytes(std::span(whole).first(length)));
        EXPECT_THROW(style.LoadResources(cut), YException) << length;
    }

    // What was stored is that of the look, not of the package that failed.
    style.LoadDefinition();
    EXPECT_EQ(paint(), before);
}

// The whole numbers don't fit into 32 bits, and "nan" compares as false with everything, itself
// included, so simple checks of a range can let it through. The test passes if loading and
// painting come to an end without an exception.
TEST(Style, SurvivesSenselessNumbers) {
    for (const char16_t* number : {u"99999999999", u"-99999999999", u"nan"}) {
        const YString text{std::u16string_view(number)};
        const StylePackage package([&](YXMLItem& root) {
            root.Walk([&](YXMLItem& item) {
                // Entries of resources are left alone, so that the pictures and fonts still load
                // and only the numbers of the definition are senseless.
                if (item.HasAttribute(u"filename"))
                    return true;
                for (const std::u16string_view name :
                     {u"cornersize", u"hcorner", u"vcorner", u"borderx", u"width", u"height", u"minw", u"Gradient",
                      u"changecontrast", u"rectanglebordery", u"captionheight", u"contentleftborder", u"arrowsize",
                      u"bordersize", u"selectorratio", u"baseangle", u"parentcrossoffset", u"trackerx"})
                    item.SetAttribute(name, text);
                return true;
            });
            for (const std::u16string_view name : YEnumTable<YStdMetric>::names)
                root.SetAttribute(name, text);
        });
        YTexturedStyle style;
        package.LoadInto(style);
        StyledWindow window(style);
        for (int type = 0; type < YEnumCount<YControlType>; type++) {
            StyledControl& control = window.Add(static_cast<YControlType>(type));
            control.SetSize({90, 50});
            control.SetCaptionType(YCaptionType::Normal);
            control.look = {.to = 1, .hasValueButton = true};
            control.PaintAlone();
        }
    }
}

TEST(Style, TakesNoSenselessScale) {
    KnownStyle style;
    // The style is used for all the values in turn, so none of them may leave a trace that
    // disturbs the next. Zero, negative, endless and unreadable values must all leave 100 as 100.
    for (const char16_t* scale : {u"0", u"-3", u"nan", u"inf", u"x"}) {
        YXMLItem configuration;
        configuration.SetAttribute(u"ResizeX", YString(std::u16string_view(scale)));
        style.ApplyColorsAndSize(configuration);
        style.LoadDefinition();
        EXPECT_EQ(style.ScaleX(100), 100) << YString(std::u16string_view(scale));
    }
}

TEST(Style, LettersGrowAsFarAsThereIsRoomInBothDirections) {
    // Uses a new style for each pair of factors, so no font of a former scale can be left over.
    const auto measure = [](double x, double y) {
        YXMLItem configuration;
        configuration.SetAttributeDouble(u"ResizeX", x);
        configuration.SetAttributeDouble(u"ResizeY", y);
        YTexturedStyle style;
        style.ApplyColorsAndSize(configuration);
        style.LoadDefinition();
        return style.GetFont(YStdFont::Normal)->GetTextWidth(u"Threshold");
    };
    const int usual = measure(1, 1);
    // The smaller of the two factors decides: doubling only the width or only the height leaves
    // the letters as they are.
    EXPECT_EQ(measure(2, 1), usual);
    EXPECT_EQ(measure(1, 2), usual);
    // Not exactly twice as wide, since letters are fitted to whole pixels; more than one and a
    // half times is enough.
    EXPECT_GT(measure(2, 2), usual * 3 / 2);
}

TEST(Style, ChoosesAPackageFromTheUsersFolder) {
    const TestHome home;
    YXMLItem blue;
    blue.SetAttribute(u"Style", u"Blue");
    // Returns the name that the style would store after loading, which shows whether it kept the
    // wanted one or fell back to "Default".
    const auto nameAfter = [](const YXMLItem& configuration, const YString& ownFolder = {}) {
        YTexturedStyle style;
        style.ownFolder = ownFolder;
        style.ApplyConfiguration(configuration);
        style.LoadDefinition();
        YXMLItem stored;
        style.StoreConfiguration(stored);
        return stored.GetAttribute(u"Style");
    };
    EXPECT_EQ(nameAfter(blue), u"Blue");  // there is none yet: the one inside the library serves

    const std::string folder = YFile::GetSystemPath(YSystemFolder::UserData).ToUtf8() + "/YTexturedStyles";
    std::filesystem::create_directories(folder);
    EXPECT_EQ(nameAfter(blue), u"Blue");  // an empty folder hides nothing
    const auto install = [&](const std::string& name) {
        // The temporary stream is closed at the end of the statement, so the file is complete
        // before a style looks for it.
        std::ofstream(folder + "/" + name + ".yrf", std::ios::binary) << GetKnownPackage().GetBytes();
    };
    install("b");
    install("A");
    EXPECT_EQ(nameAfter(blue), u"Default");  // that of the library
    // "Default" is in the list although no file of that name has been installed yet.
    EXPECT_EQ(YJoin(YTexturedStyle().GetStyleNames(), u","), u"A,b,Default");
    install("Default");
    EXPECT_EQ(nameAfter(blue), u"Default");
    install("Blue");
    EXPECT_EQ(nameAfter(blue), u"Blue");
    // The file really exists beside the folder, so falling back to "Default" shows that the name
    // was refused and not merely unfound.
    std::filesystem::copy(folder + "/Blue.yrf", folder + "/../Outside.yrf");
    blue.SetAttribute(u"Style", u"../Outside");
    EXPECT_EQ(nameAfter(blue), u"Default");

    // Lies inside the users' folder, yet the name is found only by a style that was given this
    // folder as its own. Subfolders are not searched.
    const std::string ownFolder = folder + "/own";
    std::filesystem::create_directories(ownFolder);
    std::filesystem::copy(folder + "/Blue.yrf", ownFolder + "/Own.yrf");
    blue.SetAttribute(u"Style", u"Own");
    EXPECT_EQ(nameAfter(blue, YString(ownFolder)), u"Own");
    EXPECT_EQ(nameAfter(blue), u"Default");  // other styles know nothing of it
}

TEST(Style, ShowsItsOwnLookWhenTheUsersOneIsDamaged) {
    const TestHome home;
    const std::string folder = YFile::GetSystemPath(YSystemFolder::UserData).ToUtf8() + "/YTexturedStyles";
    std::filesystem::create_directories(folder);
    const std::string whole = GetKnownPackage().GetBytes();
    const StylePackage withoutFonts([](YXMLItem& root) { root.GetRequiredSubItem(u"fonts").Delete(); });
    // Has to start before the first style loads, as the complaint is expected from the loading.
    testing::internal::CaptureStderr();
    for (const std::string& bytes : {std::string(), whole.substr(0, 500), withoutFonts.GetBytes()}) {
        // Each round overwrites the file: an empty one, one cut short, and a complete one whose
        // definition lacks its fonts.
        std::ofstream(folder + "/Default.yrf", std::ios::binary) << bytes;
        YTexturedStyle style;
        style.ApplyConfiguration(MakeConfiguration(1.5));
        style.LoadDefinition();
        // The fallback concerns only the look; the chosen scale has to survive it.
        EXPECT_EQ(style.ScaleX(100), 150) << bytes.size();
        EXPECT_GT(style.GetFont(YStdFont::Normal)->GetTextWidth(u"Ratio"), 0) << bytes.size();
    }
    const std::string told = testing::internal::GetCapturedStderr();
    const std::string complaint = "can't be used";
    EXPECT_NE(told.find(complaint), std::string::npos) << told;
    // Three styles met a damaged file, but the first and the last place of the complaint are the
    // same. What remembers it must therefore outlast a single style.
    EXPECT_EQ(told.find(complaint), told.rfind(complaint)) << "once is enough: " << told;
}

TEST(Style, StoresWhatWasChosen) {
    YXMLItem chosen = MakeConfiguration(1.25);
    chosen.SetAttribute(u"maincolor1", u"11223344");
    KnownStyle style;
    style.ApplyColorsAndSize(chosen);
    style.LoadDefinition();
    YXMLItem stored;
    style.StoreConfiguration(stored);
    EXPECT_EQ(stored.GetAttribute(u"maincolor1"), u"11223344");
    // A colour that was not chosen is stored too, with the value that the definition gives it.
    EXPECT_EQ(stored.GetAttribute(u"maincolor3"), u"E3B312FF");  // the definition's own
    EXPECT_EQ(stored.GetAttributeDouble(u"ResizeY"), 1.25);

    YMemoryStream package;
    // The saved package carries the chosen scale along: the copy gets no configuration and yet
    // makes 125 of 100.
    style.SaveResources(package);
    package.Seek(0);
    YTexturedStyle copy;
    copy.LoadResources(package);
    copy.LoadDefinition();
    EXPECT_EQ(copy.ScaleX(100), 125);
}

TEST(Style, FadesAndInvertsColoursByState) {
    const StylePackage package([](YXMLItem& root) {
        YXMLItem& colors = root.GetRequiredSubItem(u"colors");
        colors.SetAttribute(u"disabledalpha", u"0.5");
        colors.SetAttribute(u"highlightedalpha", u"3");
        colors.SetAttribute(u"dark", u"282828C8");
        root.GetRequiredSubItem(u"contentrendering").GetRequiredSubItem(u"panel").SetAttributeInt(u"invert", 1);
    });
    YTexturedStyle style;
    package.LoadInto(style);
    StyledWindow window(style);
    StyledControl& control = window.Add(YControlType::Panel).AddChild<StyledControl>(YControlType::Static);
    // Half of 255 is 127.5, and the fraction is cut off.
    EXPECT_EQ(style.GetColor(YStdColor::Text, control, {.enabled = false}).alpha, 127);
    // The last two digits of the colour are its opacity, here 200. Three times that would be 600,
    // so it is limited to 255.
    EXPECT_EQ(style.GetColor(YStdColor::Dark, control, {.highlighted = true}).alpha, 255);
    EXPECT_EQ(style.GetColor(YStdColor::Dark, control, {}).red, 0x28);
    // Until this call the panel's setting has no effect on the control, as the line before shows.
    // Afterwards each channel is taken from 255, so 40 becomes 215.
    style.PrepareControl(control);  // its panel decides
    EXPECT_EQ(style.GetColor(YStdColor::Dark, control, {}).red, 255 - 0x28);
    control.options.invertedLook = true;
    // The control's own inversion comes on top of that of its panel, and the two cancel each other
    // out.
    EXPECT_EQ(style.GetColor(YStdColor::Dark, control, {}).red, 0x28);
}

TEST(CaptionBar, HoldsTheButtonsOfItsControl) {
    KnownStyle style;
    StyledWindow window(style);
    auto& panel = window.root.AddChild<YPanel>(u"Band");
    panel.SetSize({200, 100});
    panel.SetCaption(u"Band", YCaptionType::Normal);
    panel.SetCollapsable(true);
    auto made = std::make_unique<YCaptionButton>(u"solo", YContentDataRef::FromText(u"S"));
    made->switchable = true;
    // The panel takes over the button, so from here on it can be reached only through the returned
    // reference.
    YCaptionButton& solo = panel.AddCaptionButton(std::move(made));
    int clicks = 0;
    solo.onClick.AddHandler(&panel, [&](const auto&) { clicks++; });
    window.root.SetSize({300, 200});
    // The control for the caption button must have been made and placed before it is asked for
    // below.
    window.root.PrepareShow();
    EXPECT_EQ(style.GetOuterSize(panel, {100, 50}).height, 50 + 20 + 4 + 5);

    YButton* button = style.GetCaptionButtonControl(panel, solo);
    ASSERT_TRUE(button);
    // Expressed relative to the panel, which is 200 x 100: the button has to lie within the 20
    // rows of the caption bar and in its right half.
    const YRect place = button->GetRect().MovedBy(button->GetWindowPosition() - panel.GetWindowPosition());
    EXPECT_TRUE(place.top >= 0 && place.bottom < 20 && place.left > 100 && place.right < 200) << Text(place);
    button->Click({});
    // The counter is read only after the waiting events were handled, so the test doesn't depend
    // on the click being reported at once.
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(solo.switched.Get());

    const size_t children = panel.GetChildren().size();
    style.ReleaseControl(panel);
    // Releasing twice must do no harm: together the two calls remove exactly one child.
    style.ReleaseControl(panel);
    EXPECT_EQ(panel.GetChildren().size(), children - 1);
    EXPECT_FALSE(style.GetCaptionButtonControl(panel, solo));
}
