#pragma once

#include "LevelEditor/Soak/PexlarConfigSoakTester.h"

#include "Foundation/Signal.h"

namespace LevelEditor {

// Asks a service how often players will win a level. The service is told how often the program wins it, and a few facts
// about the level. Each user chooses a model of the service; without one, nothing is asked.
class WinrateRegressorModelRunner {
public:
    // What the service is told about a level.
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

    // The names of the service's models, as it last reported them.
    static const std::vector<std::string> &Models();

    // Makes the request from the eight inputs, in their order. If one of them can't be read, logs that and returns
    // nullopt.
    static std::optional<std::string> ParseInputs(const std::vector<std::string> &modelInputs);
    // Returns the predicted win rate from 0 to 1, or -1 without an answer. Blocks until the service has answered, but
    // no longer than a second.
    static float RunHttpModelRequest(const PexlarConfigSoakTester &config, const std::string &requestParameters);
    static void FetchModels(const PexlarConfigSoakTester &config, const ModelsCallback &success, const Action &failure);
};

}
