/*
 * Arms and puts away the boosters that the player aims at the board, and keeps their buttons up to
 * date. Purchases, rewards and changes of stock lead to Refresh, which redraws a button from the
 * inventory. A tap runs through OnClicked to Toggle, which flips isEnabled, announces it with an
 * event and locks the sibling buttons through isGrayedOut. Using the booster, a matching blockade
 * or blocked input also disarms it. OnCreated subscribes to the events, while Bind and Unbind
 * attach and detach the stock listener, the sale tag and the reward boost. A purchase only sets
 * pendingToggle, and the arming follows once play goes on.
 */
#include "Game/Hud/InLevelBoosterButton.h"

#include "Engine/Services/EngineEvents.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/RewardBoost/IBoostARewardManager.h"
#include "Game/Rewards/UnseenRewards.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Subscribes here and not in Bind, so an unbound button still gets these events. PendingToggle
// therefore checks isBound before it arms anything.
void InLevelBoosterButton::OnCreated() {
    AbstractBindableComponent::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<BoosterUseStartEvent>(this, &InLevelBoosterButton::OnBoosterUseStart);
    events->AddEventHandler<Norvex::StartBlockadeEvent>(this, &InLevelBoosterButton::OnStartBlockade);
    events->AddEventHandler<MatchGame::InputStateChangeEvent>(this, &InLevelBoosterButton::OnInputChange);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &InLevelBoosterButton::OnLevelLoadComplete);
    events->AddEventHandler<EnableUnlimitedBooster>(this, &InLevelBoosterButton::Refresh);
    events->AddEventHandler<AddBoostersFromTutorial>(this, &InLevelBoosterButton::Refresh);
    events->AddEventHandler<Norvex::PurchaseSuccessEvent>(this, &InLevelBoosterButton::Refresh);
    events->AddEventHandler<Norvex::RewardGrantedEvent>(this, &InLevelBoosterButton::Refresh);
    events->AddEventHandler<PurchaseBoosterFromPopup>(this, &InLevelBoosterButton::OnPurchaseBoosterFromPopup);
    // Either of these two events may come first after a purchase. Both lead to the same check,
    // which acts only once per purchase.
    events->AddEventHandler<MatchGame::EnterPlayGameBehaviour>(this, &InLevelBoosterButton::OnCheckPendingToggle);
    events->AddEventHandler<ShowGameTutorials>(this, &InLevelBoosterButton::OnCheckPendingToggle);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &InLevelBoosterButton::OnLevelUnloadComplete);
    events->AddEventHandler<BoosterCancelSuggestion>(this, &InLevelBoosterButton::CancelSuggestion);
    events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &InLevelBoosterButton::CancelSuggestion);
    if (const auto target = GetComponent<Norvex::AbstractTutorialComponent>())
        target->SetSubId(boosterName);
}

// --- Display ---

IBooster *InLevelBoosterButton::Booster() const {
    // The result may be null, so callers test it before use.
    return Norvex::ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[boosterName];
}

int32_t InLevelBoosterButton::Count() const {
    const IBooster *booster = Booster();
    return booster ? booster->Quantity() : 0;
}

// Draws everything from the current stock, so it can be called at any time and as often as needed.
// With 3 boosters, one of them in a closed chest, the labels show 2.
void InLevelBoosterButton::Refresh() {
    const IBooster *booster = Booster();
    // Leaves out boosters in chests that are still closed.
    const int32_t count = Count() - UnseenRewards::SecretAmount(boosterName);
    const bool isUnlimited = booster && booster->IsUnlimitedModifierActive();
    boosterImage->SetSprite(activeBoosterSprite.Get());
    for (const Ref<Label> &label : {itemCountText, selectedItemCountText}) {
        if (label)
            label->SetText(std::to_string(count));
    }
    // The number's badge gives way to the plus or sale tag at zero, and to the unlimited image
    // while that modifier is active.
    for (const Ref<SceneObject> &badge : {itemCountImage, selectedItemCountImage}) {
        if (badge)
            badge->SetActive(count > 0 && !isUnlimited);
    }
    unlimitedImage->SetActive(isUnlimited);
    plusImage->SetActive(count < 1 && !saleTag.IsShown());
}

void InLevelBoosterButton::Suggest(bool suggest) {
    // Remembered even without an animator, since Bind repeats the suggestion from this flag.
    shouldSuggest = suggest;
    if (!suggestAnimator)
        return;
    // Clears the opposite trigger first, so that one still waiting can't undo the new state.
    suggestAnimator->ResetTrigger(suggest ? "Negative" : "Affirmative");
    suggestAnimator->SetTrigger(suggest ? "Affirmative" : "Negative");
}

void InLevelBoosterButton::Bind() {
    isBound = true;
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    const MatchGame::AbstractLevelDefinition *level = levels->LoadedLevel();
    // Without a loaded level there is nothing to forbid the booster, so the button stays visible.
    Host()->SetActive(!level || level->IsBoosterAllowedInLevel(boosterName));
    // Must come before Refresh, which asks the tag whether it is shown to decide about the plus.
    saleTag.Follow(saleTagImage.Get(), boosterName);
    if (const Norvex::ServiceRef<IBoostARewardManager> boosts; boosts)
        boosts->RegisterBooster(boosterName, *this);
    ListenToStock(true);
    Refresh();
    // The flag is read again when the action runs. If the suggestion is cancelled in the meantime,
    // the animator gets "Negative" and not an outdated "Affirmative".
    if (shouldSuggest)
        Services::Async()->OnNextFrame(Action(this, [this] { Suggest(shouldSuggest); }));
}

void InLevelBoosterButton::Unbind() {
    isBound = false;
    // Undoes the hiding by Bind, which decides anew for the next level.
    Host()->SetActive(true);
    saleTag.Release();
    if (const Norvex::ServiceRef<IBoostARewardManager> boosts; boosts)
        boosts->UnregisterBooster(boosterName, *this);
    ListenToStock(false);
    Refresh();
}

void InLevelBoosterButton::ListenToStock(bool listens) {
    IBooster *booster = Booster();
    if (!booster)
        return;
    const auto refresh = Delegate(this, &InLevelBoosterButton::OnStockChanged);
    // Removing first keeps a repeated Bind from adding a second listener, which would refresh the
    // button twice for each change.
    booster->RemoveListener(refresh);
    if (listens)
        booster->AddListener(refresh);
}

// --- Arming the booster ---

void InLevelBoosterButton::OnClicked() {
    // Ignores the tap if the booster may not be used now. But an armed one can be put away even while the input is
    // blocked.
    if (isGrayedOut || (inputBlocked && !isEnabled))
        return;
    // Reaches the other booster buttons too, so a tap on one ends the suggestion on all that
    // listen.
    Services::Event()->Dispatch<BoosterCancelSuggestion>();
    if (Count() > 0) {
        Toggle();
        return onToggled.Invoke();
    }
    // Nothing is left to arm, so the tap is meant for the store. It is dropped while the board is
    // still resolving.
    const Norvex::ServiceRef<InputControllerService> input;
    if (input && input->InputController().InputState() == MatchGame::InputState::RESOLVING)
        return;
    RequestStoreOpen request;
    request.EntryPoint = boosterName;
    Services::Event()->Dispatch(request);
}

void InLevelBoosterButton::Toggle() {
    if (isEnabled)
        ToggleBoosterButtonOff(true);
    else
        ToggleBoosterButtonOn(true);
    Refresh();
}

bool InLevelBoosterButton::PutAway() {
    if (!isEnabled)
        return false;
    // Toggle can only disarm here, because isEnabled was just checked. The cancel event is sent as
    // with a tap.
    Toggle();
    return true;
}

void InLevelBoosterButton::ToggleBoosterButtonOn(bool dispatchSelectedEvent) {
    // Marks the booster as armed first: the event changes the board's input, to which this button reacts.
    isEnabled = true;
    if (dispatchSelectedEvent) {
        BoosterInputEnableEvent event;
        event.BoosterId = boosterName;
        Services::Event()->Dispatch(event);
    }
    SetOtherButtonsGrayOutState(true);
    toggeledParticleEffect->SetActive(true);
}

void InLevelBoosterButton::ToggleBoosterButtonOff(bool dispatchCanceledEvent) {
    isEnabled = false;
    // OnBoosterUseStart passes false, because a booster that was used has not been cancelled.
    if (dispatchCanceledEvent) {
        BoosterUseCanceledEvent event;
        event.BoosterId = boosterName;
        Services::Event()->Dispatch(event);
    }
    SetOtherButtonsGrayOutState(false);
    toggeledParticleEffect->SetActive(false);
}

void InLevelBoosterButton::SetGreyedOutState(bool greyedOut) {
    Refresh();
    // The flag only makes OnClicked drop taps; Refresh doesn't read it, so the look stays the
    // same.
    isGrayedOut = greyedOut;
}

void InLevelBoosterButton::SetOtherButtonsGrayOutState(bool greyedOut) {
    Refresh();
    for (InLevelBoosterButton *sibling : GetTransform()->Parent()->GetComponentsInChildren<InLevelBoosterButton>()) {
        // The search from the parent finds this button as well. It must stay usable, or a second
        // tap couldn't put the booster away.
        if (sibling != this)
            sibling->SetGreyedOutState(greyedOut);
    }
}

// --- After a purchase ---

void InLevelBoosterButton::OnPurchaseBoosterFromPopup(PurchaseBoosterFromPopup &event) {
    // Only a button that is active takes the purchase, so a hidden one for the same booster
    // doesn't arm it as well.
    if (IsActiveAndEnabled() && event.BoosterName == boosterName)
        pendingToggle = true;
}

void InLevelBoosterButton::OnCheckPendingToggle() {
    // Reads and clears the flag in one step, so the second of the two events finds nothing to do.
    if (!std::exchange(pendingToggle, false))
        return;
    // Ends a routine that is still waiting, as two of them would toggle twice and leave the
    // booster unarmed.
    arming.Stop();
    arming = StartRoutine(PendingToggle());
}

Routine InLevelBoosterButton::PendingToggle() {
    const Norvex::ServiceRef<InputControllerService> input;
    // Arming changes the board's input, so this looks once per frame until the controller accepts
    // a new state.
    while (!input->InputController().CanSetInputState())
        co_await NextFrame();
    // The button may have been unbound during the wait.
    if (isBound)
        Toggle();
}

// A bought booster that hasn't been armed yet must not be armed in the next level.
void InLevelBoosterButton::OnLevelUnloadComplete() {
    pendingToggle = false;
    // The flag is already cleared once the routine has started, so the waiting routine has to be
    // stopped separately.
    arming.Stop();
}

// --- During a level ---

void InLevelBoosterButton::OnBoosterUseStart(BoosterUseStartEvent &event) {
    // Several buttons hear this event. Only the armed one with the right name pays for the
    // booster.
    if (!isEnabled || event.BoosterId != boosterName)
        return;
    if (IBooster *booster = Booster()) {
        const bool isFree = booster->IsUnlimitedModifierActive();
        // Takes one booster. The two flags are opposites: Use(true, false) normally, and
        // Use(false, true) while the booster is unlimited.
        booster->CreateTrackableBooster(std::string(Boosters::INGAME_BOOSTERS), 1, false, false).Use(!isFree, isFree);
        Norvex::ServiceRef<User>()->ApplyChanges();
    }
    ToggleBoosterButtonOff(false);
}

void InLevelBoosterButton::OnStartBlockade(Norvex::StartBlockadeEvent &event) {
    // Compares the whole mask and not single bits. With the default of 4, a blockade with mask 4
    // disarms the booster, but one with mask 6 doesn't.
    if (isEnabled && event.Mask == blockadeMask)
        Toggle();
}

void InLevelBoosterButton::OnInputChange(MatchGame::InputStateChangeEvent &event) {
    using MatchGame::InputState;
    inputBlocked = event.InputStateTo == InputState::DISABLED || event.InputStateTo == InputState::RESOLVING ||
                   event.InputStateTo == InputState::POWER;
    // Relies on the order of the enum: besides SWAP, states with a higher value than POWER count
    // as open. So SWAP to DISABLED puts an armed booster away, while POWER to DISABLED leaves it
    // armed.
    const bool wasOpen = event.InputStateFrom == InputState::SWAP || event.InputStateFrom > InputState::POWER;
    if (inputBlocked && wasOpen && isEnabled)
        Toggle();
}

void InLevelBoosterButton::OnLevelLoadComplete() {
    // Drops a lock left over from the previous level.
    isGrayedOut = false;
    // These subscriptions end with the boards.
    for (MatchGame::BoardController *board :
         Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->Boards()) {
        board->Commands().Subscribe(Delegate(this, &InLevelBoosterButton::OnGenericAlert));
        board->Commands().Subscribe(Delegate(this, &InLevelBoosterButton::OnResolveEnd));
    }
}

void InLevelBoosterButton::OnGenericAlert(MatchGame::GenericAlert &command) {
    // Alerts from other senders, or from none, give a null pointer here and are ignored.
    // OnResolveEnd lifts the lock again.
    if (dynamic_cast<const MatchGame::Shuffle *>(command.dispatchedBy))
        SetGreyedOutState(true);
}

void InLevelBoosterButton::OnResolveEnd(MatchGame::ResolveEnd &) { SetGreyedOutState(false); }

void InLevelBoosterButton::Describe(TypeDescription<InLevelBoosterButton> type) {
    using Self = InLevelBoosterButton;
    // Leaves out the running state, such as isEnabled and pendingToggle, which starts from the
    // defaults in the class.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::boosterName, &Self::activeBoosterSprite, &Self::boosterImage, &Self::itemCountText,
                &Self::itemCountImage, &Self::unlimitedImage, &Self::plusImage, &Self::toggeledParticleEffect,
                &Self::boosterButton, &Self::suggestAnimator, &Self::onToggled, &Self::selectedItemCountText,
                &Self::selectedItemCountImage, &Self::saleTagImage, &Self::blockadeMask>()
        .Methods<&Self::OnClicked>();
}
DESCRIBED_TYPE(InLevelBoosterButton, "Tarrowby.UI.Components.InLevelBoosterButton")

void InLevelBoosterContainer::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Collects the buttons once. Any that are added below the container later are not in the list.
    for (InLevelBoosterButton *button : GetComponentsInChildren<InLevelBoosterButton>(true))
        boosterButtons.emplace_back(button);
}

void InLevelBoosterContainer::Describe(TypeDescription<InLevelBoosterContainer> type) {
    // The list of buttons isn't described, because OnCreated fills it.
    type.Base<AbstractBindableComponent>();
}
DESCRIBED_TYPE(InLevelBoosterContainer, "Tarrowby.UI.Components.InLevelBoosterContainer")

}
