#pragma once

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/State/DefaultUser.h"

// The installers of the engine library's own services. Other services have their installers in their own files.
namespace Norvex {

class ConfigServiceInstaller final : public AbstractServiceInstaller<ConfigService> {
public:
    static void Describe(TypeDescription<ConfigServiceInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    void AddMissingRoots();

    ConfigService::Config config;
    std::vector<Owned<ConfigRootHandlerBase>> missingRoots;
};

// Installs the player's state, and the factory of state handlers.
class UserStateInstaller final : public AbstractServiceInstaller<IUserStateService, DefaultUser> {
public:
    static void Describe(TypeDescription<UserStateInstaller> type);

protected:
    void BindDependencies() override;
    const Type *GetImplementationType() const override { return serviceImplementationType; }

private:
    const Type *serviceImplementationType = nullptr;
};

}
