/*
 * Builds windows from XML written in the tests and checks which controls, layouts and values come
 * out. LoadedWindow parses the text in its constructor and lets YLayoutLoader fill its window, so
 * a test starts with the controls in place and finds them by name. Structure can be checked right
 * after loading; sizes need the window to be opened first.
 */
#include "controls/YLayoutLoader.h"

#include "controls/YControlValue.h"
#include "controls/YLayoutClient.h"
#include "controls/YSplitter.h"
#include "gui/TestDesktop.h"
#include "io/YMemoryStream.h"
#include "io/YValueNumber.h"

namespace {

struct LoadedWindow : TestDesktop {
    // The parsed element ends with the constructor, so the controls must not need it afterwards.
    explicit LoadedWindow(std::string_view document) {
        YMemoryStream stream(std::as_bytes(std::span(document)));
        YXMLItem element;
        element.Load(stream);
        YLayoutLoader::Load(window, element);
    }
    // Dereferences the result, so the name has to exist. Where a control may be missing, Search is
    // called instead.
    YControl& Find(std::u16string_view name) { return *Search(window, name); }
    // Compares the control itself before going depth first through its children.
    static YControl* Search(YControl& control, std::u16string_view name) {
        if (control.GetName() == name)
            return &control;
        for (const auto& child : control.GetChildren())
            if (YControl* found = Search(*child, name))
                return found;
        return nullptr;
    }

    TestWindow window;
};

}  // namespace

TEST(LayoutLoader, BuildsControlsWhereTheirElementsStand) {
    LoadedWindow loaded(R"(<window><TOP><button id="first" text="one"/>
        <vertical><Button id="inside"/></vertical><button id="after"/></TOP>
        <panel id="free"><static id="label" text="Gain"/><value/><unknown/></panel>
        <left><panel id="client" clientlayout="1"/></left></window>)");
    YControl& window = loaded.window;
    EXPECT_TRUE(dynamic_cast<YLayoutTop*>(loaded.Find(u"first").GetLayout()));
    EXPECT_TRUE(dynamic_cast<YLayoutVertical*>(loaded.Find(u"inside").GetLayout()));
    // The closing vertical tag does not bring the top layout back: after joins the same
    // YLayoutVertical as inside.
    EXPECT_EQ(loaded.Find(u"after").GetLayout(), loaded.Find(u"inside").GetLayout());
    EXPECT_EQ(loaded.Find(u"free").GetLayout(), nullptr);
    // Just the static becomes a child; the value and the unknown element add none, and loading
    // goes on.
    EXPECT_EQ(loaded.Find(u"free").GetChildren().size(), 1u);
    EXPECT_EQ(window.GetClientControl(), &loaded.Find(u"client"));
    EXPECT_EQ(dynamic_cast<YButton&>(loaded.Find(u"first")).GetContent()->GetText(), u"one");
}

TEST(LayoutLoader, WrapsTextsOfSeveralLines) {
    LoadedWindow loaded(R"(<window><vertical>
        <multilinestatic id="text" plastic="1" layoutratioy="0" text="one two three four five six seven"/>
        <static id="line" layoutratioy="0" stml="one &lt;b&gt;two&lt;/b&gt;"/>
        </vertical></window>)");
    const int line = loaded.style.font.GetLineHeight();
    // Set before opening, so that seven words meet a width of 100 and have to wrap. The other text
    // has escaped tags, which the XML parser turns into markup for stml, and it must stay on one
    // line.
    loaded.window.SetWindowRect(YRect::At({0, 0}, 100, 200));
    loaded.window.Open();
    EXPECT_GE(loaded.Find(u"text").GetSize().height, 2 * line);
    EXPECT_FALSE(dynamic_cast<YControlContent&>(loaded.Find(u"line")).GetContent()->IsMultiLine());
}

TEST(LayoutLoader, GivesTextsTheProportionsOfTheScreen) {
    for (const int words : {50, 200, 500}) {
        std::string text;
        // Every third word is longer, so the lines don't all break at the same place.
        for (int i = 0; i < words; i++)
            text += i % 3 ? "some " : "words ";
        LoadedWindow loaded(R"(<window><top><multilinestatic id="text" plasticadaptsize="1" layoutratiox="0"
            layoutratioy="0" text=")" +
                            text + R"("/></top></window>)");
        loaded.window.Open();
        const YSize size = loaded.Find(u"text").GetMinimalSize(), screen = YSizeOf(loaded.window.GetScreenWorkArea());
        // The factor 1.0 avoids a division of integers. On a work area of 1920 by 1080 the aspect
        // would be 1.78, and anything from 1.33 to 2.22 would pass; whole words and lines allow no
        // closer match.
        const double aspect = 1.0 * screen.width / screen.height;
        EXPECT_NEAR(1.0 * size.width / size.height, aspect, 0.25 * aspect) << words;
    }
}

TEST(LayoutLoader, GivesValueControlsTheirValues) {
    LoadedWindow loaded(R"(<window><horizontal>
        <tracker id="range"><value type="frequency" value="100" min="50"/><maxvalue type="frequency"/></tracker>
        <switcher id="choice"><value type="stdfont" value="bold"/></switcher>
        <knob id="none"><value type="nothing"/></knob></horizontal></window>)");
    const auto& range = dynamic_cast<YControlValue&>(loaded.Find(u"range"));
    EXPECT_NEAR(dynamic_cast<YValueNumber<double>&>(*range.GetValue()).Get(), 100, 1e-9);
    EXPECT_TRUE(range.GetMaximum());
    EXPECT_EQ(dynamic_cast<YControlValue&>(loaded.Find(u"choice")).GetValue()->GetText(), u"bold");
    // An unknown type leaves the control without a value, while a value element with no type at
    // all, as below, is an error.
    EXPECT_FALSE(dynamic_cast<YControlValue&>(loaded.Find(u"none")).GetValue());
    YXMLItem withoutType(u"value");
    EXPECT_THROW(YLayoutLoader::CreateValue(withoutType), YException);
}

TEST(LayoutLoader, KnowsEveryControl) {
    // The loop variable is a std::string, so that + below joins texts. A control that is added to
    // the loader has to be added here by hand.
    for (const std::string tag :
         {"control",        "panel",          "container",        "static",        "multilinestatic",
          "button",         "repeaterbutton", "checkbox",         "comboedit",     "edit",
          "multilineedit",  "tabset",         "listbox",          "treecontrol",   "menubar",
          "progressbar",    "scrollbar",      "tracker",          "rotator",       "knob",
          "zoomer",         "splitter",       "switcher",         "directorytree", "filelistbox",
          "vector2deditor", "coloreditor",    "colorselectbutton"}) {
        LoadedWindow loaded("<window><top><" + tag + " id=\"it\"/></top></window>");
        EXPECT_TRUE(LoadedWindow::Search(loaded.window, u"it")) << tag;
        loaded.window.Open();
    }
}
