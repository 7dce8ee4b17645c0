#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/StateMerger.h"

namespace Tarrowby {

// Merges the player's states if he has gone on with another device, and this one hears of it only now.
// Engine/State/Versions.h tells how, and QuestsOfBoth.h tells it for quests.
//
// New values in the player's state need nothing for this, except in two cases, which have a line in a table of the .cpp
// file: numbers to which both devices add, and records that start again now and then, whose old and new values must not
// be mixed.
class OtherDevice final : public gs::state::StateMerger {
public:
    // Keys in the "stats" of the player's state. ROUNDS counts all rounds that were played. Versions of the game that
    // count a quest's runs copy ROUNDS to ROUNDS_WITH_RUNS. So if the two differ, an older version has played since,
    // whatever version the state names.
    static constexpr std::string_view ROUNDS = "totalRoundsPlayed", ROUNDS_WITH_RUNS = "roundsWithRuns";

    static void Describe(TypeDescription<OtherDevice> type);
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override;
};

}
