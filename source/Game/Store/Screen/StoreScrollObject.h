#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/Products/ExpirationLook.h"
#include "Game/Store/Products/StoreProductPurchaseButton.h"
#include "Game/Store/Screen/StoreScrollObjectData.h"

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Norvex {
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
struct PurchaseSuccessEvent;
}

namespace Tarrowby {

struct HardPurchaseFailure;
class StoredPurchaseContext;

// A row of the store that sells something, with its price, colours, corner banner and purchase. Until a purchase is
// over, the store takes no other tap. The kinds of rows are in BundleRows.h and OfferRows.h.
class StoreScrollObject : public ScrollObjectV2, public IWendalPurchaseContextWithItem, public ExpirationLook {
public:
    struct BuyButtonGradient {
        static void Describe(TypeDescription<BuyButtonGradient> type);

        Color topGradient;
        Color bottomGradient;
    };

    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;

    // Called by the button.
    virtual void Purchase();
    // The context of the purchase that a tap begins.
    virtual std::shared_ptr<IPurchaseContextWithItem> GetPurchaseContext();

    // Called when the player may have chosen another way to pay.
    virtual void RefreshPaymentLinkVisuals() { BindPurchaseButtonColor(); }
    // Plays a burst of coins on a row that can be paid on the web. Does nothing on other rows.
    void PlayPaymentLinkCoinBurstVfx();

    // Both may be null.
    std::shared_ptr<IStorePurchasable> GetStorePurchasable() const;
    const StoreScrollObjectData *GetStoreScrollObjectData() const { return storeScrollObjectData.get(); }
    // The item's rewards, with the extra coins if the player pays on the web.
    virtual Norvex::RewardModels GetDisplayRewards() const;
    int32_t ExtraCoinsPercentage() const;

    // --- The purchase context ---
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;
    std::string ProductId() const override;
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override;
    std::string AnalyticsViewState() const;
    std::string StoreTitleKey() const;

    static void Describe(TypeDescription<StoreScrollObject> type);

protected:
    // Called when the purchase is over. Overrides also call the base class.
    virtual void OnSoftPurchaseSuccessEvent() { EndPurchaseFlow(); }
    virtual void OnSoftPurchaseFailureEvent() { EndPurchaseFlow(); }
    virtual void OnPurchaseSuccessEvent() { EndPurchaseFlow(); }
    virtual void OnPurchaseFailureEvent() { EndPurchaseFlow(); }

    // Overridden by rows with a timer or a limit.
    virtual void BindTimer() {}
    virtual void BindAvailability() {}
    virtual void BindSnipe();

    // Switches the purchase button on or off. After the end of an offer it stays off until the row is used for another
    // product.
    void SetCanBeBought(bool can) const;
    void BindPurchaseButtonColor();
    void BindCoinAmountFontMaterial(const RewardItem &reward);
    void BindCoinAmountFontMaterial(Label *label, bool isForCoins = true);

    static bool IsInputBlocked();
    void BlockInput(bool isBlocked);
    void TrackStorePurchaseClick() const;
    void BeginPurchaseFlow();
    void EndPurchaseFlow();
    // Fills in what all purchase contexts have in common.
    void FillIn(StoredPurchaseContext &context);

    const StoreProductLayout &Layout() const;
    virtual bool CanBePaidOnTheWeb() const { return IsForMoney(); }

    Ref<Image> bgImage;
    Color defaultBgImageColor = Color::White;
    // All fields from here on may be null.
    Ref<Label> costLabel;
    Ref<Label> availabilityLabel;
    Ref<ScalingBuyButton> purchaseButton;
    Ref<SceneObject> snipe;
    Ref<Image> snipeImage;
    Ref<Label> snipeText;
    // Whether the row can sell products for money. If false, it only finds items that are sold for coins.
    bool hardPurchasableItemUiAccessor = true;
    BuyButtonGradient greenBuyButtonColor{Color32(82, 255, 0), Color32(65, 202, 0)};
    BuyButtonGradient yellowBuyButtonColor{Color32(252, 226, 28), Color32(254, 172, 0)};
    Ref<Material> paymentLinkCoinAmountFontMaterial;
    Ref<Material> paymentLinkBuyButtonFontMaterial;
    Ref<SceneObject> paymentLinkCoinBurstVfxTemplate;

private:
    void BindItem();
    bool IsForMoney() const { return dynamic_cast<const HardStoreItem *>(item.get()) != nullptr; }
    bool IsUsingPaymentLinks() const;
    void StopPaymentLinkCoinBurstVfx() const;
    ParticleSystem *FindOrMakeCoinBurst();
    Transform *FindImageItem() const;

    void ListenToOutcome(bool listens);
    // Whether the SKU is that of the last purchase. Always true for an empty SKU.
    bool IsOwn(std::string_view sku) const;
    void OnPurchased(Norvex::PurchaseSuccessEvent &event);
    void OnPending(Norvex::PurchasePendingEvent &event);
    void OnFailed(Norvex::PurchaseFailureEvent &event);

    std::shared_ptr<const StoreScrollObjectData> storeScrollObjectData;
    std::optional<Ref<Material>> defaultCoinAmountFontMaterial;
    Ref<ParticleSystem> paymentLinkCoinBurstVfx;
    std::unique_ptr<Norvex::TypedBlockadeToken<GameSpecificBlockadeType>> storeBlockadeToken;
    // The last purchase, which is kept since the store may answer long after the tap.
    std::shared_ptr<IPurchaseContextWithItem> purchase;
    // The SKU of the last purchase in the device's store.
    std::string purchasedSku;
    Norvex::BusHandlers handlers;
};

}
