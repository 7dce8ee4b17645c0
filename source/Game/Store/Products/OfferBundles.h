#pragma once

#include "Game/OutOfMoves/IDesperateBuyViews.h"
#include "Game/Store/Products/ExpirationLook.h"
#include "Game/Store/Products/ProductBundles.h"

#include "Engine/Services/BusHandlers.h"

namespace Norvex {
struct PurchaseSuccessEvent;
}

// The tiles of offers, which may have an end and a limit on purchases.
namespace Tarrowby {

class StoreBundleThemeData;
struct OfferRequirements;

class ProductBundleLargeOffer : public ProductBundleLarge, public IAlternateSourceID, public ExpirationLook {
public:
    static constexpr std::string_view AVAILABLE_KEY = "available";
    static constexpr std::string_view OFFERS_ONLY_ONE_AVAILABLE_KEY = "offers_only_one_available";

    // Called after a purchase if the offer may not be shown any more.
    Action CleanupAfterPurchase;

    void Bind() override;
    void Unbind() override;
    void OnButton() override;
    void PurchaseRewards() override;

    // The suffix is appended to the placement for analytics.
    void SetAppendPlacementID(const std::string &suffix) { appendPlacementID = suffix; }
    std::string PlacementID() const override;
    // For analytics: the product's SKU and, as the type, the place where it was shown.
    std::string StorekitSku() const;
    std::string ItemType() const;
    std::string AlternateID() const override;
    PurchaseNote Note() const override;

    static void Describe(TypeDescription<ProductBundleLargeOffer> type);

protected:
    // Show how long the offer can still be bought, and how often.
    virtual void HandleTimer();
    virtual void HandleAvailability();
    virtual void OnSecondHandler();
    virtual void OnPurchaseSuccessEvent(Norvex::PurchaseSuccessEvent &event);
    void onComplete(bool success) override;

    // Starts or stops calling OnSecondHandler every second. Repeated calls make no difference.
    void FollowSeconds(bool follows);
    void SetPurchaseButtonInteractable(bool is) const;
    // Null if the tile shows no offer.
    const OffersProductLayout *OfferLayout() const;
    std::string OfferId() const { return OfferLayout() ? OfferLayout()->OfferId : std::string(); }
    const OfferRequirements *Requirements() const;

    Ref<SceneObject> valueTextObj;
    Ref<Label> valueTextTmp;
    Ref<Label> availabilityTmp;
    Ref<SceneObject> expirationObj;
    Ref<Button> purchaseButton;

private:
    template <typename Event>
    void Track() const;
    void ListenToPurchase(bool listens);
    // Updates the tile after a late payment. OfferPurchases has already counted the purchase.
    void OnPaidLate(UnawaitedItemGranted &event);

    std::string appendPlacementID;
    Norvex::BusHandlers handlers;
};

// The bundle beside the offer of more moves; it may hold moves, too.
class ProductBundleLargeDespBuyOffer final : public ProductBundleLargeOffer, public IDesperateBuyBundle {
public:
    void Setup(const ProductContentContext &context) override;
    void Bind() override;
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    std::string ProductId() const override { return ProductBundleLargeOffer::ProductId(); }
    std::string LayoutId() const override { return LayoutData() ? LayoutData()->productLayoutId : ""; }
    void SetAppendPlacementID(const std::string &suffix) override {
        ProductBundleLargeOffer::SetAppendPlacementID(suffix);
    }
    DesperateBuyUIGamePiece *PlusMovesObject() const override;
    ClipPlayer *Animation() const override { return GetComponent<ClipPlayer>(); }

    static void Describe(TypeDescription<ProductBundleLargeDespBuyOffer> type);

private:
    Ref<DesperateBuyUIGamePiece> plusMovesObject;
    Ref<SceneObject> mainRewardBurst;
};

// The tile of the starter pack, which counts down with the pack's own time.
class ProductBundleLargeStarterPackOffer final : public ProductBundleLargeOffer {
public:
    Signal<ProductBundleLargeStarterPackOffer> StarterPackOfferExpiredAction;

    void Unbind() override;
    std::string PlacementID() const override { return "starter_pack"; }

    static void Describe(TypeDescription<ProductBundleLargeStarterPackOffer> type);

protected:
    void HandleTimer() override;
    void OnSecondHandler() override;

private:
    void OnStarterPackPurchased();

    Norvex::BusHandlers handlers;
};

// Takes its background and title from the season's theme, which has different ones for players who have never spent
// money.
class ProductBundleLargeThemedOffer final : public ProductBundleLargeOffer {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ProductBundleLargeThemedOffer> type);

private:
    void OnThemeLoaded(StoreBundleThemeData *theme);

    Ref<StoreBundleThemeData> themeData;
};

// Sells an offer that also gives each teammate of the buyer something.
class ProductBundleTeamOffer final : public ProductBundleLargeOffer {
public:
    static constexpr std::string_view TEAM_REWARD_MISSING_ERR_MSG =
        "Team offer missing reward data (product layout ID {0})";

    void Bind() override;
    void PurchaseRewards() override;

    static void Describe(TypeDescription<ProductBundleTeamOffer> type);

private:
    std::optional<Norvex::RewardModel> TryGetTeamReward() const;

    Ref<RewardItem> _teamReward;
    std::shared_ptr<IPurchaseContextWithItem> teamPurchase;
};

}
