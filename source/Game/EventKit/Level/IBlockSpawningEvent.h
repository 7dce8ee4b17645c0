#pragma once

#include "MatchGame/Simulator/TuningData.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An event whose own blocks come in with the pieces.
class IBlockSpawningEvent : public virtual Norvex::IEventModel {
public:
    virtual std::vector<MatchGame::SpawnData> SpawnBlocks() const = 0;
};

}
