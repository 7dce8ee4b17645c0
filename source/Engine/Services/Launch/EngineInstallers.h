#pragma once

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/State/DefaultUser.h"

// The installers of the engine library's own services. Each service that is not here brings its own.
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

// Also binds what makes state handlers.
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
