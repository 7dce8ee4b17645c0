#pragma once

#include "LevelEditor/Soak/SoakTesterDefinition.h"

namespace LevelEditor {

// A soak test that also says how far the player has come.
class WendalSoakTesterDefinition final : public SoakTesterDefinition {
public:
    static constexpr std::string_view SELECT_SOAK_TEST = "Select Where To Save Your Serialized Soak Test";
    static constexpr std::string_view SAVED_JSON_PATH = "{0}/{1}.json";

    // After a win on the screen, the map shows the way to the next level.
    bool doAirshipFlow = false;
    // From the start of the session on; below 1 it stays as it is.
    int32_t unlockedLevel = -1;
    bool tryLevelMapping = false;

    bool TryLevelMapping() const override { return tryLevelMapping; }
    // Tests are saved as assets. There is no other form of them to write yet.
    void GenerateSerializedJSON() {}

    static void Describe(TypeDescription<WendalSoakTesterDefinition> type);
};

}
