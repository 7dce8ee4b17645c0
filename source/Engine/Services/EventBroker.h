#pragma once

#include "Engine/Utilities/DataId.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

#include <map>
#include <vector>

namespace Norvex {

// The name of an event, as an asset of designers, with the type of its argument.
class EventDefinition : public DataId {
public:
    enum class ArgumentType : int32_t { None, String, Integer, Float, Bool, Vector3, Transform, SceneObject };

    ArgumentType Argument() const { return argumentType; }

    static void Describe(TypeDescription<EventDefinition> type);

private:
    ArgumentType argumentType = ArgumentType::None;
};

// Raises named events and calls their handlers, for one object such as a view or a power. Code, animations and
// designers all use it.
class IEventBroker {
public:
    using Handler = Delegate<void(const Value &value)>;

    virtual ~IEventBroker() = default;

    // The same handler may be added several times.
    Connection AddHandler(const EventDefinition &definition, const Handler &handler) {
        return handlers[definition.InstanceId()].Add(handler);
    }
    // If the handler was added several times, removes the last one.
    void RemoveHandler(const EventDefinition &definition, const Handler &handler) {
        handlers[definition.InstanceId()].Remove(handler);
    }

    // Calls the event's handlers in the order in which they were added, then those of OnAnyEvent. An exception of a
    // handler ends the call and is passed on.
    void HandleEvent(const EventDefinition &definition, const Value &value = {});
    Signal<IEventBroker, const EventDefinition &, const Value &> OnAnyEvent;

protected:
    // Like the other HandleEvent, but the handlers of OnAnyEvent get valueForAny.
    void HandleEvent(const EventDefinition &definition, const Value &value, const Value &valueForAny);

private:
    // The handlers of each event, by the InstanceId of its EventDefinition.
    std::map<uint32_t, Signal<IEventBroker, const Value &>> handlers;
};

// The broker of a scene object, on which designers wire events to calls.
class EventBroker : public Component, public IEventBroker {
public:
    static void Describe(TypeDescription<EventBroker> type);

protected:
    void OnCreated() override;

private:
    // Called by designers' event lists, with the event's definition.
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

// Turns a transform to the left or right. Called by designers' event lists.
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
