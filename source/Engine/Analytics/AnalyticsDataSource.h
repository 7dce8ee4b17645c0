#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

// Data sources provide the values that are reported to analytics.
//
// Designers list in content/analytics which events are reported, and the fields of each. When such an event is sent on
// the bus, AnalyticsDispatcher requests the value of every field by its name. A data source is a service that declares
// fields with `Provide`: the names of the field, the class of event that it is for, and the function that returns the
// value.
//
//     class RoundDataSource final : public Norvex::AnalyticsDataSource {
//     public:
//         explicit RoundDataSource(Levels &levels) {
//             Provide({"item_id"}, &IItemIDEvent::ItemID);
//             Provide({"room_id"}, [&levels] { return levels.Room(); });
//             Provide({"level", "level_cd"}, [](const LevelUpEvent &event) { return event.ItemID; });
//             Provide({"source"}, [](const ISourceEvent *event) { return event ? event->Source() : "game"; });
//             Provide<RoundEndEvent>({"result"}, [](const RoundEndEvent &event) { return NameOf(event.ResultType); });
//         }
//         static void Describe(TypeDescription<RoundDataSource> type) {
//             type.Base<AnalyticsDataSource>().Constructor<Levels &>();
//         }
//     };
//     DESCRIBED_TYPE(RoundDataSource, "Tarrowby.RoundDataSource")
//
// `Provide<RoundEndEvent>` is used only for exactly that class of event, and takes precedence over a `Provide` for any
// event. Declaring the same name and class twice makes the launch fail. A function's parameter may be
//   - left out;
//   - the event as a class or interface (EventFields.h): any other event is an error, and its report is lost;
//   - a pointer to such a class or interface, which is null for other events.
//
// The result may be anything that a Value, list or map can hold. The field is left out of the report if the result is
// an empty text, an empty optional or null; to send an empty text, return `Value("")`.
//
// The source's full name goes into FEATURE/lists/dataSources.json:
//
//     { "type": "ListPart", "entries": ["Tarrowby.RoundDataSource"] }
//
// A source that derives from a standard one (StandardDataSources.h) must replace it in content/analytics/lists.
//
// Sources are created when the services of the start lists exist. They must look up later services when a value is
// requested.
namespace Norvex {

namespace Detail {

template <typename T>
Value AnalyticsTree(const T &told) {
    if constexpr (std::is_convertible_v<const T &, Value>) {
        return told;
    } else if constexpr (requires { told.has_value(); }) {
        return told ? AnalyticsTree(*told) : Value();
    } else if constexpr (requires { typename T::mapped_type; }) {
        const Dictionary tree;
        for (const auto &[key, value] : told)
            tree.Set(key, AnalyticsTree(value));
        return tree;
    } else {
        const List tree;
        for (const auto &item : told)
            tree.Add(AnalyticsTree(item));
        return tree;
    }
}

// The type of the function's parameter; void if it has none.
template <typename Result, typename Function>
std::type_identity<void> ParameterOf(Result (Function::*)() const);
template <typename Result, typename Function, typename Parameter>
std::type_identity<Parameter> ParameterOf(Result (Function::*)(Parameter) const);

}

class IAnalyticsDataSource {
public:
    struct DataProvider {
        std::vector<std::string> Names;
        // The class of events that the provider answers for; IGameEvent for any event.
        const Type *EventType;
        // Returns the value. Throws a CastError if it can't be read from this event. The event may be null.
        std::function<Value(const IGameEvent *event)> Get;
        std::function<bool(const IGameEvent &event)> CanRead;
    };

    virtual ~IAnalyticsDataSource() = default;
    virtual const std::vector<DataProvider> &Providers() const = 0;
};

class AnalyticsDataSource : public Target, public IAnalyticsDataSource {
public:
    ~AnalyticsDataSource() override;

    const std::vector<DataProvider> &Providers() const final { return providers; }

    static void Describe(TypeDescription<AnalyticsDataSource> type);

protected:
    using Names = std::initializer_list<std::string_view>;

    // The value is a member of the event: a getter of an interface, or a field.
    template <typename Event = IGameEvent, typename Class, typename Member>
    void Provide(Names names, Member Class::*member) {
        Provide<Event>(names, [member](const Class &event) { return std::invoke(member, event); });
    }
    template <typename Event = IGameEvent, typename Function>
        requires(!std::is_member_pointer_v<Function>)
    void Provide(Names names, const Function &function) {
        using Parameter = typename decltype(Detail::ParameterOf(&Function::operator()))::type;
        using Read = std::remove_const_t<std::remove_pointer_t<std::remove_reference_t<Parameter>>>;
        DataProvider provider{{names.begin(), names.end()}, &Type::Of<Event>(), {}, [](const IGameEvent &event) {
                                  if constexpr (std::is_reference_v<Parameter> && !std::same_as<Read, IGameEvent>)
                                      return dynamic_cast<const Read *>(&event) != nullptr;
                                  else
                                      return true;
                              }};
        provider.Get = [function](const IGameEvent *event) {
            if constexpr (std::is_void_v<Parameter>)
                return ValueOf(function());
            else if constexpr (std::is_pointer_v<Parameter>)
                return ValueOf(function(dynamic_cast<const Read *>(event)));
            else if (const Read *const read = dynamic_cast<const Read *>(event))
                return ValueOf(function(*read));
            else
                ThrowUnreadable(event, Type::Of<Read>());
        };
        providers.push_back(std::move(provider));
    }

private:
    template <typename T>
    static Value ValueOf(const T &told) {
        if constexpr (std::is_same_v<T, std::string>)
            return told.empty() ? Value() : Value(told);
        else if constexpr (requires { told.has_value(); })
            return told ? ValueOf(*told) : Value();
        else
            return Detail::AnalyticsTree(told);
    }
    [[noreturn]] static void ThrowUnreadable(const IGameEvent *event, const Type &wanted);

    std::vector<DataProvider> providers;
};

}
