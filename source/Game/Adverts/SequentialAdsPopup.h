#pragma once

#include "Game/Adverts/SequentialAdsPopupConfig.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Rewards/RewardModel.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class BasePlacementHandler;
class DesperateBuyUIGamePiece;
class OverlayMessageComponent;
class RewardHolderView;

// Shows one reward. Extra moves have a view of their own, `gamePiece`.
class SequentialAdsPopupReward final : public Component {
public:
    // Null hides the view.
    void SetupWithReward(const Norvex::RewardModel *reward);
    void Hide();

    static bool IsMoveBooster(const Norvex::RewardModel &reward);
    static void Describe(TypeDescription<SequentialAdsPopupReward> type);

private:
    Ref<RewardHolderView> rewardHolder;
    Ref<DesperateBuyUIGamePiece> gamePiece;
};

// Shows the rewards of one advert in the sequence. The primary one is the extra moves, or the first reward if there are
// none.
class SequentialAdsPopupStep final : public Component {
public:
    void SetupRewards(const Norvex::RewardModels &rewards);
    // With sampleOnly, shows only the clip's first frame.
    void PlayAnimation(AnimationClip *clip, bool sampleOnly);

    static void Describe(TypeDescription<SequentialAdsPopupStep> type);

private:
    Ref<ClipPlayer> stepAnimation;
    Ref<SceneObject> primaryRewardContainer;
    Ref<SequentialAdsPopupReward> primaryReward;
    Ref<SceneObject> secondaryRewardsContainer;
    std::vector<Ref<SequentialAdsPopupReward>> secondaryRewards;
};

class SequentialAdsPopupLayout final : public Component {
public:
    const std::vector<Ref<SequentialAdsPopupStep>> &Steps() const { return steps; }
    static void Describe(TypeDescription<SequentialAdsPopupLayout> type);

private:
    std::vector<Ref<SequentialAdsPopupStep>> steps;
};

// Offers the adverts of a sequence, from the second one on: shows what has been watched, and what the next advert
// gives. It ends with the last advert, with a failed one, or when the player has had enough.
class SequentialAdsPopup final : public BasePopup<SequentialAdsPopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;

    static void Describe(TypeDescription<SequentialAdsPopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override {}

private:
    static constexpr std::string_view DESCRIPTION_KEY = "sequential_ad_body";
    static constexpr std::string_view COLOR_KEY = "#DD5BDC";
    static constexpr std::string_view AD_UNAVAILABLE_KEY = "clubs_operation_failed";

    static const BasePlacementHandler *CurrentHandler();
    static int32_t GetSequenceStepCount();
    static Norvex::RewardModels GetRewardsForSequenceIndex(int32_t index);

    void OnWatchAdButtonClicked();
    void WatchAd();
    void OnAdUnavailable();
    void OnAdWatched(bool success);
    void UpdateSteps(bool playAnims);

    Ref<Label> descriptionText;
    // The layouts for two steps, for three steps, and so on.
    std::vector<Ref<SequentialAdsPopupLayout>> layouts;
    Ref<AnimationClip> stepIncompleteAnim;
    Ref<AnimationClip> stepNewlyCompleteAnim;
    Ref<AnimationClip> stepCompleteAnim;
    Ref<AnimationClip> stepUpNextAnim;
    Ref<ClipPlayer> watchAdButtonAnim;
    Ref<AnimationClip> watchAdButtonAnimClip;
    Ref<OverlayMessageComponent> overlayMessage;

    // The number of watched adverts. The first one was watched before the popup opened.
    int32_t adIndex = 1;
    int32_t sequenceStepCount = 0;
    bool adWatchInProgress = false;
    bool closeInProgress = false;
};

}
