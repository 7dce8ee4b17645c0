/*
 * Turns the calls that designers wire in files into bound methods and runs them when an event is
 * raised. EventField reads, writes and copies the calls. For each call that it reads or copies,
 * EventCall::Bind looks for the method among the Handlers of the target's class, then among its
 * described methods, and then likewise on the components of a scene object. Bind sets the receiver
 * only on success, and Invoke does nothing without one.
 */
#include "SecondEngine/Events/OrderedEvent.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

std::string Handler::Misfit(std::span<const Detail::EventParameter> arguments) const {
    if (parameters.size() > arguments.size())
        return Format("{0} takes {1} arguments, and this event has {2}", name, parameters.size(), arguments.size());
    for (size_t i = 0; i < parameters.size(); ++i) {
        // Types must be identical because Call casts the raw argument pointers: an int32_t doesn't
        // fit an int64_t parameter. typeid ignores references and their const, so `const
        // std::string &` matches std::string.
        if (*parameters[i] != *arguments[i].type)
            return Format("{0} takes {1}, and this event has {2}", name, Type::Of(*parameters[i]).FullName(),
                          Type::Of(*arguments[i].type).FullName());
    }
    return {};
}

const Handler *HandlerList::Find(const Object &object, std::string_view name,
                                 std::span<const Detail::EventParameter> arguments) {
    for (const Type *type = &Type::OfObject(object); type; type = type->BaseType()) {
        const HandlerList *list = type->IsDescribed() ? type->OwnMarks().Find<HandlerList>() : nullptr;
        if (!list)
            continue;
        const Handler *found = nullptr;
        for (const Handler &handler : list->handlers) {
            if (handler.name != name)
                continue;
            if (handler.Misfit(arguments).empty())
                return &handler;
            if (!found)
                found = &handler;
        }
        // Nothing fits, but the caller needs the method to tell why. It may also run it with a
        // fixed argument: a method that takes a text doesn't fit an event without arguments, yet
        // callWith can call it. Base classes aren't searched any further.
        if (found)
            return found;
    }
    return nullptr;
}

namespace Detail {

// Finds the method's name in a signature such as "... [with auto member = &PuzzleGame::SettleMechanic::TrySettle]". An
// overloaded method also has its type and some brackets there.
std::string_view NameIn(std::string_view signature) {
    const std::string_view name = signature.substr(signature.rfind(':') + 1);
    return name.substr(0, name.find_first_of(")]"));
}

void EventCall::Describe(TypeDescription<EventCall> type) {
    type.Fields<&EventCall::target>()
        .Field<&EventCall::method>("call")
        .Field<&EventCall::argument>("with")
        .Fields<&EventCall::object>();
}

std::string EventCall::Bind(std::span<const EventParameter> eventParameters) {
    receiver = nullptr;
    call = nullptr;
    callWith = nullptr;
    described = nullptr;
    parameters = eventParameters;
    if (!target)
        return "The call has no target";
    bool isFound = false;
    std::string problem = BindTo(*target, eventParameters, isFound);
    // A method that was found but doesn't fit ends the search, here and in the loop, so that its
    // problem is what gets reported.
    if (const auto *host = isFound ? nullptr : dynamic_cast<const SceneObject *>(target.Get())) {
        for (const std::unique_ptr<Component> &component : host->Components()) {
            if (problem = BindTo(*component, eventParameters, isFound); isFound)
                break;
        }
    }
    return isFound ? problem : Format("\"{0}\" has no method {1}", target->Name(), method);
}

// Binds the call if the candidate has the method, and returns the problem, if any. In a method such as
// "SpawnMechanic.Remove", the class tells which component is meant.
std::string EventCall::BindTo(Object &candidate, std::span<const EventParameter> eventParameters, bool &isFound) {
    const Type &type = Type::OfObject(candidate);
    const size_t dot = method.find('.');
    if (dot != method.npos && type.Name() != std::string_view(method).substr(0, dot))
        return {};
    // Without a dot, npos + 1 is 0, and the whole text is the name. In "SpawnMechanic.Remove" the
    // dot is at 13, so the name starts at 14.
    const std::string_view name = std::string_view(method).substr(dot + 1);
    const bool hasArgument = !argument.IsNull() || object;

    // A Handler can't take an object as its fixed argument, so such a call goes on to the
    // described methods below.
    if (const Handler *handler = HandlerList::Find(candidate, name, eventParameters); handler && !object) {
        isFound = true;
        address = handler->receiver(candidate);
        if (hasArgument) {
            if (!handler->callWith)
                return Format("{0} takes nothing that could stand here", method);
            callWith = handler->callWith;
        } else {
            if (std::string problem = handler->Misfit(eventParameters); !problem.empty())
                return problem;
            call = handler->call;
        }
        receiver = &candidate;
        return {};
    }

    const Method *found = type.IsDescribed() ? type.FindMethod(name) : nullptr;
    if (!found)
        return {};
    isFound = true;
    const size_t count = found->parameters.size();
    // A fixed argument needs a method with exactly one parameter. Otherwise the event must have
    // enough arguments, and those passed on need a toValue. The count is compared first because
    // first(count) must not exceed the size.
    const bool fits = hasArgument ? count == 1
                                  : count <= eventParameters.size() &&
                                        std::ranges::all_of(eventParameters.first(count), &EventParameter::toValue);
    if (!fits)
        return Format("{0} takes other arguments than this event has", method);
    described = found;
    // The dynamic_cast gives the start of the whole object, which is what `type`, its actual
    // class, describes. Cast then leads to the class that declares the method.
    address = type.Cast(dynamic_cast<void *>(&candidate), *found->declarer);
    receiver = &candidate;
    return {};
}

// After a successful Bind without `call`, either callWith or described is set, and toValue exists
// for the arguments used here. If a call has both an object and a value, the object wins.
void EventCall::InvokeOtherwise(const void *const *arguments) const {
    if (callWith)
        return callWith(address, argument);
    std::vector<Value> values;
    if (object || !argument.IsNull())
        values.push_back(object ? ToValue(object.Get()) : argument);
    else
        for (size_t i = 0; i < described->parameters.size(); ++i)
            values.push_back(parameters[i].toValue(arguments[i]));
    described->call(address, values);
}

// Null if the receiver is no component, for example an asset. CheckActive then lets the event run.
Component *EventCall::Gate() const { return dynamic_cast<Component *>(receiver.Get()); }

// The receiver and address aren't copied, since they would still lead to the original's component.
// Bind finds them anew and must come last, because it reads the four members set here.
void EventCall::CopyFrom(const EventCall &other, std::span<const EventParameter> eventParameters,
                         CopyContext &context) {
    const FieldType &reference = FieldType::Of<Ref<Object>>();
    reference.Copy(&target, &other.target, context);
    reference.Copy(&object, &other.object, context);
    method = other.method;
    argument = other.argument;
    // Ignores the returned problem, which was already reported when the file was read.
    Bind(eventParameters);
}

// --- Field type for events ---

Value EventField::Get(const void *) const { return {}; }

void EventField::Set(void *, const Value &) const { throw InvalidOperationError("Events are wired in files only"); }

void EventField::ReadCalls(EventCalls &event, const Value &value, ReadContext &context) const {
    const auto read = [&](const Value &entry) {
        EventCall call;
        if (!FieldType::Of<EventCall>().Read(&call, entry, context))
            return;
        if (const std::string problem = call.Bind(parameters); problem.empty())
            event.calls.push_back(std::move(call));
        else
            context.Report(problem);
    };
    event = {};
    if (value.IsList()) {
        const List list = value.AsList();
        for (size_t i = 0; i < list.Count(); ++i) {
            const ReadContext::Step step(context, int(i));
            read(list[i]);
        }
    } else {
        read(value);
    }
    // Calls with a problem were left out above, so the first one that could be bound decides: if a
    // file's first call is reported, its second becomes the gate.
    event.component = event.calls.empty() ? nullptr : event.calls.front().Gate();
}

bool EventField::Read(void *place, const Value &value, ReadContext &context) const {
    if (!isOrdered) {
        // Null clears the event instead of being read as a call.
        ReadCalls(*static_cast<EventCalls *>(place), value.IsNull() ? Value(List()) : value, context);
        return true;
    }
    auto &events = *static_cast<std::vector<EventCalls> *>(place);
    events.clear();
    if (value.IsNull())
        return true;
    if (!value.IsList()) {
        context.Report("Expected a list of calls");
        return false;
    }
    const List list = value.AsList();
    for (size_t i = 0; i < list.Count(); ++i) {
        const ReadContext::Step step(context, int(i));
        ReadCalls(events.emplace_back(), list[i], context);
    }
    return true;
}

Value EventField::WriteCalls(const EventCalls &event, WriteContext &context) {
    const List list;
    for (const EventCall &call : event.calls)
        list.Add(FieldType::Of<EventCall>().Write(&call, context));
    return list;
}

Value EventField::Write(const void *place, WriteContext &context) const {
    if (!isOrdered)
        return WriteCalls(*static_cast<const EventCalls *>(place), context);
    const List list;
    for (const EventCalls &event : *static_cast<const std::vector<EventCalls> *>(place)) {
        const List calls = WriteCalls(event, context).AsList();
        // A lone call is written without a list of its own, which ReadCalls accepts: two events
        // with one and two calls give [call, [call, call]].
        list.Add(calls.Count() == 1 ? calls[0] : Value(calls));
    }
    return list;
}

// Unlike ReadCalls, this keeps calls that can't be bound; they do nothing. The gate comes from the
// new calls, so that the copy depends on its own receiver.
void EventField::CopyCalls(EventCalls &to, const EventCalls &from, CopyContext &context) const {
    to = {};
    for (const EventCall &call : from.calls)
        to.calls.emplace_back().CopyFrom(call, parameters, context);
    to.component = to.calls.empty() ? nullptr : to.calls.front().Gate();
}

// Replaces the wired calls only, which are the event's first member. Listeners that code has added
// are neither copied nor removed.
void EventField::Copy(void *to, const void *from, CopyContext &context) const {
    if (!isOrdered)
        return CopyCalls(*static_cast<EventCalls *>(to), *static_cast<const EventCalls *>(from), context);
    const auto &originals = *static_cast<const std::vector<EventCalls> *>(from);
    auto &copies = *static_cast<std::vector<EventCalls> *>(to);
    copies.assign(originals.size(), {});
    for (size_t i = 0; i < originals.size(); ++i)
        CopyCalls(copies[i], originals[i], context);
}

}

}
