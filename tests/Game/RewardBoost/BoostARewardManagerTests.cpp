/*
 * Checks how a granted boost turns the use of a booster into coins or moves, and when the player
 * is told about it. The first fixture takes the manager that the game has registered, grants
 * boosts through the reward service and reads the effect in the inventory or the move counter. The
 * second test fixture gets a manager of its own, driven by timebox events and won levels. Coins
 * count at once, while moves wait for the event that their token has arrived.
 */
#include "Game/RewardBoost/BoostARewardManager.h"

#include "Game/EventKit/FakeEvents.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/Worlds/BoostARewardData.h"
#include "Game/RewardBoost/BoostAReward.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardsFixture.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct BoostTest : GameTest {
    void Grant(const std::string &boost, const Dictionary &data = {{"amount", 5}}) {
        ServiceRef<IRewardService>()->Apply({boost, 30, data}, &quest);
    }
    int32_t Coins() { return Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity(); }

    TestSource quest{"quest", "Free"};
    BoostARewardManager &boosts = dynamic_cast<BoostARewardManager &>(*ServiceRef<IBoostARewardManager>());
};

TEST_F(BoostTest, ABoosterBringsWhatTheRunningBoostSays) {
    ServersTime::Hear(clock.UtcNow());
    EXPECT_EQ(boosts.ApplyBoostReward("SpoonBooster"), nullptr);
    Grant("BoostACoin");
    EXPECT_FALSE(boosts.IsActive()) << "Not before level 46";
    Player().SetUnlockedLevel(46);
    EXPECT_TRUE(boosts.IsActive());
    const int32_t before = Coins();
    const auto command = boosts.ApplyBoostReward("SpoonBooster");
    ASSERT_TRUE(command);
    EXPECT_EQ(std::tuple(command->timeboxEventType, command->startValue, command->endValue, command->amount),
              std::tuple("BoostACoin", before, before + 5, 5));
    EXPECT_EQ(Coins(), before + 5);
    EXPECT_FALSE(ServiceRef<IRewardFlowManager>()->HasRewards({&boosts})) << "The flying token is enough";

    // Grant gives a quantity of 30, so 31 minutes are just past the end of the boost.
    clock.Advance(TimeSpan::FromMinutes(31));
    Step(2);
    EXPECT_FALSE(boosts.IsActive());
    EXPECT_EQ(boosts.ApplyBoostReward("SpoonBooster"), nullptr);
    // A boost without an amount still answers with a command, whose amount is 0, not with null.
    Grant("BoostACoin", {});
    EXPECT_EQ(boosts.ApplyBoostReward("SpoonBooster")->amount, 0);
}

TEST_F(BoostTest, MovesComeWithTheirTokensAndOnlyOnce) {
    Grant("BoostAMove", {{"amount", 2}});
    Play();
    const int32_t before = Moves().GetValue();
    boosts.ApplyBoostReward("SpoonBooster");
    boosts.ApplyBoostReward("RollingPinBooster");
    EXPECT_EQ(Moves().GetValue(), before);
    BoostARewardDooberAnimCompleted arrived;
    arrived.Amount = 2;
    // Two boosters at 2 moves each owe 4. The first two arrivals pay 2 each, and the third finds
    // nothing left to pay.
    for (const int32_t moves : {2, 4, 4}) {
        Services::Event()->Dispatch(arrived);
        EXPECT_EQ(Moves().GetValue(), before + moves);
    }
}

struct BoostGuideTest : PlayerTest {
    void Begin(const std::string &boost) { ServiceRef<ITimeboxService>()->AddEvent({boost, 1800, {}}); }
};

TEST_F(BoostGuideTest, ThePlayerIsRemindedAfterSomeWinsAndToldOfANewBoostAtOnce) {
    const auto events = std::make_shared<FakeEventModelManager>();
    events->Add<FakeEventModel>("BoostAMove").theIsActive = true;
    Services::Container().BindInstance<IEventModelManager>(events);
    BoostARewardManager boosts({{"BoostACoin", "BoostAMove"}, 3});
    EXPECT_FALSE(boosts.CanShowTutorial());
    Begin("BoostAMove");
    EXPECT_EQ(boosts.TimeboxState()->Id(), "BoostAMove");
    EXPECT_TRUE(boosts.CanShowTutorial());
    // Forgets the tutorial of the start, so that the answers below come from the wins alone: the
    // third reaches the 3 given to the manager.
    boosts.ResetStoredData();
    std::string answers;
    for (int win = 0; win < 3; ++win) {
        Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
        answers += boosts.CanShowTutorial() ? "yes " : "no ";
    }
    EXPECT_EQ(answers, "no no yes ");
    boosts.ResetStoredData();
    EXPECT_FALSE(boosts.CanShowTutorial());
    // The boost is already running, but beginning it again counts as news without any win.
    Begin("BoostAMove");
    EXPECT_TRUE(boosts.CanShowTutorial()) << "It lasts longer";
}

}
}
