#pragma once

#include "BoardPowers/Actions/ActionLists.h"

#include "Engine/Store/StoreItem.h"

// Actions about a power's charge and its supply. Where the power lacks the module, they do nothing and complete.
namespace BoardPowers {

class ChargingModule;

class ResetChargeAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

struct SetChargeValueActionDefinition final : PowerActionDefinition {
    // A share: 1 is full.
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

// Waits until it is time to remind the player of the charged power.
class ChargeWaitReminderAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnShowReminder() { Complete(); }
};

// From here on the reminder waits its full time again.
class ResetChargeReminderAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

// Sells the player a full charge, and waits until that is bought or refused. Each game offers it in its own way.
struct PurchaseRechargeActionDefinition : PowerActionDefinition {
    Ref<Norvex::ScriptablePurchasableItem> purchaseItem;
    float progress = 1;
    static void Describe(TypeDescription<PurchaseRechargeActionDefinition> type);
};
class PurchaseRechargeAction : public PowerAction {
public:
    explicit PurchaseRechargeAction(const PurchaseRechargeActionDefinition &definition)
        : PowerAction(definition), item(definition.purchaseItem), progress(definition.progress) {}

    // Nothing is sold, and the charge is filled at once: for programs that play.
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
