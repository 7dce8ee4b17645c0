#include "Game/Pets/AvatarSupply.h"

#include "Game/Pets/IAvatarManager.h"
#include "Game/Pets/IPetAvatarManager.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

void AvatarDefinition::Describe(TypeDescription<AvatarDefinition> type) {
    type.Base<DataId>()
        .Field<&AvatarDefinition::AvatarName>("AvatarName")
        .Field<&AvatarDefinition::uiThumbNail>("uiThumbNail")
        .Field<&AvatarDefinition::storageId>("storageId");
}
DESCRIBED_TYPE(AvatarDefinition, "Tarrowby.AvatarDefinition")

bool AvatarSupply::IsUsable() const {
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    const IAvatarSelectionModule *selection = pets ? pets->PetSelectionModule() : nullptr;
    return selection && std::ranges::any_of(selection->Selected(), [&](const Ref<DataAsset> &selected) {
               return selected->Name() == avatar->Name();
           });
}

int32_t AvatarSupply::Balance() const {
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    const IPetUnlockModule *unlocked = pets ? pets->PetUnlockModule() : nullptr;
    return unlocked && unlocked->HasAvatar(*avatar) ? 1 : 0;
}

AvatarDefinition *AvatarSupply::AvatarOf(const BoardPowers::IActionablePower &power) {
    const auto *supply = dynamic_cast<const AvatarSupply *>(power.Supply());
    return supply ? supply->Avatar() : nullptr;
}

std::unique_ptr<BoardPowers::ISupply> AvatarSupplyDefinition::CreateSupply() const {
    return std::make_unique<AvatarSupply>(avatar, powerDefinition);
}

void AvatarSupplyDefinition::Describe(TypeDescription<AvatarSupplyDefinition> type) {
    type.Base<SupplyDefinition>().Field<&AvatarSupplyDefinition::avatar>("avatar");
}
DESCRIBED_TYPE(AvatarSupplyDefinition, "Tarrowby.AvatarSupplyDefinition")

}
