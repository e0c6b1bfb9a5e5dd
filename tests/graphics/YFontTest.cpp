/*
 * Checks that fonts are found, loaded, measured and drawn, with real DejaVu and Roboto files from
 * the system's font folder, so the exact widths hold only where these are installed. The usual
 * order is to load a face, set a size and then ask for widths or glyph masks; a size without a
 * face is refused. Drawing goes through a drawer onto a bitmap whose pixels are then counted.
 * Fonts also come from memory, some damaged on purpose, where a YException is as good an answer as
 * a picture.
 */
#include "graphics/YFont.h"

#include <filesystem>
#include <random>

#include "Pictures.h"
#include "io/YModule.h"
#include "support/TestFolder.h"

static const std::string kFonts = "/usr/share/fonts/truetype/dejavu/";

// A file that cannot be opened gives an empty buffer here and no error; the failure only shows
// when a font is loaded from it.
static YSharedBufferRef ReadFont() {
    std::ifstream file(kFonts + "DejaVuSans.ttf", std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    const auto* data = reinterpret_cast<const std::byte*>(bytes.data());
    return YSharedBufferRef({data, data + bytes.size()});
}

static void Load(YFont& font, double size) {
    font.LoadFromFile(YString((kFonts + "DejaVuSans.ttf").c_str()));
    font.SetSize(size);
}

// The fonts lie one folder below the one that is searched and a text file lies in it, so a count
// of 2 shows that subfolders are entered and other files passed over.
TEST(FontList, FindsFacesByNameAndStyle) {
    const TestFolder folder;
    std::filesystem::create_directory(folder / "deeper");
    for (const char* file : {"DejaVuSans.ttf", "DejaVuSans-Bold.ttf"})
        std::filesystem::copy_file(kFonts + file, folder / "deeper/" + file);
    folder.WriteFile("readme.txt", "no font");
    const YFontList fonts{YString((folder / "").c_str())};
    EXPECT_EQ(fonts.GetCount(), 2);

    // Case does not matter in a name, but the name must be complete: "DejaVu" fails even with the
    // last argument true. That argument allows another style of the same name. Bold italic does
    // not exist here, so true gives the plain face and false throws.
    EXPECT_FALSE(fonts.Find(u"dejavu sans", false, false, false).bold);
    const YFontDescriptor& bold = fonts.Find(u"DejaVu Sans", true, false, false);
    EXPECT_TRUE(bold.bold);
    EXPECT_TRUE(bold.path.ToUtf8().ends_with("deeper/DejaVuSans-Bold.ttf")) << bold.path;
    EXPECT_FALSE(fonts.Find(u"DejaVu Sans", true, true, true).bold);
    EXPECT_THROW(fonts.Find(u"DejaVu Sans", true, true, false), YException);
    EXPECT_THROW(fonts.Find(u"DejaVu", false, false, true), YException);
}

TEST(Font, ComesFromTheSystemWhileThereIsAModule) {
    // The second round shows that system fonts can be found again after the first module has been
    // released.
    for (int round = 0; round < 2; round++) {
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
        YFont font;
        font.LoadSystemFont(u"DejaVu Sans", false, false);
        font.SetSize(12);
        EXPECT_EQ(font.GetTextWidth(u"Threshold"), 60);
        EXPECT_THROW(font.LoadSystemFont(u"No Such Face", false, false), YException);
        // The font lives to the end of the round, so it is destroyed after the module has gone.
        YReleaseModuleInstance();
    }
}

TEST(Font, MeasuresItsText) {
    YFont font;
    EXPECT_EQ(font.GetTextWidth(u"Threshold"), 0);
    EXPECT_THROW(font.SetSize(12), YException);
    Load(font, 12);
    EXPECT_EQ(font.GetAscent(), 12);
    EXPECT_EQ(font.GetDescent(), 3);
    EXPECT_EQ(font.GetLineHeight(), 15);
    EXPECT_EQ(font.GetTextWidth(u"Threshold"), 60);
    // The spacing goes behind each of the 9 letters, the last one included: 60 + 9 * 2 = 78.
    font.SetCharSpacing(2);
    EXPECT_EQ(font.GetTextWidth(u"Threshold"), 78);
    font.SetCharSpacing(0);

    font.SetSize(24);
    EXPECT_GT(font.GetTextWidth(u"Threshold"), 110);
    // A refused size must leave the old one in force. At 24 the word is about twice as wide as the
    // 60 pixels at 12, so more than 110 proves that 24 still holds.
    for (double size : {0.0 / 0.0, 1e300, -1e300})
        EXPECT_THROW(font.SetSize(size), YException) << size;
    EXPECT_GT(font.GetTextWidth(u"Threshold"), 110);
}

TEST(Font, SpacesLettersAlikeInEverySize) {
    YFont font;
    font.LoadFromFile(u"/usr/share/fonts/truetype/roboto/unhinted/RobotoTTF/Roboto-Bold.ttf");
    // At this size rounding to whole pixels hardly counts, so the width can serve as the measure
    // for the small sizes. If each of the 10 letters were rounded by itself, the errors could add
    // up to 5 pixels, while only 1 is allowed.
    font.SetSize(1000);
    const double large = font.GetTextWidth(u"Smoothness");
    for (const double size : {10.4, 11.7, 13.0, 16.25, 26.0}) {
        font.SetSize(size);
        EXPECT_NEAR(font.GetTextWidth(u"Smoothness"), large * size / 1000, 1) << size;
    }
}

TEST(Font, TellsHowMuchTextFits) {
    YFont font;
    Load(font, 12);
    const int word = font.GetTextWidth(u"aa"), part = font.GetTextWidth(u"aa a");
    // Fitting counts the letters within the width; wrapping goes back to the last blank, consumes
    // it, but leaves it out of the width. So "aa aa" in the width of "aa a" fits 4 letters but
    // wraps after 3, as wide as "aa". Without a blank the word itself is cut. A line feed ends
    // both, and only wrapping consumes it; a carriage return counts as a letter without width.
    struct {
        const char16_t* text;
        int width, count, used, wrapCount, wrapUsed;
    } cases[] = {
        {u"aa aa", part, 4, part, 3, word},  {u"aa aa", word, 2, word, 3, word}, {u"aaaa", word, 2, word, 2, word},
        {u"aa\naa", 1000, 2, word, 3, word}, {u"a\ra", 1000, 3, word, 3, word},
    };
    for (const auto& [text, width, count, used, wrapCount, wrapUsed] : cases) {
        const auto fit = font.GetCharsFittingWidth(text, width), wrap = font.GetWrapLength(text, width);
        EXPECT_EQ(fit.count, count) << YString(text);
        EXPECT_EQ(fit.width, used) << YString(text);
        EXPECT_EQ(wrap.count, wrapCount) << YString(text);
        EXPECT_EQ(wrap.width, wrapUsed) << YString(text);
    }
}

TEST(Font, MakesTheStylesItLacks) {
    YFont font;
    Load(font, 20);
    const int width = font.GetGlyph(u'l').images[0].mask.GetWidth(), advance = font.GetTextWidth(u"HHHH");
    // Slanting widens the picture of a letter but must not move the next one, whereas making it
    // bold does widen the text. The second call passes false for the slant, yet both styles are
    // set at the end: false does not take a style away.
    font.SetStyle(false, true);
    EXPECT_GT(font.GetGlyph(u'l').images[0].mask.GetWidth(), width);
    EXPECT_EQ(font.GetTextWidth(u"HHHH"), advance);
    font.SetStyle(true, false);
    EXPECT_GT(font.GetTextWidth(u"HHHH"), advance);
    EXPECT_TRUE(font.GetDescriptor().bold && font.GetDescriptor().italic);
}

TEST(Font, DrawsItsTextWithAShadowWhenItIsTall) {
    YBitmap bitmap = Filled(40, 30, kWhite);
    YDrawerToYBitmap drawer(bitmap);
    drawer.SetTextShadow(255);
    // The bitmap is filled anew in each call, so no count includes pixels of an earlier one. The
    // shadow has the inverse colour of the ink: 255 - 250 = 5 and 255 - 0 = 255. Size 8 is too
    // small to get one.
    const auto count = [&](double size, YColor ink, YColor searched) {
        YFont font;
        Load(font, size);
        bitmap.Fill(YColor::Grey(128));
        drawer.AlignedTextOut(&font, {0, 0, 39, 29}, u"HI", YTextFlags::LeftTop, ink, YColorOp::Copy);
        return std::ranges::count(bitmap.GetPixels(), searched);
    };
    EXPECT_GT(count(20, {250, 0, 0}, {250, 0, 0}), 20);
    EXPECT_GT(count(20, {250, 0, 0}, {5, 255, 255}), 5);
    EXPECT_EQ(count(8, {250, 0, 0}, {5, 255, 255}), 0);
    EXPECT_EQ(count(20, {250, 0, 0, 0}, YColor::Grey(128)), 40 * 30);
}

TEST(Font, TakesForeignLettersFromOtherFonts) {
    YFont font;  // it has no Hebrew
    font.LoadFromFile(u"/usr/share/fonts/truetype/roboto/unhinted/RobotoTTF/Roboto-Regular.ttf");
    // The size changes while the font is in use, so the borrowed letters must follow it: about 22
    // pixels high at 40, about 11 at 20.
    for (const double size : {40, 20}) {
        font.SetSize(size);
        const YAlphaMask &alef = font.GetGlyph(u'\u05D0').images[0].mask,
                         &shin = font.GetGlyph(u'\u05E9').images[0].mask;
        EXPECT_NEAR(alef.GetHeight(), 0.55 * size, 0.1 * size);
        EXPECT_FALSE(std::ranges::equal(alef.GetRuns(), shin.GetRuns())) << "both are the box of unknown letters";
    }
}

TEST(Font, DrawsFontsMadeOfDots) {
    // Each row has 9 dots, the highest bit at the left: 8080 is #.......#, 4100 is .#.....#. and
    // FF80 is nine dots set.
    constexpr std::string_view kFile = R"(STARTFONT 2.1
FONT dots
SIZE 8 72 72
FONTBOUNDINGBOX 9 3 0 0
STARTPROPERTIES 4
FONT_ASCENT 7
FONT_DESCENT 1
CHARSET_REGISTRY "ISO10646"
CHARSET_ENCODING "1"
ENDPROPERTIES
CHARS 1
STARTCHAR A
ENCODING 65
SWIDTH 1000 0
DWIDTH 10 0
BBX 9 3 0 0
BITMAP
8080
4100
FF80
ENDCHAR
ENDFONT
)";
    YFont font;
    const auto bytes = std::as_bytes(std::span(kFile));
    font.LoadFromMemory(YSharedBufferRef({bytes.begin(), bytes.end()}));
    font.SetSize(8);
    const YAlphaMask& mask = font.GetGlyph(u'A').images[0].mask;
    EXPECT_EQ(font.GetTextWidth(u"A"), 10);
    ASSERT_EQ(mask.GetHeight(), 3);
    std::string dots;
    // A value between 0 and 255 becomes '?', so the comparison also fails if the dots are smoothed
    // or scaled.
    for (int y = 0; y < 3; y++)
        for (int x = 0; x < mask.GetWidth(); x++)
            dots += mask.GetPixel(x, y) == 255 ? '#' : mask.GetPixel(x, y) == 0 ? '.' : '?';
    EXPECT_EQ(dots, "#.......#.#.....#.#########");
}

TEST(Font, KeepsTheMemoryItReadsFrom) {
    YFont font;
    // The buffer is a temporary that ends with this statement, while the text is measured later,
    // so the font has to keep the bytes alive itself.
    font.LoadFromMemory(ReadFont());
    font.SetSize(12);
    EXPECT_EQ(font.GetTextWidth(u"Threshold"), 60);
}

TEST(Font, DamagedFilesAreDrawnOrRefused) {
    YFont font;
    EXPECT_THROW(font.LoadFromMemory({}), YException);
    const YSharedBufferRef file = ReadFont();
    // The fixed seed makes every run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(3);
    int refused = 0;
    for (int i = 0; i < 300; i++) {
        YSharedBuffer damaged(file.Span().begin(), file.Span().end());
        // Odd rounds scatter the changes over the whole file, even rounds crowd them into its
        // first 2000 bytes. Every fifth file is also cut short.
        for (int change = 0; change < 2000; change++)
            damaged[random() % (i % 2 ? damaged.size() : 2000)] = std::byte(random());
        if (i % 5 == 0)
            damaged.resize(random() % damaged.size());
        try {
            // The same font takes all files in turn, so a refused one must leave it fit for the
            // next load.
            font.LoadFromMemory(YSharedBufferRef(std::move(damaged)));
            font.SetSize(12);
            YBitmap bitmap(100, 30);
            YDrawerToYBitmap drawer(bitmap);
            drawer.AlignedTextOut(&font, bitmap.GetBounds(), u"Threshold \u00E9\uFFFF", YTextFlags::LeftTop, kWhite,
                                  YColorOp::Alphablend);
        } catch (const YException&) {
            refused++;
        }
    }
    EXPECT_GT(refused, 0);
    EXPECT_LT(refused, 300);
}
