#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Sees to it that a player who comes to the map is offered at most one thing that he has not asked for, be it by a
// campaign or by a popup of the game. Each level and each return begins a new turn.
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
