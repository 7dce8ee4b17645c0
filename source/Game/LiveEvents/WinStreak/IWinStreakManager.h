#pragma once

#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"

#include "Engine/Utilities/Future.h"

#include <string>
#include <vector>

namespace Hostside {
class Sprite;
}

namespace Tarrowby {

// Tells which tier the player's wins in a row have reached, and which boosters it brings to the next level.
class IWinStreakManager {
public:
    virtual ~IWinStreakManager() = default;
    // Whether the level that the player has chosen counts for a streak.
    virtual bool CanApplyOnLevel() const = 0;
    // Counts from 1.
    virtual int32_t GetCurrentTier() const = 0;
    virtual std::vector<std::string> GetCurrentTierBoosters() const = 0;
    // The pointer itself is null if no tier applies.
    virtual std::shared_ptr<Norvex::Future<Ref<Hostside::Sprite>>> GetCurrentTierSprite() = 0;
    virtual std::vector<IWinStreakEventModel *> GetActiveWinStreaks() const { return {}; }
};

}
