/*
 * Delivers a raised event at two levels: first to the handlers registered under the definition's
 * InstanceId, then to the listeners of OnAnyEvent. When an EventBroker is created, it registers
 * the entries of its designers' list as ordinary handlers, so calls wired by designers and
 * handlers added from code take the same path. TransformOrientator stands apart from this and
 * flips an object by the sign of its x scale.
 */
#include "Engine/Services/EventBroker.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Transform.h"

namespace Norvex {

void IEventBroker::HandleEvent(const EventDefinition &definition, const Value &value) {
    HandleEvent(definition, value, value);
}

void IEventBroker::HandleEvent(const EventDefinition &definition, const Value &value, const Value &valueForAny) {
    // Looks up with find, not operator[], so raising an event without handlers adds no empty
    // signal to the map.
    if (const auto found = handlers.find(definition.InstanceId()); found != handlers.end())
        found->second.Raise(value);
    OnAnyEvent.Raise(definition, valueForAny);
}

void EventBroker::OnCreated() {
    // Each lambda keeps a reference to its list element, so eventHandlers must not be resized or
    // replaced after this loop.
    for (const GenericEventHandler &handler : eventHandlers) {
        if (handler.eventName)
            AddHandler(*handler.eventName, Handler(this, [&handler](const Value &value) { handler.Invoke(value); }));
        else
            Console::Warning("Event handler with missing eventName definition");
    }
}

void EventBroker::GenericEventHandler::Invoke(const Value &value) const {
    // For an event declared with None, the calls get an empty Value, whatever the sender passed.
    const bool hasArgument = eventName && eventName->Argument() != EventDefinition::ArgumentType::None;
    if (enabled)
        calls.Invoke(hasArgument ? value : Value());
}

void TransformOrientator::Face(float sign) {
    const Vector3 scale = target->LocalScale();
    // A negative product means that the object faces the other way. With scale.x = 2 and sign = -1
    // it is -2, so x becomes -2; a second call gives 2 and changes nothing.
    if (scale.x * sign < 0)
        target->SetLocalScale({-scale.x, scale.y, scale.z});
}

DESCRIBED_ENUM(EventDefinition::ArgumentType, "Norvex.EventDefinition.ArgumentType",
               {"None", EventDefinition::ArgumentType::None}, {"String", EventDefinition::ArgumentType::String},
               {"Integer", EventDefinition::ArgumentType::Integer}, {"Float", EventDefinition::ArgumentType::Float},
               {"Bool", EventDefinition::ArgumentType::Bool}, {"Vector3", EventDefinition::ArgumentType::Vector3},
               {"Transform", EventDefinition::ArgumentType::Transform},
               {"SceneObject", EventDefinition::ArgumentType::SceneObject})

void EventDefinition::Describe(TypeDescription<EventDefinition> type) {
    type.Base<DataId>().Fields<&EventDefinition::argumentType>();
}
DESCRIBED_TYPE(EventDefinition, "Norvex.EventDefinition")

void EventBroker::GenericEventHandler::Describe(TypeDescription<GenericEventHandler> type) {
    type.Fields<&GenericEventHandler::eventName, &GenericEventHandler::enabled, &GenericEventHandler::calls>();
}
void EventBroker::Describe(TypeDescription<EventBroker> type) {
    using Self = EventBroker;
    type.Base<Component>().Interface<IEventBroker>().Fields<&Self::eventHandlers>().Method<&Self::Raise>("Raise");
}
DESCRIBED_TYPE(EventBroker, "Norvex.EventBroker")

void TransformOrientator::Describe(TypeDescription<TransformOrientator> type) {
    type.Base<Component>()
        .Fields<&TransformOrientator::target>()
        .Methods<&TransformOrientator::SetLeft, &TransformOrientator::SetRight>();
}
DESCRIBED_TYPE(TransformOrientator, "Norvex.TransformOrientator")

}
