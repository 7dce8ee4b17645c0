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

// A tile that sells one item of the catalogue, for money or for coins. Whoever makes it from a template tells it what
// to show, and then binds it:
//
//     product->Setup(context);
//     product->ValidateAndBind();
//
// A tap anywhere on it buys. Meanwhile no tile takes another one.
class StoreProduct : public Norvex::BindableComponentContainer,
                     public Norvex::IPooledObject,
                     public IWendalPurchaseContextWithItem {
public:
    using MoreButtonChecker = Delegate<bool(const StoreProductLayout &layout)>;

    // An item that nobody knows leaves the tile as it is.
    virtual void Setup(const ProductContentContext &context);
    // It is hidden where its definition doesn't want it shown.
    virtual bool ValidateAndBind();
    virtual bool Validate(const ProductContentContext &context) const;
    void Bind() override;
    void Unbind() override;

    // For the button.
    virtual void OnButton();
    virtual void PurchaseRewards();

    // Whether it holds at least so many of these.
    bool CanProvideReward(const Norvex::RewardModel &target) const;

    // --- No tile takes a tap while one of them holds the store's input ---
    static bool IsInputBlocked();
    void BlockInputs();
    void OpenInputs();

    // What is hidden behind the "more" button, where the store has one.
    void SetBlockedByMoreButtonChecker(MoreButtonChecker checker) { blockedByMoreButton = std::move(checker); }
    void ResetBlockedByMoreButtonChecker() { blockedByMoreButton = {}; }

    // With the nearest binder.
    void Register();
    void Deregister() { Unregister(); }

    Tarrowby::ScalingBuyButton *ScalingBuyButton() const { return scalingBuyButton.Get(); }
    const ProductContentContext &ProductContext() const { return productContext; }
    // Both may be none.
    const StoreProductLayout *LayoutData() const { return productContext.ProductLayout.get(); }
    const std::shared_ptr<IStorePurchasable> &ProductData() const { return productData; }
    const Norvex::RewardModels &ProductRewards() const { return productRewards; }
    SceneObject *ContentRoot() const override { return contentRoot.Get(); }
    Sprite *DefaultBackground();

    std::string ProductId() const override { return productData ? productData->ProductId : ""; }
    void OnComplete(bool success) final { onComplete(success); }
    // The class of the popup that it stands on.
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override;
    PurchaseNote Note() const override { return {.title = LayoutText(&StoreProductLayout::TitleKey)}; }

    static void Describe(TypeDescription<StoreProduct> type);

protected:
    // It registers when it is set up.
    void OnCreated() override {}
    void OnDestroyed() override;
    virtual void Unregister();

    // What all tiles do in Setup: false where the item is not found.
    bool SetupCommon(const ProductContentContext &context);
    // The item that the layout names, with its rewards; false where nobody knows it.
    bool FindProduct();
    // On the button, where there is one.
    void ShowPrice();
    void InitializeProductRewards();
    // The purchase has ended.
    virtual void onComplete(bool success);
    // Reports a tap on it.
    void DispatchClick() const;
    // Its input opens again also where the purchase ends without an answer.
    void BeginPurchase();
    // The picture of a key when it has been loaded; at once the other one where there is none.
    void ShowSprite(const Ref<Image> &image, const std::string &key, Sprite *otherwise) const;
    // Where the text is a colour.
    static void ShowColor(const Ref<Image> &image, const std::string &text);
    std::string LayoutText(std::string (StoreProductLayout::*text)() const) const {
        return LayoutData() ? (LayoutData()->*text)() : std::string();
    }

    Ref<SceneObject> contentRoot;
    Ref<Image> backgroundImage;
    // Both may be none.
    Ref<Tarrowby::ScalingBuyButton> scalingBuyButton;
    Ref<RewardItem> mainReward;
    // Without it, the tile knows only what is sold for coins.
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
    // Holds the store's input, until it is gone itself.
    void OnButton() override;
    void PurchaseRewards() override {}

    static void Describe(TypeDescription<MoreButton> type);

protected:
    void Unregister() override;
};

// The heading of a section.
class SectionHeader final : public Norvex::CoreBehaviour {
public:
    // An empty key leaves the text that is there.
    void SetText(std::string_view textKey) const;

    static void Describe(TypeDescription<SectionHeader> type);

private:
    Ref<Label> text;
};

}
