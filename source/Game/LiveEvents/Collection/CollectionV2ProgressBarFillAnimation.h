#pragma once

#include "Game/LiveEvents/Collection/CollectionV2Data.h"
#include "Game/Rewards/RewardHolderView.h"

#include "Foundation/Curve.h"
#include "Foundation/Signal.h"

namespace Hostside {
class Animator;
class ParticleSystem;
}
namespace Norvex {
class MotionController;
}

namespace Tarrowby {

// Fills the bar of a collection, one tier after the other, and raises signals on the way. While it is paused, no
// further tier begins. CancelTweenAndUnpause stops it without a signal.
class CollectionV2ProgressBarFillAnimation final : public Component {
    using Self = CollectionV2ProgressBarFillAnimation;

public:
    struct CollectAnimationData {
        Ref<Sprite> CollectedSprite;
        RewardHolderView::ViewData RewardData;
        // The bar's values within the tier: at the beginning of the animation, at its end, and when the tier is full.
        int32_t FillInitialVal = 0;
        int32_t FillTargetVal = 0;
        int32_t FillMaxVal = 0;
    };

    // Raised when a tier begins.
    Signal<Self, Sprite *, const RewardHolderView::ViewData &> UpdateProgressBarSprite;
    // The two numbers that the bar shows, and how full it is, from 0 to 1.
    Signal<Self, int32_t, int32_t> UpdateProgressBarValues;
    Signal<Self, float> UpdateProgressBarProgress;
    // Raised when a tier is full, in each frame until the bar is paused.
    Signal<Self, const CollectionV2CollectedStuffTierInfo &> OnProgressBarFull;
    // Each is raised when the animation that it names is over. The progress bar's ends with the last tier.
    Signal<Self> ProgressBarAnimationOver;
    Signal<Self> RewardCollectionAnimationOver;
    Signal<Self> PlayOnlyBarProgressOnceOver;

    void SetUpCollectAnimationData(std::vector<CollectAnimationData> list) {
        collectAnimationDataList = std::move(list);
    }
    // In the same order as the list for SetUpCollectAnimationData.
    void SetCollectionTierInfos(std::vector<CollectionV2CollectedStuffTierInfo> list) {
        CollectedStuffTierInfos = std::move(list);
    }
    void TogglePauseProgressBarFill(bool pause) { isProgressBarFillPaused = pause; }
    void CancelTweenAndUnpause();
    void PlayOnlyBarProgressOnce(const CollectAnimationData &collectAnimationData);

    // --- Called by clips ---

    void tweenFillBar();
    void TriggerRewardAnimationOver() { RewardCollectionAnimationOver.Raise(); }
    // Makes the airship the destination of the motion group with this index.
    void applyTweenDestinations(int32_t index);
    void spawnChargeParticles();
    void spawnBurstParticles();
    void setAnimationTrigger(const std::string &parameter);

    Transform *GetAirshipTransform();

    static void Describe(TypeDescription<CollectionV2ProgressBarFillAnimation> type);

protected:
    void OnStart() override;

private:
    void OnPlayLevel();
    void InternalTweenFillBar(Action doneCallback);
    Routine tweenFillBarRoutine(Action doneCallback);
    Routine tweenFillBarOnce(CollectAnimationData data, CollectionV2CollectedStuffTierInfo tierInfo);

    Ref<ParticleSystem> chargeParticles;
    Ref<ParticleSystem> burstParticles;
    float fillBarTime = 1;
    AnimationCurve fillTweenCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);
    Ref<Transform> centerTweenLocation;
    Ref<Norvex::MotionController> motionController;
    Ref<Transform> rewardSpawnParent;
    Ref<Transform> fallbackAirshipTransform;
    // The last result of GetAirshipTransform.
    Ref<Transform> debugAirshipTransform;

    Ref<Hostside::Animator> animator;
    bool isProgressBarFillPaused = false;
    std::vector<CollectionV2CollectedStuffTierInfo> CollectedStuffTierInfos;
    std::vector<CollectAnimationData> collectAnimationDataList;
    Routine tweenFillBarRoutineHandle;
};

}
