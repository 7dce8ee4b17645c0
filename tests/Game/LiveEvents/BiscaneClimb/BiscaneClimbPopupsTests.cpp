/*
 * Plays the popup flows of the climb on a fake quest and checks which popups come and in what
 * order. Flows read the fake properties and write back what has been seen, so the test runs as one
 * sequence in which each step relies on the flags left by the one before. The clock matters too:
 * the champions' climb starts 550 seconds after the setup.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"
#include "Game/LiveEvents/BiscaneClimb/ClimbTier.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/BiscaneClimb/BiscaneClimbUiFlows.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct Climb : FakeEventModel, IBiscaneClimbQuestModel {
    IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType) const override { return champion; }
    // The flow's own mark has to land in the property it reads, or the ad would come again at each
    // play.
    void SetChampionAdAutoPopSeen() override { theChampionAdAutoPopSeen = true; }
    FAKE_PROPERTY(IBiscaneClimbSubQuestModel *, TryGetCurrentSubQuestModel)
    FAKE_PROPERTY(bool, SeenInfoPopup)
    FAKE_PROPERTY(bool, SeenChampionPopupFlow)
    FAKE_PROPERTY(bool, Participated)
    FAKE_PROPERTY(bool, ChampionClimbOnlyRunning)
    FAKE_PROPERTY(int32_t, ChampionAdAutoPopOffset)
    FAKE_PROPERTY(bool, ChampionAdAutoPopSeen)
    IBiscaneClimbSubQuestModel *champion = nullptr;
};

TEST_F(EventPopupsTest, TheClimbUsesUpItsReasonsForPopups) {
    auto &climb = events.Add<Climb>("climb");
    ClimbTier tier, champion;
    climb.theTryGetCurrentSubQuestModel = &tier;
    climb.champion = &champion;
    tier.theParentQuestModel = &climb;
    tier.theCurrentModelTaskState = EventTaskState::NotStarted;
    tier.theAutoPopupOnTaskStart = true;
    tier.theOptInRemindTimeMs = 1;
    tier.theOptInVal = 100'000;
    champion.theSubQuestModelType = BiscaneClimbSubQuestType::Champion;
    champion.theStartTimeMs = DateTimeUtil::GetUnixTimeInMilliseconds() + 550'000;
    climb.theChampionAdAutoPopOffset = 4;
    auto &onMap = Flow("MapProgressEventBiscaneClimbUiFlow", climb, {"start", "championAd"});
    // The start of the task and the reminder to opt in are good for one popup each; after that the
    // map stays quiet.
    for (const char *expected : {"start", "start", ""})
        EXPECT_EQ(Play(onMap), expected);
    climb.theParticipated = true;
    // This gives the first reason back, so it is joining that keeps the popup away.
    tier.theAutoPopOnStartTaskSeen = false;
    EXPECT_EQ(Play(onMap), "") << "who has joined needs no invitation to the next window";
    climb.theChampionAdAutoPopOffset = 5;
    // Not for one that has begun.
    const int64_t start = std::exchange(champion.theStartTimeMs, DateTimeUtil::GetUnixTimeInMilliseconds() - 1);
    EXPECT_EQ(Play(onMap), "");
    champion.theStartTimeMs = start;
    for (const char *expected : {"championAd", ""})
        EXPECT_EQ(Play(onMap), expected);

    tier.theCurrentModelTaskState = EventTaskState::Won;
    EXPECT_EQ(Play(Flow("BadgeBiscaneClimbUiFlow", climb, {"main", "claimRewards", "end"})), "main,claimRewards,end");
    EXPECT_EQ(Play(Flow("LevelWonBiscaneClimbUiFlow", climb, {"main", "claimRewards", "end"})), "main");

    auto &banner = Make<AbstractEventModelValidator>(R"({"type": "BiscaneClimbChampionAdBannerValidator"})");
    EXPECT_TRUE(banner.IsDataValid(&tier));
    // The 600 seconds go past the champions' start, and with it the banner loses its reason.
    StepSeconds(600);
    EXPECT_FALSE(banner.IsDataValid(&tier));
}

}
}
