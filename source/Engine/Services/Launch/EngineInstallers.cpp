/*
 * Supplies what the configuration service and the player's state service need before they can be
 * created. Each installer binds its helper types, and the configuration installer also completes
 * its list of roots before it hands the configuration over. The described fields are the ones that
 * the type system knows by name.
 */
#include "Engine/Services/Launch/EngineInstallers.h"

#include "Foundation/Describe.h"

namespace Norvex {

void ConfigServiceInstaller::BindDependencies() { Services().Bind<ConfigRootCache>(); }

// Adds each root of the configuration that config.Roots lacks, with its defaults. Code relies on every root, but the
// file that lists them may be unreadable.
void ConfigServiceInstaller::AddMissingRoots() {
    for (const Type *type : Type::AllDerivedFrom(Type::Of<ConfigRootHandlerBase>())) {
        // Compares exact types, so an object of a derived type doesn't count as its base type. An
        // empty entry matches nothing.
        const auto isOfType = [type](const Ref<ConfigRootHandlerBase> &root) {
            return root && &Type::OfObject(*root) == type;
        };
        // The new object is kept in missingRoots, and config.Roots only gets the pointer to it.
        if (type->CanCreate() && std::ranges::none_of(config.Roots, isOfType))
            config.Roots.push_back(missingRoots.emplace_back(type->New<ConfigRootHandlerBase>()).get());
    }
}

void ConfigServiceInstaller::SetConfigurationObject() {
    AddMissingRoots();
    // Passes a copy of config, so roots that are added to the member later would not reach the
    // service.
    Services().SetServiceConfigurationObject<ConfigService>(std::make_shared<ConfigService::Config>(config));
}

void ConfigServiceInstaller::Describe(TypeDescription<ConfigServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<ConfigService>>().Fields<&ConfigServiceInstaller::config>();
}
DESCRIBED_TYPE(ConfigServiceInstaller, "Norvex.ConfigServiceInstaller")

void UserStateInstaller::BindDependencies() { Services().Bind<IStateHandlerFactory, StateHandlerFactory>(); }

void UserStateInstaller::Describe(TypeDescription<UserStateInstaller> type) {
    type.Base<AbstractServiceInstaller<IUserStateService, DefaultUser>>()
        .Fields<&UserStateInstaller::serviceImplementationType>();
}
DESCRIBED_TYPE(UserStateInstaller, "Norvex.UserStateInstaller")

}
