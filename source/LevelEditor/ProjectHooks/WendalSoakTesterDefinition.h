#pragma once

#include "LevelEditor/Soak/SoakTesterDefinition.h"

namespace LevelEditor {

// A soak test that can also set how far the player has come.
class WendalSoakTesterDefinition final : public SoakTesterDefinition {
public:
    static constexpr std::string_view SELECT_SOAK_TEST = "Select Where To Save Your Serialized Soak Test";
    static constexpr std::string_view SAVED_JSON_PATH = "{0}/{1}.json";

    // Whether the map shows the way to the next level after each win. Only for levels that are played on the screen.
    bool doAirshipFlow = false;
    // The player's unlocked level from the start of the session on. If it is below 1, the player's own stays.
    int32_t unlockedLevel = -1;
    bool tryLevelMapping = false;

    bool TryLevelMapping() const override { return tryLevelMapping; }
    // Does nothing, as tests are saved as assets.
    void GenerateSerializedJSON() {}

    static void Describe(TypeDescription<WendalSoakTesterDefinition> type);
};

}
