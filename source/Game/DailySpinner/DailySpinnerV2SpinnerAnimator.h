#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Foundation/Curve.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class RewardHolderView;

// The daily wheel as one sees it: eight prizes, 45 degrees apart. It turns to the prize that it is told.
class DailySpinnerV2SpinnerAnimator final : public Component {
public:
    using Reward = std::shared_ptr<Norvex::RewardModel>;
    // The view is that of the wedge, or none for a prize that has no wedge.
    using SpinCallback = Delegate<void(RewardHolderView *view, const Reward &reward)>;

    static constexpr float degreesPerSlot = 45;

    // Shows the prizes. They are those of the last time unless they are to be looked up anew.
    void Setup(bool recachePayouts);
    // While it turns, nothing happens.
    void Spin(int32_t slotIndex, const Reward &reward, const SpinCallback &onComplete);
    // To the end, now.
    void SkipSpinnerAnimation();
    // The same, and nobody is called back.
    void CancelSpinnerAnimation();
    void Cleanup();

    float GetCurrentRotationAngle() const;
    bool Spinning() const { return isSpinning; }

    static void Describe(TypeDescription<DailySpinnerV2SpinnerAnimator> type);

protected:
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    Routine Turn();
    bool EndNow();
    void SetStopped();
    void SetSimulated(bool simulated);
    void Complete();
    float TargetAngle() const;

    Ref<Body2D> spinnerRigidbody;
    Ref<Body2D> flapperRigidbody;
    Ref<Transform> flapper;
    Ref<Transform> spinnerParent;
    float timeToStop = 5;
    float preRewardCooldownTime = 1;
    // From 0 to 1.
    AnimationCurve stopRotationCurve;
    int32_t stopRotationExtraRotations = 2;
    std::vector<Ref<RewardHolderView>> rewards;
    Ref<Transform> centerHub;
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> logoAnimation;
    std::vector<Ref<ParticleSystem>> spinParticleVFX;
    std::vector<Ref<ParticleSystem>> stoppedSpinningParticleVFX;
    Ref<Norvex::SoundDefinition> stoppedSound;

    bool isSpinning = false;
    Routine stopRoutine;
    Vector3 initialFlapperPosition;
    int32_t targetSlot = 0;
    Reward targetReward;
    SpinCallback onComplete;
};

// The prizes of the daily wheel with their chances. The template calls its Setup.
class DailySpinnerV2OddsDisclosure final : public Component {
public:
    void Setup();

    static void Describe(TypeDescription<DailySpinnerV2OddsDisclosure> type);

private:
    // One of each for every prize.
    std::vector<Ref<RewardHolderView>> rewardHolderViews;
    std::vector<Ref<Label>> oddsTexts;
};

}
