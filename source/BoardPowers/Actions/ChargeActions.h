#pragma once

#include "BoardPowers/Actions/ActionLists.h"

#include "Engine/Store/StoreItem.h"

// Actions for a power's charge and supply. If the power doesn't have the module for it, they do nothing and complete.
namespace BoardPowers {

class ChargingModule;

class ResetChargeAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

struct SetChargeValueActionDefinition final : PowerActionDefinition {
    // From 0 to 1, which is full.
    float chargePercent = 0;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SetChargeValueActionDefinition> type);
};
class SetChargeValueAction final : public PowerActionOf<SetChargeValueActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Waits until the player should be reminded of the charged power.
class ChargeWaitReminderAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnShowReminder() { Complete(); }
};

// Starts the waiting time for the reminder again.
class ResetChargeReminderAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

// The base of actions that sell the player a full charge, and wait until it is bought or refused. Each game sells it in
// its own way.
struct PurchaseRechargeActionDefinition : PowerActionDefinition {
    Ref<Norvex::ScriptablePurchasableItem> purchaseItem;
    float progress = 1;
    static void Describe(TypeDescription<PurchaseRechargeActionDefinition> type);
};
class PurchaseRechargeAction : public PowerAction {
public:
    explicit PurchaseRechargeAction(const PurchaseRechargeActionDefinition &definition)
        : PowerAction(definition), item(definition.purchaseItem), progress(definition.progress) {}

    // If true, the power is charged at once without a purchase. For automatic tests.
    static bool &BYPASS_PURCHASE();

protected:
    void Start() override;
    virtual void PerformPurchase(ChargingModule &charge) = 0;
    void OnPurchaseSuccess();

    const Ref<Norvex::ScriptablePurchasableItem> item;
    const float progress;
};

struct HasSupplyCountActionDefinition final : ConditionalActionDefinition {
    int32_t count = 0;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<HasSupplyCountActionDefinition> type);
};
class HasSupplyCountAction final : public PowerActionOf<HasSupplyCountActionDefinition, ConditionalAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    bool EvaluateCondition() override;
};

struct ConsumeSupplyActionDefinition final : PowerActionDefinition {
    int32_t count = 1;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ConsumeSupplyActionDefinition> type);
};
class ConsumeSupplyAction final : public PowerActionOf<ConsumeSupplyActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

class RequestResupplyAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

}
