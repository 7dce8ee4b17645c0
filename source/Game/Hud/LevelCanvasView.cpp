/*
 * Runs the level's screen by reacting to its own show, hide and turn calls, to buttons and the
 * back key, and to level events. When a level has loaded, it refreshes the view, loads the theme,
 * collects the booster containers of both layouts and subscribes to the commands of each board.
 * During play, those commands drive the booster suggestion: it is withdrawn when resolving starts
 * and chosen anew when it ends. The menu and the shelf are looked up in the component registry
 * when needed, while isSettingsMenuOpen remembers the menu's state across turns of the screen.
 */
#include "Game/Hud/LevelCanvasView.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/HudEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Hud/InLevelCollectionShelf.h"
#include "Game/Hud/LevelHudControls.h"
#include "Game/Hud/Skins/LevelBackground.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/LevelThemeData.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/Motion/ClipControls.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Where the menu, the shelf and the booster containers are found, as this view holds no fixed
// references to the first two.
static Norvex::UIComponentRegistry &PartsOfScreens() {
    return Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
}

// Connects everything once for the life of the view. The handlers stay connected while the view is
// hidden, so those that touch what is visible check IsShowing() themselves.
void LevelCanvasView::OnCreated() {
    AutoRotatableCanvasView::OnCreated();
    backKey = GetOrAddComponent<AndroidBackButtonListenerTB1>();
    backKey->OnHandle.Add(Delegate(this, &LevelCanvasView::OnBackKey));
    for (const Ref<Button> &button : settingsButtons)
        button->Clicked.Add(Delegate(this, &LevelCanvasView::ToggleSettingsMenu));
    for (const Ref<Button> &button : quitButtons)
        button->Clicked.Add(Delegate(this, &LevelCanvasView::OnQuitLevelButtonClick));
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &LevelCanvasView::OnLoadLevelComplete);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &LevelCanvasView::OnUnloadLevelComplete);
    events->AddEventHandler<MatchGame::EnterPlayGameBehaviour>(this, &LevelCanvasView::OnEnterPlayGameBehaviour);
    events->AddEventHandler<MatchGame::DebugMenuQuickWinLevel>(this, &LevelCanvasView::QuickWin);
    // Closes the menu at a win: on boards of the second engine, play goes on behind it.
    events->AddEventHandler<WinLevel>(this, &LevelCanvasView::CloseSettingsMenu);
    events->AddEventHandler<ExitingLevel>(this, &LevelCanvasView::OnExitingLevel);
    events->AddEventHandler<InLevelButtonInteractable>(this, &LevelCanvasView::OnInLevelButtonInteractable);
}

// --- Showing ---

void LevelCanvasView::ShowView() {
    ShowTestedLayout();
    // ShowView() also runs when a popup over the view closes, and then an open menu must still
    // count as open. This is asked before the base class shows the view.
    if (!IsShowing())
        isSettingsMenuOpen = false;
    backKey->Enable();
    AutoRotatableCanvasView::ShowView();
    // OnLoadLevelComplete() binds these again for a level that loads while the view is showing.
    if (uiSkinContainer)
        uiSkinContainer->BindComponents();
    LoadTheme();
    for (const Ref<Norvex::AbstractBindableComponent> &component : chefBindComponents)
        component->Bind();
}

void LevelCanvasView::HideView() {
    backKey->Disable();
    AutoRotatableCanvasView::HideView();
    if (uiSkinContainer)
        uiSkinContainer->UnbindComponents();
}

// Applies the layout under test, going through layout 1 on the way to layout 2. With
// levelCanvasABTest on, layout 1 is shown and then 2; with only levelTopHudABTest on, just 1; with
// neither, 0.
void LevelCanvasView::ShowTestedLayout() const {
    const SmallFeatureConfig &config = *Services::Config()->Get<SmallFeatureConfig>();
    for (const Ref<MatchGame::BlockGoalProgressBar> &bar : blockGoalProgressBars)
        bar->SetThreshold(config.levelTopHudProgressBarConfig.colorSwapThresholdPercent);
    // The relay gets each layout number. The tester skips layout 0 while the progress bar is
    // enabled in the configuration.
    const auto show = [&](int32_t layout) {
        if (animEventRelay)
            animEventRelay->RelayEvent(layout);
        if (abStateTester && (layout != 0 || !config.levelTopHudProgressBarConfig.enabled))
            abStateTester->SampleAtTime(layout);
    };
    show(config.levelTopHudABTest || config.levelCanvasABTest ? 1 : 0);
    if (config.levelCanvasABTest)
        show(2);
}

// Loads the theme. Does nothing during a level, where this is also called whenever a popup over the view closes.
void LevelCanvasView::LoadTheme() {
    const Norvex::ServiceRef<IThemeService> themes;
    // Once keepsLook is set, a reload between two tries leaves the theme as it is. It is cleared
    // by ExitingLevel.
    if (keepsLook || !themes)
        return;
    // A theme with data for this screen arrives through the callback; without such data, the
    // designed look returns at once.
    if (themes->ThemeDataMappingExists(std::string(LEVEL_CANVAS_THEME_DATA)))
        themes->LoadThemeDataContainer(Delegate(this, &LevelCanvasView::OnLevelCanvasThemeDataLoaded));
    else
        skin.Wear(nullptr);
}

// A turn while the view is hidden is ignored, so that it can't switch on the canvases of a hidden
// screen.
void LevelCanvasView::ShowPortraitCanvas() {
    if (!IsShowing())
        return;
    ShowSide(true);
    AutoRotatableCanvasView::ShowPortraitCanvas();
    // Each layout has its own menu, and SettingsMenu() gives that of the visible one. An open menu
    // is thus carried over to the new side, and if that one is open already, Open() does nothing.
    if (isSettingsMenuOpen)
        SettingsMenu().Open();
}

void LevelCanvasView::ShowLandscapeCanvas() {
    if (!IsShowing())
        return;
    ShowSide(false);
    AutoRotatableCanvasView::ShowLandscapeCanvas();
    if (isSettingsMenuOpen)
        SettingsMenu().Open();
}

// Sets both sides at each call, so one is hidden whenever the other is shown, whatever was visible
// before.
void LevelCanvasView::ShowSide(bool isPortrait) const {
    portraitGoalsRoot->SetLocalScale(isPortrait ? Vector3::One : Vector3::Zero);
    landscapeGoalsRoot->SetLocalScale(isPortrait ? Vector3::Zero : Vector3::One);
    for (const Ref<Canvas> &canvas : portraitCanvases)
        canvas->SetEnabled(isPortrait);
    for (const Ref<Canvas> &canvas : landscapeCanvases)
        canvas->SetEnabled(!isPortrait);
}

// --- A new level ---

void LevelCanvasView::OnLoadLevelComplete() {
    // Updates the parts that depend on the level.
    RefreshView();
    // While the view is hidden, this is left to ShowView().
    if (uiSkinContainer && IsShowing())
        uiSkinContainer->BindComponents();
    // LoadTheme() returns at once if keepsLook is set, so the flag may only be set after it. On a
    // second try it is still set from the first, and the call changes nothing.
    LoadTheme();
    keepsLook = true;
    // Allows Win() or QuickWin() once more in the new level.
    debugWinPressed = false;
    suggestedBoosterParams.clear();
    boostersContainers.clear();
    // Both sides are collected, not just the visible one, so that a suggestion is still there
    // after a turn. A side without a registered container is skipped.
    for (const ScreenOrientation side : {ScreenOrientation::Portrait, ScreenOrientation::LandscapeLeft}) {
        if (auto *container =
                PartsOfScreens().Get<InLevelBoosterContainer>(side, UIComponentRegistryKey::InLevelBoosterContainer))
            boostersContainers.emplace_back(container);
    }
    // These subscriptions end with the boards.
    for (MatchGame::BoardController *board :
         Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->Boards()) {
        // The three handlers work together: the booster info fills suggestedBoosterParams, the end
        // of resolving chooses a booster from them, and the start of the next resolving withdraws
        // it.
        board->Commands().Subscribe(Delegate(this, &LevelCanvasView::OnResolveStart));
        board->Commands().Subscribe(Delegate(this, &LevelCanvasView::OnResolveEnd));
        board->Commands().Subscribe(Delegate(this, &LevelCanvasView::OnSuggestedInGameBoosterInfo));
    }
}

// The suggestion has to be withdrawn before the containers are cleared, because Suggest() reaches
// the buttons through them.
void LevelCanvasView::OnUnloadLevelComplete() {
    CancelBoosterSuggestion();
    boostersContainers.clear();
    suggestedBoosterParams.clear();
}

// --- The suggested booster ---

void LevelCanvasView::OnSuggestedInGameBoosterInfo(MatchGame::SuggestedInGameBoosterInfo &command) {
    // Replaces all the numbers from the turn before. The names are the keys by which the
    // suggestion manager gets them; the last one gets 0 whatever the command says.
    suggestedBoosterParams = {{"SpoonBooster", command.oneGoalLeft},
                              {"RollingPinBooster", command.rowGoalsLeft},
                              {"PastryBagBooster", command.columnGoalsLeft},
                              {"OvenMittBooster", 0}};
}

void LevelCanvasView::OnResolveEnd(MatchGame::ResolveEnd &) {
    const MatchGame::IBoardController *board = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController();
    // No suggestion once the game is over: it could no longer be followed.
    if (!board || board->IsGameOver())
        return;
    // The event goes out even without a suggestion manager, with the BoosterId that it was created
    // with.
    BoosterSuggested event;
    if (const Norvex::ServiceRef<ISuggestedBoosterManager> suggestions; suggestions)
        event.BoosterId = suggestions->GetSuggestedBooster("igb", suggestedBoosterParams);
    Services::Event()->Dispatch(event);
    Suggest(event.BoosterId);
}

// Tells each button yes or no, so a new suggestion also ends the old one in the same pass.
void LevelCanvasView::Suggest(std::string_view boosterName) const {
    for (const Ref<InLevelBoosterContainer> &container : boostersContainers)
        for (const Ref<InLevelBoosterButton> &button : container->boosterButtons)
            button->Suggest(button->BoosterName() == boosterName);
}

// --- The shelf ---

bool LevelCanvasView::CanToggleCollectionShelf() const {
    const auto *shelf = PartsOfScreens().Get<InLevelCollectionShelf>(UIComponentRegistryKey::InLevelCollectionShelf);
    return shelf && shelf->CanToggle();
}

void LevelCanvasView::ToggleCollectionShelf() {
    // Fetched as a plain component first, because the click event below needs the name of the
    // registered part.
    const Component *part = PartsOfScreens().Get(UIComponentRegistryKey::InLevelCollectionShelf);
    auto *shelf = part ? part->GetComponent<InLevelCollectionShelf>() : nullptr;
    if (!shelf)
        return;
    Norvex::AppItemClickedEvent event;
    event.itemID = Name();
    event.Identifier = part->Name();
    // The click is reported before the shelf moves, and only if there is a shelf to toggle.
    Services::Event()->Dispatch(event);
    shelf->Toggle();
}

// --- The settings menu ---

InLevelSettingsMenu &LevelCanvasView::SettingsMenu() const {
    // The menu must be registered by the time this is called, since the result is dereferenced
    // unchecked.
    return *PartsOfScreens().Get<InLevelSettingsMenu>(UIComponentRegistryKey::InLevelSettingsMenu);
}

// Sent by InLevelStateButtonBlocker whenever it updates its buttons. Kept here so that the back
// key follows the same rule as they do.
void LevelCanvasView::OnInLevelButtonInteractable(InLevelButtonInteractable &event) {
    areButtonsInteractable = event.Value;
}

// Does one thing per press, in this order: close an open shelf, put an armed booster away, toggle
// the menu. While the buttons are off, the last two are skipped unless the menu is open, so the
// key can still close the menu then. Presses meant for another view on top are ignored.
void LevelCanvasView::OnBackKey() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    if (screens->CurrentView() != this)
        return;
    auto *shelf = PartsOfScreens().Get<InLevelCollectionShelf>(UIComponentRegistryKey::InLevelCollectionShelf);
    if (shelf && shelf->IsOpen())
        shelf->Toggle();
    else if ((areButtonsInteractable || isSettingsMenuOpen) && !PutBoosterAway())
        ToggleSettingsMenu();
}

bool LevelCanvasView::PutBoosterAway() const {
    // Calls PutAway() on one button after another and stops at the first that returns true.
    return std::ranges::any_of(GetComponentsInChildren<InLevelBoosterButton>(), &InLevelBoosterButton::PutAway);
}

void LevelCanvasView::ToggleSettingsMenu() {
    isSettingsMenuOpen = !isSettingsMenuOpen;
    if (isSettingsMenuOpen)
        SettingsMenu().Open();
    else
        SettingsMenu().Close();
}

// Safe to call for a closed menu, which a bare toggle would open.
void LevelCanvasView::CloseSettingsMenu() {
    if (isSettingsMenuOpen)
        ToggleSettingsMenu();
}

void LevelCanvasView::OnQuitLevelButtonClick() {
    // Cleared at once, so that a turn of the screen during the closing animation doesn't open the
    // menu again.
    isSettingsMenuOpen = false;
    // Quitting waits for the closing animation, as the callback runs at its end. The menu must be
    // open: Close() on a closed one returns without calling back.
    SettingsMenu().Close(Action([] { Norvex::ServiceRef<IGameController>()->QuitLevel(); }));
}

void LevelCanvasView::Describe(TypeDescription<LevelCanvasView> type) {
    using Self = LevelCanvasView;
    type.Base<AutoRotatableCanvasView>()
        .Fields<&Self::portraitGoalsRoot, &Self::landscapeGoalsRoot, &Self::settingsButtons, &Self::quitButtons,
                &Self::portraitCanvases, &Self::landscapeCanvases, &Self::skin, &Self::uiSkinContainer,
                &Self::chefBindComponents, &Self::abStateTester, &Self::animEventRelay, &Self::blockGoalProgressBars,
                &Self::autoLevelPlayerTemplate>()
        .Methods<&Self::ToggleSettingsMenu, &Self::CloseSettingsMenu, &Self::OnQuitLevelButtonClick,
                 &Self::ToggleCollectionShelf, &Self::Win, &Self::QuickWin, &Self::WinWithStars, &Self::Lose,
                 &Self::AddMove, &Self::ConsumeMove, &Self::AutoPlay, &Self::TuningOverlayToggle>();
}
DESCRIBED_TYPE(LevelCanvasView, "Tarrowby.LevelCanvasView")

}
