/*
 * Answers questions about a board from whichever source is present. A board or goals set by hand
 * win over those of the simulator, and without a simulator the block callbacks and inputs come to
 * nothing.
 */
#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"

namespace BoardPowers {

const std::vector<Ref<PowerModuleDefinition>> *
PowerCustomModuleMap::Get(const SupplyDefinition *supplyDefinition) const {
    const auto found = customModules.find(supplyDefinition);
    return found == customModules.end() ? nullptr : &found->second;
}

void PowerCustomModuleMap::Add(const SupplyDefinition *supplyDefinition,
                               const std::vector<Ref<PowerModuleDefinition>> &modules) {
    // A null supply is dropped, so Add makes no entry that Get(nullptr) could find.
    if (!supplyDefinition)
        return;
    // The list is created at the first call and extended by later ones. Duplicates stay: adding
    // the same module twice leaves two entries.
    auto &present = customModules[supplyDefinition];
    present.insert(present.end(), modules.begin(), modules.end());
}

MatchGame::BoardModel *IPowersBoardCommunicator::BoardModel() const {
    return boardModel || !simulator ? boardModel : &simulator->Board();
}

const MatchGame::BlockGoalSet *IPowersBoardCommunicator::BlockGoalSet() const {
    return blockGoalSet || !simulator ? blockGoalSet.get() : simulator->GetBlockGoalSet();
}

void IPowersBoardCommunicator::AddOnPostBlockBreak(const BlockBreakCallback &onBlockBreak) {
    if (simulator)
        simulator->onPostBreakBlock.Add(onBlockBreak);
}

void IPowersBoardCommunicator::RemoveOnPostBlockBreak(const BlockBreakCallback &onBlockBreak) {
    if (simulator)
        simulator->onPostBreakBlock.Remove(onBlockBreak);
}

// True only for a tile that exists and is empty. A cell without a tile gives false, so callers
// must handle it themselves.
bool IPowersBoardCommunicator::SkipEmptyTile(const Vector2Int &gridKey, bool allowEmptyTile) const {
    const MatchGame::BoardModel *board = allowEmptyTile ? nullptr : BoardModel();
    const MatchGame::TileModel *tile = board ? board->TryGetTileModel(gridKey) : nullptr;
    return tile && tile->isEmpty;
}

std::span<const std::unique_ptr<MatchGame::Input>> IPowersBoardCommunicator::Inputs() const {
    if (!simulator)
        return {};
    return simulator->Inputs();
}

}
