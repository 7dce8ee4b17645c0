/*
 * Connects a screen to its live event, whichever of the two is ready first. OnEnabled and OnStart
 * try to find the event at once, and if the context has no current event, OnEnabled also waits for
 * an activation. All routes end in PerformInitialization, which accepts only an active event of a
 * fitting class and then calls OnEventModelResolved.
 */
#include "Game/EventKit/Popups/StandardEventModelCanvasView.h"
#include "Game/EventKit/Gem/IGemModel.h"

#include "Game/EventKit/IEventTraits.h"
#include "Game/UI/IEventCanvasViewContext.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The default argument is evaluated where the function is called, so the log names the caller's
// place and not this one.
static void WarnOfEventScreen(const std::string &message, Norvex::CallSite site = std::source_location::current()) {
    Norvex::Services::GetLogger<EventModelCanvasView>().Warn({message, site});
}

void EventModelCanvasView::SetEventId(const std::string &eventId) {
    if (eventModel)
        return WarnOfEventScreen("Cannot set event ID after initialization. Current ID: " + id +
                                 ", Attempted: " + eventId);
    id = eventId;
    Norvex::Services::GetLogger<EventModelCanvasView>().Debug("Event ID set to: {0}", id);
}

void EventModelCanvasView::OnEnabled() {
    CanvasView::OnEnabled();
    const Norvex::ServiceRef<IEventCanvasViewContext> context;
    if (!context)
        return;
    // Nothing is resolved here without a current event, but an id that was set beforehand still
    // gets its chance in OnStart.
    if (context->CurrentEventId().empty()) {
        context->OnEventActivated.Add({this, &EventModelCanvasView::HandleEventActivated});
        return;
    }
    if (id.empty())
        id = context->CurrentEventId();
    InitializeEventModel();
}

void EventModelCanvasView::OnDisabled() {
    if (const Norvex::ServiceRef<IEventCanvasViewContext> context; context)
        context->OnEventActivated.Remove({this, &EventModelCanvasView::HandleEventActivated});
    CanvasView::OnDisabled();
}

void EventModelCanvasView::OnStart() {
    CanvasView::OnStart();
    // Tries again for a screen that OnEnabled left without an event, for instance because there
    // was no context.
    if (!eventModel)
        InitializeEventModel();
}

void EventModelCanvasView::InitializeEventModel() {
    const Norvex::ServiceRef<IEventCanvasViewContext> context;
    // The context's current event goes before the screen's own id, which serves only if the
    // context is missing or has none.
    const std::string eventId = context && !context->CurrentEventId().empty() ? context->CurrentEventId() : id;
    if (eventId.empty())
        WarnOfEventScreen("Event ID is not set. Cannot resolve event model.");
    else
        PerformInitialization(eventId);
}

void EventModelCanvasView::HandleEventActivated(const std::string &newEventId) {
    // A screen with an id ignores the activation of other events. One without an id takes the
    // first that can be resolved, and from then on has that event's id.
    if (id.empty() || id == newEventId)
        PerformInitialization(newEventId);
}

void EventModelCanvasView::PerformInitialization(const std::string &eventId) {
    // Keeps OnEventModelResolved from running twice for the same event. If the event has gone,
    // eventModel is null and the same id is looked up anew.
    if (eventModel && id == eventId)
        return;
    Norvex::IEventModel *model = FindModel(eventId);
    if (!model)
        return WarnOfEventScreen("Event model with id '" + eventId + "' not found");
    if (!model->IsActive())
        return WarnOfEventScreen("Event model with id '" + eventId + "' is not active");
    // Both are set only after all checks, so a failed attempt leaves the screen as it was and a
    // later activation can succeed. They must be set before the call below, in which subclasses
    // may read the event.
    id = eventId;
    eventModel = model;
    OnEventModelResolved();
}

Norvex::IEventModel *EventModelCanvasView::FindModel(const std::string &eventId) const {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    // An event of the wrong class doesn't end the search: the gem models are still asked for the
    // same id.
    if (Norvex::IEventModel *model = events ? events->GetEventById(eventId) : nullptr; model && Fits(*model))
        return model;
    const Norvex::ServiceRef<IGemModelManager> gems;
    auto *model = dynamic_cast<Norvex::IEventModel *>(gems ? gems->GetById(eventId) : nullptr);
    return model && Fits(*model) ? model : nullptr;
}

void EventModelCanvasView::Describe(TypeDescription<EventModelCanvasView> type) {
    type.Base<CanvasView>().Abstract().Fields<&EventModelCanvasView::id>();
}
DESCRIBED_TYPE(EventModelCanvasView, "Tarrowby.EventModelCanvasView")

}
