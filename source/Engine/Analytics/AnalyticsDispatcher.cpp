/*
 * Turns events of the game into analytics reports. The dispatcher subscribes to the event classes
 * in its definitions; for each event it collects the field values from the data source aggregator,
 * tracks them under the definition's id and, if asked, starts a routine that flushes later. The
 * installers at the end supply its configuration, bind the data sources and bind the aggregator
 * that reads them.
 */
#include "Engine/Analytics/AnalyticsDispatcher.h"

#include "Engine/Analytics/DataSourceAggregator.h"
#include "Engine/Analytics/StandardEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Yielders.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Device/Platform.h"

namespace Norvex {

void AnalyticsEventDefinitions::AnalyticsEvent::Describe(TypeDescription<AnalyticsEvent> type) {
    type.Fields<&AnalyticsEvent::eventType, &AnalyticsEvent::id, &AnalyticsEvent::flush, &AnalyticsEvent::data>();
}

void AnalyticsEventDefinitions::Describe(TypeDescription<AnalyticsEventDefinitions> type) {
    type.Base<DataAsset>().Fields<&AnalyticsEventDefinitions::events>();
}
DESCRIBED_TYPE(AnalyticsEventDefinitions, "Norvex.AnalyticsEventDefinitions")

AnalyticsDispatcher::AnalyticsDispatcher(EventService &eventService, TypedLogger &logger, AsyncService &async,
                                         BlockadeService &blockade, IDataSourceAggregator &dataSourceAggregator,
                                         gs::Client &client, const Config &config)
    : eventService(eventService), logger(logger), async(async), blockade(blockade),
      dataSourceAggregator(dataSourceAggregator), analytics(client.Analytics()), omitNullValues(config.omitNullValues) {
    // A missing asset is treated like an empty list: Initialize logs an error and nothing is
    // reported.
    Initialize(config.eventDefinitions ? config.eventDefinitions->events : std::vector<Definition>());
}

void AnalyticsDispatcher::Initialize(const std::vector<Definition> &events) {
    // This return also skips the two events dispatched at the end, so without definitions their
    // listeners hear nothing from here.
    if (events.empty()) {
        logger.Error("AnalyticsEventDefinitions.events was null or empty.");
        return;
    }
    for (const Definition &definition : events) {
        // Entries without an event class are skipped, since the class is dereferenced below.
        if (!definition.eventType)
            continue;
        eventMap[definition.eventType].push_back(definition);
        eventService.AddEventHandler(*definition.eventType, this, &AnalyticsDispatcher::OnEvent);
    }
    // Dispatched only after all handlers are added, so that definitions can report these two
    // events as well.
    eventService.Dispatch<AnalyticsReadyEvent>();
    eventService.Dispatch<AppInitStartEvent>();
}

void AnalyticsDispatcher::OnEvent(IGameEvent &gameEvent) {
    // The key is the event's exact class, not a base class; at() throws for a class that no
    // definition names.
    for (const Definition &definition : eventMap.at(&Type::OfObject(gameEvent))) {
        // The try is inside the loop, so that a CastError from one definition's data source
        // doesn't stop the event's other definitions.
        try {
            HandleEvent(definition, gameEvent);
        } catch (...) {
            logger.Error(std::current_exception(), "{0} is not reported", definition.id);
        }
    }
}

void AnalyticsDispatcher::HandleEvent(const Definition &definition, const IGameEvent &gameEvent) {
    // All values are read before anything is tracked, so a source that throws leaves no partial
    // report behind.
    const Dictionary values = GetEventValues(definition, gameEvent);
    LogEventValues(definition, values);
    analytics.TrackEvent(definition.id, values, true);
    // While a flush is waiting, no second one is started: this report is already tracked, so the
    // waiting flush covers it.
    if (definition.flush && !flushing)
        async.StartRoutine(Flush());
}

Dictionary AnalyticsDispatcher::GetEventValues(const Definition &definition, const IGameEvent &gameEvent) const {
    const Dictionary values;
    for (const std::string &name : definition.data) {
        // The value is null if no source knows the field, or if its source returned an empty text.
        // With omitNullValues such a field is left out; otherwise its name is sent with null.
        if (Value value = dataSourceAggregator.GetData(name, &gameEvent); !value.IsNull() || !omitNullValues)
            values.Add(name, std::move(value));
    }
    return values;
}

void AnalyticsDispatcher::LogEventValues(const Definition &definition, const Dictionary &values) {
    if constexpr (Platform::IsEditor) {
        // The values are turned into JSON only if debug logging is on, that is, if Debug() returns
        // a provider.
        if (ILogProvider *const log = logger.Debug())
            log->LogNoStack(Format("[AnalyticsDispatcher] {0} {1}", definition.id, Json::Stringify(values)));
    }
}

Routine AnalyticsDispatcher::Flush() {
    flushing = true;
    // Yields at least once before the first check, so that events sent in the meantime can join
    // the same flush, and then for as long as LowPerformance is blocked.
    do
        co_await Yielders::YieldNull();
    while (blockade.IsBlocked(BlockadeType::LowPerformance));
    analytics.Flush();
    flushing = false;
}

void AnalyticsDispatcher::Describe(TypeDescription<AnalyticsDispatcher> type) {
    type.Interface<IAnalyticsService>()
        .Constructor<EventService &, TypedLogger &, AsyncService &, BlockadeService &, IDataSourceAggregator &,
                     gs::Client &, const Config &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(AnalyticsDispatcher, "Norvex.AnalyticsDispatcher")

// --- Installers ---

void AnalyticsDispatcherInstaller::BindService() {
    // IAnalyticsService has no methods that others would call, and reporting begins in the
    // dispatcher's constructor, so the service must be created without being requested. Set before
    // the base class binds it.
    bindServiceNonLazy = true;
    ChosenServiceInstaller::BindService();
}

void AnalyticsDispatcherInstaller::SetConfigurationObject() {
    // Filled by position, so the order must match the fields of Config.
    const AnalyticsDispatcher::Config config{omitNullValues, eventDefinitions};
    Services().SetServiceConfigurationObject<IAnalyticsService>(std::make_shared<AnalyticsDispatcher::Config>(config));
}

void AnalyticsDispatcherInstaller::Describe(TypeDescription<AnalyticsDispatcherInstaller> type) {
    type.Base<ChosenServiceInstaller<IAnalyticsService>>()
        .Fields<&AnalyticsDispatcherInstaller::omitNullValues, &AnalyticsDispatcherInstaller::eventDefinitions>();
}
DESCRIBED_TYPE(AnalyticsDispatcherInstaller, "Norvex.AnalyticsDispatcherInstaller")

void DataSourcesInstaller::InstallBindings() {
    // Works on a copy, so that dropping empty entries leaves the designers' list unchanged.
    std::vector<const Type *> types = dataSources;
    std::erase(types, nullptr);
    for (const Type *const type : types) {
        Services().Bind(*type, *type);
        for (const Type *const interface : type->Interfaces()) {
            // Each source has this interface, so it can't identify one of them. The sources are
            // gathered through AnalyticsDataSources below instead.
            if (interface != &Type::Of<IAnalyticsDataSource>())
                Services().Bind(*interface, *type);
        }
    }
    // The lambda keeps its own copy of the types, because it runs when the list is requested,
    // after this method's local variables are gone. Only then are the sources resolved, in the
    // designers' order; those that resolve to nothing are left out.
    Services().BindFromMethod<AnalyticsDataSources>([types](const Type &) {
        const auto sources = std::make_shared<AnalyticsDataSources>();
        for (const Type *const type : types) {
            if (const ServiceObject source = Services().Resolve(*type))
                sources->list.push_back(source.As<IAnalyticsDataSource>());
        }
        return ServiceObject(sources);
    });
    Services().Bind<IDataSourceAggregator, DataSourceAggregator>();
}

void DataSourcesInstaller::Describe(TypeDescription<DataSourcesInstaller> type) {
    type.Base<AssetInstaller>().Fields<&DataSourcesInstaller::dataSources>();
}
DESCRIBED_TYPE(DataSourcesInstaller, "Norvex.DataSourcesInstaller")

}
