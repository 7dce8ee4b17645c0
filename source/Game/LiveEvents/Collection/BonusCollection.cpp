/*
 * Keeps timed score bonuses by id and adds up those still running; both queries first drop expired
 * entries, so they change the map they read.
 */
#include "Game/LiveEvents/Collection/BonusCollection.h"

#include "Foundation/TimeLeft.h"

namespace Tarrowby {

int64_t BonusControl::TimeLeftInSeconds() const {
    return std::max<int64_t>(0, SecondsLeft(ExpireTimeInEpochInSeconds));
}
bool BonusControl::IsExpired() const { return SecondsLeft(ExpireTimeInEpochInSeconds) < 0; }

bool BonusCollection::HasActiveBonus() {
    RefreshBonuses();
    return !bonusControlsByBonusId.empty();
}

ActiveBonusEffect BonusCollection::GetActiveBonusEffect() {
    RefreshBonuses();
    ActiveBonusEffect effect;
    for (const auto &[id, bonus] : bonusControlsByBonusId) {
        // The multipliers add up but the times don't: 0.5 for 60 seconds and 1 for 20 seconds give
        // 1.5 and 60 seconds.
        effect.ScoreMultiplier += bonus.ScoreMultiplier;
        effect.TimeLeftInSeconds = std::max(effect.TimeLeftInSeconds, bonus.TimeLeftInSeconds());
    }
    return effect;
}

void BonusCollection::RefreshBonuses() {
    std::erase_if(bonusControlsByBonusId, [](const auto &bonus) { return bonus.second.IsExpired(); });
}

}
