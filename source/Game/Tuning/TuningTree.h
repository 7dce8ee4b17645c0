#pragma once

#include "Foundation/Value.h"

namespace MatchGame {
class TuningData;
}

namespace Tarrowby {

// Returns the tuning data as a dictionary, for testers to read. Data of an unknown class gives only its id, if it has
// one.
Dictionary TuningTree(const MatchGame::TuningData &data);

}
