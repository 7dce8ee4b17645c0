/*
 * Reads the switch, the first level and the weighted blocks for extra blockers, and registers this
 * configuration root together with a plain ConfigRootHandler for it.
 */
#include "Game/Configuration/GenericBlockerSpawnerConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void GenericBlockerSpawnerConfig::SpawnBlockData::FromObject(const Value &value) {
    ConfigReader(value).Read("variantType", variantType).Read("blockType", blockType).Read("weight", weight);
}

void GenericBlockerSpawnerConfig::FromObject(const Value &value) {
    // Two keys differ from their members: "minimumLevel" fills minLevel, and "spawnBlocks" fills
    // spawnBlocksData.
    ConfigReader(value).Read("enabled", enabled).Read("minimumLevel", minLevel).Read("spawnBlocks", spawnBlocksData);
}

void GenericBlockerSpawnerConfig::Describe(TypeDescription<GenericBlockerSpawnerConfig> type) {
    type.Mark(ConfigRootAttribute{"genericBlockerSpawner"});
}
DESCRIBED_TYPE(GenericBlockerSpawnerConfig, "Tarrowby.GenericBlockerSpawnerConfig")
DESCRIBED_TYPE(ConfigRootHandler<GenericBlockerSpawnerConfig>, "Tarrowby.GenericBlockerSpawnerConfigHandler")

}
