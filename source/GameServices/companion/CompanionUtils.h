#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

namespace gs::companion {

struct CompanionSetting {
    // The port for datagrams in both directions.
    static constexpr uint16_t PELLOQ_COMPANION_PORT = 53474;
};

// The format of the messages to and from the companion, a developer's tool on a desktop.
class CompanionUtils {
public:
    static constexpr std::string_view BROADCAST_SIGNATURE_KEY = "signature";
    static constexpr std::string_view BROADCAST_SIGNATURE = "companion";
    static constexpr std::string_view ID_KEY = "id";
    static constexpr std::string_view COMPANION_MSG_ANNOUNCE = "companion";
    static constexpr std::string_view CONFIG_KEY = "config";
    static constexpr std::string_view METRICS_KEY = "metrics";
    static constexpr std::string_view IP_KEY = "ip";
    static constexpr std::string_view PORT_KEY = "port";
    static constexpr std::string_view OVERLAY_KEY = "overlay";
    static constexpr std::string_view MODIFY_CONFIG_KEY = "modifyConfig";

    // A message is its length, the highest byte first, and its JSON text.
    static constexpr size_t LENGTH_SIZE = 4;
    static Bytes Frame(const Value &message);

    static bool FromCompanionApp(const Value &message);
    static bool IsAnnounceMsg(const Value &message);
    // Returns a copy of the values at the key paths. A dictionary in keyPaths selects keys further down, any other
    // value selects the whole subtree.
    static Dictionary GetConfigFromKeyPaths(const Dictionary &config, const Dictionary &keyPaths);
};

}
