#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

#include <span>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace PuzzleGame {

namespace Detail {
struct EventParameter;
}

// A method that designers can wire to an OrderedEvent or ActiveEvent. It gets the event's arguments without conversion.
struct Handler {
    std::string_view name;
    std::span<const std::type_info *const> parameters;
    // Casts the object to the class that the method belongs to.
    void *(*receiver)(Object &object);
    void (*call)(void *receiver, const void *const *arguments);
    // Calls the method with an argument that designers have set, instead of the event's arguments. Null if files can't
    // hold the method's argument.
    void (*callWith)(void *receiver, const Value &argument);

    // Why an event with these arguments can't call the method; empty if it can.
    std::string Misfit(std::span<const Detail::EventParameter> arguments) const;
};

// The methods of a class that designers can wire to ordered events. The class lists them in its Describe:
//
//     void SettleMechanic::Describe(TypeDescription<SettleMechanic> type) {
//         type.Base<Mechanic>()
//             .Fields<&SettleMechanic::movable>()
//             .Mark(Handlers<&SettleMechanic::TrySettle, &SettleMechanic::TrySettleTo>());
//     }
struct HandlerList {
    std::vector<Handler> handlers;

    // Looks for the method in the object's class and its base classes. Of several methods with this name the first one
    // that fits counts, so list those with more parameters first.
    static const Handler *Find(const Object &object, std::string_view name,
                               std::span<const Detail::EventParameter> arguments);
};

namespace Detail {

template <typename T>
struct HandlerOf;
template <typename Class, typename R, typename... Parameters>
struct HandlerOf<R (Class::*)(Parameters...)> {
    static constexpr std::array<const std::type_info *, sizeof...(Parameters)> types{&typeid(Parameters)...};

    static void *Receiver(Object &object) { return dynamic_cast<Class *>(&object); }

    template <auto method>
    static void Call(void *receiver, const void *const *arguments) {
        [&]<size_t... indices>(std::index_sequence<indices...>) {
            (static_cast<Class *>(receiver)->*method)(
                *static_cast<const std::remove_cvref_t<Parameters> *>(arguments[indices])...);
        }(std::index_sequence_for<Parameters...>());
    }

    template <auto method>
    static constexpr auto CallWith() -> void (*)(void *receiver, const Value &argument) {
        if constexpr (sizeof...(Parameters) == 1 && (PlainValue<std::remove_cvref_t<Parameters>> && ...))
            return [](void *receiver, const Value &argument) {
                (static_cast<Class *>(receiver)->*method)(Convert<std::remove_cvref_t<Parameters>>(argument)...);
            };
        else
            return nullptr;
    }
};
template <typename Class, typename R, typename... Parameters>
struct HandlerOf<R (Class::*)(Parameters...) const> : HandlerOf<R (Class::*)(Parameters...)> {};

std::string_view NameIn(std::string_view signature);

template <auto method>
Handler MakeHandler() {
    using Of = HandlerOf<decltype(method)>;
    return {NameIn(Foundation::Detail::SignatureOver<method>()), Of::types, &Of::Receiver, &Of::template Call<method>,
            Of::template CallWith<method>()};
}

}

template <auto... methods>
HandlerList Handlers() {
    return {{Detail::MakeHandler<methods>()...}};
}

}
