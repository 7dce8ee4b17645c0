#include "Engine/Services/Launch/EngineInstallers.h"

#include "Foundation/Describe.h"

namespace Norvex {

void ConfigServiceInstaller::BindDependencies() { Services().Bind<ConfigRootCache>(); }

void ConfigServiceInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<ConfigService>(std::make_shared<ConfigService::Config>(config));
}

void ConfigServiceInstaller::Describe(TypeDescription<ConfigServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<ConfigService>>().Fields<&ConfigServiceInstaller::config>();
}
DESCRIBED_TYPE(ConfigServiceInstaller, "Norvex.ConfigServiceInstaller")

void UserStateInstaller::BindDependencies() { Services().Bind<IStateHandlerFactory, StateHandlerFactory>(); }

const Type *UserStateInstaller::GetImplementationType() const { return Type::Find(serviceImplementationType); }

void UserStateInstaller::Describe(TypeDescription<UserStateInstaller> type) {
    type.Base<AbstractServiceInstaller<IUserStateService, DefaultUser>>()
        .Fields<&UserStateInstaller::serviceImplementationType>();
}
DESCRIBED_TYPE(UserStateInstaller, "Norvex.UserStateInstaller")

}
