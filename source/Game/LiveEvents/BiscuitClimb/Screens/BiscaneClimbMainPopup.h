#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensJumpController.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

namespace Tarrowby {

class GenericTooltip;
class PanToMapViewComponent;
class SimpleRewardTooltip;

// Shows the current tier's path over a pool, with everybody who is still in the race.
//
// When the player first closes it, its animator gets the trigger "Minimize". The clip must end with a call of
// OnMinimizeComplete; then the map shows where the goal lies.
class BiscaneClimbMainPopup final : public BiscaneClimbPopup<BiscaneClimbMainPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    // Closes the popup, and confirms the loss if the player has lost the tier.
    void Close() override;

    static void Describe(TypeDescription<BiscaneClimbMainPopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override { OnXButton(); }

private:
    static constexpr float tallLevelCounterProgress = 240;
    static constexpr float shortLevelCounterProgress = 155;

    BiscaneClimbVisualState ChooseVisualState(int32_t last, int32_t current) const;
    void ShowProgress(int32_t current);
    void ShowLoss();
    void SetTopUI(bool withInfo);
    // Null if no path has as many stones as the goal needs.
    const Transform *TryFindParentPath(int32_t winStreakGoal) const;
    int64_t TaskTimeLeft() const;
    void HandleOnSecond();
    void OnPerformJumpComplete();

    void OnXButton();
    Routine Minimize();
    void OnMinimizeComplete();
    void OnMapPanAnimationComplete() { Close(); }

    void ClaimRewards() { Close(); }
    void OnRewardPileButtonTap();
    void OnMainPlayerTokenTap();
    void OnOnMainPlayerTokenTooltipHide();
    void OnInfoButtonTap();

    Ref<Label> titleLabel;
    Ref<Label> currentTaskTimeLeftLabel;
    Ref<Label> currentWinStreakLevelProgressLabel;
    Ref<Label> numCompetitorsLabel;
    Ref<Label> upperUiLabel;
    Ref<Label> endUpperUiLabel;
    Ref<Label> mainPlayerTokenTooltipLabel;
    Ref<SceneObject> currentWinStreakLevelProgressParentObj;
    Ref<SceneObject> tiersCurrentWinStreakProgressObj;
    Ref<SceneObject> championCurrentWinStreakProgressObj;
    Ref<SceneObject> numCompetitorsParentObj;
    Ref<SceneObject> tiersNumCompetitorsObj;
    Ref<SceneObject> championNumCompetitorsObj;
    Ref<SceneObject> levelsProgressObject;
    Ref<RectTransform> topTextUIComplete;
    // The children are the available paths.
    Ref<Transform> stepsLevelsObj;
    Color currentWinStreakLeftColor{1, 0, 1};
    Ref<BiscaneClimbPlayerTokensJumpController> playerTokensJumpController;
    Ref<BiscaneClimbPlayerToken> mainBiscaneClimbPlayerToken;
    Ref<SimpleRewardTooltip> simpleRewardTooltip;
    Ref<GenericTooltip> mainPlayerTokenSimpleTooltip;
    Ref<RectTransform> mainPlayerTokenTooltipTarget;
    Ref<RectMask> mainPlayerTokenRectMask;
    Ref<PanToMapViewComponent> panner;
    Ref<CanvasGroup> tapToContinueCanvasGroup;
    Ref<SceneObject> tapToContinueButtonObj;
    Ref<SceneObject> tapToContinueTextObj;

    BiscaneClimbVisualState biscaneClimbVisualState = BiscaneClimbVisualState::Inspect;
    bool isMinimizing = false;
};

}
