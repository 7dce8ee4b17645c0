#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"

#include <unordered_map>

// Handlers turn the game's events into those of analytics, and keep the figures that go along with them.
//
//     class LevelAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
//     public:
//         void Initialize() override {
//             AbstractAnalyticsEventsHandler::Initialize();
//             eventService->AddEventHandler<RoundEndEvent>(this, &LevelAnalyticsEventsHandler::OnRoundEnd);
//         }
//         static void Describe(TypeDescription<LevelAnalyticsEventsHandler> type) {
//             type.Base<AbstractAnalyticsEventsHandler>();
//         }
//         ...
//     };
//
// The handler's asset goes into FEATURE/lists/analyticsHandlers.json. Data sources ask a handler for its figures:
//
//     ServiceRef<IAnalyticsEventHandler>()->GetAdapter<LevelAnalyticsEventsHandler>()
namespace Tarrowby {

class AbstractAnalyticsEventsHandler : public DataAsset {
public:
    // Calls Initialize as soon as the built-in services are available.
    void Enabled();
    // Derived classes call this first.
    virtual void Initialize();

    static void Describe(TypeDescription<AbstractAnalyticsEventsHandler> type);

protected:
    Norvex::TypedLogger *TypedLoggerService = nullptr;
    Norvex::EventService *eventService = nullptr;
};

class IAnalyticsEventHandler {
public:
    virtual ~IAnalyticsEventHandler() = default;

    // Null if no handler of exactly this class is installed.
    template <std::derived_from<AbstractAnalyticsEventsHandler> Handler>
    Handler *GetAdapter() const {
        return static_cast<Handler *>(GetAdapter(Type::Of<Handler>()));
    }
    virtual AbstractAnalyticsEventsHandler *GetAdapter(const Type &handler) const = 0;
};

class AnalyticsEventsHandler final : public IAnalyticsEventHandler {
public:
    struct Config {
        std::unordered_map<const Type *, Ref<AbstractAnalyticsEventsHandler>> Adapters;
    };

    explicit AnalyticsEventsHandler(const Config &config) : config(config) {}

    using IAnalyticsEventHandler::GetAdapter;
    AbstractAnalyticsEventsHandler *GetAdapter(const Type &handler) const override;

    static void Describe(TypeDescription<AnalyticsEventsHandler> type);

private:
    const Config config;
};

class AnalyticsEventsHandlerInstaller final
    : public Norvex::AbstractServiceInstaller<IAnalyticsEventHandler, AnalyticsEventsHandler> {
public:
    static void Describe(TypeDescription<AnalyticsEventsHandlerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    std::vector<Ref<AbstractAnalyticsEventsHandler>> adapters;
};

}
