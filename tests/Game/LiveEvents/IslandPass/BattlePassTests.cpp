/*
 * Runs a small pass with a free and a paid track through debug buttons, level wins, claims, a
 * purchase and a reset. The fixture registers the quest model with its three assets, then starts
 * the quest from a config text, and the tests reach the model through Pass(). Wins add items,
 * items reach tiers, and reached tiers can be claimed, which shows up in the recorded rewards.
 * Purchases end up in the fake till, where a test completes them by hand.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Quests/QuestFixture.h"
#include "Game/Store/FakeTill.h"

#include "Game/Events/QuestTrackingEvents.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassQuestTracking.h"

#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// Tiers at 0, 10, 25 and 45 items, of which a win brings 20.
struct BattlePassTest : QuestsTest {
    BattlePassTest() {
        rewards.Add("Coins");
        rewards.Add("Spoon");
        Services::Container().BindInstance<Tarrowby::IPurchaseService>(till);
        Add<BattlePassMainQuestModel>({}, {tracks.get(), views.get(), tracking.get()});
        // The completion can't be met, as 0 stays below the target 1, so the pass lasts until it
        // expires a day later or is reset. Track 0 is the free one, and track 1, the paid one,
        // also asks for a SeasonPassToken.
        StartQuests(R"({pass: {className: "BattlePassMainQuestModel", unlock: {eval: "1 == 1"}, resettable: true,
            vars: {expiresAt: {value: "ts + 86400000"}}, expiration: {eval: "ts >= expiresAt"},
            completion: {never: {eval: "0", target: 1}}, data: {
            tasks: [{r1: {amount: 20}}], seasonPassSKU: "pass",
            progressTrack: [{tier: 0, progress: 0, premiumProgress: 1}, {tier: 1, progress: 10, premiumProgress: 1},
                {tier: 2, progress: 25, premiumProgress: 1}, {tier: 3, progress: 45, premiumProgress: 1}],
            rewardTrackId: ["free", "paid"], rewardTracks: {
                free: {ProgressRequirements: ["SeasonalQuestItem"], tiers: [{tier: 0},
                    {tier: 1, rewards: [{key: "Coins", quantity: 1}]}, {tier: 2, rewards: [{key: "Coins", quantity: 2}]},
                    {tier: 3}]},
                paid: {ProgressRequirements: ["SeasonalQuestItem", "SeasonPassToken"], tiers: [{tier: 0},
                    {tier: 1, rewards: [{key: "Spoon", quantity: 1}]}, {tier: 2}, {tier: 3}]}}}}})");
    }
    BattlePassMainQuestModel &Pass() { return Quest<BattlePassMainQuestModel>("pass"); }
    // Progress and goal are counted within a step: 28 items are 3 past tier 2, and tier 3 is 20
    // above it, so this gives "2: 3/20".
    std::string Standing() {
        const auto [tier, progress, goal] = Pass().GetCurrentTier(true);
        return Format("{0}: {1}/{2}", tier, progress, goal);
    }

    TestRewards rewards;
    const std::shared_ptr<FakeTill> till = std::make_shared<FakeTill>();
    const Owned<DataAsset> tracks = CreateAsset<ProgressRewardTracksController>();
    const Owned<DataAsset> views = CreateAsset<BattlePassViewUIFlow>();
    const Owned<DataAsset> tracking = CreateAsset<BattlePassQuestTracking>();
};

TEST_F(BattlePassTest, TestersChangeTheProgressAndTheClaims) {
    const DebugPage page("BattlePassDebugWidget");
    // The last tier needs 45, and a number above that is refused as a whole, not cut down to 45.
    page.Type("Progress", "46");
    EXPECT_EQ(Pass().SeasonalQuestItems(), 0) << "more than the track has";
    page.Type("Progress", "25");
    EXPECT_EQ(Pass().SeasonalQuestItems(), 25);
    page.Click("Unlock Premium");
    EXPECT_TRUE(Pass().PassUnlocked());
    EXPECT_TRUE(page.Has("Revert to Free"));
    page.Click("Claim All Tiers");
    // With 25 items tier 2 is reached, and it counts as claimed on the paid track though it has no
    // rewards there. Tier 3 is still out of reach.
    EXPECT_TRUE(Pass().HasClaimedReward(1, 2));
    EXPECT_FALSE(Pass().HasClaimedReward(0, 3));
    // The first round finds a single coin, so the button above marked the tiers without granting
    // their rewards. The second round shows that claims can be undone repeatedly.
    for (int visit = 0; visit < 2; ++visit) {
        page.Click("Unclaim All Tiers");
        EXPECT_FALSE(Pass().HasClaimedReward(0, 1));
        Pass().ClaimReward(0, 1);
        EXPECT_EQ(rewards.TakeGranted(), "Coins: 1") << "each time";
    }
}

TEST_F(BattlePassTest, WinsClimbTheTiersAndNoFurther) {
    Pass().SetSeasonalQuestItems(8);
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<QuestUpdateEvent>([&](QuestUpdateEvent &event) {
        told.push_back(event.SubEventId + " " + ToText(event.CompletionRate.value_or(-1)));
    });
    WinNewLevel();
    EXPECT_EQ(Standing(), "2: 3/20");
    const auto shown = Pass().ViewProgressEvent();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->CurrentTier, 0);
    EXPECT_EQ(shown->GrantedTier, 2);
    EXPECT_TRUE(Pass().HasRankedUp());
    Pass().GetComponent<BattlePassQuestTracking>()->TrackingTier(Pass());
    // 28 items fill tiers 1 and 2, and 3 of the 20 towards tier 3 make 15 percent. Other updates
    // may come along, in any order.
    EXPECT_THAT(told, testing::IsSupersetOf({"free_both_1 100", "paid_both_2 100", "free_both_3 15"}));

    EXPECT_EQ(Pass().BadgeTokenCount(), 20) << "those that are still to be shown";
    Pass().RemoveViewEvent(shown);
    EXPECT_EQ(Pass().BadgeTokenCount(), 17);
    // Only 45 - 28 = 17 items are left on the track, so this win is cut from 20 to 17.
    WinNewLevel();
    EXPECT_EQ(Standing(), "3: 20/20");
    EXPECT_EQ(Pass().GrantedSeasonalQuestItems(), 17);
    Pass().RemoveViewEvent(Pass().PeekViewEvent());
    EXPECT_FALSE(Pass().CanMakeProgressOnLevelWin());
}

TEST_F(BattlePassTest, EachTierIsClaimedOnceAndThePaidOnesAfterThePurchase) {
    Pass().SetSeasonalQuestItems(28);
    EXPECT_EQ(Pass().NumUnclaimedRewards(), 2);
    Pass().ClaimReward(0, 1);
    Pass().ClaimReward(0, 1);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 1");
    Pass().Purchase();
    Pass().Purchase();
    ASSERT_EQ(till->asked.size(), 1u);
    const auto &context = dynamic_cast<const IPurchaseContextWithItem &>(*till->asked.front());
    // The id names tier 3, the one being worked towards, as 28 items have already passed tier 2.
    EXPECT_EQ(context.Id(), "pass_both_tier_3");
    Pass().SetSeasonalPassToken(1);
    till->asked.front()->OnComplete(true);
    // These are tier 2 of the free track and tier 1 of the paid one. The paid tier 2 is reached as
    // well but has nothing to give.
    EXPECT_EQ(Pass().NumUnclaimedRewards(), 2);
    Pass().ClaimReward(1, 1);
    EXPECT_EQ(rewards.TakeGranted(), "Spoon: 1");

    Client().ResetQuest("pass");
    Check();
    EXPECT_EQ(Standing(), "0: 0/10") << "the next season begins anew";
    EXPECT_FALSE(Pass().PassUnlocked() || Pass().HasClaimedReward(0, 1));
}

}
}
