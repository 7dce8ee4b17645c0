#pragma once

#include "Foundation/Value.h"

namespace MatchGame {
class TuningData;
}

namespace Tarrowby {

// All that a record tells a board about its difficulty, for testers to read. Empty for a record of an unknown class
// without an id.
Dictionary TuningTree(const MatchGame::TuningData &data);

}
