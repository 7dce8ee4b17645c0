#pragma once

#include "Engine/UI/Motion/AnimationEventSystems.h"
#include "Engine/UI/Motion/Tweener.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

// One step of a sequence.
struct PlaneTweenData {
    // The ends of the movement, in world space. If a transform is null, its point is used instead.
    Ref<Transform> startTransform;
    Ref<Transform> endTransform;
    Vector3 startPoint;
    Vector3 endPoint;
    Ref<Norvex::SoundDefinition> startSoundDefinition;
    Ref<Norvex::SoundDefinition> endSoundDefinition;
    // Without a tween, the sequence stops at this step.
    std::optional<Norvex::PlaneTween> tween;
    Action onComplete;

    Vector3 TrueStartPoint() const { return startTransform ? startTransform->Position() : startPoint; }
    Vector3 TrueEndPoint() const { return endTransform ? endTransform->Position() : endPoint; }

    static void Describe(TypeDescription<PlaneTweenData> type);
};

// Moves its own object in several steps, such as a banner that slides in, rests, and slides out.
class SequencedTweener final : public Norvex::Tweener {
public:
    std::vector<PlaneTweenData> tweens;
    // Called after the callback of the last step.
    Action onComplete;

    void Play();
    // Jumps to this step, unless the step is over already.
    void JumpToTween(int32_t jumpToIndex);

    static void Describe(TypeDescription<SequencedTweener> type);

private:
    void PlayCurrentTween();
    void OnStepComplete(const PlaneTweenData &step);

    int32_t tweenIndex = 0;
};

// Lets animation clips start and stop tweeners. The number in a clip's call is the tweener's index.
class SequencedTweenerAnimationEventSystem final : public Norvex::AbstractAnimationEventSystem<SequencedTweener> {
public:
    void SequencedTweenerPlay(const ClipCall &call);
    void SequencedTweenerKillAll(const ClipCall &call);

    static void Describe(TypeDescription<SequencedTweenerAnimationEventSystem> type);
};

}
