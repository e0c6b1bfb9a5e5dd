/*
 * Tests the HTTP client and the TCP client below it against small servers on this machine, each of
 * which answers as its test tells it. Most HTTP tests go through Get, which turns a reply, a
 * refusal or an exception into one text that can be compared. For slow look-ups the program has a
 * getaddrinfo of its own, steered by two atomics, as the look-up may run on another thread. The
 * last test only splits addresses and needs no network.
 */
#include "io/YHTTPStream.h"

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <thread>

#include "core/YException.h"
#include "core/YStringList.h"
#include "io/YURL.h"
#include "support/TestServer.h"
#include "support/WaitUntil.h"

namespace {

using Clock = std::chrono::steady_clock;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

const YString kHere = u"127.0.0.1";

// The body of the reply, or what went wrong.
std::string Get(YHTTPStream& stream, const TestServer& server, const YString& path = u"/") {
    try {
        stream.OpenGet(kHere, path, {}, server.GetPort());
        const bool succeeded = stream.SendRequest();
        // SendRequest returns false for a reply such as 404, whose body can still be read. Errors
        // of the connection or the format come as exceptions.
        return (succeeded ? "" : "refused: ") + stream.ReadAllAsText(false).ToUtf8();
    } catch (const YException& failure) {
        return std::string("failed: ") + failure.what();
    }
}

std::string Get(const TestServer& server, const YString& path = u"/") {
    YHTTPStream stream;
    return Get(stream, server, path);
}

std::string Redirect(const std::string& location) { return "HTTP/1.0 302 Found\r\nLocation: " + location + "\r\n\r\n"; }

std::atomic<bool> isResolverSlow;
std::atomic<int> slowLookUps;

}  // namespace

// In the place of the system's, which answers too quickly.
extern "C" __attribute__((visibility("default"))) int getaddrinfo(const char* name, const char* service,
                                                                  const addrinfo* wanted, addrinfo** found) {
    // The look-up hangs until a test clears the flag. The counter goes up before the wait and down
    // after it, so a test can tell whether one is still under way.
    if (std::string_view(name) == "slow.test") {
        slowLookUps++;
        while (isResolverSlow)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        slowLookUps--;
        return EAI_AGAIN;
    }
    // RTLD_NEXT skips this definition. Calling getaddrinfo by its name would only come back here.
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return system(name, service, wanted, found);
}

TEST(HttpStream, SendsWhatServersExpect) {
    const TestServer server(TestServer::Reply("OK"));
    const std::string host = "Host: 127.0.0.1:" + std::to_string(server.GetPort()) + "\r\nConnection: Close\r\n\r\n";
    YHTTPStream stream;
    stream.OpenGet(kHere, u"/my check", {{u"a", u"1"}, {u"b", u"x y&z"}}, server.GetPort());
    EXPECT_TRUE(stream.SendRequest());
    // The length expected below is that of the encoded body: 28 bytes for the text, in which ž
    // alone takes six as %C5%BE, and 3 for "&c=".
    stream.Open(kHere, u"/form.php", {{u"text", u"a & b=ž%"}, {u"c", u""}}, server.GetPort());  // ends the first one
    EXPECT_TRUE(stream.SendRequest());
    // The path has a query already, so the parameters are joined to it with & and not with a
    // second question mark.
    stream.OpenGet(kHere, u"/?x=1", {{u"a", u"1"}}, server.GetPort());
    EXPECT_TRUE(stream.SendRequest());
    EXPECT_THAT(server.GetRequests(), ElementsAre("GET /my%20check?a=1&b=x%20y%26z HTTP/1.0\r\n" + host,
                                                  "POST /form.php HTTP/1.0\r\n"
                                                  "Content-Type: application/x-www-form-urlencoded\r\n"
                                                  "Content-Length: 31\r\n" +
                                                      host + "text=a%20%26%20b%3D%C5%BE%25&c=",
                                                  "GET /?x=1&a=1 HTTP/1.0\r\n" + host));
}

TEST(HttpStream, ReadsReplies) {
    // Without a length the body goes on until the connection ends, and with one it has to be
    // complete. The length of twenty nines doesn't fit into 64 bits, so it must not wrap round to
    // a small number. The long header and the body of one byte over 16 MiB show that a server
    // can't fill the memory.
    const struct {
        std::string reply, body;
    } cases[] = {
        {"HTTP/1.0 200 OK\r\n\r\nto the end", "to the end"},
        {"HTTP/1.0 200\r\ncontent-LENGTH:  3 \r\n\r\nonely", "one"},
        {"HTTP/1.1 404 Not Found\n\ngone", "refused: gone"},
        {"HTTP/1.0 200 OK\r\nContent-Length: 10\r\n\r\nshort", "failed: The server's reply is incomplete."},
        {"", "failed: Invalid HTTP reply header."},
        {"nonsense\r\n\r\n", "failed: Invalid HTTP reply header line."},
        {"HTTP/1.0 200 OK\r\nA: b\r\n", "failed: YHTTPStream reading HTTP reply header."},
        {"HTTP/1.0 200 OK\r\nno colon\r\n\r\n", "failed: YHTTPStream invalid HTTP reply header line."},
        {"HTTP/1.0 302 Found\r\n\r\n", "failed: Requested HTTP header not found."},
        {Redirect("https://127.0.0.1/"), "failed: \"https://127.0.0.1/\" is not an address that can be used."},
        {"HTTP/1.0 200 OK\r\nContent-Length: 99999999999999999999\r\n\r\n", "failed: The server has sent too much."},
        {"HTTP/1.0 200 OK\r\nA: " + std::string(70000, 'x') + "\r\n\r\n", "failed: The server has sent too much."},
        {"HTTP/1.0 200 OK\r\n\r\n" + std::string((16 << 20) + 1, 'x'), "failed: The server has sent too much."},
    };
    for (const auto& [reply, body] : cases)
        EXPECT_EQ(Get(TestServer(reply)), body) << reply.substr(0, 100);
}

TEST(HttpStream, FollowsOneRedirection) {
    // Stands before the server that refers to it, so it is destroyed after it.
    const TestServer other(TestServer::Reply("elsewhere"));
    const TestServer server([&](const TestServer::Client& client, const std::string& request) {
        // The folder of the old address ends at the last slash before the question mark. Counting
        // the one in "a=/b" would lead to /dir/old.php?a=/new.php. The new address holds "://" as
        // well, but only in its query, so it is still a relative one.
        if (request.starts_with("GET /dir/old.php?a=/b "))
            client.Send(Redirect("new.php?c=http://d"));
        else if (request.starts_with("GET /dir/root "))
            client.Send(Redirect("/new.php"));
        else if (request.starts_with("GET /dir/query?a=1 "))
            client.Send(Redirect("?x=1"));
        else if (request.starts_with("GET /other "))
            client.Send(Redirect(other.GetURL()));
        else if (request.starts_with("GET /bare "))
            client.Send(Redirect(other.GetURL().substr(std::string("http:").size())));
        else if (request.starts_with("GET /circle "))
            client.Send(Redirect("/circle"));
        else
            client.Send(TestServer::Reply(request.substr(0, request.find(" HTTP"))));
    });
    EXPECT_EQ(Get(server, u"/dir/old.php?a=/b"), "GET /dir/new.php?c=http://d");
    EXPECT_EQ(Get(server, u"/dir/root"), "GET /new.php");
    EXPECT_EQ(Get(server, u"/dir/query?a=1"), "GET /dir/query?x=1");
    EXPECT_EQ(Get(server, u"/other"), "elsewhere");
    EXPECT_EQ(Get(server, u"/bare"), "elsewhere");
    EXPECT_THAT(other.GetRequests(), testing::Each(StartsWith("GET / HTTP/1.0\r\n")));
    // Only the first redirection is followed. The second is returned as a refusal with an empty
    // body, so a circle comes to an end.
    EXPECT_EQ(Get(server, u"/circle"), "refused: ");
}

TEST(HttpStream, GivesUpInTime) {
    const TestServer silent([](const TestServer::Client& client, const std::string&) { client.Wait(); });
    // Sends a little again and again, so a limit on each single read would never be reached. The
    // time has to count for the whole request.
    const TestServer slow([](const TestServer::Client& client, const std::string&) {
        while (client.Send("HTTP/1.0 "))
            client.Wait(20);
    });
    for (const TestServer* server : {&silent, &slow}) {
        YHTTPStream stream;
        stream.requestTime = std::chrono::milliseconds(200);
        const auto start = Clock::now();
        EXPECT_EQ(Get(stream, *server), "failed: The server has not answered in time.");
        EXPECT_GE(Clock::now() - start, stream.requestTime);
        // Far more than the 200 ms, so that a busy machine doesn't fail the test.
        EXPECT_LT(Clock::now() - start, std::chrono::seconds(20));
    }
}

TEST(HttpStream, CanBeCancelled) {
    const TestServer silent([](const TestServer::Client& client, const std::string&) { client.Wait(); });
    const auto endsAtOnce = [&] {
        std::stop_source user;
        YHTTPStream stream;
        stream.SetPatience({.cancel = user.get_token()});
        Clock::time_point cancelled;
        std::thread click([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            cancelled = Clock::now();
            user.request_stop();
        });
        EXPECT_EQ(Get(stream, silent), "failed: Processing has been cancelled.");
        // Taken before the join, so that the end of the thread isn't counted. The other time is
        // read after the join, when the thread can no longer be writing it.
        const auto end = Clock::now();
        click.join();
        return end - cancelled < std::chrono::milliseconds(100);
    };
    EXPECT_TRUE(test::WaitUntil(endsAtOnce)) << "a busy machine is late now and then, a fault each time";
}

TEST(HttpStream, SurvivesAServerThatLeaves) {
    const TestServer server([](const TestServer::Client&, const std::string&) {});
    YTCPClient client;
    client.Connect(kHere, server.GetPort());
    // The first writes may succeed, as the system takes them into its buffers before it learns
    // that the other end is gone. 100 blocks of 1 MiB are more than it will hold.
    const std::string much(1 << 20, 'x');
    client.Write("GET / HTTP/1.0\r\n\r\n", 18);
    // By default, writing to a closed connection raises SIGPIPE, which would end the whole
    // program. It has to become an exception.
    EXPECT_THROW(
        {
            for (int i = 0; i < 100; i++)
                client.Write(much.data(), much.size());
        },
        YException);
    char byte;
    EXPECT_EQ(client.Read(&byte, 1), 0u);
}

TEST(TcpClient, TellsWhyThereIsNoConnection) {
    const auto failure = [](const YString& host, uint16_t port) {
        try {
            YTCPClient().Connect(host, port);
            return std::string();
        } catch (const YException& exception) {
            EXPECT_EQ(exception.GetCode(), YErrorCode::Network);
            return std::string(exception.what());
        }
    };
    // Relies on nobody listening at port 1. On Linux 111 is ECONNREFUSED.
    EXPECT_EQ(failure(kHere, 1), "Could not connect to a TCP server (host 127.0.0.1, port 1, code 111).");
    EXPECT_EQ(failure(u"no such host", 80), "Could not resolve network name \"no such host\".");
    char byte = 0;
    EXPECT_THROW(YTCPClient().Read(&byte, 1), YException);
    // Even writing nothing needs a connection.
    EXPECT_THROW(YTCPClient().Write(&byte, 0), YException);
}

TEST(TcpClient, KnowsBothEnds) {
    const TestServer server([](const TestServer::Client& client, const std::string&) { client.Wait(); });
    YTCPClient client;
    client.Connect(kHere, server.GetPort());
    EXPECT_EQ(YIPv4ToText(client.GetLocal().GetAddress()), kHere);
    EXPECT_FALSE(client.GetLocal().GetHostName().IsEmpty());
    YNetEntity end;
    // Only the address is handed over, so the name has to come from looking that address up.
    end.SetAddress(client.GetRemote().GetAddress(), {});
    EXPECT_EQ(end.GetHostName(), u"localhost");
}

TEST(TcpClient, NobodyWaitsForALookUpAndItsLibraryStays) {
    isResolverSlow = true;
    // The look-up starts from a library because the test program itself is never unloaded, so it
    // couldn't show what happens when the calling code goes away.
    void* const library = dlopen(LOOKUP_LIBRARY, RTLD_NOW);
    ASSERT_TRUE(library) << dlerror();
    const auto start = Clock::now();
    reinterpret_cast<void (*)(const char*)>(dlsym(library, "LookUp"))("slow.test");
    // The resolver still hangs here, so LookUp must have returned without waiting for it.
    EXPECT_LT(Clock::now() - start, std::chrono::seconds(20));
    dlclose(library);
    // The look-up is still under way after dlclose. If the library had been unmapped, its thread
    // would return into memory that is gone.
    EXPECT_TRUE(test::WaitUntil([] { return slowLookUps == 1; }));
    isResolverSlow = false;
    EXPECT_TRUE(test::WaitUntil([] { return slowLookUps == 0; }));
    // The counter falls just before getaddrinfo returns, so the thread gets time to run the
    // library's code, and to crash here if that is missing.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // it returns into the library now
}

TEST(Url, IsSplit) {
    // The scheme may be missing or in capitals, and port 0 counts as 80. A colon or slash behind
    // the question mark belongs to the query, and a query without a path gets "/" before it.
    const struct {
        YString url;
        YURLParts parts;
    } cases[] = {
        {u"http://host", {u"host", u"/", 80}},
        {u"HTTP://host:8080/a/b?c=d:e", {u"host", u"/a/b?c=d:e", 8080}},
        {u"host:0/x", {u"host", u"/x", 80}},
        {u"http://host:8080?x=1/2", {u"host", u"/?x=1/2", 8080}},
    };
    for (const auto& [url, parts] : cases)
        EXPECT_EQ(YSplitURL(url), parts) << url;
    // A line break in an address would add a header line to the request, here "A: b". Ports end at
    // 65535, so 70000 must be refused and not cut down to 4464.
    for (const YString& url : YStringList{u"https://host/", u"ftp://host", u"http:///x", u"", u"http://a b/",
                                          u"http://host/x\r\nA: b", u"http://host:70000/", u"http://host:-1/"})
        EXPECT_THROW(YSplitURL(url), YException) << url;
}
