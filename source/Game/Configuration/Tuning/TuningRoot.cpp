/*
 * Turns the "spawnBlocks" list of a tuning entry into the simulator's spawn data.
 */
#include "Game/Configuration/Tuning/TuningRoot.h"

namespace Tarrowby {

using namespace Norvex;

void ReadSpawnBlocks(const ConfigReader &reader, std::vector<MatchGame::SpawnData> &spawnBlocks) {
    const Value *list = reader.Find("spawnBlocks");
    // A missing key or a number keeps the caller's blocks, whereas an empty list clears them.
    if (!list || !(list->IsList() || list->IsDictionary() || list->IsText()))
        return;
    // Filled apart from the caller's list, so that an item that throws leaves that list unchanged.
    std::vector<MatchGame::SpawnData> read;
    for (const Value &item : list->AsList()) {
        MatchGame::SpawnData &spawn = read.emplace_back();
        ConfigReader(item.AsDictionary())
            .Read("blockType", spawn.blockType, As::ConvertedText)
            .Read("variantType", spawn.variantType, As::ConvertedText)
            .Read("weight", spawn.weight);
    }
    spawnBlocks = std::move(read);
}

}
