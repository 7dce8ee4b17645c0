#include "Game/Hud/LevelHudControls.h"

#include "Game/Events/HudEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// InLevelStateButtonBlocker

void InLevelStateButtonBlocker::OnCreated() {
    for (Button *button : GetComponentsInChildren<Button>(true))
        buttons.emplace_back(button);
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::InputStateChangeEvent>(this, &InLevelStateButtonBlocker::OnInputChange);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &InLevelStateButtonBlocker::OnLevelLoadComplete);
    events->AddEventHandler<PostWinLevelFlow>(this, &InLevelStateButtonBlocker::OnPostWinLevelFlow);
}

void InLevelStateButtonBlocker::OnInputChange(MatchGame::InputStateChangeEvent &event) {
    isGameStarting = false;
    canInteract = event.InputStateTo > MatchGame::InputState::RESOLVING;
    UpdateInteraction();
}

void InLevelStateButtonBlocker::OnLevelLoadComplete() {
    isGameStarting = true;
    isGameOver = false;
    canInteract = true;
    UpdateInteraction();
}

void InLevelStateButtonBlocker::OnPostWinLevelFlow() {
    isGameOver = true;
    UpdateInteraction();
}

void InLevelStateButtonBlocker::UpdateInteraction() {
    InLevelButtonInteractable event;
    event.Value = !isGameStarting && !isGameOver && canInteract;
    for (const Ref<Button> &button : buttons) {
        if (button)
            button->SetInteractable(event.Value);
    }
    Services::Event()->Dispatch(event);
}

// TapToSkipPanel

void TapToSkipPanel::OnCreated() {
    Services::Event()->AddEventHandler<PostWinLevelFlow>(this, &TapToSkipPanel::OnPostWinLevelFlow);
    Services::Event()->AddEventHandler<MatchGame::LevelWinEvent>(this, &TapToSkipPanel::OnLevelWin);
    Host()->SetActive(false);
}

void TapToSkipPanel::OnPostWinLevelFlow() {
    // The win has opened the second level already.
    Host()->SetActive(Norvex::ServiceRef<User>()->UnlockedLevel() > 2);
}

void TapToSkipPanel::OnPointerClick(PointerEvent &) {
    Host()->SetActive(false);
    TapToSkip tap;
    tap.Active = true;
    Services::Event()->Dispatch(tap);
}

// InLevelSettingsMenu

void InLevelSettingsMenu::Unbind() {
    if (!std::exchange(isOpen, false))
        return;
    animation.Stop();
    blockadeTypeBlocker->Unblock();
    EnableComponents(false);
}

void InLevelSettingsMenu::Open(const Action &onOpenComplete) {
    if (std::exchange(isOpen, true))
        return;
    blockadeTypeBlocker->Block();
    EnableComponents(true);
    Services::Sound()->PlaySound(showSoundDefinition.Get());
    Animate(*showAnimationClip, onOpenComplete);
    Services::Event()->Dispatch<LevelHudOpenedEvent>();
}

void InLevelSettingsMenu::Close(const Action &onCloseComplete) {
    if (!std::exchange(isOpen, false))
        return;
    blockadeTypeBlocker->Unblock();
    Animate(*hideAnimationClip, Action(this, [this, onCloseComplete] {
        EnableComponents(false);
        onCloseComplete();
    }));
    Services::Event()->Dispatch<LevelHudClosedEvent>();
}

void InLevelSettingsMenu::EnableComponents(bool enable) const {
    for (const Ref<SceneObject> &object : uiComponents)
        object->SetActive(enable);
    if (const auto game = Services::Container().ResolveOpt<IGameController>())
        game->StateAnimator().SetBool(GameControllerState::PAUSED, enable);
}

void InLevelSettingsMenu::Animate(const AnimationClip &clip, const Action &onComplete) {
    animation.Stop();
    animationComponent->Play(clip.Name());
    animation = StartRoutine(WaitForAnimation(onComplete));
}

Routine InLevelSettingsMenu::WaitForAnimation(Action onComplete) {
    const auto hasEnded = [player = animationComponent] { return !player->IsPlaying(); };
    co_await WaitUntil(hasEnded);
    onComplete();
}

// Descriptions

void InLevelStateButtonBlocker::Describe(TypeDescription<InLevelStateButtonBlocker> type) { type.Base<Component>(); }
void TapToSkipPanel::Describe(TypeDescription<TapToSkipPanel> type) { type.Base<RectComponent>(); }
void InLevelSettingsMenu::Describe(TypeDescription<InLevelSettingsMenu> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&InLevelSettingsMenu::uiComponents>("uiComponents")
        .Field<&InLevelSettingsMenu::animationComponent>("animationComponent")
        .Field<&InLevelSettingsMenu::showAnimationClip>("showAnimationClip")
        .Field<&InLevelSettingsMenu::hideAnimationClip>("hideAnimationClip")
        .Field<&InLevelSettingsMenu::blockadeTypeBlocker>("blockadeTypeBlocker")
        .Field<&InLevelSettingsMenu::showSoundDefinition>("showSoundDefinition");
}
DESCRIBED_TYPE(InLevelStateButtonBlocker, "Tarrowby.UI.Components.InLevelStateButtonBlocker")
DESCRIBED_TYPE(TapToSkipPanel, "Tarrowby.UI.Components.TapToSkipPanel")
DESCRIBED_TYPE(InLevelSettingsMenu, "Tarrowby.UI.Components.InLevelSettingsMenu")

}
