/*
 * Runs the first stage of the launch as a routine. It finishes loading the saved states, runs the
 * two configured installers, binds the basic services and resolves the container's roots, then
 * waits for the ClientFuture.
 */
#include "Engine/Services/Launch/ClientLaunchCoordinator.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Social/FacebookService.h"
#include "Engine/State/SavedStates.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

// The returned pointer doesn't own the logger, since loggers are never destroyed.
static ServiceObject FindLogger(const Type &requestingType) {
    // The type is TypedLogger itself when no requesting class is known. The error is only
    // reported; a logger is still returned.
    if (&requestingType == &Type::Of<TypedLogger>())
        Console::Error("Resolving an ILogger without providing a requestingType is incorrect.");
    return std::shared_ptr<TypedLogger>(std::shared_ptr<void>(), &Services::GetLogger(requestingType));
}

static void BindSocialNetwork(Services &services) {
    // Without the SDK, an inert object takes the interface, so code that resolves IFacebookService
    // still gets a service.
    if (!FB::Sdk())
        return services.BindInstance<IFacebookService>(std::make_shared<InertFacebookService>());
    // The permissions are filled in right after the binding, before Install resolves the roots.
    services.Bind<IFacebookService, FacebookService>().NonLazy();
    *services.GetServiceConfigurationObject<IFacebookService, FacebookService::FacebookPermissionsConfig>() = {
        .ReadPermissions = {"public_profile", "email", "user_friends"}, .PublishPermissions = {"publish_actions"}};
}

Routine ClientLaunchCoordinator::Install() {
    SavedStates::FinishLoad(Folders::PersistentData());
    Services &services = Services::Container();
    backendInstaller->InstallBindings();
    configServiceInstaller->InstallBindings();
    services.BindInstance(std::make_shared<LoggingService>());
    // Transient, because the result depends on the class that asks; a shared object would give
    // every class the logger of the first one.
    services.BindFromMethod<TypedLogger>(FindLogger, Services::Lifecycle::Transient);
    services.BindInstance(std::make_shared<EventService>());
    services.BindInstance(std::make_shared<BlockadeService>());
    services.BindInstance(std::make_shared<AsyncService>());
    services.Bind<AssetService>();
    BindSocialNetwork(services);
    // Follows the bindings above, so that services created here can find the ones they depend on.
    services.ResolveRoots();
    co_await *services.Resolve<ClientFuture>();
}

void ClientLaunchCoordinator::Describe(TypeDescription<ClientLaunchCoordinator> type) {
    type.Base<DataAsset>()
        .Fields<&ClientLaunchCoordinator::backendInstaller, &ClientLaunchCoordinator::configServiceInstaller>();
}
DESCRIBED_TYPE(ClientLaunchCoordinator, "Norvex.ClientLaunchCoordinator")

}
