#include "StandIns/Backend/BackendFixture.h"

#include "Foundation/Format.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"

#include <netinet/in.h>
#include <sys/resource.h>
#include <unistd.h>

namespace StandIns {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(BackendTest, RequestsArriveInTheirOrderAndAreAnsweredInTheNextFrame) {
    std::vector<std::unique_ptr<WebRequest>> sent;
    for (int i = 0; i < 20; ++i)
        sent.push_back(Begin("GET", Format("/crossdomain.xml?c={0}", i)));
    EXPECT_THAT(backend.Requests(), IsEmpty());
    Step();
    const std::vector<Request> received = backend.Requests();
    ASSERT_EQ(received.size(), sent.size());
    for (size_t i = 0; i < sent.size(); ++i) {
        EXPECT_EQ(sent[i]->ResponseCode(), 200);
        EXPECT_EQ(received[i].query.find("c")->second, ToText(i));
    }
}

TEST_F(BackendTest, FaultsHitTheNextRequestsToAPath) {
    const struct {
        Fault fault;
        int status;
        bool isApplied;
    } cases[] = {
        {Fault::Status(503), 503, false},
        {Fault::Malformed(), 200, false},
        {Fault::CutOff(), 0, true},
        {Fault::Lost(), 0, true},
    };
    for (const auto &each : cases) {
        SCOPED_TRACE(int(each.fault.kind));
        backend.Wipe();
        backend.AddFault("/dsu", each.fault, 2);
        EXPECT_EQ(Ask("nop"), "{'s':true}");
        for (int i = 0; i < 2; ++i) {
            const Answer answer = Post("dsu", "{'u':{}}");
            EXPECT_EQ(answer.status, each.status);
            EXPECT_THROW(Json::Parse(answer.body), JsonError);
            EXPECT_EQ(answer.body.empty(), each.fault.kind == Fault::Kind::Lost || each.status == 503);
        }
        EXPECT_EQ(Ask("dsu", "{'u':{}}"), each.isApplied ? "{'s':true,'v':'3'}" : "{'s':true,'v':'1'}");
    }
}

TEST_F(BackendTest, HeldRequestsGoByTheFramesAndHoldUpNoOthers) {
    backend.AddFault("/terms", Fault::Slow(TimeSpan::FromSeconds(3)));
    backend.AddFault("/terms", Fault::Silent(), 12);
    const auto slow = Begin("GET", "/terms.html");
    std::vector<std::unique_ptr<WebRequest>> silent;
    for (int i = 0; i < 12; ++i)
        silent.push_back(Begin("GET", "/terms.html"));
    EXPECT_EQ(Fetch("GET", "/terms.html").status, 200);

    StepSeconds(2.999);
    EXPECT_FALSE(slow->IsOver());
    StepSeconds(0.001);
    EXPECT_EQ(slow->ResponseCode(), 200);
    StepSeconds(60);
    EXPECT_EQ(silent.back()->Failure(), WebFailure::Timeout);
}

TEST_F(BackendTest, BlockingRequestsAreHeldInRealTime) {
    backend.AddFault("", Fault::Slow(TimeSpan::FromMilliseconds(5)));
    backend.AddFault("", Fault::Silent());
    WebRequest slow("GET", backend.Address() + "/terms.html");
    slow.SendAndWait(TimeSpan::FromSeconds(30));
    EXPECT_EQ(slow.ResponseCode(), 200);
    WebRequest silent("GET", backend.Address() + "/terms.html");
    silent.SendAndWait(TimeSpan::FromMilliseconds(20));
    EXPECT_EQ(silent.Failure(), WebFailure::Timeout);
}

TEST_F(BackendTest, StoppingCutsConnectionsAndKeepsTheAddress) {
    backend.AddFault("", Fault::Silent());
    const auto held = Begin("GET", "/terms.html");
    Step();
    backend.Stop();
    const auto refused = Begin("GET", "/terms.html");
    Step();
    EXPECT_EQ(held->Failure(), WebFailure::Other);
    EXPECT_EQ(refused->Failure(), WebFailure::NoConnection);

    backend.Start();
    backend.Stop();
    backend.Start();
    ResetProcessState();
    EXPECT_EQ(Fetch("GET", "/terms.html").body, "<p>Be kind</p>");
}

// While it exists, the program can only open files whose descriptors are below `end`.
struct FileLimit {
    explicit FileLimit(int end) {
        getrlimit(RLIMIT_NOFILE, &before);
        const rlimit limit{.rlim_cur = rlim_t(end), .rlim_max = before.rlim_max};
        setrlimit(RLIMIT_NOFILE, &limit);
    }
    ~FileLimit() { setrlimit(RLIMIT_NOFILE, &before); }

    rlimit before{};
};

TEST_F(BackendTest, ItStopsAlsoWhileTheProgramCanOpenNoMoreFiles) {
    backend.AddFault("", Fault::Silent());
    const auto held = Begin("GET", "/terms.html");
    Step();
    const FileLimit standardStreams(3);
    backend.Stop();
}

TEST_F(BackendTest, AFileOfTheSeedThatCannotBeReadIsNotCalledMissing) {
    const std::filesystem::path folder = NewFolder({{"file.json", "{}"}});
    // Stops the thread that waits for connections, since it holds a descriptor.
    backend.Stop();
    const int next = dup(0);
    close(next);
    const FileLimit onlyTheFolder(next + 1);
    EXPECT_THROW(backend.ReadSeed(folder), FileError);
}

// Keeps a port bound, so that the system assigns it to no other socket.
struct KeptPort {
    explicit KeptPort(int port) {
        constexpr int yes = 1;
        setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        const sockaddr_in place{
            .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(bind(descriptor, reinterpret_cast<const sockaddr *>(&place), sizeof place), 0);
    }
    ~KeptPort() { close(descriptor); }

    const int descriptor = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

TEST_F(BackendTest, ALaterStartFindsItsPortItsPlayersAndItsFirstStart) {
    const BackendSettings settings{
        .seedFolder =
            NewFolder({{"config/sale.json", "[{'@afterFirstStart':60},{'@afterFirstStartInSeconds':-1},"
                                            "{'@afterFirstStartInSeconds':{'from':5,'every':10,'count':2}}]"}}),
        .databaseFile = NewFolder() / "backend/data.sqlite",
        .isStepped = true};
    std::string address;
    std::optional<KeptPort> port;
    {
        Backend first(settings);
        first.Start();
        address = first.Address();
        Ask("dsu", "{'u':{'level':3}}");
        first.Steer()->MoveClock(TimeSpan::FromSeconds(1));
        first.Stop();
        port.emplace(std::stoi(Split(address, ':').back()));
    }
    clock.SetUtcNow(DateTime(2025, 1, 1));
    Backend second(settings);
    port.reset();
    second.Start();
    EXPECT_EQ(second.Address(), address);
    using std::filesystem::perms;
    EXPECT_EQ(status(settings.databaseFile).permissions(), perms::owner_read | perms::owner_write);
    EXPECT_EQ(Text(second.Steer<LiveConfiguration>()->Tree()),
              "{'sale':[1704067260000,1704067199,[1704067205,1704067215]]}");
    EXPECT_EQ(Exchange("ts"), "{'ts':1735689601016}");
    EXPECT_EQ(Ask("srcv"), "{'s':true,'u':{'level':3}}");
    device = "tablet";
    EXPECT_EQ(Ask("srcv"), "{'s':true}") << "A seeded id has come again";

    // A stopped backend keeps its port, so another one gets a different port.
    second.Stop();
    EXPECT_NE(Backend(settings).Address(), address);
    EXPECT_THROW(Backend({.port = std::stoi(Split(address, ':').back())}), PortError);
}

TEST_F(BackendTest, AFaultyFileOfTheSeedIsNamedAndLeftOutButAFaultyDatabaseKeepsItFromStarting) {
    for (const char *text : {"\n{", "{\n'@bundle':'missing'}", "{\n'@afterFirstStrat':1}"}) {
        backend.ReadSeed(NewFolder({{"config/game.json", text}, {"config/other.json", "1"}}));
        EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::StartsWith("backend/config/game.json:2: ")));
        EXPECT_EQ(Text(backend.Steer<LiveConfiguration>()->Tree()), "{'other':1}");
    }
    EXPECT_THROW(Backend({.databaseFile = NewFolder({{"data", std::string(2000, 'x')}}) / "data"}), DatabaseError);
    EXPECT_NO_THROW(TestBackend("content/backend"));
}

TEST_F(BackendTest, APackedBodyMayNotBeLargerThanAnyOther) {
    // Lost answers don't affect the later answers of the same threads.
    backend.AddFault("", Fault::Lost(), 4);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(Fetch("GET", "/terms.html").status, 0);
    WebRequest request("POST", ServerRoot::Address() + "/gs/tarrowby/nop");
    request.SetHeader("Content-Encoding", "gzip");
    request.SetBody(GZipCompress(ByteView(std::string(9 << 20, ' '))));
    request.Send();
    Step();
    EXPECT_EQ(request.ResponseCode(), 413);
}

TEST_F(BackendTest, PathsAreMatchedStepByStepAndUnknownOnesAreTold) {
    const auto echo = [](const Request &request) { return Answer::OfJson(request.arguments.at("id")); };
    backend.Steer()->OnPath("PUT", "/clubs/{id}", echo);
    backend.Steer()->OnPath("PUT", "/clubs/mine", [](const Request &) { return Answer::OfStatus(204); });
    EXPECT_EQ(Fetch("PUT", "/clubs/a%2Fb+c", std::string(2 << 20, 'x')).body, "\"a/b+c\"");
    EXPECT_EQ(Fetch("PUT", "/clubs/mine").status, 204);
    EXPECT_EQ(Fetch("HEAD", "/terms.html").status, 200);

    EXPECT_EQ(Fetch("GET", "/clubs/a").status, 404);
    EXPECT_EQ(Ask("xyz"), "404");
    EXPECT_EQ(Ask("aOp", "{'n':'xyz'}"), "{'s':false,'m':'There is no operation xyz'}");
    EXPECT_THAT(backend.TakeUnknown(), ElementsAre("GET /clubs/a", "request xyz", "operation xyz"));

    WebRequest elsewhere("GET", "http://127.0.0.1:1/events");
    elsewhere.Send();
    EXPECT_THAT(backend.TakeUnknown(), ElementsAre("http://127.0.0.1:1/events"));
}

TEST_F(BackendTest, ABadRequestChangesNothing) {
    Ask("dsu", "{'u':{'level':3}}");
    for (const char *body : {"", "[]", "{'u':7}", "{'u':{'level':4},'_':{'e':{'a':'x'}}}", "{'u':{'level':4},'_':7}",
                             "{'v':'1','u':[['level',4],7]}", "{'v':'1','u':[['level',4],[]]}"}) {
        EXPECT_EQ(Ask("dsu", body), "400") << body;
        EXPECT_EQ(Ask("srcv"), "{'s':true,'u':{'level':3}}") << body;
    }
}

TEST_F(BackendTest, BundlesAreServedByTheHashOfTheirArchive) {
    backend.Steer<LiveConfiguration>()->Change("asset", Tree("{'@bundle':'festive'}"));
    const Value hash = backend.Steer<LiveConfiguration>()->Tree()["asset"];
    const std::string path = "/cdn/android/1.0/title/";
    const Answer answer = Fetch("GET", path + std::string(hash.AsText()));
    EXPECT_EQ(ToHex(Md5(answer.body)), hash.AsText());
    EXPECT_THAT(answer.body, HasSubstr("pictures/Title.svg"));
    // The entry's time and date: noon of 1 January 2000.
    EXPECT_EQ(ToHex(answer.body.substr(10, 4)), "00602128");

    EXPECT_EQ(Fetch("GET", path + ToHex(Md5("festive"))).body, answer.body);
    EXPECT_EQ(
        Fetch("GET", path + std::string(hash.AsText()), "", {{"If-None-Match", answer.headers.at("ETag")}}).status,
        304);
    EXPECT_EQ(Fetch("GET", path + std::string(32, '0')).status, 404);
}

}
