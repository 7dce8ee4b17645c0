/*
 * Tests an event in which a row of lost levels deals a card, wins then stamp its spots and losses
 * cost its hearts. A card that is full or out of hearts stays open until the model is asked to
 * check for its end. Give places the event on the server and Begin starts it, while BeginInGame
 * does both with a card already in play. Wins and losses are sent as global events and counted by
 * three coordinators. The size of a newly dealt card follows from `settings` and from the average
 * number of wins that Begin fixes.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/Coordinators/StreakProgressCoordinators.h"
#include "Game/Events/GemTrackingEvents.h"
#include "Game/Levels/Rounds/LevelLifeCycleManager.h"
#include "Game/Levels/Rounds/RoundInProgressComponent.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemCustomData.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemTracking.h"
#include "Game/LiveEvents/StampCard/StampCardEventStandardizedEventLayer.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using State = StampCardEventState;

// Six spots, four hearts, random rewards on 2 and 4, and 232 coins on 6.
constexpr std::string_view settings =
    R"(className: "StampCardEventGemModel", duration: 3600000, DB_last_x_hearts: 2, DB_x_stamp_away_from_win: 2,
    Prerequisite: {dailyTriggerCap: 2, loseStreak: 3},
    spot_count_settings: {min_spot_count: 0, max_spot_count: 100, spot_multiplier: 0.5, spot_offset: 3},
    hearts_settings: {min_heart: 0, max_heart: 100, targetWR_mult: 0, targetWR_offset: -0.5},
    grand_price_settings: {min_coinpwin: 0, max_coinpwin: 1000, coin_mult: 0, coin_offset: 100, expWR_mult: 0,
        expWR_offset: -1},
    reward_chance: 0.34, random_Rewards: {rewards: [{key: "Spoon", quantity: 1, weight: 1}]})";

// One selector joins the coordinators for wins, losses and losses in a row. The assets point to
// each other and are members, so that these pointers hold for the whole test.
struct StampCardTest : GemModelsTest {
    StampCardTest() {
        rewards.Add("Coins");
        rewards.Add("Spoon");
        Services::Container().Bind<LevelLifeCycleManager>();
        // The field is found by a string, so renaming it in the component shows only when the
        // tests run. The list must be filled before Begin hands the selector to the model.
        FieldOf<std::vector<Ref<BaseProgressCoordinatorComponent>>>(
            &static_cast<ProgressCoordinatorSelectorComponent &>(*selector),
            "baseProgressCoordinatorComponents") = {&static_cast<BaseProgressCoordinatorComponent &>(*winning),
                                                    &static_cast<BaseProgressCoordinatorComponent &>(*losing),
                                                    &static_cast<BaseProgressCoordinatorComponent &>(*streak)};
        // No test here sets up a level progression, so wins and losses have to count without one.
        for (const auto &coordinator : {winning.get(), losing.get(), streak.get()})
            FieldOf<bool>(static_cast<BaseProgressCoordinatorComponent *>(coordinator),
                          "latestDefaultProgressionOnly") = false;
    }

    // Needs an event "u" on the server. The average is fixed after the start, so it shapes the
    // cards that a test deals later, not a card that came with the event.
    StampCardEventGemModel &Begin() {
        Add<StampCardEventGemModel>(true, {layout.get(), selector.get(), round.get(), layer.get(), tracking.get()})
            .ManualRewarded = true;
        StartEvents();
        auto &wins = ServiceRef<StateSegmentationManager>()->AverageD7WinCount;
        wins.DebugEnabled = true;
        // With spot_multiplier 0.5 and spot_offset 3 this makes 0.5 * 5 + 3 = 5.5, which is dealt
        // as 6 spots.
        wins.DebugValue = 5;
        return Model<StampCardEventGemModel>("u");
    }
    // Begins the event while a small card is being played, with these wins and losses.
    StampCardEventGemModel &BeginInGame(int wins, int losses, std::string_view rest = "", int minutesAgo = 1) {
        // `rest` lands inside the data, right behind the card, so it must be empty or begin with a
        // comma. The start time is counted back from the test clock: the duration is 60 minutes,
        // so with 90 minutes ago the time is already up. The doubled braces become single ones in
        // the result, because Format reads single ones as places to fill.
        Give("u", "InProgress", settings,
             Format(R"(scores: {{levelWin: {0}, levelLose: {1}}}, data: {{state: 1, eventWasStarted: true,
                cardLayoutData: {{spotCount: 3, heartsCount: 2, grandPrice: 50, startTime: {2},
                rewards: {{"1": {{key: "Spoon", quantity: 1}}, "3": {{key: "Coins", quantity: 50}}}}}} {3}}},)",
                    wins, losses, clock.UnixMilliseconds() - minutesAgo * 60'000, rest));
        return Begin();
    }
    // Win and Lose send only the result; no level is loaded or unloaded around it.
    static void Win() { Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>(); }
    static void Lose() { Services::Event()->Dispatch<MatchGame::LevelLoseEvent>(); }
    static void LoseLevels(int count) {
        while (count-- > 0)
            Lose();
    }

    TestRewards rewards;
    const Owned<DataAsset> layout = CreateAsset<StampCardEventLayoutModel>();
    const Owned<DataAsset> selector = CreateAsset<ProgressCoordinatorSelectorComponent>();
    const Owned<DataAsset> winning = CreateAsset<SimpleLevelWinProgressCoordinator>();
    const Owned<DataAsset> losing = CreateAsset<SimpleLevelLoseProgressCoordinatorComponent>();
    const Owned<DataAsset> streak = CreateAsset<LoseStreakProgressCoordinator>();
    const Owned<DataAsset> round = CreateAsset<RoundInProgressComponent>();
    const Owned<DataAsset> layer = CreateAsset<StampCardEventStandardizedEventLayer>();
    const Owned<DataAsset> tracking = CreateAsset<StampCardEventGemTracking>();
};

TEST_F(StampCardTest, ThreeLossesInARowDealACard) {
    // The random rewards depend on this table; a later test leaves it out and gets none.
    rewards.Add<DefaultPayoutTable>("StampCardPayoutTable");
    Give("u", "Ready", settings);
    StampCardEventGemModel &card = Begin();
    // The row grows to 2, falls back to 0 with the win and grows to 2 again. Four losses in all
    // therefore deal nothing, and only the next one makes three in a row.
    LoseLevels(2);
    Win();
    LoseLevels(2);
    EXPECT_EQ(card.CurrentState(), State::PreGame);
    EXPECT_FALSE(card.CanShowFTUEScreen());
    Lose();
    EXPECT_EQ(card.CurrentState(), State::InGame);
    EXPECT_EQ(card.StampSpotCount(), 6);
    EXPECT_EQ(card.HeartCount(), 4);
    EXPECT_EQ(card.CurrentHeartsLeft(), 4) << "the loss that dealt it costs none";
    EXPECT_EQ(card.GrandPrice(), 232);
    // A single string checks spots, order and amounts at once, and would also show a reward on a
    // spot that should have none.
    std::string dealt;
    for (const auto &[spot, reward] : card.RewardMap())
        dealt += Format("{0} {1}; ", spot, reward.ToString());
    EXPECT_EQ(dealt, "2 Spoon: 1; 4 Spoon: 1; 6 Coins: 232; ");
    // The clock has not moved since the card was dealt, so the time left is exactly the full
    // duration.
    EXPECT_EQ(card.TimeLeft(), 3'600'000);
    // Asking has an effect: the first question uses up the answer true, so the same call on the
    // next line gives false.
    EXPECT_TRUE(card.CanShowFTUEScreen());
    EXPECT_FALSE(card.CanShowFTUEScreen()) << "once for each card";
}

TEST_F(StampCardTest, GoesOnFromWhatWasPlayedOnAnotherDevice) {
    rewards.Add<DefaultPayoutTable>("StampCardPayoutTable");
    Give("u", "Ready", settings);
    StampCardEventGemModel &card = Begin();
    Lose();
    Step();
    (*card.GemUserEvent()->Scores)["loseStreak"] = 2;
    // Takes over the row of 2 from the scores in place of the single loss counted here. That is
    // not enough for a card, but the next loss makes it 3.
    card.Refresh();
    EXPECT_EQ(card.CurrentState(), State::PreGame);
    // The other device has finished the card.
    (*card.GemUserEvent()->Scores)["levelWin"] = 1;
    Lose();
    EXPECT_EQ(card.CurrentState(), State::InGame);
    EXPECT_EQ(card.CurrentWinCount(), 1);

    // The other device goes back to PreGame, and then deals the next card.
    for (const StampCardEventState state : {State::PreGame, State::InGame}) {
        // Each state is set and taken in by itself, so that the model passes through PreGame and
        // does not merely see InGame once more.
        Step();
        card.GemUserEvent()->Data.Set("state", int32_t(state));
        card.Refresh();
    }
    // The new card starts with all its hearts. Three losses leave 4 - 3 = 1, so the losses from
    // before it are not counted against it.
    LoseLevels(3);
    EXPECT_EQ(card.CurrentState(), State::InGame);
    EXPECT_EQ(card.CurrentHeartsLeft(), 1);
}

TEST_F(StampCardTest, WithoutItsTableACardHasNoRandomRewards) {
    Give("u", "Ready", settings);
    StampCardEventGemModel &card = Begin();
    LoseLevels(3);
    // The errors that arise without the table are expected and are taken away here. Of the rewards
    // on 2, 4 and 6 only the grand price on the last spot remains.
    TakeErrors();
    ASSERT_EQ(card.RewardMap().size(), 1u);
    EXPECT_EQ(card.RewardMap().at(6).Quantity, 232);
}

TEST_F(StampCardTest, BoundsHoldWhateverTheFormulasGive) {
    // In the first case the largest number of spots and hearts lies below the smallest, and the
    // smallest wins: 5 and 3. In the second the formulas run far out, with an offset of -1000 for
    // the hearts and one of 1e30 for the coins, and the bounds must still lead to small whole
    // numbers.
    struct Case {
        std::string_view settings;
        int spots, hearts, coins;
    } const cases[] = {
        {R"(spot_count_settings: {min_spot_count: 5, max_spot_count: 2, spot_offset: 9}, hearts_settings:
            {min_heart: 3, max_heart: 1, targetWR_offset: 4}, grand_price_settings: {min_coinpwin: 7})",
         5, 3, 7},
        {R"(spot_count_settings: {max_spot_count: 9, spot_offset: 4}, hearts_settings: {min_heart: 2, max_heart: 9,
            targetWR_offset: -1000}, grand_price_settings: {max_coinpwin: 30, coin_offset: 1e30})",
         4, 2, 120},
    };
    // The layout is tried by itself, without an event. Both cases go through the same object, so
    // Setup must replace what the case before has left.
    auto &dealt = static_cast<StampCardEventLayoutModel &>(*layout);
    for (const Case &test : cases) {
        StampCardEventGemCustomData data;
        // The cases leave the names of the fields unquoted, so the text is made strict first. A
        // field that a case does not name keeps the default from the data.
        Kelvane::CommonSdk::Populate(Json::ToStrict("{" + std::string(test.settings) + "}"), data);
        dealt.Setup(data);
        EXPECT_EQ(dealt.SpotCount, test.spots);
        EXPECT_EQ(dealt.HeartsCount, test.hearts);
        EXPECT_EQ(dealt.GrandPrice, test.coins);
    }
}

TEST_F(StampCardTest, WinsStampAndLossesBreakHearts) {
    // The card has 3 spots and 2 hearts, so one win and two losses end it by its hearts and with
    // spots still free.
    StampCardEventGemModel &card = BeginInGame(0, 0);
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<GemUpdateEvent>(
        [&](GemUpdateEvent &event) { told.push_back(event.Data->at("event_type")); });
    Win();
    EXPECT_TRUE(card.CanPlayStampAnimation);
    Lose();
    EXPECT_FALSE(card.CanPlayStampAnimation);
    EXPECT_TRUE(card.CanPlayHeartBreakingAnimation);
    EXPECT_TRUE(card.IsPlayerAtLastHeart());
    EXPECT_EQ(card.CurrentWinCount(), 1);
    // One heart is left, so this check must change nothing. The same call ends the card after the
    // second loss.
    card.CheckIfEndCurrentStampCardGame();
    EXPECT_EQ(card.CurrentState(), State::InGame);
    Lose();
    EXPECT_EQ(card.CurrentState(), State::InGame) << "until somebody asks";
    card.CheckIfEndCurrentStampCardGame();
    EXPECT_EQ(card.CurrentState(), State::PreGame);
    EXPECT_EQ(card.CurrentRound(), 2);
    card.CheckIfEndCurrentStampCardGame();
    EXPECT_EQ(card.CurrentRound(), 2) << "there is no card";
    EXPECT_THAT(told, ElementsAre("level_win", "level_lose", "level_lose", "heart_out", "random_reward"))
        << "the end of the card pays what is left";
}

TEST_F(StampCardTest, DevelopersSeeTheCardOfAnotherPlayer) {
    StampCardEventGemModel &card = BeginInGame(1, 1);
    const DebugPage page("StampCardGemEventDebugWidget");
    EXPECT_TRUE(page.Has("InGame"));
    EXPECT_EQ(page.ValueOf("Current Hearts Left"), "1");
    EXPECT_EQ(page.ValueOf("Rewards"), "[1]Spoon(1), [3]Coins(50)");
    // Text that is no number must leave the round as it was, while a number goes through to the
    // model.
    page.Type("Current Round", "many");
    EXPECT_EQ(page.ValueOf("Current Round"), "1");
    page.Type("Current Round", "12");
    EXPECT_EQ(card.CurrentRound(), 12);
    rewards.Add<DefaultPayoutTable>("StampCardPayoutTable");
    // The new average changes the spots at once: 0.5 * 9 + 3 = 7.5 becomes 8. The hearts keep the
    // 2 of the given card until the other value is typed below.
    page.Type("Cached AverageD7WinCount", "9");
    EXPECT_EQ(page.ValueOf("Stamp Spots Count"), "8");
    EXPECT_EQ(page.ValueOf("Hearts Count"), "2");
    page.Type("Cached TotalCentsSpentD30", "1");
    EXPECT_EQ(page.ValueOf("Hearts Count"), ToText(card.HeartCount()));
    EXPECT_GT(card.HeartCount(), 2);
}

TEST_F(StampCardTest, AFullCardWaitsForItsPrizeAlsoOverARestart) {
    // Three wins fill the three spots. claimedSpots keeps the spoon on spot 1 from being paid
    // again, so that the claim below grants the coins alone.
    StampCardEventGemModel &card = BeginInGame(3, 1, ", claimedSpots: 1", 90);
    EXPECT_EQ(card.CurrentState(), State::InGame) << "though its time is up";
    // This check finds the grand price still unclaimed and keeps the card open; the same call
    // after the claim closes it.
    card.CheckIfEndCurrentStampCardGame();
    ASSERT_TRUE(card.HasGrandPriceRewardFlow());
    card.ClaimReward(3);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 50");
    card.CheckIfEndCurrentStampCardGame();
    EXPECT_EQ(card.CurrentState(), State::PreGame);
}

TEST_F(StampCardTest, ATreatWhoseStampNobodySawIsPaidLaterAndOnce) {
    StampCardEventGemModel &card = BeginInGame(0, 0);
    Win();
    EXPECT_EQ(rewards.TakeGranted(), "") << "the screen pays it";
    // The first win stamped the spot with the spoon, but nobody has claimed it. The next win makes
    // up for that, and the third must not pay it again.
    Win();
    EXPECT_EQ(rewards.TakeGranted(), "Spoon: 1");
    Win();
    card.ClaimReward(3);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 50");
}

TEST_F(StampCardTest, ATreatThatTheEndOfTheGameKeptBackIsPaidAtTheNextStart) {
    // There is one win but no claimedSpots in the data, so the spoon on spot 1 is still owed when
    // the event starts.
    BeginInGame(1, 0);
    EXPECT_EQ(rewards.TakeGranted(), "Spoon: 1");
}

TEST_F(StampCardTest, AGameThatEndedDuringALevelCostsAHeart) {
    // The data hold one loss and a round that was not finished. The open round counts as one more
    // loss, which makes 2 - 1 - 1 = 0 hearts.
    StampCardEventGemModel &card = BeginInGame(1, 1, ", roundInProgress: true");
    EXPECT_EQ(card.CurrentHeartsLeft(), 0);
    EXPECT_EQ(card.CurrentState(), State::InGame) << "the player is to see the last heart break";
    EXPECT_TRUE(card.CanPlayHeartBreakingAnimation);
    Lose();
    // The count does not stop at zero, so whatever shows the hearts must be ready for a negative
    // number.
    EXPECT_EQ(card.CurrentHeartsLeft(), -1) << "it counts on";
}

TEST_F(StampCardTest, TheCardGoesOnFromWhereAnotherDeviceHasLeftIt) {
    StampCardEventGemModel &card = BeginInGame(0, 0);
    // Both scores are replaced on the server without the model's doing. The win after the fetch
    // must add to them: 1 + 1 = 2 wins, with 2 - 1 = 1 heart left.
    servers->Event("u").Scores =
        std::make_shared<Kelvane::GemSdk::ScoreMap>(Kelvane::GemSdk::ScoreMap{{"levelWin", 1}, {"levelLose", 1}});
    clock.Advance(TimeSpan::FromSeconds(10));
    Fetch();
    Win();
    EXPECT_EQ(std::pair(card.CurrentWinCount(), card.CurrentHeartsLeft()), std::pair(2, 1));
}

TEST_F(StampCardTest, TheEventEndsWithItsLastCard) {
    // Round 2 equals the dailyTriggerCap in `settings`, and one of the two hearts is gone. The
    // next loss ends the card, and the event completes instead of going back to PreGame for a
    // third round.
    StampCardEventGemModel &card = BeginInGame(0, 1, ", currentRound: 2");
    Lose();
    card.CheckIfEndCurrentStampCardGame();
    Step(3);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
    EXPECT_EQ(card.CurrentState(), State::Complete);
}

TEST_F(StampCardTest, NoCardComesAfterTheTimeOfTheEvent) {
    // The event was started and its time is over, but no card is in play. There is nothing left to
    // wait for, so it must reach Rewarded without dealing one.
    Give("u", "Completed", settings, "data: {state: 0, eventWasStarted: true},");
    Begin();
    Step(3);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
}

}
}
