/*
 * Tests a win streak with tiers of boosters and the medals for levels won at the first attempt.
 * Definition builds the quest with a chosen way of losing, and PlayNewLevels plays a row of
 * results where w is a win and l a loss. Both quests depend on what is stored when a level begins,
 * and on the device that began it, so some tests load a level without finishing it.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/LiveEvents/GoldMedals/GoldMedalQuestModel.h"
#include "Game/LiveEvents/WinStreak/WinStreakManager.h"
#include "Game/LiveEvents/WinStreak/WinStreakQuestModels.h"
#include "Game/Player/Stats.h"

#include "Foundation/Preferences.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// Tiers at 3, 6 and 10 wins.
struct WinStreakTest : QuestsTest {
    WinStreakTest() {
        Add<SurfStreakQuestModel>();
        Add<GoldMedalQuestModel>();
    }
    static std::string Definition(std::string_view settings) {
        // One tier gives its wins as text, so both notations have to be read. The settings follow
        // the tiers and need no comma of their own.
        return R"({streak: {className: "SurfStreakQuestModel", unlock: {eval: "1 == 1"},
            completion: {never: {eval: "0", target: 1}}, data: {selectMode: "auto", tiers: [
                {requiredWins: 3, boosters: ["Spoon"]}, {requiredWins: "6", boosters: ["Spoon", "Mitt"]},
                {requiredWins: 10, boosters: ["Pin"]}], )" +
               std::string(settings) + "}}}";
    }
    SurfStreakQuestModel &Streak() { return Quest<SurfStreakQuestModel>("streak"); }
    std::pair<int32_t, int32_t> Stand() { return {Streak().CurrentTier(), Streak().WinCount()}; }
};

TEST_F(WinStreakTest, ALossTakesWhatTheEventSays) {
    // Seven wins are in tier 2. Losing one tier leads back to the 3 wins of tier 1, and from tier
    // 1 to nothing. With an empty mode the tier stays while the count starts again, so a win after
    // the loss gives tier 2 and 1 win.
    const struct {
        const char *settings, *results;
        std::pair<int32_t, int32_t> stand;
    } cases[] = {{R"(loseMode: "one")", "wwwwwww", {2, 7}},
                 {R"(loseMode: "one")", "wwwwwwwl", {1, 3}},
                 {R"(loseMode: "one")", "wwwl", {0, 0}},
                 {R"(loseMode: "all")", "wwwwwwl", {0, 0}},
                 {R"(loseMode: "")", "wwwwwwlw", {2, 1}}};
    StartQuests(Definition(cases[0].settings));
    for (const auto &[settings, results, stand] : cases) {
        Configure(Definition(settings));
        // Clears the progress of the case before. The new definition has to be in place first, as
        // the levels are played by its rules.
        Client().ResetQuest("streak");
        Check();
        PlayNewLevels(results);
        EXPECT_EQ(Stand(), stand) << settings << results;
    }
}

TEST_F(WinStreakTest, WhoEndsTheGameInALevelHasLost) {
    StartQuests(Definition(R"(loseMode: "one")"));
    PlayNewLevels("wwwwwww");
    EXPECT_TRUE(Streak().HasProgressed() == false) << "the seventh win reaches nothing";
    Load(ChooseNewLevel());
    EXPECT_EQ(Streak().CurrentTier(), 2) << "as it was at the beginning";
    // Loading a level stores the loss in advance: tier 1 with 3 wins. If the game is closed now
    // that already stands, while the tier shown stays 2 during the level.
    EXPECT_EQ(Streak().StateObject()["data"].AsDictionary()["currentTier"], Value(1));
    EXPECT_EQ(Streak().WinCount(), 3);
    const std::string phone = Device::UniqueId();
    Preferences::Current().SetText("deviceId", "tablet");
    EXPECT_EQ(Streak().WinCount(), 7) << "On another device the level may still go on";
    Preferences::Current().SetText("deviceId", phone);
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    // The win takes back the stored loss and counts on from 7, not from 3.
    EXPECT_EQ(Stand(), std::pair(2, 8));

    WinStreakManager manager({});
    EXPECT_EQ(manager.GetCurrentTier(), 2);
    EXPECT_THAT(manager.GetCurrentTierBoosters(), ElementsAre("Spoon", "Mitt"));
}

TEST_F(WinStreakTest, AMedalIsForTheFirstAttempt) {
    TestRewards rewards;
    rewards.Add("GoldMedal");
    StartQuests(R"({medals: {className: "GoldMedalQuestModel", unlock: {eval: "1 == 1"},
        completion: {never: {eval: "0", target: 1}}}})");
    // Counted in the player's stats, apart from the granted rewards, which are compared at the
    // end.
    const auto count = [this] { return Player().GetComponent<Stats>()->GetGoldMedalCount(WorldType::DEFAULT); };
    WinNewLevel();
    EXPECT_TRUE(Quest<GoldMedalQuestModel>("medals").ShowGoldMedalCelebration());
    EXPECT_EQ(count(), 1);
    // The level is lost first, so winning it afterwards brings neither a medal nor a celebration.
    PlayNewLevels("lw");
    EXPECT_FALSE(Quest<GoldMedalQuestModel>("medals").ShowGoldMedalCelebration());
    EXPECT_EQ(count(), 1);
    // An unfinished attempt on another device doesn't count.
    Load(ChooseNewLevel());
    Preferences::Current().SetText("deviceId", "tablet");
    WinNewLevel();
    EXPECT_EQ(count(), 2);
    EXPECT_EQ(rewards.TakeGranted(), "GoldMedal: 1, GoldMedal: 1");
}

}
}
