#include "Game/Configuration/GenericBlockerSpawnerConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigTexts.h"

namespace Tarrowby {

using namespace Norvex;

void GenericBlockerSpawnerConfig::SpawnBlockData::FromObject(const Value &value) {
    const ConfigReader reader(value);
    ReadText(reader, "variantType", variantType);
    ReadText(reader, "blockType", blockType);
    reader.Read("weight", weight);
}

void GenericBlockerSpawnerConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("enabled", enabled).Read("minimumLevel", minLevel);
    if (const Value *blocks = reader.Find("spawnBlocks"); blocks && blocks->IsList()) {
        spawnBlocksData.clear();
        for (const Value &block : blocks->AsList())
            spawnBlocksData.emplace_back().FromObject(block);
    }
}

void GenericBlockerSpawnerConfig::Describe(TypeDescription<GenericBlockerSpawnerConfig> type) {
    type.Mark(ConfigRootAttribute{"genericBlockerSpawner"});
}
DESCRIBED_TYPE(GenericBlockerSpawnerConfig, "Tarrowby.GenericBlockerSpawnerConfig")
DESCRIBED_TYPE(ConfigRootHandler<GenericBlockerSpawnerConfig>, "Tarrowby.GenericBlockerSpawnerConfigHandler")

}
