#pragma once

#include "BoardPowers/PowerManager.h"
#include "MatchGame/Levels/BlindGame.h"

#include <atomic>

namespace Tarrowby {

class AvatarSupplyDefinition;

// One of the game's powers in games without views. It is used as soon as it is charged. Those games may share this, and
// are played on any thread.
class BlindPower final {
public:
    // Whatever the supply of the power says, it is there. The game's manager tells which modules it gets.
    BlindPower(const BoardPowers::SupplyDefinition &supply, const BoardPowers::PowerManagerDefinition &game);

    // Must not outlast this.
    MatchGame::GameCompanions Companions() const;
    // All of them play along in each game.
    static MatchGame::GameCompanions CompanionsOf(std::vector<std::shared_ptr<const BlindPower>> powers);
    // How often it was used, in all games so far.
    int32_t UseCount() const { return useCount; }

private:
    class Companion;

    Owned<BoardPowers::PowerManagerModuleDefinition> state;
    Owned<BoardPowers::InfiniteSupplyDefinition> supply;
    Owned<BoardPowers::PowerManagerDefinition> manager;
    mutable std::atomic<int32_t> useCount = 0;
};

// All powers that the game has.
const BoardPowers::PowerManagerDefinition &GamePowers();
// The supply of the pet with this name, which is that of its asset. A name that is none throws an ArgumentError.
const AvatarSupplyDefinition &FindPetSupply(std::string_view pet);

}
