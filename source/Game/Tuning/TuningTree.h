#pragma once

#include "Foundation/Value.h"

namespace MatchGame {
class TuningData;
}

namespace Tarrowby {

// All that a record tells a board about its difficulty, for testers to read. Empty for one that says nothing more than
// its id.
Dictionary TuningTree(const MatchGame::TuningData &data);

}
