/*
 * Takes a campaign's action through its life, from the server's definition to the report of how it
 * ended. Init reads the definition and calls Setup, which leads to Ready, NotValid or LoadError.
 * Start needs the state Ready, while Cancel and Complete need Started. The manager holds the
 * action from Start until LetGo. Complete only sends an event; CompleteAction, called with the
 * answer, sets the final state and tells the listeners. Trackers, session and manager come from
 * the meta, so Init must run first.
 */
#include "GameServices/crm/v3/actions/BaseCustomerRelationshipAction.h"

#include "Foundation/Describe.h"
#include "Foundation/Time.h"
#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/analytics/CRMv3AnalyticsInnerTracker.h"
#include "GameServices/crm/v3/CustomerRelationshipManagerV3.h"
#include "GameServices/crm/v3/tracking/TrackingEvent.h"
#include "GameServices/log/Logger.h"

namespace gs::crm::v3::actions {

using Tree = data::Data;

static log::DefaultLogger LifecycleLog() { return LoggerFactory::GetLogger<BaseCustomerRelationshipAction>(); }

static std::optional<int64_t> WholeNumberAt(const Dictionary &definition, std::string_view key) {
    const auto value = Tree::Opt<Value>(definition, key, nullptr);
    return value.IsInteger() ? std::optional(Convert<int64_t>(value)) : std::nullopt;
}

void BaseCustomerRelationshipAction::Init(const CustomerRelationshipActionMeta &newMeta) {
    meta = newMeta;
    // A new list instead of a cleared one, because a pending purchase may still share the old one.
    userInteractions = std::make_shared<std::vector<UserInteraction>>();
    actionStartTs.reset();
    eventId = ToText(meta.triggerCheckUUID);
    type = Tree::Get<std::string>(meta.data, "type");
    data = Tree::Get<Dictionary>(meta.data, "data");
    actionId = Tree::Get<std::string>(meta.data, "id");
    runTime = WholeNumberAt(meta.data, "runTime");
    endTs = WholeNumberAt(meta.data, "endTs");
    analyticsData = Tree::Get<Dictionary>(meta.data, "analytics");
    state = ActionLifecycleState::Initializing;
    // Must come last. Setup can make the action ready before it returns, as BaseAction does
    // without a popup, and a state set after it would overwrite that.
    Setup();
}

int64_t BaseCustomerRelationshipAction::Now() const { return ServersTime::Now().UnixMilliseconds(); }

void BaseCustomerRelationshipAction::Record(std::string_view interaction, const Dictionary &details) {
    AddUserInteraction({std::string(interaction), details, Now()});
}

// The state changes before the event, so that a listener can call Start right away.
void BaseCustomerRelationshipAction::SetReady() {
    state = ActionLifecycleState::Ready;
    Raise(OnReady);
}

void BaseCustomerRelationshipAction::SetNotValid() {
    state = ActionLifecycleState::NotValid;
    Raise(OnNotValid);
}

void BaseCustomerRelationshipAction::SetLoadError() {
    state = ActionLifecycleState::LoadError;
    Raise(OnLoadError);
}

void BaseCustomerRelationshipAction::Start() {
    if (state != ActionLifecycleState::Ready)
        return LifecycleLog().Warn(
            "Trying to start a Customer Relationship Action ({0}) that is already started or not ready", actionId);
    const auto self = shared_from_this();
    // Comes before Display, because a failed display ends in SetCancelled, which lets go of the
    // action again.
    meta.manager->Hold(self);
    // Also set before Display, so that the cancellation reported after a failure has a start time
    // and not 0.
    actionStartTs = Now();
    try {
        if (HasDisplay())
            Display();
    } catch (...) {
        LifecycleLog().Error("The Customer Relationship Action {0} cannot be shown", actionId,
                             std::current_exception());
        // The state is still Ready here, so Cancel would only log a warning. Neither tracker has
        // been told of a start at this point.
        return SetCancelled();
    }
    // Set before the reports and the event, so that a listener of OnStarted can already cancel or
    // complete the action.
    state = ActionLifecycleState::Started;
    meta.analyticsTracker->CRMv3().TrackCRMActionStart(TriggerId(), TriggerCheckUUID(), actionId, ActionType(),
                                                       analyticsData);
    meta.eventTracker->TrackStartEvent(eventId, GenerateEventReportData(), {});
    Raise(OnStarted);
}

void BaseCustomerRelationshipAction::Cancel() {
    if (state != ActionLifecycleState::Started)
        return LifecycleLog().Warn(
            "Trying to cancel a non-started or already canceled/completed Customer Relationship Action ({0})",
            actionId);
    // Recorded before SetCancelled, which sends the list of interactions to the analytics.
    Record("cancel", {{"reason", "method"}});
    Dispose();
    SetCancelled();
}

void BaseCustomerRelationshipAction::SetCancelled() {
    // A listener or LetGo may drop the last other reference, and the members are still used until
    // the end.
    const auto self = shared_from_this();
    state = ActionLifecycleState::Cancelled;
    TrackAnalyticsComplete(CompleteState::Canceled);
    Raise(OnCancelled);
    meta.manager->LetGo(*this);
}

void BaseCustomerRelationshipAction::Complete() {
    if (state != ActionLifecycleState::Started)
        return LifecycleLog().Warn(
            "Trying to complete a non-started or already canceled/completed Customer Relationship Action ({0})",
            actionId);
    // The popup closes at once, while the state stays Started until the event has been answered.
    Dispose();
    SetCompleted();
}

void BaseCustomerRelationshipAction::SetCompleted() { TrackCompletion(); }

void BaseCustomerRelationshipAction::TrackCompletion() {
    // The handler holds a reference to the action, which keeps it alive until the answer comes,
    // even if nobody else does.
    meta.eventTracker->TrackCompleteEvent(
        eventId, GenerateEventReportData(),
        [self = shared_from_this()](tracking::TrackingEvent &event, const tracking::TrackingEventResolvedArgs &) {
            self->CompleteAction(event);
        });
}

void BaseCustomerRelationshipAction::CompleteAction(tracking::TrackingEvent &trackingEvent) {
    // Removing the handler below may destroy the reference that it holds, so this method needs one
    // of its own.
    const auto self = shared_from_this();
    trackingEvent.RemoveTrackingEventResponseHandler();
    state = ActionLifecycleState::Completed;
    TrackAnalyticsComplete(CompleteState::Completed);
    Raise(OnCompleted);
    meta.manager->LetGo(*this);
}

void BaseCustomerRelationshipAction::TrackAnalyticsComplete(CompleteState completeState) {
    meta.analyticsTracker->CRMv3().TrackCRMActionComplete(TriggerId(), TriggerCheckUUID(), actionId, ActionType(),
                                                          actionStartTs.value_or(0), completeState, *userInteractions,
                                                          analyticsData);
}

// "ts" is the time of the report, so the start and the completion of one action carry different
// values. The session adds its "identifiers" beside the three keys.
Dictionary BaseCustomerRelationshipAction::GenerateEventReportData() const {
    const Dictionary report{{"actionId", actionId}, {"triggerId", TriggerId()}, {"ts", Now()}};
    Tree::AddAll(report, meta.session->GenerateSessionData());
    return report;
}

void BaseCustomerRelationshipAction::AttachTo(Hostside::SceneObject &parent,
                                              const popup::PopupAttachmentOptions &options) {
    if (popup::CustomerRelationshipPopup *popup = GetPopup())
        popup->AttachTo(parent, options);
}

// Hiding doesn't end the action: the state stays as it is, and the action can still be completed
// or cancelled. Without a popup nothing is recorded or raised.
void BaseCustomerRelationshipAction::Hide() {
    popup::CustomerRelationshipPopup *popup = GetPopup();
    if (!popup)
        return;
    Record("hide", {{"reason", "method"}});
    popup->Hide();
    Raise(OnHidden);
}

void BaseCustomerRelationshipAction::Show() {
    popup::CustomerRelationshipPopup *popup = GetPopup();
    if (!popup)
        return;
    Record("show", {{"reason", "method"}});
    popup->Show();
    Raise(OnShown);
}

// Takes the popup away without reporting a completion or a cancellation to the trackers.
// Close("defer") records {"reason": "defer"}, and without a reason it records "method". There is
// no check of the state, so this also works on an action that hasn't started.
void BaseCustomerRelationshipAction::Close(const OptionalText &reason) {
    const auto self = shared_from_this();
    const OnClosedEventArgs args{reason.value_or("method")};
    Record("close", {{"reason", args.Reason}});
    Dispose();
    Raise(OnClosed, args);
    meta.manager->LetGo(*this);
}

// A subclass whose HasVideo returns true must have a popup, since GetPopup isn't checked here.
void BaseCustomerRelationshipAction::SetVideoOptions(const popup::VideoOptions &options) {
    if (HasVideo())
        GetPopup()->SetVideoOptions(options);
}

void BaseCustomerRelationshipAction::ActivateCurrentOrientation() {
    if (HasDisplay() && GetPopup())
        GetPopup()->ActivateCurrentOrientation();
}

// Only closes the display. The popup object stays, so GetPopup can still return it afterwards.
void BaseCustomerRelationshipAction::Dispose() {
    if (HasDisplay())
        CloseDisplay();
}

void BaseCustomerRelationshipAction::Describe(TypeDescription<BaseCustomerRelationshipAction>) {}
// The ActionType names below also go into the records of pending purchases, so renaming one would
// make stored records with the old name unreadable.
DESCRIBED_TYPE(BaseCustomerRelationshipAction, "gs.crm.v3.actions.BaseCustomerRelationshipAction")
DESCRIBED_ENUM(ActionType, "gs.crm.v3.actions.ActionType", {"Custom", ActionType::Custom}, {"Gift", ActionType::Gift},
               {"MapBadge", ActionType::MapBadge}, {"Sale", ActionType::Sale}, {"WebLink", ActionType::WebLink},
               {"Xpromo", ActionType::Xpromo}, {"TemplateSale", ActionType::TemplateSale})
DESCRIBED_ENUM(CompleteState, "gs.crm.v3.actions.CompleteState", {"Canceled", CompleteState::Canceled},
               {"Completed", CompleteState::Completed})

}
