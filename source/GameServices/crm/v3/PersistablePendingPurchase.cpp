/*
 * Carries a campaign's purchase from the store request to its answer, and converts it to and from
 * a stored record. A new purchase copies what it needs from its action, so that it can later be
 * restored without one. Complete and Cancel therefore branch on the action: if there is one that
 * can still report, it does so, otherwise the purchase reports through the manager's trackers.
 * Both end by removing the purchase from the manager.
 */
#include "GameServices/crm/v3/PersistablePendingPurchase.h"

#include "Foundation/Lenient.h"
#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/analytics/CRMv3AnalyticsInnerTracker.h"
#include "GameServices/crm/v3/CustomerRelationshipSession.h"
#include "GameServices/crm/v3/tracking/TrackingEvent.h"
#include "GameServices/system/SystemServices.h"

namespace gs::crm::v3 {

using actions::CompleteState;
using data::Data;

// The action must not be null, as its values are copied here. If it hasn't started, its start time
// becomes 0.
PersistablePendingPurchase::PersistablePendingPurchase(std::string id, std::string sku, Dictionary items,
                                                       int64_t purchaseStartTs, ActionPtr action,
                                                       PendingTransactionHandler &manager, system::SystemServices &sys)
    : fields{std::move(id),
             action->ActionId(),
             action->ActionType(),
             action->TriggerId(),
             action->TriggerCheckUUID(),
             action->ActionStartTs().value_or(0),
             purchaseStartTs,
             std::move(sku),
             std::move(items),
             action->AnalyticsData(),
             action->UserInteractions()},
      eventId(ToText(fields.triggerCheckUUID)), action(std::move(action)), manager(manager), sys(sys) {}

// this->fields is needed for the id: the plain name would mean the parameter, which has been moved
// from by then.
PersistablePendingPurchase::PersistablePendingPurchase(Fields fields, PendingTransactionHandler &manager,
                                                       system::SystemServices &sys)
    : fields(std::move(fields)), eventId(ToText(this->fields.triggerCheckUUID)), manager(manager), sys(sys) {}

// Rebuilds a purchase without an action. The id comes separately, because ToPersistObj doesn't put
// it into the record.
std::shared_ptr<PersistablePendingPurchase>
PersistablePendingPurchase::FromPresistenceObj(const std::string &id, const Dictionary &record,
                                               PendingTransactionHandler &manager, system::SystemServices &sys) {
    Fields fields;
    fields.id = id;
    const std::optional<Uuid> check = Uuid::TryParse(Data::Get<std::string>(record, "tc"));
    if (!check)
        throw FormatError("The record of a campaign's purchase names no check");
    fields.triggerCheckUUID = *check;
    // The list must exist even if the record has no interactions, since ToPersistObj and Cancel
    // dereference it.
    fields.userInteractions = std::make_shared<std::vector<UserInteraction>>();
    for (const Value &interaction : Data::Get<List>(record, "ui"))
        fields.userInteractions->push_back(UserInteraction::FromObj(Data::As(interaction)));
    const std::optional<actions::ActionType> type =
        ParseEnum<actions::ActionType>(Data::Get<std::string>(record, "type"));
    if (!type)
        throw FormatError("The record of a campaign's purchase is of an unknown kind");
    fields.actionType = *type;
    fields.actionId = Data::Get<std::string>(record, "a");
    fields.triggerId = Data::Get<std::string>(record, "t");
    fields.actionStartTs = Data::Get<int64_t>(record, "asts");
    fields.purchaseStartTs = Data::Get<int64_t>(record, "psts");
    fields.sku = Data::Get<std::string>(record, "s");
    fields.items = Data::Get<Dictionary>(record, "i");
    fields.analyticsData = Data::Get<Dictionary>(record, "ad");
    return std::make_shared<PersistablePendingPurchase>(std::move(fields), manager, sys);
}

Dictionary PersistablePendingPurchase::ToPersistObj() const {
    const List interactions;
    for (const UserInteraction &interaction : *fields.userInteractions)
        interactions.Add(interaction.ToObj());
    // The keys must match those that FromPresistenceObj reads. "tc" holds the UUID of the check as
    // text, which is what eventId already is.
    return {{"a", fields.actionId},
            {"type", NameOf(fields.actionType)},
            {"t", fields.triggerId},
            {"tc", eventId},
            {"asts", fields.actionStartTs},
            {"psts", fields.purchaseStartTs},
            {"s", fields.sku},
            {"i", fields.items},
            {"ad", fields.analyticsData},
            {"ui", interactions}};
}

// The sale's own title goes before that of its popup. {"title": "A", "popup": {"title": "B"}}
// gives "A", without the outer title it gives "B", and without both an empty string.
std::string PersistablePendingPurchase::Title() const {
    if (!action)
        return {};
    const Dictionary &sale = action->Data();
    const std::string ofPopup = Lenient<std::string>(DictionaryAt(sale, "popup"), "title").value_or("");
    return Lenient<std::string>(sale, "title").value_or(ofPopup);
}

void PersistablePendingPurchase::Complete() {
    // The manager may hold the last reference and drops it in removePendingPurchase. The callback
    // below also needs the purchase after this method has returned.
    const auto self = shared_from_this();
    // If the player closed the sale before the store's answer, the action reports nothing any more. So the purchase
    // itself reports the completion.
    const bool isClosed = action && fields.actionType == actions::ActionType::Sale &&
                          action->State() != actions::ActionLifecycleState::Started;
    if (action && !isClosed)
        action->Complete();
    else
        manager.ActionEventTracker().TrackCompleteEvent(
            eventId, GenerateEventReportData(),
            [self](tracking::TrackingEvent &event, const tracking::TrackingEventResolvedArgs &) {
                // Taken off first, so that the completion reaches the analytics only once.
                event.RemoveTrackingEventResponseHandler();
                self->TrackAnalyticsComplete(CompleteState::Completed);
            });
    if (fields.actionType == actions::ActionType::Sale)
        manager.CloseOthers(*this);
    // Comes last, so that CloseOthers still runs while the manager knows this purchase.
    manager.removePendingPurchase(*this);
}

void PersistablePendingPurchase::Cancel(std::string_view reason) {
    const auto self = shared_from_this();
    if (action) {
        // A BaseCustomerRelationshipAction records the cancellation itself, with "method" as the
        // reason. The reason given here is recorded only in the branch without an action.
        action->Cancel();
    } else {
        // fields is const, but the list behind its pointer can still grow. The entry must be added
        // before the analytics call, which sends the list.
        fields.userInteractions->push_back({"cancel", {{"reason", reason}}, sys.EpochMilliseconds()});
        TrackAnalyticsComplete(CompleteState::Canceled);
    }
    manager.removePendingPurchase(*this);
}

// Unlike Complete and Cancel, this leaves the purchase with the manager, since the store's final
// answer is still to come. A restored purchase has no action to close.
void PersistablePendingPurchase::Defer() {
    if (action)
        action->Close("defer");
}

// "ts" is the time when the purchase started, whereas an action's own report carries the current
// time. The manager must have a session by now.
Dictionary PersistablePendingPurchase::GenerateEventReportData() const {
    const Dictionary report{
        {KEY_ACTION_ID, fields.actionId}, {KEY_TRIGGER_ID, fields.triggerId}, {KEY_TS, fields.purchaseStartTs}};
    Data::AddAll(report, manager.Session()->GenerateSessionData());
    return report;
}

void PersistablePendingPurchase::TrackAnalyticsComplete(CompleteState state) const {
    manager.AnalyticsInnerTracker().CRMv3().TrackCRMActionComplete(
        fields.triggerId, fields.triggerCheckUUID, fields.actionId, fields.actionType, fields.actionStartTs, state,
        *fields.userInteractions, fields.analyticsData);
}

}
