#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Where the level editor administers the live configuration.
struct TavroEndpointInfo {
    std::string gameId;
    std::string environmentURL;
    // A secret.
    std::string tavroUserId;

    void FromObject(const Value &value);
};

// The remote switch of the debug tools.
class DebugConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = false;
    // The devices on which the tools stay off, in any letter case.
    std::vector<std::string> BlackList;
    // Null if the configuration that was read last doesn't contain it.
    std::optional<TavroEndpointInfo> productionEndpoint;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DebugConfig> type);

private:
    void ReadBlackList(const Value &devices);
};

}
