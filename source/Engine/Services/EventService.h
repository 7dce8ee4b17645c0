#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <concepts>
#include <unordered_map>

namespace Norvex {

// The bus on which services, components and features tell each other what has happened. Dispatch calls every handler of
// the event's exact class at once, in the order of registration.
//
//     events->AddEventHandler<RewardGrantedEvent>(this, &Wallet::OnReward);
//     const Connection added = events->AddEventHandler<RewardGrantedEvent>([] { ... });
//     events->AddEventHandler(*Type::Find(name), this, &Analytics::OnEvent);
//
// A handler is a function, or a method of a Target, which is removed when the Target is destroyed. It takes the event,
// one of its base classes, or nothing; if the event's class is known only by name, an IGameEvent or nothing. Handlers
// may be added and removed at any time: a new one is first called by the next dispatch, a removed one not any more.
class EventService {
public:
    // A method that is registered already is not added again; the returned connection is empty then.
    template <typename Event, typename... Handler>
    Connection AddEventHandler(const Handler &...handler) {
        return Add(Type::Of<Event>(), Registration::Of<Event>(handler...));
    }
    template <typename... Handler>
    Connection AddEventHandler(const Type &eventType, const Handler &...handler) {
        return Add(eventType, Registration::Of<IGameEvent>(handler...));
    }

    // Takes the same method and object as AddEventHandler, or the connection. Ignores what is not registered.
    template <typename Event, typename... Handler>
    void RemoveEventHandler(const Handler &...handler) {
        handlers[&Type::Of<Event>()].Remove(Registration::Of<Event>(handler...).callback);
    }
    template <typename... Handler>
    void RemoveEventHandler(const Type &eventType, const Handler &...handler) {
        handlers[&eventType].Remove(Registration::Of<IGameEvent>(handler...).callback);
    }
    template <typename Event>
    void RemoveEventHandler(Connection connection) {
        RemoveEventHandler(Type::Of<Event>(), connection);
    }
    void RemoveEventHandler(const Type &eventType, Connection connection) { handlers[&eventType].Remove(connection); }

    // Calls the handler only for the next event of this class. To cancel, remove the connection.
    template <typename Event, typename... Handler>
    Connection OnNextDispatch(const Handler &...handler) {
        return AddOneShot(Type::Of<Event>(), Registration::Of<Event>(handler...));
    }
    template <typename... Handler>
    Connection OnNextDispatch(const Type &eventType, const Handler &...handler) {
        return AddOneShot(eventType, Registration::Of<IGameEvent>(handler...));
    }

    // An exception of a handler is logged and ends the dispatch. An event that is passed as a reference to its base
    // class reaches only handlers that take an IGameEvent or nothing.
    template <typename Event>
        requires std::derived_from<std::remove_cvref_t<Event>, IGameEvent>
    void Dispatch(Event &&event) {
        using Class = std::remove_cvref_t<Event>;
        const bool isExact = typeid(event) == typeid(Class);
        Send({event, isExact}, isExact ? Type::Of<Class>() : Type::OfObject(event));
    }
    template <typename Event>
    void Dispatch() {
        Dispatch(Event());
    }
    // Sends a new event of a class that is known only by name. Throws a CastError if the class is no event.
    void Dispatch(const Type &gameEventType);

private:
    struct Sent {
        IGameEvent &event;
        // Whether the sender passed the event as its exact class. If not, handlers that take that class aren't called.
        bool isExact;
    };
    using Callback = Delegate<void(const Sent &sent)>;

    // A method as a function object, which equals another one if their bytes are the same.
    template <typename T, typename Method>
    struct Bound {
        template <typename... Arguments>
            requires std::invocable<Method, T *, Arguments...>
        void operator()(Arguments &&...arguments) const {
            (object->*method)(std::forward<Arguments>(arguments)...);
        }

        T *object;
        Method method;
    };

    struct Registration {
        template <typename Event, std::derived_from<Target> T, typename Method>
        static Registration Of(T *object, Method method) {
            const Bound<T, Method> function{object, method};
            return {Callback(object, Caller<Event>(function)), NeedsClass<Bound<T, Method>>};
        }
        template <typename Event, typename Function>
        static Registration Of(const Function &function) {
            return {Caller<Event>(function), NeedsClass<Function>};
        }

        Callback callback;
        bool needsClass;

    private:
        template <typename Function>
        static constexpr bool NeedsClass = !std::invocable<Function &> && !std::invocable<Function &, IGameEvent &>;

        template <typename Event, typename Function>
        static auto Caller(const Function &function) {
            return [function](const Sent &sent) mutable {
                if constexpr (std::invocable<Function &>)
                    function();
                else if constexpr (std::invocable<Function &, IGameEvent &>)
                    function(sent.event);
                else if (sent.isExact)
                    function(static_cast<Event &>(sent.event));
            };
        }
    };

    Connection Add(const Type &eventType, const Registration &registration);
    Connection AddOneShot(const Type &eventType, const Registration &registration);
    void Send(const Sent &sent, const Type &eventType);

    std::unordered_map<const Type *, Signal<EventService, const Sent &>> handlers;
};

}
