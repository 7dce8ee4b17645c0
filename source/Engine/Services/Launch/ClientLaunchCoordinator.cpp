#include "Engine/Services/Launch/ClientLaunchCoordinator.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

// Loggers live for good, so nobody owns one.
static ServiceObject FindLogger(const Type &requestingType) {
    if (&requestingType == &Type::Of<TypedLogger>())
        Console::Error("Resolving an ILogger without providing a requestingType is incorrect.");
    return std::shared_ptr<TypedLogger>(std::shared_ptr<void>(), &Services::GetLogger(requestingType));
}

Routine ClientLaunchCoordinator::Install() {
    Services &services = Services::Container();
    backendInstaller->InstallBindings();
    configServiceInstaller->InstallBindings();
    services.BindInstance(std::make_shared<LoggingService>());
    services.BindFromMethod<TypedLogger>(FindLogger, Services::Lifecycle::Transient);
    services.BindInstance(std::make_shared<EventService>());
    services.BindInstance(std::make_shared<BlockadeService>());
    services.BindInstance(std::make_shared<AsyncService>());
    services.Bind<AssetService>();
    services.ResolveRoots();
    co_await *services.Resolve<ClientFuture>();
}

void ClientLaunchCoordinator::Describe(TypeDescription<ClientLaunchCoordinator> type) {
    type.Base<DataAsset>()
        .Field<&ClientLaunchCoordinator::backendInstaller>("backendInstaller")
        .Field<&ClientLaunchCoordinator::configServiceInstaller>("configServiceInstaller");
}
DESCRIBED_TYPE(ClientLaunchCoordinator, "Norvex.ClientLaunchCoordinator")

}
