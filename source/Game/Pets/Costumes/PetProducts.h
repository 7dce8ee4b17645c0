#pragma once

#include "Game/Pets/Costumes/CostumeSales.h"
#include "Game/Store/Products/ProductBundles.h"
#include "Game/UI/Sprites/ImageExtensions.h"

// Tiles that sell clothes for the pets.
namespace Tarrowby {

class WearableCollectionDefinition;

// Shows a collection's clothes, one in each picture of a row. Clothes for which there is no picture left are not shown.
class WearableRow {
public:
    void Show(const std::vector<Ref<Image>> &images, const WearableCollectionDefinition &collection);

private:
    std::vector<std::shared_ptr<LatestSprite>> loads;
};

// Sells a whole collection while a sale offers it. Without a sale no collection is shown.
class ProductPetCollection final : public StoreProduct {
public:
    static constexpr std::string_view MOST_POPULAR = "most_popular";

    bool IsPopular() const { return isPopular; }
    bool OnSale() const { return onSale; }
    // Null without a sale, and until the sale's layout has arrived.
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

    // Both labels may be null.
    Ref<Label> eventTimer;
    Ref<Label> titleText;
    Ref<Image> productImage;
    std::vector<Ref<Image>> wearableImages;
    CostumePurchase::Source source = CostumePurchase::Source::STORE;
    // All fields from here on may be null.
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

// Sells coins, a collection and other things while a sale offers them.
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
    // Shows the collection's name. May be null.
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

// A bundle in the pets' shop. The tile's own picture stands for the first reward, the main slot shows the second one,
// and the small slots show the others.
class ProductBundlePetShop final : public StoreProduct {
public:
    void Setup(const ProductContentContext &context) override;

    static void Describe(TypeDescription<ProductBundlePetShop> type);

private:
    std::vector<Ref<RewardItem>> rewardItems;
};

// A button with a price that starts the purchase itself.
class PetProductPurchaseButton final : public StoreProductPurchaseButton {
public:
    void PurchaseRewards() override;

    static void Describe(TypeDescription<PetProductPurchaseButton> type);

private:
    CostumePurchase::Source source = CostumePurchase::Source::STORE;
    CostumePurchase purchase;
};

}
