#include "Engine/ScreensFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Store/StarterPackOfferPopup.h"
#include "Game/Store/StoreContent.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"

namespace Tarrowby {
namespace {

struct StarterPackShelf final : Component, IStarterPackProductView {
    void Setup(const ProductContentContext &context) override {
        shown = context.ProductLayout->productLayoutId + " " + context.StoreContext->EntryPoint();
    }
    void ValidateAndBind() override { isBound = true; }
    void Unbind() override { isBound = false; }
    void RunOut() { RaiseExpired(); }
    static void Describe(TypeDescription<StarterPackShelf> type) { type.Base<Component>(); }

    std::string shown;
    bool isBound = false;
};
DESCRIBED_TYPE(StarterPackShelf, "Tests.StarterPackShelf")

struct OneStarterPack final : IOffersManager, IStarterPackOffer {
    IOffer *TryGetOffer(OfferType type) const override {
        return type == OfferType::STARTER_PACK_OFFER ? const_cast<OneStarterPack *>(this) : nullptr;
    }
    void ResetOfferPurchaseCooldownFromRequirements(OfferType, std::string_view) override {}
    const OfferRequirements *TryGetOfferReqsForLocation(std::string_view) const override { return nullptr; }
    bool HasOfferReqs(std::string_view) const override { return isMade; }
    void PrepareForShowing(std::string_view) override {}
    const OfferRequirements *CurrentRequirements() const override { return isMade ? &requirements : nullptr; }

    OfferRequirements requirements;
    bool isMade = true;
};

class StarterPackOfferTest : public Norvex::ScreensTest {
protected:
    StarterPackOfferTest() {
        services.BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
        services.BindInstance<IOffersManager>(offers);
        offers->requirements.offersProductLayout.productLayoutId = "A";
    }
    bool Show() {
        return static_cast<Norvex::AbstractPopup *>(popup)->Setup(std::make_shared<StarterPackOfferPopupConfig>());
    }
    static void CloseAnother(const std::shared_ptr<Norvex::PopupConfig> &config) {
        Norvex::PopupClosedEvent closed;
        closed.PopupConfig = config;
        Norvex::Services::Event()->Dispatch(closed);
    }

    const std::shared_ptr<OneStarterPack> offers = std::make_shared<OneStarterPack>();
    StarterPackOfferPopup *const popup = Instantiate(Load<SceneObject>("pack", R"({"type": "Template", "object": {
        "components": {"StarterPackOfferPopup": {"productBundleLargeStarterPackOffer": "Shelf", "limitedTmp": "Limit"}},
        "children": [{"name": "Shelf", "components": {"Tests.StarterPackShelf": {}}},
                     {"name": "Limit", "components": {"Label": {}}}]}})"))
                                             ->GetComponent<StarterPackOfferPopup>();
    StarterPackShelf &shelf = *popup->GetComponentInChildren<StarterPackShelf>();
};

TEST_F(StarterPackOfferTest, ItStaysUntilItsTimeRunsOut) {
    EXPECT_EQ(popup->GetPopupCd(""), "StarterPackOfferPopup");
    offers->isMade = false;
    EXPECT_FALSE(Show());
    popup->ForceClose();

    offers->isMade = true;
    ASSERT_TRUE(Show());
    EXPECT_EQ(shelf.shown, "A postGame");
    EXPECT_TRUE(shelf.isBound);
    EXPECT_EQ(popup->GetPopupCd(""), "StarterPackOfferPopup_A_postGame");
    EXPECT_EQ(popup->GetComponentInChildren<Label>()->Text(), "all_limited_time_mark");
    shelf.RunOut();
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_FALSE(shelf.isBound);
}

TEST_F(StarterPackOfferTest, ItClosesOnceTheRewardsOfItsPurchaseHaveBeenShown) {
    const auto rewards = std::make_shared<Norvex::UnifiedRewardPopupConfig>();
    ASSERT_TRUE(Show());
    CloseAnother(rewards);
    Norvex::Services::Event()->Dispatch<StarterPackPurchasedEvent>();
    CloseAnother(std::make_shared<Norvex::PopupConfig>());
    EXPECT_TRUE(popup->IsOpen());
    CloseAnother(rewards);
    EXPECT_FALSE(popup->IsOpen());
}

}
}
