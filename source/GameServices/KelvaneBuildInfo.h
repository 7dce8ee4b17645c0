#pragma once

#include <cstdint>
#include <string_view>

namespace Kelvane::RuZoz {

// Name, version and build time of the game-services client.
struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.RuZoz";
    static constexpr std::string_view Version = "4.58.0+00047";
    // Milliseconds since the Unix epoch.
    static constexpr int64_t BuildTime = 1755698912718;
};

}
