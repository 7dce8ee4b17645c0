#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/StateMerger.h"

namespace Tarrowby {

// The player has gone on with another device, and this one has not heard of it until now. What becomes of the two
// states is told in Engine/State/Versions.h, and of quests in QuestsOfBoth.h.
//
// Whoever adds something to the player's state need do nothing for it, but for two cases, which have a line in a table
// of the .cpp file: a number to which both devices add, and a record that begins anew now and then. The new one isn't
// mixed with the last, which another device may still know.
class OtherDevice final : public gs::state::StateMerger {
public:
    // In the "stats", beside all rounds that were played: how many there were after the last one that was played by a
    // version of the game that counts a quest's runs. An older one leaves it as it is, also where it goes on under the
    // name of the version whose state it has taken over.
    static constexpr std::string_view ROUNDS = "totalRoundsPlayed", ROUNDS_WITH_RUNS = "roundsWithRuns";

    static void Describe(TypeDescription<OtherDevice> type);
    void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const override;
};

}
