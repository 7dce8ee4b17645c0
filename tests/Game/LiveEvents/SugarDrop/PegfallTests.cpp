/*
 * Plays the sugar drop event through its quest models, with wins, drops and the passing of hours
 * standing in for a player. The fixture registers the event, its daily task and its milestone,
 * currency and attempt quests, then begins the event. Wins raise a statistic that brings chips,
 * and a drop spends one by raising the attempt count, after which the granted rewards are compared
 * with those the configuration promises. The tests share the fixture's clock and reward record, so
 * the order of wins, drops and passed hours matters within each of them.
 */
#include "Foundation/SetField.h"
#include "Game/EventKit/Quests/CalendarFixture.h"

#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/LiveEvents/SugarDrop/PegfallQuestModels.h"

namespace Tarrowby {
namespace {

using Norvex::QuestModelState;
using Norvex::RewardModel;
using testing::ElementsAre;

struct SugarDropTest : CalendarEventTest {
    SugarDropTest() {
        auto &event = Add<PegfallEventQuestModel>("SugarDrop");
        // The field is reached by its name as text, so renaming it in the model breaks this at run
        // time and not when compiling. The guide stays owned by the fixture.
        FieldOf<Ref<QuestFtue>>(&event, "freeCoinFTUE") = guide.get();
        Add<PegfallTaskQuestModel>("SugarDropDay");
        Add<RecurringTaskRewardQuestModel>("SugarDropMilestone");
        Add<RecurringTaskCurrencyQuestModel>();
        Add<RecurringTaskAttemptQuestModel>();
        for (const char *counter : {"PegfallTicket", "TaskAttempt"})
            rewards.AddNamed("Tarrowby.GenericQuestReward", counter);
        rewards.AddNamed("Tarrowby.RewardTableLookUpReward", "PegfallPrize");
        State().Set("unlockedLevel", 52);
        Begin("sugarDrop");
    }
    PegfallEventQuestModel &Event() { return Quest<PegfallEventQuestModel>("sugarDrop"); }
    PegfallTaskQuestModel &Day() { return Quest<PegfallTaskQuestModel>("sugarDropDay"); }

    // The statistic is set to a total and not added to, so the count is kept in the fixture: three
    // calls set 1, 2 and 3.
    void WinAtFirstTry() {
        SetStats("firstAttemptWins", ++wins);
        Check();
    }
    // Drops a chip as the popup does, and returns the granted rewards.
    std::string Drop(int32_t prize) {
        Check();
        // The prize is written before the attempt is counted, so that the Check below finds both
        // together.
        Quest<RecurringTaskAttemptQuestModel>("sugarDropCube").SetVarsData("rewardWon", prize);
        Day().SetTotalAttempts(Day().totalAttempts() + 1);
        Check();
        return rewards.TakeGranted();
    }

    static std::string PlaceOf(int32_t prize) {
        return Format("sugarDrop.data.rewardTables.sweets.rewards[{0}]", prize);
    }

    const Owned<QuestFtue> guide = CreateAsset<QuestFtue>();
    int32_t wins = 0;
};

TEST_F(SugarDropTest, EachCubePaysThePrizeThatItHasWon) {
    EXPECT_EQ(Event().GetVarsData<int32_t>("taskCount", 0), 2);
    EXPECT_EQ(Day().CoinWinCount(), 1) << "what the next win brings";
    for (int i = 0; i < 5; ++i)
        WinAtFirstTry();
    EXPECT_EQ(Day().CoinWinCount(), 5) << "what waits";
    ConfigureAgain();
    int32_t tickets = 0;
    // Five wins meet five drops, one for each place in the table. Place 0 comes last, so a prize
    // that was left at its default would show at the first drop.
    for (const int32_t prize : {1, 2, 3, 4, 0}) {
        EXPECT_EQ(Drop(prize), PromisedAt(PlaceOf(prize))) << prize;
        const RewardModel won = RewardsAt(PlaceOf(prize)).front();
        tickets += won.Key == "PegfallTicket" ? won.Quantity : 0;
        EXPECT_EQ(Event().PegfallTickets(), tickets) << prize;
    }
    EXPECT_FALSE(Day().HasProgressed());
}

TEST_F(SugarDropTest, PrizesAreDrawnAsOftenAsTheirRatesSay) {
    Event().ConfigTree().Set("dropRates", List{25, 30, 20, 15, 10});
    // The rates are summed up on the way: 25, 25 + 30 = 55, then 75, 90 and 100.
    EXPECT_THAT(Event().DropRates(), ElementsAre(25, 55, 75, 90, 100));
    EXPECT_EQ(TextOf(*Event().BoardRewards()), TextOf(RewardsAt("sugarDrop.data.rewardTables.sweets")));
    EXPECT_THAT(*Event().FlareIndices(), ElementsAre(4));
    // These rates add up to 75 only. Of 99 equal chances the last prize gets its own 20 and the 24
    // left over, so 2000 draws should give about 505, 606 and 888.
    Event().ConfigTree().Set("dropRates", List{25, 30, 20});
    std::array<int32_t, 3> drawn{};
    for (int i = 0; i < 2000; ++i)
        ++drawn.at(size_t(Event().GetNextChipTarget()));
    EXPECT_NEAR(drawn[0], 2000 * 25 / 99, 100);
    EXPECT_NEAR(drawn[1], 2000 * 30 / 99, 100);
    EXPECT_NEAR(drawn[2], 2000 * 44 / 99, 100) << "what lies beyond the last rate is the last prize";
    Event().ConfigTree().Remove("rewardTables");
    EXPECT_FALSE(Event().BoardRewards() || Event().FlareIndices());
}

TEST_F(SugarDropTest, CubesStayUntilTheyAreDropped) {
    WinAtFirstTry();
    EXPECT_FALSE(Event().FreeCoinGranted());
    Day().IncrementFreeChip();
    EXPECT_EQ(Day().TaskAttempts(), 2) << "what was won before stays";
    Pass(25);
    EXPECT_EQ(Event().currentTaskIndex(), 1);
    EXPECT_EQ(Day().TaskAttempts(), 2);
    EXPECT_FALSE(Event().FreeCoinConsumed());
    Event().IncrementFreeCoin();
    EXPECT_EQ(Drop(1), PromisedAt(PlaceOf(1)));
    Pass(24);
    EXPECT_TRUE(Event().FreeCoinConsumed()) << "also after the end";
    // 25 + 24 + 624 hours make 673, one hour into the round that begins after 28 days (672 hours).
    Pass(28 * 24 - 48);
    EXPECT_EQ(std::pair(Event().currentTaskIndex(), Day().TaskAttempts()), std::pair(0, int64_t(0)))
        << "but not until it comes again";
}

TEST_F(SugarDropTest, ACubeThatWasLetGoKeepsItsPrizeUntilItHasLanded) {
    // Lets a chip go 50 times, does the given step after each, and returns how many different
    // prizes came up.
    const auto prizes = [this](const Action &between) {
        std::set<int32_t> drawn;
        for (int i = 0; i < 50; ++i) {
            drawn.insert(Event().LetChipGo());
            between();
        }
        return drawn.size();
    };
    EXPECT_EQ(prizes([this] { ConfigureAgain(); }), 1);
    EXPECT_GT(prizes([this] { Event().ChipHasLanded(); }), 2);
}

TEST_F(SugarDropTest, ChestsArePaidOnceAfterTheSecondDayAndAllComesAgainInFourWeeks) {
    for (int i = 0; i < 3; ++i) {
        WinAtFirstTry();
        Drop(2);
    }
    Pass(47);
    EXPECT_NEAR(Event().TimeLeft(), 3'600'000, 60'000) << "until its last cube, not its last screen";
    EXPECT_EQ(rewards.TakeGranted(), "");
    // This makes 49 hours, one past the end of the second day, when the chests are due.
    Pass(2);
    EXPECT_EQ(Event().State(), QuestModelState::RewardsGranted);
    EXPECT_EQ(rewards.TakeGranted(),
              PromisedAt("sugarDropSmall.rewards") + ", " + PromisedAt("sugarDropMedium.rewards"));
    Pass(28 * 24 - 48);
    EXPECT_EQ(Event().State(), QuestModelState::InProgress);
    EXPECT_EQ(std::pair(Event().currentTaskIndex(), Event().PegfallTickets()), std::pair(0, 0));
    EXPECT_EQ(rewards.TakeGranted(), "");
}

}
}
