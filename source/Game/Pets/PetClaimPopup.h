#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Popups/RenderedPet.h"
#include "Game/UI/BasePopup.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// A pet comes out of its box, and the player gets it however the popup is closed. The popup's animator has the trigger
// "Claim", which also closes the popup.
class PetClaimPopup final : public BasePopup<PetClaimPopupConfig> {
public:
    Norvex::RenderToSprite *PetRenderer() const { return m_PetRenderer.Get(); }
    Label *PetNameText() const { return m_PetNameText.Get(); }
    AvatarView *PetView() const { return pet.View(); }
    // The highest level that the player may play. He gets the pet that is due at it.
    int32_t UnlockedLevel() const;

    // Claims the pet that is due at the player's level, even if the configuration lets the popup show another one.
    void HandleClaimButtonPressed();
    void Close() override;
    void Display() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PetClaimPopup> type);

protected:
    // Shows the pet that the configuration names, otherwise the one that is due. Without either the popup doesn't open.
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
