/*
 * Ties a power to a companion: the supply is usable while the companion is selected, and has a
 * balance of 1 while it is unlocked. Both answers are read from the pet manager's modules on each
 * call, so no copy of that state has to be kept up to date here.
 */
#include "Game/Pets/AvatarSupply.h"

#include "Game/Pets/IPetAvatarManager.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

bool AvatarSupply::IsUsable() const {
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    const auto *selection = pets ? pets->GetModule<SelectionModule>() : nullptr;
    return selection && avatar && selection->HasSelected(*avatar);
}

int32_t AvatarSupply::Balance() const {
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    const auto *unlocked = pets ? pets->GetModule<UnlockModule>() : nullptr;
    return unlocked && unlocked->HasAvatar(avatar.Get()) ? 1 : 0;
}

// The dynamic_cast gives null for a supply of another type as well as for a missing supply, so
// both cases return null.
AvatarDefinition *AvatarSupply::AvatarOf(const BoardPowers::IActionablePower &power) {
    const auto *supply = dynamic_cast<const AvatarSupply *>(power.Supply());
    return supply ? supply->Avatar() : nullptr;
}

std::unique_ptr<BoardPowers::ISupply> AvatarSupplyDefinition::CreateSupply() const {
    return std::make_unique<AvatarSupply>(avatar, powerDefinition);
}

void AvatarSupplyDefinition::Describe(TypeDescription<AvatarSupplyDefinition> type) {
    type.Base<SupplyDefinition>().Fields<&AvatarSupplyDefinition::avatar>();
}
DESCRIBED_TYPE(AvatarSupplyDefinition, "Tarrowby.AvatarSupplyDefinition")

}
