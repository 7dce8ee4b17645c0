#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The player's progress in the maker's other games, which quests may ask for ("quests.userState"). Every player has
// the state of the seed's games/<game id>.json.
class OtherGames : public Service {
public:
    explicit OtherGames(Frame &frame);

    // Replaces the seed's state.
    void SetState(std::string_view game, const Dictionary &tree);

private:
    Dictionary UserState(const Call &call);

    const std::map<std::string, Dictionary, std::less<>> seeded;
};

}
