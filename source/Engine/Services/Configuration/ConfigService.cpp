/*
 * Overlays the configuration of the game services on the one that came with the app, and passes
 * the result on to the roots. The constructor reads the base part and waits for the client. From
 * then on, each change runs through OnConfigChange into Update, which merges, updates the roots
 * and sends the event, in this order. The pending change travels between the two in
 * currentConfigChangeArgs.
 */
#include "Engine/Services/Configuration/ConfigService.h"

#include "CommonSdk/Data/Overlay.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>

namespace Norvex {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::OverlayUtils;

namespace {

constexpr std::string_view NOT_INITIALIZED_ERROR = "Attempted to access root ({0}) before initialization is complete!";
constexpr std::string_view NONEXISTENT_ROOT_ERROR = "Attempted to access root ({0}), but it doesn't exist!";

// Without a dot, find returns npos and the whole key is kept; ".x" gives an empty root key, which
// ExtractConfigRootKeys drops.
std::string_view GetRootKey(std::string_view fullKey) { return fullKey.substr(0, fullKey.find('.')); }

// Returns "game" and "store" for "game.timeScale", "game.maxEpisodes" and "store".
std::vector<std::string> ExtractConfigRootKeys(const std::vector<std::string> &keys) {
    std::vector<std::string> rootKeys;
    for (const std::string &key : keys) {
        const std::string_view rootKey = GetRootKey(key);
        if (!rootKey.empty() && std::ranges::find(rootKeys, rootKey) == rootKeys.end())
            rootKeys.emplace_back(rootKey);
    }
    return rootKeys;
}

}

ConfigService::ConfigService(const Config &config, ConfigRootCache &rootCache, TypedLogger &typedLogger)
    : roots(config.Roots), rootCache(rootCache), typedLogger(typedLogger) {
    baseConfig = ReadBaseConfiguration(ContentLoader::Current(), config.BaseConfig);
    if (ClientFuture *client = Services::Container().Resolve<ClientFuture>())
        client->WithValue(Delegate(this, &ConfigService::OnClientReady));
}

void ConfigService::OnClientReady(gs::Client *const &client) {
    if (!client)
        return;
    // Set first, because Update takes the configuration from it and Get returns null without it.
    backend = client;
    backend->OnConfigChange.Add(Delegate(this, &ConfigService::OnConfigChange));
    // The roots must exist, with their first values, before Update can fill them.
    rootCache.Initialize(backend->Config(), roots);
    Update();
}

void ConfigService::OnConfigChange(const std::shared_ptr<ConfigChangedArgs> &args) {
    currentConfigChangeArgs = args;
    // The keys are replaced in the shared object, so receivers of the ConfigChangeEvent see the
    // root keys, too.
    if (args)
        args->KeysModified = ExtractConfigRootKeys(args->KeysModified);
    Update();
}

void ConfigService::Update() {
    // Taken out and cleared, so that a later direct call of Update isn't limited to the keys of an
    // old change.
    const std::shared_ptr<ConfigChangedArgs> change = std::exchange(currentConfigChangeArgs, nullptr);
    // The overlay goes into a clone, so baseConfig stays the same for the next merge.
    currentConfig = Data::Clone(baseConfig);
    try {
        OverlayUtils::Apply(currentConfig, Require(backend, "client").Config());
    } catch (...) {
        // After an error, the roots are still updated from what the tree holds by then.
        CaughtExceptionLogger::Error<ConfigService>();
    }
    rootCache.Update(currentConfig, change ? change->KeysModified : std::vector<std::string>());
    Services::Event()->Dispatch(ConfigChangeEvent(change));
}

void ConfigService::ReportMissing(const Type &type) const {
    typedLogger.Error({Format(backend ? NONEXISTENT_ROOT_ERROR : NOT_INITIALIZED_ERROR, type.FullName()),
                       CallSite("Get", std::source_location::current())});
}

void ConfigService::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::BaseConfig, &Config::Roots>();
}

void ConfigService::Describe(TypeDescription<ConfigService> type) {
    type.Constructor<const Config &, ConfigRootCache &, TypedLogger &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(ConfigService, "Norvex.Service.ConfigService")

}
