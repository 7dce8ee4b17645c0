#pragma once

#include "MatchGame/Commands/CommandBatchManager.h"

#include <span>

namespace MatchGame {

// Returns, for each batch of a group, the earlier batches that must be over before it starts: two batches that touch a
// common cell are played one after the other. Some types may share a cell: drops, and a break with what it sets off.
// Such a batch starts together with the one before it on that cell.
std::vector<std::vector<size_t>> FindBatchDependencies(std::span<Command *const> batches);

}
