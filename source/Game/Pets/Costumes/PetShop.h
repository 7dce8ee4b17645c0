#pragma once

#include "Game/Pets/Costumes/IPetShop.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

// Shows bought clothes, and takes the player to where the pets try them on.
class PetShop final : public IPetShop {
public:
    std::string CollectionOf(std::string_view wearableId) const override;
    void ShowNewWearables(Norvex::IRewardSource &source, const std::string &collectionId) override;

    // Opens the pets' wardrobe on these pieces. The collection and its category may be none.
    static void OpenWardrobe(Ref<DataAsset> collection, Ref<DataAsset> category, std::vector<Ref<DataAsset>> wearables);

    static void Describe(TypeDescription<PetShop> type);

private:
    static void OpenCollection(const std::string &collectionId);
};

}
