#pragma once

#include "BoardPowers/Actions/ChargeActions.h"
#include "BoardPowers/Modules/ChargedReminderModule.h"

#include "Engine/UI/Screens/PopupWatch.h"

// What only the powers of pets have.
namespace Tarrowby {

// The live configuration can switch the reminder off.
class PetChargedReminderModuleCustomCheck final
    : public BoardPowers::ChargedReminderModuleDefinition::ChargedReminderModuleCustomCheck {
public:
    bool CanShow() const override;
    static void Describe(TypeDescription<PetChargedReminderModuleCustomCheck> type);
};

// Offers the charge in a popup.
struct PetPurchaseRechargeActionDefinition final : BoardPowers::PurchaseRechargeActionDefinition {
    // The player first gets to know the pet.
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
    // One that is skipped answers nothing.
    Norvex::PopupWatch popupWatch;
};

}
