/*
 * Installs the handlers of analytics and finds them by class. The installer puts each handler into
 * a map under its exact type and calls Enabled, which waits until the built-in services are
 * resolved. Initialize then fetches the logger and the event service, so neither may be used
 * earlier.
 */
#include "Game/Analytics/AnalyticsEventsHandler.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void AbstractAnalyticsEventsHandler::Enabled() {
    RootProjectContext::OnBuiltInServicesResolved().Add(Delegate(this, &AbstractAnalyticsEventsHandler::Initialize));
}

void AbstractAnalyticsEventsHandler::Initialize() {
    // Unsubscribes first, so that a further signal can't initialize the handler again.
    RootProjectContext::OnBuiltInServicesResolved().Remove(Delegate(this, &AbstractAnalyticsEventsHandler::Initialize));
    TypedLoggerService = &Services::GetLogger(Type::OfObject(*this));
    eventService = Services::Event().Get();
}

void AbstractAnalyticsEventsHandler::Describe(TypeDescription<AbstractAnalyticsEventsHandler> type) {
    type.Base<DataAsset>().Abstract();
}
DESCRIBED_TYPE(AbstractAnalyticsEventsHandler, "Tarrowby.AbstractAnalyticsEventsHandler")

AbstractAnalyticsEventsHandler *AnalyticsEventsHandler::GetAdapter(const Type &handler) const {
    const auto found = config.Adapters.find(&handler);
    return found == config.Adapters.end() ? nullptr : found->second.Get();
}

void AnalyticsEventsHandler::Describe(TypeDescription<AnalyticsEventsHandler> type) {
    type.Interface<IAnalyticsEventHandler>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(AnalyticsEventsHandler, "Tarrowby.AnalyticsEventsHandler")

void AnalyticsEventsHandlerInstaller::SetConfigurationObject() {
    const auto config = std::make_shared<AnalyticsEventsHandler::Config>();
    // The configuration is handed over while it is still empty. The loop fills the same shared
    // object, but has to finish before AnalyticsEventsHandler is constructed, as that keeps its
    // own copy.
    Services().SetServiceConfigurationObject<IAnalyticsEventHandler>(config);
    for (const Ref<AbstractAnalyticsEventsHandler> &adapter : adapters) {
        // For a class that is already in the map, emplace changes nothing and gives false, so a
        // second handler of that class stops the installation.
        if (!config->Adapters.emplace(&Type::OfObject(*adapter), adapter).second)
            throw DuplicateKeyError("Two handlers of analytics are of one class: " + adapter->Name());
        adapter->Enabled();
    }
}

void AnalyticsEventsHandlerInstaller::Describe(TypeDescription<AnalyticsEventsHandlerInstaller> type) {
    type.Base<AbstractServiceInstaller>().Fields<&AnalyticsEventsHandlerInstaller::adapters>();
}
DESCRIBED_TYPE(AnalyticsEventsHandlerInstaller, "Tarrowby.AnalyticsEventsHandlerInstaller")

}
