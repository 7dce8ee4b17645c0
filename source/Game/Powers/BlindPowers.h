#pragma once

#include "BoardPowers/PowerManager.h"
#include "MatchGame/Levels/BlindGame.h"

#include <atomic>

namespace Tarrowby {

class AvatarSupplyDefinition;

// A power such as a pet's, for games that run without a screen. It is used as soon as it is charged. Several games on
// different threads may share this object.
class BlindPower final {
public:
    // The power gets the modules that the manager `game` defines for it. It can always be used, even where `supply`
    // would forbid it.
    BlindPower(const BoardPowers::SupplyDefinition &supply, const BoardPowers::PowerManagerDefinition &game);

    // Returns companions that let games use this power. They must not outlast this object.
    MatchGame::GameCompanions Companions() const;
    // Returns companions that let each game use all of these powers.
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

const BoardPowers::PowerManagerDefinition &GamePowers();
// The supply of the pet whose asset has this name. Throws an ArgumentError for an unknown name.
const AvatarSupplyDefinition &FindPetSupply(std::string_view pet);

}
