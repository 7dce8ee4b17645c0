/*
 * Tests collecting quests that read their counts from the player's board statistics. Gather writes
 * such a count and has the quests checked at once; the tests then compare what the models make of
 * it: pieces in a box, variants gained since the last look, tokens carried over after a reward,
 * and steps told to analytics. Progress comes from the completion target, while shown pieces are
 * scaled to the quest's own amount, and some quests here set the two differently.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/LiveEvents/ChestnutTime/BiscaneTimeQuestModels.h"
#include "Game/LiveEvents/MacaronTower/RadovevIrevQuestModels.h"
#include "Game/LiveEvents/StarBiscuits/StarBiscaneQuestModels.h"
#include "Game/Pets/Costumes/PetsTokenQuestModels.h"
#include "Game/Player/Stats.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Services/EngineEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::Pair;

struct NutTracking final : BaseCollectionSubQuestTracking {
    std::string GetEventId(IEventModel &) const override { return "Nuts"; }
    static void Describe(TypeDescription<NutTracking> type) { type.Base<BaseCollectionSubQuestTracking>(); }
};
DESCRIBED_TYPE(NutTracking, "Tarrowby.NutTracking")

struct CollectionQuestTest : QuestsTest {
    // Sets the number of collected pieces in the board's statistics.
    void Gather(std::string_view kind, std::string_view variant, int32_t count) {
        const Dictionary board = Player().GetComponent<Stats>()->Board();
        if (!board.Has(kind))
            board.Set(kind, Dictionary());
        // This replaces the count rather than adding to it: 4 and then 6 means six pieces in all.
        // The write reaches the player's statistics, as the Dictionary shares its contents with
        // them.
        board[kind].AsDictionary().Set(variant, count);
        Check();
    }
    int32_t Gathered(std::string_view kind, std::string_view variant) {
        return Convert<int32_t>(Player().GetComponent<Stats>()->Board()[kind].AsDictionary()[variant]);
    }
};

TEST_F(CollectionQuestTest, ABoxOfStarsStartsWithWhatItDoesntAskFor) {
    Add<StarBiscaneQuestModel>();
    Add<StarBiscaneSubQuestModel>();
    StartQuests(R"({stars: {className: "StarBiscaneQuestModel", unlock: {eval: "1 == 1"}, subquests: ["box"],
            data: {objectType: "Star", variant: "Gold", amount: 5,
                   spawnBlocks: [{blockType: "Star", variantType: "Gold", weight: 2}, 5]},
            completion: {all: {eval: "stats.board.Star.Gold", target: 5}}},
        box: {className: "StarBiscaneSubQuestModel", mainQuest: "stars", unlock: {eval: "1 == 1"}, data: {amount: 7},
            completion: {all: {eval: "stats.board.Star.Gold", target: 4}}}})");
    auto &stars = Quest<StarBiscaneQuestModel>("stars");
    const auto &box = Quest<StarBiscaneSubQuestModel>("box");
    // Nothing is gathered yet, so these 9 are the initial stars alone, apart from the 7 the box
    // asks for.
    EXPECT_EQ(box.CurrentStarsWithInitial(), 9);
    Gather("Star", "Gold", 2);
    EXPECT_EQ(stars.GetCount(true), 2);
    // The box's target is 4 and 2 are gathered, which is half; half of its amount 7 is 3.5, shown
    // as 4.
    EXPECT_EQ(box.CurrentStars(), 4) << "half of seven";
    EXPECT_EQ(box.PreviousStarsWithInitial(), 9);
    stars.RefreshLastProgress();
    EXPECT_EQ(stars.GetCount(true), 0);

    stars.SetHasShownFTUE(true);
    EXPECT_TRUE(stars.HasShownFTUE());
    EXPECT_TRUE(Convert<bool>(stars.StateObject()["hasShownFTUE"]));
}

TEST_F(CollectionQuestTest, TheTowerCountsEachColourSinceItWasSeen) {
    Add<RadovevIrevQuestModel>();
    // Four pink ones are there before the quest starts, so the later 6 count as 2. Gather can't be
    // used for this, since its Check needs the controller that StartQuests binds.
    Player().GetComponent<Stats>()->Board().Set("Macaron", Dictionary{{"Pink", 4}});
    StartQuests(R"({tower: {className: "RadovevIrevQuestModel", unlock: {eval: "1 == 1"},
        data: {objectType: "Macaron", variant: "AnyVariant", amount: 30, trackedVariants: ["Pink", "Green"],
               spawnBlocks: [{blockType: "Macaron", variantType: "Pink", weight: 3}]}}})");
    auto &tower = Quest<RadovevIrevQuestModel>("tower");
    Gather("Macaron", "Pink", 6);
    Gather("Macaron", "Green", 1);
    EXPECT_THAT(tower.CollectedVariants(), ElementsAre(Pair("Green", 1), Pair("Pink", 2)));
    tower.RefreshLastProgress();
    // Variants already seen stay in the result with zero instead of vanishing.
    EXPECT_THAT(tower.CollectedVariants(), ElementsAre(Pair("Green", 0), Pair("Pink", 0)));
    ASSERT_EQ(tower.SpawnBlocks().size(), 1);
    EXPECT_EQ(tower.SpawnBlocks()[0].variantType + ToText(tower.SpawnBlocks()[0].weight), "Pink3");
}

TEST_F(CollectionQuestTest, APetsTokenPaysAgainWithTheNextOnes) {
    TestRewards rewards;
    // Applying this reward dispatches the same event as the game's own rewards do.
    rewards.Add("Coins").afterApply = [] {
        // The quest is looked up when the reward is applied, because it doesn't exist yet when
        // this function is set.
        RewardGrantedEvent event;
        event.Source = Quest<PetsTokenCommonSubQuestModel>("common").RewardSource();
        Services::Event()->Dispatch(event);
    };
    Add<PetsTokenCommonSubQuestModel>();
    Add<PetsTokenQuestModel>();
    // The completion counts the tokens not yet paid for, which are those gathered minus those
    // rewarded. With 7 gathered it passes 5 and pays; then 5 are booked as rewarded and 7 - 5 = 2
    // remain, so progress is 2 / 5.
    StartQuests(R"({pets: {className: "PetsTokenQuestModel", unlock: {eval: "1 == 1"}, subquests: ["common"]},
        common: {className: "PetsTokenCommonSubQuestModel", mainQuest: "pets", unlock: {eval: "1 == 1"},
            data: {objectType: "Token", variant: "CommonV2", amount: 5}, resettable: true,
            vars: {expiresAt: {value: "0"}}, rewards: {r: {type: "Coins", amount: 9}}, completion: {
                all: {eval: "0 + stats.board.Token.CommonV2 - stats.board.Token.CommonV2_Rewarded", target: 5}}}})");
    auto &common = Quest<PetsTokenCommonSubQuestModel>("common");
    EXPECT_EQ(common.TrackingKey(), "Pets_common");
    Gather("Token", "CommonV2", 7);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 9");
    EXPECT_EQ(Gathered("Token", "CommonV2_Rewarded"), 5);
    EXPECT_TRUE(Quest<PetsTokenQuestModel>("pets").HasProgressed());
    EXPECT_FLOAT_EQ(common.Progress(), 0.4f) << "not full, but as far as the next ones";
}

TEST_F(CollectionQuestTest, AnalyticsHearOfStepsInPieces) {
    Add<BiscaneTimeSubQuestModel>();
    StartQuests(R"({step: {className: "BiscaneTimeSubQuestModel", unlock: {eval: "1 == 1"}, data: {amount: 6},
        completion: {all: {eval: "stats.board.Nut.Any", target: 4}}}})");
    Gather("Nut", "Any", 1);
    const Owned<NutTracking> steps = CreateAsset<NutTracking>();
    IEventModel &model = Quest<BiscaneTimeSubQuestModel>("step");
    EXPECT_EQ(steps->GetCurrentQuantity(model), 2) << "1.5 to even";
    // The rate follows from the rounded pieces, 2 / 6, and not from the raw 1 / 4, which would be
    // 25.
    EXPECT_EQ(steps->GetCompletionRate(model), 33);
}
}
}
