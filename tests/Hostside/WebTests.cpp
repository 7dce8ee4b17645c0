/*
 * Sends real requests to a small HTTP server that runs on a thread of the test process. The path
 * of a request picks the answer, from a plain echo to one that breaks off or never ends. Most
 * tests send a request and step frames of no length until it is over, while some block in
 * SendAndWait() without frames. The fixture's manual clock decides on silence in the first kind,
 * and real time passes in both.
 */
#include "Hostside/StageFixture.h"
#include "Hostside/Web/WebRequest.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// An HTTP server on this machine that answers one request after the other until it is destroyed. The path of a request
// decides on the answer.
class Server {
public:
    Server() {
        // The port stays 0, so the system picks a free one, which getsockname() then tells.
        sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof place;
        bind(listener, reinterpret_cast<sockaddr *>(&place), size);
        listen(listener, 8);
        getsockname(listener, reinterpret_cast<sockaddr *>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        // Started last, when the listener already takes connections and the address is known.
        thread = std::thread(&Server::Run, this);
    }
    ~Server() {
        // Wakes the thread from accept(), which then fails and ends the loop. The socket is closed
        // only after the join, as the thread uses its number until then.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }

    std::string address;

private:
    void Run() {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
            const std::string request = Read(client);
            const std::string answer = AnswerTo(request);
            // Without the flag, a client that has already gone could end the whole process with a
            // signal.
            send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
            // Sends no more, and waits until the client gives up.
            char ignored = 0;
            // The time limit that Read() set on this socket holds here too, so the wait takes at
            // most 5 seconds. Until it is over, no other request is answered.
            if (Contains(request, " /stall"))
                recv(client, &ignored, 1, 0);
        }
    }

    static std::string Read(int client) {
        const timeval patience{.tv_sec = 5};
        setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        std::string request;
        // Unknown until the head is complete. Then it is the head, the 4 characters that close it
        // and the announced body: a head of 100 with a body of 3 makes 107.
        size_t wanted = std::string::npos;
        char piece[4096];
        while (request.size() < wanted) {
            const ssize_t count = recv(client, piece, sizeof piece, 0);
            if (count <= 0)
                break;
            request.append(piece, size_t(count));
            const size_t head = request.find("\r\n\r\n");
            // Counts only if it is found before the end of the head, since a body may contain the
            // same words.
            const size_t length = request.find("Content-Length: ");
            if (head != std::string::npos)
                wanted = head + 4 + (length < head ? std::stoul(request.substr(length + 16)) : 0);
        }
        return request;
    }

    static std::string AnswerTo(const std::string &request) {
        // Some connections are closed without a request.
        if (request.empty())
            return "";
        const std::string path = Split(request, ' ').at(1);
        const auto withBody = [](std::string_view status, std::string_view body) {
            return "HTTP/1.1 " + std::string(status) +
                   "\r\nX-Part: a\r\nx-part: b\r\nContent-Length: " + std::to_string(body.size()) +
                   "\r\nConnection: close\r\n\r\n" + std::string(body);
        };
        // Returns the whole request, so tests can look at what was really sent.
        if (path == "/echo")
            return withBody("200 OK", request);
        if (path == "/cookie")
            return "HTTP/1.1 204 No Content\r\nSet-Cookie: visit=first\r\nConnection: close\r\n\r\n";
        if (path == "/long")
            return withBody("200 OK", std::string(300'000, 'x'));
        if (path == "/moved")
            return "HTTP/1.1 302 Found\r\nLocation: /echo\r\nContent-Length: 4\r\nConnection: close\r\n\r\ngone";
        // Leads away from HTTP, where a request must not follow.
        if (path == "/trap")
            return "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\nConnection: "
                   "close\r\n\r\n";
        // The body comes in chunks of 3 and 4 bytes, "one" and " two", without a length in the
        // head.
        if (path == "/pieces")
            return "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\none\r\n4\r\n two\r\n0\r\n\r\n";
        // Promises 100 bytes and sends 9. The first path then closes the connection, the second
        // keeps it open.
        if (path == "/cut" || path == "/stall")
            return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this";
        return withBody("404 Not Found", "nothing here");
    }

    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::thread thread;
};

class WebTest : public StageTest {
protected:
    // Waits until `isDone` returns true. The frames have length 0, so game time stands still meanwhile.
    void StepUntil(const std::function<bool()> &isDone) {
        // Each round takes at least a millisecond, so a request that never ends fails the test
        // after a minute or more.
        for (int i = 0; i < 60'000 && !isDone(); ++i) {
            Step(1, TimeSpan());
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // A failure leaves only this function, and the test goes on.
        ASSERT_TRUE(isDone());
    }
    void Finish(WebRequest &request) {
        request.Send();
        StepUntil([&] { return request.IsOver(); });
    }
    static std::string TextOf(const WebRequest &request) { return std::string(ByteView(request.Body()).Text()); }

    Server server;
};

TEST_F(WebTest, SendsWhatItIsGivenAndKeepsTheAnswer) {
    WebRequest post("POST", server.address + "/echo");
    post.SetHeader("Content-Type", "application/json");
    post.SetHeader("X-Empty", "");
    post.SetBody({'{', 0, '}'});
    int completions = 0;
    post.OnCompleted.Add([&] { ++completions; });
    Finish(post);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(post.ResponseCode(), 200);
    EXPECT_EQ(post.Error(), "");
    // Names of headers are found in any spelling, and the values of the two lines that the server
    // sends are joined.
    EXPECT_EQ(post.ResponseHeaders().at("X-PART"), "a, b");
    EXPECT_THAT(TextOf(post), StartsWith("POST /echo HTTP/1.1\r\n"));
    EXPECT_THAT(TextOf(post), testing::HasSubstr("\r\nContent-Type: application/json\r\n"));
    EXPECT_THAT(TextOf(post), testing::HasSubstr("\r\nX-Empty:\r\n"));
    // The body contains a zero byte, so the expected text needs its length of 7: four characters
    // for the end of the head and three for the body.
    EXPECT_THAT(TextOf(post), testing::EndsWith(std::string("\r\n\r\n{\0}", 7)));
    EXPECT_EQ(post.DownloadProgress(), 1);

    // A line break in a value would begin a header of its own.
    EXPECT_THROW(post.SetHeader("X", "a\r\nHost: elsewhere"), ArgumentError);
}

TEST_F(WebTest, TellsAnswersFromFailures) {
    struct Case {
        const char *method;
        std::string address;
        int code;
        bool isConnectionError;
        const char *error;
        const char *body;
    };
    // A 404 is an answer with an error text, not a failed connection. A failure has code 0 even if
    // a status came before it, as with /cut, whose part of the body is kept. After a redirect,
    // POST goes on as GET, while DELETE keeps the 302 as its answer.
    const Case cases[] = {
        {"GET", server.address + "/missing", 404, false, "HTTP/1.1 404 Not Found", "nothing here"},
        {"HEAD", server.address + "/long", 200, false, "", ""},
        {"PUT", server.address + "/echo", 200, false, "", "PUT /echo HTTP/1.1"},
        {"POST", server.address + "/moved", 200, false, "", "GET /echo HTTP/1.1"},
        {"DELETE", server.address + "/moved", 302, false, "", "gone"},
        {"GET", server.address + "/pieces", 200, false, "", "one two"},
        {"GET", server.address + "/cut", 0, true, "", "only this"},
        {"GET", server.address + "/trap", 0, true, "Unsupported protocol", ""},
        {"GET", "file:///etc/hostname", 0, true, "Unsupported protocol", ""},
        {"GET", "http://127.0.0.1:1/", 0, true, "Cannot connect to destination host", ""},
        {"GET", "", 0, true, "", ""},
    };
    for (const Case &each : cases) {
        SCOPED_TRACE(std::string(each.method) + " " + each.address);
        WebRequest request(each.method, each.address);
        Finish(request);
        EXPECT_EQ(request.ResponseCode(), each.code);
        EXPECT_EQ(request.IsConnectionError(), each.isConnectionError);
        EXPECT_THAT(request.Error(), StartsWith(each.error));
        // Needed because StartsWith() accepts any text when it expects an empty one.
        EXPECT_EQ(request.Error().empty(), each.code == 200 || each.code == 302);
        EXPECT_THAT(TextOf(request), StartsWith(each.body));
    }
}

TEST_F(WebTest, EndsWhatIsSilentOrTooLong) {
    WebRequest silent("GET", server.address + "/stall");
    silent.SetSilenceLimit(TimeSpan::FromSeconds(5));
    silent.Send();
    StepUntil([&] { return silent.DownloadedBytes() == 9; });
    EXPECT_FLOAT_EQ(silent.DownloadProgress(), 0.09f);
    // The silence is measured on the manual clock: 4.9 seconds stay below the limit of 5, and 5.1
    // exceed it. The frames have no length, as Step() would otherwise advance the clock further.
    clock.Advance(TimeSpan::FromSeconds(4.9));
    Step(1, TimeSpan());
    EXPECT_FALSE(silent.IsOver());
    clock.Advance(TimeSpan::FromSeconds(0.2));
    Step(1, TimeSpan());
    EXPECT_EQ(silent.Error(), "Request timeout");

    WebRequest greedy("GET", server.address + "/long");
    // One byte less than the answer has.
    greedy.SetSizeLimit(299'999);
    Finish(greedy);
    EXPECT_EQ(greedy.Error(), "The answer is too long");
    EXPECT_EQ(greedy.ResponseCode(), 0);
}

TEST_F(WebTest, EveryBodyHasALengthAndAType) {
    for (const char *method : {"POST", "PUT", "PATCH"}) {
        WebRequest request(method, server.address + "/echo");
        Finish(request);
        // No body was set, and yet its length of 0 and a default type are sent.
        EXPECT_THAT(TextOf(request), testing::HasSubstr("\r\nContent-Length: 0\r\n")) << method;
        EXPECT_THAT(TextOf(request), testing::HasSubstr("\r\nContent-Type: application/octet-stream\r\n")) << method;
    }
}

TEST_F(WebTest, AsksNoProxyForThisMachine) {
    // No proxy is expected to answer at this port, so the request succeeds only if it goes
    // straight to the server.
    setenv("all_proxy", "http://127.0.0.1:1", true);
    WebRequest request("GET", server.address + "/echo");
    Finish(request);
    unsetenv("all_proxy");
    EXPECT_EQ(request.ResponseCode(), 200);
}

TEST_F(WebTest, BlocksWithoutFramesAndSharesCookies) {
    const auto jar = std::make_shared<CookieJar>();
    const auto fetch = [&](const char *path, std::shared_ptr<CookieJar> cookies) {
        WebRequest request("GET", server.address + path);
        request.SetCookies(std::move(cookies));
        request.SendAndWait(TimeSpan::FromSeconds(30));
        return TextOf(request);
    };
    // Fetches on another thread and waits for it, so the jar holds the cookie before the next
    // request needs it.
    std::jthread([&] { fetch("/cookie", jar); }).join();
    EXPECT_THAT(fetch("/echo", jar), testing::HasSubstr("\r\nCookie: visit=first\r\n"));
    EXPECT_THAT(fetch("/echo", nullptr), testing::Not(testing::HasSubstr("Cookie")));

    WebRequest refused("GET", "http://127.0.0.1:1/");
    refused.SendAndWait(TimeSpan::FromSeconds(30));
    EXPECT_EQ(refused.Failure(), WebFailure::NoConnection);

    WebRequest silent("GET", server.address + "/stall");
    // No frame is stepped and the manual clock stands still, so this limit has to run in real
    // time.
    silent.SendAndWait(TimeSpan::FromMilliseconds(20));
    EXPECT_EQ(silent.Failure(), WebFailure::Timeout);

    WebRequest stopped("GET", server.address + "/stall");
    // The stop is asked for at once, perhaps even before the request begins. The temporary thread
    // joins at the end of the statement, so the result can be read in the next line.
    std::jthread([&](std::stop_token stop) { stopped.SendAndWait(TimeSpan::FromHours(1), stop); }).request_stop();
    EXPECT_EQ(stopped.Failure(), WebFailure::Other);
}

struct Steps : DownloadHandler {
    void ReceiveContentLength(int64_t length) override { announced = length; }
    // Counts the piece before the callback can throw. Returning false ends the transfer.
    bool ReceiveData(ByteView piece) override {
        received += piece.size();
        if (onData)
            onData();
        return received <= most;
    }
    void CompleteContent() override { isComplete = true; }

    size_t most = SIZE_MAX;
    int64_t announced = -1;
    size_t received = 0;
    bool isComplete = false;
    Action onData;
};

TEST_F(WebTest, DownloadHandlersTakeTheBodyAndMayEndIt) {
    const auto whole = std::make_shared<Steps>();
    WebRequest request("GET", server.address + "/long");
    request.SetDownloadHandler(whole);
    Finish(request);
    EXPECT_EQ(whole->announced, 300'000);
    EXPECT_EQ(whole->received, 300'000u);
    EXPECT_TRUE(whole->isComplete);
    EXPECT_THAT(request.Body(), IsEmpty());

    const auto refusing = std::make_shared<Steps>();
    refusing->most = 0;
    WebRequest refused("GET", server.address + "/long");
    refused.SetDownloadHandler(refusing);
    Finish(refused);
    EXPECT_TRUE(refused.IsConnectionError());
    EXPECT_FALSE(refusing->isComplete);

    const auto failing = std::make_shared<Steps>();
    // An exception from the handler doesn't reach the test: it is reported on the console, and the
    // request fails.
    failing->onData = [] { throw Error("The disk is full"); };
    WebRequest failed("GET", server.address + "/long");
    failed.SetDownloadHandler(failing);
    Finish(failed);
    EXPECT_TRUE(failed.IsConnectionError());
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("The disk is full")));

    const auto deleting = std::make_shared<Steps>();
    auto deleted = std::make_unique<WebRequest>("GET", server.address + "/long");
    // Destroys the request in the middle of its own callback. The test holds the handler too, so
    // ReceiveData() can still read its members afterwards.
    deleting->onData = [&] { deleted = nullptr; };
    deleted->SetDownloadHandler(deleting);
    deleted->Send();
    StepUntil([&] { return !deleted; });
}

TEST_F(WebTest, RoutinesWaitForRequestsAlsoForAbortedOnes) {
    std::vector<std::string> log;
    class Caller : public Component {
    public:
        // The address is taken by value, since the routine runs on after the caller's string is
        // gone. The request lives in the frame of the routine.
        Routine Ask(std::string address, std::vector<std::string> &log) {
            WebRequest request("GET", address);
            request.Send();
            co_await request;
            log.push_back(std::to_string(request.ResponseCode()));
        }
        Routine Await(std::shared_ptr<WebRequest> request, std::vector<std::string> &log) {
            co_await request;
            log.push_back("aborted");
        }
    };
    auto *caller = SceneObject::New("Caller")->AddComponent<Caller>();
    caller->StartRoutine(caller->Ask(server.address + "/missing", log));
    StepUntil([&] { return !log.empty(); });

    const auto request = std::make_shared<WebRequest>("GET", server.address + "/stall");
    request->OnCompleted.Add([&] { log.push_back("completed"); });
    request->Send();
    caller->StartRoutine(caller->Await(request, log));
    Step();
    // Aborting wakes the routine but doesn't call OnCompleted, so "completed" is missing from the
    // log.
    request->Abort();
    Step();
    EXPECT_THAT(log, ElementsAre("404", "aborted"));
}

}
