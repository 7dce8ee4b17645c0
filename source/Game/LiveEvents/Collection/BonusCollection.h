#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace Tarrowby {

// A bonus by which collected pieces count more for a time.
struct BonusControl {
    float ScoreMultiplier = 0;
    int64_t ExpireTimeInEpochInSeconds = 0;

    int64_t TimeLeftInSeconds() const;
    // A bonus still counts in its last second.
    bool IsExpired() const;
};

// All active bonuses: the sum of their multipliers, and the time until the last one ends.
struct ActiveBonusEffect {
    float ScoreMultiplier = 0;
    int64_t TimeLeftInSeconds = 0;
};

class BonusCollection {
public:
    virtual ~BonusCollection() = default;

    bool HasActiveBonus();
    virtual ActiveBonusEffect GetActiveBonusEffect();
    // Forgets expired bonuses.
    void RefreshBonuses();

    std::map<std::string, BonusControl> bonusControlsByBonusId;
};

}
