/*
 * Prepares everything that GSBackend needs before it is created. BindDependencies binds the future
 * that will hold the client, and the optional start strategy. SetConfigurationObject then picks
 * the platform entry, uses it to pick the environment, and fills the configuration from the
 * installer's fields, JSON files and an environment variable. A choice that can't be made ends the
 * installation with an exception.
 */
#include "Engine/Services/Launch/GSBackendInstaller.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Launch/ICommonSDKInitializationStrategy.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>
#include <cstdlib>

namespace Norvex {

static Dictionary ReadJson(const std::string &file) {
    // An empty name means that the file is not wanted and gives an empty dictionary. This lets the
    // overlay and the first state be left out.
    if (file.empty())
        return {};
    const std::optional<std::string> text = ContentLoader::Current().LoadText(file);
    return Kelvane::CommonSdk::JSON::Parse<Dictionary>(Require(text, file));
}

void GSBackendInstaller::BindDependencies() {
    // The backend starts the client in its constructor, so it must be created even if no other
    // service asks for it.
    bindServiceNonLazy = true;
    // Bound as a finished instance, so that services can wait for the client before it exists.
    // GSBackend sets the value later.
    Services().BindInstance(std::make_shared<ClientFuture>());
    if (commonSDKInitializationStrategyType)
        Services().Bind(Type::Of<ICommonSDKInitializationStrategy>(), *commonSDKInitializationStrategyType);
}

void GSBackendInstaller::SetConfigurationObject() {
    // The platform comes first, because the environment is chosen by it.
    PlatformData &platform = SelectPlatform();
    EnvironmentData &environment = SelectEnvironment(platform.platform);
    // Binds the selected entry itself. GSBackend gets its PlatformData from here and not from its
    // configuration.
    Services().BindInstance(&platform);
    Services().BindInstance(&environment);

    // A reference to the object in the container, so the assignments below take effect without
    // storing it again.
    GSBackend::Config &config = *Services().GetServiceConfigurationObject<GSBackend, GSBackend::Config>();
    config.identifier = identifier;
    config.environmentData = &environment;
    config.token = std::make_shared<TypedBlockadeToken<BlockadeType>>(this, BlockadeType::AppInitialized);
    config.currencies = currencies;
    config.assemblyPaths = assemblyPaths;
    config.baseConfig = ReadBaseConfig();
    config.baseState = ReadJson(baseState);
    // getenv returns null for a variable that isn't set, and a std::string must not be made from
    // null. The secret is then empty.
    const char *secret = std::getenv(appSecretVariable.c_str());
    config.appSecret = secret ? secret : "";
    // Adds the token that blocks the app until the client is ready. At the start the blockade service doesn't exist
    // yet, so GSBackend adds the token later.
    if (BlockadeService *blockades = Services().ResolveOpt<BlockadeService>())
        blockades->Add(*config.token);
}

PlatformData &GSBackendInstaller::SelectPlatform() const {
    // Both the platform and the store must fit. Empty entries are skipped, and the first fitting
    // entry wins.
    const auto found = std::ranges::find_if(platforms, [](const Ref<PlatformData> &entry) {
        return entry && entry->platform == Config::Platform::android && entry->store == StoreType::android;
    });
    if (found == platforms.end())
        throw InvalidOperationError("The backend installer has no platform entry for this build");
    return **found;
}

EnvironmentData &GSBackendInstaller::SelectEnvironment(Config::Platform platform) const {
    std::vector<EnvironmentData *> fitting;
    for (const Ref<EnvironmentData> &entry : buildEnvironments.production)
        if (entry && std::ranges::count(entry->relevantPlatforms, platform) > 0)
            fitting.push_back(entry.Get());
    // Neither none nor several are accepted. If two production entries both list the platform, the
    // size is 2 and the launch fails, instead of the order in the list deciding which backend is
    // used.
    if (fitting.size() != 1)
        throw InvalidOperationError("The backend installer needs exactly one production environment for " +
                                    NameOf(platform));
    return *fitting.front();
}

Dictionary GSBackendInstaller::ReadBaseConfig() const {
    // Without a base configuration the overlay isn't read either.
    if (baseConfigJson.empty())
        return {};
    const Dictionary config = ReadBaseConfiguration(ContentLoader::Current(), baseConfigJson);
    // Values aren't merged. With a base of {"a": 1, "b": {"x": 1}} and an overlay of {"b": {"y":
    // 2}}, "b" ends as {"y": 2} and "a" stays 1.
    for (const auto &[key, value] : ReadJson(configOverlay))
        config.Set(key, value);
    return config;
}

void GSBackendInstaller::EnvironmentGroup::Describe(TypeDescription<EnvironmentGroup> type) {
    type.Fields<&EnvironmentGroup::production, &EnvironmentGroup::staging, &EnvironmentGroup::orchestrator>();
}

void GSBackendInstaller::Describe(TypeDescription<GSBackendInstaller> type) {
    using Self = GSBackendInstaller;
    type.Base<AbstractServiceInstaller<GSBackend>>()
        .Fields<&Self::baseConfigJson, &Self::configOverlay, &Self::baseState,
                &Self::commonSDKInitializationStrategyType, &Self::identifier, &Self::appSecretVariable,
                &Self::platforms, &Self::buildEnvironments, &Self::editorEnvironments, &Self::currencies,
                &Self::assemblyPaths>();
}
DESCRIBED_TYPE(GSBackendInstaller, "Norvex.GSBackendInstaller")

}
