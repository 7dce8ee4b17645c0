/*
 * Runs one purchase from a popup. Setup takes the pet and the item from the configuration, Display
 * shows the price and the pet, and Affirmative starts the purchase with the popup itself as its
 * context. OnComplete then closes the popup or lets the player try again. The price last shown is
 * kept in shownCost, and a purchase starts only while Cost still returns that value.
 */
#include "Game/Pets/Popups/PetRechargePopup.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/Popups/PetFtuePopups.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Store/IPurchaseService.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

bool PetRechargePopup::Setup() {
    avatarDefinition = dynamic_cast<AvatarDefinition *>(Config().Avatar.Get());
    purchaseItem = Config().PurchaseItem;
    // A successful purchase leaves this set, so it has to be reset before the popup is used again.
    isBuying = false;
    return HasPet(avatarDefinition);
}

std::optional<int32_t> PetRechargePopup::Cost() const {
    const auto *data = purchaseItem ? dynamic_cast<const SoftStoreItem *>(&purchaseItem->Data()) : nullptr;
    if (!data)
        return std::nullopt;
    // Prefers the catalogue's price to the item's own.
    std::shared_ptr<SoftStoreItem> listed;
    const ServiceRef<IStoreItemProvider> items;
    // Without a provider, or if it doesn't list the product, the item's own cost counts. With 900
    // in the catalogue and 1000 in the item, the result is 900.
    return items && items->TryGetItem(data->ProductId, listed) ? listed->Cost : data->Cost;
}

void PetRechargePopup::Display() {
    BasePopup::Display();
    Services::Event()->Dispatch<MatchGame::ExitPlayGameBehaviour>();
    ShowCost();
    // Text and picture are kept between showings, so for the same avatar only the price is
    // refreshed.
    if (avatarDefinition == currentAvatarDefinition)
        return;
    currentAvatarDefinition = avatarDefinition;
    const auto texts = Services::Translation();
    chargeDescriptionText->SetText(texts->Translate("pet_charge_text", texts->Translate(avatarDefinition->AvatarName)));
    // Needed for an avatar that isn't a PetDefinition: Show isn't called for it, and the earlier
    // pet would stay.
    pet.Clear();
    if (const auto *definition = dynamic_cast<PetDefinition *>(avatarDefinition.Get()))
        pet.Show(*definition, petRenderer.Get());
}

void PetRechargePopup::ShowCost() {
    shownCost = Cost();
    chargeButtonText->SetText(
        Services::Translation()->Translate("pet_pay_to_charge_button_text", shownCost ? ToText(*shownCost) : ""));
}

void PetRechargePopup::Affirmative() {
    if (isBuying || !IsOpen() || Hiding())
        return;
    // If 900 was shown and the price is now 1000, this press only puts 1000 on the button, and the
    // next one can buy.
    const std::optional<int32_t> cost = Cost();
    // The configuration may have changed the price since it was shown.
    if (cost != shownCost)
        return ShowCost();
    // An exact amount is enough: at a cost of 900, 900 coins buy and 899 open the store. An item
    // without a price in coins skips this check.
    if (cost && ServiceRef<User>()->GetComponent<WendalInventory>()->coins.Quantity() < *cost)
        return OpenStore(*cost);
    // Set before the call, as OnComplete may already run inside it. Set afterwards, isBuying would
    // block the popup after an immediate failure.
    isBuying = HideRewardFlow = true;
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

void PetRechargePopup::OpenStore(int32_t cost) const {
    const ServiceRef<MatchGame::IInputControllerService> input;
    if (input && input->InputController().InputState() == MatchGame::InputState::RESOLVING)
        return;
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    // The target is the whole cost, not the missing part: with 300 coins and a cost of 900 it is
    // 900.
    request.TargetReward = std::make_shared<RewardModel>("Coins", cost);
    Services::Event()->Dispatch(request);
}

std::string PetRechargePopup::ProductId() const {
    return purchaseItem ? purchaseItem->Data().ProductId : std::string();
}

// Success calls the base method directly, because this class's own Affirmative returns at once
// while isBuying is set.
void PetRechargePopup::OnComplete(bool success) {
    if (success)
        BasePopup::Affirmative();
    else
        isBuying = false;
}

void PetRechargePopup::PetShopButtonHandler() { Services::Popup()->DisplayImmediate(petCollectionPopupConfig); }

void PetRechargePopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    MatchGame::EnterPlayGameBehaviour enter;
    enter.Context = "PetRechargePopup";
    Services::Event()->Dispatch(enter);
}

void PetRechargePopup::OnDestroyed() {
    pet.Clear();
    BasePopup::OnDestroyed();
}

void PetRechargePopup::Describe(TypeDescription<PetRechargePopup> type) {
    type.Base<BasePopup<PetRechargePopupConfig>>()
        .Fields<&PetRechargePopup::chargeDescriptionText, &PetRechargePopup::chargeButtonText,
                &PetRechargePopup::petRenderer>()
        .Methods<&PetRechargePopup::PetShopButtonHandler>();
}
DESCRIBED_TYPE(PetRechargePopup, "Tarrowby.PetRechargePopup")

}
