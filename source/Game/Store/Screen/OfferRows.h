#pragma once

#include "Game/Store/Screen/BundleRows.h"

#include "Engine/Services/BusHandlers.h"

// The store's rows for offers, which may have an end and a limit on purchases.
namespace Tarrowby {

class ITemplateSaleAction;
struct OfferRequirements;

class OfferStoreScrollObject : public BundleLargeStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    std::string PlacementID() const override;
    std::shared_ptr<IPurchaseContextWithItem> GetPurchaseContext() override;

    // The SKU of the row's product in the device's store; may be empty.
    std::string StorekitSku() const;

    static void Describe(TypeDescription<OfferStoreScrollObject> type);

protected:
    void OnPurchaseSuccessEvent() override;
    void BindTimer() override;
    void BindAvailability() override;
    virtual void UpdateTimer();

    // Starts or stops calling UpdateTimer every second. Repeated calls make no difference.
    void FollowSeconds(bool follows);
    // Null or empty if the row shows no offer.
    const OffersProductLayout *OfferLayout() const;
    std::string OfferId() const { return OfferLayout() ? OfferLayout()->OfferId : std::string(); }
    const OfferRequirements *Requirements() const;

private:
    void Track() const;
};

// The row of the starter pack. It shows the time left of the pack's own timebox.
class StarterPackOfferStoreScrollObject final : public OfferStoreScrollObject {
public:
    Signal<StarterPackOfferStoreScrollObject> StarterPackOfferExpiredAction;

    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;

    static void Describe(TypeDescription<StarterPackOfferStoreScrollObject> type);

protected:
    void BindTimer() override;
    void BindAvailability() override {}
    void UpdateTimer() override;

private:
    void OnStarterPackPurchased();

    Norvex::BusHandlers handlers;
};

// The row of an offer that also gives each teammate of the buyer something.
class TeamOfferStoreScrollObject final : public OfferStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    std::shared_ptr<IPurchaseContextWithItem> GetPurchaseContext() override;

    static void Describe(TypeDescription<TeamOfferStoreScrollObject> type);

private:
    void RefreshTeamReward();
    // What each teammate gets; null after an error.
    std::shared_ptr<Norvex::RewardModel> TryGetTeamReward() const;

    Ref<RewardItem> teamReward;
    std::shared_ptr<Norvex::RewardModel> teamRewardData;
};

// Shows the sale of a campaign. The campaign handles the purchase itself.
class TemplateSaleStoreScrollObject final : public BundleLargeStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void Purchase() override;
    // The bundle's own rewards: a campaign's sale brings no extras, such as those for paying on the web.
    Norvex::RewardModels GetDisplayRewards() const override;

    static void Describe(TypeDescription<TemplateSaleStoreScrollObject> type);

protected:
    bool CanBePaidOnTheWeb() const override { return false; }
    void BindTimer() override;
    void BindAvailability() override;

private:
    void ShowSale();
    void HandleOnSecond();

    Ref<SceneObject> timerObj;
    Ref<Image> bgObj;
    std::shared_ptr<ITemplateSaleAction> setupTemplateSaleAction;
};

}
