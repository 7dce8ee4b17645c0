/*
 * Plays the daily specials on the calendar's own data, with expected rewards read from that same
 * data, so that a change of prizes does not break the tests. Win raises the total of beaten levels
 * and has the quests checked, Choose picks a reward for a full task, and Pass lets the day go by.
 * The last test draws an older kind of task and follows it through a board statistic instead.
 */
#include "Foundation/SetField.h"
#include "Game/EventKit/Quests/CalendarFixture.h"

#include "Game/LiveEvents/DailySpecials/DailySpecialsDefinitions.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"
#include "Game/Player/Days/WinsPerDay.h"

#include "Engine/Rewards/PayoutTable.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// Plays the event as the game's own calendar sets it up, from the first win to the next day.
struct TodaysSpecialsTest : CalendarEventTest {
    TodaysSpecialsTest() {
        Services::Container().BindInstance(std::make_shared<WinsPerDayTracker>());
        Add<DailySpecialsV2MainQuestModel>("DailySpecials2");
        Add<WinLevelsQuestModel>("DailySpecials2Task");
        Add<DailySpecialsV2RewardChoiceQuestModel>("DailySpecials2Choice");
        Add<DailySpecialsV2TaskQuestModel>("DailySpecials2Claim");
        Add<SeasonalRewardsMainQuestModel>("SpecialsSeason");
        // These rewards are counters of the quests themselves: attempts, progress and the season's
        // items move only if they can be granted.
        for (const char *counter : {"TaskAttempt", "TaskProgress", "SeasonalQuestItem"})
            rewards.AddNamed("Tarrowby.GenericQuestReward", counter);
        State().Set("unlockedLevel", 54);
        SetStats("beatenLevels", wins);
    }
    DailySpecialsV2MainQuestModel &Specials() { return Quest<DailySpecialsV2MainQuestModel>("dailySpecials2"); }
    int32_t Hats() { return Quest<SeasonalRewardsMainQuestModel>("specialsSeason").SeasonalQuestItems(); }

    void Win(int32_t levels) {
        // The statistic is a running total, so the wins are added to it and never set back, and
        // the quest has to work out its own share.
        SetStats("beatenLevels", wins += levels);
        Check();
    }
    // Chooses a reward as the popup does.
    std::string Choose(int32_t treat) {
        // Throws away what was granted earlier, so the returned text holds this choice alone.
        rewards.TakeGranted();
        // Writing the variable only records the choice. The check after it completes the quest and
        // pays.
        Specials().RewardChoiceQuestModel()->SetVarsData("currentChoice", treat);
        Check();
        return rewards.TakeGranted();
    }

    std::string Treat(int32_t task, int32_t choice) const {
        return PromisedAt(Format("dailySpecials2.data.tasks[{0}].choices[{1}]", task, choice));
    }
    int32_t HatsOf(int32_t task) const {
        return RewardsAt(Format("dailySpecials2.data.tasks[{0}].reward", task)).front().Quantity;
    }

    // One less than the unlocked level, 54. The constructor stores it as the starting total, so
    // wins before the event do not count.
    int32_t wins = 53;
};

TEST_F(TodaysSpecialsTest, EachTaskCountsFromWhereTheLastOneWasFull) {
    BeginAll({"dailySpecials2", "specialsSeason"});
    EXPECT_EQ(Specials().CurrentTaskWinsRequired(), 3);
    Win(2);
    // Configuring again in the middle of a task must not lose the two wins.
    ConfigureAgain();
    EXPECT_EQ(Specials().CurrentTaskWins(), 2);
    EXPECT_FALSE(Specials().MilestoneReached());
    // Five wins against a goal of three: the two left over are held until the treat is chosen, and
    // then open the second task.
    Win(3);
    EXPECT_TRUE(Specials().MilestoneReached());
    ConfigureAgain();
    EXPECT_EQ(Choose(1), Treat(0, 1));
    EXPECT_EQ(Hats(), HatsOf(0));
    EXPECT_EQ(Specials().CurrentTaskIndex(), 1);
    EXPECT_EQ(Specials().CurrentTaskWins(), 2) << "what was won while the treat was waiting";

    EXPECT_TRUE(Specials().CanMakeProgressOnLevelWin());
    // These wins fill the second and the third task together, yet each still needs its own choice
    // before the next one opens.
    Win(20);
    EXPECT_FALSE(Specials().CanMakeProgressOnLevelWin()) << "there are enough for all";
    EXPECT_EQ(Choose(0), Treat(1, 0));
    EXPECT_TRUE(Specials().MilestoneReached());
    EXPECT_EQ(Choose(2), Treat(2, 2));
    EXPECT_EQ(Hats(), HatsOf(0) + HatsOf(1) + HatsOf(2));
    EXPECT_EQ(Specials().State(), QuestModelState::RewardsGranted);
    Specials().DetermineState();
    EXPECT_EQ(Specials().PlayerFacingState(), DailySpecialsV2MainQuestModel::SeasonalQuestsState::ComeBack);
    // After the reset the index is back at 0, and the current task must be the first subquest
    // again.
    Pass(24);
    EXPECT_EQ(Specials().State(), QuestModelState::InProgress);
    EXPECT_EQ(Specials().CurrentTaskIndex(), 0);
    EXPECT_EQ(Specials().CurrentTask(), Specials().GetTaskQuestByNumber(0));
}

TEST_F(TodaysSpecialsTest, ATreatIsWaitedForBeyondTheDay) {
    BeginAll({"dailySpecials2", "specialsSeason"});
    Win(3);
    // The new day does not start while a reward is waiting, and wins count for nothing until then.
    // Choosing pays the old day's treat and opens the new day in one go.
    Pass(30);
    EXPECT_TRUE(Specials().MilestoneReached());
    EXPECT_FALSE(Specials().CanMakeProgressOnLevelWin());
    EXPECT_EQ(Choose(0), Treat(0, 0));
    EXPECT_EQ(Specials().State(), QuestModelState::InProgress);
    EXPECT_FALSE(Specials().MilestoneReached());
    EXPECT_EQ(Specials().CurrentTaskIndex(), 0) << "those of the new day";
    Win(1);
    EXPECT_EQ(Specials().CurrentTaskWins(), 1);
}

TEST_F(TodaysSpecialsTest, TheDrawnOnesCountWhatTheyAskFor) {
    const auto coins = CreateAsset<WeightedPayoutTable>();
    coins->FromObject(Json::Parse(R"({"payouts": [{"key": "Coins", "quantity": 15, "weight": 1}]})"));
    const auto kind = CreateAsset<CollectRandomBlock>();
    auto *const definition = static_cast<BaseDailySpecialsDefinition *>(kind.get());
    // The only value and the only variant, so the task is sure to ask for 30 of "Lemon".
    SetField(definition, "easyValues", List{30});
    FieldOf<Ref<WeightedPayoutTable>>(definition, "easyReward") = coins.get();
    SetField(definition, "Group", "collectBlocks");
    SetField(kind.get(), "variants", List{"Lemon"});
    SetField<CollectBlockDefinition>(kind.get(), "objectType", "Piece");
    kind->Refresh();

    rewards.Add("Coins");
    Add<DailySpecialsQuestModel>("DailySpecials");
    Add<DailySpecialsSubQuestModel>("DailySpecialsTask");
    State().Set("unlockedLevel", 42);
    // What was collected before the task began must not count: from 100, a total of 115 is 15 of
    // 30, and 131 is past the goal.
    gs::data::Data::Set(State(), "stats.board.Piece.Lemon", 100);
    const auto collect = [this](int32_t lemons) {
        gs::data::Data::Set(State(), "stats.board.Piece.Lemon", lemons);
        Check();
    };
    Begin("dailySpecials");
    auto &task = Quest<DailySpecialsSubQuestModel>("ds_easy");
    EXPECT_EQ(task.State(), QuestModelState::InProgress) << "without anything to do it is not done";
    // The content is drawn inside the callback, as part of the new beginning, so that counting
    // starts from the statistic as it is then.
    task.BeginAgain([&] { kind->GenerateDailySpecialsData("ds_easy", task); });
    Check();
    collect(115);
    EXPECT_EQ(task.Progress(), 0.5f);
    ConfigureAgain();
    collect(131);
    EXPECT_EQ(task.State(), QuestModelState::RewardsGranted);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 15");
    Pass(24);
    EXPECT_EQ(task.State(), QuestModelState::InProgress);
}

}
}
