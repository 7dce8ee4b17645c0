/*
 * Ties a map badge to one live event. OnStart looks the event up by id, and Initialize takes from
 * it the optional providers of state, low time and termination and subscribes to the changes.
 * After that a tick each second and the state callback keep the badge current, with shownState
 * recording the state last handled. Termination starts a delayed switch-off, while a tick that
 * finds the event inactive turns to the badge manager.
 */
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/MapEvents.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

StandardizedEventBadge::~StandardizedEventBadge() = default;

PlayerFacingStates StandardizedEventBadge::State() const {
    return playerFacingStateProvider ? playerFacingStateProvider->CurrentState() : PlayerFacingStates::END;
}

bool StandardizedEventBadge::IsOnLowTime() const { return lowTimeProvider && lowTimeProvider->IsOnLowTime(); }

// --- Initialisation ---

void StandardizedEventBadge::OnStart() {
    const ServiceRef<IEventModelManager> events;
    IEventModel *const found = events ? events->GetEventById(id) : nullptr;
    // Runs before the model is stored, so an event of the wrong class throws here and doesn't get
    // into eventModel.
    if (found)
        CheckModel(*found);
    eventModel = found;
    // An inactive event is still kept, but the base class isn't started.
    if (eventModel && eventModel->IsActive())
        AbstractModelBadge::OnStart();
}

void StandardizedEventBadge::Initialize() {
    IEventModel *const model = eventModel.Get();
    if (!model)
        return;
    // Each provider may be null, so later uses check for it.
    playerFacingStateProvider = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(model);
    playerFacingStateChangedProvider =
        IPlayerFacingStateChangedProvider::GetPlayerFacingStateChangedProviderFromModel(model);
    lowTimeProvider = ILowTimeProvider::GetProviderFromModel(model);
    terminationDataProvider = ITerminationDataProvider::GetTerminationDataProviderFromModel(model);
    if (const auto clicks = GetComponent<StandardizedBadgeButtonCategoryAndStateProvider>())
        clicks->Initialize(playerFacingStateProvider.Get());

    AddUpdateQuestBadgeTimer();
    // Removing first keeps a repeated Initialize from leaving a handler on the same event twice.
    RemoveStandardizedEventLayerOnStateChanged();
    RemoveStandardizedEventLayerOnTerminated();
    if (playerFacingStateChangedProvider)
        playerFacingStateChangedProvider->StateChanged.Add(
            Delegate(this, &StandardizedEventBadge::StandardizedEventLayerOnStateChanged));
    if (terminationDataProvider)
        terminationDataProvider->Terminated.Add(
            Delegate(this, &StandardizedEventBadge::StandardizedEventLayerOnTerminated));

    // Has to precede the first tick below. shownState starts as END, so an event in another state
    // could otherwise cause an UpdateProgress before the base class is initialised.
    shownState = State();
    UpdateQuestBadgeTimer();
    AbstractModelBadge::Initialize();
    // DispatchShowedTrackingEvent does nothing until this is set, so the report must come after
    // it.
    isInitialized = true;
    DispatchShowedTrackingEvent();
}

void StandardizedEventBadge::AddUpdateQuestBadgeTimer() {
    SecondTicker::Follow({this, &StandardizedEventBadge::UpdateQuestBadgeTimer});
}

void StandardizedEventBadge::RemoveUpdateQuestBadgeTimer() {
    SecondTicker::Leave({this, &StandardizedEventBadge::UpdateQuestBadgeTimer});
}

void StandardizedEventBadge::RemoveStandardizedEventLayerOnStateChanged() {
    if (playerFacingStateChangedProvider)
        playerFacingStateChangedProvider->StateChanged.Remove(
            Delegate(this, &StandardizedEventBadge::StandardizedEventLayerOnStateChanged));
}

void StandardizedEventBadge::RemoveStandardizedEventLayerOnTerminated() {
    if (terminationDataProvider)
        terminationDataProvider->Terminated.Remove(
            Delegate(this, &StandardizedEventBadge::StandardizedEventLayerOnTerminated));
}

// --- Activation and updates ---

bool StandardizedEventBadge::IsInputBlocked() const {
    return !eventModel || !eventModel->IsActive() || AbstractModelBadge::IsInputBlocked();
}

void StandardizedEventBadge::Activate() {
    AbstractModelBadge::Activate();
    // A deactivation still waiting would otherwise switch off the badge that was just activated.
    StopDelayedDeactivationRoutine();
}

void StandardizedEventBadge::Deactivate() {
    AbstractModelBadge::Deactivate();
    StopDelayedDeactivationRoutine();
}

void StandardizedEventBadge::UpdateQuestBadgeTimer() {
    // A disabled badge skips its ticks and catches up with a changed state on the first one after
    // it is enabled. The rest relies on eventModel being set, as the default
    // GetEventTimeLeftToBeDisplayed does. While a delayed deactivation is running, the manager
    // isn't asked to remove the badge, so the delay can run out.
    if (!eventModel || !IsActiveAndEnabled())
        return;
    // The manager removes the badge of an event that is over, such as a contest that has ended without a prize or
    // points for the player.
    if (!eventModel->IsActive() && delayedDeactivationRoutine.IsOver())
        return Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
    // The service may know another state than the one that is shown.
    if (State() != shownState)
        StandardizedEventLayerOnStateChanged();
    UpdateTimer(GetEventTimeLeftToBeDisplayed());
}

void StandardizedEventBadge::StandardizedEventLayerOnStateChanged() {
    // Stored first, so that the next tick finds no difference and doesn't update the progress
    // again.
    shownState = State();
    UpdateProgress();
}

std::string StandardizedEventBadge::GetTimerText(int64_t timeLeft) {
    return TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft);
}

void StandardizedEventBadge::DispatchShowedTrackingEvent() {
    if (!isInitialized)
        return;
    AppItemShowedEvent event;
    event.itemID = GetAnalyticsItemID();
    event.category = "badge";
    event.state = NameOf(State());
    event.data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

float StandardizedEventBadge::GetAnimationTime() const {
    const auto &times = Services::Config()->Get<SmallFeatureConfig>()->cooldownConstants;
    // The fixed time also applies if the configuration has no such constants, and it doesn't
    // depend on initialisation.
    if (!times || !times->useDynamicMapBadgeTimeout)
        return 1.7f;
    return isInitialized ? GetAnimationTimeInternal() : 0;
}

// --- Deactivation ---

void StandardizedEventBadge::DeactivateBadgeGracefully() {
    StopDelayedDeactivationRoutine();
    // An inactive host is switched off at once, without a StandardizedBadgeSelfDeactivated. This
    // matters when only a parent is inactive, as the badge would otherwise come back with it.
    if (Host()->IsActiveInHierarchy())
        delayedDeactivationRoutine = StartRoutine(DelayedDeactivation());
    else
        Host()->SetActive(false);
}

Routine StandardizedEventBadge::DelayedDeactivation() {
    co_await WaitForSeconds(1.5f);
    Host()->SetActive(false);
    // Sent after the host is switched off, so handlers find the badge inactive already.
    Services::Event()->Dispatch<StandardizedBadgeSelfDeactivated>();
}

std::string StandardizedBadgeButtonCategoryAndStateProvider::State() const {
    return standardizedEventLayer ? NameOf(standardizedEventLayer->CurrentState()) : "";
}

void StandardizedEventBadge::Describe(TypeDescription<StandardizedEventBadge> type) {
    // Abstract because derived badges must supply GetAnimationTimeInternal and UpdateTimer.
    type.Base<AbstractModelBadge>().Abstract();
}
void StandardizedBadgeButtonCategoryAndStateProvider::Describe(
    TypeDescription<StandardizedBadgeButtonCategoryAndStateProvider> type) {
    type.Base<Component>();
}
DESCRIBED_TYPE(StandardizedBadgeButtonCategoryAndStateProvider,
               "Tarrowby.StandardizedBadgeButtonCategoryAndStateProvider")

}
