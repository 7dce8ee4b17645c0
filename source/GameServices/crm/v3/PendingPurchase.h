#pragma once

#include "GameServices/crm/v3/UserInteraction.h"

namespace gs::analytics {
class AnalyticsInnerTracker;
}

namespace gs::crm::v3::tracking {
class ActionEventTracker;
}

namespace gs::crm::v3 {

class CustomerRelationshipSession;

// A purchase that a campaign has asked the store for, until the store has answered. It outlives a restart. Times are
// milliseconds since 1970.
class PendingPurchase {
public:
    virtual ~PendingPurchase() = default;

    virtual const std::string &Id() const = 0;
    virtual const std::string &ActionId() const = 0;
    virtual const std::string &TriggerId() const = 0;
    // Actions that came with the same answer of the server share this id.
    virtual const std::string &EventId() const = 0;
    // 0 for an action that never started.
    virtual int64_t ActionStartTs() const = 0;
    virtual int64_t PurchaseStartTs() const = 0;
    virtual const std::string &Sku() const = 0;
    // What the purchase grants: {"Coins": {"amount": 50, "data": {}}}.
    virtual const Dictionary &Items() const = 0;
    // The name of the sale, as a text key. Empty after a restart, and if the sale has no name.
    virtual std::string Title() const { return {}; }
    virtual const v3::UserInteractions &UserInteractions() const = 0;

    // After Complete or Cancel the purchase isn't pending any more.
    virtual void Complete() = 0;
    // Called if the payment will come later, such as after a parent's consent.
    virtual void Defer() = 0;
    virtual void Cancel(std::string_view reason) = 0;
};

// What the campaign manager does for pending purchases.
class PendingTransactionHandler {
public:
    virtual ~PendingTransactionHandler() = default;

    virtual analytics::AnalyticsInnerTracker &AnalyticsInnerTracker() = 0;
    virtual tracking::ActionEventTracker &ActionEventTracker() = 0;
    // Null before the campaigns have started.
    virtual const CustomerRelationshipSession *Session() const = 0;
    virtual void addPendingPurchase(const std::shared_ptr<PendingPurchase> &purchase) = 0;
    virtual void removePendingPurchase(const PendingPurchase &purchase) = 0;
    // Closes the other started actions with the same ActionId, since they offer the sale that has been paid.
    virtual void CloseOthers(const PendingPurchase &paid) = 0;
};

}
