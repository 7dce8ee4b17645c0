/*
 * Delivers events and animator triggers to the objects that play a role. An Actor passes its calls
 * to the registry in the service container, which maps the actor's instance id to one object. A
 * MultiActor keeps its own list of targets and raises events on them directly. RegisterAsActor
 * connects a component's life to its role, and both ways of delivery end in the same search for a
 * receiver on the object.
 */
#include "Engine/Services/ActorRegistry.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

// Null while the app ends.
static ActorRegistry *Registry() { return Services::Container().ResolveOpt<ActorRegistry>(); }

// Returns the instance itself if it is a T, or else a component of its scene object.
template <typename T>
static T *FindOnActor(const Ref<Object> &instance) {
    // The instance is tried first, so a registered component that is itself a T wins over other
    // components of its scene object. A null reference passes both casts as null and gives null.
    if (auto *itself = dynamic_cast<T *>(instance.Get()))
        return itself;
    const auto *components = dynamic_cast<const ComponentAccess *>(instance.Get());
    return components ? components->GetComponent<T>() : nullptr;
}

static void Raise(const Ref<Object> &instance, const EventDefinition &definition, const Value &value) {
    // Without a broker on the object, the event is dropped silently.
    if (IEventBroker *broker = FindOnActor<IEventBroker>(instance))
        broker->HandleEvent(definition, value);
}

// --- Actors ---

void Actor::Register(Object &instance) {
    if (ActorRegistry *registry = Registry())
        registry->Register(*this, instance);
}

void Actor::Unregister(Object &instance) {
    if (ActorRegistry *registry = Registry())
        registry->Unregister(*this, instance);
}

void Actor::HandleEvent(const EventDefinition &definition, const Value &value) {
    if (ActorRegistry *registry = Registry())
        registry->HandleEvent(*this, definition, value);
}

void Actor::SetAnimatorTrigger(const std::string &trigger) {
    if (ActorRegistry *registry = Registry())
        registry->SetAnimatorTrigger(*this, trigger);
}

void MultiActor::HandleEvent(const EventDefinition &definition, const Value &value) {
    // The loop runs over a copy, because a handler may register or unregister targets, which would
    // invalidate iterators into the member list.
    for (const Ref<Object> &target : std::vector(targets))
        Raise(target, definition, value);
}

// --- The registry ---

void ActorRegistry::Unregister(const Actor &actor, const Object &instance) {
    const auto found = registry.find(actor.InstanceId());
    // If A registers, then B takes the role and A leaves afterwards, the entry holds B and must
    // stay. Erasing by id alone would take the role from B.
    if (found != registry.end() && found->second == &instance)
        registry.erase(found);
}

void ActorRegistry::HandleEvent(const Actor &actor, const EventDefinition &definition, const Value &value) {
    if (const auto found = registry.find(actor.InstanceId()); found != registry.end())
        Raise(found->second, definition, value);
}

void ActorRegistry::SetAnimatorTrigger(const Actor &actor, const std::string &trigger) {
    const auto found = registry.find(actor.InstanceId());
    if (found == registry.end())
        return;
    const Ref<Object> &instance = found->second;
    // An entry whose object is gone also lands in the error branch, which is why the name is read
    // only after a null check.
    if (auto *animator = FindOnActor<Animator>(instance))
        animator->SetTrigger(trigger);
    else
        Console::Error("Attempt to set animator trigger: " + trigger +
                       " on Object: " + (instance ? instance->Name() : "") + " does not have an Animator attached");
}

// The callers pass RegisterOnEnabled or its opposite, so just one pair of callbacks acts. When it
// is true, OnCreated passes false and does nothing, while OnEnabled passes true and registers.
// Leave mirrors this, so a role is given up in the counterpart of the callback that claimed it.
void RegisterAsActor::Claim(bool isTime) {
    if (isTime && id)
        id->Register(*this);
}

void RegisterAsActor::Leave(bool isTime) {
    if (isTime && id)
        id->Unregister(*this);
}

void Actor::Describe(TypeDescription<Actor> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(Actor, "Norvex.Actor")

void MultiActor::Describe(TypeDescription<MultiActor> type) { type.Base<Actor>(); }
DESCRIBED_TYPE(MultiActor, "Norvex.MultiActor")

void ActorRegistry::Describe(TypeDescription<ActorRegistry> type) {}
DESCRIBED_TYPE(ActorRegistry, "Norvex.ActorRegistry")

void RegisterAsActor::Describe(TypeDescription<RegisterAsActor> type) {
    type.Base<Component>().Fields<&RegisterAsActor::id, &RegisterAsActor::RegisterOnEnabled>();
}
DESCRIBED_TYPE(RegisterAsActor, "Norvex.RegisterAsActor")

}
