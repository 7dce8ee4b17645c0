#pragma once

#include "GameServices/crm/v3/actions/CustomerRelationshipAction.h"

namespace gs::analytics {
class AnalyticsInnerTracker;
}
namespace gs::mtx {
class BundleHandler;
class StorekitHandler;
}
namespace gs::system {
class SystemServices;
}

namespace gs::crm::v3 {
class AssetManager;
class CustomerRelationshipManagerV3;
class CustomerRelationshipSession;
}
namespace gs::crm::v3::tracking {
class ActionEventTracker;
class TrackingEvent;
}

namespace gs::crm::v3::actions {

class CustomerRelationshipActionsFactory;

// What an action is made from: the client's services, the trigger that it runs at, and its definition.
struct CustomerRelationshipActionMeta {
    v3::AssetManager *assetManager = nullptr;
    system::SystemServices *system = nullptr;
    mtx::StorekitHandler *storekitHandler = nullptr;
    mtx::BundleHandler *bundleHandler = nullptr;
    tracking::ActionEventTracker *eventTracker = nullptr;
    analytics::AnalyticsInnerTracker *analyticsTracker = nullptr;
    const CustomerRelationshipSession *session = nullptr;
    const CustomerRelationshipActionsFactory *actionsFactory = nullptr;
    CustomerRelationshipManagerV3 *manager = nullptr;

    Uuid triggerCheckUUID;
    std::string triggerId;
    Dictionary data = nullptr;
};

// The states of an action:
//
//     Initializing -> Ready -> Started -> Cancelled or Completed
//                  -> NotValid or LoadError
//
// Complete first reports to the campaign service; then the state is Completed, even if the report has failed. The
// manager keeps the action alive from its start to its end.
class BaseCustomerRelationshipAction : public InternalCustomerRelationshipAction,
                                       public Target,
                                       public std::enable_shared_from_this<BaseCustomerRelationshipAction> {
public:
    // Must be called once, after the construction. Throws an error if the definition lacks something.
    void Init(const CustomerRelationshipActionMeta &newMeta);

    ActionLifecycleState State() const final { return state; }
    const std::string &Type() const final { return type; }
    const Dictionary &Data() const final { return data; }
    const std::string &ActionId() const override { return actionId; }
    const std::string &EventId() const final { return eventId; }
    const Dictionary &AnalyticsData() const final { return analyticsData; }
    const std::string &TriggerId() const final { return meta.triggerId; }
    std::optional<int64_t> RunTime() const final { return runTime; }
    std::optional<int64_t> EndTs() const final { return endTs; }
    const Uuid &TriggerCheckUUID() const final { return meta.triggerCheckUUID; }
    std::optional<int64_t> ActionStartTs() const final { return actionStartTs; }
    const v3::UserInteractions &UserInteractions() const final { return userInteractions; }
    // The whole definition.
    const Dictionary &ActionData() const { return meta.data; }

    popup::CustomerRelationshipPopup *GetPopup() const override { return nullptr; }
    actions::ActionType ActionType() const override { return actions::ActionType::Custom; }

    // In a wrong state, the next three functions only log a warning.
    void Start() final;
    void Cancel() final;
    void Complete() override;

    void AddUserInteraction(UserInteraction interaction) final { userInteractions->push_back(std::move(interaction)); }
    void AttachTo(Hostside::SceneObject &parent, const popup::PopupAttachmentOptions &options = {}) override;
    void Hide() override;
    void Show() override;
    void Close(const OptionalText &reason = {}) override;
    bool HasVideo() const final { return HasDisplay() && GetPopup() && GetPopup()->HasVideo(); }
    void SetVideoOptions(const popup::VideoOptions &options) final;
    void ActivateCurrentOrientation() final;
    void Dispose() override;

    static void Describe(TypeDescription<BaseCustomerRelationshipAction> type);

protected:
    // Must call SetReady, SetNotValid or SetLoadError, now or later.
    virtual void Setup() = 0;
    virtual void Display() = 0;
    virtual void CloseDisplay() = 0;
    // Ends the action. Called after the first attempt to report its completion, even if that has failed.
    virtual void CompleteAction(tracking::TrackingEvent &trackingEvent);

    void SetReady();
    void SetNotValid();
    void SetLoadError();
    // Doesn't close the display: the caller has done so.
    void SetCancelled();
    // Reports the completion; then the action becomes Completed.
    void SetCompleted();

    // Returns a new dictionary with the action's ids, the current time and the session data.
    Dictionary GenerateEventReportData() const;
    void TrackCompletion();
    void TrackAnalyticsComplete(CompleteState completeState);
    // Adds an entry to the action's user interactions, with the current time.
    void Record(std::string_view interaction, const Dictionary &details);
    int64_t Now() const;
    const CustomerRelationshipActionMeta &Meta() const { return meta; }

private:
    CustomerRelationshipActionMeta meta;
    ActionLifecycleState state = ActionLifecycleState::Initializing;
    std::string type;
    Dictionary data = nullptr;
    std::string actionId;
    std::string eventId;
    Dictionary analyticsData = nullptr;
    std::optional<int64_t> runTime;
    std::optional<int64_t> endTs;
    std::optional<int64_t> actionStartTs;
    v3::UserInteractions userInteractions;
};

}
