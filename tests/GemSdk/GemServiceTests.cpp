/*
 * Drives GemService through the life of an event: starting, scoring, claiming, resetting and
 * fetching, first with a connection and then with copies on the device. The first fixture starts
 * the service without a resolver; the second replaces it by one with a resolver, which lets failed
 * requests end in success from the local copy. Changes show in the event at once, while their
 * futures wait for an answer, so a test typically makes a change, answers or fails the request and
 * then looks at both. Requests are answered in the order in which they were sent, which matters
 * where several are open.
 */
#include "GemSdk/GemFixture.h"

#include "GemSdk/HostsideGemService.h"

namespace Kelvane::GemSdk {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum GemEventCategory;
using State = GemUserEventState;

struct GemServiceTest : GemTest {
    GemServiceTest() { Start(); }

    // Answers the change's request as the server would, with the event's current state. Returns the result.
    GemUserEventPtr Confirm(const GemUserEventFuture &change, const GemUserEventPtr &evt) {
        // Moves the clock past the queue's 100, after which the request has to be open. Get(0)
        // does not wait, so the answer must settle the future at once.
        Wait(101);
        inner->Answer(200, InEnvelope(*evt));
        return change->Get(0);
    }
    void TakeCoins() {
        service->AddRewardApplier([this](const std::string &item, int32_t count, const GemUserEventPtr &,
                                         const std::string &reward) { granted.push_back(reward + ToText(count)); });
    }

    std::vector<std::string> granted;
};

TEST_F(GemServiceTest, AnOfflineEventThatIsStartedRunsForItsTime) {
    const GemUserEventPtr evt = Running(Offline);
    evt->State = State::Ready;
    evt->EndsAt.reset();
    evt->Event->Timing = GemEventTiming{.Duration = TimeSpan::FromHours(24)};
    const auto started = service->Start(evt);
    // The end is set when the call is made, not when the server answers: 1000 plus 24 hours is
    // 86401000.
    EXPECT_EQ(evt->EndsAt, stepped.clock.UtcNow().AddDays(1));
    Wait(101);
    EXPECT_THAT(LastSent(), HasSubstr(R"("startedAt":1000,"endsAt":86401000)"));
    inner->Answer(500, "later");
    // The failed request fails the future, but the event stays started and is marked as offline.
    EXPECT_THAT(FailureOf(started), HasSubstr("HTTP response 500: later"));
    EXPECT_EQ(evt->State, State::InProgress);
    EXPECT_TRUE(evt->Offline);
}

TEST_F(GemServiceTest, RefusesWhatTheStateDoesNotAllow) {
    const GemUserEventPtr evt = Running(Solo);
    EXPECT_EQ(FailureOf(service->Start(evt)),
              "Bad GemUserEvent state transition! Can only start an event that is in Ready state. Event Id=cakes, "
              "State=InProgress");
    EXPECT_EQ(FailureOf(service->Reset(evt, Dictionary())), "Only offline events can be reset");
    evt->State = State::Ready;
    EXPECT_TRUE(CommonSdk::IsFailureOf<GemStateException>(service->Complete(evt)->Exception()));
    EXPECT_TRUE(CommonSdk::IsFailureOf<GemStateException>(service->ForceRewarded(evt)->Exception()));
    EXPECT_TRUE(CommonSdk::IsFailureOf<GemStateException>(service->ClaimReward(evt, "a")->Exception()));
    Wait(1000);
    EXPECT_THAT(inner->sent, IsEmpty());
}

TEST_F(GemServiceTest, ScoresAwardRewardsAtOnceButForSoloEvents) {
    const GemUserEventPtr evt = Running(Offline), solo = Running(Solo, "u2");
    // 5 pies reach reward a at 5 but not b at 9. The solo event's 9 would reach both, yet its
    // awards are left to the server's answer.
    service->UpdateScores(evt, {{"pies", 5}, {"tarts", 1}});
    service->UpdateScore(solo, "pies", 9);
    EXPECT_TRUE(evt->Rewards->Find("a")->AwardedAt);
    EXPECT_FALSE(evt->Rewards->Find("b")->AwardedAt);
    EXPECT_FALSE(solo->Rewards->Find("a")->AwardedAt);
    EXPECT_THAT(logged.Take(), ElementsAre("Warn: Score type tarts is not defined in the Game Event configuration."));
}

TEST_F(GemServiceTest, OnlyChangedDataIsSent) {
    const GemUserEventPtr evt = Event(R"({"eventUUID":"u1","data":{"spins":3,"rate":0.5}})");
    // The same values count as no change, also when 0.5 comes as a float, and the future is done
    // at once.
    EXPECT_EQ(service->UpdateData(evt, Dictionary{{"spins", 3}, {"rate", 0.5F}})->Get(0), evt);
    const Dictionary payload{{"spins", 4}};
    service->UpdateData(evt, payload);
    payload.Set("spins", 5);
    // The same object comes with a new value. Were it shared with the event, the event's data
    // would already say 5 and no difference could be found.
    service->UpdateData(evt, payload);
    EXPECT_EQ(evt->GetData<Dictionary>()["spins"], Value(int64_t(5)));
    EXPECT_TRUE(service->UpdateData(evt, 5)->Exception());
    Wait(101);
    EXPECT_EQ(inner->sent.size(), 1u);
}

TEST_F(GemServiceTest, ACompletedEventIsRewardedWhenAllIsClaimed) {
    // Reward b has no AwardedAt and does not count, so the claim of a is the last one. Pvp then
    // moves on unless its class is registered as manual. blockAutoRewarded is ignored for Pvp, but
    // the offline event that has it stays Completed, and so does the solo one.
    const struct {
        GemEventCategory category;
        std::string_view data;
        State expected;
    } cases[] = {
        {Pvp, "{}", State::Rewarded},
        {Pvp, R"({"className":"Race"})", State::Completed},
        {Pvp, R"({"blockAutoRewarded":true})", State::Rewarded},
        {Offline, R"({"blockAutoRewarded":true})", State::Completed},
        {Solo, "{}", State::Completed},
    };
    service->AddManualRewardedClassName("Race");
    TakeCoins();
    for (const auto &[category, data, expected] : cases) {
        const GemUserEventPtr evt = Running(category);
        evt->State = State::Completed;
        evt->Event->Data = Json::Parse(data).AsDictionary();
        evt->Rewards->Find("a")->AwardedAt = GemTime::Now();
        service->ClaimReward(evt, "a");
        EXPECT_EQ(evt->State, expected) << data;
    }
}

TEST_F(GemServiceTest, AClaimGrantsOnceAndARefusalDoesNotHoldBackWhatWasClaimed) {
    TakeCoins();
    for (const bool isOfflineMode : {false, true}) {
        if (isOfflineMode)
            service->OfflineModeConflictResolver(std::make_shared<NewestWins>());
        granted.clear();
        const GemUserEventPtr evt = Running(Offline, isOfflineMode ? "u1" : "u2");
        evt->Rewards->Find("a")->AwardedAt = GemTime::Now();
        // b is not awarded yet and a is named twice. a is claimed and sent regardless, its
        // repetition adds nothing, and the future fails with the message about b.
        const auto claimed = service->ClaimRewards(evt, {"b", "a", "a"});
        Wait(101);
        EXPECT_THAT(LastSent(), HasSubstr(R"("claimed":true)"));
        inner->Answer(200, InEnvelope(*evt));
        EXPECT_EQ(FailureOf(claimed), "Reward 'b' for event cakes has not yet been awarded and can not be claimed!");
        // Refused claims must not send anything, so the count stays the same after the wait.
        const size_t requests = inner->sent.size();
        EXPECT_EQ(FailureOf(service->ClaimReward(evt, "a")), "Reward 'a' for event cakes was already claimed!");
        EXPECT_EQ(FailureOf(service->ClaimReward(evt, "x")), "No such reward 'x' defined for event cakes.");
        Wait(101);
        EXPECT_EQ(inner->sent.size(), requests);
        EXPECT_THAT(granted, ElementsAre("a10"));
    }
}

TEST_F(GemServiceTest, AnItemNobodyGrantsIsWarnedOf) {
    const GemUserEventPtr evt = Running(Offline);
    evt->Event->Rewards->Find("a")->Type = GemEventRewardType::Final;
    evt->Rewards->Find("a")->AwardedAt = GemTime::Now();
    service->ClaimReward(evt, "a");
    EXPECT_TRUE(evt->Rewards->Find("a")->Claimed);
    EXPECT_FALSE(evt->Rewards->Find("a")->ClaimedAt);
    EXPECT_THAT(logged.Take(), ElementsAre("Warn: No reward claim was defined to handle item type Coin!"));
}

// A reward that failed can be claimed again, unless a part of it was granted: nothing may be granted twice.
TEST_F(GemServiceTest, ARewardOfWhichNothingCouldBeGrantedStaysUnclaimed) {
    service->AddRewardApplier("Coin", [](const std::string &, int32_t, const GemUserEventPtr &, const std::string &) {
        throw Error("The purse is torn");
    });
    service->AddRewardApplier([](const std::string &, int32_t, const GemUserEventPtr &, const std::string &) {});
    const GemUserEventPtr evt = Running(Solo);
    evt->Rewards->Find("a")->AwardedAt = GemTime::Now();
    // Coin is the reward's one item and its applier throws, so nothing was granted and the reward
    // stays open.
    EXPECT_EQ(FailureOf(service->ClaimReward(evt, "a")), "The purse is torn");
    EXPECT_FALSE(evt->Rewards->Find("a")->Claimed);
    (*evt->Event->Rewards->Find("a")->Items)["Heart"] = 1;
    // Now Heart goes to the applier for all. That part is granted, so the reward is claimed
    // although Coin fails again.
    service->ClaimReward(evt, "a");
    EXPECT_TRUE(evt->Rewards->Find("a")->Claimed);
}

TEST_F(GemServiceTest, AnItemsOwnApplierComesBeforeTheOneForAll) {
    RewardClaimProvider provider;
    const auto noting = [this](std::string_view name) -> GemRewardApplier {
        return [this, name](const std::string &, int32_t, const GemUserEventPtr &, const std::string &) {
            granted.emplace_back(name);
        };
    };
    const auto grant = [&](const std::string &item) {
        if (const GemRewardApplier *applier = provider.GetRewardApplier(item))
            (*applier)(item, 1, nullptr, "");
    };
    provider.AddRewardApplier(noting("first"));
    provider.AddRewardApplier(noting("all"));
    provider.AddRewardApplier("Coin", noting("first"));
    provider.AddRewardApplier("Coin", noting("coins"));
    // The second registration replaces the first, with a warning. Coin gets its own applier, Heart
    // the general one, and Coin that too once its own is removed; after both are gone the fourth
    // call notes nothing.
    grant("Coin");
    grant("Heart");
    provider.RemoveRewardApplier("Coin");
    grant("Coin");
    provider.RemoveRewardApplier();
    grant("Coin");
    EXPECT_THAT(granted, ElementsAre("coins", "all", "all"));
    EXPECT_THAT(logged.Take(), ElementsAre("Warn: Attempt to register multiple default awarders",
                                           "Warn: Attempt to register multiple awarders for item Coin"));
}

TEST_F(GemServiceTest, AFetchTellsWhatTheProvidersSay) {
    // The key group is given twice and the later value wins. It joins the level from the fixture's
    // own provider.
    GemServiceExtensions::AddContextProvider(*service, {{"group", "a"}, {"group", "b"}});
    service->GetUserEvents({State::Ready});
    EXPECT_THAT(LastSent(), testing::EndsWith(R"(state=Ready { "context": {"level":7,"group":"b"} })"));
}

TEST_F(GemServiceTest, NoAnswerTakesBackALaterChange) {
    service->OfflineModeConflictResolver(std::make_shared<NewestWins>());
    const GemUserEventPtr evt = Running(Offline);
    // Three requests overlap: the fetch, the score 1 and the score 2. The fetch's answer says 0
    // and the first change's says 1, and neither may overwrite the 2. The fetched list holds the
    // caller's own object, not a second one for the same uuid.
    const auto fetched = service->GetUserEvents({});
    const auto first = service->UpdateScore(evt, "pies", 1);
    const std::string afterFirst = InEnvelope(*evt);
    const auto second = service->UpdateScore(evt, "pies", 2);
    inner->Answer(200, InEnvelope({Running(Offline)}));
    EXPECT_THAT(fetched->Get(0), ElementsAre(evt));
    inner->Answer(200, afterFirst);
    EXPECT_EQ(*first->Get(0)->Scores->Find("pies"), 2);
    EXPECT_EQ(*Confirm(second, evt)->Scores->Find("pies"), 2);

    // An event that is being started keeps the changes that are made meanwhile.
    const GemUserEventPtr ready = Running(Pvp, "u2");
    ready->State = State::Ready;
    // Start gets a copy while the data is changed on the original. They share a uuid, and the
    // result must have both the server's InProgress and the new data.
    const auto started = service->Start(ready->DeepCopy());
    service->UpdateData(ready, Dictionary{{"seen", true}});
    inner->Answer(200, InEnvelope(*Running(Pvp, "u2")));
    EXPECT_EQ(started->Get(0)->State, State::InProgress);
    EXPECT_TRUE(started->Get(0)->Data.Has("seen"));

    // Rewards that an answer awards are kept, even if a later change has made the rest of the answer outdated.
    inner->open.clear();
    const GemUserEventPtr solo = Running(Solo, "u3"), awarded = Running(Solo, "u3");
    // Solo events don't award rewards themselves, so the award can come from this answer alone;
    // its empty data must not remove seen, which was set later.
    const auto scored = service->UpdateScore(solo, "pies", 5);
    service->UpdateData(solo, Dictionary{{"seen", true}});
    awarded->Rewards->Find("a")->AwardedAt = GemTime::Now();
    inner->Answer(200, InEnvelope(*awarded));
    EXPECT_TRUE(scored->Get(0)->Rewards->Find("a")->AwardedAt);
    EXPECT_TRUE(scored->Get(0)->Data.Has("seen"));
}

TEST_F(GemServiceTest, AResetBeginsAnew) {
    const GemUserEventPtr evt = Running(Offline);
    evt->State = State::Completed;
    (*evt->Scores)["pies"] = 9;
    *evt->Rewards->Find("a") = {GemTime::Now(), true, GemTime::Now()};
    service->Reset(evt, Dictionary{{"round", 2}});
    Wait(101);
    // Scores go back to 0 rather than being dropped, and the reward loses both of its times along
    // with claimed.
    EXPECT_THAT(LastSent(),
                HasSubstr(R"({"state":"InProgress","scores":{"pies":0},"rewards":{"a":{"claimed":false},)"));
    EXPECT_THAT(LastSent(), HasSubstr(R"("data":{"round":2})"));
}

// --- Without a connection ---

struct OfflineModeTest : GemServiceTest {
    OfflineModeTest() { StartWithOfflineMode(); }

    std::vector<GemUserEventPtr> Fetch(const std::vector<GemUserEventPtr> &online) {
        const auto fetched = service->GetUserEvents({});
        inner->Answer(200, InEnvelope(online));
        return fetched->Get(0);
    }
    // Empty if the future fails.
    std::vector<GemUserEventPtr> FetchInVain(const std::vector<State> &states = {}) {
        const auto fetched = service->GetUserEvents(states);
        inner->Fail(CommonSdk::HttpServiceOfflineException());
        return fetched->Value();
    }
    std::filesystem::path File(std::string_view uuid) const { return folder / "gemuserevent" / uuid; }
};

TEST_F(OfflineModeTest, ProgressWithoutAConnectionOutlastsARestart) {
    TakeCoins();
    GemUserEventPtr evt = Fetch({Running(Offline)}).at(0);
    Wait(1000);
    const auto scored = service->UpdateScore(evt, "pies", 5);
    // In offline mode a timeout does not fail the change: the future gives the event, marked as
    // offline.
    inner->Fail(CommonSdk::HttpServiceTimeoutException());
    EXPECT_EQ(scored->Get(0), evt);
    EXPECT_TRUE(evt->Offline);
    service->ClaimReward(evt, "a");
    service->UpdateScore(evt, "pies", 6);
    // The game ends before these are answered.
    inner->open.clear();
    StartWithOfflineMode();
    // Appliers belong to the service, so the new one needs its own. The claim itself was in the
    // file and is refused a second time.
    TakeCoins();
    evt = FetchInVain().at(0);
    EXPECT_EQ(FailureOf(service->ClaimReward(evt, "a")), "Reward 'a' for event cakes was already claimed!");

    const auto fetched = service->GetUserEvents({});
    // The server still has 0 pies. The resolver prefers the copy from the device, which is sent,
    // and the fetch is not done until that request is answered too.
    inner->Answer(200, InEnvelope({Running(Offline)}));
    EXPECT_EQ(*LastSentEvent().Scores->Find("pies"), 6);
    EXPECT_FALSE(fetched->IsDone());
    inner->Answer(200, InEnvelope(*evt));
    EXPECT_FALSE(fetched->Get(0).at(0)->Offline);
    EXPECT_THAT(granted, ElementsAre("a10"));
}

TEST_F(OfflineModeTest, OnASlowLineHeGoesOnAndTheAnswerStillCounts) {
    const GemUserEventPtr evt = Fetch({Running(Offline)}).at(0);
    const auto scored = service->UpdateScore(evt, "pies", 5);
    // 2900 is below the queue's 3000 and 3100 above it. Then the change succeeds from the copy
    // while its request stays open, and the late answer with 6 still updates that copy.
    Wait(2900);
    EXPECT_FALSE(scored->IsDone());
    Wait(200);
    EXPECT_EQ(scored->Get(0), evt);
    const GemUserEventPtr answer = evt->DeepCopy();
    (*answer->Scores)["pies"] = 6;
    inner->Answer(200, InEnvelope(*answer));
    EXPECT_EQ(*FetchInVain().at(0)->Scores->Find("pies"), 6);
}

// When the game ends, the service has only the first change. The second one is only on the device.
TEST_F(OfflineModeTest, OfTwoChangesInAMillisecondTheLaterOneCounts) {
    const GemUserEventPtr evt = Fetch({Running(Offline)}).at(0);
    service->UpdateScore(evt, "pies", 1);
    const GemUserEventPtr online = evt->DeepCopy();
    // The clock has not moved since the first change. On equal times NewestWins takes the online
    // copy, so this change needs a later UpdatedAt to win.
    service->UpdateScore(evt, "pies", 2);
    inner->open.clear();
    StartWithOfflineMode();
    service->GetUserEvents({});
    inner->Answer(200, InEnvelope({online}));
    EXPECT_EQ(*LastSentEvent().Scores->Find("pies"), 2);
}

TEST_F(OfflineModeTest, AnswersFromCopiesInTheWantedStates) {
    EXPECT_TRUE(CommonSdk::IsFailureOf<CommonSdk::HttpServiceOfflineException>([&] {
        const auto fetched = service->GetUserEvents({});
        inner->Fail(CommonSdk::HttpServiceOfflineException());
        return fetched->Exception();
    }()));
    const GemUserEventPtr ready = Running(Offline, "u2");
    ready->State = State::Ready;
    Fetch({Running(Pvp), ready, Running(Solo, "u3")});
    EXPECT_EQ(FetchInVain().size(), 2u);
    const auto found = FetchInVain({State::Ready});
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0]->Uuid, "u2");
    EXPECT_TRUE(found[0]->Offline);

    const auto one = service->GetUserEvent("u1");
    inner->Fail(CommonSdk::HttpServiceOfflineException());
    EXPECT_EQ(one->Get(0)->Uuid, "u1");
    const auto none = service->GetUserEvent("u3");
    inner->Fail(CommonSdk::HttpServiceOfflineException());
    EXPECT_TRUE(CommonSdk::IsFailureOf<GemOfflineEventNotFound>(none->Exception()));
}

TEST_F(OfflineModeTest, CopiesGoWithTheirEvents) {
    const auto copyOf = [&](std::string uuid, int64_t endedBefore) {
        const GemUserEventPtr evt = Running(Offline, uuid);
        evt->Id = uuid;
        evt->EndsAt = stepped.clock.UtcNow() - TimeSpan::FromMilliseconds(endedBefore);
        evt->State = State::Rewarded;
        return evt;
    };
    constexpr int64_t twoWeeks = 14 * 86'400'000;
    stepped.clock.SetUtcNow(DateTime(2024, 5, 1));
    // old ended one millisecond more than 14 days ago, the time for which the service keeps
    // copies; young ended exactly 14 days ago, which is still within the limit.
    const std::vector events{copyOf("old", twoWeeks + 1), copyOf("young", twoWeeks), copyOf("gone", 0)};
    Fetch(events);
    EXPECT_TRUE(exists(File("old"))) << "the device's clock may be wrong";
    // Age counts only once the server's time is known; until then even old is kept.
    ServersTime::Hear(stepped.clock.UtcNow());
    Fetch(events);
    EXPECT_FALSE(exists(File("old")));
    EXPECT_TRUE(exists(File("young")));
    // gone is far from its limit, but a copy goes too when the server no longer lists its event.
    Fetch({events[1]});
    EXPECT_FALSE(exists(File("gone")));
    service->RemoveAllOfflineEvents();
    EXPECT_FALSE(exists(File("young")));
}

TEST_F(OfflineModeTest, UnchangedCopiesAreNotWrittenAgain) {
    Fetch({Running(Offline)});
    remove(File("u1"));
    Fetch({Running(Offline)});
    EXPECT_FALSE(exists(File("u1")));
    const GemUserEventPtr changed = Running(Offline);
    changed->UpdatedAt = GemTime::Now();
    Fetch({changed});
    EXPECT_EQ(ReadFile(File("u1")), changed->ToString());
}

TEST_F(OfflineModeTest, DamagedCopiesAndForeignNamesHarmNothing) {
    Fetch({Running(Offline, "good"), Running(Offline, "bad"), Running(Offline, "liar")});
    const std::string whole = ReadFile(File("good"));
    WriteFile(File("bad"), whole.substr(0, 40));
    // liar holds the event of good under another name. x lies one folder above the copies, where
    // the uuid ../x would lead.
    WriteFile(File("liar"), whole);
    WriteFile(folder / "x", "precious");
    StartWithOfflineMode();
    const auto found = FetchInVain();
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0]->Uuid, "good");
    EXPECT_THAT(logged.Take(), testing::IsSupersetOf({"Warn: Dropped the damaged copy of event bad",
                                                      "Warn: Dropped the damaged copy of event liar"}));
    EXPECT_FALSE(exists(File("bad")));

    // Neither uuid can serve as a file name, so these events are left out of the result.
    EXPECT_THAT(Fetch({Running(Offline, "../x"), Running(Offline, "")}), IsEmpty());
    const auto one = service->GetUserEvent("../x");
    inner->Fail(CommonSdk::HttpServiceOfflineException());
    EXPECT_TRUE(one->Exception());
    EXPECT_EQ(ReadFile(folder / "x"), "precious");
}

TEST_F(OfflineModeTest, OnlySoloEventsTakeAFailedChangeBack) {
    const GemUserEventPtr solo = Running(Solo);
    const auto scored = service->UpdateScore(solo, "pies", 5);
    // No copy is kept for a solo event, so the score that was set at once goes back to 0.
    inner->Fail(CommonSdk::HttpServiceOfflineException());
    EXPECT_TRUE(scored->Exception());
    EXPECT_EQ(*solo->Scores->Find("pies"), 0);
}

}
}
