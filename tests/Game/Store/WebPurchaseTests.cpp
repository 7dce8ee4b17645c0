/*
 * Plays purchases through the web checkout against a simulated backend and phone, from the link
 * that reports a payment to the coins in the inventory. Begin starts the game, Buy opens the
 * checkout, and the choice on the phone sheet then sets off the reports that the game has to act
 * on. A purchase is handed over first and consumed at the backend afterwards, and the tests
 * interrupt that path at different points. Coins are compared with the amount before the purchase,
 * so both a loss and a double payment show.
 */
#include "Game/Accounts/DeviceFixture.h"
#include "Game/Airships/IAirshipService.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Store/Purchases/PurchaseContexts.h"
#include "Game/Store/WebPayments/AppChargeService.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/FullDisk.h"
#include "Foundation/Json.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {
namespace {

using StandIns::Fault;
using StandIns::PhoneSheet;
using testing::ElementsAre;

TEST(PurchaseLinkTest, OnlyLinksOfPaymentsSayAnything) {
    const auto parse = [](const char *link) {
        const PurchaseLink parsed = PurchaseStatusUtils::ParseStatusFromDeepLink(link);
        // The three parts are joined by spaces, so an empty order id leaves one space at the end
        // and an unknown link leaves two.
        return NameOf(parsed.status) + " " + parsed.purchaseId + " " + parsed.appChargeOrderId;
    };
    EXPECT_EQ(parse("game://pay/a-1_B?status=SUCCESS&orderId=7"), "Success a-1_B 7");
    EXPECT_EQ(parse("game://pay/a?status=close"), "Close a ");
    // A bare number as status, an id with escaped slashes and an empty id are refused. The link
    // without a scheme still counts, and the stray percent sign at its end does no harm.
    for (const char *link : {"game://pay/a", "game://pay/a?status=4", "game://level/3?x=1", "", "a?status=success&%",
                             "game://pay/..%2F..?status=success", "game://pay/?status=success"})
        EXPECT_EQ(parse(link), std::string(link) == "a?status=success&%" ? "Success a " : "Unknown  ") << link;
}

class WebPurchaseTest : public DeviceTest {
protected:
    static void SetBonus(int32_t percentage, bool isOffered = true) {
        Norvex::Services::Config()->Get<PaymentLinkConfig>()->FromObject(
            Dictionary{{"enable", isOffered}, {"extraCoinsPercentage", percentage}});
    }
    // Also serves as a restart within a test. The bonus is set before MapReady is announced, so
    // whatever that event sets off already sees it.
    void Begin(bool isOffered = true) {
        PlayOn("phone");
        SetBonus(15, isOffered);
        Norvex::Services::Event()->Dispatch<MapReady>();
        Step(20, frame);
    }
    static int32_t Coins() { return Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity(); }
    // Returns once the checkout is on the screen and nothing is paid yet. The context is a member
    // because the payment goes on after this method has returned.
    void Buy(const std::string &productId = "com.pelloq.tarrowby.currencytier2") {
        context.productId = productId;
        context.onComplete = [this](bool success) { ends.push_back(success); };
        Norvex::ServiceRef<IPaymentLinksService>()->CreateSessionForPurchase(context);
        StepUntil([] { return PhoneSheet::Shown() == "WebCheckout"; });
    }
    Dictionary LastRecord() {
        for (const StandIns::Request &request : backend.Requests("/payments/")) {
            if (request.method == "POST" && !request.body.empty())
                return request.JsonBody();
        }
        return nullptr;
    }

    StoreScrollObjectPurchaseContext context;
    // Gains an entry for each call of onComplete, so a purchase that ended twice would show.
    std::vector<bool> ends;
};

TEST_F(WebPurchaseTest, ThreeReportsOfOnePaymentHandItOverOnceWithTheBonusThatWasShown) {
    Begin();
    const int32_t before = Coins();
    Buy();
    EXPECT_EQ(Convert<int32_t>(LastRecord()["purchaseAmount"]), 499);
    // The bonus is lowered after the checkout has opened. The player must still get 550 coins plus
    // the 15 percent he was shown, 632.5 rounded to 633, where 5 percent would give less than 580.
    SetBonus(5);
    PhoneSheet::Choose("Pay");
    StepUntil([&] { return Coins() != before; });
    // Leaves time for further reports of the same payment, which could otherwise pay again after
    // the check.
    Step(30, frame);
    EXPECT_EQ(Coins(), before + 633);
    EXPECT_EQ(backend.Requests("/consume").size(), 1u);
}

TEST_F(WebPurchaseTest, WhatWasPaidWhileTheBackendWasSilentIsHandedOverAtTheNextStart) {
    // The game is cut off once when it asks about the purchase and once when it consumes it, which
    // is after the coins may have arrived.
    for (const char *silent : {"/purchases/", "/consume"}) {
        SCOPED_TRACE(silent);
        Begin();
        const int32_t before = Coins();
        Buy();
        backend.AddFault(silent, Fault::Silent(), StandIns::Backend::Always);
        PhoneSheet::Choose("Pay");
        Step(40, frame);
        backend.ClearFaults();
        // Web payments are switched off at this start, yet what is already paid still has to
        // arrive. The start after it must add nothing.
        Begin(false);
        StepUntil([&] { return Coins() == before + 633; });
        Begin();
        Step(30, frame);
        EXPECT_EQ(Coins(), before + 633);
    }
}

TEST_F(WebPurchaseTest, AnAirshipThatWasPaidBeforeTheEndOfTheGameArrivesAtTheNextStart) {
    Begin();
    Buy("com.pelloq.tarrowby.bundle_airship");
    backend.AddFault("/purchases/", Fault::Silent(), StandIns::Backend::Always);
    PhoneSheet::Choose("Pay");
    Step(40, frame);
    backend.ClearFaults();
    Begin();
    // The wait is itself the check: the test ends when the airship is owned.
    StepUntil([] { return Norvex::ServiceRef<IAirshipService>()->DoesUserOwnAirship("airship_cupcake"); });
}

TEST_F(WebPurchaseTest, WhatAnotherDeviceHasHandedOverKeepsNobodyWaiting) {
    Begin();
    const int32_t before = Coins();
    Buy();
    // Marks the purchase as consumed before it is paid. The function json keeps the value a
    // boolean, where a plain 'true' would be stored as text.
    backend.Steer()->Database().Run("UPDATE webPurchases SET record = json_set(record, '$.consumed', json('true'))");
    PhoneSheet::Choose("Pay");
    StepUntil([&] { return !ends.empty(); });
    EXPECT_THAT(ends, ElementsAre(false));
    EXPECT_EQ(Coins(), before);
}

TEST_F(WebPurchaseTest, WhileTheDiskIsFullWhatWasPaidIsNotConsumed) {
    Begin();
    const int32_t before = Coins();
    Buy();
    {
        // The folder cannot be written to until the end of this block. The coins are given, but
        // consuming waits for a save, since otherwise a game that ended here would lose them for
        // good.
        const UnwritableFolder store(Folders::PersistentData() / "store");
        PhoneSheet::Choose("Pay");
        StepUntil([&] { return Coins() == before + 633; });
        Step(30, frame);
        EXPECT_EQ(backend.Requests("/consume").size(), 0u);
        EXPECT_THAT(std::exchange(errors, {}), testing::Contains(testing::HasSubstr("cannot be saved")));
    }
    // With the folder writable again the purchase is consumed, and the coins are not given a
    // second time.
    Norvex::ServiceRef<IPaymentLinksService>()->CheckUnConsumedPurchases();
    StepUntil([&] { return backend.Requests("/consume").size() == 1; });
    EXPECT_EQ(Coins(), before + 633);
}

TEST_F(WebPurchaseTest, APlayerWhoGoesBackIsToldAndCanBuyAgain) {
    Begin();
    Buy();
    PhoneSheet::Choose("Cancel");
    Step(5, frame);
    // The purchase ends after the player has closed the popup that tells him of it.
    Norvex::Services::Popup()->CurrentPopup()->Close();
    StepUntil([&] { return !ends.empty(); });
    EXPECT_THAT(ends, ElementsAre(false));
    // Buy waits for the checkout, so it gets through only if the cancelled purchase no longer
    // stands in the way.
    Buy();
}

}
}
