#pragma once

#include "MatchGame/Commands/CommandBatchManager.h"

#include <span>

namespace MatchGame {

// Returns, for each batch, the earlier batches that must be over before it starts: the one before it on each cell that
// it touches. But drops on a common cell start together, and so do a break and what it sets off.
std::vector<std::vector<size_t>> FindBatchDependencies(std::span<Command *const> batches);

}
