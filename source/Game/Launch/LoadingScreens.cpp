/*
 * Finds the screen for a kind of loading, and ties an event's loading screen to the event's model.
 * The screen takes its id from SetEventId, its described field or the IEventCanvasViewContext; if
 * there is none at OnStart, it waits for OnEventActivated. Either way leads to
 * PerformInitialization, which calls OnEventModelResolved at most once. Only the id is kept, and
 * ResolvedModel looks the model up anew at each call.
 */
#include "Game/Launch/LoadingScreens.h"
#include "Game/EventKit/Gem/IGemModel.h"

#include "Game/EventKit/IEventTraits.h"
#include "Game/UI/IEventCanvasViewContext.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

// The pointer leads into customLoadingScreens, so it is valid only while the config lives and the
// list stays unchanged.
const WeakReference *LoadingScreenConfig::GetTemplateForLoadingType(LoadingType loadingType) const {
    const auto found = std::ranges::find(customLoadingScreens, loadingType, &LoadingScreenEntry::loadingType);
    return found == customLoadingScreens.end() ? nullptr : &found->screenTemplate;
}

using EventLoadingScreen = StandardEventModelLoadingScreen<>;

// Uses the type of the actual object, so a derived screen logs under its own type.
Norvex::TypedLogger &EventLoadingScreen::TypedLogger() const {
    return Norvex::Services::GetLogger(Type::OfObject(*this));
}

void EventLoadingScreen::SetEventId(const std::string &eventId) {
    if (isInitialized) {
        TypedLogger().Warn("Cannot set event ID after initialization. Current ID: {0}, Attempted: {1}", id, eventId);
        return;
    }
    // Only stores the id. Before OnStart, this decides which model is looked up there; while the
    // screen waits for an activation, it limits HandleEventActivated to this event.
    id = eventId;
    TypedLogger().Debug("Loading screen event ID set to: {0}", id);
}

void EventLoadingScreen::OnStart() {
    if (!isInitialized)
        InitializeEventModel();
}

// Ends the wait that InitializeEventModel may have begun, so the context no longer calls a
// disabled screen.
void EventLoadingScreen::OnDisabled() {
    if (const Norvex::ServiceRef<IEventCanvasViewContext> context; context)
        context->OnEventActivated.Remove(Delegate(this, &EventLoadingScreen::HandleEventActivated));
}

void EventLoadingScreen::InitializeEventModel() {
    const Norvex::ServiceRef<IEventCanvasViewContext> context;
    // An id that is already set takes precedence over the context's current event.
    if (id.empty() && context)
        id = context->CurrentEventId();
    if (!id.empty())
        PerformInitialization(id);
    else if (context)
        context->OnEventActivated.Add(Delegate(this, &EventLoadingScreen::HandleEventActivated));
}

void EventLoadingScreen::HandleEventActivated(const std::string &newEventId) {
    // With an empty id, the first event to be activated is taken. With the id "a", the activation
    // of "b" is ignored.
    if (id.empty() || id == newEventId)
        PerformInitialization(newEventId);
}

void EventLoadingScreen::PerformInitialization(const std::string &eventId) {
    // The handler stays subscribed after a success, so later activations still get here.
    if (isInitialized)
        return;
    Norvex::IEventModel *model = FindModel(eventId);
    if (!model || !model->IsActive()) {
        TypedLogger().Warn("Event model with id '{0}' {1}", eventId, model ? "is not active" : "not found");
        return;
    }
    // Both fields must be set before OnEventModelResolved, as ResolvedModel gives null without
    // isInitialized and searches by id.
    isInitialized = true;
    id = eventId;
    OnEventModelResolved();
}

Norvex::IEventModel *EventLoadingScreen::FindModel(const std::string &eventId) const {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    if (Norvex::IEventModel *model = events ? events->GetEventById(eventId) : nullptr) {
        // The two sources differ for a model of the wrong kind: one from IEventModelManager
        // throws, while one from IGemModelManager counts as not found.
        if (!Fits(*model))
            throw CastError(Format("The event {0} is not of the kind that {1} shows", eventId, Name()));
        return model;
    }
    const Norvex::ServiceRef<IGemModelManager> userEvents;
    auto *model = dynamic_cast<Norvex::IEventModel *>(userEvents ? userEvents->GetById(eventId) : nullptr);
    return model && Fits(*model) ? model : nullptr;
}

// --- Descriptions ---

void LoadingScreenConfig::LoadingScreenEntry::Describe(TypeDescription<LoadingScreenEntry> type) {
    // The name is given by hand because "template" is a C++ keyword and can't be a member's name.
    type.Fields<&LoadingScreenEntry::loadingType>().Field<&LoadingScreenEntry::screenTemplate>("template");
}
void LoadingScreenConfig::Describe(TypeDescription<LoadingScreenConfig> type) {
    type.Base<DataAsset>().Fields<&LoadingScreenConfig::customLoadingScreens>();
}
void EventLoadingScreen::Describe(TypeDescription<EventLoadingScreen> type) {
    type.Base<Component>().Fields<&EventLoadingScreen::id>();
}
DESCRIBED_TYPE(LoadingScreenConfig, "Tarrowby.LoadingScreenConfig")
DESCRIBED_TYPE(EventLoadingScreen, "Tarrowby.StandardEventModelLoadingScreen")

}
