#pragma once

#include "LevelEditor/Soak/PexlarConfigSoakTester.h"

#include "Foundation/Signal.h"

namespace LevelEditor {

// Asks a service how often players will win a level, from how often the program wins it and a few facts. Each user
// chooses the service's model; without one nothing is asked.
class WinrateRegressorModelRunner {
public:
    // What the service gets to know of a level.
    struct ModelRequestData {
        float winrate = 0;
        std::string difficulty;
        int32_t gameMode = 0;
        int32_t numColors = 0;
        int32_t goalCount = 0;
        int32_t conveyorBelt = 0;
        int32_t chocolate = 0;
        int32_t fruitRoll = 0;

        std::string ToJson() const;
    };
    using ModelsCallback = std::function<void(const std::vector<std::string> &models)>;

    // The names of the service's models, as it last told them.
    static const std::vector<std::string> &Models();

    // The request for the eight facts in their order. None, and a line in the log, when one can't be read.
    static std::optional<std::string> ParseInputs(const std::vector<std::string> &modelInputs);
    // From 0 to 1, or -1 without an answer. It waits for that, but no longer than a second.
    static float RunHttpModelRequest(const PexlarConfigSoakTester &config, const std::string &requestParameters);
    static void FetchModels(const PexlarConfigSoakTester &config, const ModelsCallback &success, const Action &failure);
};

}
