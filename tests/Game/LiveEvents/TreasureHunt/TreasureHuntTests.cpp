/*
 * Plays the first kind of hunt with a test clock and test servers, and checks how wins turn into
 * pips, chests and rewards. A pip is won by enough wins inside one time window, and a chest is won
 * with its last pip. The tests of play begin a hunt from settings, open its first window with
 * StartEvent, dispatch wins and read the model back. After a won window the order matters:
 * OnRewardsReceived first, then StartWindow. The remaining tests cover missing settings, analytics
 * and which events are accepted.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"

#include "Game/EventKit/Gem/GemModelsFixture.h"
#include "Game/EventKit/Gem/GemTrackingComponent.h"
#include "Game/Events/LaunchEvents.h"

#include "Game/EventKit/EventValidators.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/FeatureService.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum TreasureHuntState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct TreasureHuntTest : GemModelsTest {
    TreasureHuntTest() {
        rewards.Add("Coins");
        FeatureService::Config features;
        features.OnStartEvent = &Type::Of<FinishedLoadingTitleScreen>();
        features.BundleOnlyFeatures = {{.FeatureName = "TreasureHunt"}};
        // Bound in the constructor, so that the service is there before a test's Begin starts the
        // events.
        Services::Container().BindInstance(std::make_shared<FeatureService>(features));
    }

    // The hunt runs for an hour, and each goal pays a coin.
    TreasureHuntGEMModel &Begin(const std::string &settings, const std::vector<int> &goals) {
        // Each goal is a running total of wins, not a step from the goal before it: goal 4 becomes
        // the reward r4, due at a levels-cleared score of 4. The event defines the reward with its
        // items, while the player's own entry of the same name starts empty.
        std::vector<std::string> defined, own;
        for (const int goal : goals) {
            defined.push_back(Format(R"(r{0}: {{atScores: {{"levels-cleared": {0}}}, items: {{Coins: 1}}}})", goal));
            own.push_back(Format("r{0}: {{}}", goal));
        }
        // Doubled braces come out of Format as single ones. ChestTimer gives each window 600
        // seconds, so several windows fit into the hour.
        servers->Add(Format(R"({{eventId: "hunt", eventUUID: "u", state: "InProgress", scores: {{"levels-cleared": 0}},
            endsAt: {0}, rewards: {{{1}}}, event: {{eventCategory: "Offline", rewards: {{{2}}}, data: {{
                className: "TreasureHuntGEMModel", ChestTimer: 600, {3}}}}}}})",
                            clock.UnixMilliseconds() + 3'600'000, Join(", ", own), Join(", ", defined), settings));
        // The model type is added before StartEvents, so that the event given to the servers above
        // can get its model. The model is then found by the event's uuid, "u".
        Add<TreasureHuntGEMModel>(true, {tracking.Get()});
        StartEvents();
        return Model<TreasureHuntGEMModel>("u");
    }
    // The first chest takes two wins, and the second four.
    TreasureHuntGEMModel &BeginSmall() {
        // One pip of 2 levels fills the first chest at 2 wins, then two pips of 2 levels end at 4
        // and 6.
        return Begin("NumberOfChests: 2, PipsPerTier: {tier1: 1, tier2: 2}, LevelsPerPipTier: {tier1: 2, tier2: 2}",
                     {2, 4, 6});
    }
    void Win(int times = 1, bool isLevelingUp = true) {
        for (; times > 0; --times) {
            MatchGame::LevelPreWinEvent won;
            won.isLevelingUp = isLevelingUp;
            Services::Event()->Dispatch(won);
            // Gives the hunt time to deal with this win before the next one comes.
            Step(4);
        }
    }
    static void StartWindow(TreasureHuntGEMModel &hunt) {
        // The window is opened on the latest data, because the chest's count has to carry over
        // from the windows before.
        TreasureHuntUserData data = hunt.GetMostRecentDataOrDefault();
        hunt.StartGoalWindow(data);
    }

    TestRewards rewards;
    const Ref<DataAsset> tracking =
        ContentLoader::Current().Load<DataAsset>("events/treasure-hunt/TreasureHunt#tracking");
};

TEST_F(TreasureHuntTest, WindowsAreWonOneByOneAndTheLastChestRepeats) {
    TreasureHuntGEMModel &hunt = BeginSmall();
    Win();
    EXPECT_EQ(hunt.TotalLevelsCleared(), 0) << "no window runs";
    const int32_t level = hunt.GetUserLevel();
    hunt.StartEvent();
    EXPECT_EQ(hunt.State(), InProgress);
    EXPECT_EQ(hunt.GetTimeLeftInGoalWindow(), 600);
    // The window takes two wins, so its goal lies at level + 2 and there is none at level + 1.
    EXPECT_TRUE(hunt.CanShowForLevel(level + 2, false));
    EXPECT_FALSE(hunt.CanShowForLevel(level + 1, false));

    Win(1, false);
    EXPECT_EQ(hunt.TotalLevelsCleared(), 0) << "a replay";
    Win();
    // One of the two wins is made, and the goal still lies where it did at the start.
    EXPECT_EQ(hunt.GetRewardLevel(), level + 2);
    Win();
    EXPECT_TRUE(hunt.HasWon());
    // The first chest has a single pip, so this win completes the pip and the chest together. The
    // tier moves on to 1 at once, while WonChestIndex still gives 0.
    EXPECT_TRUE(hunt.GetMostRecentDataOrDefault().hasWonChestReward);
    EXPECT_TRUE(hunt.GemUserEvent()->Rewards->Find("r2")->Claimed);
    EXPECT_EQ(hunt.CurrentTierIndex(), 1);
    EXPECT_EQ(hunt.WonChestIndex(), 0) << "the one that its popup opens";
    Win();
    EXPECT_EQ(hunt.TotalLevelsCleared(), 2) << "the win waits to be shown";

    // A win between two time windows counts for the chest, but the next window begins at 0 wins.
    hunt.OnRewardsReceived();
    EXPECT_EQ(hunt.State(), ActionState);
    Win();
    EXPECT_EQ(hunt.CurrentChestLevelsCleared(), 1);
    EXPECT_EQ(hunt.State(), ActionState);
    StartWindow(hunt);
    EXPECT_EQ(hunt.CurrentPipLevelsCleared(), 0);
    Win(2);
    EXPECT_TRUE(hunt.HasWon());
    // Three wins have gone into this chest, one between the windows and two in this one, but just
    // one of its two pips is full.
    EXPECT_FALSE(hunt.GetMostRecentDataOrDefault().hasWonChestReward);
    EXPECT_EQ(hunt.CurrentPipsCleared(), 1);

    hunt.OnRewardsReceived();
    StartWindow(hunt);
    Win(2);
    // There is no third chest, so the tier stays at 1 and the chest's levels go back to 0.
    // WonChestIndex now equals the tier, whereas after the first chest it was one behind.
    EXPECT_EQ(hunt.CurrentTierIndex(), 1);
    EXPECT_EQ(hunt.CurrentChestLevelsCleared(), 0);
    EXPECT_EQ(hunt.WonChestIndex(), 1);
    EXPECT_TRUE(hunt.InEndlessMode());
    EXPECT_EQ(hunt.GemUserEvent()->State, GemUserEventState::Rewarded);
    EXPECT_TRUE(hunt.IsActive()) << "the last win is still to be shown";
    hunt.OnRewardsReceived();
    EXPECT_FALSE(hunt.IsActive());
}

TEST_F(TreasureHuntTest, AWindowThatRanOutBeginsItsPipAnew) {
    TreasureHuntGEMModel &hunt = BeginSmall();
    hunt.StartEvent();
    Win();
    clock.Advance(TimeSpan::FromSeconds(600));
    // At exactly 600 seconds the window is already over, and after this lost level the state is
    // Lose.
    Services::Event()->Dispatch<MatchGame::LevelLoseEvent>();
    EXPECT_EQ(hunt.State(), TreasureHuntState::Lose);
    Win();
    EXPECT_EQ(hunt.TotalLevelsCleared(), 1) << "too late";
    StartWindow(hunt);
    EXPECT_EQ(hunt.State(), InProgress);
    // The new window starts its pip at 0, but the chest keeps the win that was made in the lost
    // window.
    EXPECT_EQ(hunt.CurrentPipLevelsCleared(), 0);
    EXPECT_EQ(hunt.CurrentChestLevelsCleared(), 1);
    hunt.DebugLosePip();
    EXPECT_EQ(hunt.State(), TreasureHuntState::Lose);

    StartWindow(hunt);
    Win(2);
    // The chest asks for 2 levels and took three counted wins: one before the loss and two in this
    // window.
    EXPECT_EQ(hunt.CurrentTierIndex(), 1);
    EXPECT_EQ(hunt.WonChestIndex(), 0) << "however many levels it took";
}

TEST_F(TreasureHuntTest, AWinInTimeStaysOneWhenTheServersAnswerLate) {
    TreasureHuntGEMModel &hunt = BeginSmall();
    hunt.StartEvent();
    Win();
    servers->isSlow = true;
    // The win is made 599 seconds into a window of 600, and the answer comes at 601. The time of
    // the win has to decide, not that of the answer.
    clock.Advance(TimeSpan::FromSeconds(599));
    Win();
    clock.Advance(TimeSpan::FromSeconds(2));
    servers->Answer();
    Step(2);
    EXPECT_TRUE(hunt.HasWon());
    // The event's other saved data is still there.
    EXPECT_NE(hunt.GemUserEvent()->Data.Find("hasStartedEvent"), nullptr);
}

TEST_F(TreasureHuntTest, AWindowThatTwoDevicesHaveFilledIsWonHoweverLate) {
    TreasureHuntGEMModel &hunt = BeginSmall();
    hunt.StartEvent();
    Win();
    clock.Advance(TimeSpan::FromSeconds(600));
    // The saved data looks as if two devices had won a level each. A pip of the first chest needs
    // 2 levels, so both counters are full.
    for (const std::string_view levels : {"currentPipLevelsCleared", "currentChestLevelsCleared"})
        hunt.SetStateData(levels, 2);
    // No further win is dispatched, so Refresh has to find the full window by itself, although its
    // time is over.
    Step();
    hunt.Refresh();
    EXPECT_TRUE(hunt.HasWon());
    EXPECT_TRUE(hunt.GetMostRecentDataOrDefault().hasWonChestReward);
}

TEST_F(TreasureHuntTest, MissingNumbersAreTheUsualOnes) {
    // The usual numbers are 4 pips for a chest and 5 levels for a pip. The first chest therefore
    // takes 3 x 5 = 15 wins and the second 4 x 5 = 20, which puts their ends at 15 and 35.
    TreasureHuntGEMModel &hunt = Begin("NumberOfChests: 2, PipsPerTier: {tier1: 3}, LevelsPerPipTier: {}", {5, 10, 15});
    EXPECT_EQ(hunt.NumOfPipsAtTier(0), 3);
    EXPECT_EQ(hunt.NumOfPipsAtTier(1), 4) << "it lacks this tier";
    EXPECT_EQ(hunt.NumOfPipsAtTier(7), 4) << "as the last one";
    EXPECT_EQ(hunt.NumOfLevelsPerPipAtTier(0), 5);
    // The first chest's three pips begin at 0, 5 and 10, and a score goes down to one of these.
    // Even 40 gives no more than 10.
    const std::pair<int32_t, int32_t> rounded[] = {{0, 0}, {3, 0}, {7, 5}, {10, 10}, {40, 10}};
    for (const auto &[score, goal] : rounded)
        EXPECT_EQ(hunt.RoundScoreDownToNearestGoal(score), goal) << score;
    const std::pair<int32_t, int32_t> chests[] = {{0, 0}, {14, 0}, {15, 1}, {34, 1}, {35, 2}};
    for (const auto &[wins, chest] : chests)
        EXPECT_EQ(hunt.WonLevelToChestIndex(wins), chest) << wins;
    // The first chest's 15 levels reach up to and including the user level + 15.
    EXPECT_EQ(hunt.TierForLevel(hunt.GetUserLevel() + 15), 0);
    EXPECT_EQ(hunt.TierForLevel(hunt.GetUserLevel() + 16), 2) << "the last chest is the endless one";
    // Rewards are counted by pips, and the first chest's three pips use up all three that were
    // given.
    EXPECT_THAT(hunt.GetRewardsForTier(1), IsEmpty()) << "its reward would be the fourth";
}

TEST_F(TreasureHuntTest, AnalyticsHearOfThePresentChest) {
    TreasureHuntGEMModel &hunt = BeginSmall();
    const auto &tracker = *hunt.GetComponent<GemTrackingComponent>();
    EXPECT_EQ(tracker.GetSubEventId(hunt), "TreasureHunt_MainProgress");
    hunt.StartEvent();
    Win(2);
    EXPECT_EQ(tracker.GetEventId(hunt), "TreasureHunt");
    EXPECT_EQ(tracker.GetSubEventId(hunt), "TreasureHunt_Chest1");
    // 2 of the 6 wins that both chests take make 33 percent.
    EXPECT_EQ(tracker.GetCompletionRate(hunt), 33);
    EXPECT_EQ(tracker.GetRequiredQuantity(hunt), 4);
    hunt.DebugBeginEndlessMode();
    // Endless mode begins with both chests full, at 2 + 4 = 6 wins.
    EXPECT_EQ(hunt.TotalLevelsCleared(), 6);
    EXPECT_EQ(tracker.GetCompletionRate(hunt), 100);
}

TEST_F(TreasureHuntTest, OnlyEventsThatCountLevelsGetAModel) {
    const auto validator =
        ContentLoader::Current().Load<GemUserEventScriptableDataValidator>("events/treasure-hunt/TreasureHunt#valid");
    // An event needs a levels-cleared score and a ChestTimer that is a number. A reward that names
    // no score, as in the first case, does not spoil it.
    const std::pair<std::string, bool> cases[] = {
        {R"({scores: {"levels-cleared": 0}, event: {data: {ChestTimer: 5}, rewards: {a: {data: {x: 1}}}}})", true},
        {R"({scores: {stubScore: 0}, event: {data: {ChestTimer: 5}}})", false},
        {R"({scores: {"levels-cleared": 0}, event: {data: {ChestTimer: "soon"}}})", false}};
    for (const auto &[event, isValid] : cases)
        EXPECT_EQ(validator->IsDataValid(servers->Add(event)), isValid) << event;
    // Two events are turned down, but just one error is logged.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("TreasureHuntGemUserEventScriptableValidator")));
}

}
}
