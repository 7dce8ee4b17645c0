/*
 * Starts ladder sales from config text and checks which tier stands at which place, what
 * collecting does and how the sale ends. A sale mixes an initial ladder, a repeated one and manual
 * ones that are put in at a given place. Collecting the tier at the current place moves the sale
 * on by one, and both its state and its tracking follow from that place.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Events/QuestTrackingEvents.h"
#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"
#include "Game/LiveEvents/LadderSales/LadderSalesQuestTracking.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using Norvex::PlayerFacingStates;

struct LadderSalesModelTest : QuestsTest {
    LadderSalesModelTest() { Add<LadderSalesQuestModel>(); }

    // Starts a sale with these ladders, for the next hour.
    LadderSalesQuestModel &Sell(std::string_view ladders) {
        // The ladders go in unchanged as the laddersConfig object, so they must bring their own
        // braces.
        StartQuests(R"({sale: {className: "LadderSalesQuestModel", unlock: {eval: "1 == 1"},
            vars: {expiresAt: {value: "ts + 3600000"}}, data: {laddersConfig: )" +
                    std::string(ladders) + "}}}");
        return Quest<LadderSalesQuestModel>("sale");
    }
};

TEST_F(LadderSalesModelTest, SellsItsLaddersInTheirOrder) {
    // Ladders and tiers are written out of order on purpose: the type and startIndex place a
    // ladder, and the number in its key places a tier. The type may be a name in either case or a
    // number, where 1 is Repeated.
    LadderSalesQuestModel &sale = Sell(R"({
        z: {ladderType: "manual", startIndex: 4, ladderTiers: {"0": {}, "1": {}}},
        a: {ladderType: "Initial", ladderTiers: {"1": {}, "0": {}}},
        b: {ladderType: 1, ladderTiers: {"2": {}, "0": {}, "1": {}}}})");
    std::string sold;
    // The initial ladder takes places 0 and 1, and the repeated one follows. The manual one cuts
    // in at its startIndex 4, after which the repeated ladder goes on with R2 and starts over.
    for (const LadderSalesQuestModel::Tier &tier : sale.BuildLadderTierDataQueue(0, 9))
        sold += NameOf(tier->LadderType())[0] + ToText(tier->Index()) + " ";
    EXPECT_EQ(sold, "I0 I1 R0 R1 M0 M1 R2 R0 R1 ");

    // Takes I0 up to R2, which leaves the sale at place 7, the second R0.
    for (int32_t place = 0; place < 7; ++place)
        sale.CollectCurrentLadderTier(place);
    std::string told;
    Norvex::Services::Event()->AddEventHandler<QuestTaskUpdateEvent>(
        [&](QuestTaskUpdateEvent &event) { told = Join(" ", {event.EventId, event.SubEventId, event.TaskId}); });
    LadderSalesQuestTracking tracking;
    tracking.Progress(sale);
    EXPECT_EQ(told, "") << "a level brings no bundle";
    tracking.TierCollected(sale);
    EXPECT_EQ(told, "conveyor_sales_defaultCohort defaultCohort_Repeated_0_1 free");
    // Place 0 was passed long ago, so this is refused with an error and the index stays at 7.
    sale.CollectCurrentLadderTier(0);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("could not collect index 0")));
    EXPECT_EQ(sale.CurrentIndex(), 7);
}

TEST_F(LadderSalesModelTest, HasNothingToRepeatBeforeItsRepeatedLadder) {
    const LadderSalesQuestModel &sale = Sell(R"({a: {ladderType: "Initial", ladderTiers: {"0": {}}},
        b: {ladderType: "Repeated", ladderTiers: {"0": {}}},
        c: {ladderType: "Manual", startIndex: 0, ladderTiers: {"0": {}, "1": {}, "2": {}}}})");
    // Place 3 less one initial and three manual tiers is -1, which lies before the repeated
    // ladder. Place 4 gives 0, its first tier.
    EXPECT_FALSE(sale.GetLadderTierDataForIndex(3));
    EXPECT_TRUE(sale.GetLadderTierDataForIndex(4));
}

TEST_F(LadderSalesModelTest, LeavesOutWhatIsWrong) {
    LadderSalesQuestModel &sale = Sell(R"({a: {ladderType: "Initial", ladderTiers: {x: {}, "0": {}}},
        b: {ladderType: "Repeated", ladderTiers: {"0": {itemCategory: "HardStoreItem", storeItemId: "any",
            rewards: [{key: "Coins", quantity: 5}]}}}, c: {ladderType: "Odd"}, d: {ladderType: 7}})");
    // One error each for the tier key x, the type "Odd" and the type 7. The good tiers beside them
    // are kept.
    EXPECT_EQ(TakeErrors().size(), 3u);
    EXPECT_EQ(sale.CurrentState(), PlayerFacingStates::CLAIM);
    EXPECT_FALSE(sale.MustPopOnActivate()) << "unless designers want it";
    // The first tier had no store item and could simply be claimed. The next one has one, so the
    // state turns to PROGRESS.
    sale.CollectCurrentLadderTier(0);
    EXPECT_EQ(sale.CurrentState(), PlayerFacingStates::PROGRESS);
    EXPECT_EQ(sale.GetLadderTierDataForIndex(1)->Rewards().at(0).ToString(), "Coins: 5");
    // The sale lasts 3600 seconds, so this is one second past its end.
    Step(1, TimeSpan::FromSeconds(3601));
    EXPECT_EQ(sale.CurrentState(), PlayerFacingStates::END);
    EXPECT_FALSE(sale.IsActive());
}

}
}
