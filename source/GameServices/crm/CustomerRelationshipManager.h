#pragma once

#include "GameServices/APIError.h"
#include "GameServices/crm/v3/PendingPurchase.h"
#include "GameServices/crm/v3/actions/CustomerRelationshipAction.h"

#include <map>

namespace gs::popup {
class Popup;
}

// The campaigns that the server directs. There is one manager for the older campaigns and one for the newer ones; each
// throws an error for the functions of the other.
namespace gs::crm {

// What an older campaign shows at a trigger, one after the other:
//
//     while (event->hasNext())
//         Show(event->popup());
class CustomerRelationshipEvent {
public:
    virtual ~CustomerRelationshipEvent() = default;

    virtual Dictionary data() const = 0;
    // The popup belongs to the scene. Null if its pictures are missing, or after it was destroyed.
    virtual popup::Popup *popup() = 0;
    virtual std::string eventId() const = 0;
    virtual std::string trigger() const = 0;
    // In milliseconds since 1970; -1 for never.
    virtual int64_t expireAt() const = 0;
    virtual std::string type() const = 0;
    virtual void seen() = 0;
    virtual void complete() = 0;
    virtual bool hasNext() = 0;
};

class CustomerRelationshipManager {
public:
    using PendingPurchaseMap = std::map<std::string, std::shared_ptr<v3::PendingPurchase>, std::less<>>;

    virtual ~CustomerRelationshipManager() = default;

    virtual void SetUserId(const std::string &value) = 0;

    // --- Older campaigns, which are fetched ahead ---

    virtual std::shared_ptr<CustomerRelationshipEvent> checkForEvent(const std::string &trigger) = 0;
    virtual bool isEventAvailable(const std::string &trigger) = 0;
    virtual std::vector<std::string> GetAvailableTriggers() = 0;

    // --- Newer campaigns ---

    // Purchases that the store hasn't answered yet, by their ids.
    virtual const PendingPurchaseMap &PendingPurchases() const = 0;
    // Asks the server for the trigger's actions. Once none is still loading, those that are ready go to onSuccess. At
    // most one of the callbacks is called.
    virtual void CheckForActions(const std::string &triggerId,
                                 Delegate<void(const v3::actions::CustomerRelationshipActions &actions)> onSuccess,
                                 Delegate<void(const APIError &error)> onFailure) = 0;
    virtual bool IsInitialized() const = 0;

    // Raised after each initialisation, also after a change of the user.
    Signal<CustomerRelationshipManager> OnCrmInitialized;

protected:
    void RaiseCrmInitialized() { OnCrmInitialized.Raise(); }
};

// Has no campaigns, and never calls back.
class NullCustomerRelationshipManager final : public CustomerRelationshipManager {
public:
    void SetUserId(const std::string &) override {}
    std::shared_ptr<CustomerRelationshipEvent> checkForEvent(const std::string &) override { return nullptr; }
    bool isEventAvailable(const std::string &) override { return false; }
    std::vector<std::string> GetAvailableTriggers() override { return {}; }
    const PendingPurchaseMap &PendingPurchases() const override { return pendingPurchases; }
    void CheckForActions(const std::string &, Delegate<void(const v3::actions::CustomerRelationshipActions &)>,
                         Delegate<void(const APIError &)>) override {}
    bool IsInitialized() const override { return false; }

    static void Describe(TypeDescription<NullCustomerRelationshipManager> type);

private:
    const PendingPurchaseMap pendingPurchases;
};

}
