#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/Events/PrizeEvents.h"
#include "Game/GameFixture.h"
#include "Game/Rewards/RewardFlowManager.h"
#include "Game/Rewards/UnseenRewards.h"
#include "GameServices/Client.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct UnseenRewardsTest : GameTest {
    void Announce(int32_t coins, IRewardSource &source, Dictionary data = nullptr) {
        RewardGrantedEvent event;
        event.Reward = std::make_shared<RewardModel>("Coins", coins, data);
        event.Source = &source;
        bus.Dispatch(event);
    }
    std::string Kept() const {
        RewardModels rewards;
        for (const auto &entry : flow.Rewards())
            rewards.push_back(*entry->Reward);
        return TextOf(rewards);
    }
    static Value Noted() { return Services::Client()->State()[UnseenRewards::STATE_KEY]; }
    static void Note(const List &records) { Services::Client()->State().Set(UnseenRewards::STATE_KEY, records); }

    // A separate event service, so that only `flow` hears of the levels that begin here.
    EventService bus;
    RewardFlowManager flow{bus};
};

TEST_F(UnseenRewardsTest, TheyOutlastALevelAndBelongToThePlayersState) {
    EventPrizeSource bingo("bingo"), waffles("waffles");
    TestSource unnamed("other");
    Announce(5, bingo);
    Announce(6, unnamed);
    Announce(7, waffles, {{"id", "hat"}, {"category", Value::Box(std::make_shared<RewardModel>())}});
    Announce(8, waffles, {{"showRewards", false}});
    bus.Dispatch<MatchGame::LevelLoadComplete>();
    EXPECT_EQ(Kept(), "Coins: 5, Coins: 7");

    // The 9 coins belong to the player whose state is now replaced. The new state holds the 7 coins from above, one
    // coin from an earlier run of the program, and two unreadable entries.
    Announce(9, unnamed);
    const auto first = flow.Rewards().front();
    const Dictionary coin{{"key", "Coins"}, {"quantity", 1}};
    Note({Noted().AsList()[1], 3, Dictionary{{"id", "waffles"}}, Dictionary{{"id", "waffles"}, {"reward", coin}}});
    bus.Dispatch<FinishUserStateChangeEvent>();
    EXPECT_EQ(Kept(), "Coins: 7, Coins: 1");
    EXPECT_EQ(Noted().AsList().Count(), 2u);

    // An event that has shown its prizes removes them with RemoveRewards, but those from earlier runs of the program
    // stay. Removed rewards don't come back.
    flow.RemoveReward(*first);
    flow.RemoveRewards(waffles);
    EXPECT_EQ(Kept(), "Coins: 1");
    bus.Dispatch<MatchGame::LevelLoadComplete>();
    flow.RemoveReward(*flow.Rewards().front());
    EXPECT_EQ(Noted().AsList().Count(), 0u);
    bus.Dispatch<FinishUserStateChangeEvent>();
    EXPECT_EQ(Kept(), "");
}

TEST_F(UnseenRewardsTest, WhatAnybodyGrantsIsNotedUntilThePlayerRests) {
    TestSource unnamed("other");
    Announce(5, unnamed);
    Announce(6, unnamed);
    flow.RemoveReward(*flow.Rewards().front());
    EXPECT_EQ(Noted().AsList().Count(), 1u);
    PlayerRests rest;
    rest.Seconds = 2;
    bus.Dispatch(rest);
    EXPECT_EQ(Noted().AsList().Count(), 1u) << "It may be shown soon";
    clock.Advance(TimeSpan::FromSeconds(2));
    bus.Dispatch(rest);
    EXPECT_EQ(Noted().AsList().Count(), 0u);
    EXPECT_EQ(Kept(), "Coins: 6") << "A popup may still show it";
}

}
}
