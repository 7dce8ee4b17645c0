/*
 * Computes how a simulated rival's score grows. MakeProgress first counts which of the player's
 * points matter to the bot, then adds a gain for time and a gain for those points, each scaled by
 * a fresh random factor, and caps the result.
 */
#include "Game/EventKit/Rivals/ParameterizedLeaderboard.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"

namespace Tarrowby {

using Bot = ParameterizedLeaderboardBot;

int32_t Bot::CountPlayerPoints(int32_t pointsAdded) const {
    const int32_t chance = playerMultipliers.PlayerPointAccumulationChance;
    // From 100 up all points count and from 0 down none do, both without a random draw. In
    // between, each point is drawn for separately.
    if (chance > 99)
        return pointsAdded;
    if (chance < 1)
        return 0;
    int32_t counted = 0;
    for (int32_t point = 0; point < pointsAdded; ++point)
        counted += SharedRandom().NextInt(1, 100) < chance;
    return counted;
}

float Bot::MakeProgress(int64_t timeElapsed, int32_t pointsAdded, int32_t maxPossibleScore) {
    const int32_t counted = CountPlayerPoints(pointsAdded);
    const BotProgressMultipliersMinMaxRange &range = botProgressMultipliersMinMaxRange;
    const float bySecond =
        SharedRandom().NextFloat(range.minPointsPerSecondMultiplier, range.maxPointsPerSecondMultiplier);
    const float byPoint =
        SharedRandom().NextFloat(range.minPointsPerPlayerPointMultiplier, range.maxPointsPerPlayerPointMultiplier);
    const float gained = bySecond * playerMultipliers.PointsPerSecondElapsed * float(timeElapsed) +
                         byPoint * playerMultipliers.PointsPerPlayerPoint * float(counted);
    // With factors of 1, 60 seconds at 0.1 and 4 counted points at 0.5 gain 6 + 2 = 8. A score of
    // 95 with a limit of 100 then stops at 100.
    currentScore = std::min(currentScore + botParams.pointsMultiplier * gained, float(maxPossibleScore));
    return currentScore;
}

std::string Bot::PlayerMultipliers::ToString() const {
    // The rate per second is printed per day, so 0.01 appears as about 864.
    return Format("{{LPD: {0}, PPM: {1}, PAC: {2}}}", PointsPerSecondElapsed * 86400, PointsPerPlayerPoint,
                  PlayerPointAccumulationChance);
}

void Bot::BotProgressMultipliersMinMaxRange::Describe(TypeDescription<BotProgressMultipliersMinMaxRange> type) {
    using Self = BotProgressMultipliersMinMaxRange;
    type.Fields<&Self::minPointsPerSecondMultiplier, &Self::maxPointsPerSecondMultiplier,
                &Self::minPointsPerPlayerPointMultiplier, &Self::maxPointsPerPlayerPointMultiplier>();
}

}
