#include "CountAllocations.h"
#include "Foundation/Describe.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/async/AsyncOpHelper.h"
#include "GameServices/async/ResponseCache.h"
#include "GameServices/connection/BackendConnection.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/events/ServerEvents.h"
#include "GameServices/net/Network.h"
#include "GameServices/servertime/ServerTime.h"
#include "GameServices/services/ServerInformation.h"
#include "StandIns/Backend/Protocol/Gateway.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/ServerEvents.h"

namespace gs::connection {

using data::Data;
using StandIns::Answer;
using StandIns::Fault;
using testing::ElementsAre;
using testing::HasSubstr;

// A client that sends nothing by itself.
class ClientProtocol : public GSClientTest {
protected:
    // The backend answers getShop with its own parameters, so the id in a result tells which call
    // it belongs to.
    ClientProtocol() {
        Use("gs.state.StateManager", "gs.state.NullStateManager");
        backend.Steer<StandIns::Gateway>()->OnOperation("getShop",
                                                        [](const StandIns::Call &call) { return call.parameters; });
    }

    // Each answer adds an entry to `envelopes`, so a callback that runs twice shows up as two
    // entries. The timeout is in milliseconds, and the returned number is what Cancel takes.
    uint32_t Post(int32_t timeout = 0, bool immediate = false) {
        return Service<Connection>().Post(
            "nop", {}, [this](const Dictionary &envelope) { envelopes.push_back(envelope); }, timeout, immediate);
    }
    // Sends a request, and returns the envelope of its answer.
    Dictionary Exchange(double seconds = 0.1) {
        // Drops what earlier requests left behind, since the count below must be about this
        // request alone.
        envelopes.clear();
        Post();
        Wait(seconds);
        // With no answer or several, the result holds just their number. It then has no "success",
        // and Succeeds gives false.
        return envelopes.size() == 1 ? envelopes[0] : Dictionary{{"answers", envelopes.size()}};
    }
    bool Succeeds() { return Data::Opt<bool>(Exchange(), "success", false); }
    // Gives the JSON text of a part of the last request's body, so text comes with its quotes and
    // a path that is not there reads as "null". At least one request must have reached the
    // backend.
    std::string LastSent(std::string_view path) {
        return Json::Stringify(Data::Opt<Value>(backend.Bodies("/nop").back(), path, nullptr));
    }
    std::string LastHeader(const std::string &name) { return backend.Requests("/nop").back().Header(name); }

    // Asks for a shop, and adds its id or the error to `results`.
    void GetShop(int id) {
        // A response without "r" counts as refused, and its error message is kept in place of the
        // id. Both kinds land in one list, in order of arrival.
        Service<async::AsyncOpManager>().AsyncOp("getShop", {{"id", id}}, [this](const Dictionary &response) {
            results.push_back(Data::Get<std::string>(response, response.Has("r") ? "r.id" : "_error.message"));
        });
    }
    // Empties the list as it returns it, so the next call reports only what has come since.
    std::vector<std::string> TakeResults(double seconds = 0.1) {
        Wait(seconds);
        return std::exchange(results, {});
    }
    net::NetworkResponse Download(std::shared_ptr<Stream> stream, bool isAsync) {
        net::NetworkResponse result;
        // Stays -1 if the callback has not run by the end of the wait, so a missing response
        // cannot pass for a successful one.
        result.Status = -1;
        Service<net::Network>().Load(net::NetworkRequest({.url = backend.Address() + "/crossdomain.xml",
                                                          .downloadStream = std::move(stream),
                                                          .streamUseAsync = isAsync,
                                                          .callback = [&](const auto &response) { result = response; },
                                                          .ignoreConnectivity = true}));
        Wait(0.1);
        return result;
    }

    // Filled by Post. A test that calls Post directly has to clear it itself if it sends more than
    // once.
    std::vector<Dictionary> envelopes;
    // Shared by shop ids, event types, clock changes and helper outcomes. It belongs to the
    // fixture and not to the client, so it outlasts a Restart.
    std::vector<std::string> results;
};

// The first request can only name the device. Its answer brings the client id, which the following
// requests carry instead.
TEST_F(ClientProtocol, TheClientIdIsLearntKeptAndGivenUpWhenRefused) {
    Use("gs.security.Authentication", "gs.security.HMACAuthentication");
    Start();
    EXPECT_TRUE(Succeeds());
    const std::string id = backend.Player();
    EXPECT_EQ(LastHeader("X-GS-DeviceId"), "device-1");
    EXPECT_THAT(LastHeader("Authorization"), HasSubstr("GS-HMAC-SHA256 Credential=\"device-1\""));
    EXPECT_TRUE(Succeeds());
    // Joined, the two headers equal the bare id only if they are not both sent.
    EXPECT_EQ(LastHeader("X-GS-ClientId") + LastHeader("X-GS-DeviceId"), id);

    // The id is known again before a request has been made, so it must have been kept across the
    // restart.
    Restart();
    EXPECT_EQ(Service<services::ServerInformation>().GetMap()["clientId"].AsText(), id);
    EXPECT_TRUE(Succeeds());
    EXPECT_EQ(LastHeader("X-GS-Last-ClientId"), id);

    // An id with a line break cannot go into a header. The client has to ignore it and keep the
    // old one, while the request itself still succeeds.
    Answer unusable = Answer::OfJson(Dictionary{{"_h", Dictionary{{"x-gs-clientid", "two\nlines"}}}});
    backend.AddFault("/nop", Fault::Scripted(std::move(unusable)));
    EXPECT_TRUE(Succeeds());
    EXPECT_EQ(Service<Connection>().ClientId(), id);

    // One refusal is hidden from the caller, because the client sends again and the fault is used
    // up. Two in a row use up the retry as well, and the 403 comes through.
    backend.AddFault("/nop", Fault::Status(403));
    EXPECT_TRUE(Succeeds());
    backend.AddFault("/nop", Fault::Status(403), 2);
    EXPECT_EQ(Data::Get<int>(Exchange(), "statusCode"), 403);
}

TEST_F(ClientProtocol, EveryFaultEndsInOneEnvelopeAndTheNextRequestPasses) {
    Start();
    // Only the start of each message is compared, since details may follow it. The last answer
    // carries an error together with an unusable client id, and the error must still reach the
    // caller.
    const std::pair<Fault, std::string> cases[] = {
        {Fault::Status(500), "Server error: 500 - "},
        {Fault::Malformed(), "Bad response from server"},
        {Fault::CutOff(), "Connection error: ConnectFailure - "},
        {Fault::Lost(), "Connection error: ConnectFailure - "},
        {Fault::Silent(), "Connection error: Timeout - "},
        {Fault::Scripted(Answer::OfBytes(R"({"_error":"no","_h":{"X-GS-ClientId":"a\nb"}})", "application/json")),
         "no"},
    };
    for (const auto &[fault, error] : cases) {
        backend.AddFault("/nop", fault);
        // The long wait is for the silent fault, which ends only when the transport gives up.
        EXPECT_THAT(Data::Opt<std::string>(Exchange(15.2), "error", ""), testing::StartsWith(error));
        EXPECT_TRUE(Succeeds()) << error;
    }

    backend.Stop();
    auto &checker = Service<checker::ConnectionChecker>();
    // Succeeds is evaluated first, so the failed request has already been noticed when the
    // connectivity is read. The next request is then answered with "No connectivity.".
    EXPECT_FALSE(Succeeds() || checker.HasConnectivity());
    EXPECT_EQ(Data::Get<std::string>(Exchange(), "networkMessage"), "No connectivity.");
    backend.Start();
    // One successful exchange is enough to bring the connectivity back.
    EXPECT_TRUE(Succeeds() && checker.HasConnectivity());
}

// The request may take 2 seconds and its answer needs 3. The wait of 4 seconds also covers the
// late answer, which must not add a second envelope to the timeout.
TEST_F(ClientProtocol, TheQueueTimesOutBeforeTheTransport) {
    Start();
    Wait(0.1);
    for (const bool immediate : {false, true}) {
        envelopes.clear();
        backend.AddFault("/nop", Fault::Slow(TimeSpan::FromSeconds(3)));
        Post(2000, immediate);
        Wait(4);
        ASSERT_EQ(envelopes.size(), 1);
        EXPECT_EQ(Json::Stringify(envelopes[0]), R"({"timeout":true})");
    }
}

// The first request is still held up when the disconnect sends it again. By the end of the wait
// the delayed answer and the 3 second timeout are both past, and neither may add to the one
// envelope.
TEST_F(ClientProtocol, ADisconnectSendsAgainAndTheFirstAnswerWins) {
    Start();
    backend.AddFault("/nop", Fault::Slow(TimeSpan::FromSeconds(1)));
    Post(3000);
    Wait(0.2);
    Service<BackendConnection>().OnDisconnect();
    Wait(4);
    EXPECT_EQ(backend.Requests("/nop").size(), 2);
    ASSERT_EQ(envelopes.size(), 1);
    EXPECT_TRUE(envelopes[0].Has("params"));
}

TEST_F(ClientProtocol, WhatIsCancelledOrDisposedIsNeverHeard) {
    // Slows the connectivity probe down, so the request is still waiting in the client when it is
    // cancelled and never reaches the backend.
    backend.AddFault("/crossdomain.xml", Fault::Slow(TimeSpan::FromSeconds(1)), 2);
    Start();
    const uint32_t waitingForItsProbe = Post(0, true);
    Service<Connection>().Cancel(waitingForItsProbe);
    // A cancelled request is forgotten at once, so its number is unknown the second time.
    EXPECT_THROW(Service<Connection>().Cancel(waitingForItsProbe), MissingKeyError);
    Wait(2);
    EXPECT_THAT(backend.Requests("/nop"), testing::IsEmpty());

    // Takes the whole client down from inside a callback while the second request is pending.
    // Neither the answer nor the 1 second timeout of that request may be heard afterwards.
    Service<Connection>().Post("nop", {}, [](const Dictionary &) { GS::Reset(); });
    Post(1000);
    Wait(2);
    EXPECT_FALSE(GS::GetAPI());
    EXPECT_THAT(envelopes, testing::IsEmpty());
}

TEST_F(ClientProtocol, TheDescriptionGoesAlongUntilItIsAcknowledgedAsItIs) {
    Start();
    auto &info = Service<services::ClientInformation>();
    Post();
    // Set after the request was posted and before its answer. The acknowledgement must not cover
    // the new token, which therefore goes along with the next request.
    info.SetIdentifier("deviceToken", "t");
    Wait(0.1);
    EXPECT_EQ(LastSent("_.i"), R"({"force":true})");
    Exchange();
    EXPECT_EQ(LastSent("_.h.arbitrary.deviceToken"), R"("t")");
    // None of these three calls may cause the description to be sent again: the first repeats a
    // value the backend already has. The "null" below means that the part is missing from the
    // request.
    info.SetIdentifier("deviceToken", "t");
    info.SetIdentifier("purchases", 0);
    info.SetIdentifier("fbAccessToken", "secret");
    Exchange();
    EXPECT_EQ(LastSent("_.h"), "null");
}

TEST_F(ClientProtocol, ServerEventsAreRaisedOnceAlsoWhenAcknowledgementsGetLost) {
    const auto listen = [&] {
        Service<events::ServerEvents>().OnEvent.Add([&](const GSServerEvent &event) { results.push_back(event.Type); });
    };
    Start();
    listen();
    Exchange();
    const std::string player = backend.Player();
    backend.Steer<StandIns::ServerEvents>()->Queue(player, "first");
    Exchange();
    // The request after the one that delivered the event fails, so whatever it acknowledged is
    // lost. The later exchanges have to repeat it until the backend has nothing waiting, without
    // raising the event again.
    backend.AddFault("/nop", Fault::Status(503));
    for (int i = 0; i < 3; ++i)
        Exchange();
    EXPECT_TRUE(backend.Steer<StandIns::ServerEvents>()->Waiting(player).IsEmpty());

    backend.Steer<StandIns::ServerEvents>()->Queue(player, "second");
    Exchange();
    // Restarts right after the second event has arrived. The new client has new services, so the
    // listener is added again, and it must not hear that event a second time.
    Restart();
    listen();
    Exchange();
    EXPECT_THAT(results, ElementsAre("first", "second"));
}

TEST_F(ClientProtocol, AClockThatIsMovedIsNoticedWithoutTheBackend) {
    Start();
    auto &time = Service<servertime::ServerTime>();
    // Nothing vouches for the clock until a first answer has brought the server's time.
    EXPECT_FALSE(time.IsClockValid());
    Exchange();
    time.OnServerTimeSecurityChange.Add([&] { results.push_back(time.IsClockValid() ? "valid" : "invalid"); });
    // Time that passes normally, even 20 hours of it, raises no change. Moving just the calendar
    // clock by 13 hours does, and the listener hears of it within 3 seconds with no request made.
    StepSeconds(20 * 3600);
    EXPECT_TRUE(time.IsClockValid());
    clock.SetUtcNow(clock.UtcNow().AddHours(13));
    EXPECT_THAT(TakeResults(3), ElementsAre("invalid"));
}

TEST_F(ClientProtocol, AnAnswerThatTheMachineHasSleptOverDoesNotPutTheTimeBack) {
    Start();
    Exchange();
    backend.AddFault("/nop", Fault::Slow(TimeSpan::FromSeconds(1)));
    envelopes.clear();
    Post();
    Wait(0.5);
    // The answer is under way while the clock jumps 3 hours. Had the server's time been set back
    // by it, the difference below would be near 10800 seconds instead of under 5.
    clock.Advance(TimeSpan::FromHours(3));
    Wait(1);
    EXPECT_EQ(envelopes.size(), 1u);
    EXPECT_LT((clock.UtcNow() - ServersTime::Now()).TotalSeconds(), 5);
}

TEST_F(ClientProtocol, AnIdleClientAllocatesNothing) {
    Start();
    // Gives the client 3 seconds to finish what follows a start, so that the count taken next
    // covers idle time only.
    Exchange(3);
    const int64_t before = allocations;
    Wait(3);
    EXPECT_EQ(allocations, before);
}

TEST_F(ClientProtocol, ABurstOfOperationsIsHeldBackForItsPenalty) {
    Start();
    // Fetches the configuration first, since its arrival resets the filter that holds back bursts of operations.
    Exchange();
    for (int i = 0; i < 10; ++i)
        GetShop(1);
    EXPECT_EQ(TakeResults(1), std::vector<std::string>(10, "1"));
    // Ten operations pass and the eleventh starts the penalty. After 40 seconds an operation is
    // still refused, and a millisecond later one passes, which makes the 40001 milliseconds and
    // the 2 refusals in the error.
    GetShop(2);
    StepSeconds(40);
    GetShop(3);
    StepSeconds(0.001);
    GetShop(4);
    EXPECT_THAT(TakeResults(), ElementsAre("DDoS Filtered", "DDoS Filtered", "4"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("2 AsyncOps filtered over a period of 40001 milliseconds")));

    backend.Steer<StandIns::LiveConfiguration>()->Change("__gs.ddos",
                                                         List{Tree("{maxCount:1, period:500, penalty:1}")});
    // Brings the changed limits to the client. With a maximum of 1, the second operation is
    // refused on the spot, so its result comes before that of the first, which goes to the
    // backend.
    Exchange();
    GetShop(5);
    GetShop(6);
    EXPECT_THAT(TakeResults(), ElementsAre("DDoS Filtered", "5"));
}

// A maximum of 0 is reported as an error and not applied. If it were, the single operation here
// would be refused.
TEST_F(ClientProtocol, BadLimitsAtTheStartLeaveTheUsualOnes) {
    descriptor.Set("config0", Tree(R"({"__gs": {ddos: [{maxCount: 0, period: 1000, penalty: 1000}]}})"));
    Start();
    GetShop(1);
    EXPECT_THAT(TakeResults(), ElementsAre("1"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Wrong or missing config for maxCount")));
}

TEST_F(ClientProtocol, CachedResultsBelongToTheirCallAndStandInForTimeouts) {
    descriptor.Set("asyncOps", Tree("{getShop: {maxAge: 60, maxStale: 300, timeout: 1000}}"));
    Start();
    // The ids 27 and 127 share the key "81b3", so the cache must compare the calls themselves. The
    // first two go to the backend and the third is served from the cache, which makes 2 requests.
    for (const int id : {27, 127, 127}) {
        EXPECT_EQ(async::ResponseCache::Call("getShop", {{"id", id}}).key, "81b3");
        GetShop(id);
        EXPECT_THAT(TakeResults(), ElementsAre(ToText(id)));
    }
    EXPECT_EQ(backend.Requests("/aOp").size(), 2);

    // The entry has reached its maximum age of 60 seconds but not the 300 for which it may stand
    // in. Both calls ask the silent backend: 127 falls back on its entry, while 27, whose entry
    // gave way to 127's under the same key, times out.
    StepSeconds(60);
    backend.AddFault("/aOp", Fault::Silent(), 2);
    GetShop(127);
    GetShop(27);
    EXPECT_THAT(TakeResults(2), ElementsAre("127", "Timeout"));
    EXPECT_EQ(backend.Requests("/aOp").size(), 4);
}

// Ignores its parameters and returns a fixed id, which the backend's echo of a number cannot
// produce.
struct LocalShop : async::AsyncOp {
    static void Describe(TypeDescription<LocalShop>) {}
    Dictionary Execute(const Dictionary &) override { return {{"r", Dictionary{{"id", "local"}}}}; }
};
// Has to be the same name as the class in the test's "asyncOps" setting, which is how the client
// finds the type.
DESCRIBED_TYPE(LocalShop, "gs.connection.LocalShop")

TEST_F(ClientProtocol, ADebugFlagRunsOperationsOnTheDevice) {
    descriptor.Set("asyncOps", Tree("{getShop: {class: 'gs.connection.LocalShop'}}"));
    Start();
    GetShop(1);
    // The flag counts from the moment it is set, so the first operation still goes to the backend.
    // The second runs here and overtakes it.
    Service<debug::Debug>().SetDebug(debug::DebugFlags::LOCAL_ASYNC_OPS, true);
    GetShop(2);
    EXPECT_THAT(TakeResults(), ElementsAre("local", "1"));
}

TEST_F(ClientProtocol, AHelperTellsResultsFromRefusalsAndFailures) {
    Start();
    // The refusals show the order of precedence: an error inside the result is spelled out from
    // its three fields, then the answer's own message is used, and a general text stands in when
    // there is neither result nor message.
    const std::pair<std::string_view, std::string> cases[] = {
        {"{s:true, r:{r:{a:1}}}", R"({"a":1})"},
        {"{s:true, r:{}}", "{}"},
        {"{s:true, r:{r:{error:7, cls:'X', message:'m'}}}", "Unexpected error: 7 X m"},
        {"{s:false, m:'unknown'}", "unknown"},
        {"{s:true}", "Unspecified error message"},
    };
    for (const auto &[answer, outcome] : cases) {
        backend.AddFault("/aOp", Fault::Scripted(Answer::OfBytes(Json::ToStrict(answer), "application/json")));
        // No pointer to the helper is kept after this statement, yet its outcome must arrive while
        // TakeResults waits.
        std::make_shared<async::AsyncOpHelper>(
            Service<async::AsyncOpManager>(), [&](const Dictionary &r) { results.push_back(Json::Stringify(r)); },
            [&](const APIError &error) { results.push_back(error.Message()); })
            ->CallAsyncOp("any", nullptr);
        EXPECT_THAT(TakeResults(), ElementsAre(outcome));
    }
}

TEST_F(ClientProtocol, ADownloadSucceedsOnlyIfItsStreamHoldsAllOfIt) {
    Start();
    const Bytes whole = Download(nullptr, false).Body;
    ASSERT_FALSE(whole.empty());
    for (const bool isAsync : {false, true}) {
        const auto stream = std::make_shared<MemoryStream>();
        EXPECT_EQ(Download(stream, isAsync).Status, 200);
        EXPECT_EQ(stream->Content(), whole);
        // The server's answer is whole, but this stream does not take it. The download must then
        // fail with an error and not report success.
        EXPECT_EQ(Download(std::make_shared<ViewStream>(whole), isAsync).Result, net::NetworkResult::Unknown);
        EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Error downloading stream")));
        backend.AddFault("/crossdomain.xml", Fault::CutOff());
        EXPECT_EQ(Download(stream, isAsync).Result, net::NetworkResult::ConnectFailure);
    }
}

TEST_F(ClientProtocol, ThePlainTransportSpeaksTheSameProtocol) {
    Use("gs.net.Network", "gs.net.DefaultNetwork");
    Start();
    // The connectivity is checked on another thread, in real time.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    // The deadline keeps a client that never connects from hanging the run. The checks below then
    // fail instead.
    while (!Service<checker::ConnectionChecker>().HasConnectivity() && std::chrono::steady_clock::now() < deadline)
        Step();
    EXPECT_TRUE(Succeeds());
    EXPECT_THAT(LastHeader("User-Agent"), HasSubstr("DefaultNetwork"));
    backend.AddFault("/nop", Fault::Status(403));
    EXPECT_TRUE(Succeeds());
    backend.AddFault("/nop", Fault::Status(500));
    EXPECT_EQ(Data::Get<int>(Exchange(), "statusCode"), 500);
}

}
