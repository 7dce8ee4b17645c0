#pragma once

#include "Engine/UI/Screens/CanvasViews.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class AndroidBackButtonListenerTB1;
class InLevelSettingsMenu;
struct InLevelButtonInteractable;

// The screen around the board, for every level that is played: moves, goals, score, boosters and the settings menu. It
// is laid out once for upright screens and once for wide ones, and its parts look after themselves.
class LevelCanvasView final : public Norvex::AutoRotatableCanvasView {
public:
    void ShowView() override;
    void HideView() override;
    void ShowPortraitCanvas() override;
    void ShowLandscapeCanvas() override;

    // It stays open when the screen is turned. The back key does the same, unless it puts an armed booster away.
    void ToggleSettingsMenu();
    // Closes the menu first.
    void OnQuitLevelButtonClick();

    static void Describe(TypeDescription<LevelCanvasView> type);

protected:
    void OnCreated() override;

private:
    void OnBackKey();
    void OnInLevelButtonInteractable(InLevelButtonInteractable &event);
    // Whether one was armed.
    bool PutBoosterAway() const;
    void ShowGoals(bool isPortrait) const;
    // Of the layout that is seen.
    InLevelSettingsMenu &SettingsMenu() const;

    // They consist of sprites, which no canvas group hides.
    Ref<Transform> portraitGoalsRoot;
    Ref<Transform> landscapeGoalsRoot;
    // Those that open the menu, and those that close it.
    std::vector<Ref<Button>> settingsButtons;
    std::vector<Ref<Button>> quitButtons;

    Ref<AndroidBackButtonListenerTB1> backKey;
    bool isSettingsMenuOpen = false;
    bool areButtonsInteractable = false;
};

}
