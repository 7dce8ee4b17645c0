#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Popups/RenderedPet.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/UI/BasePopup.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

class AvatarDefinition;

// Sells a full charge for the pet's power in a level. If the player has too few coins, the store opens.
class PetRechargePopup final : public BasePopup<PetRechargePopupConfig>, public IWendalPurchaseContextWithItem {
public:
    void Display() override;
    // Buys the charge; the purchase closes the popup.
    void Affirmative() override;
    void OnHideComplete() override;
    void PetShopButtonHandler();

    std::string ProductId() const override;
    void OnComplete(bool success) override;
    std::string PlacementID() const override { return "pet_recharge_popup"; }
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return {}; }

    static void Describe(TypeDescription<PetRechargePopup> type);

protected:
    bool Setup() override;
    void OnDestroyed() override;

private:
    // Empty for an item that isn't sold for coins.
    std::optional<int32_t> Cost() const;
    void ShowCost();
    void OpenStore(int32_t cost) const;

    Ref<Label> chargeDescriptionText;
    Ref<Label> chargeButtonText;
    Ref<Norvex::RenderToSprite> petRenderer;

    Ref<AvatarDefinition> avatarDefinition;
    Ref<Norvex::ScriptablePurchasableItem> purchaseItem;
    // The avatar for which the text and the picture were last made.
    Ref<AvatarDefinition> currentAvatarDefinition;
    RenderedPet pet;
    std::optional<int32_t> shownCost;
    bool isBuying = false;
    const std::shared_ptr<PetCollectionPopupConfig> petCollectionPopupConfig =
        std::make_shared<PetCollectionPopupConfig>();
};

}
