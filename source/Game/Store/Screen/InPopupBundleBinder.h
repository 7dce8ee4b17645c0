#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Rewards/Flows/RewardItemContainers.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/IStoreLayoutProvider.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

// A bundle of the store within a popup about something else. The popup calls SetBundle before it binds its components.
class InPopupBundleBinder : public Norvex::AbstractBindableComponent, public IWendalPurchaseContextWithItem {
public:
    // The banner's text key that marks the most popular bundle.
    static constexpr std::string_view MOST_POPULAR = "most_popular";

    void SetBundle(StoreProductLayoutPtr layout, std::shared_ptr<IStorePurchasable> product);
    void Bind() override;
    void Unbind() override;
    // Called by the button.
    void Purchase();

    // Copies of the bundle's rewards, made by Bind.
    const Norvex::RewardModels &ProductRewards() const { return productRewards; }

    // --- The purchase context ---
    std::string ProductId() const override { return productData ? productData->ProductId : ""; }
    void OnComplete(bool success) override { onComplete(success); }
    // The class name of the current popup; nullopt if there is none.
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override { return placement; }
    // Where the purchase was begun, for analytics.
    virtual std::string Source() const { return source; }

    static void Describe(TypeDescription<InPopupBundleBinder> type);

protected:
    virtual void BindProductSprite();
    virtual void BindTitleText();
    virtual void BindPurchaseButtonText();
    virtual void HandleSnipeAndMostPopular();
    virtual void SetPercentOffUI();
    virtual void SetValueUI();
    virtual void onComplete(bool) {}

    // Each may be null.
    Ref<Label> titleText;
    Ref<Label> snipeText;
    Ref<Label> purchaseButtonText;
    Ref<Image> productImage;
    Ref<SceneObject> snipe;
    Ref<SceneObject> popularBanner;
    Ref<RewardItemContainersController> rewardItemContainers;
    Ref<RewardItem> mainReward;
    std::string source;
    std::string placement;
    Ref<Sprite> defaultProductSprite;

    bool isPopular = false;
    bool isSale = false;
    bool isValue = false;
    StoreProductLayoutPtr layoutData;
    std::shared_ptr<IStorePurchasable> productData;

private:
    void InitializeProductRewards();

    Norvex::RewardModels productRewards;
};

}
