#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class AnimationClip;
class Button;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class BattlePassMainQuestModel;
class ITrackTier;
class MinorRewardFlowContainer;

// Shows the rewards of one tier on one track, with the button that claims them.
class BattlePassElement final : public Component {
public:
    static constexpr std::string_view TOOLTIP_TEXT_KEY_EARN = "battle_pass_tooltip_locked";
    static constexpr std::string_view TOOLTIP_TEXT_KEY_PREMIUM_UNLOCK = "battle_pass_tooltip_locked_premium";

    // Unlock: the track has just been bought. Unlocked: the rewards can be claimed. Nothing sets Claim.
    enum class UIState : int32_t { Locked, Unlock, Unlocked, Claim, Claimed };

    // Shows the tier's rewards on this track, or hides the element if there are none.
    void SetupUI(std::shared_ptr<ITrackTier> tier, BattlePassMainQuestModel *questModel, int32_t track,
                 int32_t tierNumber);
    void SetUIState(UIState state);
    // Called before the row is used for another tier.
    void ResetTier();

    void ClaimButtonTapped();
    void PlayTooltipAnim();

    Button *ClaimButton() const { return claimButton.Get(); }
    const Norvex::RewardModels &Rewards() const;
    bool IsPremium() const { return trackId > 0; }
    bool IsFree() const { return trackId < 1; }

    static void Describe(TypeDescription<BattlePassElement> type);

protected:
    void OnCreated() override;

private:
    void SetUpRewardsUI(const Norvex::RewardModels &rewards) const;
    void ResetRewardGroup() const;
    void ShowState(UIState state);
    void Pose(const Ref<AnimationClip> &clip) const;
    void PlayMinorRewardFlowAnimation();
    static void PlayAirShipClaimAnimation(const std::string &airshipId);
    void OnClaimRewardFinished();

    void OnClaimReward(int32_t track, int32_t tier);
    void OnUnlock(bool success);

    Ref<ClipPlayer> animationComponent;
    Ref<Button> claimButton;
    // Shown for an earned reward on a track that the player hasn't bought.
    Ref<SceneObject> greyclaimButton;
    std::vector<Ref<MinorRewardFlowContainer>> rewardGroup;
    Ref<AnimationClip> premiumUnlockAnim, unlockedAnim, lockedAnim, premiumLockedAnim;
    Ref<SceneObject> checkMark, lockObject, starBurstRay;
    // Shown while the reward is locked. A tap on it opens a tooltip that says how to get the reward.
    Ref<SceneObject> tooltipButton;
    Ref<ClipPlayer> tooltipAnimation;
    Ref<Label> tooltipText;

    std::shared_ptr<ITrackTier> localTierData;
    // trackId is the index of the track, trackIndex the number of the tier.
    int32_t trackId = 0;
    int32_t trackIndex = 0;
    Ref<BattlePassMainQuestModel> battlePassModel;
};

}
