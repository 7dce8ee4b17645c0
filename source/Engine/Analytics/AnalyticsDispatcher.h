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

// Designers' list of the events of the game that are reported. See content/analytics/README.md.
class AnalyticsEventDefinitions final : public DataAsset {
public:
    struct AnalyticsEvent {
        const Type *eventType = nullptr;
        // The name that the event is reported under.
        std::string id;
        // Whether the event is sent at once, with all others that wait to be sent.
        bool flush = false;
        // The names of the event's fields, in the order of sending.
        std::vector<std::string> data;

        static void Describe(TypeDescription<AnalyticsEvent> type);
    };

    static void Describe(TypeDescription<AnalyticsEventDefinitions> type);

    // The definitions. Several may name the same class of events.
    std::vector<AnalyticsEvent> events;
};

class IAnalyticsService {
public:
    virtual ~IAnalyticsService() = default;
};

// Reports events of the game to analytics. The definitions list these events, and the fields to send. An error in a
// report is logged, and loses only that report.
class AnalyticsDispatcher : public Target, public IAnalyticsService {
public:
    struct Config {
        // Whether fields without a value are left out, instead of being sent as null.
        bool omitNullValues = false;
        Ref<AnalyticsEventDefinitions> eventDefinitions;
    };

    AnalyticsDispatcher(EventService &eventService, TypedLogger &logger, AsyncService &async, BlockadeService &blockade,
                        IDataSourceAggregator &dataSourceAggregator, gs::Client &client, const Config &config);

    static void Describe(TypeDescription<AnalyticsDispatcher> type);

protected:
    using Definition = AnalyticsEventDefinitions::AnalyticsEvent;

    virtual void HandleEvent(const Definition &definition, const IGameEvent &gameEvent);
    // Logs the values that are reported, but only in the editor.
    virtual void LogEventValues(const Definition &definition, const Dictionary &values);

private:
    void Initialize(const std::vector<Definition> &events);
    void OnEvent(IGameEvent &gameEvent);
    Dictionary GetEventValues(const Definition &definition, const IGameEvent &gameEvent) const;
    // Waits until no heavy work is in progress, and then sends the reports.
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

// Installs the analytics service. Must be listed after all other installers, since data sources look up other services
// when they are made.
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

// Installs the data sources that designers list, each as a service by its class and its interfaces. They are created
// when they are first needed.
class DataSourcesInstaller final : public AssetInstaller {
public:
    void InstallBindings() override;

    static void Describe(TypeDescription<DataSourcesInstaller> type);

private:
    std::vector<const Type *> dataSources;
};

}
