#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "GameServices/OptionalText.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {

// Starts the client of the game services, and ends it in the destructor. The app does not count as initialised until
// the client is ready, which needs no connection to the backend.
class GSBackend : public Target {
public:
    struct Config {
        // The name under which the client is registered; empty for the default.
        std::string identifier;
        Ref<EnvironmentData> environmentData;
        std::shared_ptr<BlockadeToken> token;
        std::vector<std::string> currencies;
        std::vector<std::string> assemblyPaths;
        // The configuration and the player's first state that came with the app.
        Dictionary baseConfig;
        Dictionary baseState;
        bool disableConfigUpdates = false;
        // Replaces single settings of the descriptor, from which the client is started.
        Dictionary descriptorOverrides;
        std::string appSecret;
    };

    explicit GSBackend(const Config &config);
    ~GSBackend() override;
    static void Describe(TypeDescription<GSBackend> type);

    // Always empty, since the player's id is not known here.
    static gs::OptionalText GetPlayerIdString() { return std::nullopt; }

private:
    gs::OptionalText Identifier() const;
    void BuildDescriptor();
    void Start();
    void OnClientReady();

    const Config config;
    const Ref<PlatformData> platformData;
    Dictionary descriptor;
    bool isStarted = false;
};

}
