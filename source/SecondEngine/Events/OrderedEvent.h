#pragma once

#include "Foundation/FieldKinds.h"
#include "Foundation/Object.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

#include <array>
#include <span>
#include <string>
#include <typeinfo>
#include <vector>

namespace PuzzleGame {

struct Handler;

namespace Detail {

// An argument of an event. toValue converts it for described methods; if toValue is null, they can't take the argument.
struct EventParameter {
    const std::type_info *type;
    Value (*toValue)(const void *argument);
};
template <typename T>
constexpr EventParameter ParameterOf() {
    if constexpr (Foundation::Detail::BuiltInField<T>)
        return {&typeid(T), [](const void *argument) { return FieldType::Of<T>().Get(argument); }};
    else
        return {&typeid(T), nullptr};
}
template <typename... Args>
inline constexpr std::array<EventParameter, sizeof...(Args)> parametersOf{ParameterOf<Args>()...};

template <typename T>
using EventArgument = std::conditional_t<std::is_scalar_v<T>, T, const T &>;

// One method call that designers have connected to an event.
class EventCall {
public:
    // Finds the method. Returns what is wrong, or an empty text.
    std::string Bind(std::span<const EventParameter> parameters);
    void Invoke(const void *const *arguments) const {
        if (!receiver)
            return;
        if (call)
            call(address, arguments);
        else
            InvokeOtherwise(arguments);
    }
    Component *Gate() const;

    // Copies the call. A target within the tree that is being copied is replaced by its copy.
    void CopyFrom(const EventCall &other, std::span<const EventParameter> parameters, CopyContext &context);

    static void Describe(TypeDescription<EventCall> type);

private:
    std::string BindTo(Object &object, std::span<const EventParameter> parameters, bool &isFound);
    void InvokeOtherwise(const void *const *arguments) const;

    Ref<Object> target;
    std::string method;
    // The value that is passed on instead of the event's arguments.
    Value argument;
    Ref<Object> object;

    // The target, or the component of it that has the method.
    Ref<Object> receiver;
    void *address = nullptr;
    void (*call)(void *receiver, const void *const *arguments) = nullptr;
    void (*callWith)(void *receiver, const Value &argument) = nullptr;
    const Method *described = nullptr;
    std::span<const EventParameter> parameters;
};

// Methods that an event calls one after the other. If the first belongs to an inactive component, none is called.
class EventCalls {
public:
    bool CheckActive() const { return !component || component->IsActiveAndEnabled(); }
    void Invoke(const void *const *arguments) const {
        if (!CheckActive())
            return;
        for (const EventCall &call : calls)
            call.Invoke(arguments);
    }

private:
    friend class EventField;

    std::vector<EventCall> calls;
    Ref<Component> component;
};

class EventField final : public FieldType {
public:
    // isOrdered tells whether the field is an OrderedEvent, not an ActiveEvent.
    constexpr EventField(const std::type_info &info, std::span<const EventParameter> parameters, bool isOrdered)
        : FieldType(info), parameters(parameters), isOrdered(isOrdered) {}

    Value Get(const void *place) const override;
    void Set(void *place, const Value &value) const override;
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;

private:
    void ReadCalls(EventCalls &event, const Value &value, ReadContext &context) const;
    static Value WriteCalls(const EventCalls &event, WriteContext &context);
    void CopyCalls(EventCalls &to, const EventCalls &from, CopyContext &context) const;

    const std::span<const EventParameter> parameters;
    const bool isOrdered;
};

}

// An event that designers wire to methods, in files:
//
//     [{ "target": "Shuffle", "call": "ForceShuffle" }, { "target": "Label", "call": "SetText", "with": "..." }]
//
// A target is an object, one of its components or an asset. The method gets the value "with" or "object" if there is
// one, else as many of the event's arguments as it takes. To make a method callable, list it in the `Handlers` of its
// class (Handlers.h). Described methods work, too, if files can hold their arguments.
//
// If the first call goes to an inactive component, the whole event does nothing.
template <typename... Args>
class ActiveEvent {
public:
    void Invoke(Detail::EventArgument<Args>... args) const {
        const void *const arguments[] = {&args..., nullptr};
        if (!calls.CheckActive())
            return;
        calls.Invoke(arguments);
        listeners.Raise(args...);
    }

    // Listeners are called after the methods that designers have wired to the event.
    using Listener = Delegate<void(Detail::EventArgument<Args>...)>;
    Connection AddListener(Listener listener) { return listeners.Add(std::move(listener)); }
    bool RemoveListener(const Listener &listener) { return listeners.Remove(listener); }

private:
    // Must be the first member, where EventField expects it.
    Detail::EventCalls calls;
    Signal<ActiveEvent, Detail::EventArgument<Args>...> listeners;
};

// A list of active events that designers wire. Each is a single call or a list of calls. They are called in order,
// after the listeners that code has added. An exception ends this and reaches the caller. Calls that don't fit are
// reported when the file is read.
template <typename... Args>
class OrderedEvent {
public:
    using Callback = Delegate<void(Detail::EventArgument<Args>...)>;

    void Invoke(Detail::EventArgument<Args>... args) const {
        const void *const arguments[] = {&args..., nullptr};
        Action.Raise(args...);
        for (const Detail::EventCalls &event : events)
            event.Invoke(arguments);
    }

private:
    // Must be the first member, where EventField expects it.
    std::vector<Detail::EventCalls> events;

public:
    Signal<OrderedEvent, Detail::EventArgument<Args>...> Action;
};

}

template <typename... Args>
struct Foundation::Detail::FieldKind<PuzzleGame::ActiveEvent<Args...>> {
    static constexpr bool isOpaque = false;
    static const FieldType &Get() {
        static constexpr PuzzleGame::Detail::EventField type(typeid(PuzzleGame::ActiveEvent<Args...>),
                                                             PuzzleGame::Detail::parametersOf<Args...>, false);
        return type;
    }
};
template <typename... Args>
struct Foundation::Detail::FieldKind<PuzzleGame::OrderedEvent<Args...>> {
    static constexpr bool isOpaque = false;
    static const FieldType &Get() {
        static constexpr PuzzleGame::Detail::EventField type(typeid(PuzzleGame::OrderedEvent<Args...>),
                                                             PuzzleGame::Detail::parametersOf<Args...>, true);
        return type;
    }
};
