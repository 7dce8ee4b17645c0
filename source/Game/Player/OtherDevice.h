#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/StateMerger.h"

namespace Tarrowby {

// Merges the player's states when this device learns that he has also played on another one. Engine/State/Versions.h
// tells how, and QuestsOfBoth.h tells it for quests.
//
// Of new values in the player's state, only two kinds need a line in the tables of the .cpp file: numbers to which both
// devices add, and records that start again now and then, whose old and new values must not be mixed.
class OtherDevice final : public gs::state::StateMerger {
public:
    // Two counts of the rounds played, in the "stats" of the player's state. Old versions of the game, which don't
    // count a quest's runs, raise only ROUNDS: so a difference shows that one has played.
    static constexpr std::string_view ROUNDS = "totalRoundsPlayed", ROUNDS_WITH_RUNS = "roundsWithRuns";

    static void Describe(TypeDescription<OtherDevice> type);
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override;
};

}
