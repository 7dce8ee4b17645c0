#pragma once

#include "MatchGame/Commands/CommandBatchManager.h"

#include <span>

namespace MatchGame {

// For every batch of a group, in the order in which they were written, those before it that have to be over first:
// two that touch a common cell play one after the other. Some kinds may share a cell: drops, and a break with what
// it sets off. Such a batch starts together with the one before it on that cell.
std::vector<std::vector<size_t>> FindBatchDependencies(std::span<Command *const> batches);

}
