#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/popup/Popup.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"

// Tests the older campaigns, from the service's answer until the client reports what was seen.
namespace gs::crm {

namespace {

using StandIns::Answer;
using StandIns::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

using Event = std::shared_ptr<CustomerRelationshipEvent>;

struct PromotionAnalytics final : analytics::Analytics {
    void TrackEvent(std::string_view id, const Dictionary &values, bool) override { told.emplace_back(id, values); }
    void TrackMTX(const analytics::MTXTrackingData &, Callback) override {}
    void Flush() override {}
    void PushGlobalParameter(std::string_view, const Value &) override {}
    void PushGlobalParameter(const Dictionary &) override {}
    void EmptyGlobalParameters() override {}
    void NotifyAdStarted() override {}
    void NotifyAdCompleted() override {}

    static void Describe(TypeDescription<PromotionAnalytics> type) { type.Constructor<>(); }

    std::vector<std::pair<std::string, Dictionary>> told;
};
DESCRIBED_TYPE(PromotionAnalytics, "Tests.PromotionAnalytics")

class OlderCampaignTest : public GSClientTest {
protected:
    explicit OlderCampaignTest(const std::filesystem::path &seedFolder = {}) : GSClientTest(seedFolder) {
        Use("gs.crm.CustomerRelationshipManager", "gs.crm.CustomerRelationshipManagerV2");
        Use("gs.analytics.Analytics", "Tests.PromotionAnalytics");
    }

    // What the service says to the next check. "@5" stands for five seconds from now, in milliseconds, and "@-5" for
    // five seconds ago.
    void Say(std::string events, std::string triggers = "", const std::string &user = "") {
        const int64_t now = DateTime::UtcNow().UnixMilliseconds();
        // Each round replaces one mark. For "@-5" stoll reads -5 and sets length to 2, so three
        // characters give way to now - 5000. An @ without a number after it makes stoll throw.
        for (size_t at; (at = events.find('@')) != std::string::npos;) {
            size_t length = 0;
            const int64_t seconds = std::stoll(events.substr(at + 1), &length);
            events.replace(at, length + 1, ToText(now + seconds * 1000));
        }
        if (triggers.empty())
            triggers = "T: {type: 'seq', events: ['e']}";
        // Takes away the faults of other requests as well, so a test has to add those after
        // calling this.
        backend.ClearFaults();
        backend.AddFault("/check", Fault::Scripted(Answer::OfJson(Tree(Format(
                                       "{{events: {{{0}}}, triggers: {{{1}}}, user: {{total: {{}}, cooldowns: {{}}, "
                                       "completes: {{}}{2}}}}}",
                                       events, triggers, user)))));
    }
    void Begin() {
        ASSERT_TRUE(Start());
        Wait(1);
    }
    // Changes the language, which always fetches the campaigns again.
    void FetchAnew() {
        auto &system = Service<system::SystemServices>();
        system.SetGameLocale(system.DeviceInfo().GameLocale() == "en_US" ? "fr_FR" : "en_US");
        Wait(0.5);
    }
    CustomerRelationshipManager &Campaigns() { return Service<CustomerRelationshipManager>(); }
    // hasNext moves on to the next event, so it has to come before eventId. Each call is a visit
    // to the trigger: it advances a sequence and counts towards a delay.
    std::string At(const std::string &trigger) {
        const Event event = Campaigns().checkForEvent(trigger);
        return event && event->hasNext() ? event->eventId() : "none";
    }
    size_t Checks() { return backend.Requests("/check").size(); }
    std::vector<std::pair<std::string, Dictionary>> &Told() {
        return dynamic_cast<PromotionAnalytics &>(Service<analytics::Analytics>()).told;
    }
};

}

TEST_F(OlderCampaignTest, EachRuleKeepsAnEventAway) {
    // T brings e with the rules of the case. A zero for trigger U must not affect T, the
    // clientLimitations must all hold for level 4, and a linkedTrigger must itself have something
    // to show.
    constexpr std::pair<const char *, bool> cases[] = {
        {"other: 5", true},
        {"startTime: @-5, endTime: @5, ts: @5", true},
        {"startTime: @5", false},
        {"endTime: @-5", false},
        {"ts: @-5", false},
        {"completes: 0, cooldown: 1000, limits: {total: 1, session: 1, triggers: {T: 1, U: 0}}", true},
        {"limits: {total: 0}", false},
        {"limits: {session: 0}", false},
        {"limits: {triggers: {T: 0}}", false},
        {"delay: {T: 1, U: 0}", false},
        {"clientLimitations: ['state.level > 3', 'currentTime > 5']", true},
        {"clientLimitations: ['state.level > 3', 'state.level > 4']", false},
        {"linkedTrigger: 'U'", true},
        {"linkedTrigger: 'Nothing'", false},
        {"linkedTrigger: 'T'", false},
        {"linkedTrigger: 'Circle'", false},
    };
    descriptor.Set("state0", Tree("{level: 4}"));
    Begin();
    for (const auto &[rules, isShown] : cases) {
        // With 'Circle', e leads to c and c leads back to T. The search has to notice the loop and
        // end with false.
        Say(Format("e: {{type: 'x', {0}}}, u: {{type: 'x'}}, c: {{type: 'x', linkedTrigger: 'T'}}", rules),
            "T: {type: 'seq', events: ['e']}, U: {type: 'seq', events: ['u']}, Circle: {type: 'seq', events: ['c']}");
        FetchAnew();
        EXPECT_EQ(Campaigns().isEventAvailable("T"), isShown) << rules;
    }
}

TEST_F(OlderCampaignTest, TriggersChooseByChanceInTurnOrAll) {
    Say("a: {type: 'x', endTime: @-5}, b: {type: 'x'}, c: {type: 'x'}, d: {type: 'x', delay: {Late: 2}}",
        "Never: {type: 'rand', events: [{id: 'b'}, {id: 'c', weight: 0}]},"
        "Chance: {type: 'rand', events: [{id: 'a', weight: 9}, {id: 'b', weight: 1}, {id: 'c', weight: 3}]},"
        "Turn: {type: 'seq', events: ['a', 'b', 'c']}, All: {type: 'wat', events: ['b', 'a', 'c']},"
        "Late: {type: 'seq', events: ['d']}, Odd: {type: 'new', events: ['b']}");
    Begin();
    EXPECT_EQ(At("Never"), "none");
    EXPECT_EQ(At("Odd"), "none");
    EXPECT_EQ(At("Unknown"), "none");
    std::map<std::string, int> drawn;
    for (int i = 0; i < 400; ++i)
        ++drawn[At("Chance")];
    EXPECT_EQ(drawn.size(), 2u);
    // a has run out, so its 9 drops out of the sum: c has 3 of the remaining 4, or 300 of 400
    // draws. The standard deviation is about 9, so with a margin of 60 chance hardly ever fails
    // the test.
    EXPECT_NEAR(drawn["c"], 300, 60);
    // The braces evaluate the calls from left to right. a is passed over, and after c the sequence
    // begins again.
    EXPECT_THAT((std::vector{At("Turn"), At("Turn"), At("Turn")}), ElementsAre("b", "c", "b"));

    const Event all = Campaigns().checkForEvent("All");
    std::vector<std::string> ids;
    while (all->hasNext())
        ids.push_back(all->eventId());
    EXPECT_THAT(ids, ElementsAre("b", "c"));
    EXPECT_EQ(all->eventId(), "");
    all->seen();
    all->complete();

    // Asking whether an event is available doesn't count as a visit.
    EXPECT_FALSE(Campaigns().isEventAvailable("Late"));
    // A delay of 2 swallows two visits and lets the third through.
    EXPECT_THAT((std::vector{At("Late"), At("Late"), At("Late")}), ElementsAre("none", "none", "d"));
}

TEST_F(OlderCampaignTest, CountersOnlyRiseAndReportsMayGetLost) {
    const std::string event = "e: {type: 'x', limits: {total: 3}, completes: 2, actionIds: [3, 4]}";
    Say(event, "", ", total: {e: 1}");
    Begin();
    const Event shown = Campaigns().checkForEvent("T");
    ASSERT_TRUE(shown);
    // Added after Say, which clears faults. The refusals must not matter: 1 from the service and 2
    // counted here reach the limit of 3.
    backend.AddFault("/seen", Fault::Status(500), StandIns::Backend::Always);
    shown->seen();
    EXPECT_EQ(At("T"), "e");
    shown->seen();
    EXPECT_EQ(At("T"), "none") << "One that the service knew of, and two that it refused";

    // The larger count wins, so the device's 3 stays and the service's 2 changes nothing.
    Say(event, "", ", total: {e: 2}");
    FetchAnew();
    EXPECT_EQ(At("T"), "none") << "The service knows less than the device";
    RecordedLog log;
    // A count that isn't a number makes the merge fail. The error is logged and e is offered
    // again, so the device's 3 no longer holds it back.
    Say(event, "", ", total: {e: 'many'}");
    FetchAnew();
    EXPECT_THAT(log.Take(), ElementsAre(testing::HasSubstr("Error during mergeAndTakeMax")));
    EXPECT_EQ(At("T"), "e");

    Campaigns().checkForEvent("T")->complete();
    Wait(0.5);
    EXPECT_EQ(backend.Bodies("/completed").back()["actionIds"], Value("3,4"));
    EXPECT_EQ(At("T"), "none") << "He has done what it is about";
}

TEST_F(OlderCampaignTest, MalformedEventsAreDroppedAlone) {
    // a is no object, b has an empty popup, c a cooldown in words, d no type and e an action id in
    // words. g has none of these faults and must survive the others.
    Say("a: 5, b: {type: 'x', popup: {}}, c: {type: 'x', cooldown: 'long'}, d: {}, e: {type: 'x', actionIds: ['one']},"
        "f: {type: 'x', data: {link: 'a/{{ nothing.}}'}}, g: {type: 'x'}",
        "T: {type: 'seq', events: ['a', 'b', 'c', 'd', 'e', 'f', 'g']}, "
        "All: {type: 'wat', events: ['a', 'b', 'c', 'e', 'g']}, Bad: {type: 'seq', events: 'none'}, Worse: 5");
    Begin();
    const Event all = Campaigns().checkForEvent("All");
    ASSERT_TRUE(all && all->hasNext());
    EXPECT_EQ(all->eventId(), "g");
    EXPECT_EQ(all->popup(), nullptr);
    for (int i = 0; i < 7; ++i)
        At("T");
    EXPECT_EQ(At("Bad"), "none");
    EXPECT_EQ(At("Worse"), "none");
    // An unusable answer also ends the campaigns of the answer before, from which T could still
    // bring g.
    for (const char *body : {"5", "{}", "{\"user\": 5}", "{\"user\": {\"total\": null}}", "nothing"}) {
        backend.ClearFaults();
        backend.AddFault("/check", Fault::Scripted(Answer::OfBytes(body, "application/json")));
        FetchAnew();
        EXPECT_EQ(At("T"), "none") << body;
    }
}

TEST_F(OlderCampaignTest, EventsArePreparedForTheirTrigger) {
    // For T the override sets which to 'level' before the link is filled in. The inner braces go
    // first, giving state.level and then 4, and the unknown name nothing becomes empty. U has no
    // override and keeps 'name'.
    Say("e: {type: 'x', runTime: 60000, endTime: @5, assignmentEndtime: true, data: {"
        "link: 'a/{{clientId}}/{{state.{{event.data.which}}}}?t={{trigger}}{{nothing}}', which: 'name'},"
        "overrides: {T: [['data.which', 'level']]}}",
        "T: {type: 'seq', events: ['e']}, U: {type: 'seq', events: ['e']}");
    descriptor.Set("state0", Tree("{level: 4, name: 'A {{b}} c'}"));
    Begin();
    const int64_t now = Service<system::SystemServices>().EpochMilliseconds();
    EXPECT_TRUE(Campaigns().isEventAvailable("T"));
    // Goes past the endTime of 5 seconds. The event stays, because its runTime of 60000 ms counts
    // instead, beginning with the isEventAvailable call above.
    Wait(10);
    const Event event = Campaigns().checkForEvent("T");
    ASSERT_TRUE(event) << "Its own time counts";
    EXPECT_EQ(event->expireAt(), now + 60000) << "from the first look on";
    EXPECT_EQ(event->data()["link"], Value("a/" + backend.Player() + "/4?t=T"));
    // Inserted values are percent-encoded, and braces inside them are not filled in again.
    EXPECT_EQ(Campaigns().checkForEvent("U")->data()["link"],
              Value("a/" + backend.Player() + "/A%20%7B%7Bb%7D%7D%20c?t=U"));
    Wait(51);
    EXPECT_EQ(At("T"), "none");
}

TEST_F(OlderCampaignTest, CampaignsAreFetchedWhenTheyMayHaveChanged) {
    descriptor.Set("crm", Tree("{check_call_url_overrides: {a: 1}}"));
    Say("e: {type: 'x'}");
    Begin();
    ASSERT_EQ(Checks(), 1u);
    const auto comeBack = [] {
        Stage::Current().SetPaused(true);
        Stage::Current().SetPaused(false);
    };
    comeBack();
    Wait(1);
    EXPECT_EQ(Checks(), 1u);
    // Coming back soon after a fetch doesn't cause another, but after a further minute it does.
    Wait(60);
    comeBack();
    Wait(1);
    EXPECT_EQ(Checks(), 2u);

    // The first of two calls is answered last. Its campaigns must not replace the newer ones.
    backend.ClearFaults();
    // The slow fault has caught the first call before Say clears it, so that answer comes after
    // the newer one. The wait of 5 seconds lets it arrive before T is read.
    backend.AddFault("/check", Fault::Slow(TimeSpan::FromSeconds(2)));
    FetchAnew();
    Say("new: {type: 'x'}", "T: {type: 'seq', events: ['new']}");
    FetchAnew();
    Wait(5);
    EXPECT_EQ(At("T"), "new");
}

TEST_F(OlderCampaignTest, AnalyticsFollowAPromotionFromItsShowingToItsEnd) {
    const std::string popup = "popup: {width: 9, height: 9, assets: []}";
    Say("more: {type: 'more_games', data: {link: 'a?b', second: {analytics: {offer: 2}}}, " + popup +
            "}, badge: {type: 'map_badge', " + popup +
            "}, app: {type: 'deep_link', data: {type: 'web_url', link: 'web', deeplink: 'app'}}"
            ", installed: {type: 'deep_link', data: {type: 'web_url', link: 'app', deeplink: 'app'}}",
        "T: {type: 'wat', events: ['more', 'badge', 'app', 'installed']}");
    Begin();
    const Event event = Campaigns().checkForEvent("T");
    ASSERT_TRUE(event->hasNext());
    event->popup()->show();
    const std::string clickId(Told().back().second["click_id"].AsText());
    // Showing the popup adds the click id to the link, with & because there is a ? already.
    EXPECT_EQ(event->data()["link"], Value("a?b&click_id=" + clickId));
    event->popup()->click("close");
    event->popup()->click("second");
    ASSERT_TRUE(event->hasNext());
    event->popup()->show();
    event->popup()->click("anything");
    // The deep links have no popup and are reported directly. Where link and deeplink differ the
    // completion is comp_install, and where they are equal it is comp_reeng.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(event->hasNext());
        event->seen();
        event->complete();
    }

    std::vector<std::string> told;
    for (const auto &[id, values] : Told()) {
        std::string line = id + " " + std::string(values["campaign_id"].AsText());
        for (const char *key : {"button_id", "offer", "comp_id"})
            line += values.Has(key) ? " " + Convert<std::string>(values[key]) : "";
        told.push_back(line);
    }
    EXPECT_THAT(told,
                ElementsAre("CRM_PROMO_SEEN more", "CRM_PROMO_CLICKED more close", "CRM_PROMO_CLICKED more second 2",
                            "CRM_PROMO_SEEN badge", "CRM_PROMO_CLICKED badge open_popup", "CRM_PROMO_SEEN app",
                            "CRM_PROMO_COMPLETED app comp_install", "CRM_PROMO_SEEN installed",
                            "CRM_PROMO_COMPLETED installed comp_reeng"));
    // Entry 2 is the click on second, which must carry the id made when the popup was shown.
    EXPECT_EQ(Told()[2].second["click_id"], Value(clickId));
}

// --- Campaigns made by designers ---

namespace {

// news names its popup card, which lies in the folder older. other answers the same trigger with
// an action instead of a promotion, and must not come up in the test.
std::filesystem::path WritePromotions() {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("Promotions" + ToText(getpid()));
    std::filesystem::create_directories(folder / "campaigns" / "older");
    WriteFile(folder / "campaigns" / "older" / "card.json", R"({"width": 9, "height": 9, "assets": []})");
    WriteFile(folder / "campaigns" / "news.json",
              R"({"triggers": ["T"], "order": 2, "limit": 2, "cooldown": 100, "lasts": 1000,
                  "promotion": {"type": "x", "popup": "card"}})");
    WriteFile(folder / "campaigns" / "other.json", R"({"triggers": ["T"], "action": {"type": "custom"}})");
    return folder;
}

struct PromotionServiceTest : OlderCampaignTest {
    PromotionServiceTest() : OlderCampaignTest(WritePromotions()) {}
};

}

TEST_F(PromotionServiceTest, WhatIsCountedOutlivesRestarts) {
    Begin();
    ASSERT_EQ(At("T"), "news");
    // Read right after the first visit, with no wait between, because that visit fixes the start
    // of the 1000 seconds.
    const int64_t shownAt = DateTime::UtcNow().UnixMilliseconds();
    Event event = Campaigns().checkForEvent("T");
    event->seen();
    event->complete();
    // A completion that is sent twice still counts once.
    event->complete();
    Wait(1);

    ASSERT_TRUE(Restart());
    Wait(1);
    EXPECT_EQ(At("T"), "none") << "It has just been shown";
    Wait(100);
    event = Campaigns().checkForEvent("T");
    ASSERT_TRUE(event) << "One completion is left";
    // These are the 1000 seconds of lasts in milliseconds, from the first visit on. Neither the
    // restart nor the later visit begins them anew.
    EXPECT_EQ(event->expireAt(), shownAt + 1'000'000);
    event->seen();
    event->complete();
    Wait(1);
    ASSERT_TRUE(Restart());
    // 101 seconds outlast the cooldown of 100, so it must be the limit of 2 completions that keeps
    // news away.
    Wait(101);
    EXPECT_EQ(At("T"), "none");
}

}
