#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {

// Binds the first services, which the rest of the app needs, and waits for the client of the game services.
class ClientLaunchCoordinator final : public DataAsset {
public:
    // Ends when the client is ready. There is no time limit.
    Routine Install();
    static void Describe(TypeDescription<ClientLaunchCoordinator> type);

private:
    Ref<AssetInstaller> backendInstaller;
    Ref<AssetInstaller> configServiceInstaller;
};

}
