#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/Store/Products/StoreProductPurchaseButton.h"
#include "Game/Store/StoreContent.h"

#include "Engine/Assets/PooledFactory.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/BindableContainers.h"

namespace Tarrowby {

// A tile that sells one item of the catalogue, for money or for coins. Once it is made from its template, call:
//
//     product->Setup(context);
//     product->ValidateAndBind();
//
// A tap anywhere on it buys. Until the purchase is over, no tile reacts to taps.
class StoreProduct : public Norvex::BindableComponentContainer,
                     public Norvex::IPooledObject,
                     public IWendalPurchaseContextWithItem {
public:
    using MoreButtonChecker = Delegate<bool(const StoreProductLayout &layout)>;

    // Sets what the tile sells. An unknown item leaves the tile as it is.
    virtual void Setup(const ProductContentContext &context);
    // Binds the tile, or hides it if its definition doesn't allow it at the moment. Returns whether it is shown.
    virtual bool ValidateAndBind();
    virtual bool Validate(const ProductContentContext &context) const;
    void Bind() override;
    void Unbind() override;

    virtual void OnButton();
    virtual void PurchaseRewards();

    // Whether the item holds at least the target's quantity.
    bool CanProvideReward(const Norvex::RewardModel &target) const;

    // --- No tile reacts to taps while one of them blocks the store's input ---
    static bool IsInputBlocked();
    void BlockInputs();
    void OpenInputs();

    // The checker tells which products are hidden behind the "more" button.
    void SetBlockedByMoreButtonChecker(MoreButtonChecker checker) { blockedByMoreButton = std::move(checker); }
    void ResetBlockedByMoreButtonChecker() { blockedByMoreButton = {}; }

    // Registers the tile with the nearest binder above it, which then binds and unbinds it.
    void Register();
    void Deregister() { Unregister(); }

    Tarrowby::ScalingBuyButton *ScalingBuyButton() const { return scalingBuyButton.Get(); }
    const ProductContentContext &ProductContext() const { return productContext; }
    // Both may be null.
    const StoreProductLayout *LayoutData() const { return productContext.ProductLayout.get(); }
    const std::shared_ptr<IStorePurchasable> &ProductData() const { return productData; }
    const Norvex::RewardModels &ProductRewards() const { return productRewards; }
    SceneObject *ContentRoot() const override { return contentRoot.Get(); }
    Sprite *DefaultBackground();

    std::string ProductId() const override { return productData ? productData->ProductId : ""; }
    void OnComplete(bool success) final { onComplete(success); }
    // Tells where the purchase is made: the class name of the current popup.
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override;
    PurchaseNote Note() const override { return {.title = LayoutText(&StoreProductLayout::TitleKey)}; }

    static void Describe(TypeDescription<StoreProduct> type);

protected:
    // Does nothing, since Setup registers the tile.
    void OnCreated() override {}
    void OnDestroyed() override;
    virtual void Unregister();

    // The part of Setup that all tiles share. False if the item isn't found.
    bool SetupCommon(const ProductContentContext &context);
    // Looks up the item that the layout names, and copies its rewards. False if the item is unknown.
    bool FindProduct();
    // Shows the price on the tile's button, if it has one.
    void ShowPrice();
    void InitializeProductRewards();
    // Called when the purchase has ended.
    virtual void onComplete(bool success);
    // Reports a tap on the tile.
    void DispatchClick() const;
    // Starts the purchase. Call BlockInputs first: the inputs are opened again when the purchase ends, even without a
    // call of OnComplete.
    void BeginPurchase();
    // Shows the picture of the key once it is loaded, or `otherwise` if the key is unknown.
    void ShowSprite(const Ref<Image> &image, const std::string &key, Sprite *otherwise) const;
    // Gives the image the colour that the text names. Does nothing if the text isn't a colour.
    static void ShowColor(const Ref<Image> &image, const std::string &text);
    std::string LayoutText(std::string (StoreProductLayout::*text)() const) const {
        return LayoutData() ? (LayoutData()->*text)() : std::string();
    }

    Ref<SceneObject> contentRoot;
    Ref<Image> backgroundImage;
    // Both may be null.
    Ref<Tarrowby::ScalingBuyButton> scalingBuyButton;
    Ref<RewardItem> mainReward;
    // Whether the tile can sell a product for money. If false, it can only sell one for coins.
    bool hardPurchasableItemUiAccessor = true;

    ProductContentContext productContext;
    std::shared_ptr<IStorePurchasable> productData;
    Norvex::RewardModels productRewards;

private:
    void CompletePurchaseAttempt();

    MoreButtonChecker blockedByMoreButton;
    std::optional<Ref<Sprite>> defaultBackground;
    std::unique_ptr<Norvex::TypedBlockadeToken<GameSpecificBlockadeType>> blockadeToken;
    Norvex::BusHandlers handlers;
};

// Shows the products that are hidden behind it.
class MoreButton final : public StoreProduct {
public:
    // Blocks the store's input until the button is gone.
    void OnButton() override;
    void PurchaseRewards() override {}

    static void Describe(TypeDescription<MoreButton> type);

protected:
    void Unregister() override;
};

class SectionHeader final : public Norvex::CoreBehaviour {
public:
    // Sets the text of the heading. An empty key leaves the text that is there.
    void SetText(std::string_view textKey) const;

    static void Describe(TypeDescription<SectionHeader> type);

private:
    Ref<Label> text;
};

}
