#pragma once

#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Store/StoreItem.h"

// The configurations with which the popups about pets are opened. Pets and clothes are passed as assets.
namespace Tarrowby {

class PetDefinition;
// The pictures of one kind of clothes.
struct CategorySprites;

struct PetClaimPopupConfig : PlainPopupConfig<CanvasViewType::PET_CLAIM> {
    explicit PetClaimPopupConfig(Ref<PetDefinition> avatarDefinition = {}) : AvatarDefinition(avatarDefinition) {}
    static void Describe(TypeDescription<PetClaimPopupConfig> type);

    Ref<PetDefinition> AvatarDefinition;
};

// For the popup in which the new pet shows itself on the map.
struct PetMapFtuePopupConfig : PlainPopupConfig<CanvasViewType::PET_MAP_FTUE> {
    explicit PetMapFtuePopupConfig(Ref<DataAsset> avatarDefinition = {}) : AvatarDefinition(avatarDefinition) {
        useOverlay = false;
    }
    static void Describe(TypeDescription<PetMapFtuePopupConfig> type);

    Ref<DataAsset> AvatarDefinition;
};

// Offers to charge the pet again.
struct PetRechargePopupConfig : PlainPopupConfig<CanvasViewType::PET_RECHARGE_POPUP> {
    explicit PetRechargePopupConfig(Ref<DataAsset> avatar = {}, Ref<Norvex::ScriptablePurchasableItem> item = {})
        : Avatar(avatar), PurchaseItem(item) {}
    static void Describe(TypeDescription<PetRechargePopupConfig> type);

    Ref<DataAsset> Avatar;
    Ref<Norvex::ScriptablePurchasableItem> PurchaseItem;
};

// The screen with all pets and what they can wear.
struct PetCollectionPopupConfig : PlainPopupConfig<CanvasViewType::PET_COLLECTION> {
    // What the popup shows first if it opens with the clothes.
    struct CustomizationScreen {
        Ref<DataAsset> Collection;
        Ref<DataAsset> Category;
        std::vector<Ref<DataAsset>> Wearables;
    };

    PetCollectionPopupConfig() {
        useOverlay = false;
        useSnapshotBackground = true;
        isFullScreen = true;
    }
    static void Describe(TypeDescription<PetCollectionPopupConfig> type);

    bool OpenCustomizationScreen = false;
    CustomizationScreen CustomizationScreenData;
};

struct PetCostumeNotEnoughTicketsPopupConfig : PlainPopupConfig<CanvasViewType::PET_COSTUMES_NOT_ENOUGH_TICKETS> {
    static void Describe(TypeDescription<PetCostumeNotEnoughTicketsPopupConfig> type);

    Ref<DataAsset> WearableDefinition;
    std::shared_ptr<const Tarrowby::CategorySprites> CategorySprites;
};

// Shows the clothes that an event has brought.
struct PetsCostumeRewardPopupConfig : Norvex::UnifiedRewardPopupConfig {
    PetsCostumeRewardPopupConfig() { type = CanvasViewType::PET_COSTUME_REWARD_POPUP; }
    void CopyFrom(const UnifiedRewardPopupConfig &other) override;
    static void Describe(TypeDescription<PetsCostumeRewardPopupConfig> type);

    // The identifier of the event.
    std::string ID;
};
using ScriptablePetsCostumeRewardPopupConfig = ScriptablePopupConfig<PetsCostumeRewardPopupConfig>;

}
