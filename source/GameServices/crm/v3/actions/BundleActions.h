#pragma once

#include "GameServices/crm/v3/actions/BaseAction.h"

namespace gs::crm::v3::actions {

// An action that only shows its popup.
class CustomAction : public BaseAction {
public:
    static constexpr std::string_view TYPE = "custom";

    static void Describe(TypeDescription<CustomAction> type);
};

// Stands in for an action of an unknown type. It is never valid.
class MissingAction final : public BaseCustomerRelationshipAction {
public:
    static constexpr std::string_view TYPE = "missing";

    bool HasDisplay() const override { return false; }

    static void Describe(TypeDescription<MissingAction> type);

protected:
    void Setup() override { SetNotValid(); }
    void Display() override {}
    void CloseDisplay() override {}
};

// An action that grants items. Its data has them as {"bundle": {"Coins": 50}}, or in full: {"bundleData": {"Coins":
// {"amount": 50, "data": {}}}}.
class BaseBundleAction : public BaseAction {
public:
    static void Describe(TypeDescription<BaseBundleAction> type);

protected:
    // The action is only valid if it has items, and the game accepts them.
    void Setup() override;
    const Dictionary &loadBundleItems() const;

private:
    Dictionary ComputeBundleItems() const;

    mutable Dictionary bundleItems = nullptr;
};

// A gift. The buttons of its popup may ask for "gift", which gives the items, once, and for "close", which cancels.
class GiftAction : public BaseBundleAction {
public:
    static constexpr std::string_view TYPE = "gift";

    actions::ActionType ActionType() const override { return actions::ActionType::Gift; }

    static void Describe(TypeDescription<GiftAction> type);

protected:
    void Setup() override;
    void HandleAction(const std::string &action, const OptionalText &target) override;

private:
    bool hasGiven = false;
};

// A sale. The buttons of its popup may ask for "purchase", which orders the product "sku" of the data from the store,
// and for "close", which cancels. The sale ends with the store's answer to the purchase, or when its time is over.
// Setup waits for the store to be ready, but not for ever, since gifts and other sales wait for this action.
class SaleAction : public BaseBundleAction {
public:
    static constexpr std::string_view TYPE = "sale";
    static constexpr std::string_view CLOSE_REASON_DEFER = "defer";

    actions::ActionType ActionType() const override { return actions::ActionType::Sale; }

    static void Describe(TypeDescription<SaleAction> type);

protected:
    void Setup() override;
    virtual void FinalizeSetup();
    void Display() override;
    void CloseDisplay() override;
    void HandleAction(const std::string &action, const OptionalText &target) override;

private:
    void OnStoreKitReady();
    void FollowTime();
    void CloseAtEnd();
    void StartPurchase();

    Action stopFollowing;
};

}
