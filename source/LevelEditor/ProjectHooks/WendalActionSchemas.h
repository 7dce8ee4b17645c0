#pragma once

#include "LevelEditor/LiveOps/PexlarConfigTavro.h"

namespace LevelEditor {

// The names of the schemas for the game's spreadsheets.
struct WendalActionSchemas final : PexlarConfigTavro::ISchemaConstantSource {
    static constexpr std::string_view ECONOMY = "Economy";
    static constexpr std::string_view VIDEO_ADS = "VideoAds";
    static constexpr std::string_view CENTRALIZED_REWARDS = "CentralizedRewards";
};

}
