/*
 * Lists for the popup configurations which members their type descriptions expose besides those of
 * the base, registers the types by name, and copies the event identifier of costume rewards.
 */
#include "Game/Pets/PetPopupConfigs.h"

#include "Game/Pets/PetDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The parameter has the base type, so the cast finds out whether other has an ID at all. If it
// doesn't, only the shared part is copied and this ID stays as it was.
void PetsCostumeRewardPopupConfig::CopyFrom(const UnifiedRewardPopupConfig &other) {
    UnifiedRewardPopupConfig::CopyFrom(other);
    if (const auto costume = dynamic_cast<const PetsCostumeRewardPopupConfig *>(&other))
        ID = costume->ID;
}

void PetClaimPopupConfig::Describe(TypeDescription<PetClaimPopupConfig> type) {
    type.Base<PopupConfig>().Fields<&PetClaimPopupConfig::AvatarDefinition>();
}
void PetMapFtuePopupConfig::Describe(TypeDescription<PetMapFtuePopupConfig> type) {
    type.Base<PopupConfig>().Fields<&PetMapFtuePopupConfig::AvatarDefinition>();
}
void PetRechargePopupConfig::Describe(TypeDescription<PetRechargePopupConfig> type) {
    type.Base<PopupConfig>().Fields<&PetRechargePopupConfig::Avatar, &PetRechargePopupConfig::PurchaseItem>();
}
// CustomizationScreenData is not described, so only the flag can be reached through the
// description.
void PetCollectionPopupConfig::Describe(TypeDescription<PetCollectionPopupConfig> type) {
    type.Base<PopupConfig>().Fields<&PetCollectionPopupConfig::OpenCustomizationScreen>();
}
// WearableDefinition and CategorySprites are left out here and are reachable from C++ only.
void PetCostumeNotEnoughTicketsPopupConfig::Describe(TypeDescription<PetCostumeNotEnoughTicketsPopupConfig> type) {
    type.Base<PopupConfig>();
}
void PetsCostumeRewardPopupConfig::Describe(TypeDescription<PetsCostumeRewardPopupConfig> type) {
    type.Base<UnifiedRewardPopupConfig>().State<&PetsCostumeRewardPopupConfig::ID>("ID");
}
// The names are plain strings, so renaming a struct does not change the name it is registered
// under.
DESCRIBED_TYPE(PetClaimPopupConfig, "Tarrowby.PetClaimPopupConfig")
DESCRIBED_TYPE(PetMapFtuePopupConfig, "Tarrowby.PetMapFtuePopupConfig")
DESCRIBED_TYPE(PetRechargePopupConfig, "Tarrowby.PetRechargePopupConfig")
DESCRIBED_TYPE(PetCollectionPopupConfig, "Tarrowby.PetCollectionPopupConfig")
DESCRIBED_TYPE(PetCostumeNotEnoughTicketsPopupConfig, "Tarrowby.PetCostumeNotEnoughTicketsPopupConfig")
DESCRIBED_TYPE(PetsCostumeRewardPopupConfig, "Tarrowby.PetsCostumeRewardPopupConfig")
DESCRIBED_TYPE(ScriptablePetsCostumeRewardPopupConfig, "Tarrowby.ScriptablePetsCostumeRewardPopupConfig")

}
