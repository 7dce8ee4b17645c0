#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Launch/GSBackend.h"

namespace Norvex {

// Chooses the environment and the store for this build, and collects the settings with which the client of the game
// services starts.
class GSBackendInstaller final : public AbstractServiceInstaller<GSBackend> {
public:
    // Environments by their purpose. The app itself uses those in `production`.
    struct EnvironmentGroup {
        std::vector<Ref<EnvironmentData>> production;
        std::vector<Ref<EnvironmentData>> staging;
        std::vector<Ref<EnvironmentData>> orchestrator;
        static void Describe(TypeDescription<EnvironmentGroup> type);
    };

    static void Describe(TypeDescription<GSBackendInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    PlatformData &SelectPlatform() const;
    EnvironmentData &SelectEnvironment(Config::Platform platform) const;
    Dictionary ReadBaseConfig() const;

    // JSON files below content/, each with one dictionary. The overlay replaces whole keys of the base configuration.
    std::string baseConfigJson;
    std::string configOverlay;
    std::string baseState;
    const Type *commonSDKInitializationStrategyType = nullptr;
    std::string identifier;
    // The name of the environment variable that holds the secret, which isn't part of any build.
    std::string appSecretVariable;
    std::vector<Ref<PlatformData>> platforms;
    EnvironmentGroup buildEnvironments;
    EnvironmentGroup editorEnvironments;
    std::vector<std::string> currencies;
    std::vector<std::string> assemblyPaths;
};

}
