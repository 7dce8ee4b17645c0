#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class ParticleSystem;
}
namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

class GenericRewardTooltip;
class TreasureHuntV2GemModel;
class TreasureHuntV2SharedAssets;

// The island that the hunt's popup shows for the current chest.
class TreasureHuntV2StageIsland final : public Component {
public:
    int32_t IslandIndex() const { return islandIndex; }
    void Setup(const TreasureHuntV2GemModel &, int32_t chestIndex) { islandIndex = chestIndex; }
    void Refresh(const TreasureHuntV2GemModel &) const {}

    static void Describe(TypeDescription<TreasureHuntV2StageIsland> type);

private:
    Ref<ClipPlayer> animationComponent;
    int32_t islandIndex = 0;
};

// The chest of one task, in the row of the hunt's popup, with the trail that leads to it.
class TreasureHuntV2ScrollerChest final : public Component {
public:
    enum class ChestTransitionClip : int32_t {
        Activate,
        Deactivate,
        Open,
        Claim,
        ClaimInfinite,
        Unclaim,
        DeactivateClaimed,
        Restart
    };

    // Raised with the index of the chest's task.
    Signal<TreasureHuntV2ScrollerChest, int32_t> OnChestClick;

    RectTransform *RectTrans() const { return rectTrans.Get(); }
    RectTransform *ChestRectTrans() const { return chestRectTrans.Get(); }

    void Init(int32_t taskIndex) { index = taskIndex; }
    void Refresh(const TreasureHuntV2GemModel &model, const TreasureHuntV2SharedAssets &sharedAssets);
    void OnSecond(const TreasureHuntV2GemModel &model) const;
    // The routine ends when the clips have played.
    Routine PlayChestTransition(ChestTransitionClip transition, int32_t finalTaskCompletedCount);
    void DeactivateChestVfx() const;
    static void FadeImage(Image &image, bool fadeIn, float duration);

    // Called by a clip when the player claims the last chest once more.
    void IncrementCount();
    void ShowTooltip();
    void BlockInput() const { SetBlocked(true); }
    void UnBlockInput() const { SetBlocked(false); }
    void OnChestClicked() { OnChestClick.Raise(index); }

    static void Describe(TypeDescription<TreasureHuntV2ScrollerChest> type);

private:
    void ShowCurrent(const TreasureHuntV2GemModel &model);
    void Play(const Ref<AnimationClip> &clip) const;
    Routine PlayToEnd(Ref<AnimationClip> clip) const;
    void FillTrail(float amount, float duration, float delay = 0, const Ref<Norvex::SoundDefinition> &sound = {});
    void SetBlocked(bool is) const;

    Ref<RectTransform> rectTrans;
    Ref<RectTransform> chestRectTrans;
    Ref<Image> chestImage, chestImageOpen;
    Ref<Label> timerText;
    Ref<Image> timerBacking;
    // Shown on the hunt's final chest: how often it was won.
    Ref<SceneObject> countObject;
    Ref<Label> countText;
    Ref<Image> progressFill;
    // Shown at the beginning of the row.
    Ref<SceneObject> shipObject;

    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> notStartedIdleClip, startedIdleClip, readyToClaimIdleClip, claimedIdleClip, inActiveIdleClip;
    Ref<AnimationClip> activateClip, deactivateClip, openClip, claimClip, openFirstInfiniteClip, claimInfiniteClip;
    Ref<AnimationClip> closeClip, unclaimClip, deactivateClaimedClip, restartClip;

    // Shown on a chest that waits to be claimed.
    Ref<Image> radialBurst;
    Ref<Hostside::ParticleSystem> claimSparklePfx;
    // Shown on the current chest.
    Ref<Image> chestShine;
    Ref<GenericRewardTooltip> rewardToolTip;
    Ref<CanvasGroup> overlayCanvas;
    Ref<Norvex::SoundDefinition> progressFillSFX, progressEraseLongSFX, progressEraseShortSFX;

    int32_t index = 0;
    int32_t completedCount = 0;
    TweenSequence trail;
};

}
