#pragma once

#include "BoardPowers/Actions/ChargeActions.h"
#include "BoardPowers/Modules/ChargedReminderModule.h"

#include "Engine/UI/Screens/PopupWatch.h"

// Parts of powers that only pets use.
namespace Tarrowby {

// Shows the reminder that a pet is charged, unless the live configuration switches that off.
class PetChargedReminderModuleCustomCheck final
    : public BoardPowers::ChargedReminderModuleDefinition::ChargedReminderModuleCustomCheck {
public:
    bool CanShow() const override;
    static void Describe(TypeDescription<PetChargedReminderModuleCustomCheck> type);
};

// Offers to buy the pet's charge in a popup.
struct PetPurchaseRechargeActionDefinition final : BoardPowers::PurchaseRechargeActionDefinition {
    // If true, nothing is offered in the level in which the player gets the pet.
    bool cannotRunOnUnlockLevel = false;

    std::unique_ptr<BoardPowers::IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<PetPurchaseRechargeActionDefinition> type);
};
class PetPurchaseRechargeAction final
    : public BoardPowers::PowerActionOf<PetPurchaseRechargeActionDefinition, BoardPowers::PurchaseRechargeAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void PerformPurchase(BoardPowers::ChargingModule &charge) override;
    void Stop() override { popupWatch.Cancel(); }

private:
    // Ends the action if the popup is skipped, because a skipped popup calls none of its own actions.
    Norvex::PopupWatch popupWatch;
};

}
