#pragma once

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "GameServices/Client.h"

namespace Norvex {

class TypedLogger;

// The live configuration: the one that came with the app, merged with that of the game services. Code asks for typed
// roots, which exist as soon as the client of the game services is ready:
//
//     if (const auto clubs = Services::Config()->Get<ClubsConfig>())
//         Invite(clubs->maxMembers);
class ConfigService : public Target {
public:
    struct Config {
        static void Describe(TypeDescription<Config> type);

        // A JSON file below content/, or a name such as "roots": then all folders of this name are read.
        std::string BaseConfig;
        std::vector<Ref<ConfigRootHandlerBase>> Roots;
    };

    ConfigService(const Config &config, ConfigRootCache &rootCache, TypedLogger &typedLogger);
    static void Describe(TypeDescription<ConfigService> type);

    // Returns the root with the class or interface T. If there is none, or the client isn't ready yet, logs an error
    // and returns null. The object stays the same, and is read again at every change.
    template <typename T>
    T *Get() const {
        T *const root = backend ? rootCache.TryGet<T>() : nullptr;
        if (!root)
            ReportMissing(Type::Of<T>());
        return root;
    }

    // Null before the client is ready; a new tree after every change. Don't change it.
    const Dictionary &CurrentConfig() const { return currentConfig; }
    // Merges CurrentConfig() anew, updates the roots and sends a ConfigChangeEvent.
    void Update();

private:
    using ConfigChangedArgs = gs::configuration::ConfigChangedArgs;

    void OnClientReady(gs::Client *const &client);
    void OnConfigChange(const std::shared_ptr<ConfigChangedArgs> &args);
    void ReportMissing(const Type &type) const;

    const std::vector<Ref<ConfigRootHandlerBase>> roots;
    ConfigRootCache &rootCache;
    TypedLogger &typedLogger;
    Dictionary baseConfig;
    Dictionary currentConfig = nullptr;
    std::shared_ptr<ConfigChangedArgs> currentConfigChangeArgs;
    gs::Client *backend = nullptr;
};

}
