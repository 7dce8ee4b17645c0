#include "Game/Launch/TitleScreenController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/SceneObject.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

void TitleScreenController::OnStart() {
    WhenAppIsInitialized(Delegate(this, &TitleScreenController::OnAppInitialized));
    StartRoutine(RootProjectContext::Instance()->InitializeWeakReferencedServices());
}

void TitleScreenController::OnAppInitialized() {
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &TitleScreenController::Leave);
    Services::Event()->AddEventHandler<ExitingLevel>(this, &TitleScreenController::Return);
    Services::Event()->OnNextDispatch<FinishedLoadingTitleScreen>(this, &TitleScreenController::OfferToPlay);
    BindComponents();
}

void TitleScreenController::OfferToPlay() {
    Services::Event()->AddEventHandler<EnterGameControllerState>(this, &TitleScreenController::OnFlowState);
    playButton->Clicked.Add(Delegate(this, &TitleScreenController::PlayGame));
    ShowPlayButton();
}

void TitleScreenController::ShowPlayButton() {
    playButton->Host()->SetActive(true);
    Transform *button = playButton->GetTransform();
    button->SetLocalScale(Vector3::One * 0.3f);
    TweenSequence().Append(TweenStep::Scale(button, Vector3::One, 0.35f).SetEase(EaseKind::OutBack));
}

void TitleScreenController::OnFlowState(EnterGameControllerState &event) {
    if (event.StateName == GameControllerState::TITLE_SCREEN_STATE)
        ShowPlayButton();
    else
        playButton->Host()->SetActive(false);
}

void TitleScreenController::PlayGame() {
    Services::Event()->Dispatch<TitlePlayButtonClicked>();
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::AFFIRMATIVE);
}

void TitleScreenController::AskToQuit() {
    const ServiceRef<IGameController> flow;
    if (flow && flow->IsInState(GameControllerState::TITLE_SCREEN_STATE) && !Services::Popup()->Showing())
        flow->StateAnimator().SetTrigger(GameControllerState::QUIT_GAME);
}

void TitleScreenController::Leave() {
    UnbindComponents();
    Host()->SetActive(false);
}

void TitleScreenController::Return() {
    Host()->SetActive(true);
    BindComponents();
}

void TitleScreenController::Describe(TypeDescription<TitleScreenController> type) {
    type.Base<AbstractComponentBinder>()
        .Field<&TitleScreenController::playButton>("playButton")
        .Method<&TitleScreenController::AskToQuit>("AskToQuit");
}
DESCRIBED_TYPE(TitleScreenController, "Tarrowby.TitleScreenController")

}
