/*
 * Decides whether the reminder of a charged pet may show, and runs the purchase of a charge
 * through a popup. PerformPurchase starts the popup and returns, and the action stays active until
 * a callback ends it. A purchase leads to OnPurchaseSuccess, while closing, skipping or a failed
 * display leads to Complete.
 */
#include "Game/Powers/PetPowerActions.h"

#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/PetsConfig.h"
#include "Game/Player/Avatars/AvatarStorages.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

bool PetChargedReminderModuleCustomCheck::CanShow() const {
    const auto configuration = Services::Config();
    const auto *pets = configuration ? configuration->Get<PetsConfig>() : nullptr;
    // Without a configuration the reminder is allowed.
    return !pets || pets->EnableChargeReminder;
}

static bool IsUnlockLevel(const AvatarDefinition &pet) {
    const ServiceRef<User> user;
    const auto storage = user ? user->GetModule<AvatarUnlockStorage>() : nullptr;
    // True until the player has unlocked a level beyond the pet's. For a pet of level 12 it holds
    // while the unlocked level is 12, and no longer at 13. Without a user or storage it is false,
    // so the offer isn't held back.
    return storage && storage->GetAvatarUnlockLevel(pet) >= user->UnlockedLevel();
}

void PetPurchaseRechargeAction::PerformPurchase(BoardPowers::ChargingModule &) {
    auto *pet = dynamic_cast<PetDefinition *>(AvatarSupply::AvatarOf(Power()));
    const ServiceRef<Norvex::IPopupService> popups;
    // Completing at once keeps the action from waiting for a popup that won't come. If the power
    // has no pet, the level check is skipped and the popup gets a null pet.
    if (!popups || (definition.cannotRunOnUnlockLevel && pet && IsUnlockLevel(*pet)))
        return Complete();
    const auto config = std::make_shared<PetRechargePopupConfig>(pet, item);
    // The popup also closes after a purchase, and by then this action may have been started again. So its callbacks do
    // nothing after a new start.
    const auto whileThisRuns = [this](void (PetPurchaseRechargeAction::*then)()) {
        // The activation number is stored now and compared when the callback runs. A popup opened
        // in activation 3 that closes during activation 4 therefore doesn't end the newer run.
        return Action(this, [this, then, current = Activation()] {
            if (IsActive() && Activation() == current)
                (this->*then)();
        });
    };
    config->affirmativeActions = {whileThisRuns(&PetPurchaseRechargeAction::OnPurchaseSuccess)};
    config->closeActions = {whileThisRuns(&PetPurchaseRechargeAction::Complete)};
    // The watch begins before the popup is requested, so that it is ready even if the popup is
    // shown or skipped immediately.
    popupWatch.Begin(config, Norvex::PopupWatch::Callback(this, [this](bool wasShown) {
                         if (!wasShown)
                             Complete();
                     }));
    // A refused request ends the action here, since no popup is left to do so.
    if (!popups->DisplayImmediate(config))
        Complete();
}

void PetChargedReminderModuleCustomCheck::Describe(TypeDescription<PetChargedReminderModuleCustomCheck> type) {
    type.Base<ChargedReminderModuleCustomCheck>();
}
DESCRIBED_TYPE(PetChargedReminderModuleCustomCheck, "Tarrowby.PetChargedReminderModuleCustomCheck")

std::unique_ptr<BoardPowers::IPowerAction> PetPurchaseRechargeActionDefinition::CreatePowerAction() const {
    return std::make_unique<PetPurchaseRechargeAction>(*this);
}
void PetPurchaseRechargeActionDefinition::Describe(TypeDescription<PetPurchaseRechargeActionDefinition> type) {
    type.Base<PurchaseRechargeActionDefinition>()
        .Fields<&PetPurchaseRechargeActionDefinition::cannotRunOnUnlockLevel>();
}
DESCRIBED_TYPE(PetPurchaseRechargeActionDefinition, "Tarrowby.PetPurchaseRechargeActionDefinition")

}
