#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

#include <unordered_map>

namespace Norvex {

class TypedLogger;

// Reads a value as a T, or throws a CastError if it was stored as another type. Null is an error for numbers and
// booleans, and stays null for the other types.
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

// Finds the value of any analytics field by its name.
class IDataSourceAggregator {
public:
    virtual ~IDataSourceAggregator() = default;

    template <typename T>
    auto GetData(std::string_view name, const IGameEvent *gameEvent = nullptr) const {
        return ReadTyped<T>(GetData(name, gameEvent));
    }
    // Returns null if no data source knows the field. Passes on what a data source throws.
    virtual Value GetData(std::string_view name, const IGameEvent *gameEvent) const = 0;
};

// The data sources that the DataSourceAggregator asks.
struct AnalyticsDataSources {
    std::vector<std::shared_ptr<IAnalyticsDataSource>> list;
};

class DataSourceAggregator final : public IDataSourceAggregator {
public:
    // Throws a DuplicateKeyError if two data sources answer for the same name and class of events.
    DataSourceAggregator(const AnalyticsDataSources &dataSources, TypedLogger &logger);

    using IDataSourceAggregator::GetData;
    Value GetData(std::string_view name, const IGameEvent *gameEvent) const override;
    // Whether a data source answers for this name and can read the event.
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
