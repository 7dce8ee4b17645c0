#pragma once

#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Rewards/RewardSetData.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

class GenericRewardTooltip;

enum class StagePanelStatus : int32_t { Locked, Unlocked, Completed, Lost };

// One stage in the list of stages.
struct FlexibleSideContentStagePanelScrollObjectData final : ScrollObjectData {
    FlexibleSideContentStagePanelScrollObjectData(std::string stageKey, StagePanelStatus status,
                                                  Norvex::RewardModels rewardModels)
        : ScrollObjectData(ScrollObjectTypeEnum::FlexibleSideContentStagePanel), stageKey(std::move(stageKey)),
          status(status), rewardModels(std::move(rewardModels)) {}

    // The key of the stage's tier.
    std::string stageKey;
    StagePanelStatus status;
    // Empty if the stage has no reward.
    Norvex::RewardModels rewardModels;
    Ref<FlexibleSideContentGemModel> gemModel;
    // The tooltip of the whole list. May be missing.
    Ref<GenericRewardTooltip> rewardTooltip;
};

// The view of one stage. Its clips call OnUnlockAnimationDone, OnCompleteAnimation and OnLostAnimationDone at their
// ends.
class FlexibleSideContentStagePanelScrollObject final : public ScrollObjectV2 {
public:
    // Shows the item if it is a stage; otherwise ignores it.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;

    void SetupPanelStatusIcon(StagePanelStatus status);
    void SetupRewards(const Norvex::RewardModels &rewards);
    void SetupBackground(bool highlight);
    void SetupMainIconComplete(bool isComplete);
    // Changes the status in the stage's data.
    void SetStatus(StagePanelStatus status);
    void SetCanvasGroup(float opacity);
    void ApplyTheme(FlexibleSideContentGemModel &gemModel);
    void RestoreDefaultMainIcon();

    void PlayUnlockAnimation(Action onComplete);
    void PlayCompletedAnimation(Action onComplete);
    void PlayLostAnimation(Action onComplete);
    void PlayLockBurstVfx();
    void StopLockBurstVfx();

    void OnRewardTooltipButton();
    const std::shared_ptr<Norvex::RewardSetData> &RewardSetData() const { return rewardSetData; }

    static void Describe(TypeDescription<FlexibleSideContentStagePanelScrollObject> type);

protected:
    void OnCreated() override;

private:
    // Null before the first SetupWithData.
    FlexibleSideContentStagePanelScrollObjectData *Stage() const;
    bool IsCompleted() const { return Stage() && Stage()->status == StagePanelStatus::Completed; }
    void Play(const Ref<AnimationClip> &clip, Action &callback, Action onComplete);
    void OnUnlockAnimationDone();
    void OnCompleteAnimation();
    void OnLostAnimationDone();

    Ref<Image> mainIcon;
    Ref<Sprite> completeSprite;
    Ref<Sprite> incompleteSprite;
    Ref<Image> background;
    Ref<Sprite> highlightSprite;
    Ref<Sprite> regularSprite;
    Ref<Label> caption;
    Color activeColor = Color::White;
    Color inactiveColor = Color::White;
    Ref<CanvasGroup> canvasGroup;
    Ref<RectTransform> tooltipTarget;
    Ref<SceneObject> chestIcon;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    // May be missing.
    Ref<ParticleSystem> lockBurst;
    // The marks for the stage's status. If a clip fades a mark in or out, the mark needs a CanvasGroup.
    Ref<SceneObject> checkMark;
    Ref<SceneObject> lockMark;
    Ref<SceneObject> failedMark;
    Ref<ClipPlayer> animationPlayer;
    Ref<AnimationClip> unlockClip;
    Ref<AnimationClip> completedClip;
    Ref<AnimationClip> failedClip;

    Ref<Sprite> defaultCompleteSprite;
    Ref<Sprite> defaultIncompleteSprite;
    Action onUnlocked;
    Action onCompleted;
    Action onLost;
    bool isPooled = false;
};

}
