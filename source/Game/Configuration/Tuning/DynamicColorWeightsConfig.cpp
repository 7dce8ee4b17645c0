/*
 * Reads how far a level's colour weights move towards its dynamic weights, and for whom.
 * DynamicColorWeightsEntry takes its own fields and those of its two base types in one chain, so a
 * field added to a base also needs a line there. Curves are neither sorted nor checked, so the
 * data itself must list them in rising order.
 */
#include "Game/Configuration/Tuning/DynamicColorWeightsConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void AttemptsData::FromObject(const Value &value) {
    ConfigReader(value).Read("attempts", attempts).Read("changeRatio", changeRatio);
}

// The list sits in an object of its own: {"curve": [{"attempts": 3, "changeRatio": 20}]} gives one
// point, at 3 attempts.
void AttemptsDataCurve::FromObject(const Value &value) { ConfigReader(value).Read("curve", curve); }

void TimeGapData::FromObject(const Value &value) {
    ConfigReader(value).Read("timeGap", timeGap).Read("changeRatio", changeRatio);
}

void TimeGapDataCurve::FromObject(const Value &value) { ConfigReader(value).Read("curve", curve); }

// With hours 72 and untilWinsRatios [40, 20], a player back after three days gets 40 until his
// first win, then 20 until his second.
void ReturningPlayerData::FromObject(const Value &value) {
    ConfigReader(value).Read("hours", hours).Read("untilWinsRatios", untilWinsRatios);
}

void DynamicColorWeightsEntry::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("id", id)
        .Read("attemptsData", attemptsData)
        .Read("enabled", enabled)
        .Read("maxLevel", maxLevel)
        .Read("minLevel", minLevel)
        .Read("rainbowRunEnabled", rainbowRunEnabled)
        .Read("maxLTV", maxLTV)
        .Read("minLTV", minLTV)
        .Read("payerTypes", payerTypes)
        .Read("lapsedPayerDays", lapsedPayerDays)
        .Read("pgbChangeRatio", pgbChangeRatio)
        .Read("pgbCooldown", pgbCooldown)
        .Read("returningPlayerData", returningPlayerData)
        .Read("timeGapCurve", timeGapCurve)
        .Read("avgWinsEvalDays", avgWinsEvalDays)
        .Read("avgWinsModifier", avgWinsModifier)
        .Read("consecutiveWinsModifier", consecutiveWinsModifier)
        .Read("newSessionCooldownHours", newSessionCooldownHours)
        .Read("newSessionModifier", newSessionModifier)
        .Read("purchasesModifier", purchasesModifier);
}

void DynamicColorWeightsConfig::Describe(TypeDescription<DynamicColorWeightsConfig> type) {
    type.Mark(ConfigRootAttribute{"dynamicColorWeightsV2"});
}
DESCRIBED_TYPE(DynamicColorWeightsConfig, "Tarrowby.DynamicColorWeightsConfig")
DESCRIBED_TYPE(ConfigRootHandler<DynamicColorWeightsConfig>, "Tarrowby.DynamicColorWeightsConfigHandler")

}
