/*
 * Reads the settings for the factor that changes the number of moves. One chain in
 * EveryoneHardDeltaEntry fills its own fields and the inherited ones, and the tiered changes read
 * themselves as nested objects. Nothing is calculated or limited here.
 */
#include "Game/Configuration/Tuning/EveryoneHardDeltaConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// Both periods count from the unlocking, so they overlap instead of adding up: with tier1Period
// 3600 and tier2Period 7200, the second tier covers only the second hour.
void UnlockedEpisodeTieredMoveChange::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("tier1Modification", tier1Modification)
        .Read("tier1Period", tier1Period)
        .Read("tier2Modification", tier2Modification)
        .Read("tier2Period", tier2Period);
}

// The switches and the values they belong to are read independently, so eocEnabled can be true
// while eoc is empty, and the reverse; whoever uses the entry has to look at both. There is a
// minLevel but no maxLevel, so an entry has no upper end.
void EveryoneHardDeltaEntry::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("id", id)
        .Read("winstreakMoveChange", winstreakMoveChange)
        .Read("enabled", enabled)
        .Read("beforeEocEnabled", beforeEocEnabled)
        .Read("eocEnabled", eocEnabled)
        .Read("rainbowRunEnabled", rainbowRunEnabled)
        .Read("winstreakMoveChangeEnabled", winstreakMoveChangeEnabled)
        .Read("minLevel", minLevel)
        .Read("beforeEoc", beforeEoc)
        .Read("eoc", eoc)
        .Read("rainbowRun", rainbowRun)
        .Read("maxLTV", maxLTV)
        .Read("minLTV", minLTV)
        .Read("lapsedCooldownDays", lapsedCooldownDays)
        .Read("lapsedDaysRequired", lapsedDaysRequired)
        .Read("cappedPostProcessLapsed", cappedPostProcessLapsed)
        .Read("changeMin", changeMin)
        .Read("changeMax", changeMax)
        .Read("payerTypes", payerTypes)
        .Read("openPortalKey", openPortalKey)
        .Read("avgWinsEvalDays", avgWinsEvalDays)
        .Read("avgWinsModifier", avgWinsModifier)
        .Read("purchasesModifier", purchasesModifier)
        .Read("newContentModifier", newContentModifier)
        .Read("newSessionCooldownHours", newSessionCooldownHours)
        .Read("newSessionModifier", newSessionModifier)
        .Read("consecutiveWinsModifier", consecutiveWinsModifier)
        .Read("consecutiveLossesModifier", consecutiveLossesModifier)
        .Read("lapsedModifier", lapsedModifier);
}

void EveryoneHardDeltaConfig::Describe(TypeDescription<EveryoneHardDeltaConfig> type) {
    type.Mark(ConfigRootAttribute{"everyoneHardDeltaV2"});
}
DESCRIBED_TYPE(EveryoneHardDeltaConfig, "Tarrowby.EveryoneHardDeltaConfig")
DESCRIBED_TYPE(ConfigRootHandler<EveryoneHardDeltaConfig>, "Tarrowby.EveryoneHardDeltaConfigHandler")

}
