#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/StateMerger.h"

namespace Tarrowby {

// Merges the player's states if he has gone on with another device, and this one hears of it only now.
// Engine/State/Versions.h tells how, and QuestsOfBoth.h tells it for quests.
//
// New values in the player's state need nothing for this, except in two cases, which have a line in a table of the .cpp
// file: a number to which both devices add, and a record that starts again now and then. The new record isn't mixed
// with the last one, which another device may still have.
class OtherDevice final : public gs::state::StateMerger {
public:
    // Keys in the "stats": the number of all rounds that were played, and the same number as it was after the last
    // round with a version of the game that counts a quest's runs. If they differ, an older version has played since,
    // whatever version the state names.
    static constexpr std::string_view ROUNDS = "totalRoundsPlayed", ROUNDS_WITH_RUNS = "roundsWithRuns";

    static void Describe(TypeDescription<OtherDevice> type);
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override;
};

}
