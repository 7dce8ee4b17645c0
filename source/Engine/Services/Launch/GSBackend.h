#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "GameServices/Client.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {

// Starts the client of the game services. Until that is ready, the app does not count as initialised.
class GSBackend : public Target {
public:
    struct Config {
        // The name under which the client is registered; empty for the usual one.
        std::string identifier;
        Ref<EnvironmentData> environmentData;
        std::shared_ptr<BlockadeToken> token;
        std::vector<std::string> currencies;
        std::vector<std::string> assemblyPaths;
        // What came with the app.
        Dictionary baseConfig;
        Dictionary baseState;
        bool disableConfigUpdates = false;
        // Laid over the descriptor from which the client starts.
        Dictionary descriptorOverrides;
        std::string appSecret;
    };

    explicit GSBackend(const Config &config);
    static void Describe(TypeDescription<GSBackend> type);

private:
    void OnClientReady();

    const Config config;
    const std::shared_ptr<gs::Client> client;
};

}
