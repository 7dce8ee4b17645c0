/*
 * Fills the entries of two cascade generator configurations from configuration values and names
 * the root of each. Every FromObject copies keys into members, and nested points and curves have a
 * FromObject of their own. Both kinds of entry go through ReadAudience for the settings that
 * decide which players they are for. Values are only copied here, not compared or limited.
 */
#include "Game/Configuration/Tuning/CascadesGeneratorConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void ActivationPointFromObject::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("movesPct", movesPct)
        .Read("movesCount", movesCount)
        .Read("movesDirection", movesDirection)
        .Read("goalsPct", goalsPct)
        .Read("goalsCount", goalsCount)
        .Read("goalsDirection", goalsDirection)
        .Read("numCascades", numCascades)
        .Read("numMoves", numMoves)
        .Read("maxCascadingPieces", maxCascadingPieces)
        .Read("maxSpawnBlocks", maxSpawnBlocks);
    // CascadesGeneratorV2Data::FromObject reads its blocks through the same function, so a change
    // to their format affects both configurations.
    ReadSpawnBlocks(reader, spawnBlocks);
    reader.Read("activateOnIGB", activateOnIGB).Read("indirectMatch", indirectMatch);
}

void ConditionalActivationPointListFromObject::FromObject(const Value &value) {
    const ConfigReader reader(value);
    // A list without "conditions" is for every level. If there are conditions, a bound that they lack is 0.
    if (const ConfigReader bounds = reader.Section("conditions")) {
        // Has to come before the reads, because a bound whose key is absent keeps what is set
        // here: a section with only minStartMoveCount 20 gives {20, 0}.
        conditions = {0, 0};
        bounds.Read("minStartMoveCount", conditions.minStartMoveCount)
            .Read("maxStartMoveCount", conditions.maxStartMoveCount);
    }
    // Read as ActivationPointFromObject, because that type has the FromObject, and then copied
    // into the inherited list. It adds no fields to MatchGame::ActivationPoint, so the copy loses
    // nothing. Without the key the list ends up empty.
    std::vector<ActivationPointFromObject> points;
    reader.Read("activationPointList", points);
    activationPointList.assign(points.begin(), points.end());
}

// textForm concerns only payerTypes and openPortalKey: CascadesGeneratorEntry passes As::TextOnly,
// CascadesGeneratorV2Entry As::OwnText. The cooldowns and desperateBuyCascades belong to the same
// base but are not read here, so each kind of entry has to read them in its own FromObject.
void CascadesEntryBase::ReadAudience(const ConfigReader &reader, As textForm) {
    reader.Read("enabled", enabled)
        .Read("newMechanicsRequired", newMechanicsRequired)
        .Read("newMechanicsDisallowed", newMechanicsDisallowed)
        .Read("maxLTV", maxLTV)
        .Read("minLTV", minLTV)
        .Read("payerTypes", payerTypes, textForm)
        .Read("openPortalKey", openPortalKey, textForm)
        .Read("maxLevel", maxLevel)
        .Read("minLevel", minLevel)
        .Read("minAttempts", minAttempts)
        .Read("maxAttempts", maxAttempts)
        .Read("rainbowRunEnabled", rainbowRunEnabled)
        .Read("minConsecutiveWins", minConsecutiveWins)
        .Read("maxConsecutiveWins", maxConsecutiveWins);
}

void CascadesGeneratorEntry::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("id", id, As::TextOnly)
        .Read("spawnBlockCooldown", spawnBlockCooldown)
        .Read("igbCooldown", igbCooldown)
        .Read("desperateBuyCascades", desperateBuyCascades)
        .Read("activationPointList", activationPointList)
        .Read("conditionalActivationPointLists", conditionalActivationPointLists);
    ReadAudience(reader, As::TextOnly);
    reader.Read("lapsedPayerDays", lapsedPayerDays)
        .Read("postDBenabled", postDBenabled)
        .Read("blockerHitCount", blockerHitCount);
}

void CascadesGeneratorV2Data::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("goalsPct", goalsPct)
        .Read("movesPct", movesPct)
        .Read("numCascades", numCascades)
        .Read("numMoves", numMoves)
        .Read("maxCascadingPieces", maxCascadingPieces)
        .Read("maxSpawnBlocks", maxSpawnBlocks);
    ReadSpawnBlocks(reader, spawnBlocks);
    reader.Read("activateOnIGB", activateOnIGB);
}

// Both flags hold for the whole curve, not for single points. An entry's data has one such curve
// for each difficulty.
void CascadesGeneratorV2Curve::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("capCascadingPieces", capCascadingPieces)
        .Read("limitCascades", limitCascades)
        .Read("activationCurve", activationCurve);
}

void CascadesGeneratorV2Entry::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("id", id)
        .Read("spawnBlockCooldown", spawnBlockCooldown)
        .Read("igbCooldown", igbCooldown)
        .Read("desperateBuyCascades", desperateBuyCascades)
        .Read("data", data);
    ReadAudience(reader, As::OwnText);
}

// The root is V3 although the class has no number, while the class with V2 in its name has the
// root cascadesGeneratorV2. The text has to match the configuration data, so it must not follow a
// renaming of the class.
void CascadesGeneratorConfig::Describe(TypeDescription<CascadesGeneratorConfig> type) {
    type.Mark(ConfigRootAttribute{"cascadesGeneratorV3"});
}
DESCRIBED_TYPE(CascadesGeneratorConfig, "Tarrowby.CascadesGeneratorConfig")
DESCRIBED_TYPE(ConfigRootHandler<CascadesGeneratorConfig>, "Tarrowby.CascadesGeneratorConfigHandler")

void CascadesGeneratorV2Config::Describe(TypeDescription<CascadesGeneratorV2Config> type) {
    type.Mark(ConfigRootAttribute{"cascadesGeneratorV2"});
}
DESCRIBED_TYPE(CascadesGeneratorV2Config, "Tarrowby.CascadesGeneratorV2Config")
DESCRIBED_TYPE(ConfigRootHandler<CascadesGeneratorV2Config>, "Tarrowby.CascadesGeneratorV2ConfigHandler")

}
