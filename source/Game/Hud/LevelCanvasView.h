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

    // It stays open when the screen is turned. The back key does the same, unless it closes the shelf or puts an armed
    // booster away.
    void ToggleSettingsMenu();
    void CloseSettingsMenu();
    // Closes the menu first.
    void OnQuitLevelButtonClick();

    bool CanToggleCollectionShelf() const;
    void ToggleCollectionShelf();

    // For developers. A level is won once by the first two, and by Win not in the middle of a turn.
    void Win();
    void QuickWin();
    void WinWithStars(int32_t stars);
    void Lose();
    void AddMove();
    // Never the last one.
    void ConsumeMove();
    // Starts it, or stops it.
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
    // That one alone.
    void Suggest(std::string_view boosterName) const;
    void CancelBoosterSuggestion() const { Suggest({}); }

    void OnBackKey();
    void OnInLevelButtonInteractable(InLevelButtonInteractable &event);
    // Whether one was armed.
    bool PutBoosterAway() const;
    // Of the layout that is seen.
    InLevelSettingsMenu &SettingsMenu() const;

    void MeetGoals() const;

    // They consist of sprites, which no canvas group hides.
    Ref<Transform> portraitGoalsRoot;
    Ref<Transform> landscapeGoalsRoot;
    // Switched on in their orientation only.
    std::vector<Ref<Canvas>> portraitCanvases;
    std::vector<Ref<Canvas>> landscapeCanvases;
    // Those that open the menu, and those that close it.
    std::vector<Ref<Button>> settingsButtons;
    std::vector<Ref<Button>> quitButtons;

    LevelCanvasSkin skin;
    Ref<LevelCanvasBgUISkinContainer> uiSkinContainer;
    // They stay bound when the screen is hidden.
    std::vector<Ref<Norvex::AbstractBindableComponent>> chefBindComponents;
    // Layouts that are being tried out: 0 is the usual one, 1 has another top, 2 is another one altogether.
    Ref<ABStateTester> abStateTester;
    Ref<AnimEventRelay> animEventRelay;
    std::vector<Ref<MatchGame::BlockGoalProgressBar>> blockGoalProgressBars;
    // Part of the workbench, so only who asks for it needs that.
    WeakReference autoLevelPlayerTemplate;

    Ref<AndroidBackButtonListenerTB1> backKey;
    bool isSettingsMenuOpen = false;
    bool areButtonsInteractable = false;
    // From entering a level to leaving it, with every further try.
    bool keepsLook = false;
    std::vector<Ref<InLevelBoosterContainer>> boostersContainers;
    ISuggestedBoosterManager::Parameters suggestedBoosterParams;
    Ref<ILevelPlayerLite> autoLevelPlayer;
    bool debugWinPressed = false;
};

}
