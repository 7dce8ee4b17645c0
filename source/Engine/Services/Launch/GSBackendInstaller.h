#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Launch/GSBackend.h"

namespace Norvex {

// Chooses the environment and the store entry for this build, and gathers what the client of the game services starts
// with.
class GSBackendInstaller final : public AbstractServiceInstaller<GSBackend> {
public:
    // The app itself lives in the first one.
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
    // The environment variable that holds the secret: no build has it in it.
    std::string appSecretVariable;
    std::vector<Ref<PlatformData>> platforms;
    EnvironmentGroup buildEnvironments;
    EnvironmentGroup editorEnvironments;
    std::vector<std::string> currencies;
    std::vector<std::string> assemblyPaths;
};

}
