/*
 * Tests when the starter pack is offered and how long its popup stays open. The fixture sets the
 * server time, a duration of 30 seconds and the player's level; Offer then asks the offers manager
 * for the "postGame" offer before it opens the popup. That order matters, because without a prior
 * request the popup's setup fails.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Store/IOutOfCoinsService.h"
#include "Game/Store/StarterPackOfferPopup.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

class StarterPackOfferTest : public OffersTest {
protected:
    StarterPackOfferTest() {
        ServersTime::Hear(DateTime::UtcNow());
        Services::Config()->Get<OffersConfig>()->StarterPackContainer.requirementsList[0].duration = 30;
        Player().SetUnlockedLevel(15);
    }
    void Offer() {
        // Called for its effect on the manager; the result isn't needed here.
        ServiceRef<IOffersManager>()->TryGetOfferReqsForLocation("postGame");
        Open(std::make_shared<StarterPackOfferPopupConfig>());
    }
};

TEST_F(StarterPackOfferTest, ItStaysUntilItsTimeRunsOut) {
    // No offer has been requested yet, so the popup refuses to open and logs an error.
    Services::Popup()->DisplayImmediate(std::make_shared<StarterPackOfferPopupConfig>());
    Step(20);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Setup returned false")));
    Offer();
    EXPECT_EQ(dynamic_cast<StarterPackOfferPopup &>(*popup).GetPopupCd(""),
              "StarterPackOfferPopup_starter_pack_1_postGame");
    EXPECT_EQ(TextOf("Clock"), "30s");
    // After 29 of the 30 seconds the popup is still open; 2 more make 31 and close it.
    StepSeconds(29);
    Step(20);
    EXPECT_TRUE(popup->IsOpen());
    StepSeconds(2);
    Step(20);
    EXPECT_FALSE(popup->IsOpen());
}

TEST_F(StarterPackOfferTest, AChildMeetsNeitherItNorBundlesOfCoins) {
    struct Gate final : IAgeGateService {
        bool UnderAge() const override { return isChild; }
        bool UnderAgePermission(AgePermission) const override { return !isChild; }
        bool isChild = true;
    };
    Gate &gate = Provide<IAgeGateService, Gate>();
    const auto isOffered = [] {
        return std::pair(ServiceRef<IOffersManager>()->TryGetOfferReqsForLocation("postGame") != nullptr,
                         ServiceRef<IOutOfCoinsService>()->TryCreateOffer({.Context = "desperateBuy"}) != nullptr);
    };
    EXPECT_EQ(isOffered(), std::pair(false, false));
    // The same gate object stays in place, so the second request shows that the age is asked anew
    // and not remembered.
    gate.isChild = false;
    EXPECT_EQ(isOffered(), std::pair(true, true));
}

}
}
