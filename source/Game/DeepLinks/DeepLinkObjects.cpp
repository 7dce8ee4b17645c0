/*
 * Implements three kinds of link targets: a live event, a popup and the shop. Each can be asked
 * whether it is valid, and each opens its feature through another service, handing over the
 * callback that runs when the player is done. An event or popup is checked again when it is
 * opened, since its state may have changed after an earlier check. If opening returns false, the
 * callback isn't run, so the caller has to go on by itself.
 */
#include "Game/DeepLinks/DeepLinkObjects.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/Events/StoreEvents.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/Validators.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Live events ---

bool EventDeepLinkObject::IsModelValid(const IEventModel &eventModel, const Dictionary &) const {
    // Subclasses can override this to look at the link's data, too. ValidEvent applies HasPassed
    // in any case.
    return eventModel.IsActive();
}

// Whether the event is over, and has no prize left to claim. One second left counts as over, too: until the servers'
// time is known, TimeLeft() may return that for an event that has ended.
static bool HasPassed(IEventModel &event) {
    // In milliseconds. An event with 1000 left has passed unless its state is CLAIM, and one with
    // 1001 left has not. An event without a standardized layer never counts as passed.
    constexpr int64_t lastSecond = 1000;
    const auto *layer = IStandardizedEventLayer::GetLayerFromModel(&event);
    return layer && event.TimeLeft() <= lastSecond && layer->CurrentState() != PlayerFacingStates::CLAIM;
}

// Takes the first match in the manager's order. An asset without an event class, or a missing
// manager, gives null.
IEventModel *EventDeepLinkObject::ValidEvent(const Dictionary &data) const {
    const ServiceRef<IEventModelManager> events;
    if (events && eventTypeName)
        for (IEventModel *event : events->GetEventsByType(*eventTypeName))
            if (IsModelValid(*event, data) && !HasPassed(*event))
                return event;
    return nullptr;
}

bool EventDeepLinkObject::TryApplyDeepLink(const Dictionary &data, Action onComplete) {
    IEventModel *event = ValidEvent(data);
    // A valid event may lack this component. Then IsValid is true, but the link can't be opened.
    auto *flow = event ? event->GetComponent<IDefaultPopupFlow>() : nullptr;
    if (flow)
        flow->Begin(std::move(onComplete), "deeplink");
    return flow != nullptr;
}

// --- Popups ---

bool PopupDeepLinkObject::IsValid(const Dictionary &) const { return popupConfig && validator && validator->IsValid(); }

// The check also guards the use of popupConfig below, which may be null.
bool PopupDeepLinkObject::TryApplyDeepLink(const Dictionary &data, Action callback) {
    if (!IsValid(data))
        return false;
    const auto popup = popupConfig->Create<PopupConfig>();
    popup->AnalyticsSource = "deeplink";
    // The watch begins before the popup is requested, so that even a popup that closes at once is
    // noticed. If the request is refused, the watch is cancelled and the callback stays unused.
    // The callback ignores the result that the watch reports.
    watch.Begin(popup, {[callback](bool) { callback(); }});
    const bool isComing = Services::Popup()->DisplayImmediate(popup);
    if (!isComing)
        watch.Cancel();
    return isComing;
}

// --- The shop ---

bool StoreDeepLinkObject::TryApplyDeepLink(const Dictionary &, Action callback) {
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    request.TargetSectionId = section;
    request.CompleteActions = {std::move(callback)};
    Services::Event()->Dispatch(request);
    // Means that the request was sent. The link's data plays no part in it.
    return true;
}

// --- Descriptions ---

void AbstractDeepLinkObject::Describe(TypeDescription<AbstractDeepLinkObject> type) {
    type.Base<DataAsset>().Abstract();
}
void EventDeepLinkObject::Describe(TypeDescription<EventDeepLinkObject> type) {
    type.Base<AbstractDeepLinkObject>().Fields<&EventDeepLinkObject::eventTypeName>();
}
void PopupDeepLinkObject::Describe(TypeDescription<PopupDeepLinkObject> type) {
    type.Base<AbstractDeepLinkObject>().Fields<&PopupDeepLinkObject::popupConfig, &PopupDeepLinkObject::validator>();
}
void StoreDeepLinkObject::Describe(TypeDescription<StoreDeepLinkObject> type) {
    type.Base<AbstractDeepLinkObject>().Fields<&StoreDeepLinkObject::section>();
}
DESCRIBED_TYPE(AbstractDeepLinkObject, "Tarrowby.AbstractDeepLinkObject")
DESCRIBED_TYPE(EventDeepLinkObject, "Tarrowby.EventDeepLinkObject")
DESCRIBED_TYPE(PopupDeepLinkObject, "Tarrowby.PopupDeepLinkObject")
DESCRIBED_TYPE(StoreDeepLinkObject, "Tarrowby.StoreDeepLinkObject")

}
