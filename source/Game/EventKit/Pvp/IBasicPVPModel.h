#pragma once

#include "Engine/LiveEvents/IEventModel.h"

#include <memory>
#include <string>
#include <vector>

namespace Tarrowby {

class BasePVPState;

struct PVPLeaderboardPlace {
    bool isLocalPlayer = false;
    // From 1.
    int32_t rank = 0;
    // The score.
    int32_t progress = 0;
    std::string name;
    // Else it is not known whose place it is, and the rest says nothing.
    bool hasPlayer = true;
};

// A competition that keeps something in the player's state.
class IBasicPVPModel : public virtual Norvex::IEventModel {
public:
    // Of its own kind, under its id. Never none.
    virtual std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const = 0;
    // Appends who else grants rewards that are shown with its own, after its ranking.
    virtual void AddCustomRewardSourcesAfterLeaderboard(std::vector<Norvex::IRewardSource *> &) {}
    virtual bool DisplayRankOnFeaturedBanner() const { return true; }
    // The player's group.
    virtual std::vector<PVPLeaderboardPlace> GetLeaderboardList() const { return {}; }
};

}
