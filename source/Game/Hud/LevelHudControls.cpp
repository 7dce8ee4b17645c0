/*
 * Controls what the player can touch at different moments of a level. The blocker combines input
 * and level events into one answer, applies it to its buttons and sends it on, which
 * LevelCanvasView uses for the back key. The skip panel switches its own object on and off as the
 * events after a win arrive, and turns a tap into a TapToSkip event. The settings menu plays a
 * clip for each move and waits for its end in a routine; its objects and the pause of the game are
 * switched together.
 */
#include "Game/Hud/LevelHudControls.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/HudEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// --- The button blocker ---

void InLevelStateButtonBlocker::OnCreated() {
    // The buttons are collected once, so a button added under this object later isn't covered.
    for (Button *button : GetComponentsInChildren<Button>(true))
        buttons.emplace_back(button);
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::InputStateChangeEvent>(this, &InLevelStateButtonBlocker::OnInputChange);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &InLevelStateButtonBlocker::OnLevelLoadComplete);
    events->AddEventHandler<PostWinLevelFlow>(this, &InLevelStateButtonBlocker::OnPostWinLevelFlow);
}

// Gives the buttons back in a usable state, as nothing would switch them on again after this. Some
// may be gone already, hence the check.
void InLevelStateButtonBlocker::OnDestroyed() {
    for (const Ref<Button> &button : buttons) {
        if (button)
            button->SetInteractable(true);
    }
}

void InLevelStateButtonBlocker::OnInputChange(MatchGame::InputStateChangeEvent &event) {
    isGameStarting = false;
    // Relies on the order of the InputState values: RESOLVING and those before it block the
    // buttons, those after it free them.
    canInteract = event.InputStateTo > MatchGame::InputState::RESOLVING;
    UpdateInteraction();
}

// Although canInteract is set, the buttons stay off at first, because isGameStarting holds them
// until the first change of the input state.
void InLevelStateButtonBlocker::OnLevelLoadComplete() {
    isGameStarting = true;
    isGameOver = false;
    canInteract = true;
    UpdateInteraction();
}

void InLevelStateButtonBlocker::OnPostWinLevelFlow() {
    // Stays set until the next level has loaded, so later input changes can't free the buttons
    // after a win.
    isGameOver = true;
    UpdateInteraction();
}

// All three conditions have to agree. After loading, the result is false; a change to a state
// above RESOLVING makes it true; a change back to RESOLVING makes it false again.
void InLevelStateButtonBlocker::UpdateInteraction() {
    InLevelButtonInteractable event;
    event.Value = !isGameStarting && !isGameOver && canInteract;
    for (const Ref<Button> &button : buttons) {
        if (button)
            button->SetInteractable(event.Value);
    }
    // Sent at each update, even if the value is the same as before.
    Services::Event()->Dispatch(event);
}

// --- The tap to skip ---

void TapToSkipPanel::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<TarrowbyBanner>(this, &TapToSkipPanel::OnTarrowbyBanner);
    events->AddEventHandler<PostWinLevelFlow>(this, &TapToSkipPanel::OnPostWinLevelFlow);
    events->AddEventHandler<MatchGame::LevelWinEvent>(this, &TapToSkipPanel::OnLevelWin);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &TapToSkipPanel::OnLevelUnloadComplete);
    // Done after subscribing, since the handlers are what switches the object on again.
    Host()->SetActive(false);
}

// Whether the player has won at least two levels, including the one just won.
static bool HasWonBefore() { return Norvex::ServiceRef<User>()->UnlockedLevel() > 2; }
// Decides which event shows the panel: TarrowbyBanner if this is false, PostWinLevelFlow if it is
// true.
static bool CelebrationWaitsForTap() { return Services::Config()->Get<WendalSmallFeatureConfig>()->postFlowV2; }

void TapToSkipPanel::OnTarrowbyBanner() {
    // With UnlockedLevel() at 2, nothing happens here, and the boosters stay usable too; from 3
    // on, the rest runs.
    if (!HasWonBefore())
        return;
    Host()->SetActive(!CelebrationWaitsForTap());
    // The boosters are switched off in both flows, even when the panel itself is to appear later.
    SetBoostersInteractable(false);
}

void TapToSkipPanel::OnPostWinLevelFlow() {
    // In the other flow, the panel is left as OnTarrowbyBanner() and a possible tap have set it.
    if (CelebrationWaitsForTap())
        Host()->SetActive(HasWonBefore());
}

// Undoes both effects of a win. A tap or LevelWinEvent hides only the panel, so the boosters stay
// off until this runs.
void TapToSkipPanel::OnLevelUnloadComplete() {
    Host()->SetActive(false);
    SetBoostersInteractable(true);
}

void TapToSkipPanel::SetBoostersInteractable(bool interactable) const {
    for (const Ref<CanvasGroup> &group : {igbPortraitGroup, igbLandscapeGroup}) {
        if (group)
            group->SetInteractable(interactable);
    }
}

void TapToSkipPanel::OnPointerClick(PointerEvent &) {
    // Hidden before the event goes out, so its handlers find the panel already gone.
    Host()->SetActive(false);
    TapToSkip tap;
    tap.Active = true;
    Services::Event()->Dispatch(tap);
}

// --- The settings menu ---

static bool MenuOffersVibration() {
    const Norvex::ServiceRef<Norvex::VibrationService> vibration;
    // A missing service counts as no vibration, and the menu then uses the clips without that
    // switch.
    return vibration && vibration->VibrationSupported();
}

void InLevelSettingsMenu::Open(const Action &onOpenComplete) {
    // A call for an open menu ends here, and its callback is never called. The check also keeps
    // Block() and Unblock() in pairs.
    if (std::exchange(isOpen, true))
        return;
    blockadeTypeBlocker->Block();
    // The objects have to be active before the clip starts to move them.
    EnableComponents(true);
    SetPetInteractibility(false);
    Services::Sound()->PlaySound(showSoundDefinition.Get());
    Animate(MenuOffersVibration() ? *showWithVibrationEnabledAnimationClip : *showWithVibrationDisabledAnimationClip,
            onOpenComplete);
    Services::Event()->Dispatch<LevelHudOpenedEvent>();
}

// The blockade, the pet and the closed event are dealt with as soon as closing begins. The objects
// and the pause last until the hide clip has ended, unless animate is false.
void InLevelSettingsMenu::InternalClose(bool animate, const Action &onCloseComplete) {
    if (!std::exchange(isOpen, false))
        return;
    blockadeTypeBlocker->Unblock();
    SetPetInteractibility(true);
    if (animate) {
        const auto &clip =
            MenuOffersVibration() ? hideWithVibrationEnabledAnimationClip : hideWithVibrationDisabledAnimationClip;
        Animate(*clip, Action(this, [this, onCloseComplete] {
            EnableComponents(false);
            onCloseComplete();
        }));
    } else {
        // Stops the waiting routine as well, so the callback of an opening that was cut short
        // doesn't come afterwards.
        animation.Stop();
        EnableComponents(false);
    }
    Services::Event()->Dispatch<LevelHudClosedEvent>();
}

// Hides a menu that is still moving out when the level is left. Otherwise it would lie over the next level and could
// not be closed.
void InLevelSettingsMenu::OnDisabled() {
    // An open menu is not touched here, and one whose hide clip has ended was already hidden by
    // its callback.
    if (!isOpen && !animation.IsOver())
        EnableComponents(false);
}

// Looks for the pet beside the menu, under the same parent, and takes only the container's first
// child. A missing or empty container is accepted.
void InLevelSettingsMenu::SetPetInteractibility(bool interactibility) const {
    const Transform *pets = GetTransform()->Parent()->Find("PetContainer");
    if (Button *pet = pets && pets->ChildCount() > 0 ? pets->Child(0)->GetComponent<Button>() : nullptr)
        pet->SetInteractable(interactibility);
}

void InLevelSettingsMenu::EnableComponents(bool enable) const {
    for (const Ref<SceneObject> &object : uiComponents)
        object->SetActive(enable);
    // Pausing is tied to the visible objects, so the game goes on only when they are switched off.
    // Without a game controller, just the objects change.
    if (const auto game = Services::Container().ResolveOpt<IGameController>())
        game->StateAnimator().SetBool(GameControllerState::PAUSED, enable);
}

void InLevelSettingsMenu::Animate(const AnimationClip &clip, const Action &onComplete) {
    // Drops the callback of the animation before. If the menu is opened again while it is still
    // closing, the old callback would otherwise hide it and end the pause although it is open.
    animation.Stop();
    // Must come before the routine starts: that one takes a player that isn't playing for a
    // finished clip.
    animationComponent->Play(clip.Name());
    animation = StartRoutine(WaitForAnimation(onComplete));
}

// Takes the callback by value, because the routine outlives the call that passed it.
Routine InLevelSettingsMenu::WaitForAnimation(Action onComplete) {
    const auto hasEnded = [player = animationComponent] { return !player->IsPlaying(); };
    co_await WaitUntil(hasEnded);
    onComplete();
}

// --- Descriptions ---

void InLevelStateButtonBlocker::Describe(TypeDescription<InLevelStateButtonBlocker> type) { type.Base<Component>(); }
// These two fields are registered under names of their own, with an underscore in front, so
// renaming a member leaves the registered name unchanged.
void TapToSkipPanel::Describe(TypeDescription<TapToSkipPanel> type) {
    type.Base<RectComponent>()
        .Field<&TapToSkipPanel::igbPortraitGroup>("_igbPortraitGroup")
        .Field<&TapToSkipPanel::igbLandscapeGroup>("_igbLandscapeGroup");
}
void InLevelSettingsMenu::Describe(TypeDescription<InLevelSettingsMenu> type) {
    using Self = InLevelSettingsMenu;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::uiComponents, &Self::animationComponent, &Self::showWithVibrationEnabledAnimationClip,
                &Self::hideWithVibrationEnabledAnimationClip, &Self::showWithVibrationDisabledAnimationClip,
                &Self::hideWithVibrationDisabledAnimationClip, &Self::blockadeTypeBlocker,
                &Self::showSoundDefinition>();
}
DESCRIBED_TYPE(InLevelStateButtonBlocker, "Tarrowby.UI.Components.InLevelStateButtonBlocker")
DESCRIBED_TYPE(TapToSkipPanel, "Tarrowby.UI.Components.TapToSkipPanel")
DESCRIBED_TYPE(InLevelSettingsMenu, "Tarrowby.UI.Components.InLevelSettingsMenu")

}
