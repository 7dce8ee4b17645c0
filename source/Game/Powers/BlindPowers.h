#pragma once

#include "BoardPowers/PowerManager.h"
#include "MatchGame/Levels/BlindGame.h"

#include <atomic>

namespace Tarrowby {

class AvatarSupplyDefinition;

// One of the game's powers in games without views. It is used as soon as it is charged. Several games on different
// threads may share this object.
class BlindPower final {
public:
    // The power gets the modules that the manager `game` defines for it. It can always be used, whatever its supply
    // says.
    BlindPower(const BoardPowers::SupplyDefinition &supply, const BoardPowers::PowerManagerDefinition &game);

    // Lets games use this power. The companions must not outlast this object.
    MatchGame::GameCompanions Companions() const;
    // Uses all of the powers in each game.
    static MatchGame::GameCompanions CompanionsOf(std::vector<std::shared_ptr<const BlindPower>> powers);
    // How often the power was used, in all games so far.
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
// The supply of the pet with this name, which is that of its asset. An unknown name throws an ArgumentError.
const AvatarSupplyDefinition &FindPetSupply(std::string_view pet);

}
