#pragma once

#include "Game/EventKit/Popups/StandardEventModelCanvasView.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentStagePanel.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "Game/UI/Lists/ListView.h"

namespace Norvex {
class PopupOverrideGroup;
}

namespace Tarrowby {

// The screen of an event with its own levels, shown in place of the map: the event's stages, and the progress to the
// next reward. After a stage it shows the result, claims the rewards, and ends the event when all stages are won.
class FlexibleSideContentCanvasView final : public StandardEventModelCanvasView<FlexibleSideContentGemModel> {
public:
    void Display() override;
    void Hide(Action onHideComplete = {}) override;
    void BindComponents() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    void Setup(bool reset);
    void RefreshStageContainer();
    // stageIndex counts from 1.
    StagePanelStatus GetStagePanelStatus(int32_t stageIndex) const;
    // 'index' counts from 0.
    void ScrollToIndex(int32_t index, Action callback);
    void CenterOnIndex(int32_t index);

    // Called by buttons.
    void PlayStage();
    void ShowInfoScreen();
    void ExitToDefaultIsland();

    static void Describe(TypeDescription<FlexibleSideContentCanvasView> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnRectSizeChanged() override { isResized = true; }
    void OnEventModelResolved() override;

private:
    void OnLateUpdate() override;
    void OnSecond();
    void ApplyTheme();
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);
    void RestoreOriginalSprites() const { background.Restore(); }
    void ShowPlayButton();
    void ShowProgress();
    // Whether the player is on this screen. He may leave for the map during an animation; what is left is shown when he
    // comes back.
    bool IsPlayerHere() const;
    // Null if the stage has no view.
    FlexibleSideContentStagePanelScrollObject *PanelAt(int32_t index) const;

    // Calls 'next' after the animation, even if the stage has no view or loses it meanwhile.
    void Animate(int32_t index, void (FlexibleSideContentStagePanelScrollObject::*play)(Action), Action next);
    void GoOn() { std::exchange(afterAnimation, {})(); }
    void OnProgressBarFillComplete();
    void OnLostAnimationDone();
    void ClaimRewards();
    void OnTierRewardClaimed(const std::string &tierKey);
    void OnTierRewardClaimFailed(const std::string &tierKey);
    void ShowMajorRewardFlow(const Norvex::RewardModels &rewards);
    void OnMajorRewardFlowComplete();
    void OnScrollingDone();

    std::vector<ScrollObjectTypeTemplate> itemTemplates;
    Ref<ScrollViewControllerV2> scrollController;
    Ref<PooledSingleAxisLayoutContainerV2> stageContainer;
    Ref<GenericRewardTooltip> rewardTooltip;
    Ref<ProgressBarWithFillAnimation> progressBar;
    Ref<SceneObject> playButton;
    Ref<SceneObject> milestoneNotice;
    Ref<Label> milestoneText;
    Ref<Norvex::AbstractComponentDriver<Norvex::IEventModel *>> componentDriver;
    Ref<Image> backgroundImage;
    // These three may be missing.
    Ref<FlexibleSideContentMainIcon> mainIcon;
    Ref<FlexibleSideContentTitle> titleBar;
    Ref<Norvex::PopupOverrideGroup> popupOverrideGroup;

    SideContentImage background;
    Routine scrollRoutine;
    Action afterAnimation;
    int32_t currentCenteredIndex = 0;
    bool isResized = false;
};

}
