/*
 * Runs the exchange of presets against a small server inside the test and checks what the local
 * document holds afterwards. Exchange starts one on the file of the manager. The server passes
 * each request to Answer, which either replies with the published document or unpacks an upload
 * into sent. Tests choose the behaviour beforehand through published, sendReply and
 * whileReceiving, and the number returned by Exchange is that of the presets taken over.
 */
#include "presets/YPresetExchange.h"

#include <gmock/gmock.h>

#include <ctime>

#include "core/YDateTime.h"
#include "core/YException.h"
#include "io/YHexaStream.h"
#include "io/YMemoryStream.h"
#include "presets/PresetFixture.h"
#include "support/TestServer.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

std::string ToHex(std::string_view bytes) {
    YMemoryStream stream(std::as_bytes(std::span(bytes)));
    return stream.ReadAllAsHex(true).ToUtf8();
}

// Publishes one document and takes what users send.
class PresetExchange : public PresetFixture {
protected:
    std::string Answer(const std::string& request) {
        if (request.ends_with("id=Test&cmd=receive")) {
            // Lets a test change the file after the exchange has asked and before it has its
            // answer.
            if (whileReceiving)
                whileReceiving();
            return TestServer::Reply(published);
        }
        EXPECT_THAT(request, HasSubstr("id=Test&cmd=send&data=78DA"));
        // The digits are the last parameter of the request, so they begin behind its last equals
        // sign.
        YMemoryStream digits(std::as_bytes(std::span(request).subspan(request.rfind('=') + 1)));
        YHexaStream bytes(digits);
        YXMLItem document;
        document.LoadCompressed(bytes);
        sent.clear();
        for (const YXMLItem* preset : YCollectPresets(document))
            sent.push_back(YGetPresetCaption(*preset).ToUtf8());
        return TestServer::Reply(sendReply);
    }

    int Exchange() {
        // Without this, an exchange that uploads nothing would show the presets of the one before.
        sent.clear();
        YPresetExchange exchange(manager.GetFile(), u"Test", YString(server.GetURL() + "/exchange.php"));
        exchange.Begin();
        return exchange.Run();
    }

    // Only Theirs and Deep carry an index, and just these two are taken. Unnumbered and Old stay
    // out, and so does the folder Empty, which would have nothing in it.
    std::string published = ToHex(R"(<p><preset name="Theirs" ExchangeIndex="4"/><Directory Name="F">)"
                                  R"(<preset name="Deep" ExchangeIndex="3"/><preset name="Unnumbered"/></Directory>)"
                                  R"(<Directory Name="Empty"><preset name="Old"/></Directory></p>)");
    // The first line decides, whatever its case and the spaces around it; the text behind it is
    // ignored.
    std::string sendReply = " ok \r\nthanks";
    std::function<void()> whileReceiving;
    std::vector<std::string> sent;
    // Declared last and so destroyed first, while the members that Answer uses are still there.
    const TestServer server{
        [this](const TestServer::Client& client, const std::string& request) { client.Send(Answer(request)); }};
};

}  // namespace

TEST_F(PresetExchange, TakesWhatIsNewAndSendsWhatIsOwn) {
    Store(1, u"Mine");
    Store(2, u"Preset 2");
    EXPECT_EQ(Exchange(), 2);
    // Preset 2 is just as new, but a preset with such a name isn't offered to others.
    EXPECT_THAT(sent, ElementsAre("Mine"));
    EXPECT_THAT(GetNames(), ElementsAre("Mine", "Preset 2", "Theirs", "Deep"));

    Store(3, u"Next");
    // Theirs and Deep are known by now, and Mine was marked by the first upload, which leaves only
    // Next to be sent.
    EXPECT_EQ(Exchange(), 0);
    EXPECT_THAT(sent, ElementsAre("Next"));
    EXPECT_EQ(Exchange(), 0);
    EXPECT_THAT(sent, IsEmpty());
    EXPECT_EQ(manager.CountPresets(), 5);
    EXPECT_FALSE(manager.ReadDocument().FindSubItemWithAttribute(u"Directory", u"Name", u"Empty"));
    EXPECT_FALSE(YPresetExchange::IsDue(manager.ReadDocument(), 7));
}

TEST_F(PresetExchange, KeepsWhatOthersStoreMeanwhile) {
    Store(1, u"Mine");
    // The preset is stored while the request is under way. The exchange must therefore merge into
    // the document as it is when saving, not write back an earlier reading.
    whileReceiving = [&] {
        Store(2, u"Meanwhile");
        whileReceiving = nullptr;
    };
    EXPECT_EQ(Exchange(), 2);
    EXPECT_THAT(GetNames(), ElementsAre("Mine", "Meanwhile", "Theirs", "Deep"));
}

TEST_F(PresetExchange, AFailedUploadCostsNothing) {
    Store(1, u"Mine");
    for (const std::string reply : {"", "No\r\n"}) {
        sendReply = reply;
        EXPECT_THROW(Exchange(), YException);
        // What was received is saved although the upload throws. Mine remains unsent, so each
        // later exchange offers it again until the server agrees.
        EXPECT_THAT(GetNames(), ElementsAre("Mine", "Theirs", "Deep"));
    }
    sendReply = "OK";
    EXPECT_EQ(Exchange(), 0);
    EXPECT_THAT(sent, ElementsAre("Mine"));
}

TEST_F(PresetExchange, RefusesWhatIsNoCollectionOfPresets) {
    Store(1, u"Mine");
    // Unpacks to 16777217 spaces, one more than 16 << 20, from a text that is very much shorter.
    const std::string bomb = [] {
        YXMLItem preset(u"preset");
        preset.SetAttribute(u"name", u"N");
        preset.SetText(YString(std::u16string((16 << 20) + 1, u' ')));
        YMemoryStream stream;
        preset.SaveCompressed(stream);
        return std::string(stream.ShareBuffer().Text());
    }();
    const auto compressed = [](const std::string& body) {
        return "<p><preset name=\"N\" compressed=\"1\">" + body + "</preset></p>";
    };
    std::string many = "<p>";
    for (int i = 0; i < 10001; i++)
        many += "<preset name=\"a\"/>";
    // Among these are replies without digits or presets, presets and folders without names, broken
    // or foreign compressed content, too much text, inside a preset as well as around the whole,
    // and 10001 presets. One bad item is enough to refuse the whole reply.
    for (const std::string& reply :
         {std::string(), ToHex("<p/>"), std::string("no digits"), ToHex("<p><preset ExchangeIndex=\"9\"/></p>"),
          ToHex(compressed("78DA00")), ToHex(compressed(ToHex("<other/>"))), ToHex(compressed(ToHex(bomb))),
          ToHex(bomb), ToHex("<p><Directory><preset name=\"a\"/></Directory></p>"), ToHex(many + "</p>")}) {
        published = reply;
        try {
            Exchange();
            ADD_FAILURE() << reply.substr(0, 100);
        } catch (const YException& failure) {
            EXPECT_STREQ(failure.what(), "Could not access the preset exchange server.");
        }
        EXPECT_THAT(GetNames(), ElementsAre("Mine"));
    }
}

// Others wait for the file meanwhile.
TEST_F(PresetExchange, SoonLeavesOutWhatIsNoPreset) {
    std::string others;
    for (int i = 0; i < 200'000; i++)
        others += "<a/>";
    const std::string preset = R"(<preset name="A" ExchangeIndex="1"/>)";
    // The same preset stands at the top, inside an unknown element and inside one within a folder.
    // Only the first counts, so 1 is taken and F isn't created.
    published = ToHex("<p><a>" + preset + "</a>" + preset + "<Directory Name=\"F\"><a>" + preset + "</a>" + others +
                      "</Directory></p>");
    // Measures processor time rather than time on the clock, so waiting doesn't count.
    const std::clock_t start = std::clock();
    EXPECT_EQ(Exchange(), 1);
    EXPECT_LT(std::clock() - start, 3 * CLOCKS_PER_SEC);
    EXPECT_EQ(manager.ReadDocument().GetSubItems().size(), 1u);
}

TEST_F(PresetExchange, NumbersOfTheServerShutNothingOut) {
    // The largest 32-bit number is refused while 999999999 is accepted. Even after that, C with
    // its much lower 5 still arrives, so the highest index seen can't be the measure of what is
    // new.
    published =
        ToHex(R"(<p><preset name="A" ExchangeIndex="2147483647"/><preset name="B" ExchangeIndex="999999999"/></p>)");
    EXPECT_EQ(Exchange(), 1);
    published = ToHex(R"(<p><preset name="C" ExchangeIndex="5"/></p>)");
    EXPECT_EQ(Exchange(), 1);
    EXPECT_THAT(GetNames(), ElementsAre("B", "C"));
}

TEST_F(PresetExchange, NothingThatWasDeletedComesBack) {
    EXPECT_EQ(Exchange(), 2);
    manager.EditDocument([](YXMLItem& document) { return document.RemoveAllSubItems(), true; });
    // An exchange that offers no numbered preset comes in between; it mustn't make the document
    // forget which ones it had already received.
    const std::string numbered = std::exchange(published, ToHex(R"(<p><preset name="Unnumbered"/></p>)"));
    EXPECT_EQ(Exchange(), 0);
    published = numbered;
    EXPECT_EQ(Exchange(), 0);
}

TEST_F(PresetExchange, StartsByItselfAfterSomeDays) {
    // Only whole years count: 365 gives last year, -365 next year and 0 today.
    const auto daysAgo = [](int days) {
        YDateTime date = YDateTime::Now();
        date.year -= days / 365;
        return date.FormatDateTime();
    };
    const struct {
        // A date in the future or one that can't be read counts as due, since otherwise the
        // exchange might not start again for a long time.
        YString last;
        bool isDue;
    } cases[] = {{daysAgo(0), false}, {daysAgo(365), true}, {daysAgo(-365), true}, {u"soon", true}, {u"", true}};
    for (const auto& [last, isDue] : cases) {
        YXMLItem document(u"p");
        document.SetAttribute(u"LastOnlineExchange", last);
        EXPECT_EQ(YPresetExchange::IsDue(document, 7), isDue) << last;
    }
    EXPECT_TRUE(YPresetExchange::IsDue(YXMLItem(u"p"), 7));
}
