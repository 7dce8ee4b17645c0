#pragma once

#include "MatchGame/Simulator/TuningData.h"

#include <memory>

namespace Tarrowby {

// What the live configuration changes about single levels.
class ILevelDeltas {
public:
    virtual ~ILevelDeltas() = default;
    // The changes of this level in the world that the player is in. Null for a level without changes, and while such
    // changes are switched off.
    virtual std::shared_ptr<MatchGame::Tuning::LevelDelta> DeltaOf(int32_t levelId) const = 0;
};

}
