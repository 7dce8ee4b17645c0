#pragma once

#include "Foundation/FieldKinds.h"
#include "Foundation/Object.h"

#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Hostside {

class SceneObject;

// One call that a designer has wired to an event. In files:
//
//     { "target": "Header", "call": "SetActive", "with": false }
//     { "target": "Guide", "call": "Follow", "object": "Hero" }
//     { "target": "Score", "call": "Show", "passes": true }
//
// The target is an object, a component or an asset. If an object lacks the method, its components are searched for it.
// "passes" hands the event's own argument to the method.
class WiredCall {
public:
    WiredCall() = default;
    WiredCall(Object *target, std::string_view method, Value argument = {})
        : target(target), method(method), argument(std::move(argument)) {}

    // Does nothing if the target no longer exists. Throws if there is no such method.
    void Invoke(const Value &passed) const;

    static void Describe(TypeDescription<WiredCall> type);

private:
    Ref<Object> target;
    std::string method;
    // The argument, unless `object` is set: a bool, a number, a text or a vector. If it is null, the method is called
    // without an argument.
    Value argument;
    Ref<Object> object;
    // Whether the event's own argument is passed instead of `argument` and `object`.
    bool passesArgument = false;
};

// The calls that designers have wired to one event, in their order. An exception from one call does not stop the
// others.
class EventList : public std::vector<WiredCall> {
public:
    void Invoke(const Value &argument = {}) const;
};

// Calls the method on every component of the object that has it. `argument` returns the value for the type of the
// method's parameter. Returns false if no component has the method.
bool CallComponents(const SceneObject &object, std::string_view method,
                    const std::function<Value(const std::type_info &parameter)> &argument);

// Calls the method on every component that has it, on the active object with this name. The operating system's
// callbacks arrive in this way. Without such an object or method a warning is written.
void SendMessage(std::string_view objectName, std::string_view method, std::string_view text);

}

template <>
struct Foundation::Detail::FieldKind<Hostside::EventList> : ListKind<Hostside::EventList, Hostside::WiredCall> {};

using namespace Hostside;
