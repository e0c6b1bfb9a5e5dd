/*
 * Runs the dialogs that talk to the maker's web pages against a local test server, and checks the
 * message shown, the requests sent and whether the form stays open. Such a dialog waits for its
 * message to be answered, so Answer() is queued before the click or call that leads to it; it
 * stores the text in message and presses the key. The maker's address is passed in, so a test
 * decides which server replies.
 */
#include <gmock/gmock.h>

#include <thread>

#include "adapter/editor/NoteWindowWithAttachement.h"
#include "adapter/editor/YSubmission.h"
#include "adapter/editor/YUpdateCheck.h"
#include "adapter_editor/EditorWindowsFixture.h"
#include "controls/YEdit.h"
#include "controls/YStatic.h"
#include "io/YFile.h"
#include "lists/YMenu.h"
#include "support/TestServer.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr char kNoReply[] = "none";

struct MakerPages : EditorTest {
    MakerPages() { window.Open(); }
    // A test hands RecordOpened() the address of a local list. Taking it back here also covers a
    // test that an ASSERT has ended early.
    ~MakerPages() override { YFile::RecordOpened(nullptr); }

    static YControl* Find(YControl& parent, const YString& name) {
        for (const auto& child : parent.GetChildren()) {
            if (child->GetName() == name)
                return child.get();
            if (YControl* found = Find(*child, name))
                return found;
        }
        return nullptr;
    }
    // The text of the next message, which is answered by that key. The clock runs ahead of the threads meanwhile.
    void Answer(int key) {
        // The reply comes from other threads, so the message may not be there yet. In that case
        // the handler sleeps a millisecond of real time to let them work, advances the simulated
        // clock by 60 and queues itself again. It captures the key by value, because Answer() has
        // long returned by then.
        user.WhenIdle([this, key] {
            YControl* info = Find(*windows.GetWindows().back(), u"Info");
            if (!info) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                user.Advance(60);
                return Answer(key);
            }
            message = dynamic_cast<YControlContent&>(*info).GetContent()->GetText().ToUtf8();
            user.Key(key);
        });
    }

    TestWindow window;
    std::string message;
};

}  // namespace

TEST_F(MakerPages, TellOfNewVersions) {
    // A reply counts when its first line is OK, in either case and with either line ending, and a
    // version follows. So 7.11 is new and 7.10 is not, a web page with an 8 in its second line is
    // no offer, and a status of 500 outweighs a valid body.
    const struct {
        std::string reply, message;
        bool opensPage = false;
    } cases[] = {{TestServer::Reply("OK\n7.10\n"), "No new updates"},
                 {TestServer::Reply("ok\r\n7.11\r\n"), "newer version 7.11 available", true},
                 {TestServer::Reply("<b>Welcome</b>\n8\n"), "No new updates"},
                 {TestServer::Reply("OK"), "Couldn't connect"},
                 {TestServer::Reply("OK\n7.11\n", "500 Broken"), "Couldn't connect"}};
    for (const auto& [reply, expected, opensPage] : cases) {
        const TestServer server(reply);
        // Kept in a named string, because the maker is given a pointer to its characters.
        const std::string url = server.GetURL();
        const YMaker maker{"Test", url.c_str(), "", 0};
        YStringList opened;
        YFile::RecordOpened(&opened);
        Answer(native::kEnter);
        YCheckForUpdates(window, maker);
        EXPECT_THAT(message, HasSubstr(expected)) << reply;
        ASSERT_EQ(opened.GetCount(), opensPage ? 1 : 0) << reply;
        if (opensPage) {
            EXPECT_EQ(opened[0].ToUtf8(), url + "/updatecheck.php?cmd=redirect&product=Quellform");
        }
        EXPECT_THAT(server.GetRequests(),
                    ElementsAre(HasSubstr("GET /updatecheck.php?cmd=check&product=Quellform HTTP/1.0\r\n")));
    }
}

TEST_F(MakerPages, KeepANoteUntilItHasArrived) {
    std::atomic<bool> isBroken = true;
    const TestServer server([&](const TestServer::Client& client, const std::string&) {
        // An empty body means success and other text is an error to be shown. This one has 100011
        // characters, of which the message below keeps 1000.
        client.Send(TestServer::Reply(isBroken ? "<b>Full</b>" + std::string(100000, '!') : ""));
    });
    const std::string url = server.GetURL();
    const YMaker maker{"Test", url.c_str(), "", 1000};
    NoteWindow form(window, maker);
    form.ShowModeless();
    Pump();
    auto& text = dynamic_cast<YEdit&>(*Find(form, u"text"));
    const auto submit = [&] {
        user.Advance(200);
        Answer(native::kEscape);
        Click(*Find(form, u"okbutton"));
    };
    // The text is still empty, so the form refuses by itself. That is why three submissions lead
    // to just two requests at the end.
    submit();
    EXPECT_EQ(message, "You did not specify any note.");
    text.SetText(u"Hello & goodbye");
    dynamic_cast<YEdit&>(*Find(form, u"email")).SetText(u"a@b.c");
    submit();
    EXPECT_THAT(message, testing::StartsWith("<b>Full</b>!!!"));
    EXPECT_EQ(message.size(), 1000u);
    EXPECT_TRUE(form.IsWindowVisible());
    EXPECT_EQ(text.GetText(), u"Hello & goodbye");
    isBroken = false;
    submit();
    EXPECT_EQ(message, "Your note has successfully been posted.");
    EXPECT_FALSE(form.IsWindowVisible());
    ASSERT_EQ(server.GetRequests().size(), 2u);
    EXPECT_THAT(server.GetRequests()[1],
                HasSubstr("email=a%40b%2Ec&text=Hello%20%26%20goodbye&subject=QUELLFORM%20%28PROG%29&hash="));
    // The maker's last field is added to the number: 2026 + 1000 = 3026.
    EXPECT_EQ(YMakeSubmissionCheckCode(2026, maker), u"3026");
}

TEST_F(MakerPages, TakeThePresentSettingsAsAPreset) {
    std::atomic<bool> isBroken = true;
    const TestServer server([&](const TestServer::Client& client, const std::string&) {
        client.Send(TestServer::Reply(isBroken ? "Full" : ""));
    });
    const std::string url = server.GetURL();
    const YMaker maker{"Test", url.c_str(), "", 0};
    // A copy, so that the shared edition keeps its own maker. The local maker has to outlive the
    // plugin and the form, hence the order of these declarations.
    YEdition edition = kFullEdition;
    edition.maker = &maker;
    TestPlugin plugin(edition);
    plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Ratio"), 1);
    NoteWindowWithAttachement form(window, plugin);
    form.ShowModeless();
    Pump();
    const auto submit = [&] {
        user.Advance(200);
        Answer(native::kEscape);
        Click(*Find(form, u"okbutton"));
    };
    auto& name = dynamic_cast<YEdit&>(*Find(form, u"name"));
    name.SetText(u"\u017D & co");
    submit();
    EXPECT_EQ(message, "Full");
    EXPECT_TRUE(form.IsWindowVisible());
    EXPECT_EQ(name.GetText(), u"\u017D & co");
    isBroken = false;
    submit();
    EXPECT_EQ(message, "Your preset has successfully been submitted.");
    EXPECT_FALSE(form.IsWindowVisible());

    ASSERT_EQ(server.GetRequests().size(), 2u);
    const std::string request = server.GetRequests()[1];
    EXPECT_THAT(request, HasSubstr("email=&text=TESTING%20PRESET%0AName%3A%20%C5%BD%20%26%20co%0A&subject=QUELLFORM%20"
                                   "%28PRESET%29&hash="));
    EXPECT_THAT(request, HasSubstr("&attachementname=Quellformpresets20"));
    const std::string mark = "&attachementhex=";
    YMemoryStream stream;
    // Takes everything after the mark as hex digits, so the attachment has to be the last field of
    // the request. Writing leaves the position at the end, and Load() needs it back at the start.
    stream.WriteHexText(YString(request.substr(request.find(mark) + mark.size())));
    stream.Seek(0);
    YXMLItem document;
    document.Load(stream);
    EXPECT_EQ(document.GetName(), u"TESTINGPRESET");
    const YXMLItem& preset = *document.FindSubItem(u"preset");
    EXPECT_EQ(preset.GetAttribute(u"name"), u"TEST \u017D & co");
    EXPECT_EQ(document.FindSubItem(u"AUTHOR")->GetAttributes().size(), 1u);
    // A fresh plugin shows that the ratio travels in the attachment itself and is not just left
    // over in the first one.
    TestPlugin other;
    other.LoadPresetSettings(preset);
    EXPECT_EQ(other.GetParameter(other.FindParameterIndex(u"Processor 1 - Ratio")), 1);
}

TEST_F(MakerPages, AreGreyWithoutAnAddress) {
    for (const bool isKnown : {false, true}) {
        const YMaker maker{"Test", isKnown ? "http://localhost:1" : "", isKnown ? "help@localhost" : "", 0};
        YEdition edition = kFullEdition;
        edition.maker = &maker;
        OpenPlugin open(*this, edition);
        std::vector<int> grey;
        user.WhenIdle([&] {
            const auto& menu = dynamic_cast<YMenu&>(*windows.GetWindows().back());
            // Collects the disabled entries in menu order, leaving out those without a positive
            // id. Escape then closes the menu, so none of the pages is asked for.
            for (int i = 0; i < menu.GetItemCount(); i++)
                if (!menu.GetItemAt(i).isEnabled && menu.GetItemAt(i).id > 0)
                    grey.push_back(menu.GetItemAt(i).id);
            user.Key(native::kEscape);
        });
        open.Press(u"settings");
        EXPECT_EQ(grey, isKnown ? std::vector<int>() : std::vector({9, 10, 11, 12, 13}));  // the last ones
    }
}
