#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The player's progress in the maker's other games, which quests may ask for ("quests.userState"). Every player has the
// state that games/<game id>.json in the seed folder gives.
class OtherGames : public Service {
public:
    explicit OtherGames(Frame &frame);

    // Sets all players' state in the given game. It replaces the one from the seed folder.
    void SetState(std::string_view game, const Dictionary &tree);

private:
    Dictionary UserState(const Call &call);

    const std::map<std::string, Dictionary, std::less<>> seeded;
};

}
