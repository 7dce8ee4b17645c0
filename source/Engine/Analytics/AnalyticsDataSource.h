#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

// How analytics learn what has happened.
//
// Designers list in content/analytics which events are reported, and the fields of each. AnalyticsDispatcher hears
// these events on the bus, and asks for every field by its name. The answers come from data sources, which are services
// with a line for each field: its names, the class of event that it is for, and the function that knows.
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
// A line for one class of events (`Provide<RoundEndEvent>`) answers just for that exact class, and comes before the one
// for any event. Two lines for the same name and class end the launch. A function may take
//   - nothing;
//   - the event as a class or interface (EventFields.h): any other event is an error, which loses the report;
//   - a pointer to one, which is none for other events.
//
// Its result may be anything that a Value, list or map can hold. An empty text, an optional without value and a null
// are none, and the field is left out; an empty text that is to be sent is a `Value("")`.
//
// The source's full name goes into FEATURE/lists/dataSources.json:
//
//     { "type": "ListPart", "entries": ["Tarrowby.RoundDataSource"] }
//
// One that derives from a standard source (StandardDataSources.h) takes its place in content/analytics/lists.
//
// Sources are made when the services of the start lists are there; what comes later they look up when they are asked.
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

// What the function takes; nothing is void.
template <typename Result, typename Function>
std::type_identity<void> ParameterOf(Result (Function::*)() const);
template <typename Result, typename Function, typename Parameter>
std::type_identity<Parameter> ParameterOf(Result (Function::*)(Parameter) const);

}

class IAnalyticsDataSource {
public:
    struct DataProvider {
        std::vector<std::string> Names;
        // IGameEvent for any event.
        const Type *EventType;
        // The event may be none. One that the function cannot read is a CastError.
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

    // With a question of an interface, or a field of an event.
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
