#pragma once

#include "Game/Map/Island/BaseLevelIsland.h"
#include "Game/Player/ILevelProgression.h"

namespace Tarrowby {

// The world of the tier challenge. It has no map, only the challenge's screen. This class tells the screen when to
// redraw the cake.
class IslandTierChallenge final : public BaseLevelIsland {
public:
    int32_t Type() const override { return WorldType::TIER_CHALLENGE; }
    std::string DisplayName() const override { return {}; }
    Routine Load(int32_t theId) override;
    Routine EnterFlow() override;
    void RepositionIsland(bool, bool, float) override {}

    static void Describe(TypeDescription<IslandTierChallenge> type);

protected:
    Routine LoadLevels() override;
};

}
