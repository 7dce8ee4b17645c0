#include "Game/Hud/LevelCanvasView.h"

#include "Game/Flow/IGameController.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Hud/LevelHudControls.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void LevelCanvasView::OnCreated() {
    AutoRotatableCanvasView::OnCreated();
    backKey = GetOrAddComponent<AndroidBackButtonListenerTB1>();
    backKey->OnHandle.Add(Delegate(this, &LevelCanvasView::OnBackKey));
    for (const Ref<Button> &button : settingsButtons)
        button->Clicked.Add(Delegate(this, &LevelCanvasView::ToggleSettingsMenu));
    for (const Ref<Button> &button : quitButtons)
        button->Clicked.Add(Delegate(this, &LevelCanvasView::OnQuitLevelButtonClick));
    // The parts that show what the level is like look at the new one.
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &LevelCanvasView::RefreshView);
    Services::Event()->AddEventHandler<InLevelButtonInteractable>(this, &LevelCanvasView::OnInLevelButtonInteractable);
}

void LevelCanvasView::ShowView() {
    if (!IsShowing())
        isSettingsMenuOpen = false;
    backKey->Enable();
    AutoRotatableCanvasView::ShowView();
}

void LevelCanvasView::HideView() {
    backKey->Disable();
    AutoRotatableCanvasView::HideView();
}

void LevelCanvasView::ShowPortraitCanvas() {
    if (!IsShowing())
        return;
    ShowGoals(true);
    AutoRotatableCanvasView::ShowPortraitCanvas();
    if (isSettingsMenuOpen)
        SettingsMenu().Open();
}

void LevelCanvasView::ShowLandscapeCanvas() {
    if (!IsShowing())
        return;
    ShowGoals(false);
    AutoRotatableCanvasView::ShowLandscapeCanvas();
    if (isSettingsMenuOpen)
        SettingsMenu().Open();
}

void LevelCanvasView::ShowGoals(bool isPortrait) const {
    portraitGoalsRoot->SetLocalScale(isPortrait ? Vector3::One : Vector3::Zero);
    landscapeGoalsRoot->SetLocalScale(isPortrait ? Vector3::Zero : Vector3::One);
}

// The settings menu

InLevelSettingsMenu &LevelCanvasView::SettingsMenu() const {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    return *screens->ComponentRegistry().Get<InLevelSettingsMenu>(UIComponentRegistryKey::InLevelSettingsMenu);
}

void LevelCanvasView::OnInLevelButtonInteractable(InLevelButtonInteractable &event) {
    areButtonsInteractable = event.Value;
}

void LevelCanvasView::OnBackKey() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    const bool mayToggle = screens->CurrentView() == this && (areButtonsInteractable || isSettingsMenuOpen);
    if (mayToggle && !PutBoosterAway())
        ToggleSettingsMenu();
}

bool LevelCanvasView::PutBoosterAway() const {
    return std::ranges::any_of(GetComponentsInChildren<InLevelBoosterButton>(), &InLevelBoosterButton::PutAway);
}

void LevelCanvasView::ToggleSettingsMenu() {
    isSettingsMenuOpen = !isSettingsMenuOpen;
    if (isSettingsMenuOpen)
        SettingsMenu().Open();
    else
        SettingsMenu().Close();
}

void LevelCanvasView::OnQuitLevelButtonClick() {
    isSettingsMenuOpen = false;
    SettingsMenu().Close(Action([] { Norvex::ServiceRef<IGameController>()->QuitLevel(); }));
}

void LevelCanvasView::Describe(TypeDescription<LevelCanvasView> type) {
    type.Base<AutoRotatableCanvasView>()
        .Field<&LevelCanvasView::portraitGoalsRoot>("portraitGoalsRoot")
        .Field<&LevelCanvasView::landscapeGoalsRoot>("landscapeGoalsRoot")
        .Field<&LevelCanvasView::settingsButtons>("settingsButtons")
        .Field<&LevelCanvasView::quitButtons>("quitButtons");
}
DESCRIBED_TYPE(LevelCanvasView, "Tarrowby.LevelCanvasView")

}
