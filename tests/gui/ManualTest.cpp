/*
 * Exports the manual of a small window as HTML and checks the page and its pictures, then checks
 * the conversion of help text by itself. Write saves the page in the test's folder and reads it
 * back, and Headings cuts the titles out of it. Pictures are looked up through the src attributes
 * of the page, so page and files must agree.
 */
#include "controls/YManual.h"

#include <gmock/gmock.h>

#include <regex>

#include "controls/YCaptionButton.h"
#include "controls/YHelpToHtml.h"
#include "controls/YKnob.h"
#include "controls/YPanel.h"
#include "gui/TestDesktop.h"
#include "io/YModule.h"
#include "support/TestFolder.h"
#include "support/TestHome.h"

namespace {

class Manual : public testing::Test {
protected:
    // Members are built before this body and destroyed after the destructor's, so the module
    // arrives after the desktop and is released before it.
    Manual() {
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
    }
    ~Manual() override { YReleaseModuleInstance(); }

    std::string Write(YControl& window) {
        YWriteManual(window, YString(folder / "Page.htm"));
        return folder.ReadFile("Page.htm");
    }
    // What stands in headings, without their pictures.
    static std::vector<std::string> Headings(const std::string& page) {
        std::vector<std::string> headings;
        // The lazy match keeps two headings on one line apart. The second expression drops spaces
        // too, so a title of two words comes back as one.
        const std::regex heading("<h[123]>(.*?)</h[123]>"), picture("<img[^>]*>|<span[^>]*>|</span>| ");
        for (std::sregex_iterator i(page.begin(), page.end(), heading), end; i != end; i++)
            headings.push_back(std::regex_replace((*i)[1].str(), picture, ""));
        return headings;
    }

    TestHome home;
    TestFolder folder;
    TestDesktop desktop;
};

}  // namespace

TEST_F(Manual, NamesWhatItTellsOfAndShowsIt) {
    TestWindow window;
    window.SetName(u"Window");
    auto& gate = window.AddChild<YPanel>(u"gate");
    gate.SetCaption(u"Gate", YCaptionType::Normal);
    gate.SetPosition({5, 5});
    gate.SetSize({100, 80});
    // Without caption or help it must not leave an empty heading.
    window.AddChild<YPanel>(u"nameless").SetSize({50, 50});
    YButton& gain = window.AddButton(u"gain/../x", YRect::At({120, 5}, 50, 20));
    gain.SetHelp(u"<NAME>Gain</NAME> makes it louder.<p>Click the <reference><img icon=save> button</reference>.");
    window.AddButton(u"away", YRect::At({5000, 5}, 50, 20)).SetHelp(u"<name>Far</name> away");
    YButton& hostile = window.AddButton(u"hostile", YRect::At({120, 40}, 50, 20));
    hostile.SetHelp(u"<name><script>run()</script></name>\"><img src=x onerror=run()>");
    window.Open();

    std::string page = Write(window);
    EXPECT_THAT(Headings(page), testing::IsSupersetOf({"Window", "Gate", "Gain", "Far"}));
    EXPECT_THAT(Headings(page), testing::Not(testing::Contains("")));
    // "the" already stands before the icon, so no second article is added.
    EXPECT_NE(page.find("Click the <span class=\"reference\">save button</span>."), std::string::npos);
    EXPECT_EQ(page.find("<script"), std::string::npos);
    EXPECT_EQ(page.find("src=x"), std::string::npos);

    // Each picture is there and shows something; a second export leaves others alone.
    folder.WriteFile("images/cat.png", "a cat");
    EXPECT_EQ(Write(window), page);
    const std::regex source("src=\"([^\"]*)\"");
    int pictures = 0;
    for (std::sregex_iterator i(page.begin(), page.end(), source), end; i != end; i++, pictures++) {
        YBitmap picture;
        picture.LoadPNGFile(YString(folder / (*i)[1].str()));
        // An all-black picture fails, as its largest channel is 0 everywhere.
        EXPECT_TRUE(std::ranges::any_of(picture.GetPixels(), [](YColor color) { return color.Largest() > 0; }))
            << (*i)[1];
    }
    EXPECT_GE(pictures, 4);
    EXPECT_EQ(folder.ReadFile("images/cat.png"), "a cat");
}

TEST_F(Manual, TurnsHelpIntoHtml) {
    // Tag names match in either case. An opening p becomes a line break and its end vanishes. An
    // icon turns into its name, after "The" at the start of a sentence and "the" within one; where
    // the label follows, as with Copy, the name is left out. Entities stay, while stray angle
    // brackets are escaped.
    const struct {
        YString help, html;
    } cases[] = {
        {u"<Name>Gain</nAme> up", u"<span class=\"name\">Gain</span> up"},
        {u"<shortcutnop>F1</shortcutnop>", u"<span class=\"shortcutnop\">F1</span>"},
        {u"<p>one</p><p>two</p>", u"<br />one<br />two"},
        {u"<l1>a</l1><l2>b</l2>", u"<h2>a</h2><h1>b</h1>"},
        {u"a &lt;b&gt; &amp; c", u"a &lt;b&gt; &amp; c"},
        {u"no <<< mark-up", u"no &lt;&lt;&lt; mark-up"},
        {u"<img icon=Process> button makes one. Use <img icon=down> button",
         u"The process button makes one. Use the down arrow button"},
        {u"<img icon=clipboardcopy> Copy button copies it.", u"The Copy button copies it."},
        {u"<img icon=\"&lt;b&gt;\"> button", u"The &lt;b&gt; button"},
        {u"", u""},
    };
    for (const auto& [help, html] : cases)
        EXPECT_EQ(YHelpToHtml(help), html) << help;
}
