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

// One stage in the list of them.
struct FlexibleSideContentStagePanelScrollObjectData final : ScrollObjectData {
    FlexibleSideContentStagePanelScrollObjectData(std::string stageKey, StagePanelStatus status,
                                                  Norvex::RewardModels rewardModels)
        : ScrollObjectData(ScrollObjectTypeEnum::FlexibleSideContentStagePanel), stageKey(std::move(stageKey)),
          status(status), rewardModels(std::move(rewardModels)) {}

    // That of its tier.
    std::string stageKey;
    StagePanelStatus status;
    // Empty for a stage without any.
    Norvex::RewardModels rewardModels;
    Ref<FlexibleSideContentGemModel> gemModel;
    // The list's. May be missing.
    Ref<GenericRewardTooltip> rewardTooltip;
};

// Its clips call OnUnlockAnimationDone, OnCompleteAnimation and OnLostAnimationDone at their ends.
class FlexibleSideContentStagePanelScrollObject final : public ScrollObjectV2 {
public:
    // Data of another kind is ignored.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;

    void SetupPanelStatusIcon(StagePanelStatus status);
    void SetupRewards(const Norvex::RewardModels &rewards);
    void SetupBackground(bool highlight);
    void SetupMainIconComplete(bool isComplete);
    // In its data.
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
    // None before the first set-up.
    FlexibleSideContentStagePanelScrollObjectData *Stage() const;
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
    // These have a CanvasGroup where a clip fades them.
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
