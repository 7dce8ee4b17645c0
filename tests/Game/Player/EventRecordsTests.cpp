/*
 * Checks the records of timeboxes, tournaments and achievements, both as the services report them
 * and as the JSON that is stored. The timebox tests move the device's clock apart from the
 * server's time, which the game knows only after ServersTime::Hear. The last test swaps the whole
 * player state under a running game, and objects fetched earlier must then read and write the new
 * state.
 */
#include "Game/Achievements/FakeAchievements.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "Game/Player/EventRecords/Tournaments.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/TestBackend.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"
#include "Foundation/LastHeardTime.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;
using testing::ElementsAre;

struct NamedAchievement : FakeAchievement {
    NamedAchievement() { theId = "baker"; }
    std::string DisplayName() const override { return "Baker"; }
};

struct EventRecordsTest : PlayerTest {
    // Notes events of the timebox "offer".
    template <typename Event>
    void Hear(const char *what) {
        // The handler keeps the pointer `what` and not a copy of its text, so pass a literal.
        Services::Event()->AddEventHandler<Event>([this, what](Event &event) {
            if (event.Model->Id() == "offer")
                heard.push_back(what);
        });
    }
    void Listen() {
        Hear<Norvex::TimeboxEventStartedEvent>("started");
        Hear<Norvex::TimeboxEventUpdatedEvent>("updated");
        Hear<Norvex::TimeboxEventFinishedEvent>("finished");
    }

    const ServiceRef<Norvex::ITimeboxService> timeboxes{};
    std::vector<std::string> heard;
};

TEST_F(EventRecordsTest, ATimeboxIsExtendedFromItsEndAndFinishesOnTime) {
    Listen();
    ServersTime::Hear(clock.UtcNow());
    const int64_t start = Norvex::DateTimeUtil::GetUnixTime();
    timeboxes->AddEvent({"later", 9000});
    timeboxes->AddEvent({"offer", 3600, {{"a", 1}, {"b", 1}}});
    StepSeconds(100);
    timeboxes->AddEvent({"offer", 600, {{"b", 2}}});
    const auto offer = timeboxes->GetEvent("offer");
    // The second call extends the first: 3600 + 600 seconds from the start, not 600 from now. Its
    // data is laid over the old data, so "a" stays and "b" changes, and its own moment and length
    // are stored too.
    EXPECT_EQ(offer->EndTime(), start + 4200);
    EXPECT_EQ(Json::Stringify(offer->Data()), R"({"a":1,"b":2,"s":)" + ToText(start + 100) + R"(,"d":600})");

    // 100 + 4099 seconds is one second before the end.
    StepSeconds(4099);
    EXPECT_THAT(heard, ElementsAre("started", "updated"));
    StepSeconds(1);
    EXPECT_THAT(heard, ElementsAre("started", "updated", "finished"));
    EXPECT_EQ(Json::Stringify(State()["timebox"].AsDictionary()["offer"]), R"({"endTime":0,"data":{}})");

    End();
    clock.Advance(TimeSpan::FromSeconds(9000));
    Start();
    // The end passed while no game was running, so the start has to clear it.
    EXPECT_EQ(timeboxes->GetEvent("later")->EndTime(), 0);
}

TEST_F(EventRecordsTest, TheRankInATournamentStaysWithinTheLeagues) {
    const TournamentData spring = Get<Tournaments>()["spring"];
    // The rank is promotions less demotions less unseen ones, held between 0 and 5: 7 - 1 = 6
    // becomes 5, 1 - 3 becomes 0, and 2 - 0 - 1 is 1.
    for (const auto &[up, down, unseen, rank] : {std::array{7, 1, 0, 5}, {1, 3, 0, 0}, {2, 0, 1, 1}}) {
        spring.SetPromotionCount(up);
        spring.SetDemotionCount(down);
        EXPECT_EQ(spring.LeagueRank(unseen, 0), rank);
    }
    spring.SetIntroSeenAt(2, 77, false);
    // Asking for an intro that was never seen also stores a 0 for it, as the JSON below shows. The
    // flag chooses the "final" key.
    EXPECT_EQ(spring.GetIntroSeenAt(3, true), 0);
    EXPECT_EQ(Json::Stringify(State()["stats"].AsDictionary()["tournaments"]),
              R"({"spring":{"pCnt":2,"dCnt":0,"introSeenAt2":77,"finalIntroSeenAt3":0}})");
}

TEST_F(EventRecordsTest, AnAchievementFindsWhatWasStoredForIt) {
    const ServiceRef<IAchievementState> achievements;
    const NamedAchievement model;
    achievements->CreateNew(&model)->SetStateData("loaves", 4);
    Player().ApplyChanges();
    Restart();
    EXPECT_EQ(achievements->Get("baker")->Name(), "Baker");
    EXPECT_EQ(achievements->CreateNew(&model)->GetStateData<int32_t>("loaves", 0), 4);
    achievements->Remove(model);
    EXPECT_FALSE(achievements->RemoveId("baker"));
    EXPECT_TRUE(achievements->Get("baker")) << "the second item";
}

TEST_F(EventRecordsTest, WhatIsAddedBeforeTheTimeIsKnownRunsFromItsOwnMoment) {
    const DateTime begun = clock.UtcNow();
    clock.SetUtcNow(begun.AddDays(30));
    timeboxes->AddEvent({"offer", 900});
    timeboxes->AddEvent({"offer", 300});
    clock.Advance(TimeSpan::FromHours(1));
    Step();
    // The first two calls gave 900 + 300 seconds, which ran out after 20 minutes. An hour has
    // passed, so this one runs from minute 60 to minute 75, though the clock is 30 days ahead
    // until the server's time is heard at minute 65.
    timeboxes->AddEvent({"offer", 900});
    timeboxes->AddEvent({"removed", 900});
    timeboxes->RemoveEvent("removed");
    clock.Advance(TimeSpan::FromMinutes(5));
    Step();
    ServersTime::Hear(begun.AddMinutes(65));
    EXPECT_EQ(timeboxes->GetEvent("offer")->EndTime(), begun.AddMinutes(75).UnixSeconds());
    EXPECT_EQ(timeboxes->GetEvent("removed")->EndTime(), 0);
}

TEST_F(EventRecordsTest, WhatSeveralRunsAddByWrongClocksLastsAsLongAsItIsMeantTo) {
    const DateTime heard = clock.UtcNow();
    LastHeardTime::Restore(heard.UnixMilliseconds());
    struct Case {
        std::string id;
        int daysOff[2];
        int minutes;
    };
    // Days by which the clock is off in each run, and the minutes from `heard` to the expected
    // end. Both runs add an hour. That makes 120 if the first one counts from `heard`. If the
    // first clock was ahead, its moment is unknown, so both hours count from minute 30, when the
    // time is heard: 150.
    const Case cases[]{{"behind", {-4, -4}, 120},    {"set right", {-4, 0}, 120}, {"right", {0, 0}, 120},
                       {"then ahead", {0, 30}, 120}, {"was ahead", {30, 0}, 150}, {"now behind", {30, -4}, 150}};
    for (const int run : {0, 1}) {
        for (const Case &each : cases) {
            clock.SetUtcNow(heard.AddMinutes(10 * run).AddDays(each.daysOff[run]));
            Step();
            timeboxes->AddEvent({each.id, 3600});
        }
        Restart();
    }
    clock.SetUtcNow(heard.AddMinutes(30));
    ServersTime::Hear(clock.UtcNow());
    for (const Case &each : cases)
        EXPECT_EQ(timeboxes->GetEvent(each.id)->EndTime(), heard.AddMinutes(each.minutes).UnixSeconds()) << each.id;
}

TEST_F(EventRecordsTest, TimeboxesHeartsAndAchievementsFollowAReplacedState) {
    End();
    // Has to outlive the game that uses it, hence the End before it and the one at the bottom of
    // the test.
    TestBackend backend;
    Start();
    Hearts &hearts = Get<WendalInventory>().hearts;
    const NamedAchievement model;
    const auto baker = Get<Achievements>().CreateNew(&model);
    timeboxes->AddEvent({"UnlimitedLives", 600});
    std::vector<std::string> ended;
    const Connection listening = Services::Event()->AddEventHandler<Norvex::TimeboxEventFinishedEvent>(
        [&](Norvex::TimeboxEventFinishedEvent &event) { ended.push_back(event.Model->Id()); });
    Step(60);

    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    const Dictionary replacement{
        {"wallet", Dictionary{{"Hearts", Dictionary{{"soft", 1}, {"d", Dictionary{{"ts", now - 1900}}}}}}},
        {"timebox", Dictionary{{"offer", Dictionary{{"endTime", now + 60}}}}},
        {"achievements", Dictionary{{"baker", Dictionary{{"loaves", 9}}}}}};
    backend.Steer<StandIns::PlayerStates>()->StoreSocial("fb1001", replacement);
    Listen();
    const Dictionary oldTree = State();
    Services::Client()->SetSocialId("fb1001");
    Step(120);
    ASSERT_NE(State(), oldTree);
    // A deep copy. The later writes would show in oldTree if anything still held on to the former
    // state, and a plain copy might change with it.
    const Value before = Value(oldTree).Clone();

    EXPECT_THAT(heard, ElementsAre("updated", "started"));
    EXPECT_THAT(ended, ElementsAre("UnlimitedLives")) << "what the former player had";
    Services::Event()->RemoveEventHandler<Norvex::TimeboxEventFinishedEvent>(listening);
    EXPECT_FALSE(hearts.IsTimeModifierActive());
    // One heart is stored, and 1900 seconds bring back one more, at 1800 seconds each.
    EXPECT_EQ(hearts.Quantity(), 2);
    EXPECT_EQ(baker->GetStateData<int32_t>("loaves", 0), 9);
    hearts.Consume(1);
    baker->SetStateData("loaves", 10);
    timeboxes->AddEvent({"UnlimitedBomb", 600});
    // One of the 2 hearts has been used, and half an hour brings it back.
    StepSeconds(1800);
    EXPECT_EQ(hearts.Quantity(), 2);
    EXPECT_EQ(Json::Stringify(oldTree), Json::Stringify(before));
    End();
}

}
}
