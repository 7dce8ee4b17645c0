#pragma once

#include "Engine/UI/Motion/AnimationEventSystems.h"
#include "Engine/UI/Motion/Tweener.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

// One step of a sequence.
struct PlaneTweenData {
    // In the world; the points count where there is no transform.
    Ref<Transform> startTransform;
    Ref<Transform> endTransform;
    Vector3 startPoint;
    Vector3 endPoint;
    Ref<Norvex::SoundDefinition> startSoundDefinition;
    Ref<Norvex::SoundDefinition> endSoundDefinition;
    // Without one the sequence halts here.
    std::optional<Norvex::PlaneTween> tween;
    Action onComplete;

    Vector3 TrueStartPoint() const { return startTransform ? startTransform->Position() : startPoint; }
    Vector3 TrueEndPoint() const { return endTransform ? endTransform->Position() : endPoint; }

    static void Describe(TypeDescription<PlaneTweenData> type);
};

// Moves its own object step by step: a banner slides in, rests, and slides out.
class SequencedTweener final : public Norvex::Tweener {
public:
    std::vector<PlaneTweenData> tweens;
    // After that of the last step.
    Action onComplete;

    void Play();
    // Begins this step, unless it is over already.
    void JumpToTween(int32_t jumpToIndex);

    static void Describe(TypeDescription<SequencedTweener> type);

private:
    void PlayCurrentTween();
    void OnStepComplete(const PlaneTweenData &step);

    int32_t tweenIndex = 0;
};

// Lets the calls of clips start and stop them: the number of a call picks the target.
class SequencedTweenerAnimationEventSystem final : public Norvex::AbstractAnimationEventSystem<SequencedTweener> {
public:
    void SequencedTweenerPlay(const ClipCall &call);
    void SequencedTweenerKillAll(const ClipCall &call);

    static void Describe(TypeDescription<SequencedTweenerAnimationEventSystem> type);
};

}
