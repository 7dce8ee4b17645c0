#pragma once

#include "MatchGame/Commands/Command.h"

#include <deque>
#include <map>

namespace MatchGame {

class ICommandBatch;

// Collects the batches of commands that the members of a mechanic list write. Batches that touch different cells are
// played side by side.
class CommandBatchManager {
public:
    enum class BatchType : int32_t {
        NONE,
        SPAWN,
        DROP,
        BREAK,
        SWAP,
        SWAP_BACK,
        MATCH,
        SHAPE_EFFECTOR,
        COLOR_EFFECTOR,
        SEEKER_BREAK,
        SEEKER_MOVE,
        BREAK_OTHER_DEPTH,
        BREAK_NEIGHBOR,
        INCREMENT_MOVE,
        CINNAMON_ROLL,
        BLOCK_SPAWNER_HIT,
        BLOCK_SPAWNER,
        BLOCK_SELF_SPAWNER
    };

    // Opens a group and returns its number. Numbers are not used twice.
    int32_t StartGroup();
    // Closes the group that was opened first.
    void EndGroup();
    // Adds the batch to the group that was opened first. Without an open group it is played like any other command.
    void Add(Command &batch);
    // The group's batches in the order in which they were added. An unknown number throws a MissingKeyError.
    const std::vector<Command *> &GetOrderedCommandBatches(int32_t group) const;
    void Clear();

    // Adds the keys of all cells that the block covers.
    static void AddDependencyTo(ICommandBatch &batch, const BlockModel &block);

private:
    std::map<int32_t, std::vector<Command *>> groups;
    std::deque<int32_t> openGroups;
    int32_t nextGroup = 0;
};

// Base class of commands that can play at the same time as others that change different cells. They do so only if
// commandBatch is set.
class ICommandBatch {
public:
    bool commandBatch = false;
    CommandBatchManager::BatchType batchType = CommandBatchManager::BatchType::NONE;
    // The cells that the batch changes, as keys from CubeToHashKey. A cell may be listed twice.
    std::vector<int32_t> dependencyKeys;

    void AddDependencyKey(int32_t key) { dependencyKeys.push_back(key); }

protected:
    ~ICommandBatch() = default;
    void ClearBatch() {
        commandBatch = false;
        batchType = CommandBatchManager::BatchType::NONE;
        dependencyKeys.clear();
    }
};

}
