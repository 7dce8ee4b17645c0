#pragma once

#include "Engine/Services/EventBroker.h"

#include <map>
#include <string>
#include <vector>

namespace Norvex {

// A role in a scene. Whoever holds the asset reaches the object that plays the role now, without knowing it: it raises
// events on the object's broker and sets triggers on its animator.
class Actor : public DataId {
public:
    virtual void Register(Object &instance);
    virtual void Unregister(Object &instance);
    virtual void HandleEvent(const EventDefinition &definition, const Value &value = {});
    virtual void SetAnimatorTrigger(const std::string &trigger);

    static void Describe(TypeDescription<Actor> type);
};

// A role that several objects play at once. Events reach all of them.
class MultiActor final : public Actor {
public:
    void Register(Object &instance) override { targets.push_back(&instance); }
    void Unregister(Object &instance) override { std::erase(targets, &instance); }
    void HandleEvent(const EventDefinition &definition, const Value &value = {}) override;

    static void Describe(TypeDescription<MultiActor> type);

private:
    std::vector<Ref<Object>> targets;
};

// Knows who plays each role.
class ActorRegistry {
public:
    // Takes the role from whoever had it.
    void Register(const Actor &actor, Object &instance) { registry[actor.InstanceId()] = &instance; }
    // Nothing happens when another one has taken the role.
    void Unregister(const Actor &actor, const Object &instance);
    // Nobody plays any role.
    void Reset() { registry.clear(); }

    // A role that nobody plays hears nothing.
    void HandleEvent(const Actor &actor, const EventDefinition &definition, const Value &value = {});
    void SetAnimatorTrigger(const Actor &actor, const std::string &trigger);

    static void Describe(TypeDescription<ActorRegistry> type);

private:
    // By the actor's instance id.
    std::map<uint32_t, Ref<Object>> registry;
};

// Gives a role to its object: for as long as it lives, or while it is enabled.
class RegisterAsActor final : public Component {
public:
    static void Describe(TypeDescription<RegisterAsActor> type);

protected:
    void OnCreated() override { Claim(!RegisterOnEnabled); }
    void OnEnabled() override { Claim(RegisterOnEnabled); }
    void OnDisabled() override { Leave(RegisterOnEnabled); }
    void OnDestroyed() override { Leave(!RegisterOnEnabled); }

private:
    void Claim(bool isTime);
    void Leave(bool isTime);

    Ref<Actor> id;
    bool RegisterOnEnabled = false;
};

}
