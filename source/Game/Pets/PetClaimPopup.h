#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Popups/RenderedPet.h"
#include "Game/UI/BasePopup.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// A pet comes out of its box, and the player takes it in, however he leaves the popup. Its animator has the trigger
// "Claim", and closes the popup.
class PetClaimPopup final : public BasePopup<PetClaimPopupConfig> {
public:
    Norvex::RenderToSprite *PetRenderer() const { return m_PetRenderer.Get(); }
    Label *PetNameText() const { return m_PetNameText.Get(); }
    AvatarView *PetView() const { return pet.View(); }
    // At which a pet is claimed.
    int32_t UnlockedLevel() const;

    // The pet that is due at the player's level, also where another one is shown.
    void HandleClaimButtonPressed();
    void Close() override;
    void Display() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PetClaimPopup> type);

protected:
    // The one that the configuration names, else the one that is due. Without any it doesn't open.
    bool Setup() override;

private:
    void Claim();

    Ref<Norvex::RenderToSprite> m_PetRenderer;
    Ref<Label> m_PetNameText;

    Ref<PetDefinition> shownPet;
    RenderedPet pet;
    bool isClaimed = false;
};

}
