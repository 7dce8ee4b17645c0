/*
 * Runs the quest models of both generations of daily specials, and of the season tied to them, on
 * small JSON definitions. For the newer ones Begin adds the models before the quests start, and
 * the tests then reset quests or set attempts and look at goals, states and reward ids. The older
 * ones need a manager, which is bound before their quests start and gives the time of the daily
 * reset, while a definition asset draws the content of a task.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Configuration/ValuesPerDayTrackerConfig.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsManager.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"
#include "Game/Player/Days/WinsPerDay.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/SetField.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

struct SpecialsTest : QuestsTest {
    // The tracker is bound before any quest starts, as the goals are worked out from the player's
    // wins per day.
    SpecialsTest() { Services::Container().BindInstance(std::make_shared<WinsPerDayTracker>()); }

    // Begins the event for a player who wins twelve levels a day.
    DailySpecialsV2MainQuestModel &Begin() {
        Add<DailySpecialsV2MainQuestModel>();
        Add<DailySpecialsV2RewardChoiceQuestModel>();
        Add<WinLevelsQuestModel>();
        Add<SeasonalRewardsMainQuestModel>();
        // The percentages are running totals, not shares: at twelve wins a day the first task ends
        // at 3. The completions that evaluate to 0 against a target of 1 are never met, so those
        // quests stay open until a test resets them.
        StartQuests(
            R"({specials: {className: "DailySpecialsV2MainQuestModel", unlock: {eval: "1 == 1"}, resettable: true,
                subquests: ["first", "choice"], vars: {expiresAt: {value: "ts + 86400000"}, startTaskProgress: {value: "0"}},
                completion: {never: {eval: "0", target: 1}}, data: {seasonalQuestId: "season", tasks: [
                    {totalWinsPerDayPercentage: 25}, {totalWinsPerDayPercentage: 60}, {totalWinsPerDayPercentage: 100}]}},
            first: {className: "WinLevelsQuestModel", mainQuest: "specials", unlock: {eval: "1 == 1"},
                vars: {taskIndex: {value: "0"}}, completion: {wins: {eval: "1", target: 2}}},
            choice: {className: "DailySpecialsV2RewardChoiceQuestModel", mainQuest: "specials", unlock: {eval: "1 == 1"},
                completion: {never: {eval: "0", target: 1}}},
            season: {className: "SeasonalRewardsMainQuestModel", unlock: {eval: "1 == 1"}, resettable: true,
                completion: {never: {eval: "0", target: 1}}, data: {dailyQuestId: "specials"}}})");
        return Quest<DailySpecialsV2MainQuestModel>("specials");
    }
};

TEST_F(SpecialsTest, TheDayIsCutToWhatThePlayerUsuallyWins) {
    const DailySpecialsV2MainQuestModel &specials = Begin();
    // For 14 wins the totals are 3.5, 8.4 and 14, cut to 3, 8 and 14, which makes steps of 3, 5
    // and 6. The steps for 2 add up to 4 and those for 60 to 49, so very low and very high numbers
    // are held within bounds.
    for (const auto &[usual, wins] : {std::pair(14, std::array{3, 5, 6}), {2, {1, 1, 2}}, {60, {12, 17, 20}}}) {
        Services::Config()->Get<WinsPerDayTrackerConfig>()->defaultValuesPerDay = usual;
        // With the recorded days gone the default just set is what counts, and the reset makes the
        // quest work out its goals anew.
        Player().StateData()["winsPerDay"].AsDictionary().Clear();
        Client().ResetQuest("specials");
        Check();
        for (int32_t task = 0; task < 3; ++task)
            EXPECT_EQ(specials.GetWinsRequired(task), wins[size_t(task)]) << usual << " " << task;
        EXPECT_EQ(specials.LastCompletedGoal(), wins[2]);
    }
}

TEST_F(SpecialsTest, ACompletedTaskWaitsForItsRewardToBeChosen) {
    using enum DailySpecialsV2MainQuestModel::SeasonalQuestsState;
    DailySpecialsV2MainQuestModel &specials = Begin();
    EXPECT_EQ(specials.CurrentTask(), specials.GetTaskQuestByNumber(0));
    EXPECT_EQ(specials.CurrentTaskWins(), 2) << "half of three, to the even number";
    specials.DetermineState();
    EXPECT_EQ(specials.PlayerFacingState(), CompleteAll);

    specials.SetAttemptsAvailable(1);
    // The state shown to the player is worked out again before each look at it, here after an
    // attempt has become available.
    specials.DetermineState();
    EXPECT_EQ(specials.PlayerFacingState(), Unclaimed);
    EXPECT_TRUE(specials.HasCompletedTaskThisLevel());
    const auto &choice = Quest<DailySpecialsV2RewardChoiceQuestModel>("choice");
    EXPECT_EQ(choice.AlternateID(), "ds2_rewards_Task_01");
    // The first digit of the id follows the attempts used, so the same quest offers another set of
    // rewards for each task.
    specials.SetAttemptsUsed(1);
    EXPECT_EQ(choice.AlternateID(), "ds2_rewards_Task_11");
    // With its attempt used, the first task counts as full, 3 of 3, though its subquest is still
    // only half done.
    EXPECT_EQ(specials.GetCurrentProgress(0), 3);
    // There is no task 7: the answer is empty data, and the stored list must not grow to make room
    // for it.
    EXPECT_EQ(specials.GetTaskData(7).Count(), 0u);
    EXPECT_EQ(specials.GetStateData<List>("tasks", List()).Count(), 3u) << "looking adds nothing";
}

TEST_F(SpecialsTest, ANewSeasonHasNothingOfTheLastOne) {
    Begin();
    auto &season = Quest<SeasonalRewardsMainQuestModel>("season");
    EXPECT_TRUE(season.DailyQuestModel()->SeasonVisible());
    season.SetStateData("SeasonalQuestItem", 9);
    season.SetStateData("SeasonPassToken", 1);
    season.MarkClaimReward(0, 2);
    season.SetGrantedSeasonalQuestItems(4);
    // A negative number leaves the granted count at the 4 set before.
    season.SetGrantedSeasonalQuestItems(-3);
    EXPECT_EQ(season.GrantedSeasonalQuestItems(), 4);
    EXPECT_TRUE(season.PassUnlocked() && season.HasClaimedReward(0, 2));
    // The same reference is used after the reset, which clears the state and keeps the model.
    Client().ResetQuest("season");
    Check();
    EXPECT_EQ(season.SeasonalQuestItems(), 0);
    EXPECT_FALSE(season.PassUnlocked() || season.HasClaimedReward(0, 2));
}

TEST_F(SpecialsTest, TheOlderTasksAreDrawnByDifficultyAndEndAtEight) {
    const std::shared_ptr<DailySpecialsManager> manager =
        std::make_shared<DailySpecialsManager>(DailySpecialsManager::Config());
    Services::Container().BindInstance<IDailySpecialsManager>(manager);
    Add<DailySpecialsQuestModel>();
    Add<DailySpecialsSubQuestModel>();
    StartQuests(R"({old: {className: "DailySpecialsQuestModel", unlock: {eval: "1 == 1"}, subquests: ["ds_easy"],
            vars: {expiresAt: {value: "0"}}, completion: {never: {eval: "0", target: 1}}},
        ds_easy: {className: "DailySpecialsSubQuestModel", mainQuest: "old", unlock: {eval: "0 == 1"}}})");
    const int64_t now = clock.UnixMilliseconds() / 1000;
    const int64_t next = manager->NextResetTime();
    // 28800 seconds after midnight is 08:00 UTC. At 07:00 the next reset is an hour away, and at
    // 08:00 sharp a whole day, since it must lie after now.
    EXPECT_EQ(next % 86400, 28800);
    EXPECT_TRUE(next > now && next <= now + 86400);
    // The manager counts in seconds and the quest in milliseconds. The definition says 0, so this
    // value was put there when the quest began.
    EXPECT_EQ(Quest<DailySpecialsQuestModel>("old").GetVarsData<int64_t>("expiresAt", 0), next * 1000);

    auto &task = Quest<DailySpecialsSubQuestModel>("ds_easy");
    const auto coins = CreateAsset<WeightedPayoutTable>();
    coins->FromObject(Json::Parse(R"({"payouts": [{"key": "Coins", "quantity": 50, "weight": 1}]})"));
    const auto kind = CreateAsset<CollectRandomBlock>();
    // With a single value and a single payout the draw has one possible result, 30 blocks for 50
    // coins. Only the easy fields are filled, which is why "ds_hard" is not available below.
    SetField<BaseDailySpecialsDefinition>(kind.get(), "easyValues", List{30});
    FieldOf<Ref<WeightedPayoutTable>>(static_cast<BaseDailySpecialsDefinition *>(kind.get()), "easyReward") =
        coins.get();
    kind->Refresh();
    EXPECT_TRUE(kind->IsAvailable("ds_easy"));
    EXPECT_FALSE(kind->IsAvailable("ds_hard"));
    // A key of no known difficulty is an error, not just unavailable.
    EXPECT_THROW(kind->GetRandomValue("ds_odd"), InvalidOperationError);
    EXPECT_FALSE(task.IsValid());
    kind->GenerateDailySpecialsData("ds_easy", task);
    EXPECT_TRUE(task.IsValid());
    // The payout's key and quantity are stored in the task as type and amount.
    EXPECT_EQ(task.Type() + ToText(task.TargetValue()) + Json::Stringify(task.Reward()),
              R"(CollectRandomBlock30{"type":"Coins","amount":50})");
    manager->Reset("ds_easy");
    EXPECT_FALSE(task.IsValid());
}

}
}
