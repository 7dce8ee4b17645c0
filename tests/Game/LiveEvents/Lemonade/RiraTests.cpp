/*
 * Starts a quest that offers two drinks one by one and everything at once, then checks the
 * purchase contexts that the model fills in and that completing the quest makes it inactive. The
 * fake store sells only "drink" and "all", so the third offer finds no product.
 */
#include "Game/EventKit/Quests/QuestFixture.h"
#include "Game/Store/FakeStoreItems.h"

#include "Game/LiveEvents/Lemonade/RiraPurchaseContext.h"
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(QuestsTest, RiraSellsEachDrinkOrAllUntilOneIsBought) {
    const auto store = std::make_shared<FakeStoreItems>();
    for (const char *sku : {"drink", "all"})
        store->Sell(sku, 1.99f);
    Services::Container().BindInstance<Tarrowby::IStoreItemProvider>(store);
    Add<RiraQuestModel>();
    // The completion value 0 stays below its target 1 and the expiry lies a day ahead, so within
    // the test only CompleteQuest ends the quest.
    StartQuests(R"({rira: {className: "RiraQuestModel", unlock: {eval: "1 == 1"},
        vars: {expiresAt: {value: "ts + 86400000"}}, expiration: {eval: "ts >= expiresAt"},
        completion: {never: {eval: "0", target: 1}}, data: {buyAllOffer: {enabled: true, sku: "all"}, buyOneOffers: [
            {sku: "drink", rewards: [{key: "Coins", quantity: 1}, {key: "Spoon", quantity: 2}]},
            {sku: "drink", rewards: [{key: "Coins", quantity: 3}]}, {sku: "gone", rewards: [{key: "Coins", quantity: 4}]}]}}})");
    auto &rira = Quest<RiraQuestModel>("rira");
    RiraPurchaseContext one, all;
    one.id = "rira_1";
    EXPECT_TRUE(rira.TrySetBuyOnePurchaseContext(0, &one));
    EXPECT_EQ(one.ProductId(), "drink");
    EXPECT_EQ(TextOf(one.Item()->Rewards), "Coins: 1, Spoon: 2");
    // Two drinks are sold as this product. To tell their purchases apart, SetItem gives each a BundleID of its own.
    std::shared_ptr<HardStoreItem> product;
    store->TryGetItem("drink", product, true);
    one.SetItem(product);
    EXPECT_EQ(one.Item()->BundleID, "rira_1_drink");
    EXPECT_TRUE(rira.TrySetBuyAllPurchaseContext(&all));
    // The rewards of the three offers are strung together in order. Equal keys aren't summed, and
    // the offer without a product still adds its 4 coins.
    EXPECT_EQ(TextOf(all.Item()->Rewards), "Coins: 1, Spoon: 2, Coins: 3, Coins: 4");
    // Index 2 exists but has no product, and index 3 is past the end. The second call runs only
    // because the first returns false, and its own error below proves that it ran.
    EXPECT_FALSE(rira.TrySetBuyOnePurchaseContext(2, &one) || rira.TrySetBuyOnePurchaseContext(3, &one));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No store item found for gone"), HasSubstr("invalid index 3")));

    EXPECT_TRUE(rira.IsActive());
    rira.CompleteQuest();
    EXPECT_FALSE(rira.IsActive());
}

}
}
