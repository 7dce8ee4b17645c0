/*
 * Presents a pet and unlocks the one that is due at the player's level. Setup chooses the pet and
 * must succeed before Display, which dereferences it. The claim button and Close both lead to
 * Claim, which acts once per Setup. When the popup has been hidden, the rendered pet is cleared.
 */
#include "Game/Pets/PetClaimPopup.h"

#include "Game/Pets/PetModules.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static PetUnlockModule *FindUnlocksToClaim() {
    const ServiceRef<IPetAvatarManager> pets;
    return pets ? pets->GetModule<PetUnlockModule>() : nullptr;
}

int32_t PetClaimPopup::UnlockedLevel() const { return ServiceRef<User>()->UnlockedLevel(); }

bool PetClaimPopup::Setup() {
    // Reset here, so that a popup object that is set up again can claim again.
    isClaimed = false;
    const PetUnlockModule *unlocks = FindUnlocksToClaim();
    shownPet = Config().AvatarDefinition;
    if (!shownPet && unlocks)
        shownPet = unlocks->PreviewUnlockPet(UnlockedLevel());
    if (shownPet)
        return true;
    Services::GetLogger<PetClaimPopup>().Error("AvatarDefinition is null!");
    return false;
}

void PetClaimPopup::Display() {
    pet.Show(*shownPet, m_PetRenderer.Get());
    m_PetNameText->SetText(Services::Translation()->Translate(shownPet->AvatarName));
    BasePopup::Display();
}

void PetClaimPopup::Claim() {
    PetUnlockModule *unlocks = FindUnlocksToClaim();
    // The flag is set while its old value is tested, so Close after a press of the button doesn't
    // unlock a second time.
    if (!std::exchange(isClaimed, true) && unlocks)
        unlocks->UnlockPet(UnlockedLevel());
}

void PetClaimPopup::Close() {
    Claim();
    BasePopup::Close();
}

void PetClaimPopup::HandleClaimButtonPressed() {
    Claim();
    // The view and the animator may each be missing; the claim has already been made without them.
    if (pet.View())
        pet.View()->SetTrigger("wave");
    if (auto *animator = GetComponent<Animator>())
        animator->SetTrigger("Claim");
}

void PetClaimPopup::OnHideComplete() {
    pet.Clear();
    BasePopup::OnHideComplete();
}

void PetClaimPopup::Describe(TypeDescription<PetClaimPopup> type) {
    type.Base<BasePopup<PetClaimPopupConfig>>()
        .Fields<&PetClaimPopup::m_PetRenderer, &PetClaimPopup::m_PetNameText>()
        .Methods<&PetClaimPopup::HandleClaimButtonPressed>();
}
DESCRIBED_TYPE(PetClaimPopup, "Tarrowby.PetClaimPopup")

}
