/*
 * Keeps the data of a purchase in one const Fields value, which is filled either from a live
 * action or from a stored record. The accessors read that value, so callers get the same answers
 * before and after a restart. Instances must be owned by a shared_ptr, because Complete and Cancel
 * call shared_from_this.
 */
#pragma once

#include "GameServices/crm/v3/PendingPurchase.h"
#include "GameServices/crm/v3/actions/CustomerRelationshipAction.h"

namespace gs::system {
class SystemServices;
}

namespace gs::crm::v3 {

// A pending purchase that is stored. Its campaign's action reports how it ended; after a restart that action is gone,
// so the purchase itself does.
class PersistablePendingPurchase final : public PendingPurchase,
                                         public std::enable_shared_from_this<PersistablePendingPurchase> {
public:
    static constexpr std::string_view KEY_ACTION_ID = "actionId";
    static constexpr std::string_view KEY_TRIGGER_ID = "triggerId";
    static constexpr std::string_view KEY_TS = "ts";

    using ActionPtr = std::shared_ptr<actions::InternalCustomerRelationshipAction>;

    struct Fields {
        std::string id;
        std::string actionId;
        actions::ActionType actionType = actions::ActionType::Custom;
        std::string triggerId;
        Uuid triggerCheckUUID;
        int64_t actionStartTs = 0;
        int64_t purchaseStartTs = 0;
        std::string sku;
        Dictionary items = nullptr;
        Dictionary analyticsData = nullptr;
        // Shared with the action, if there is one, so what the action records later also gets into
        // the next ToPersistObj.
        v3::UserInteractions userInteractions;
    };

    // For a new purchase, while its action is still there.
    PersistablePendingPurchase(std::string id, std::string sku, Dictionary items, int64_t purchaseStartTs,
                               ActionPtr action, PendingTransactionHandler &manager, system::SystemServices &sys);
    // For a restored purchase, whose action stays null. fields.userInteractions must point to a
    // list.
    PersistablePendingPurchase(Fields fields, PendingTransactionHandler &manager, system::SystemServices &sys);

    // Throws an error if the record lacks a value.
    static std::shared_ptr<PersistablePendingPurchase> FromPresistenceObj(const std::string &id,
                                                                          const Dictionary &record,
                                                                          PendingTransactionHandler &manager,
                                                                          system::SystemServices &sys);
    // The record lacks the id, so the caller has to store it alongside and pass it to
    // FromPresistenceObj.
    Dictionary ToPersistObj() const;

    const std::string &Id() const override { return fields.id; }
    const std::string &ActionId() const override { return fields.actionId; }
    actions::ActionType ActionType() const { return fields.actionType; }
    const std::string &TriggerId() const override { return fields.triggerId; }
    const Uuid &TriggerCheckUUID() const { return fields.triggerCheckUUID; }
    const std::string &EventId() const override { return eventId; }
    int64_t ActionStartTs() const override { return fields.actionStartTs; }
    int64_t PurchaseStartTs() const override { return fields.purchaseStartTs; }
    const std::string &Sku() const override { return fields.sku; }
    const Dictionary &Items() const override { return fields.items; }
    std::string Title() const override;
    const Dictionary &AnalyticsData() const { return fields.analyticsData; }
    const v3::UserInteractions &UserInteractions() const override { return fields.userInteractions; }

    void Complete() override;
    void Defer() override;
    void Cancel(std::string_view reason) override;

private:
    Dictionary GenerateEventReportData() const;
    void TrackAnalyticsComplete(actions::CompleteState state) const;

    // Must stay declared before eventId and action. Members are initialized in this order: eventId
    // is made from fields, and the constructor's action may be moved away only after fields has
    // read it.
    const Fields fields;
    // Converted once and kept, because EventId returns a reference.
    const std::string eventId;
    // Null after a restart.
    const ActionPtr action;
    // Neither the manager nor sys is owned. Both must outlive the purchase, which a tracking
    // callback can keep alive after its removal.
    PendingTransactionHandler &manager;
    system::SystemServices &sys;
};

}
