#pragma once

#include "MatchGame/Simulator/TuningData.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An event that has blocks of its own spawned on the board.
class IBlockSpawningEvent : public virtual Norvex::IEventModel {
public:
    virtual std::vector<MatchGame::SpawnData> SpawnBlocks() const = 0;
};

}
