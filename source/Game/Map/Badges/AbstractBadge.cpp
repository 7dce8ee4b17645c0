/*
 * Handles presses, taps and analytics for the map's badges, and keeps the badge of a model up to
 * date. A tap leads from OnPointerClick to Show, directly or by way of SkipToWaitForInputState.
 * For a model's badge, Show locks the game controller's state animator against a second flow,
 * triggers the badge state and begins the popups; their end leads to OnUIFlowComplete, which
 * refreshes the badge and sets the completing trigger. Updates between taps come from the handlers
 * that Initialize adds.
 */
#include "Game/Map/Badges/AbstractBadge.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/state/StateManager.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;

// With this setting a tap counts even while input is blocked, and OnPointerClick hands Show to the
// game controller instead of calling it directly.
static bool MayInterruptTheMap() {
    return Services::Config()->Get<WendalSmallFeatureConfig>()->badgeShowSkipMapIdleAnimations;
}

void AbstractBadge::OnCreated() {
    AbstractComponentBinder::OnCreated();
    // Each release goes back to this scale, so a different one given to the badge later is lost at
    // the next press.
    defaultScale = GetTransform()->LocalScale();
}

bool AbstractBadge::IsInputBlocked() const {
    return !MayInterruptTheMap() && Blockade().IsBlocked(BlockadeType::Input);
}

void AbstractBadge::OnPointerDown(PointerEvent &) {
    // Starts from defaultScale and not from the current scale, so that repeated presses don't
    // shrink the badge further. A scale of 1 becomes 0.95.
    if (!IsInputBlocked() && !_noScaleOnPress)
        GetTransform()->SetLocalScale(defaultScale - Vector3(0.05f, 0.05f, 0.05f));
}

void AbstractBadge::OnPointerUp(PointerEvent &) {
    // Restores the size even while input is blocked, as a popup may have opened under the finger.
    if (!_noScaleOnPress)
        GetTransform()->SetLocalScale(defaultScale);
}

void AbstractBadge::OnPointerClick(PointerEvent &) {
    if (IsInputBlocked())
        return;
    if (MayInterruptTheMap())
        GameControllerUtils::SkipToWaitForInputState(Delegate(this, &AbstractBadge::Show));
    else
        Show();
}

void AbstractBadge::Activate() {
    // Reported at each call, even if the badge is already active.
    DispatchShowedTrackingEvent();
    Host()->SetActive(true);
}

void AbstractBadge::Deactivate() { Host()->SetActive(false); }

void AbstractBadge::DispatchShowedTrackingEvent() {
    AppItemShowedEvent event;
    event.itemID = GetAnalyticsItemID();
    event.category = "badge";
    event.state = "not_standardized";
    event.data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

void AbstractBadge::DispatchCustomItemClickEvent() {
    MapBadgeClickedEvent event;
    const auto named = dynamic_cast<const IButtonIdOverrider *>(this);
    // A badge that can override its id but has no override reports an empty id, not its usual one.
    event.itemID = named ? named->IdOverride().value_or("") : GetAnalyticsItemID();
    // Without such a component on the badge, category and state keep the event's own initial
    // values.
    if (const auto provider = GetComponent<ICategoryAndStateProvider>()) {
        event.category = provider->Category();
        event.state = provider->State();
    }
    if (const auto sliding = dynamic_cast<const IBadgeWithSlider *>(this))
        event.RecentSliderIdPlayed = sliding->LastSliderIdPlayedInMapReady();
    event.data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

AbstractBadgeWithId::~AbstractBadgeWithId() = default;

// --- The badge of a model ---

AbstractModelBadge::~AbstractModelBadge() = default;

void AbstractModelBadge::OnStart() {
    // The model is checked only here. If it is missing at the start, no handlers are added and the
    // badge doesn't update by itself.
    if (Model())
        WhenAppIsInitialized(Delegate(this, &AbstractModelBadge::Initialize));
}

void AbstractModelBadge::OnArrival() {
    // Without a greeting, or if it isn't the first, the arrival changes nothing.
    if (const ServiceRef<Greeting> greeting; greeting && greeting->IsFirst())
        UpdateProgress();
}

void AbstractModelBadge::Initialize() {
    handlers.Add<LoadWorld>(this, &AbstractModelBadge::UpdateProgress);
    // Needed since LoadWorld isn't sent when the player comes back to the open game.
    handlers.Add<CheckMapBadges>(this, &AbstractModelBadge::OnArrival);
    AddOnce(Services::Client()->OnStateChange, {this, &AbstractModelBadge::OnStateChange});
    // Comes after the handlers are added, so that an override which calls RemoveUpdateHandlers
    // really ends the updates.
    UpdateProgressOnInitialize();
}

void AbstractModelBadge::RemoveUpdateHandlers() {
    handlers.Remove();
    // The client's event isn't covered by handlers and has to be removed separately.
    Services::Client()->OnStateChange.Remove(Delegate(this, &AbstractModelBadge::OnStateChange));
}

void AbstractModelBadge::OnStateChange(const gs::state::StateEventArgs &) {
    // Waits until the end of the frame, so that the other listeners to this change have run before
    // the badge reads the state. RemoveUpdateHandlers doesn't withdraw an update that is already
    // queued.
    Services::Async()->AtEndOfFrame(Delegate(this, &AbstractModelBadge::UpdateProgress));
}

// Needs no badge, so that Show's callback can still call it once the badge is gone.
static void EndBadgeFlow() {
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::MAP_EVENT_BADGE_COMPLETE);
}

void AbstractModelBadge::Show() {
    Animator &flow = ServiceRef<IGameController>()->StateAnimator();
    const IComponentHolder *model = Model();
    const auto popups = model ? model->GetComponent<IDefaultPopupFlow>() : nullptr;
    // Checked before anything is set: without popups nothing would send the completing trigger,
    // and a second tap must not begin another flow during the first.
    if (!popups || flow.GetBool(GameControllerState::BADGE_LOCK))
        return;
    flow.SetBool(GameControllerState::BADGE_LOCK, true);
    flow.SetTrigger(GameControllerState::MAP_EVENT_BADGE);
    // Ends the flow of popups even if the badge is gone by then, so that the map goes on.
    popups->Begin([badge = Ref(this)] { badge ? badge->OnUIFlowComplete() : EndBadgeFlow(); },
                  std::string(DEFAULT_ANALYTICS_SOURCE));
}

// Overrides should call this one too, as it sets the trigger that lets the map go on.
void AbstractModelBadge::OnUIFlowComplete() {
    // The badge has to show what was claimed in the popups.
    if (IsActiveAndEnabled())
        UpdateProgress();
    EndBadgeFlow();
}

void AbstractBadge::Describe(TypeDescription<AbstractBadge> type) {
    using Self = AbstractBadge;
    type.Base<AbstractComponentBinder>().Interface<IWendalMapBadge>().Abstract().Fields<&Self::_noScaleOnPress>();
}
void AbstractBadgeWithId::Describe(TypeDescription<AbstractBadgeWithId> type) { type.Base<AbstractBadge>().Abstract(); }
void AbstractModelBadge::Describe(TypeDescription<AbstractModelBadge> type) {
    type.Base<AbstractBadgeWithId>().Abstract();
}

}
