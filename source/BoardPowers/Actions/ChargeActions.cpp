/*
 * Lets a power's action lists change, await and test its charge and supply through the power's
 * modules. Most actions make one module call and complete within Start; waiting for a reminder or
 * a purchase lasts until a callback. A purchase runs from Start to the derived class's
 * PerformPurchase, and comes back through OnPurchaseSuccess, which recharges the power and
 * completes. The supply test only supplies the condition; ConditionalAction picks and runs the
 * branch.
 */
#include "BoardPowers/Actions/ChargeActions.h"

#include "BoardPowers/Modules/ChargedReminderModule.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/SupplyModule.h"
#include "BoardPowers/PowerEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace BoardPowers {

void ResetChargeAction::Start() {
    if (auto *charging = GetPowerModule<ChargingModule>())
        charging->Reset(true);
    Complete();
}

void SetChargeValueAction::Start() {
    if (auto *charging = GetPowerModule<ChargingModule>())
        charging->Set(definition.chargePercent, true);
    Complete();
}

void ChargeWaitReminderAction::Start() {
    auto *reminder = TryGetPowerModule<ChargedReminderModule>();
    if (!reminder)
        return Complete();
    // Subscribed before TryShowReminder, so that a reminder raised during that call isn't missed.
    reminder->OnShowReminder.Add(Delegate(this, &ChargeWaitReminderAction::OnShowReminder));
    reminder->TryShowReminder(true);
}

void ChargeWaitReminderAction::Stop() {
    // Takes back the subscription made in Start; otherwise later reminders would still reach this
    // action after its wait is over.
    if (auto *reminder = TryGetPowerModule<ChargedReminderModule>())
        reminder->OnShowReminder.Remove(Delegate(this, &ChargeWaitReminderAction::OnShowReminder));
}

void ResetChargeReminderAction::Start() {
    if (auto *reminder = TryGetPowerModule<ChargedReminderModule>())
        reminder->Reset(true);
    Complete();
}

// Returns a reference so that callers can switch it by assignment. The constinit holder needs no
// run-time initialisation, so it can be used at any point of start-up; the flag itself starts as
// false.
bool &PurchaseRechargeAction::BYPASS_PURCHASE() {
    static constinit ProcessWide<bool> isBypassed([] { return std::make_unique<bool>(false); });
    return isBypassed.Get();
}

void PurchaseRechargeAction::Start() {
    auto *charging = TryGetPowerModule<ChargingModule>();
    // A full power is never offered for sale, since the player would pay and gain nothing.
    if (!item || !charging || charging->IsFull())
        return Complete();
    // Doesn't complete here: the derived class has to end the action, by OnPurchaseSuccess or,
    // when the purchase is refused, by Complete.
    if (!BYPASS_PURCHASE())
        return PerformPurchase(*charging);
    // Recharges by 1 whatever progress says, and neither sends the purchase event nor touches the
    // reminder.
    charging->Recharge(1);
    Complete();
}

void PurchaseRechargeAction::OnPurchaseSuccess() {
    // Looked up again rather than kept from Start, because a purchase can take a while.
    auto *charging = GetPowerModule<ChargingModule>();
    const bool isCharged = charging && charging->Recharge(progress);
    if (auto *reminder = isCharged ? GetPowerModule<ChargedReminderModule>() : nullptr) {
        if (const auto events = Norvex::Services::Event())
            events->Dispatch<PurchaseRechargeSuccess>();
        reminder->ConsumeReminder();
    }
    // Also reached when Recharge returns false, so the power isn't left waiting after the
    // purchase.
    Complete();
}

bool HasSupplyCountAction::EvaluateCondition() {
    const auto *supply = GetPowerModule<SupplyModule>();
    // A missing module counts as false and leads to onFalse. With a count of 3, a balance of 3
    // passes and 2 doesn't.
    return supply && supply->Balance() >= definition.count;
}

void ConsumeSupplyAction::Start() {
    // The balance isn't compared here; HasSupplyCountAction is the test to put in front.
    if (auto *supply = GetPowerModule<SupplyModule>())
        supply->Consume(definition.count);
    Complete();
}

void RequestResupplyAction::Start() {
    if (auto *supply = GetPowerModule<SupplyModule>())
        supply->RequestResupply();
    // Only the request is made; the action doesn't wait for the supply to arrive.
    Complete();
}

DESCRIBED_TYPE(PlainPowerActionDefinition<ResetChargeAction>, "BoardPowers.ResetChargeActionDefinition")

std::unique_ptr<IPowerAction> SetChargeValueActionDefinition::CreatePowerAction() const {
    return std::make_unique<SetChargeValueAction>(*this);
}
void SetChargeValueActionDefinition::Describe(TypeDescription<SetChargeValueActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&SetChargeValueActionDefinition::chargePercent>();
}
DESCRIBED_TYPE(SetChargeValueActionDefinition, "BoardPowers.SetChargeValueActionDefinition")

DESCRIBED_TYPE(PlainPowerActionDefinition<ChargeWaitReminderAction>, "BoardPowers.ChargeWaitReminderActionDefinition")
DESCRIBED_TYPE(PlainPowerActionDefinition<ResetChargeReminderAction>, "BoardPowers.ResetChargeReminderActionDefinition")

void PurchaseRechargeActionDefinition::Describe(TypeDescription<PurchaseRechargeActionDefinition> type) {
    // There is no creation or registration here because PurchaseRechargeAction is abstract; a
    // definition for a concrete purchase has to bring both.
    type.Base<PowerActionDefinition>()
        .Fields<&PurchaseRechargeActionDefinition::purchaseItem, &PurchaseRechargeActionDefinition::progress>();
}

std::unique_ptr<IPowerAction> HasSupplyCountActionDefinition::CreatePowerAction() const {
    return std::make_unique<HasSupplyCountAction>(*this);
}
void HasSupplyCountActionDefinition::Describe(TypeDescription<HasSupplyCountActionDefinition> type) {
    // Naming ConditionalActionDefinition as the base keeps onTrue and onFalse in the description
    // beside count.
    type.Base<ConditionalActionDefinition>().Fields<&HasSupplyCountActionDefinition::count>();
}
DESCRIBED_TYPE(HasSupplyCountActionDefinition, "BoardPowers.HasSupplyCountActionDefinition")

std::unique_ptr<IPowerAction> ConsumeSupplyActionDefinition::CreatePowerAction() const {
    return std::make_unique<ConsumeSupplyAction>(*this);
}
void ConsumeSupplyActionDefinition::Describe(TypeDescription<ConsumeSupplyActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&ConsumeSupplyActionDefinition::count>();
}
DESCRIBED_TYPE(ConsumeSupplyActionDefinition, "BoardPowers.ConsumeSupplyActionDefinition")

DESCRIBED_TYPE(PlainPowerActionDefinition<RequestResupplyAction>, "BoardPowers.RequestResupplyActionDefinition")

}
