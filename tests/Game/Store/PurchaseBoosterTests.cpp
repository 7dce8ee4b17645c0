/*
 * Tests the popup that sells a booster for coins, from opening it to what it leaves in the stock,
 * the visit and the list of sold boosters. Offer makes the booster the entry point of a shared
 * StoreContext and opens the popup on it; the tests then press Buy and read the results. The visit
 * and the list last for one test, so repeated offers within a test share both.
 */
#include "Game/Store/PurchaseBoosterPopup.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Store/FakeHappyHour.h"
#include "Game/Store/StoreContext.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

class PurchaseBoosterTest : public OffersTest {
protected:
    PurchaseBoosterTest() {
        Services::Event()->AddEventHandler<PurchaseBoosterFromPopup>(
            [this](PurchaseBoosterFromPopup &event) { bought.push_back(event.BoosterName); });
    }
    void Offer(const std::string &booster) {
        visit->SetEntryPoint(booster);
        const auto config = std::make_shared<PurchaseBoosterPopupConfig>();
        config->SetContext(visit);
        Open(config);
    }

    const std::shared_ptr<StoreContext> visit = std::make_shared<StoreContext>();
    std::vector<std::string> bought;
};

TEST_F(PurchaseBoosterTest, ABoosterIsSoldForCoinsAndEndsTheVisitToTheStore) {
    Stock("Coins").SetQuantity(200);
    const int32_t spoons = Stock("SpoonBooster").Quantity();
    Offer("SpoonBooster");
    EXPECT_EQ(TextOf("Title"), "Wooden spoon");
    EXPECT_EQ(TextOf("Amount"), "x3");
    Click("Buy");
    EXPECT_EQ(Stock("Coins").Quantity(), 50);
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons + 3);
    EXPECT_THAT(bought, ElementsAre("SpoonBooster"));
    EXPECT_TRUE(visit->CancelStoreFlow());
}

TEST_F(PurchaseBoosterTest, TheFirstTapAfterASaleOnlyShowsTheUsualPrice) {
    auto &happyHour = Provide<IHappyHourHelper, FakeHappyHour>();
    Stock("Coins").SetQuantity(200);
    Offer("RollingPinBooster");
    // The happy hour is switched off with the popup already open. The first tap then costs
    // nothing, and the second takes 150, from 200 to 50.
    happyHour.isActive = false;
    Click("Buy");
    EXPECT_EQ(Stock("Coins").Quantity(), 200);
    Click("Buy");
    EXPECT_EQ(Stock("Coins").Quantity(), 50);
}

TEST_F(PurchaseBoosterTest, WhoBuysTheMissingCoinsGetsTheBoosterByItself) {
    for (const bool buysCoins : {false, true}) {
        visit->Reset();
        Stock("Coins").SetQuantity(20);
        Offer("RollingPinBooster");
        Click("Buy");
        EXPECT_EQ(visit->EntryPoint(), "COINS");
        // The target is the full price of 150, not the 130 missing from the 20 in stock.
        EXPECT_EQ(visit->TargetReward()->Quantity, 150);
        EXPECT_FALSE(visit->CancelStoreFlow());
        Stock("Coins").SetQuantity(220);
        visit->SetTargetRewardBought(buysCoins);
        visit->OnComplete();
        // With the target bought, completing the visit pays for the booster without another click:
        // 220 - 150 = 70.
        EXPECT_EQ(Stock("Coins").Quantity(), buysCoins ? 70 : 220);
    }
    EXPECT_THAT(bought, ElementsAre("RollingPinBooster"));
}

}
}
