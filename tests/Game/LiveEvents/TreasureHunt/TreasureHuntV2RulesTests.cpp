/*
 * Plays the second kind of hunt from the game's own calendar entry and checks its rules for tasks,
 * losses, repairs and analytics. StartTask opens a time window, level events raise the score, and
 * CompleteTask either pays and moves on or applies the loss. Begin has to come first, since it
 * also fills the tasks and rewards that later checks compare with. Goals and durations in the
 * tests, such as 1, 2, 2, 3 and 3 levels, come from that entry, so a change to it can break them.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2Tracking.h"

#include "Foundation/Files.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

struct ChestHuntRulesTest : GemModelsTest {
    // Begins the game's own hunt, changed by these settings. It has two days left.
    TreasureHuntV2GemModel &Begin(const std::string &settings = "", const std::string &state = "") {
        const Dictionary entry = Json::Parse(ReadFile("content/backend/calendar/captainsChests.json")).AsDictionary();
        Dictionary data = entry["userEvent"].AsDictionary()["data"].AsDictionary();
        // A setting replaces the whole value under its key, and keys that are not named keep what
        // the calendar entry says.
        for (const auto &[key, value] : Json::Parse(Json::ToStrict("{" + settings + "}")).AsDictionary())
            data.Set(key, value);
        tasks = data["tasks"].AsList();
        // The rewards come from the calendar entry, so their keys are collected here instead of
        // being listed by hand.
        for (const RewardModel &reward : RewardsIn(tasks))
            rewards.AddMissing(reward.Key);
        const std::string text = Json::Stringify(data);
        Add<TreasureHuntV2GemModel>(true, {tracking.get()}).ManualRewarded = true;
        // The text loses its outer braces because the settings are handed over as bare members of
        // an object, as the hunt's saved state is below.
        Give("u", "InProgress", text.substr(1, text.size() - 2),
             Format("startsAt: {0}, endsAt: {1}, data: {{{2}}},", clock.UnixMilliseconds(),
                    clock.UnixMilliseconds() + 172'800'000, state));
        StartEvents();
        return Model<TreasureHuntV2GemModel>("u");
    }
    static void BeginLevel() { Services::Event()->Dispatch<MatchGame::LevelLoadComplete>(); }
    static void WinLevel() { Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>(); }
    void Wait(int64_t seconds) {
        clock.Advance(TimeSpan::FromSeconds(double(seconds)));
        Step();
    }
    void Win(TreasureHuntV2GemModel &hunt, int levels) {
        // The check at the end compares the whole score, so the task must stand at 0 when this is
        // called. With 0 levels it merely checks that nothing has counted.
        for (int i = 0; i < levels; ++i) {
            BeginLevel();
            WinLevel();
        }
        EXPECT_EQ(hunt.Score(), levels);
    }

    TestRewards rewards;
    List tasks = nullptr;
    const Owned<TreasureHuntV2Tracking> tracking = CreateAsset<TreasureHuntV2Tracking>();
};

TEST_F(ChestHuntRulesTest, FiveTasksOpenThreeChests) {
    TreasureHuntV2GemModel &hunt = Begin();
    EXPECT_EQ(hunt.CurrentState(), START);
    Win(hunt, 0);
    BeginLevel();
    WinLevel();
    EXPECT_EQ(hunt.Score(), 0) << "he has not set out yet";
    // These are the goals of the five tasks in order. Each lies that many levels above the
    // unlocked one, and reaching it leads to CLAIM.
    for (const int levels : {1, 2, 2, 3, 3}) {
        hunt.StartTask();
        EXPECT_EQ(hunt.TargetLevelId(), Player().GetComponent<ILevelProgressionManager>()->UnlockedLevel() + levels);
        Win(hunt, levels);
        EXPECT_EQ(hunt.CurrentState(), CLAIM);
        EXPECT_TRUE(hunt.ShowClaimPopup());
        hunt.CompleteTask();
        hunt.PopupShown();
    }
    // The whole list is compared as text, so each task must have paid once and in order.
    EXPECT_EQ(rewards.TakeGranted(), TextOf(RewardsIn(tasks)));
    EXPECT_EQ(hunt.CurrentState(), END);
    Step();
    EXPECT_EQ(servers->Event("u").State, Kelvane::GemSdk::GemUserEventState::Rewarded);
}

TEST_F(ChestHuntRulesTest, ALevelThatWasBegunInTimeStillCounts) {
    TreasureHuntV2GemModel &hunt = Begin("", "task: 3");
    hunt.StartTask();
    Win(hunt, 2);
    BeginLevel();
    // The window lasts 2700 seconds. The level was begun inside it, so the 2 wins and this one can
    // still make the goal of 3.
    Wait(2700);
    EXPECT_EQ(hunt.GoalWindowTimeLeft(), 0);
    EXPECT_TRUE(hunt.IsGoalCompletable());
    WinLevel();
    EXPECT_EQ(hunt.CurrentState(), CLAIM);

    hunt.CompleteTask();
    hunt.StartTask();
    Win(hunt, 1);
    BeginLevel();
    Wait(2700);
    EXPECT_FALSE(hunt.IsGoalCompletable()) << "two are missing";
    WinLevel();
    EXPECT_EQ(hunt.CurrentState(), END);
    BeginLevel();
    WinLevel();
    // The late level still counted, 1 + 1 = 2, though that is short of the goal of 3. The level
    // begun after the window did not count.
    EXPECT_EQ(hunt.Score(), 2);
}

// A new run discards what other devices have played, so merely opening the hunt must not begin one.
TEST_F(ChestHuntRulesTest, TheBeginningOfAHuntIsNoRun) {
    TreasureHuntV2GemModel &hunt = Begin();
    hunt.Activate();
    Step();
    EXPECT_EQ(hunt.GetStateData<int32_t>("run", 0), 0);
    hunt.StartTask();
    Win(hunt, 1);
    // Once a task is started and played, run has gone from 0 to 1.
    EXPECT_EQ(hunt.GetStateData<int32_t>("run", 0), 1);
}

TEST_F(ChestHuntRulesTest, AChestThatTwoDevicesHaveFilledBeginsTheNextRunOnce) {
    // The second task's goal is 2, so with a saved score of 2 it is full before this device plays
    // a level.
    TreasureHuntV2GemModel &hunt = Begin("", "task: 1, started: true, score: 2, run: 1, played: true");
    EXPECT_EQ(hunt.CurrentState(), CLAIM);
    Step();
    hunt.Refresh();
    Step();
    // The run goes from 1 to 2. The second look at the same full task must not make it 3.
    EXPECT_EQ(hunt.GetStateData<int32_t>("run", 0), 2);
}

TEST_F(ChestHuntRulesTest, WhoIsTooLateLosesWhatDesignersSay) {
    // Without a setting the loss goes back to the first task of the chest. The chests begin at
    // tasks 0, 2 and 4, so task 3 falls to 2, task 1 to 0, and task 4 stays but loses its
    // repetitions. LoseX goes back by the amount and stops at 0: 4 - 2 = 2, but 1 - 2 gives 0.
    // With no amount it takes nothing, so the 2 repetitions remain too. An unknown type acts like
    // LoseAll.
    const struct {
        const char *settings;
        int task;
        int goesOnAt;
        int repetitionsLeft;
    } cases[] = {
        {"", 3, 2, 0},
        {"", 1, 0, 0},
        {"", 4, 4, 0},
        {"streakLossType: 'LoseAll'", 3, 0, 0},
        {"streakLossType: 'whatever'", 3, 0, 0},
        {"streakLossType: 'LoseX'", 3, 3, 2},
        {"streakLossType: 'LoseX', streakLossAmount: 2", 1, 0, 0},
        {"streakLossType: 'LoseX', streakLossAmount: 2", 4, 2, 0},
        {"streakLossType: 'EndEvent'", 3, 0, 0},
    };
    TreasureHuntV2GemModel &hunt = Begin();
    for (const auto &[changes, task, goesOnAt, repetitionsLeft] : cases) {
        SCOPED_TRACE(Format("{0} at {1}", changes, task));
        hunt.SetTaskIndex(task);
        hunt.SetFinalTaskCompletedCount(2);
        hunt.StartTask();
        const int32_t shownBefore = hunt.ResetIndex();
        Wait(hunt.TaskDuration());
        EXPECT_EQ(hunt.TaskState(), EventTaskState::Lost);
        // The settings are read again for each case, since the servers' answers replace them.
        const Dictionary settings = hunt.ConfigTree();
        // A Dictionary shares its content with its copies, so these changes reach the hunt itself.
        // Both keys are reset first, or a case would inherit the type or amount of the one before
        // it.
        settings.Remove("streakLossAmount");
        settings.Set("streakLossType", "LoseChestTier");
        std::string strict = changes;
        // The cases use single quotes to stay readable in C++, but JSON text needs double ones.
        std::ranges::replace(strict, '\'', '"');
        for (const auto &[key, value] : Json::Parse(Json::ToStrict("{" + strict + "}")).AsDictionary())
            settings.Set(key, value);
        hunt.CompleteTask();
        EXPECT_EQ(hunt.TaskIndex(), goesOnAt);
        EXPECT_EQ(hunt.FinalTaskCompletedCount(), repetitionsLeft);
        EXPECT_EQ(hunt.ResetIndex(), shownBefore + 1);
    }
    // The last case is EndEvent, which ends the hunt for good, so new cases belong before it.
    EXPECT_TRUE(hunt.IsTerminated());
    Step();
    EXPECT_EQ(servers->Event("u").State, Kelvane::GemSdk::GemUserEventState::Completed);
    EXPECT_THAT(rewards.TakeGranted(), IsEmpty());
}

TEST_F(ChestHuntRulesTest, ARepairOpensANewWindowAndKeepsWhatWasWon) {
    TreasureHuntV2GemModel &hunt = Begin();
    hunt.StartTask();
    Wait(900);
    EXPECT_FALSE(hunt.CanStreakRepair()) << "nothing is lost";
    hunt.CompleteTask();
    hunt.SetTaskIndex(3);
    hunt.StartTask();
    Win(hunt, 2);
    Wait(2700);
    EXPECT_TRUE(hunt.CanStreakRepair());
    hunt.OnStreakRepair();
    EXPECT_EQ(hunt.CurrentState(), PROGRESS);
    // The 2 wins are kept, so 1 of 3 levels is left, and the window is a full 2700 seconds again,
    // given here in milliseconds.
    EXPECT_EQ(hunt.LevelsLeft(), 1);
    EXPECT_EQ(hunt.GoalWindowTimeLeft(), 2'700'000);

    // Taking off the 900 and 2700 seconds already waited leaves 3599 of the two days, one second
    // less than an hour. The repaired window has run out again by then, so there would be
    // something to repair.
    Wait(172'800 - 900 - 2700 - 3599);
    EXPECT_FALSE(hunt.CanStreakRepair()) << "less than an hour is left";
}

TEST_F(ChestHuntRulesTest, TheLastChestCanRepeat) {
    TreasureHuntV2GemModel &hunt = Begin("finalTaskRepeat: true", "task: 4");
    for (int round = 1; round <= 2; ++round) {
        hunt.StartTask();
        Win(hunt, 3);
        // The same task is played again, but its id and number count on: pies_5 and then pies_6,
        // shown as 6 and then 7.
        EXPECT_EQ(hunt.CompleteTask()->Id(), Format("pies_{0}", 4 + round));
        EXPECT_EQ(hunt.DisplayTaskNumber(), 5 + round);
        EXPECT_EQ(hunt.CurrentState(), START);
    }
    const std::string chest = TextOf(RewardsIn(tasks[4]));
    EXPECT_EQ(rewards.TakeGranted(), chest + ", " + chest);
}

TEST_F(ChestHuntRulesTest, WarnsWhenEnoughIsAtStake) {
    TreasureHuntV2GemModel &hunt = Begin("", "task: 3, score: 2");
    const Dictionary settings = hunt.ConfigTree();
    // The score is 2 of 3, a share of about 0.67 with 1 level left. Mode 0 warns whatever the
    // limits are, mode 1 needs the share to reach its limit, and mode 2 needs the levels left to
    // be within theirs. The unused limit in the cases of modes 1 and 2 would often give the
    // opposite answer: 0.7 refuses although 1 level is within 9.
    const struct {
        int mode;
        double share;
        int levels;
        bool warns;
    } cases[] = {{0, 1, 0, true}, {1, 0.6, 0, true}, {1, 0.7, 9, false}, {2, 1, 1, true}, {2, 0, 0, false}};
    for (const auto &[mode, share, levels, warns] : cases) {
        settings.Set("lossAversionTriggerMode", mode);
        settings.Set("lossAversionProgressTrigger", share);
        settings.Set("lossAversionGoalTrigger", levels);
        EXPECT_EQ(hunt.ShouldShowLossAversion(), warns) << mode << " " << share << " " << levels;
    }
}

TEST_F(ChestHuntRulesTest, AnalyticsHearOfTheChest) {
    TreasureHuntV2GemModel &hunt = Begin("", "task: 2");
    EXPECT_EQ(tracking->GetTrackingDataSummary(&hunt)["sub_event_id"].AsText(), "EventStart");
    hunt.StartTask();
    // Halves go to the even number: 1 of 8 is 12.5 and gives 12, while 3 of 8 is 37.5 and gives
    // 38.
    const struct {
        int goal;
        int score;
        int rate;
    } cases[] = {{3, 1, 33}, {8, 1, 12}, {8, 3, 38}};
    for (const auto &[goal, score, rate] : cases) {
        hunt.ConfigTree()["tasks"].AsList()[2].AsDictionary().Set("goal", goal);
        hunt.SetScore(score);
        const Dictionary told = tracking->GetTrackingDataSummary(&hunt);
        // Tasks are counted from 1 here, so index 2 is Task3, the first task of the second chest.
        EXPECT_EQ(told["sub_event_id"].AsText(), "Task3_Chest2");
        EXPECT_EQ(told["comp_rate"], Value(rate));
    }
}

}
}
