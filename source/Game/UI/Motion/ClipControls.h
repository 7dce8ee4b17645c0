#pragma once

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/EventList.h"

// Start clips from designers' calls, hear from them, and wait for them.
namespace Tarrowby {

// For a call of a clip, whose number picks the list.
class AnimEventRelay final : public Component {
public:
    void RelayEvent(int32_t targetIdx);

    static void Describe(TypeDescription<AnimEventRelay> type);

private:
    std::vector<EventList> targets;
};

// Plays one of the player's clips.
class AnimPlayer final : public Component {
public:
    void PlayAnimName(const std::string &name);
    void PlayAnimClip(AnimationClip *clip);

    static void Describe(TypeDescription<AnimPlayer> type);

private:
    Ref<ClipPlayer> animationComponent;
};

// Gives its object one of two poses, which a clip has at its start and a second later.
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

// Until the player has stopped. A clip that loops stops it at once.
class WaitForAnimationToFinish final : public IWaitable {
public:
    WaitForAnimationToFinish(ClipPlayer &animation, const AnimationClip &clip);
    bool IsOver() const override { return !animation || !animation->IsPlaying(); }

private:
    Ref<ClipPlayer> animation;
};

// Until the state has begun and then played once or been left. A state that the animator lacks is not waited for.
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
