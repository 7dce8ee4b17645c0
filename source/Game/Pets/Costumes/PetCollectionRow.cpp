#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Pets/Costumes/PetProducts.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Store/Screen/BundleRows.h"
#include "Game/Store/StoreContent.h"

#include "Foundation/Describe.h"

// How the store sells clothes for the pets.
namespace Tarrowby {

// A bundle of which the clothes can be seen. A purchase shows them again, and then leads into the wardrobe.
class PetCollectionStoreScrollObject final : public BundleLargeStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override {
        BundleLargeStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
        for (const Norvex::RewardModel &reward : GetDisplayRewards()) {
            const WearableCollectionDefinition *collection = CostumeLookup::CollectionOf(CostumeLookup::IdIn(reward));
            if (!collection)
                continue;
            collectionSprite.Load(collectionImage.Get(), collection->uiFullCollectionSprite);
            wearableRow.Show(wearableImages, *collection);
        }
    }
    std::shared_ptr<IPurchaseContextWithItem> GetPurchaseContext() override {
        const auto context = std::make_shared<AvatarWearablePurchaseContext>();
        FillIn(*context);
        context->source = AvatarWearablePurchaseContext::Source::STORE;
        return context;
    }

    static void Describe(TypeDescription<PetCollectionStoreScrollObject> type) {
        using Self = PetCollectionStoreScrollObject;
        type.Base<BundleLargeStoreScrollObject>().Fields<&Self::collectionImage, &Self::wearableImages>();
    }

private:
    Ref<Image> collectionImage;
    std::vector<Ref<Image>> wearableImages;

    LatestSprite collectionSprite;
    WearableRow wearableRow;
};
DESCRIBED_TYPE(PetCollectionStoreScrollObject, "Tarrowby.PetCollectionStoreScrollObject")

// The player has a pet, and lacks some of the clothes that the product brings.
class MissingCostumesValidator final : public AbstractStoreProductValidator {
public:
    bool IsDataValid(const ProductContentContext *const &context) override {
        const auto isMissing = [](const Norvex::RewardModel &reward) {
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

// The running sale offers this product to a player with a pet.
class CostumeSaleValidator final : public Norvex::AssetValidator {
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
