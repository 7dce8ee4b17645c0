#pragma once

#include "Game/Pets/Costumes/CostumeSales.h"
#include "Game/Store/Products/ProductBundles.h"
#include "Game/UI/Sprites/ImageExtensions.h"

// Tiles that sell clothes for the pets.
namespace Tarrowby {

class WearableCollectionDefinition;

// Fills a row of pictures with the pieces of a collection, as far as there are places.
class WearableRow {
public:
    void Show(const std::vector<Ref<Image>> &images, const WearableCollectionDefinition &collection);

private:
    std::vector<std::shared_ptr<LatestSprite>> loads;
};

// A whole collection, for as long as the sale runs that offers it. Without a sale there is no collection to be seen.
class ProductPetCollection final : public StoreProduct {
public:
    static constexpr std::string_view MOST_POPULAR = "most_popular";

    bool IsPopular() const { return isPopular; }
    bool OnSale() const { return onSale; }
    // May be none.
    WearableCollectionDefinition *Collection() const { return collection.Get(); }

    void Setup(const ProductContentContext &context) override;
    void Bind() override;
    void Unbind() override;
    void PurchaseRewards() override;

    static void Describe(TypeDescription<ProductPetCollection> type);

private:
    void OnStoreProductLayoutValueSet(const StoreProductLayoutPtr &layout,
                                      const Norvex::ITimeboxService::Timebox &saleEvent);
    void ShowCollection();
    void UpdateTimerOnSecond() const;
    void StopTimer();

    // May be none.
    Ref<Label> eventTimer;
    Ref<Label> titleText;
    Ref<Image> productImage;
    std::vector<Ref<Image>> wearableImages;
    CostumePurchase::Source source = CostumePurchase::Source::STORE;
    // From here on all may be none.
    Ref<SceneObject> saleBanner;
    Ref<Label> saleValue;
    Ref<SceneObject> popularBanner;

    bool isPopular = false;
    bool onSale = false;
    bool isBound = false;
    std::optional<Norvex::RewardModel> collectionRewardModel;
    Ref<WearableCollectionDefinition> collection;
    Norvex::ITimeboxService::Timebox timebox;
    LatestSprite productSprite;
    WearableRow wearableRow;
    CostumePurchase purchase;
};

// Coins with a collection and other things, for as long as the sale runs that offers it.
class ProductBundlePetCollection final : public ProductBundleLargeTimed {
public:
    WearableCollectionDefinition *Collection() const { return collection.Get(); }

    void Setup(const ProductContentContext &context) override;
    void Bind() override;
    void Unbind() override;
    void BindProductSprite() override;
    void BindTitleText() override;
    void PurchaseRewards() override;

    static void Describe(TypeDescription<ProductBundlePetCollection> type);

protected:
    void UpdateTimerOnSecond() override;

private:
    void OnStoreProductLayoutValueSet(const StoreProductLayoutPtr &layout,
                                      const Norvex::ITimeboxService::Timebox &saleEvent);
    void SetupRewards();
    void ShowCollection();

    std::vector<Ref<RewardItem>> rewardItems;
    CostumePurchase::Source source = CostumePurchase::Source::STORE;
    // May be none.
    Ref<Label> costumeText;
    std::vector<Ref<Image>> wearableImages;

    bool isBound = false;
    std::optional<Norvex::RewardModel> petRewardModel;
    Ref<WearableCollectionDefinition> collection;
    Norvex::ITimeboxService::Timebox timebox;
    LatestSprite productSprite;
    WearableRow wearableRow;
    CostumePurchase purchase;
};

// The first reward is what the tile's own picture shows. The second one stands out, and the others follow.
class ProductBundlePetShop final : public StoreProduct {
public:
    void Setup(const ProductContentContext &context) override;

    static void Describe(TypeDescription<ProductBundlePetShop> type);

private:
    std::vector<Ref<RewardItem>> rewardItems;
};

// A button with a price that buys by itself.
class PetProductPurchaseButton final : public StoreProductPurchaseButton {
public:
    void PurchaseRewards() override;

    static void Describe(TypeDescription<PetProductPurchaseButton> type);

private:
    CostumePurchase::Source source = CostumePurchase::Source::STORE;
    CostumePurchase purchase;
};

}
