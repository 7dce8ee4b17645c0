/*
 * Runs an event popup whose look, button text and button action all follow from one player-facing
 * state. Initialize shows the state when the popup is set up, and Affirmative reads it again at
 * the tap, so an event that has moved on in between gets the action for its new state. Start and
 * Claim prefer the event's own ISharedPopupEvent methods and otherwise fall back on its general
 * layer or reward source. Two helper components open a further popup for the same event and show
 * its countdown.
 */
#include "Game/EventKit/Popups/SharedEventPopup.h"

#include "Game/EventKit/Popups/CloseWithEvent.h"
#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/Events/MapEvents.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using namespace Norvex;

// A quest whose time is up stays active until somebody looks at it, so its time is checked, too.
static bool IsOver(const IEventModel &model) {
    // An active quest is over once its time has run out, whereas another active event isn't,
    // whatever its time. EventTimeLeft relies on this to tell an endless event from a finished
    // quest.
    return !model.IsActive() || (dynamic_cast<const IQuestModel *>(&model) && HasTimeRunOut(model));
}

// An event without player-facing states counts as in progress until it is over.
PlayerFacingStates SharedEventPopup::State() const {
    // A provider's state is taken as it is. Without one, only PROGRESS and END are possible, so
    // such an event never gets the start or claim button.
    const auto provider = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(Model());
    if (provider)
        return provider->CurrentState();
    return Model() && !IsOver(*Model()) ? PlayerFacingStates::PROGRESS : PlayerFacingStates::END;
}

void SharedEventPopup::Initialize() {
    const PlayerFacingStates state = State();
    // The look's name is the state's name in lower case: CLAIM shows "claim". Renaming a state
    // therefore means renaming the look in the content, too.
    if (looks)
        looks->Show(ToLower(NameOf(state)));
    if (!caption)
        return;
    // Every state other than the three tested here gets endKey, so there is no separate text for
    // the "locked" look.
    const std::string &key = state == PlayerFacingStates::START      ? startKey
                             : state == PlayerFacingStates::PROGRESS ? progressKey
                             : state == PlayerFacingStates::CLAIM    ? claimKey
                                                                     : endKey;
    caption->SetText(Services::Translation()->Translate(key));
}

void SharedEventPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    if (const auto event = dynamic_cast<ISharedPopupEvent *>(Model()))
        event->PopupShown();
}

void SharedEventPopup::Affirmative() {
    // The state is read before BasePopup::Affirmative closes the popup, as the event may be gone afterwards.
    const PlayerFacingStates state = Model() ? State() : PlayerFacingStates::END;
    // Start and Claim use Model() without a check. They can rely on it because a missing event has
    // been given the state END above.
    if (state == PlayerFacingStates::START)
        Start();
    if (state == PlayerFacingStates::CLAIM)
        Claim();
    BasePopup::Affirmative();
    // Uses the saved state, and asks for the level's popup only after this one has been told to
    // close.
    if (state == PlayerFacingStates::PROGRESS)
        Services::Event()->Dispatch<RequestPreLevelPopup>();
}

void SharedEventPopup::Start() {
    // An ISharedPopupEvent starts in its own way, even if it has a standardized layer as well.
    // popupAfterStart is queued whichever way was taken, before Affirmative closes this popup.
    if (const auto event = dynamic_cast<ISharedPopupEvent *>(Model()))
        event->StartFromPopup();
    else if (IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(Model()))
        layer->StartEvent();
    if (popupAfterStart)
        Services::Popup()->SetNextPopup(popupAfterStart->InstanceFor(Model()->Id()));
}

void SharedEventPopup::Claim() {
    IRewardSource *source = Model()->RewardSource();
    // What ClaimFromPopup returns replaces the event's own reward source, even if it is null, in
    // which case no rewards are shown. The member claimed keeps the object alive, since ShowPopup
    // receives only a raw pointer.
    if (const auto event = dynamic_cast<ISharedPopupEvent *>(Model())) {
        claimed = event->ClaimFromPopup();
        source = claimed.get();
    }
    if (const ServiceRef<IRewardFlowManager> rewards; rewards && source)
        rewards->ShowPopup({source});
}

void EventPopupOpener::OnCreated() {
    if (const auto button = GetComponent<Button>())
        button->Clicked.Add(Delegate(this, &EventPopupOpener::Open));
}

void EventPopupOpener::Open() const {
    // The event's id comes from the configuration of the popup around this object. Outside a
    // popup, or in one whose configuration isn't an EventPopupConfig, a tap does nothing.
    const auto owner = GetComponentInParent<AbstractPopup>();
    const auto config = owner ? std::dynamic_pointer_cast<EventPopupConfig>(owner->Config()) : nullptr;
    if (popup && config)
        Services::Popup()->DisplayImmediate(popup->InstanceFor(config->ID));
}

void EventTimeLeft::OnSecond() {
    const int64_t timeLeft = model->TimeLeft();
    const auto state = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(model.Get());
    // No time left can mean "ended" or "has no end". It counts as endless only if no provider
    // tells the state and the event isn't over: an active non-quest event with 0 left is hidden,
    // but a quest whose time has run out is not.
    const bool isEndless = timeLeft <= 0 && !state && !IsOver(*model);
    // Changes the object only when isEndless changes, so a countdown that designers have switched off stays so.
    if (std::exchange(isHidden, isEndless) != isEndless)
        Host()->SetActive(!isEndless);
    if (isEndless)
        return;
    const ILowTimeProvider *lowTime = model->Find<ILowTimeProvider>();
    // The end is tested before low time, so a provider that still reports low time at 0 doesn't
    // keep the "low" look. Events without an ILowTimeProvider go straight from "running" to
    // "ended".
    if (looks)
        looks->Show(timeLeft <= 0 ? "ended" : lowTime && lowTime->IsOnLowTime() ? "low" : "running");
    if (textUi)
        textUi->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
}

void SharedEventPopupConfig::Describe(TypeDescription<SharedEventPopupConfig> type) { type.Base<EventPopupConfig>(); }
void SharedEventPopup::Describe(TypeDescription<SharedEventPopup> type) {
    type.Base<BasePopup>()
        .Fields<&SharedEventPopup::caption, &SharedEventPopup::startKey, &SharedEventPopup::progressKey,
                &SharedEventPopup::claimKey, &SharedEventPopup::endKey, &SharedEventPopup::popupAfterStart,
                &SharedEventPopup::looks>();
}
void EventPopupOpener::Describe(TypeDescription<EventPopupOpener> type) {
    type.Base<Component>().Fields<&EventPopupOpener::popup>().Methods<&EventPopupOpener::Open>();
}
void EventTimeLeft::Describe(TypeDescription<EventTimeLeft> type) {
    type.Base<AbstractBindableComponent>().Fields<&EventTimeLeft::textUi, &EventTimeLeft::looks>();
}
DESCRIBED_EVENT_POPUP(SharedEventPopupConfig)
DESCRIBED_TYPE(SharedEventPopup, "Tarrowby.SharedEventPopup")
DESCRIBED_TYPE(EventPopupOpener, "Tarrowby.EventPopupOpener")
DESCRIBED_TYPE(EventTimeLeft, "Tarrowby.EventTimeLeft")

}
