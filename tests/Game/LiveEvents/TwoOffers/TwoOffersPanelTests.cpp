/*
 * Exercises one offer panel of a two-offer sale, built from the Offer template under a canvas of
 * its own. Dress loads a theme and sets the panel up as its left offer, so a test has to call it
 * before it looks at pictures or presses the purchase button. The purchase test replaces the store
 * with a fake that answers through an event, and the panel's callback tells the outcome.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersSaleLayout.h"

#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/TwoOffers/DualOffersThemes.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Store/FakeTill.h"

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace Tarrowby {
namespace {

class TwoOffersPanelTest : public OffersTest {
protected:
    // Shows the panel as the left offer of a sale with this theme.
    void Dress(const std::string &theme) {
        const auto looks = ContentLoader::Current().Load<ScriptableDualOffersTheme>("events/two-offers/" + theme);
        panel.Setup({Norvex::RewardModel("Coins", 5)}, looks->offerLeft, "com.pelloq.tarrowby.two_offers_1", 2, "a",
                    false);
    }

    // The panel is created along with the fixture, and this reference stays bound to that one
    // instance, so Dress called twice redresses the same panel instead of making a new one.
    DualOffersSaleLayout &panel = *[] {
        SceneObject *canvas = SceneObject::New<RectTransform>("Canvas");
        canvas->AddComponent<Canvas>();
        const auto offer = ContentLoader::Current().Load<Template>("events/two-offers/Offer");
        return Instantiate(offer->Root(), canvas->GetTransform())->GetComponent<DualOffersSaleLayout>();
    }();
};

TEST_F(TwoOffersPanelTest, EachSaleBringsItsOwnStall) {
    const std::vector<Image *> images = panel.GetComponentsInChildren<Image>(true);
    const Image &stall = **std::ranges::find(images, "Stall", &Image::Name);
    // Compares the stall's picture, since both themes have the same titles.
    for (const char *theme : {"Garden", "Market"}) {
        // On the second round this is the Garden picture, so the test also fails if both themes
        // share one stall.
        const auto *before = stall.Sprite();
        Dress(theme);
        // The picture may change some frames after Setup, so this waits for up to 60 frames and
        // stops at the first change.
        for (int frame = 0; frame < 60 && stall.Sprite() == before; ++frame)
            Step();
        EXPECT_NE(stall.Sprite(), before) << theme;
    }
}

TEST_F(TwoOffersPanelTest, APurchaseThatIsRefusedHasFailed) {
    // The store refuses the purchase, as it does for a product that has left the catalogue.
    Provide<IPurchaseService, FakeTill>().answer = [](Norvex::IPurchaseContext &context) {
        HardPurchaseFailure refusal;
        refusal.Context = dynamic_cast<IPurchaseContextWithItem *>(&context);
        Norvex::Services::Event()->Dispatch(refusal);
    };
    Dress("Market");
    std::vector<bool> outcomes;
    panel.PurchaseCompleteCallback = [&](bool success) { outcomes.push_back(success); };
    panel.OnPurchaseButtonClicked();
    // The second click shows that a refusal leaves the panel ready for another attempt: each click
    // reports one failure.
    panel.OnPurchaseButtonClicked();
    EXPECT_THAT(outcomes, testing::ElementsAre(false, false));
}

}
}
