#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Foundation/Asset.h"
#include "Hostside/Frames/Routine.h"

#include <unordered_map>

namespace gs::analytics {
class Analytics;
}

namespace Norvex {

class IDataSourceAggregator;

// Which events of the game are reported. See content/analytics/README.md.
class AnalyticsEventDefinitions final : public DataAsset {
public:
    struct AnalyticsEvent {
        const Type *eventType = nullptr;
        // Under which it is reported.
        std::string id;
        // It is sent at once, with all that waits.
        bool flush = false;
        // The fields, in the order of sending.
        std::vector<std::string> data;

        static void Describe(TypeDescription<AnalyticsEvent> type);
    };

    static void Describe(TypeDescription<AnalyticsEventDefinitions> type);

    // Several may name the same class.
    std::vector<AnalyticsEvent> events;
};

class IAnalyticsService {
public:
    virtual ~IAnalyticsService() = default;
};

// Reports the events of the bus that the definitions name, with their fields. What goes wrong with one is logged, and
// loses only that report.
class AnalyticsDispatcher : public Target, public IAnalyticsService {
public:
    struct Config {
        // A field without a value is left out; otherwise it is sent as null.
        bool omitNullValues = false;
        Ref<AnalyticsEventDefinitions> eventDefinitions;
    };

    AnalyticsDispatcher(EventService &eventService, TypedLogger &logger, AsyncService &async, BlockadeService &blockade,
                        IDataSourceAggregator &dataSourceAggregator, gs::Client &client, const Config &config);

    static void Describe(TypeDescription<AnalyticsDispatcher> type);

protected:
    using Definition = AnalyticsEventDefinitions::AnalyticsEvent;

    virtual void HandleEvent(const Definition &definition, const IGameEvent &gameEvent);
    // Only in the editor.
    virtual void LogEventValues(const Definition &definition, const Dictionary &values);

private:
    void Initialize(const std::vector<Definition> &events);
    void OnEvent(IGameEvent &gameEvent);
    Dictionary GetEventValues(const Definition &definition, const IGameEvent &gameEvent) const;
    // As soon as no heavy frame is in its way.
    Routine Flush();

    EventService &eventService;
    TypedLogger &logger;
    AsyncService &async;
    BlockadeService &blockade;
    IDataSourceAggregator &dataSourceAggregator;
    gs::analytics::Analytics &analytics;
    const bool omitNullValues;
    std::unordered_map<const Type *, std::vector<Definition>> eventMap;
    bool flushing = false;
};

// It comes after all others, since data sources look up other services when they are made.
class AnalyticsDispatcherInstaller final : public ChosenServiceInstaller<IAnalyticsService> {
public:
    static void Describe(TypeDescription<AnalyticsDispatcherInstaller> type);

protected:
    void BindService() override;
    void SetConfigurationObject() override;

private:
    bool omitNullValues = false;
    Ref<AnalyticsEventDefinitions> eventDefinitions;
};

// Makes the data sources of its list when they are first needed. Each is also a service by its class and its
// interfaces.
class DataSourcesInstaller final : public AssetInstaller {
public:
    void InstallBindings() override;

    static void Describe(TypeDescription<DataSourcesInstaller> type);

private:
    std::vector<const Type *> dataSources;
};

}
