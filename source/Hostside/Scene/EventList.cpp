/*
 * Calls methods by name, for events wired in content and for messages to a named object. A name is
 * resolved against the described type of an object, the argument is fitted to the method's first
 * parameter, and the method is then called through its description. WiredCall stops at the first
 * match, while CallComponents goes through all components of the object. EventList and
 * CallComponents guard each call separately, so one that throws does not stop the next.
 */
#include "Hostside/Scene/EventList.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {

namespace {

// Returns the transform of an argument that is an object: designers name objects, even where a method takes a
// transform.
Value TransformOf(const Value &argument) {
    const Ref<Object> *named = argument.Unbox<Ref<Object>>();
    const auto *object = named ? dynamic_cast<SceneObject *>(named->Get()) : nullptr;
    return object ? ToValue(object->GetTransform()) : argument;
}

// Leaves the argument out if the method has no parameter.
void Call(Object &object, const Method &method, const Value &argument) {
    const Instance instance = Instance::Of(object);
    std::vector<Value> arguments;
    if (!method.parameters.empty())
        arguments.push_back(method.parameters.front()->Info() == typeid(Ref<Transform>) ? TransformOf(argument)
                                                                                        : argument);
    // The method may come from a base class, whose part of the object can lie at another address,
    // so the pointer is cast to the declaring class first.
    method.call(instance.Class().Cast(instance.Address(), *method.declarer), arguments);
}

// The name may begin with that of a class, if several components have such a method: "Door.Open".
const Method *FindMethod(const Object &object, std::string_view name) {
    const Type &type = Type::OfObject(object);
    const size_t dot = name.find('.');
    if (dot != name.npos && type.Name() != name.substr(0, dot))
        return nullptr;
    // "Door.Open" has its dot at 4, which leaves "Open" from 5 on. Without a dot, npos + 1 wraps
    // round to 0, and the whole name is kept.
    return type.FindMethod(name.substr(dot + 1));
}

}

void WiredCall::Describe(TypeDescription<WiredCall> type) {
    type.Fields<&WiredCall::target>()
        .Field<&WiredCall::method>("call")
        .Field<&WiredCall::argument>("with")
        .Fields<&WiredCall::object>()
        .Field<&WiredCall::passesArgument>("passes");
}

void WiredCall::Invoke(const Value &passed) const {
    if (!target)
        return;
    // The event's own argument goes first, then the object, then the fixed argument.
    const Value chosen = passesArgument ? passed : object ? ToValue(object.Get()) : argument;
    if (const Method *own = FindMethod(*target, method))
        return Call(*target, *own, chosen);
    if (const auto *host = dynamic_cast<const SceneObject *>(target.Get())) {
        // Returns right after the call, so the loop never goes on over a list that the called
        // method may have changed.
        for (const std::unique_ptr<Component> &component : host->Components()) {
            if (const Method *found = FindMethod(*component, method))
                return Call(*component, *found, chosen);
        }
    }
    throw MissingKeyError("\"" + target->Name() + "\" has no method " + method);
}

void EventList::Invoke(const Value &argument) const {
    // Copied, since a call may change the list or destroy its owner.
    const EventList calls = *this;
    for (const WiredCall &call : calls)
        Guarded([&] { call.Invoke(argument); });
}

bool CallComponents(const SceneObject &object, std::string_view method,
                    const std::function<Value(const std::type_info &parameter)> &argument) {
    bool isHeard = false;
    for (const Ref<Component> component : object.GetComponents<Component>()) {
        const Method *found = component ? FindMethod(*component, method) : nullptr;
        if (!found)
            continue;
        // Set before the call, so a method that throws still counts as having received it.
        isHeard = true;
        Guarded([&] {
            // The value is asked for only if the method has a parameter, and within the guard, so
            // an exception from argument is caught as well.
            Call(*component, *found, found->parameters.empty() ? Value() : argument(found->parameters.front()->Info()));
        });
    }
    return isHeard;
}

void SendMessage(std::string_view objectName, std::string_view method, std::string_view text) {
    const SceneObject *object = SceneObject::Find(objectName);
    if (!object || !CallComponents(*object, method, [text](const std::type_info &) { return Value(text); }))
        Console::Warning("Nothing receives the message " + std::string(method) + " to \"" + std::string(objectName) +
                         "\"");
}

}
