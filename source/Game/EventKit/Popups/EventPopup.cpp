/*
 * Ties a popup to the model of its live event and adds the event's details to the popup's
 * analytics. Setup looks up the model by the configuration's id, hands it to the component drivers
 * and then lets the popup fill itself. Display relies on the model that Setup stored: with one it
 * shows the popup, without one it cleans up and reports the popup as closed.
 */
#include "Game/EventKit/Popups/EventPopup.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/EventKit/Popups/CloseWithEvent.h"
#include "Game/UI/BackButton.h"

namespace Tarrowby {

using namespace Norvex;

// The default argument is evaluated where the function is called, so the log entry points at the
// caller and not at this helper.
static void ReportMissingEvent(const AbstractPopup &popup, const std::string &of,
                               CallSite site = std::source_location::current()) {
    Services::GetLogger(Type::OfObject(popup)).Error({"Event Model is null for " + of, site});
}

template <std::derived_from<GamePopup> TBase>
IEventModel *PopupOfEvent<TBase>::GetEventById(const std::string &id) const {
    const ServiceRef<IEventModelManager> events;
    return events ? events->GetEventById(id) : nullptr;
}

template <std::derived_from<GamePopup> TBase>
bool PopupOfEvent<TBase>::Setup() {
    SetModel(GetEventById(EventId()));
    if (!Model()) {
        ReportMissingEvent(*this, "id " + EventId());
        return false;
    }
    // OnLateUpdate only ever hides these parts, so a popup that is opened again needs them
    // switched back on here.
    for (const Ref<SceneObject> &part : whileRunning)
        part->SetActive(true);
    SetupDrivers();
    Initialize();
    return true;
}

template <std::derived_from<GamePopup> TBase>
void PopupOfEvent<TBase>::OnLateUpdate() {
    // Without a model the parts stay as they are.
    for (const Ref<SceneObject> &part : whileRunning)
        if (Model() && HasTimeRunOut(*Model()))
            part->SetActive(false);
}

template <typename DriverModel>
static void HandToDrivers(const Component &popup, IEventModel *model) {
    // A model that isn't a DriverModel is passed over silently. One that implements both
    // interfaces used in SetupDrivers reaches the drivers of both kinds. Canvas drivers are left
    // out.
    if (const auto typed = dynamic_cast<DriverModel *>(model))
        for (auto *driver : popup.GetComponentsInChildren<AbstractComponentDriver<DriverModel *>>(true))
            if (!dynamic_cast<AbstractCanvasComponentDriver<DriverModel *> *>(driver))
                driver->SetupComponents(typed);
}

template <std::derived_from<GamePopup> TBase>
void PopupOfEvent<TBase>::SetupDrivers() {
    HandToDrivers<IEventModel>(*this, Model());
    HandToDrivers<IBaseQuestModel>(*this, Model());
}

template <std::derived_from<GamePopup> TBase>
void PopupOfEvent<TBase>::Display() {
    if (Model()) {
        TBase::Display();
        return CloseWithEvent(*this, Model());
    }
    ReportMissingEvent(*this, std::same_as<TBase, GamePopup> ? "id " + EventId() : "popup " + this->Name());
    // The popup isn't shown on this path, so the configuration is cleaned up here and the closed
    // event is sent by hand, after Close.
    if (const std::shared_ptr<PopupConfig> config = AbstractPopup::Config())
        config->Cleanup();
    this->Close();
    Services::Event()->Dispatch(PopupClosedEvent(this));
}

// The member templates are defined in this .cpp file, so each base in use needs its own
// instantiation here; another base would fail to link.
template class PopupOfEvent<GamePopup>;
template class PopupOfEvent<TwoLayoutPopup>;

// --- Analytics ---

std::string EventPopup::GetPlayerFacingState() const {
    const auto provider = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(Model());
    return provider ? NameOf(provider->CurrentState()) : "not_standardized";
}

// Takes the event by value and completes that copy before sending it. The configuration must be
// set, as its AnalyticsSource is read without a check.
template <typename Event>
void EventPopup::Tell(Event event) const {
    event.Category = dynamic_cast<const IPVPModel *>(Model()) ? "pvp" : "event";
    event.State = GetPlayerFacingState();
    event.Data = GetAnalyticsData();
    event.Source = Config()->AnalyticsSource;
    Services::Event()->Dispatch(event);
}

void EventPopup::DispatchPopupDisplayedEvent() { Tell(PopupDisplayedEvent(this)); }

void EventPopup::OnButtonClickedForTracking(Button &button) {
    if (Config())
        Tell(PopupClickEvent(*this, ClickIdentifierOf(button)));
}

void EventPopup::DispatchAndroidBackButtonEvent() {
    Tell(PopupClickEvent(*this, AndroidBackButtonPopupHandler::ANDROID_BACK_BUTTON_CLOSE));
}

void EventPopup::Describe(TypeDescription<EventPopup> type) { type.Base<PopupOfEvent<GamePopup>>(); }

}
