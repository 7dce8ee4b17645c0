#include "Engine/EngineFixture.h"
#include "Engine/Rewards/RewardsFixture.h"
#include "Game/EventKit/EventOfFacts.h"

#include "Game/LiveEvents/Pegfall/IPegfallModels.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct FallenBall : FakeEventModel, IPegfallTaskQuestModel, IRecurringTaskAttemptQuestModel {
    std::string ActionQuestId() const override { return "quest"; }
    Dictionary MainQuestCurrentTask() const override { return {{"rewardTableId", 2}}; }
    Dictionary MainQuestConfigData() const override {
        return Json::Parse(R"({"rewardTables": {"2": {"rewards": [{"key": "Coins", "quantity": 5},
            {"key": "Coins", "quantity": 9}]}}})")
            .AsDictionary();
    }
    Dictionary Vars() const override { return {{"rewardWon", won}}; }

    int64_t won = 0;
};

TEST_F(EngineTest, ABallPaysTheEntryThatItHasWon) {
    const auto quest = std::make_shared<FallenBall>();
    quest->theId = "quest";
    ProvideModel<IQuestModelManager>(quest);
    TestRewards rewards;
    rewards.Add("Coins");
    rewards.AddNamed("Tarrowby.RewardTableLookUpReward", "Ball");
    const std::tuple<const char *, int64_t, const char *> cases[] = {
        {"quest", 1, "Coins: 9"}, {"quest", 2, ""}, {"quest", -1, ""}, {"other", 0, ""}};
    for (const auto &[task, won, paid] : cases) {
        quest->won = won;
        rewards->Apply({"Ball", 3, {{"targetQuestId", task}}}, nullptr);
        EXPECT_EQ(rewards.TakeGranted(), paid);
    }
}

}
}
