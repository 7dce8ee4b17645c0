#pragma once

#include "GameServices/crm/v3/actions/BaseAction.h"

namespace gs::crm::v3::actions {

// Only shows its popup.
class CustomAction : public BaseAction {
public:
    static constexpr std::string_view TYPE = "custom";

    static void Describe(TypeDescription<CustomAction> type);
};

// Takes the place of a kind that nobody knows. It is never valid.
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

// An action with items. Its data has them as {"bundle": {"Coins": 50}}, or in full:
// {"bundleData": {"Coins": {"amount": 50, "data": {}}}}.
class BaseBundleAction : public BaseAction {
public:
    static void Describe(TypeDescription<BaseBundleAction> type);

protected:
    // Valid only with items that the game accepts.
    void Setup() override;
    const Dictionary &loadBundleItems() const;

private:
    Dictionary ComputeBundleItems() const;

    mutable Dictionary bundleItems = nullptr;
};

// "gift" gives the items, once, and "close" cancels.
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

// "purchase" asks the store for the product "sku" of its data, and "close" cancels. The answer ends it through its
// pending purchase. It waits for the store before it says whether it is valid, but not for ever: gifts and other sales
// wait for it. It closes when its time is over.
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
