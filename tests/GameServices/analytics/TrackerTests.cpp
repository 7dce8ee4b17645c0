#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/analytics/DefaultAnalytics.h"
#include "GameServices/configuration/Configuration.h"
#include "Hostside/Scene/Stage.h"
#include "StandIns/Backend/Analytics/AnalyticsCollector.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace gs::analytics {
namespace {

using StandIns::AnalyticsCollector;
using StandIns::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr std::string_view queuePath = "process_queue.php";

struct TrackerTest : GSClientTest {
    TrackerTest() {
        Use("gs.state.StateManager", "gs.state.NullStateManager");
        descriptor.Set("appId", "2107");
    }

    // Has to be called before the start, because the settings are part of the descriptor that the
    // client starts with.
    void Configure(const std::string &settings) {
        descriptor.Set("config0", Tree("{_gs:{analytics:" + settings + "}}"));
    }
    // The cast to a reference throws if another implementation is in place, so a test can't pass
    // against the wrong tracker.
    DefaultAnalytics &Tracker() { return dynamic_cast<DefaultAnalytics &>(Service<Analytics>()); }
    // Starts the tracker, and waits until the records that it sends by itself have arrived.
    void StartTracking() {
        ASSERT_TRUE(Start());
        Tracker();
        Wait(1);
        // Flushes what the tracker queued at its start, so that these records don't mix with the
        // requests of the test itself.
        Tracker().Flush();
        Wait(1);
    }
    // The flush after each event gives it a request of its own, which the tests of faults and of
    // the queue's limit rely on.
    void Send(const std::string &id) {
        Tracker().TrackEvent(id, Dictionary(), false);
        Tracker().Flush();
    }
    // The ids of the events that the collector has got, without the first event of each session.
    std::vector<std::string> Arrived() {
        std::vector<std::string> ids;
        for (const Dictionary &event : backend.Steer<AnalyticsCollector>()->Events()) {
            if (event["id"] != Value("USER_DATA"))
                ids.emplace_back(event["id"].AsText());
        }
        return ids;
    }
    // Gathers the names in a set, so a session that the collector lists more than once counts
    // once.
    size_t Sessions() {
        std::set<std::string> names;
        for (const Dictionary &session : backend.Steer<AnalyticsCollector>()->Sessions())
            names.emplace(session["session"].AsText());
        return names.size();
    }
    void Leave(double seconds) {
        // Moves on by a second, so that the pause does not carry the same time as the events
        // before it.
        clock.SetUtcNow(DateTime::FromUnixSeconds(clock.UtcNow().UnixSeconds() + 1));
        Stage::Current().SetPaused(true);
        // Lets the events that are sent when the game pauses arrive before the clock is advanced.
        Step(2, frame);
        clock.Advance(TimeSpan::FromSeconds(seconds));
        Stage::Current().SetPaused(false);
        Wait(1);
    }
    // Kills the game and starts it again: only what is on the disk remains.
    void KillAndStart() {
        const std::filesystem::path saved = folder.string() + "-killed";
        std::filesystem::remove_all(saved);
        // The copy is taken before the reset, because an orderly shutdown may still write to the
        // folder. Putting the copy back afterwards throws such writes away, as a real kill would.
        std::filesystem::copy(folder, saved, std::filesystem::copy_options::recursive);
        GS::Reset();
        Step();
        std::filesystem::remove_all(folder);
        std::filesystem::rename(saved, folder);
        Wait(1);
        StartTracking();
    }
};

TEST_F(TrackerTest, SendsEventsAsTheCollectorReadsThem) {
    ASSERT_TRUE(Start());
    // The clock is set before the first use of the tracker, as the session is named by the second
    // in which it begins. StartTracking would be too early for that.
    clock.SetUtcNow(DateTime::FromUnixMilliseconds(1'700'000'000'000));
    Tracker();
    for (int i = 1; i < 7; ++i)
        Tracker().TrackEvent("ROUND_START", {{"round", i}}, false);
    Tracker().Flush();
    clock.SetUtcNow(DateTime::FromUnixMilliseconds(1'700'000'042'000));
    Tracker().TrackEvent("LEVEL_UP", {{"item_id", "2"}}, false);
    Tracker().Flush();
    Wait(1);
    const std::vector<StandIns::Request> requests = backend.Requests(queuePath);
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests.back().path, "/quorvant_tracking/process_queue.php");
    // The brackets hold the session's start, 1700000000, and the event's number in it. LEVEL_UP
    // follows the six rounds as number 7. Its own time, 42 seconds later, is inside the JSON and
    // in user_dttm.
    EXPECT_EQ(requests.back().body,
              "events%5B1700000000%5D%5B7%5D=event_cd%3DLEVEL_UP%26json_val%3D%7B%22item_id%22%3A"
              "%222%22%2C%22event_unix_tm%22%3A%221700000042%22%2C%22appVersion%22%3A%221.0%22%7D");
    EXPECT_EQ(requests.back().Query("application_cd"), "2107");
    EXPECT_EQ(requests.back().Query("user_dttm"), "1700000042");
}

TEST_F(TrackerTest, GathersBatchesAndAddsWhatGoesAlong) {
    Configure("{batchSize:3,compressRequests:true,useVantrelCollector:true}");
    StartTracking();
    Tracker().PushGlobalParameter("mood", "calm");
    const List live{1};
    // The last argument lets the event wait for a batch. A and B stay in the queue, and C fills
    // the batch of three and sends it.
    Tracker().TrackEvent("A", {{"mood", "wild"}, {"list", live}}, true);
    // The list changes after A was tracked. The event must keep the list as it was then, so "[1]"
    // is expected below.
    live.Add(2);
    Tracker().TrackEvent("B", nullptr, true);
    Wait(1);
    EXPECT_THAT(Arrived(), IsEmpty());
    Tracker().EmptyGlobalParameters();
    Tracker().TrackEvent("C", nullptr, true);
    Wait(1);
    ASSERT_THAT(Arrived(), ElementsAre("A", "B", "C"));
    // Index 0 is the session's USER_DATA event, so A is at index 1. Its global parameter wins over
    // its own "wild", and emptying the parameters before the batch was sent did not take it away.
    const Dictionary first = backend.Steer<AnalyticsCollector>()->Events()[1]["data"].AsDictionary();
    EXPECT_EQ(first["mood"], Value("calm"));
    EXPECT_EQ(Json::Stringify(first["list"]), "[1]");
    const StandIns::Request request = backend.Requests(queuePath).back();
    EXPECT_EQ(request.Header("Content-Encoding"), "gzip");
    EXPECT_EQ(request.Header("X-Kelvane-Collector"), "vantrel");
}

TEST_F(TrackerTest, OfSeventyRequestsTheFirstSixtyOutliveARestart) {
    StartTracking();
    // With the server gone, each of the 70 requests stays unsent and has to be kept.
    backend.Stop();
    for (int i = 0; i < 70; ++i)
        Send("E" + ToText(i));
    Wait(1);
    Stage::Current().SetPaused(true);
    GS::Reset();
    backend.Start();
    Stage::Current().SetPaused(false);
    Wait(1);
    StartTracking();
    std::vector<std::string> expected;
    for (int i = 0; i < 60; ++i)
        expected.push_back("E" + ToText(i));
    // E60 to E69 are missing: once the queue is full, the newest requests are given up and not the
    // oldest. The order of arrival is left open.
    EXPECT_THAT(Arrived(), testing::UnorderedElementsAreArray(expected));
}

TEST_F(TrackerTest, FailuresNeitherLoseNorDoubleEvents) {
    StartTracking();
    RecordedLog log;
    for (const auto &[name, fault] : {std::pair("Refusing", Fault::Status(500)), std::pair("Losing", Fault::Lost()),
                                      std::pair("Silent", Fault::Silent()), std::pair("Slow", Fault::CutOff())}) {
        backend.AddFault(std::string(queuePath), fault);
        Send(name);
        // Gives the failed request time to end and to be sent again before the next event follows.
        Wait(11);
        Send("Next");
        Wait(1);
        std::vector<std::string> arrived = Arrived();
        // Exactly one copy may arrive. Zero would mean that the failure lost the event, and two
        // that the repeated request was counted twice.
        EXPECT_EQ(std::ranges::count(arrived, name), 1) << name;
    }
    EXPECT_THAT(log.Take(), IsEmpty());

    // After a status such as 404, the request is not sent again.
    backend.AddFault(std::string(queuePath), Fault::Status(404));
    Send("Wrong");
    Wait(1);
    Send("Next");
    Wait(1);
    EXPECT_THAT(Arrived(), testing::Not(testing::Contains("Wrong")));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Analytics bad request (status code:404)")));
}

TEST_F(TrackerTest, AKillNeitherLosesNorDoublesEvents) {
    StartTracking();
    // The fault meets the request of the first event. The three events after it are not flushed,
    // so the kill finds both an unanswered request and a waiting batch.
    backend.AddFault(std::string(queuePath), Fault::Lost());
    Send("Lost");
    for (const char *id : {"A", "B", "C"})
        Tracker().TrackEvent(id, nullptr, true);
    // What is not on the disk by the end of this wait is lost in the kill.
    Wait(2);
    KillAndStart();
    EXPECT_THAT(Arrived(), testing::UnorderedElementsAre("Lost", "A", "B", "C"));
}

TEST_F(TrackerTest, AQuickRestartBeginsASessionOfItsOwn) {
    StartTracking();
    for (const char *id : {"A", "B", "C"}) {
        // Each restart begins in the same second, so the time alone can't tell the sessions apart.
        // Together with the one from StartTracking, four must be counted.
        clock.SetUtcNow(DateTime::FromUnixSeconds(1'800'000'000));
        ASSERT_TRUE(Restart());
        Send(id);
    }
    Wait(1);
    EXPECT_THAT(Arrived(), ElementsAre("A", "B", "C"));
    EXPECT_EQ(Sessions(), 4u);
}

TEST_F(TrackerTest, ADamagedQueueStopsNothing) {
    StartTracking();
    // The first entry has no counter, and the second has a number where the requests should be.
    EXPECT_FALSE(Tracker().IsSound(Tree("{serverCallData:{}}")));
    EXPECT_FALSE(Tracker().IsSound(Tree("{serverCallsCounter:1,serverCallData:7}")));
    RecordedLog log;
    // Goes past IsSound to show that single bad items are dropped one by one. Request x has no
    // number as its key, 3 is no dictionary, 4 lacks its parameters and 5 has an empty address. Of
    // the events, only Left has both an id and data.
    Tracker().Recover("", 0,
                      Tree("{serverCallsCounter:9,"
                           " serverCallData:{x:{url:'{server}/a',postParams:{a:'b'}},'3':7,'4':{},"
                           "  '5':{url:'',postParams:{a:'b'}}},"
                           " eventsTracked:[7,{eventId:'NoData'},{eventId:'Left',eventData:{}}]}"));
    Send("New");
    Wait(1);
    EXPECT_THAT(Arrived(), ElementsAre("Left", "New"));
    EXPECT_THAT(log.Take(),
                testing::UnorderedElementsAre("A stored request is unreadable: 3", "A stored event is unreadable",
                                              "A stored event is unreadable", "\"x\" can not be parsed to uint",
                                              HasSubstr("Wrong data, postParams not available."),
                                              "Discarding wrong data because UriFormatException"));
    // The dropped requests must not be saved again, or they would come back at each start.
    EXPECT_TRUE(Tracker().Persist("")["serverCallData"].AsDictionary().IsEmpty());
}

TEST_F(TrackerTest, SessionsEndAfterALongAbsenceOnly) {
    StartTracking();
    // Counts the sessions that have an end. A pause gives the session one at once, even if the
    // player comes back in time to continue it.
    const auto ends = [&] {
        return std::ranges::count_if(backend.Steer<AnalyticsCollector>()->Sessions(),
                                     [](const Dictionary &session) { return !session["ended"].AsText().empty(); });
    };
    // After 60 seconds the old session goes on, and after the 61 seconds further down a second one
    // begins.
    Leave(60);
    EXPECT_EQ(Sessions(), 1u);
    EXPECT_EQ(ends(), 1);
    Tracker().NotifyAdStarted();
    Leave(100);
    EXPECT_EQ(ends(), 1) << "an advert is no absence";
    Tracker().NotifyAdCompleted();
    int started = 0;
    Tracker().OnSessionStarted.Add([&] { ++started; });
    Leave(61);
    EXPECT_EQ(Sessions(), 2u);
    EXPECT_EQ(started, 1);
}

TEST_F(TrackerTest, LeavesOutWhatTheConfigurationSays) {
    // A rate of 0 drops the event and 1 sends it. The rate 1.5 is out of range, so it is reported
    // and the event is sent, just like Free, which has no rate.
    Configure("{sampling:{Never:0,Always:1,Odd:1.5}}");
    StartTracking();
    RecordedLog log;
    for (const char *id : {"Never", "Always", "Odd", "Free", ""})
        Tracker().TrackEvent(id, nullptr, false);
    // The empty braces make a null name, which gets a warning different from the one for an empty
    // name.
    Tracker().TrackEvent({}, nullptr, false);
    Tracker().Flush();
    Wait(1);
    EXPECT_THAT(Arrived(), ElementsAre("Always", "Odd", "Free"));
    EXPECT_THAT(log.Take(), ElementsAre("Denied hook: Never", HasSubstr("Wrong sampling configuration for Odd (1.5)"),
                                        "Event name is empty", "Event name is null"));
}

TEST_F(TrackerTest, TellsWhichGroupsThePlayerIsIn) {
    StartTracking();
    backend.Steer<StandIns::LiveConfiguration>()->SetLabels(List{"shop:new", "plain"});
    Service<configuration::Configuration>().Poll(nullptr);
    Wait(1);
    Tracker().Flush();
    Wait(1);
    // Each of the two configuration services sends an event with the player's group.
    ASSERT_THAT(Arrived(), testing::AllOf(testing::Not(IsEmpty()), testing::Each("ABTEST_GROUP")));
    const Dictionary data = backend.Steer<AnalyticsCollector>()->Events().back()["data"].AsDictionary();
    // The label is split at the colon: "shop:new" becomes group shop and test new.
    EXPECT_EQ(data["group_id"], Value("shop"));
    EXPECT_EQ(data["test_id"], Value("new"));
}

TEST_F(TrackerTest, QueuedEventsGrow) {
    StartTracking();
    const std::vector<std::string> same{"item"};
    const std::vector<std::string> sums{"count", "text"};
    RecordedLog log;
    // Events with the same item are merged and their counts added. The second "a" joins the first,
    // 2 + 2 = 4, and "b" keeps its 2. The merged event holds the place of the first one, so 4
    // comes before 2.
    for (const char *item : {"a", "b", "a"})
        Tracker().TrackCumulativeEvent("USED", {{"item", item}, {"count", 2}, {"text", "x"}}, same, sums);
    Tracker().Flush();
    Wait(1);
    std::vector<std::string> counts;
    for (const Dictionary &event : backend.Steer<AnalyticsCollector>()->Events()) {
        if (event["id"] == Value("USED"))
            counts.push_back(Json::Stringify(event["data"].AsDictionary()["count"]));
    }
    EXPECT_THAT(counts, ElementsAre("4", "2"));
    // Text can't be added up. The warning comes once because only one merge takes place.
    EXPECT_THAT(log.Take(), ElementsAre("Type to accumulate for key=text not supported. Ignored"));
}

TEST_F(TrackerTest, RecordsPurchasesAndHearsWhetherTheyCount) {
    StartTracking();
    std::string heard;
    const Analytics::Callback hear = [&](bool isConfirmed) { heard += isConfirmed ? "y" : "n"; };
    MTXTrackingData record("coins");
    {
        RecordedLog log;
        // Without a market the purchase is refused before it is sent, and the callback is not
        // called: it adds no letter to the five expected below.
        Tracker().TrackMTX(record, hear);
        EXPECT_THAT(log.Take(), ElementsAre("Market id is empty"));
    }
    record.MarketId = "GO";
    record.StoreTransactionId = "t-1";
    record.SetQuantity(0);
    Tracker().TrackMTX(record, hear);
    // The same store transaction is confirmed to the caller again, but the collector keeps a
    // single purchase for it.
    Tracker().TrackMTX(record, hear);
    Wait(1);
    // The three scripted answers confirm nothing: one names gems although coins were bought, one
    // has a result that is no product, and one is empty. Each must give an "n".
    const Dictionary other{{"result", R"({"product":{"app_store_id":"gems"}})"}};
    for (const Value &answer : {Value(other), Value(Dictionary{{"result", "no"}}), Value(Dictionary())}) {
        backend.AddFault("record_transaction.php", Fault::Scripted(StandIns::Answer::OfJson(answer)));
        Tracker().TrackMTX(record, hear);
        Wait(1);
    }
    EXPECT_EQ(heard, "yynnn");

    // Purchases that are tracked as events are sent in the same way.
    Tracker().TrackEvent("MTX_TXN", {{"product_id", "gems"}, {"market_id", "GO"}, {"quantity", 3}}, true);
    Wait(1);
    const std::vector<Dictionary> purchases = backend.Steer<AnalyticsCollector>()->Purchases();
    ASSERT_EQ(purchases.size(), 2u);
    // The quantity was set to 0 above and is recorded as 1.
    EXPECT_EQ(purchases[0]["data"].AsDictionary()["quantity"], Value("1"));
    EXPECT_EQ(purchases[1]["product"], Value("gems"));
    EXPECT_EQ(purchases[1]["data"].AsDictionary()["quantity"], Value("3"));
    // MTX_TXN must reach the collector as a purchase only, not as an event as well.
    EXPECT_THAT(Arrived(), IsEmpty());
}

TEST(AnalyticsServerUrlTest, SpeaksHttpsToAllButTheGamesOwnServers) {
    // Plain http becomes https, and an address without a protocol gets https. An address that
    // begins with {server} is left as it is.
    const std::pair<const char *, const char *> cases[]{{"http://a.example/t/", "https://a.example/t/"},
                                                        {"https://a.example", "https://a.example"},
                                                        {"a.example", "https://a.example"},
                                                        {"{server}/t/", "{server}/t/"}};
    for (const auto &[given, used] : cases) {
        AnalyticsServerUrl url(system::Platform::Android, given);
        EXPECT_EQ(url.GetURL(), used);
        // The reset must not bring back the protocol that was given, so the same address is
        // expected again.
        url.ResetRequestProtocol();
        EXPECT_EQ(url.GetURL(), used);
    }
}

}
}
