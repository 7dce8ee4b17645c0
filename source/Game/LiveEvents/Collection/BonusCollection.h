#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace Tarrowby {

// For a time, what is collected counts more.
struct BonusControl {
    float ScoreMultiplier = 0;
    // In Unix time, like everything here.
    int64_t ExpireTimeInEpochInSeconds = 0;

    int64_t TimeLeftInSeconds() const;
    // In its last second it still counts.
    bool IsExpired() const;
};

// All that count now: the sum of their multipliers, and the time until the last one ends.
struct ActiveBonusEffect {
    float ScoreMultiplier = 0;
    int64_t TimeLeftInSeconds = 0;
};

class BonusCollection {
public:
    virtual ~BonusCollection() = default;

    bool HasActiveBonus();
    virtual ActiveBonusEffect GetActiveBonusEffect();
    // Forgets those that have expired.
    void RefreshBonuses();

    // By their ids.
    std::map<std::string, BonusControl> bonusControlsByBonusId;
};

}
