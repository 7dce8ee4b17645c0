#pragma once

#include "Engine/Utilities/DataId.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

#include <map>
#include <vector>

namespace Norvex {

// Names an event between designers' assets and objects, and says what travels with it.
class EventDefinition : public DataId {
public:
    enum class ArgumentType : int32_t { None, String, Integer, Float, Bool, Vector3, Transform, SceneObject };

    ArgumentType Argument() const { return argumentType; }

    static void Describe(TypeDescription<EventDefinition> type);

private:
    ArgumentType argumentType = ArgumentType::None;
};

// Where named events are raised and heard: a view, a power. Code, animations and designers all raise them here.
class IEventBroker {
public:
    using Handler = Delegate<void(const Value &value)>;

    virtual ~IEventBroker() = default;

    // The same handler may be added several times.
    Connection AddHandler(const EventDefinition &definition, const Handler &handler) {
        return handlers[definition.InstanceId()].Add(handler);
    }
    // The one that was added last.
    void RemoveHandler(const EventDefinition &definition, const Handler &handler) {
        handlers[definition.InstanceId()].Remove(handler);
    }

    // Calls the event's handlers in the order in which they were added, then those of any event. What one throws ends
    // that and comes to the caller.
    void HandleEvent(const EventDefinition &definition, const Value &value = {});
    Signal<IEventBroker, const EventDefinition &, const Value &> OnAnyEvent;

protected:
    // The same where those of any event get another value.
    void HandleEvent(const EventDefinition &definition, const Value &value, const Value &valueForAny);

private:
    // By the definition's instance id.
    std::map<uint32_t, Signal<IEventBroker, const Value &>> handlers;
};

// The broker of a scene object, on which designers wire events to calls.
class EventBroker : public Component, public IEventBroker {
public:
    static void Describe(TypeDescription<EventBroker> type);

protected:
    void OnCreated() override;

private:
    // As a call that designers wire, with the event's definition.
    void Raise(EventDefinition *definition) { HandleEvent(*definition); }

    struct GenericEventHandler {
        Ref<EventDefinition> eventName;
        bool enabled = true;
        EventList calls;

        void Invoke(const Value &value) const;
        static void Describe(TypeDescription<GenericEventHandler> type);
    };

    std::vector<GenericEventHandler> eventHandlers;
};

// Turns something to the left or right, as a call that designers wire.
class TransformOrientator final : public Component {
public:
    void SetLeft() { Face(-1); }
    void SetRight() { Face(1); }

    static void Describe(TypeDescription<TransformOrientator> type);

private:
    void Face(float sign);

    Ref<Transform> target;
};

}
