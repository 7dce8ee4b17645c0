#pragma once

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/EventList.h"

// Components that play clips or are called by clips, and waitables for the end of a clip.
namespace Tarrowby {

// Lets an animation clip invoke one of several event lists by its index.
class AnimEventRelay final : public Component {
public:
    void RelayEvent(int32_t targetIdx);

    static void Describe(TypeDescription<AnimEventRelay> type);

private:
    std::vector<EventList> targets;
};

// Plays a clip of a ClipPlayer. Made for events that designers wire.
class AnimPlayer final : public Component {
public:
    void PlayAnimName(const std::string &name);
    void PlayAnimClip(AnimationClip *clip);

    static void Describe(TypeDescription<AnimPlayer> type);

private:
    Ref<ClipPlayer> animationComponent;
};

// Puts its object into one of two poses: that of a clip's start, or that after one second of the clip.
class ABStateTester final : public Component {
public:
    void TestStateA() { SampleAtTime(0); }
    void TestStateB() { SampleAtTime(1); }
    void SampleAtTime(int32_t time);

    static void Describe(TypeDescription<ABStateTester> type);

private:
    Ref<AnimationClip> stateClip;
    ClipRig rig;
};

// Waits until the ClipPlayer has stopped. If the clip loops, the ClipPlayer is stopped at once.
class WaitForAnimationToFinish final : public IWaitable {
public:
    WaitForAnimationToFinish(ClipPlayer &animation, const AnimationClip &clip);
    bool IsOver() const override { return !animation || !animation->IsPlaying(); }

private:
    Ref<ClipPlayer> animation;
};

// Waits until an animator's state has begun, and has then played once or been left. Doesn't wait if the animator has no
// such state.
class WaitForAnimatorToFinish final : public IWaitable {
public:
    WaitForAnimatorToFinish(Animator &animator, const std::string &stateName, int layerIndex = 0);
    bool IsOver() const override;

private:
    Ref<Animator> animator;
    int layerIndex;
    NameHash stateNameHash;
    bool stateExists;
    mutable bool stateStarted = false;
};

}
