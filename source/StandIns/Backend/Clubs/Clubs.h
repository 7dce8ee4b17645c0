#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The clubs service: the teams, and who is in which. The teams of the seed are there with their made-up members.
class Clubs : public Service {
public:
    explicit Clubs(Frame &frame);

    // The id of the player's team; empty without one.
    std::string TeamOf(std::string_view player);
    // In the order of their joining; none for a team that isn't there.
    std::vector<std::string> MembersOf(std::string_view team);
};

}
