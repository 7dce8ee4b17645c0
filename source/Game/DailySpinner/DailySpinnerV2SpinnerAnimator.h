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

// The view of the daily wheel: eight prizes, 45 degrees apart. Spin turns it to a given prize.
class DailySpinnerV2SpinnerAnimator final : public Component {
public:
    using Reward = std::shared_ptr<Norvex::RewardModel>;
    // view is the view of the prize's wedge, or null for a prize that has no wedge.
    using SpinCallback = Delegate<void(RewardHolderView *view, const Reward &reward)>;

    static constexpr float degreesPerSlot = 45;

    // Shows the same prizes as last time, or with recachePayouts those of the current configuration.
    void Setup(bool recachePayouts);
    // Does nothing while the wheel turns.
    void Spin(int32_t slotIndex, const Reward &reward, const SpinCallback &onComplete);
    // Ends the turn at once.
    void SkipSpinnerAnimation();
    // Ends the turn at once, without calling back.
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
    // How much of its way the wheel has turned, from 0 to 1, over time.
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

// Shows the prizes of the daily wheel with their chances. The popup's onSetup calls Setup.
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
