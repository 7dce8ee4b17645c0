#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Sees to it that a player who comes to the map is offered one thing at most that he has not asked for, be it by a
// campaign or by a popup of the game. It begins anew with each level and each return.
class UnaskedOffers final : public Target {
public:
    UnaskedOffers();

    bool HasBeenMade() const { return hasBeenMade; }
    // False where it was taken before.
    bool TakeTurn() { return !std::exchange(hasBeenMade, true); }

    static void Describe(TypeDescription<UnaskedOffers> type);

private:
    void OnOffer() { hasBeenMade = true; }
    void BeginAnew() { hasBeenMade = false; }

    bool hasBeenMade = false;
};

}
