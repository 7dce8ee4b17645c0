/*
 * Sorts command batches into numbered groups. Open groups form a queue: with groups 0 and 1 open,
 * Add fills group 0 until EndGroup closes it, and then group 1.
 */
#include "MatchGame/Commands/CommandBatchManager.h"

namespace MatchGame {

int32_t CommandBatchManager::StartGroup() {
    // The empty list is made at once, so a group that never receives a batch can still be looked
    // up.
    groups.emplace(nextGroup, std::vector<Command *>());
    openGroups.push_back(nextGroup);
    return nextGroup++;
}

void CommandBatchManager::EndGroup() {
    if (!openGroups.empty())
        openGroups.pop_front();
}

void CommandBatchManager::Add(Command &batch) {
    // ICommandBatch isn't a base of Command, so this cast goes across the object's classes and
    // gives null for a command that is no batch.
    const auto *asBatch = dynamic_cast<const ICommandBatch *>(&batch);
    if (!openGroups.empty() && asBatch && asBatch->commandBatch)
        groups[openGroups.front()].push_back(&batch);
}

const std::vector<Command *> &CommandBatchManager::GetOrderedCommandBatches(int32_t group) const {
    const auto found = groups.find(group);
    if (found == groups.end())
        throw MissingKeyError("There is no command batch group " + std::to_string(group));
    return found->second;
}

void CommandBatchManager::Clear() {
    // nextGroup keeps counting, so a number from before the call throws and can't reach a newer
    // group.
    groups.clear();
    openGroups.clear();
}

void CommandBatchManager::AddDependencyTo(ICommandBatch &batch, const BlockModel &block) {
    // Rows count downwards while the cell's y falls: offset (1, 2) from cell (4, 5) gives (5, 3).
    for (const Vector2Int &offset : GridCells(block.GridSize()))
        batch.AddDependencyKey(CubeToHashKey(block.cubeKey + Vector3Int(offset.x, -offset.y)));
}

}
