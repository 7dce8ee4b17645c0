#pragma once

#include "Engine/Services/EventBroker.h"

#include <map>
#include <string>
#include <vector>

namespace Norvex {

// A role in a scene, as an asset. Code can send events and animator triggers to the role without knowing the object
// that plays it.
class Actor : public DataId {
public:
    virtual void Register(Object &instance);
    virtual void Unregister(Object &instance);
    virtual void HandleEvent(const EventDefinition &definition, const Value &value = {});
    virtual void SetAnimatorTrigger(const std::string &trigger);

    static void Describe(TypeDescription<Actor> type);
};

// A role that several objects can play at once. Events reach all of them.
class MultiActor final : public Actor {
public:
    void Register(Object &instance) override { targets.push_back(&instance); }
    void Unregister(Object &instance) override { std::erase(targets, &instance); }
    void HandleEvent(const EventDefinition &definition, const Value &value = {}) override;

    static void Describe(TypeDescription<MultiActor> type);

private:
    std::vector<Ref<Object>> targets;
};

// Knows which object plays each role.
class ActorRegistry {
public:
    // Replaces the object that had the role before.
    void Register(const Actor &actor, Object &instance) { registry[actor.InstanceId()] = &instance; }
    // Does nothing if another object has taken the role.
    void Unregister(const Actor &actor, const Object &instance);
    void Reset() { registry.clear(); }

    // Does nothing if no object plays the role.
    void HandleEvent(const Actor &actor, const EventDefinition &definition, const Value &value = {});
    void SetAnimatorTrigger(const Actor &actor, const std::string &trigger);

    static void Describe(TypeDescription<ActorRegistry> type);

private:
    // By the instance ids of the actors.
    std::map<uint32_t, Ref<Object>> registry;
};

// Gives a role to its object: as long as the object exists, or only while it is enabled.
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
