#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Sees to it that a player on the map gets at most one offer per turn that he has not asked for, be it from a campaign
// or from a popup of the game. A turn lasts until the next level begins, or until he returns after an absence.
class UnaskedOffers final : public Target {
public:
    UnaskedOffers();

    bool HasBeenMade() const { return hasBeenMade; }
    // Whether an offer may still be made in this turn. Counts it as made, so the next call returns false.
    bool TakeTurn() { return !std::exchange(hasBeenMade, true); }

    static void Describe(TypeDescription<UnaskedOffers> type);

private:
    void OnOffer() { hasBeenMade = true; }
    void BeginAnew() { hasBeenMade = false; }

    bool hasBeenMade = false;
};

}
