#pragma once

#include "Game/Pets/Costumes/IPetShop.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

// Shows bought clothes, and takes the player to where the pets try them on.
class PetShop final : public IPetShop {
public:
    class WearablePurchaseSource final : public Norvex::IRewardSource {
    public:
        std::optional<std::string> Id() const override { return "WearablePurchaseSource"; }
        std::optional<std::string> DisplayName() const override { return "WearablePurchaseSource"; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::PURCHASE); }
    };

    std::string CollectionOf(std::string_view wearableId) const override;
    void ShowNewWearables(Norvex::IRewardSource &source, const std::string &collectionId) override;
    void GrantPurchase(const Norvex::RewardModels &rewards, Norvex::IRewardSource &source) override;
    void ShowPurchasedWearables() override;
    void ForgetPurchasedWearables() override;

    // Opens the pets' wardrobe on these clothes. The collection and its category may be null.
    static void OpenWardrobe(Ref<DataAsset> collection, Ref<DataAsset> category, std::vector<Ref<DataAsset>> wearables);

    static void Describe(TypeDescription<PetShop> type);

private:
    static void OpenCollection(const std::string &collectionId);

    WearablePurchaseSource purchased;
    // The collection that was bought last.
    std::string purchasedCollection;
};

}
