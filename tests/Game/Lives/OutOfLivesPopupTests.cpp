/*
 * Tests the popup for a player without hearts: which refill buttons it shows, what a refill costs
 * and when it closes by itself. Each test empties the hearts and opens the popup with a new store
 * context, then clicks buttons, ends fake videos or sends purchase events, and reads the popup,
 * the stock and the context.
 */
#include "Game/Lives/OutOfLivesPopup.h"

#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Store/StoreFrontEvents.h"

namespace Tarrowby {

namespace {

struct OutOfLivesPopupTest : OffersTest {
    // Hearts and button order are set before the popup opens. Each call replaces the store
    // context, so a test sees that of the latest popup.
    void Offer(std::vector<std::string> buttons = {}) {
        Stock("Hearts").SetQuantity(0);
        Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->oolButtonsOrder = std::move(buttons);
        const auto config = std::make_shared<OutOfLivesPopupConfig>();
        config->SetContext(store = std::make_shared<StoreContext>());
        Open(config);
    }
    std::shared_ptr<StoreContext> store;
};

TEST_F(OutOfLivesPopupTest, ButtonsStandAsConfiguredAndThereIsAlwaysOne) {
    const std::string coins = "coinsRefillAll", video = "watchAdRefill";
    // Configured order, whether a video is available, and the names of the shown buttons joined
    // together. An unknown name or a missing video would leave no button, so Refill stands in.
    const std::tuple<std::vector<std::string>, bool, std::string> cases[] = {
        {{"unknown"}, true, "Refill"},
        {{video}, true, "Video"},
        {{video}, false, "Refill"},
        {{video, coins}, true, "VideoRefill"},
        {{coins, video}, true, "RefillVideo"},
    };
    for (const auto &[order, hasVideo, expected] : cases) {
        ads.available = {hasVideo ? "OOL" : ""};
        Offer(order);
        std::string shown;
        for (const Button *button : Shown("Buttons")->GetComponentsInChildren<Button>())
            shown += button->Name();
        EXPECT_EQ(shown, expected);
        popup->ForceClose();
    }
}

TEST_F(OutOfLivesPopupTest, ARefillIsPaidOnceAtTheCataloguesPriceAndSparesTheStore) {
    Configure<StoreConfig>(R"({"refill": {"itemID": "lives_5", "cost": 90}})");
    Stock("Coins").SetQuantity(200);
    Offer();
    EXPECT_THAT(TextOf("Refill"), testing::EndsWith(" 90"));
    Click("Refill");
    // The second click must cost nothing: 200 - 90 leaves 110, not 20.
    Click("Refill");
    EXPECT_EQ(Stock("Coins").Quantity(), 110);
    EXPECT_EQ(TextOf("Count"), "5");
    EXPECT_TRUE(store->CancelStoreFlow());
    Step(40);
    EXPECT_TRUE(!popup->IsOpen() && FlowWasTold("Completed"));
}

TEST_F(OutOfLivesPopupTest, ItWaitsForTheEndOfAVideoButNotForOneThatFailed) {
    ads.available = {"OOL"};
    Offer({"watchAdRefill"});
    Click("Video");
    // The heart arrives while the video still plays, and must not close the popup before the video
    // ends.
    Stock("Hearts").Add(1);
    Step(90);
    EXPECT_TRUE(popup->IsOpen());
    ads.End(true);
    Step(90);
    EXPECT_FALSE(popup->IsOpen() || store->CancelStoreFlow());

    Stock("Coins").SetQuantity(200);
    Offer({"watchAdRefill", "coinsRefillAll"});
    EXPECT_FALSE(Shown("Full"));
    Click("Video");
    ads.End(false);
    Click("Refill", 90);
    EXPECT_FALSE(popup->IsOpen());
}

TEST_F(OutOfLivesPopupTest, OfAllPurchasesOnlyUnlimitedHeartsCloseIt) {
    Offer();
    Norvex::Services::Event()->Dispatch<Norvex::PurchaseSuccessEvent>();
    EXPECT_FALSE(popup->Hiding());
    // The same event is sent twice; only the unlimited hearts applied in between make the second
    // one hide the popup.
    Norvex::ServiceRef<Norvex::IRewardService>()->Apply("UnlimitedLives", 30, nullptr);
    Norvex::Services::Event()->Dispatch<Norvex::PurchaseSuccessEvent>();
    EXPECT_TRUE(popup->Hiding());
}

}

}
