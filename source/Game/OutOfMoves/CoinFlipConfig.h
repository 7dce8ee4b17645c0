#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The coin that a player without moves may toss for more.
class CoinFlipConfig final : public Norvex::AbstractConfigRoot {
public:
    struct CoinDefinition {
        bool Enabled = false;
        std::string Id;
        int32_t HeadsMoves = 0;
        int32_t TailsMoves = 0;
        // The coin is offered with the probability A * ln(the level's moves * share of its goals that is left) + B.
        float A = 0;
        float B = 0;

        void FromObject(const Value &value);
    };

    bool Enabled = false;
    int32_t MinLevel = 0;
    // A factor on the probability of every coin, and the bounds of the result.
    float GlobalProbabilityMultiplier = 1;
    float MinimumDisplayProbability = 0;
    float MaximumDisplayProbability = 0.35f;
    // 0 is no limit.
    int32_t CoinFlipsPerLevelAttempt = 1;
    std::vector<CoinDefinition> CoinDefinitions;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<CoinFlipConfig> type);
};

}
