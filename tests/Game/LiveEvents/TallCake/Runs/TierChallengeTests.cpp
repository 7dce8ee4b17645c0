/*
 * Plays runs of the tier challenge and checks their bonuses, their end by a loss and what a
 * restart in the middle of a level does to them. An entry quest holds the player's choice to take
 * part, and the run quest unlocks from it and counts tiers and stars. Levels are won or lost
 * through the challenge's own progression, which Begin must switch to after each restart. A last
 * test covers the walk event and its scores, without this fixture.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"

#include "Foundation/Preferences.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// Each run has five levels. Twelve stars earn five coins, and fifteen stars nine.
struct TierChallengeTest : QuestsTest {
    TierChallengeTest() {
        rewards.Add("Coins");
        Add<TierChallengeOptInQuestModel>();
        Add<TierChallengeQuestModel>();
        Begin();
    }
    // Starts both quests and then enters the challenge's world, first by event and then by
    // switching the progression. A Restart has to be followed by this before levels are played.
    void Begin() {
        StartQuests(R"({challenge: {className: "TierChallengeOptInQuestModel", subquests: ["run"],
                unlock: {eval: "1 == 1"}, vars: {expiresAt: {value: "ts + 86400000"}},
                completion: {never: {eval: "0", target: 1}}},
            run: {className: "TierChallengeQuestModel", mainQuest: "challenge", resettable: false,
                unlock: {eval: "quests.challenge.data.OptedIn"}, vars: {expiresAt: {value: "ts + 90000000"}},
                completion: {all: {eval: "0 + quests.run.data.unlockedLevel", target: 6}},
                data: {bonusReward1: {key: "Coins", quantity: 5}, bonusReward2: {key: "Coins", quantity: 9}}}})");
        IslandTransitionStartEvent setOut;
        setOut.NewWorldType = WorldType::TIER_CHALLENGE;
        Services::Event()->Dispatch(setOut);
        Get<ILevelProgressionManager>().SwitchModel(WorldType::TIER_CHALLENGE, true, false);
    }
    TierChallengeOptInQuestModel &Entry() { return Quest<TierChallengeOptInQuestModel>("challenge"); }
    TierChallengeQuestModel &Run() { return Quest<TierChallengeQuestModel>("run"); }
    // Plays one new level for each digit, which gives the stars earned. A 0 stands for a lost
    // level.
    void Play(std::string_view stars) {
        for (const char earned : stars)
            earned == '0' ? Lose(ChooseNewLevel()) : Win(ChooseNewLevel(), earned - '0', 100);
    }

    TestRewards rewards;
};

TEST_F(TierChallengeTest, EnoughStarsInARunBringABonus) {
    EXPECT_FALSE(Run().IsActive());
    Entry().OptInComplete(true);
    EXPECT_TRUE(Run().IsActive());
    EXPECT_FALSE(Entry().FreeEntryOpened());
    // Four levels bring 3 + 3 + 2 + 3 = 11 stars, one short of the first bonus. The single star
    // below makes exactly 12.
    Play("3323");
    EXPECT_EQ(Run().CompletedTier(), 4);
    EXPECT_FALSE(Run().HasBonus());
    Play("1");
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    EXPECT_TRUE(Run().HasReachedBonusInCompletedTier());
    EXPECT_EQ(Run().ViewState(), TierChallengeQuestModel::ViewStateType::IsCompleted);
    Run().Reset();
    EXPECT_FALSE(Entry().OptedIn());
    EXPECT_EQ(Run().TotalStars(), 12) << "they can still be seen";
}

TEST_F(TierChallengeTest, WhoEndsTheGameInALevelHasLostTheRun) {
    Entry().OptInComplete(false);
    Play("333");
    Load(ChooseNewLevel());
    // Read before the loop overwrites the stored id, so that it can be put back in the second
    // round.
    const std::string phone = Device::UniqueId();
    // The other device must come first: the round with the phone's own id ends the run.
    for (const std::string &device : {std::string("tablet"), phone}) {
        Preferences::Current().SetText("deviceId", device);
        Restart();
        Begin();
        Step(2);
        EXPECT_EQ(Run().IsActive(), device != phone) << "on another one the level may still go on";
    }
    EXPECT_FALSE(Entry().OptedIn());
    Entry().OptInComplete(false);
    // The old run had nine stars, so a run that was carried on would show 11 here.
    Play("2");
    EXPECT_EQ(Run().TotalStars(), 2) << "those of the old run are gone";
    Play("0");
    EXPECT_EQ(Run().LastResult(), TierChallengeQuestModel::RunResult::Lost);
}

TEST_F(TierChallengeTest, WhoEndsTheGameAfterTheWinningMoveGoesOnWithTheNextTier) {
    Entry().OptInComplete(false);
    Load(ChooseNewLevel());
    // Only the event for the coming win is sent. The win itself is never reported before the
    // program ends, yet the tier has to count.
    MatchGame::LevelPreWinEvent won;
    won.levelNumber = 1;
    won.isLevelingUp = true;
    Services::Event()->Dispatch(won);
    Restart();
    Begin();
    Step(2);
    EXPECT_TRUE(Run().IsActive());
    EXPECT_EQ(Run().CompletedTier(), 1);
}

TEST_F(QuestsTest, AWalkKeepsTheBestScoreOfEachLevel) {
    Add<BiscaneWalkQuestModel>();
    StartQuests(R"({walk: {className: "BiscaneWalkQuestModel", unlock: {eval: "1 == 1"}}})");
    auto &walk = Quest<BiscaneWalkQuestModel>("walk");
    EXPECT_EQ(walk.UnlockedLevel(), 1);
    for (const int32_t score : {800, 500})
        walk.SaveScore(score);
    walk.SetCurrentLevel(2);
    walk.SaveScore(1200);
    // The best of 800 and 500 in the first level plus 1200 in the second.
    EXPECT_EQ(walk.TotalScore(), 2000);
    // The time is stored in seconds, while the clock gives milliseconds. The popup returns after
    // more than 21,600 seconds, six hours, and not at exactly that moment.
    walk.SetIntroPopupSeenAt(clock.UnixMilliseconds() / 1000);
    StepSeconds(21600);
    EXPECT_FALSE(walk.CanShowIntroPopup());
    StepSeconds(1);
    EXPECT_TRUE(walk.CanShowIntroPopup());
    walk.Reset();
    EXPECT_EQ(walk.CurrentLevel(), 1);
    EXPECT_EQ(walk.AttemptCount(), 2);
}

}
}
