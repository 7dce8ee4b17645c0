/*
 * Works out which batches must wait for which, from the cells that they list. It goes through them
 * in order and remembers the last batch on each cell. A later batch on that cell waits for it or,
 * if GoTogether allows both to start at once, takes over what it waits for. Dependencies therefore
 * point only to earlier batches and can't form a circle.
 */
#include "MatchGame/Presentation/CommandBatches.h"

#include <unordered_map>

namespace MatchGame {

namespace {

using BatchType = CommandBatchManager::BatchType;

// Whether a batch starts together with an earlier one, though both touch the same cell.
bool GoTogether(BatchType earlier, BatchType later) {
    switch (earlier) {
    case BatchType::DROP:
        return later == BatchType::DROP;
    case BatchType::BREAK:
        return later == BatchType::SHAPE_EFFECTOR || later == BatchType::COLOR_EFFECTOR ||
               later == BatchType::BREAK_OTHER_DEPTH;
    case BatchType::BREAK_OTHER_DEPTH:
        return later == BatchType::BREAK;
    default:
        return false;
    }
}

}

std::vector<std::vector<size_t>> FindBatchDependencies(std::span<Command *const> batches) {
    std::vector<std::vector<size_t>> dependencies(batches.size());
    std::unordered_map<int32_t, size_t> lastOnCell;
    for (size_t i = 0; i < batches.size(); i++) {
        const auto &batch = dynamic_cast<const ICommandBatch &>(*batches[i]);
        std::vector<size_t> &own = dependencies[i];
        for (int32_t key : batch.dependencyKeys) {
            const auto [last, isFirst] = lastOnCell.try_emplace(key, i);
            const size_t before = std::exchange(last->second, i);
            // Nothing to wait for: no earlier batch touches the cell, or this batch lists it twice.
            if (isFirst || before == i)
                continue;
            // Already complete, as `before` is less than i. If batch 0 is a break and 1 and 2 are
            // drops on its cell, 1 gets {0}, and 2 copies {0} instead of waiting for 1.
            const std::vector<size_t> &shared = dependencies[before];
            if (GoTogether(dynamic_cast<const ICommandBatch &>(*batches[before]).batchType, batch.batchType))
                own.insert(own.end(), shared.begin(), shared.end());
            else
                own.push_back(before);
        }
        std::sort(own.begin(), own.end());
        own.erase(std::unique(own.begin(), own.end()), own.end());
    }
    return dependencies;
}

}
