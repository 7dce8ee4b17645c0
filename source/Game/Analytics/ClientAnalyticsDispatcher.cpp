/*
 * Registers a dispatcher of analytics events as the game's IAnalyticsService. It inherits its
 * constructors and its behaviour, and adds only the description with the interface, the
 * dependencies and the configuration type.
 */
#include "Engine/Analytics/AnalyticsDispatcher.h"
#include "Engine/Analytics/DataSourceAggregator.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

// The game's own dispatcher, which treats all events like its base class.
class ClientAnalyticsDispatcher final : public AnalyticsDispatcher {
public:
    using AnalyticsDispatcher::AnalyticsDispatcher;

    static void Describe(TypeDescription<ClientAnalyticsDispatcher> type) {
        // The parameters listed below have to match an inherited constructor, as the class
        // declares none of its own.
        type.Base<AnalyticsDispatcher>()
            .Interface<IAnalyticsService>()
            .Constructor<EventService &, TypedLogger &, AsyncService &, BlockadeService &, IDataSourceAggregator &,
                         gs::Client &, const Config &>()
            .Mark(ServiceConfigurationAttribute::Of<Config>());
    }
};
DESCRIBED_TYPE(ClientAnalyticsDispatcher, "Tarrowby.ClientAnalyticsDispatcher")

}
