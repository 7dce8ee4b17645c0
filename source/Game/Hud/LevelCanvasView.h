#pragma once

#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Hud/LevelCanvasSkin.h"

#include "Engine/UI/Screens/CanvasViews.h"
#include "Foundation/Asset.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Selectable.h"

namespace MatchGame {
class BlockGoalProgressBar;
class ResolveEnd;
class ResolveStart;
class SuggestedInGameBoosterInfo;
}

namespace Tarrowby {

class ABStateTester;
class AndroidBackButtonListenerTB1;
class AnimEventRelay;
class ILevelPlayerLite;
class InLevelBoosterContainer;
class InLevelSettingsMenu;
class LevelCanvasBgUISkinContainer;
struct InLevelButtonInteractable;

// The screen around the board, for every level that is played: moves, goals, score, boosters and the settings menu. It
// is laid out once for upright screens and once for wide ones, and its parts look after themselves.
class LevelCanvasView final : public Norvex::AutoRotatableCanvasView {
public:
    static constexpr std::string_view LEVEL_CANVAS_THEME_DATA = "LevelCanvasThemeData";

    void ShowView() override;
    void HideView() override;
    void ShowPortraitCanvas() override;
    void ShowLandscapeCanvas() override;

    // Opens the menu, or closes it. The back key does the same, unless it closes the collection shelf or puts an armed
    // booster away.
    void ToggleSettingsMenu();
    void CloseSettingsMenu();
    // Closes the menu first.
    void OnQuitLevelButtonClick();

    bool CanToggleCollectionShelf() const;
    void ToggleCollectionShelf();

    // For developers. In each level, only the first call of Win or QuickWin does anything. Win does nothing in the
    // middle of a turn.
    void Win();
    void QuickWin();
    void WinWithStars(int32_t stars);
    void Lose();
    void AddMove();
    // Takes a move away, but never the last one.
    void ConsumeMove();
    // Starts or stops the automatic player.
    void AutoPlay();
    void TuningOverlayToggle();

    static void Describe(TypeDescription<LevelCanvasView> type);

protected:
    void OnCreated() override;

private:
    void ShowSide(bool isPortrait) const;
    void ShowTestedLayout() const;
    void LoadTheme();
    void OnLevelCanvasThemeDataLoaded(LevelCanvasThemeData *themeData) { skin.Wear(themeData); }

    void OnLoadLevelComplete();
    void OnUnloadLevelComplete();
    void OnExitingLevel() { keepsLook = false; }
    void OnEnterPlayGameBehaviour();

    void OnSuggestedInGameBoosterInfo(MatchGame::SuggestedInGameBoosterInfo &command);
    void OnResolveStart(MatchGame::ResolveStart &) { CancelBoosterSuggestion(); }
    void OnResolveEnd(MatchGame::ResolveEnd &);
    // Suggests this booster alone; empty for none.
    void Suggest(std::string_view boosterName) const;
    void CancelBoosterSuggestion() const { Suggest({}); }

    void OnBackKey();
    void OnInLevelButtonInteractable(InLevelButtonInteractable &event);
    // Returns whether a booster was armed.
    bool PutBoosterAway() const;
    // The menu of the visible layout.
    InLevelSettingsMenu &SettingsMenu() const;

    void MeetGoals() const;

    // Scaled to nothing to hide the goals, as these are sprites, which no canvas group hides.
    Ref<Transform> portraitGoalsRoot;
    Ref<Transform> landscapeGoalsRoot;
    // Switched on in their orientation only.
    std::vector<Ref<Canvas>> portraitCanvases;
    std::vector<Ref<Canvas>> landscapeCanvases;
    std::vector<Ref<Button>> settingsButtons;
    std::vector<Ref<Button>> quitButtons;

    LevelCanvasSkin skin;
    Ref<LevelCanvasBgUISkinContainer> uiSkinContainer;
    // These stay bound when the screen is hidden.
    std::vector<Ref<Norvex::AbstractBindableComponent>> chefBindComponents;
    // Switches between layouts that are being compared: 0 is the usual one, 1 has a different top, and 2 differs as a
    // whole.
    Ref<ABStateTester> abStateTester;
    Ref<AnimEventRelay> animEventRelay;
    std::vector<Ref<MatchGame::BlockGoalProgressBar>> blockGoalProgressBars;
    // Part of the workbench, so it is loaded only on demand.
    WeakReference autoLevelPlayerTemplate;

    Ref<AndroidBackButtonListenerTB1> backKey;
    bool isSettingsMenuOpen = false;
    bool areButtonsInteractable = false;
    // True while the player is in a level, also between two tries, so that the theme doesn't change there.
    bool keepsLook = false;
    std::vector<Ref<InLevelBoosterContainer>> boostersContainers;
    ISuggestedBoosterManager::Parameters suggestedBoosterParams;
    Ref<ILevelPlayerLite> autoLevelPlayer;
    bool debugWinPressed = false;
};

}
