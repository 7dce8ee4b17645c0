#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

#include <unordered_map>

namespace Norvex {

class TypedLogger;

// A value as the kind that it was stored as; another kind is a CastError. None is an error for numbers and booleans,
// and stays none for the rest.
template <typename T>
auto ReadTyped(const Value &value) {
    if constexpr (std::is_same_v<T, Value>)
        return value;
    else if constexpr (std::is_same_v<T, Dictionary>)
        return value.AsDictionary();
    else if constexpr (std::is_same_v<T, List>)
        return value.AsList();
    else if constexpr (std::is_same_v<T, std::string>)
        return value.IsNull() ? std::nullopt : std::optional<std::string>(value.AsText());
    else {
        static_assert(PlainValue<T>);
        if (value.IsNull())
            throw MissingReferenceError("There is no value");
        return value.Get<T>();
    }
}

// Knows the value of every field of every event.
class IDataSourceAggregator {
public:
    virtual ~IDataSourceAggregator() = default;

    template <typename T>
    auto GetData(std::string_view name, const IGameEvent *gameEvent = nullptr) const {
        return ReadTyped<T>(GetData(name, gameEvent));
    }
    // None where nobody knows. What a provider throws comes to the caller.
    virtual Value GetData(std::string_view name, const IGameEvent *gameEvent) const = 0;
};

// Those that answer, in the order of their list.
struct AnalyticsDataSources {
    std::vector<std::shared_ptr<IAnalyticsDataSource>> list;
};

class DataSourceAggregator final : public IDataSourceAggregator {
public:
    // Two that answer for the same name and class of events are a DuplicateKeyError.
    DataSourceAggregator(const AnalyticsDataSources &dataSources, TypedLogger &logger);

    using IDataSourceAggregator::GetData;
    Value GetData(std::string_view name, const IGameEvent *gameEvent) const override;
    // Whether somebody answers for this name who can read the event.
    bool CanProvide(std::string_view name, const IGameEvent &gameEvent) const;

    static void Describe(TypeDescription<DataSourceAggregator> type);

private:
    using DataProvider = IAnalyticsDataSource::DataProvider;

    const DataProvider *Find(std::string_view name, const IGameEvent *gameEvent) const;

    const AnalyticsDataSources dataSources;
    TypedLogger &logger;
    std::unordered_map<std::string, std::unordered_map<const Type *, const DataProvider *>> sources;
};

}
