/*
 * Carries out the calls that animation clips make on scene objects. Apart from three handlers that
 * log warnings, each handler gives Reach a target list, the ClipCall and a small effect function;
 * Reach picks the target by the call's number and applies the effect. AnimatorEventSystem and the
 * systems with a single list share most of these effects, so a change to a shared effect reaches
 * both. The Describe functions at the end list the fields and handlers of each system.
 */
#include "Engine/UI/Motion/AnimationEventSystems.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Sound/AudioSource.h"

namespace Norvex {

// --- Actions on targets ---

template <typename T>
static void Reach(const std::vector<Ref<T>> &targets, const ClipCall &call, void (*effect)(T &, const ClipCall &)) {
    // T is deduced from the list as well as from the effect, so pairing a list with an effect for
    // another kind of target does not compile. The effect runs only with a target that was found,
    // and so need not test for one.
    if (const Ref<T> target = Extensions::TryGet(targets, call.number))
        effect(*target, call);
}

// The cast gives null both for a call without an object and for an object of another type, so
// callers need a single test for the two cases.
static const EventDefinition *DefinitionIn(const ClipCall &call) {
    return dynamic_cast<EventDefinition *>(call.object.Get());
}

// An empty text names no parameter, so the animator is left untouched.
static void SetTriggerOf(Animator &animator, const ClipCall &call) {
    if (!call.text.empty())
        animator.SetTrigger(call.text);
}
// Only the name is checked. An amount of 0 is a value like others and is passed on, which lets a
// clip set a parameter back to 0.
static void SetFloatOf(Animator &animator, const ClipCall &call) {
    if (!call.text.empty())
        animator.SetFloat(call.text, call.amount);
}
// This effect and the next ones ignore the call, but must accept it to fit the function pointer
// that Reach takes.
static void PlaySource(AudioSource &source, const ClipCall &) { source.Play(); }
static void StopSource(AudioSource &source, const ClipCall &) { source.Stop(); }
static void ActivateObject(SceneObject &object, const ClipCall &) { object.SetActive(true); }
static void DeactivateObject(SceneObject &object, const ClipCall &) { object.SetActive(false); }
static void StartEmitting(ParticleSystem &particles, const ClipCall &) { particles.Play(); }
static void StopEmitting(ParticleSystem &particles, const ClipCall &) { particles.Stop(); }
// Passes the text on as it is. AnimatorEventSystem's handler rejects an empty text before it gets
// here, while LegacyAnimationEventSystem's does not look at it.
static void PlayNamedClip(ClipPlayer &player, const ClipCall &call) { player.Play(call.text); }

// Asks for the particles already emitted to be cleared as well, whereas StopEmitting leaves the
// mode to the default of Stop.
static void KillParticles(ParticleSystem &particles, const ClipCall &) {
    particles.Stop(true, ParticleSystem::StopMode::StopEmittingAndClear);
}

// The call's number has already chosen the source; its object chooses the sound. An object that is
// not an AudioClip is ignored, as is a missing one.
static void PlayOnceOn(AudioSource &source, const ClipCall &call) {
    if (const auto sound = dynamic_cast<AudioClip *>(call.object.Get()))
        source.PlayOneShot(sound);
}

// Works for receivers that have a HandleEvent taking a definition, here EventBroker and Actor.
// Without a valid definition the receiver is not called at all.
template <typename T>
static void RaiseOn(T &receiver, const ClipCall &call) {
    if (const EventDefinition *definition = DefinitionIn(call))
        receiver.HandleEvent(*definition);
}

// Differs from RaiseOn in handing over the call's amount, so the receiver's overload with a second
// argument is chosen, even if the amount is 0.
template <typename T>
static void RaiseWithFloatOn(T &receiver, const ClipCall &call) {
    if (const EventDefinition *definition = DefinitionIn(call))
        receiver.HandleEvent(*definition, call.amount);
}

// The definition only decides whether the trigger is set; no event is raised with it, and the
// trigger's name comes from the text. A call with the text "Jump" but no EventDefinition does
// nothing here, while AnimatorEventSystem::ActorAnimatorSetTrigger would accept it.
static void TriggerActor(Actor &actor, const ClipCall &call) {
    if (DefinitionIn(call))
        actor.SetAnimatorTrigger(call.text);
}

// --- The system for all kinds of targets ---

void AnimatorEventSystem::AnimatorSetTrigger(const ClipCall &call) { Reach(animators, call, SetTriggerOf); }
void AnimatorEventSystem::AnimatorSetFloat(const ClipCall &call) { Reach(animators, call, SetFloatOf); }
// The three audio handlers index the same list, so number 1 means the same source in each of them.
void AnimatorEventSystem::AudioSourcePlayClipOneShot(const ClipCall &call) { Reach(audioSources, call, PlayOnceOn); }
void AnimatorEventSystem::AudioSourcePlay(const ClipCall &call) { Reach(audioSources, call, PlaySource); }
void AnimatorEventSystem::AudioSourceStop(const ClipCall &call) { Reach(audioSources, call, StopSource); }
// SetActive and SetInactive are two handlers, so the call needs no value beyond the index.
void AnimatorEventSystem::SetActive(const ClipCall &call) { Reach(objects, call, ActivateObject); }
void AnimatorEventSystem::SetInactive(const ClipCall &call) { Reach(objects, call, DeactivateObject); }
void AnimatorEventSystem::ParticleSystemPlay(const ClipCall &call) { Reach(particleSystems, call, StartEmitting); }
void AnimatorEventSystem::ParticleSystemStopEmitting(const ClipCall &call) {
    Reach(particleSystems, call, StopEmitting);
}
void AnimatorEventSystem::ParticleSystemKill(const ClipCall &call) { Reach(particleSystems, call, KillParticles); }
void AnimatorEventSystem::BrokerHandleEvent(const ClipCall &call) { Reach(brokers, call, RaiseOn<EventBroker>); }
void AnimatorEventSystem::BrokerHandleEventWithFloat(const ClipCall &call) {
    Reach(brokers, call, RaiseWithFloatOn<EventBroker>);
}
// Stays silent when the actor or the definition is missing, unlike ActorHandleEventWithFloat.
void AnimatorEventSystem::ActorHandleEvent(const ClipCall &call) { Reach(actors, call, RaiseOn<Actor>); }

// Returns null after logging, so callers only have to skip their work. `handler` is put in front
// of the message: with "ActorAnimatorSetTrigger" and index 3 it reads "ActorAnimatorSetTrigger:
// Unable to find Actor at index: 3".
Actor *AnimatorEventSystem::RequireActor(std::string_view handler, int index) const {
    Actor *actor = Extensions::TryGet(actors, index).Get();
    if (!actor)
        Console::Warning(Format("{0}: Unable to find Actor at index: {1}", handler, index));
    return actor;
}

// Returns whether the handler may go on. The warning is logged here, so callers simply return on
// false.
static bool RequireCallText(std::string_view handler, const ClipCall &call) {
    if (call.text.empty())
        Console::Warning(Format("{0}: invalid string parameter in animation event \"{1}\"", handler, call.text));
    return !call.text.empty();
}

// The object is checked before the actor, so a call that lacks both logs one warning, not two.
// RaiseWithFloatOn looks up the definition again, and by then it is known to be there.
void AnimatorEventSystem::ActorHandleEventWithFloat(const ClipCall &call) {
    if (!DefinitionIn(call))
        Console::Warning(
            "ActorHandleEventWithFloat: Object Reference Parameter is not a valid EventDefinition reference");
    else if (Actor *actor = RequireActor("ActorHandleEventWithFloat", call.number))
        RaiseWithFloatOn(*actor, call);
}

// The text is checked first, and a call without one never gets as far as looking for the actor. No
// EventDefinition is needed here.
void AnimatorEventSystem::ActorAnimatorSetTrigger(const ClipCall &call) {
    if (!RequireCallText("ActorAnimatorSetTrigger", call))
        return;
    if (Actor *actor = RequireActor("ActorAnimatorSetTrigger", call.number))
        actor->SetAnimatorTrigger(call.text);
}

void AnimatorEventSystem::LegacyAnimatorPlayClip(const ClipCall &call) {
    if (!RequireCallText("LegacyAnimatorPlayClip", call))
        return;
    // Does not use Reach, which would give no sign that the target is missing.
    if (const Ref<ClipPlayer> player = Extensions::TryGet(legacyAnimators, call.number))
        PlayNamedClip(*player, call);
    else
        Console::Warning(Format("LegacyAnimatorPlayClip: Unable to find legacy animator for index: {0}", call.number));
}

// --- Systems for one kind of target ---

void AnimatorAnimationEventSystem::AnimatorSetTrigger(const ClipCall &call) { Reach(targets, call, SetTriggerOf); }
// In the systems from here on, the call's number counts within the class's own `targets`. A clip
// that moves from AnimatorEventSystem to one of them may therefore need other numbers.
void AnimatorAnimationEventSystem::AnimatorSetFloat(const ClipCall &call) { Reach(targets, call, SetFloatOf); }
void AudioAnimationEventSystem::AudioSourcePlayClipOneShot(const ClipCall &call) { Reach(targets, call, PlayOnceOn); }
void AudioAnimationEventSystem::AudioSourcePlay(const ClipCall &call) { Reach(targets, call, PlaySource); }
void AudioAnimationEventSystem::AudioSourceStop(const ClipCall &call) { Reach(targets, call, StopSource); }
void ParticleAnimationEventSystem::ParticleSystemPlay(const ClipCall &call) { Reach(targets, call, StartEmitting); }
void ParticleAnimationEventSystem::ParticleSystemStopEmitting(const ClipCall &call) {
    Reach(targets, call, StopEmitting);
}
void ParticleAnimationEventSystem::ParticleSystemKill(const ClipCall &call) { Reach(targets, call, KillParticles); }
void EventBrokerAnimationEventSystem::BrokerHandleEvent(const ClipCall &call) {
    Reach(targets, call, RaiseOn<EventBroker>);
}
void EventBrokerAnimationEventSystem::BrokerHandleEventWithFloat(const ClipCall &call) {
    Reach(targets, call, RaiseWithFloatOn<EventBroker>);
}
void ActorAnimationEventSystem::ActorHandleEvent(const ClipCall &call) { Reach(targets, call, RaiseOn<Actor>); }
// Uses the same effect as AnimatorEventSystem's handler, but a missing actor or definition goes
// unreported.
void ActorAnimationEventSystem::ActorHandleEventWithFloat(const ClipCall &call) {
    Reach(targets, call, RaiseWithFloatOn<Actor>);
}
// Needs both an EventDefinition and an actor, as TriggerActor tests for the definition before it
// uses the text.
void ActorAnimationEventSystem::ActorAnimatorSetTrigger(const ClipCall &call) { Reach(targets, call, TriggerActor); }
void LegacyAnimationEventSystem::LegacyAnimatorPlayClip(const ClipCall &call) { Reach(targets, call, PlayNamedClip); }

// Lists all seven target lists and all sixteen handlers. A new list or handler has to be added
// here to become part of the description; GetAnimator and RequireActor are not in it.
void AnimatorEventSystem::Describe(TypeDescription<AnimatorEventSystem> type) {
    type.Base<Component>()
        .Fields<&AnimatorEventSystem::animators, &AnimatorEventSystem::audioSources, &AnimatorEventSystem::objects,
                &AnimatorEventSystem::particleSystems, &AnimatorEventSystem::brokers, &AnimatorEventSystem::actors,
                &AnimatorEventSystem::legacyAnimators>()
        .Methods<&AnimatorEventSystem::AnimatorSetTrigger, &AnimatorEventSystem::AnimatorSetFloat,
                 &AnimatorEventSystem::AudioSourcePlayClipOneShot, &AnimatorEventSystem::AudioSourcePlay,
                 &AnimatorEventSystem::AudioSourceStop, &AnimatorEventSystem::SetActive,
                 &AnimatorEventSystem::SetInactive, &AnimatorEventSystem::ParticleSystemPlay,
                 &AnimatorEventSystem::ParticleSystemStopEmitting, &AnimatorEventSystem::ParticleSystemKill,
                 &AnimatorEventSystem::BrokerHandleEvent, &AnimatorEventSystem::BrokerHandleEventWithFloat,
                 &AnimatorEventSystem::ActorHandleEvent, &AnimatorEventSystem::ActorHandleEventWithFloat,
                 &AnimatorEventSystem::ActorAnimatorSetTrigger, &AnimatorEventSystem::LegacyAnimatorPlayClip>();
}
// `targets` is inherited from AbstractAnimationEventSystem, which has no description of its own,
// so each derived class lists the field itself. The field is protected there, and C++ lets a
// derived class form a pointer to it only through its own name, not through the base's.
void AnimatorAnimationEventSystem::Describe(TypeDescription<AnimatorAnimationEventSystem> type) {
    type.Base<Component>()
        .Fields<&AnimatorAnimationEventSystem::targets>()
        .Methods<&AnimatorAnimationEventSystem::AnimatorSetTrigger, &AnimatorAnimationEventSystem::AnimatorSetFloat>();
}
void AudioAnimationEventSystem::Describe(TypeDescription<AudioAnimationEventSystem> type) {
    type.Base<Component>()
        .Fields<&AudioAnimationEventSystem::targets>()
        .Methods<&AudioAnimationEventSystem::AudioSourcePlayClipOneShot, &AudioAnimationEventSystem::AudioSourcePlay,
                 &AudioAnimationEventSystem::AudioSourceStop>();
}
void ParticleAnimationEventSystem::Describe(TypeDescription<ParticleAnimationEventSystem> type) {
    type.Base<Component>()
        .Fields<&ParticleAnimationEventSystem::targets>()
        .Methods<&ParticleAnimationEventSystem::ParticleSystemPlay,
                 &ParticleAnimationEventSystem::ParticleSystemStopEmitting,
                 &ParticleAnimationEventSystem::ParticleSystemKill>();
}
void EventBrokerAnimationEventSystem::Describe(TypeDescription<EventBrokerAnimationEventSystem> type) {
    type.Base<Component>()
        .Fields<&EventBrokerAnimationEventSystem::targets>()
        .Methods<&EventBrokerAnimationEventSystem::BrokerHandleEvent,
                 &EventBrokerAnimationEventSystem::BrokerHandleEventWithFloat>();
}
void ActorAnimationEventSystem::Describe(TypeDescription<ActorAnimationEventSystem> type) {
    type.Base<Component>()
        .Fields<&ActorAnimationEventSystem::targets>()
        .Methods<&ActorAnimationEventSystem::ActorHandleEvent, &ActorAnimationEventSystem::ActorHandleEventWithFloat,
                 &ActorAnimationEventSystem::ActorAnimatorSetTrigger>();
}
void LegacyAnimationEventSystem::Describe(TypeDescription<LegacyAnimationEventSystem> type) {
    using Self = LegacyAnimationEventSystem;
    type.Base<Component>().Fields<&Self::targets>().Methods<&Self::LegacyAnimatorPlayClip>();
}

// The names are plain strings, so renaming a class does not change them.
DESCRIBED_TYPE(AnimatorEventSystem, "Norvex.AnimatorEventSystem")
DESCRIBED_TYPE(AnimatorAnimationEventSystem, "Norvex.AnimatorAnimationEventSystem")
DESCRIBED_TYPE(AudioAnimationEventSystem, "Norvex.AudioAnimationEventSystem")
DESCRIBED_TYPE(ParticleAnimationEventSystem, "Norvex.ParticleAnimationEventSystem")
DESCRIBED_TYPE(EventBrokerAnimationEventSystem, "Norvex.EventBrokerAnimationEventSystem")
DESCRIBED_TYPE(ActorAnimationEventSystem, "Norvex.ActorAnimationEventSystem")
DESCRIBED_TYPE(LegacyAnimationEventSystem, "Norvex.LegacyAnimationEventSystem")

}
