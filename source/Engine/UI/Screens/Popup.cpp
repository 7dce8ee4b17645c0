/*
 * Runs a popup from its config to its answer, and sends the events that tell the rest of the
 * program about it. Setup must come first, since displaying and closing both read the stored
 * config. Affirmative and Close start the hide animation, and OnClosed finishes the job when it
 * ends: it runs the actions for the answer, cleans up the config and sends the closing event.
 * ForceClose reaches the same end without animation. Answer buttons find their popup among their
 * parents, while the click dispatcher looks for it on its own object.
 */
#include "Engine/UI/Screens/Popup.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/CanvasViewType.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

// --- Configurations ---

PopupConfig::~PopupConfig() = default;

void PopupConfig::Describe(TypeDescription<PopupConfig> type) {
    type.Base<CanvasViewConfig>()
        .Fields<&PopupConfig::usePooling, &PopupConfig::AnalyticsName, &PopupConfig::AnalyticsSource>();
}
DESCRIBED_TYPE(PopupConfig, "Norvex.PopupConfig")

void GenericPopupConfig::Describe(TypeDescription<GenericPopupConfig> type) {
    type.Base<PopupConfig>()
        .Fields<&GenericPopupConfig::title, &GenericPopupConfig::mainText, &GenericPopupConfig::affirmativeText>();
}
DESCRIBED_TYPE(GenericPopupConfig, "Norvex.GenericPopupConfig")

NoConnectionPopupConfig::NoConnectionPopupConfig() {
    // The type selects the template, so callers need not set it.
    type = UserInterface::CanvasViewType::NO_CONNECTION;
    Priority = PopupPriority::High;
}

void NoConnectionPopupConfig::Describe(TypeDescription<NoConnectionPopupConfig> type) { type.Base<PopupConfig>(); }
DESCRIBED_TYPE(NoConnectionPopupConfig, "Norvex.NoConnectionPopupConfig")

// --- Popups ---

AbstractPopup::~AbstractPopup() = default;

// Both flags are reset because a popup object can be used again: an earlier yes would otherwise
// choose the wrong actions. OnOpening and the onSetup listeners run before the virtual Setup, so
// they can read the config but not what Setup fills in. If the result is false, isOpen stays true,
// which lets ForceClose still run OnClosed.
bool AbstractPopup::Setup(std::shared_ptr<PopupConfig> newConfig) {
    config = std::move(newConfig);
    SetViewConfig(config);
    isOpen = true;
    affirmativeClick = false;
    OnOpening();
    onSetup.Invoke();
    return Setup();
}

void AbstractPopup::Display() {
    Host()->SetActive(true);
    CanvasView::Display();
    if (onDisplaySoundDefinition)
        Services::Sound()->PlaySound(onDisplaySoundDefinition.Get(), 0.5f);
    DispatchPopupDisplayedEvent();
}

void AbstractPopup::DispatchPopupDisplayedEvent() {
    PopupDisplayedEvent event(this);
    // If AnalyticsName is empty, ItemID() falls back to the name of the popup's object.
    event.itemID = config->AnalyticsName;
    event.Source = config->AnalyticsSource;
    event.Data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

void AbstractPopup::Hide(Action onHideComplete) {
    Services::Event()->Dispatch(CanvasViewHideBegin(this));
    CanvasView::Hide(std::move(onHideComplete));
}

// Only the first answer counts.
void AbstractPopup::Affirmative() {
    if (!isOpen || Hiding())
        return;
    // Must be set before Close, because OnClosed reads it later to choose between the two lists of
    // actions.
    affirmativeClick = true;
    Close();
}

void AbstractPopup::Close() {
    if (!isOpen || Hiding())
        return;
    // OnClosed waits for the end of the hide animation, while the vibration below plays as soon as
    // closing starts. Until then IsOpen() stays true, and Hiding() is what turns away further
    // answers.
    Hide(Delegate(this, &AbstractPopup::OnClosed));
    if (const ServiceRef<VibrationService> vibration; vibration)
        vibration->PlayUIInteractionVibration();
}

void AbstractPopup::ForceClose() {
    // A popup whose Setup refused the config was never shown, so there may be nothing to hide, but
    // its close must still be completed.
    if (IsShowing())
        HideView();
    OnClosed();
}

void AbstractPopup::OnClosed() {
    // Lets only the first call through. If ForceClose interrupts a hide animation whose callback
    // also arrives, the actions still run once. Clearing the flag before the actions also means
    // that they find the popup no longer open.
    if (!std::exchange(isOpen, false))
        return;
    // Created before the actions run, so that it holds the config that is closing now, but sent
    // last, so that its handlers see the effects of the actions and of Cleanup.
    PopupClosedEvent event(this);
    event.itemID = config->AnalyticsName;
    // Copied because an action may replace the list that it is in.
    const std::vector<Action> actions = affirmativeClick ? config->affirmativeActions : config->closeActions;
    for (const Action &action : actions)
        Guarded(action);
    config->Cleanup();
    Services::Event()->Dispatch(event);
}

void AbstractPopup::SetComponentsEnabledState(bool isEnabled) {
    CanvasView::SetComponentsEnabledState(isEnabled);
    // Switched together with the components, so that the popup's graphics take pointer input only
    // while they are enabled.
    if (const auto raycaster = GetComponent<GraphicRaycaster>())
        raycaster->SetEnabled(isEnabled);
}

void AbstractPopup::Describe(TypeDescription<AbstractPopup> type) {
    type.Base<CanvasView>()
        .Fields<&AbstractPopup::onDisplaySoundDefinition, &AbstractPopup::onSetup>()
        .Methods<&AbstractPopup::Affirmative, &AbstractPopup::Close>();
}
DESCRIBED_TYPE(AbstractPopup, "Norvex.AbstractPopup")

void PopupAnswerButton::OnCreated() {
    Require(GetComponent<Button>(), "button").Clicked.Add(Delegate(this, &PopupAnswerButton::Answer));
}

void PopupAnswerButton::Answer() {
    // Clicks reach this component even while it is disabled. Another one answers them then.
    if (!IsEnabled())
        return;
    // Looked up at each click rather than stored, so the button answers for the popup it is under
    // at that moment.
    AbstractPopup &popup = Require(GetComponentInParent<AbstractPopup>(), "popup");
    if (isAffirmative)
        popup.Affirmative();
    else
        popup.Close();
}

void PopupAnswerButton::Describe(TypeDescription<PopupAnswerButton> type) {
    type.Base<Component>().Fields<&PopupAnswerButton::isAffirmative>();
}
DESCRIBED_TYPE(PopupAnswerButton, "Norvex.PopupAnswerButton")

void PopupClickEventDispatcher::Dispatch(const Selectable &selectable) { Dispatch(selectable.Name()); }

void PopupClickEventDispatcher::Dispatch(std::string_view identifier) {
    // The popup is null until OnStart has run, or if this object has no popup; such clicks are
    // dropped.
    if (popup)
        DispatchEvent(identifier);
}

void PopupClickEventDispatcher::DispatchWired(const Value &controlOrIdentifier) {
    // Text is the identifier itself; anything else is taken as an object, whose name is used. The
    // text "info" reports "info", and a control named "InfoToggle" reports "InfoToggle".
    Dispatch(controlOrIdentifier.IsText() ? Convert<std::string>(controlOrIdentifier)
                                          : Convert<Ref<Object>>(controlOrIdentifier)->Name());
}

// Subclasses can override this to send another event. Dispatch has already checked that popup is
// set.
void PopupClickEventDispatcher::DispatchEvent(std::string_view identifier) {
    Services::Event()->Dispatch(PopupClickEvent(*popup, identifier));
}

void PopupClickEventDispatcher::Describe(TypeDescription<PopupClickEventDispatcher> type) {
    // Dispatch has two overloads, so designers' wiring uses that name for the one method that
    // accepts either kind of argument.
    type.Base<Component>().Method<&PopupClickEventDispatcher::DispatchWired>("Dispatch");
}
DESCRIBED_TYPE(PopupClickEventDispatcher, "Norvex.PopupClickEventDispatcher")

// --- Events ---

void BasePopupEvent::Reset() {
    BaseCanvasViewEvent::Reset();
    Popup = nullptr;
    PopupConfig = nullptr;
}

void TrackedPopupEvent::Reset() {
    BasePopupEvent::Reset();
    Category = State = "";
    Data.reset();
}

PopupClickEvent::PopupClickEvent(AbstractPopup &popup, std::string_view identifier)
    : TrackedPopupEvent(&popup), Identifier(identifier) {
    // This is the event's own field, filled by the base constructor. It is null if the popup has
    // not been set up yet, and Source then stays empty.
    if (PopupConfig)
        Source = PopupConfig->AnalyticsSource;
}

void PopupClickEvent::Reset() {
    TrackedPopupEvent::Reset();
    Identifier.clear();
}

void PopupDisplayedEvent::Describe(TypeDescription<PopupDisplayedEvent> type) { type.Interface<IGameEvent>(); }
void PopupClickEvent::Describe(TypeDescription<PopupClickEvent> type) { type.Interface<IGameEvent>(); }
void StoreClickEvent::Describe(TypeDescription<StoreClickEvent> type) { type.Interface<IGameEvent>(); }
DESCRIBED_TYPE(PopupDisplayedEvent, "Norvex.PopupDisplayedEvent")
DESCRIBED_TYPE(PopupClickEvent, "Norvex.PopupClickEvent")
DESCRIBED_TYPE(StoreClickEvent, "Norvex.StoreClickEvent")

}
