/*
 * Checks the coin bundles offered to a player who runs short: how they are priced, when the popup
 * opens by itself and what a purchase or an exit leaves behind. The service builds a set of one
 * anchor bundle and two dynamic ones from CONFIG, the coin balance and the two debug overrides.
 * Offer opens the popup with callbacks that write "bought" or "left" into `ends`. Times gives
 * access to the cooldown times in the player's record, which decide whether the popup may be
 * forced again.
 */
#include "Game/Events/CatalogueEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Store/CurrencyLocalizationService.h"
#include "Game/Store/OutOfCoins/OutOfCoinsPopup.h"
#include "Game/Store/OutOfCoins/OutOfCoinsSaleLayout.h"
#include "Game/Store/OutOfCoinsConfig.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// The anchors cover balances up to 499 and from 500 to 999. "gone" fits both, but its SKU is
// unknown, so it has to be passed over.
constexpr std::string_view CONFIG = R"({"enabled": true, "priceMultiplier": 100, "priceExponent": 1.1,
    "discountThreshold": 0.2,
    "anchorBundleContainer": {
        "gone": {"coinBalanceMax": 999, "storekitSku": "unknown", "reward": {"key": "Coins", "quantity": 1}},
        "poor": {"coinBalanceMax": 499, "storekitSku": "com.pelloq.tarrowby.currencytier1",
                 "reward": {"key": "Coins", "quantity": 200}},
        "rich": {"coinBalanceMin": 500, "coinBalanceMax": 999, "storekitSku": "com.pelloq.tarrowby.currencytier2",
                 "reward": {"key": "Coins", "quantity": 550}}},
    "dynamicBundlesContainer": {"alpha2": 0.5, "beta2": 1, "minPrice2": 1.99, "maxPrice2": 19.99,
        "bonusReward2": {"behavior": 0, "definedReward": {"key": "SpoonBooster", "quantity": 3,
                                                          "data": {"coin_value": 100, "min_qty": 1}}},
        "alpha3": 1, "beta3": 0.7, "maxPrice3": 19.99},
    "bonusRewardsPool": {"betaR": 0.4, "minQty": 3},
    "forcePopupContainer": {"desperateBuy": {"forcedPopup": true, "forcedPopupDelay": 1500, "cooldownX": 1000,
                                             "walletForcedMax": 99, "attemptForcedMin": 3}}})";

class OutOfCoinsTest : public OffersTest {
protected:
    OutOfCoinsTest() { Configure<OutOfCoinsConfig>(CONFIG); }
    // For balances that have an anchor: without one there is no set to dereference.
    OutOfCoinsService::OutOfCoinsBundleSet Bundles() { return *service.TryGenerateOutOfCoinsBundleSet(); }
    // Opens the popup as the game's flow does.
    void Offer() {
        const auto config = service.TryCreateOffer({.Context = "desperateBuy",
                                                    .PurchaseAndRewardsSuccess = [this] { ends.push_back("bought"); },
                                                    .PopupExit = [this] { ends.push_back("left"); },
                                                    .WillAnimate = true});
        Open(config, 120);
    }
    // Returned by value, yet a time set on it reaches the player's record; the test of the forced
    // popup relies on this.
    OutOfCoinsUserData::ForcePopupEntry Times() {
        return Player().GetComponent<OutOfCoinsUserData>()->GetOutOfCoinsForcePopupEntry("desperateBuy");
    }

    // The debug overrides are called on the class itself, so the interface is cast; another class
    // behind it would throw std::bad_cast.
    OutOfCoinsService &service = dynamic_cast<OutOfCoinsService &>(*ServiceRef<IOutOfCoinsService>());
    std::vector<std::string> ends;
};

TEST_F(OutOfCoinsTest, PricesFollowWhatThePlayerHasBoughtBefore) {
    Stock("Coins").SetQuantity(499);
    const auto show = [](const OutOfCoinsService::OutOfCoinsBundleData &bundle) {
        return Format("{0}: {1}", bundle.StorekitSku.substr(bundle.StorekitSku.rfind('.') + 1),
                      bundle.RewardModel.Quantity);
    };
    auto bundles = Bundles();
    EXPECT_EQ(show(bundles.AnchorBundleData), "currencytier1: 200");
    // The coins fit 100 * price^1.1, rounded up to a multiple of 5: 1.99 gives about 213 and so
    // 215, 13.99 about 1821 and so 1825.
    EXPECT_EQ(show(bundles.DynamicBundle2Data), "1_99: 215");
    EXPECT_EQ(show(bundles.DynamicBundle3Data), "3_99: 460");

    Stock("Coins").SetQuantity(500);
    service.SetDebugOverrideAtv(5);
    service.SetDebugOverrideDslp(4);
    bundles = Bundles();
    EXPECT_EQ(show(bundles.AnchorBundleData), "currencytier2: 550");
    EXPECT_EQ(show(bundles.DynamicBundle2Data), "6_99: 850");
    EXPECT_EQ(bundles.DynamicBundle2Data.CalculatedStrikePriceString, "$8.99");
    // 6.99 instead of 8.99 saves 0.2225, rounded to 0.22, which is above the discountThreshold of
    // 0.2.
    EXPECT_FLOAT_EQ(bundles.DynamicBundle2Data.CalculatedDiscount, 0.22f);
    EXPECT_EQ(show(bundles.DynamicBundle3Data), "13_99: 1825");
    EXPECT_EQ(bundles.DynamicBundle3Data.CalculatedStrikePriceString, "");

    // No anchor bundle is configured for so many coins, so there is no offer.
    Stock("Coins").SetQuantity(1000);
    EXPECT_FALSE(service.TryGenerateOutOfCoinsBundleSet());
}

TEST_F(OutOfCoinsTest, TheStruckOutPriceFollowsAStoreThatTellsItsPricesLate) {
    const ServiceRef<CurrencyLocalizationService> currency;
    // The country changes when the event is dispatched, after the popup has been opened with
    // dollars.
    Services::Event()->AddEventHandler<StoreConfigInitializedFromStore>([&] { currency->SetOverrideCountry("DE"); });
    service.SetDebugOverrideAtv(5);
    service.SetDebugOverrideDslp(4);
    Stock("Coins").SetQuantity(0);
    Offer();
    const auto says = [this](std::string_view text) {
        return std::ranges::count(popup->GetComponentsInChildren<Label>(), text, &Label::Text);
    };
    EXPECT_EQ(says("$8.99"), 1);
    Services::Event()->Dispatch<StoreConfigInitializedFromStore>();
    EXPECT_EQ(says("$8.99"), 0);
    // The amount stays 8.99; the German form has a comma, a no-break space and the sign at the
    // end.
    EXPECT_EQ(says("8,99\u00A0€"), 1);
}

TEST_F(OutOfCoinsTest, ItOpensByItselfOnlyFromTheThirdAttemptOnAndNotAgainTooSoon) {
    Play();
    Stock("Coins").SetQuantity(99);
    int32_t delay = 0;
    const auto isForced = [&](bool canPlayVideoAd = false) {
        return service.TryForceSurfaceOutOfCoinsPopupInContext("desperateBuy", canPlayVideoAd, delay);
    };
    EXPECT_FALSE(isForced());
    OutOfCoinsConfig &config = *Services::Config()->Get<OutOfCoinsConfig>();
    // The config asks for three attempts; with one, the current attempt is enough and the other
    // conditions can be checked.
    config.MainForcePopupContainer->forcePopupDict["desperateBuy"].AttemptForcedMin = 1;
    EXPECT_TRUE(isForced());
    EXPECT_EQ(delay, 1500);
    // A video ad that can be played keeps the popup from being forced.
    EXPECT_FALSE(isForced(true));
    Times().SetCooldownXTs(DateTimeUtil::LocalTimestampMilliseconds());
    EXPECT_FALSE(isForced());
    // cooldownX is 1000 milliseconds, so 1.2 seconds get past it.
    StepSeconds(1.2f);
    EXPECT_TRUE(isForced());
    // walletForcedMax is inclusive: 99 coins still force the popup, 100 do not.
    Stock("Coins").SetQuantity(100);
    EXPECT_FALSE(isForced());
}

TEST_F(OutOfCoinsTest, ABundleGivesWhatItShowsAndEveryWayOutCounts) {
    ServiceRef<IPaymentLinksService>()->SetFirstPurchasePromptShownThisSession(true);
    Stock("Coins").SetQuantity(0);
    Offer();
    EXPECT_EQ(popup->GetComponentsInChildren<OutOfCoinsSaleLayout>().size(), 3u);
    popup->Hide();
    popup->ForceClose();
    Step(20);
    // Closing the first popup may have noted an end, which must not count for the purchase.
    ends.clear();

    Offer();
    // Buys the second bundle: 215 coins, and three spoons on top.
    const int32_t spoons = Stock("SpoonBooster").Quantity();
    popup->GetComponentsInChildren<OutOfCoinsSaleLayout>()[1]
        ->GetComponent<SaleLayoutPurchaseHelperComponent>()
        ->OnPurchaseButtonClicked();
    Step(2);
    EXPECT_TRUE(StandIns::PhoneSheet::Choose("Pay"));
    // Confirms a popup that lies above this one every 60 frames, until an end is noted. The limit
    // keeps a purchase that doesn't end from hanging the test.
    for (int frame = 0; frame < 1200 && ends.empty(); ++frame) {
        if (AbstractPopup *top = Services::Popup()->CurrentPopup(); top && top != popup && frame % 60 == 59)
            top->Affirmative();
        Step();
    }
    EXPECT_THAT(ends, ElementsAre("bought"));
    EXPECT_EQ(Stock("Coins").Quantity(), 215);
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons + 3);
    EXPECT_GT(Times().CooldownPurchaseTs(), 0);

    Offer();
    Click("Dismiss");
    EXPECT_THAT(ends, ElementsAre("bought", "left"));
    EXPECT_GT(Times().CooldownXTs(), 0);
}

}
}
