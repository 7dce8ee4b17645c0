/*
 * Indexes the providers of all data sources by field name and event class, and answers requests
 * for values from that index. The constructor builds it once; GetData and CanProvide both search
 * it with Find.
 */
#include "Engine/Analytics/DataSourceAggregator.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

// The index points into the sources' own provider lists. The copied list of shared pointers keeps
// the sources alive, but they must not add providers afterwards.
DataSourceAggregator::DataSourceAggregator(const AnalyticsDataSources &dataSources, TypedLogger &logger)
    : dataSources(dataSources), logger(logger) {
    for (const auto &source : dataSources.list) {
        for (const DataProvider &provider : source->Providers()) {
            for (const std::string &name : provider.Names) {
                // Only the same name with the same class collides: "result" for RoundEndEvent and
                // "result" for IGameEvent can coexist.
                if (!sources[name].emplace(provider.EventType, &provider).second)
                    throw DuplicateKeyError(
                        Format("Two data sources provide {0} for {1}", name, provider.EventType->FullName()));
            }
        }
    }
}

Value DataSourceAggregator::GetData(std::string_view name, const IGameEvent *gameEvent) const {
    // A null from the provider is returned without a warning; only a missing provider is logged.
    if (const DataProvider *const provider = Find(name, gameEvent))
        return provider->Get(gameEvent);
    logger.Warn("No data provider found for {0}, {1}!", name, Type::Of<IGameEvent>().FullName());
    return {};
}

bool DataSourceAggregator::CanProvide(std::string_view name, const IGameEvent &gameEvent) const {
    const DataProvider *const provider = Find(name, &gameEvent);
    return provider && provider->CanRead(gameEvent);
}

const DataSourceAggregator::DataProvider *DataSourceAggregator::Find(std::string_view name,
                                                                     const IGameEvent *gameEvent) const {
    const auto named = sources.find(std::string(name));
    if (named == sources.end())
        return nullptr;
    const auto &providers = named->second;
    // A provider for the event's exact class comes first, then the one for any event. Base classes
    // in between aren't tried, and a null event goes straight to the second step.
    auto found = gameEvent ? providers.find(&Type::OfObject(*gameEvent)) : providers.end();
    if (found == providers.end())
        found = providers.find(&Type::Of<IGameEvent>());
    return found == providers.end() ? nullptr : found->second;
}

void DataSourceAggregator::Describe(TypeDescription<DataSourceAggregator> type) {
    type.Interface<IDataSourceAggregator>().Constructor<const AnalyticsDataSources &, TypedLogger &>();
}
DESCRIBED_TYPE(DataSourceAggregator, "Norvex.DataSourceAggregator")

}
