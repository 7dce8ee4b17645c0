/*
 * Grants bought rewards, remembers which collection the clothes belong to, and leads from the
 * reward popup to the wardrobe. GrantPurchase books clothes under the shop's own source, apart
 * from the other rewards. ShowPurchasedWearables then shows what is waiting under that source,
 * while ForgetPurchasedWearables removes it. When the reward popup is done, the wardrobe opens on
 * the remembered collection.
 */
#include "Game/Pets/Costumes/PetShop.h"

#include "Game/Events/WorldEvents.h"
#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Gives an empty string when the wardrobe, the piece or its collection can't be found.
std::string PetShop::CollectionOf(std::string_view wearableId) const {
    const WardrobeModule *wardrobe = WardrobeModule::Find();
    const WearableDefinition *wearable = wardrobe ? wardrobe->GetWearable(wearableId) : nullptr;
    const DataId *collection = wearable ? wardrobe->GetCollectionFromWearable(*wearable) : nullptr;
    return collection ? collection->Name() : "";
}

void PetShop::ShowNewWearables(IRewardSource &source, const std::string &collectionId) {
    const auto popup = std::make_shared<PetsCostumeRewardPopupConfig>();
    popup->ID = "WearablePurchaseSource";
    RewardShowOptions options;
    options.configOverride = popup;
    // The callback holds its own copy of the id, because it may run after the caller's string has
    // changed.
    options.onComplete = [collectionId] { OpenCollection(collectionId); };
    options.title = popup->ID;
    ServiceRef<IRewardFlowManager>()->ShowPopup({&source}, std::move(options));
}

void PetShop::GrantPurchase(const RewardModels &rewards, IRewardSource &source) {
    // Rewards are applied one by one because their sources can differ. From coins and a
    // collection, the coins go to the caller's source and the collection to the shop's own, so
    // only the collection turns up in ShowPurchasedWearables.
    for (const RewardModel &reward : rewards) {
        const bool isCollection = reward.Key == "AvatarWearableCollection";
        const bool isWearable = isCollection || reward.Key == "AvatarWearable";
        IRewardSource &giver = isWearable ? static_cast<IRewardSource &>(purchased) : source;
        ServiceRef<IRewardService>()->ApplyAll({reward}, &giver);
        if (const Value *id = isWearable ? reward.FindData("id") : nullptr) {
            const auto name = Convert<std::string>(*id);
            // The last piece with an id wins. A reward without an id leaves the earlier collection
            // in place.
            purchasedCollection = isCollection ? name : CollectionOf(name);
        }
    }
}

void PetShop::ShowPurchasedWearables() {
    if (ServiceRef<IRewardFlowManager>()->HasRewards({&purchased}))
        ShowNewWearables(purchased, purchasedCollection);
}

void PetShop::ForgetPurchasedWearables() { ServiceRef<IRewardFlowManager>()->RemoveRewards(purchased); }

void PetShop::OpenCollection(const std::string &collectionId) {
    LoadingEvent loading;
    loading.LoadingEventName = "MapScene";
    Services::Event()->Dispatch(loading);

    const WardrobeModule *wardrobe = WardrobeModule::Find();
    WearableCollectionDefinition *collection = wardrobe ? wardrobe->GetCollection(collectionId) : nullptr;
    // An unknown collection still opens the wardrobe, just with nothing chosen.
    if (collection)
        OpenWardrobe(collection, wardrobe->GetCategoryFromCollection(*collection),
                     {collection->wearables.begin(), collection->wearables.end()});
    else
        OpenWardrobe({}, {}, {});
}

void PetShop::OpenWardrobe(Ref<DataAsset> collection, Ref<DataAsset> category, std::vector<Ref<DataAsset>> wearables) {
    const auto popup = std::make_shared<PetCollectionPopupConfig>();
    popup->OpenCustomizationScreen = true;
    popup->CustomizationScreenData = {collection, category, std::move(wearables)};
    Services::Popup()->DisplayImmediate(popup);
}

void PetShop::Describe(TypeDescription<PetShop> type) { type.Interface<IPetShop>().Constructor<>(); }
DESCRIBED_TYPE(PetShop, "Tarrowby.PetShop")

}
