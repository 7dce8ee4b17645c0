/*
 * Changes three of the game's values by the configured perks of the player's league tier. The
 * modifiers keep no state: each call of Apply asks TierPerk anew, so a change of tier takes effect
 * at the next call.
 */
#include "Game/Leagues/LeagueFeatureModifiers.h"

#include "Game/Configuration/LeaguesConfig.h"
#include "Game/Leagues/LeaguesServiceWrapper.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"

#include <algorithm>

namespace Tarrowby {

namespace {

// A forced tier goes before the real one. A perk that can't be converted to a number is logged and
// then counts as missing.
std::optional<float> TierPerk(std::string_view name) {
    const LeaguesConfig &config = *Norvex::Services::Config()->Get<LeaguesConfig>();
    const Norvex::ServiceRef<LeaguesServiceWrapper> league;
    if (!config.enabled || !league->IsActive())
        return std::nullopt;
    const auto *modifier = config.GetTierModifier(league->forcedTier.value_or(league->CurrentTier()), name);
    if (!modifier || modifier->value.IsNull())
        return std::nullopt;
    try {
        return Convert<float>(modifier->value);
    } catch (const Error &) {
        Norvex::CaughtExceptionLogger::Error<LeaguesServiceWrapper>();
        return std::nullopt;
    }
}

// Casting a double beyond the range of int32_t is undefined, hence the clamp first. The cast drops
// the fraction: 7 * 0.5 = 3.5 becomes 3.
int32_t TruncatedPerk(double value) { return int32_t(std::clamp<double>(value, INT32_MIN, INT32_MAX)); }

}

int32_t LeagueTierHeartsFeatureModifier::Apply(int32_t baseValue) const {
    const std::optional<float> factor = TierPerk("heartsCooldown");
    return factor ? TruncatedPerk(float(baseValue) * *factor) : baseValue;
}

int32_t LeagueTierMaxHeartsFeatureModifier::Apply(int32_t baseValue) const {
    return TruncatedPerk(double(baseValue) + TierPerk("maxHearts").value_or(0));
}

float LeagueTimedRewardFeatureModifier::Apply(float baseValue) const {
    return baseValue * TierPerk("timedRewardBoosters").value_or(1);
}

}
