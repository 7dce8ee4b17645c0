/*
 * Finds command adapters by class, and supplies the list that is searched. The installer pairs
 * each asset it holds with that object's actual class and hands the pairs over as the service's
 * configuration. The manager keeps a constant copy and walks it in order at every lookup, so the
 * order of the list decides which subclass serves a class that has no adapter of its own.
 */
#include "Engine/Assets/GameCommandManager.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Norvex {

void AbstractGameCommandAdapter::Describe(TypeDescription<AbstractGameCommandAdapter> type) {
    type.Base<DataAsset>().Abstract();
}
DESCRIBED_TYPE(AbstractGameCommandAdapter, "Norvex.AbstractGameCommandAdapter")

AbstractGameCommandAdapter *GameCommandManager::GetAdapter(const Type &type) const {
    AbstractGameCommandAdapter *derived = nullptr;
    // An exact match wins wherever it stands, so a subclass found earlier is just remembered while
    // the search goes on. If a subclass is listed before its base, asking for the base still
    // returns the base's own adapter.
    for (const auto &[registered, adapter] : config.Adapters) {
        if (adapter && registered == &type)
            return adapter.Get();
        if (adapter && !derived && Type::OfObject(*adapter).DerivesFrom(type))
            derived = adapter.Get();
    }
    return derived;
}

void GameCommandManager::Describe(TypeDescription<GameCommandManager> type) {
    type.Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(GameCommandManager, "Norvex.GameCommandManager")

// Installs the GameCommandManager with the adapters that designers list, each registered under its own class.
class GameCommandManagerInstaller final : public AbstractServiceInstaller<IGameCommandManager, GameCommandManager> {
public:
    static void Describe(TypeDescription<GameCommandManagerInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&GameCommandManagerInstaller::adapters>();
    }

protected:
    void SetConfigurationObject() override {
        const auto config = std::make_shared<GameCommandManager::Config>();
        // Empty slots are left out, because reading an object's class needs an object.
        for (const Ref<AbstractGameCommandAdapter> &adapter : adapters)
            if (adapter)
                config->Adapters.emplace_back(&Type::OfObject(*adapter), adapter);
        Services().SetServiceConfigurationObject<IGameCommandManager>(config);
    }

private:
    std::vector<Ref<AbstractGameCommandAdapter>> adapters;
};
DESCRIBED_TYPE(GameCommandManagerInstaller, "Norvex.GameCommandManagerInstaller")

}
