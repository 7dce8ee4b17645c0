#pragma once

#include "LevelEditor/LiveOps/PexlarConfigTavro.h"

namespace LevelEditor {

// The game's kinds of sheets for the live configuration.
struct WendalActionSchemas final : PexlarConfigTavro::ISchemaConstantSource {
    static constexpr std::string_view ECONOMY = "Economy";
    static constexpr std::string_view VIDEO_ADS = "VideoAds";
    static constexpr std::string_view CENTRALIZED_REWARDS = "CentralizedRewards";
};

}
