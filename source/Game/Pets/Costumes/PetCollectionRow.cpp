#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Pets/Costumes/PetProducts.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Store/IStoreViewController.h"
#include "Game/Store/Screen/BundleRows.h"
#include "Game/Store/StoreContent.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

// How the store sells clothes for the pets.
namespace Tarrowby {

using namespace Norvex;

// The running sale; empty if it doesn't offer this product.
static std::optional<CostumeSale> SaleOf(const StoreProductLayout &layout) {
    const std::optional<CostumeSale> sale = CostumeSale::Running();
    return sale && sale->LayoutId() == layout.productLayoutId ? sale : std::nullopt;
}

// A bundle with clothes. Shows pictures of the clothes, or a list if there are several rewards. After a purchase the
// clothes are shown once more, and then the wardrobe.
class PetCollectionStoreScrollObject final : public BundleLargeStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override {
        BundleLargeStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
        const RewardModels rewards = GetDisplayRewards();
        pieces->SetActive(rewards.size() == 1);
        rewardItemContainers->Host()->SetActive(rewards.size() > 1);
        for (const RewardModel &reward : rewards) {
            const WearableCollectionDefinition *collection = CostumeLookup::CollectionOf(CostumeLookup::IdIn(reward));
            if (!collection)
                continue;
            const auto texts = Services::Translation();
            titleLabel->SetText(texts->Translate(StoreTitleKey(), texts->Translate(collection->nameKey)));
            collectionSprite.Load(collectionImage.Get(), collection->uiFullCollectionSprite);
            wearableRow.Show(wearableImages, *collection);
        }
    }
    void ResetOnGettingPooled() override {
        SecondTicker::Leave({this, &PetCollectionStoreScrollObject::UpdateTimer});
        BundleLargeStoreScrollObject::ResetOnGettingPooled();
    }
    std::shared_ptr<IPurchaseContextWithItem> GetPurchaseContext() override {
        const auto context = std::make_shared<AvatarWearablePurchaseContext>();
        FillIn(*context);
        context->source = AvatarWearablePurchaseContext::Source::STORE;
        return context;
    }

    static void Describe(TypeDescription<PetCollectionStoreScrollObject> type) {
        using Self = PetCollectionStoreScrollObject;
        type.Base<BundleLargeStoreScrollObject>()
            .Fields<&Self::collectionImage, &Self::wearableImages, &Self::pieces>();
    }

private:
    void BindTimer() override {
        const bool ends = SaleOf(Layout()).has_value();
        timerAnimation->Host()->SetActive(ends);
        SecondTicker::Follow({this, &PetCollectionStoreScrollObject::UpdateTimer}, ends);
        if (ends)
            UpdateTimer();
    }
    // Shows the time left. When the sale has ended, the product leaves the store.
    void UpdateTimer() {
        const std::optional<CostumeSale> sale = SaleOf(Layout());
        if (sale)
            return ShowTimeLeft(sale->Timebox()->TimeLeft());
        // The product stays while the player may still be paying.
        if (IsInputBlocked())
            return;
        SecondTicker::Leave({this, &PetCollectionStoreScrollObject::UpdateTimer});
        GetComponentInParent<IStoreViewController>()->RefreshDisplayedStoreItems(false);
    }

    Ref<Image> collectionImage;
    std::vector<Ref<Image>> wearableImages;
    // The row with the wearableImages.
    Ref<SceneObject> pieces;

    LatestSprite collectionSprite;
    WearableRow wearableRow;
};
DESCRIBED_TYPE(PetCollectionStoreScrollObject, "Tarrowby.PetCollectionStoreScrollObject")

// Holds if the player has a pet, and lacks some of the clothes that the product brings.
class MissingCostumesValidator final : public AbstractStoreProductValidator {
public:
    bool IsDataValid(const ProductContentContext *const &context) override {
        const auto isMissing = [](const RewardModel &reward) {
            const WardrobeModule *wardrobe = WardrobeModule::Find();
            const std::string id = CostumeLookup::IdIn(reward);
            if (!wardrobe)
                return false;
            if (reward.Key == AvatarRewards::WEARABLE)
                return wardrobe->GetWearable(id) && !wardrobe->Has(id);
            const WearableCollectionDefinition *collection =
                reward.Key == AvatarRewards::WEARABLE_COLLECTION ? wardrobe->GetCollection(id) : nullptr;
            return collection && !wardrobe->Has(*collection);
        };
        return CostumeLookup::HasAnyPet() && context && context->Item &&
               std::ranges::any_of(context->Item->Rewards, isMissing);
    }

    static void Describe(TypeDescription<MissingCostumesValidator> type) { type.Base<AbstractStoreProductValidator>(); }
};
DESCRIBED_TYPE(MissingCostumesValidator, "Tarrowby.MissingCostumesValidator")

// Products with "onlyInSales" need a running sale.
class CostumeOnSaleValidator final : public AbstractStoreProductValidator {
public:
    bool IsDataValid(const ProductContentContext *const &context) override {
        const StoreProductLayoutPtr layout = context ? context->ProductLayout : nullptr;
        return layout && (layout->Text("onlyInSales").empty() || SaleOf(*layout));
    }

    static void Describe(TypeDescription<CostumeOnSaleValidator> type) { type.Base<AbstractStoreProductValidator>(); }
};
DESCRIBED_TYPE(CostumeOnSaleValidator, "Tarrowby.CostumeOnSaleValidator")

// Holds if the running sale offers this product and the player has a pet.
class CostumeSaleValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const std::optional<CostumeSale> sale = CostumeSale::Running();
        return sale && CostumeLookup::HasAnyPet() && sale->LayoutId() == productLayoutId;
    }

    static void Describe(TypeDescription<CostumeSaleValidator> type) {
        type.Base<AssetValidator>().Fields<&CostumeSaleValidator::productLayoutId>();
    }

private:
    std::string productLayoutId;
};
DESCRIBED_TYPE(CostumeSaleValidator, "Tarrowby.CostumeSaleValidator")

}
