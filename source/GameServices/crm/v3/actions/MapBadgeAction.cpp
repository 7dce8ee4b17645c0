/*
 * Shows a badge whose tap hands over to a second action, built from the badge's own data. Setup
 * builds that linked action and takes on its outcome, so the badge gets ready only if the linked
 * action does. CompleteAction later changes mapBadgeState, and from then on GetPopup, Show, Hide
 * and Close go to the linked action instead of the base class. The linked action reports its end
 * through signals, and the first of them to arrive ends the subscription to all three.
 */
#include "GameServices/crm/v3/actions/MapBadgeAction.h"

#include "Foundation/Describe.h"
#include "GameServices/crm/v3/actions/CustomerRelationshipActionsFactory.h"
#include "GameServices/crm/v3/tracking/TrackingEvent.h"

namespace gs::crm::v3::actions {

void MapBadgeAction::Setup() {
    mapBadgeState = MapBadgeLifecycleState::MapBadgeDisplay;
    const auto definition = data::Data::Opt<Dictionary>(ActionData(), "linkedAction", nullptr);
    if (!definition)
        return SetNotValid();
    // The badge's end time is handed down only if the linked action's definition has none of its
    // own.
    if (EndTs() && !definition.Has("endTs"))
        definition.Set("endTs", *EndTs());
    linkedAction = Meta().actionsFactory->BuildAction(*Meta().session, TriggerCheckUUID(), TriggerId(), definition);
    // An action that has already left Initializing is followed at once. The handlers below are for
    // one that has yet to settle.
    if (linkedAction->State() != ActionLifecycleState::Initializing)
        return FollowSetup(linkedAction->State());
    const Action settled(this, &MapBadgeAction::OnLinkedSettled);
    linkedAction->OnLoadError.Add(settled);
    linkedAction->OnNotValid.Add(settled);
    linkedAction->OnReady.Add(settled);
}

void MapBadgeAction::OnLinkedSettled() {
    // Built from the same object and method as in Setup, so that Remove finds the handlers added
    // there. All three go, whichever was raised, so FollowSetup can't run a second time through
    // them.
    const Action settled(this, &MapBadgeAction::OnLinkedSettled);
    linkedAction->OnLoadError.Remove(settled);
    linkedAction->OnNotValid.Remove(settled);
    linkedAction->OnReady.Remove(settled);
    FollowSetup(linkedAction->State());
}

// Any state other than Ready and LoadError makes the badge not valid.
void MapBadgeAction::FollowSetup(ActionLifecycleState linkedState) {
    if (linkedState == ActionLifecycleState::Ready)
        BaseAction::Setup();
    else if (linkedState == ActionLifecycleState::LoadError)
        SetLoadError();
    else
        SetNotValid();
}

popup::CustomerRelationshipPopup *MapBadgeAction::GetPopup() const {
    return ShowsLinkedAction() ? static_cast<BaseCustomerRelationshipAction &>(*linkedAction).GetPopup()
                               : BaseAction::GetPopup();
}

void MapBadgeAction::AttachTo(Hostside::SceneObject &parent, const popup::PopupAttachmentOptions &options) {
    BaseAction::AttachTo(parent, options);
    // Needs linkedAction whenever a linked parent is given, so Setup must have built it by then.
    if (Hostside::SceneObject *linkedParent = options.linkedActionParent.Get())
        linkedAction->AttachTo(*linkedParent, options.linkedActionOptions ? *options.linkedActionOptions : options);
}

void MapBadgeAction::Hide() { ShowsLinkedAction() ? linkedAction->Hide() : BaseAction::Hide(); }

void MapBadgeAction::Show() { ShowsLinkedAction() ? linkedAction->Show() : BaseAction::Show(); }

void MapBadgeAction::Close(const OptionalText &reason) {
    ShowsLinkedAction() ? linkedAction->Close(reason) : BaseAction::Close(reason);
}

void MapBadgeAction::Dispose() {
    // Lets a CompleteAction that arrives after this return without starting anything.
    isDisposed = true;
    // There is no linked action if Setup found no definition for one.
    if (linkedAction)
        linkedAction->Dispose();
    BaseAction::Dispose();
}

// Every button of the badge starts the linked action.
void MapBadgeAction::HandleAction(const std::string &, const OptionalText &) {
    // The linked action isn't started here but in CompleteAction, after the tap has been reported.
    // Once it is showing, further taps report nothing.
    if (!ShowsLinkedAction())
        TrackCompletion();
}

void MapBadgeAction::CompleteAction(tracking::TrackingEvent &trackingEvent) {
    // Set by OnLinkedCompleted: the call is then about the end of the badge itself, not about a
    // tap.
    if (isEnding)
        return BaseAction::CompleteAction(trackingEvent);
    // The report of the tap takes a while, so the badge may have been disposed of by now.
    if (ShowsLinkedAction() || isDisposed)
        return;
    // Handlers of the signals raised below may release the badge, whose members are still used
    // after them.
    const auto self = shared_from_this();
    trackingEvent.RemoveTrackingEventResponseHandler();
    if (MayStartLinkedAction && !MayStartLinkedAction())
        return;
    // The base version is called on purpose: the badge's own Dispose would also dispose of the
    // linked action that is about to start.
    BaseAction::Dispose();
    TrackAnalyticsComplete(CompleteState::Completed);
    // Changed before the signal is raised, so that a handler calling Hide or GetPopup already
    // reaches the linked action.
    mapBadgeState = MapBadgeLifecycleState::LinkedActionDisplay;
    OnMapBadgeClicked.Raise();
    // Must come before Start, or an end that is raised during Start would be missed. In that case
    // OnLinkedActionStarted comes after the signal for the end.
    FollowLinkedAction();
    linkedAction->Start();
    OnLinkedActionStarted.Raise();
}

void MapBadgeAction::FollowLinkedAction() {
    linkedAction->OnCancelled.Add({this, &MapBadgeAction::OnLinkedCancelled});
    linkedAction->OnCompleted.Add({this, &MapBadgeAction::OnLinkedCompleted});
    linkedAction->OnClosed.Add({this, &MapBadgeAction::OnLinkedClosed});
}

void MapBadgeAction::ForgetLinkedAction() {
    linkedAction->OnCancelled.Remove({this, &MapBadgeAction::OnLinkedCancelled});
    linkedAction->OnCompleted.Remove({this, &MapBadgeAction::OnLinkedCompleted});
    linkedAction->OnClosed.Remove({this, &MapBadgeAction::OnLinkedClosed});
}

void MapBadgeAction::OnLinkedCancelled() {
    ForgetLinkedAction();
    OnLinkedActionCancelled.Raise();
    SetCancelled();
}

void MapBadgeAction::OnLinkedCompleted() {
    ForgetLinkedAction();
    OnLinkedActionCompleted.Raise();
    // Must be set before SetCompleted. Without it, a CompleteAction for the badge's end would
    // return early, because the linked action is showing.
    isEnding = true;
    SetCompleted();
}

// Unlike the other two handlers, this one sets no final state on the badge.
void MapBadgeAction::OnLinkedClosed(const OnClosedEventArgs &args) {
    ForgetLinkedAction();
    OnLinkedActionClosed.Raise(args);
}

void MapBadgeAction::Describe(TypeDescription<MapBadgeAction> type) { type.Base<BaseAction>(); }
DESCRIBED_TYPE(MapBadgeAction, "gs.crm.v3.actions.MapBadgeAction")

}
