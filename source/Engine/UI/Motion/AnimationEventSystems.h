#pragma once

#include "Engine/Services/ActorRegistry.h"
#include "Engine/Services/FrameProxy.h"
#include "Engine/Utilities/Extensions.h"
#include "Hostside/Animation/AnimationClip.h"

namespace Hostside {
class Animator;
class AudioSource;
class ClipPlayer;
class ParticleSystem;
}

// Functions that animation clips call to control objects in the scene. They do nothing if the target or anything else
// is missing. The "int" of a call is the target's index in a list:
//
//     "calls": [{ "at": 0.4, "call": "ParticleSystemPlay", "int": 1 }]
namespace Norvex {

// Lets animation clips control animators, sounds, particles and more. Each kind of target has a list of its own.
class AnimatorEventSystem final : public FrameProxy {
public:
    Animator *GetAnimator(int index) const { return Extensions::TryGet(animators, index).Get(); }

    // The call's text is the name of the parameter.
    void AnimatorSetTrigger(const ClipCall &call);
    void AnimatorSetFloat(const ClipCall &call);
    // The call's object is the sound.
    void AudioSourcePlayClipOneShot(const ClipCall &call);
    void AudioSourcePlay(const ClipCall &call);
    void AudioSourceStop(const ClipCall &call);
    void SetActive(const ClipCall &call);
    void SetInactive(const ClipCall &call);
    void ParticleSystemPlay(const ClipCall &call);
    void ParticleSystemStopEmitting(const ClipCall &call);
    void ParticleSystemKill(const ClipCall &call);
    // The call's object is the definition of the event.
    void BrokerHandleEvent(const ClipCall &call);
    void BrokerHandleEventWithFloat(const ClipCall &call);
    void ActorHandleEvent(const ClipCall &call);
    // These three functions log a warning if the target is missing, or the call lacks its text or object.
    void ActorHandleEventWithFloat(const ClipCall &call);
    void ActorAnimatorSetTrigger(const ClipCall &call);
    void LegacyAnimatorPlayClip(const ClipCall &call);

    static void Describe(TypeDescription<AnimatorEventSystem> type);

private:
    Actor *RequireActor(std::string_view handler, int index) const;

    std::vector<Ref<Animator>> animators;
    std::vector<Ref<AudioSource>> audioSources;
    std::vector<Ref<SceneObject>> objects;
    std::vector<Ref<ParticleSystem>> particleSystems;
    std::vector<Ref<EventBroker>> brokers;
    std::vector<Ref<Actor>> actors;
    std::vector<Ref<ClipPlayer>> legacyAnimators;
};

// Controls a single list of targets, with the functions of the AnimatorEventSystem, but never logs warnings.
template <typename T>
class AbstractAnimationEventSystem : public FrameProxy {
public:
    T *GetTarget(int index) const { return Extensions::TryGet(targets, index).Get(); }

protected:
    std::vector<Ref<T>> targets;
};

// Lets animation clips control the actors in a list. A ClipCall does nothing unless its object is an EventDefinition.
class ActorAnimationEventSystem final : public AbstractAnimationEventSystem<Actor> {
public:
    void ActorHandleEvent(const ClipCall &call);
    void ActorHandleEventWithFloat(const ClipCall &call);
    void ActorAnimatorSetTrigger(const ClipCall &call);

    static void Describe(TypeDescription<ActorAnimationEventSystem> type);
};

class AnimatorAnimationEventSystem final : public AbstractAnimationEventSystem<Animator> {
public:
    void AnimatorSetTrigger(const ClipCall &call);
    void AnimatorSetFloat(const ClipCall &call);

    static void Describe(TypeDescription<AnimatorAnimationEventSystem> type);
};

class AudioAnimationEventSystem final : public AbstractAnimationEventSystem<AudioSource> {
public:
    void AudioSourcePlayClipOneShot(const ClipCall &call);
    void AudioSourcePlay(const ClipCall &call);
    void AudioSourceStop(const ClipCall &call);

    static void Describe(TypeDescription<AudioAnimationEventSystem> type);
};

class EventBrokerAnimationEventSystem final : public AbstractAnimationEventSystem<EventBroker> {
public:
    void BrokerHandleEvent(const ClipCall &call);
    void BrokerHandleEventWithFloat(const ClipCall &call);

    static void Describe(TypeDescription<EventBrokerAnimationEventSystem> type);
};

class LegacyAnimationEventSystem final : public AbstractAnimationEventSystem<ClipPlayer> {
public:
    void LegacyAnimatorPlayClip(const ClipCall &call);

    static void Describe(TypeDescription<LegacyAnimationEventSystem> type);
};

class ParticleAnimationEventSystem final : public AbstractAnimationEventSystem<ParticleSystem> {
public:
    void ParticleSystemPlay(const ClipCall &call);
    void ParticleSystemStopEmitting(const ClipCall &call);
    void ParticleSystemKill(const ClipCall &call);

    static void Describe(TypeDescription<ParticleAnimationEventSystem> type);
};

}
