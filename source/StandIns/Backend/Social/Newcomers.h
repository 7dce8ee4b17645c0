#pragma once

#include "StandIns/Backend/Accounts/People.h"

namespace StandIns {

// People whom invitations bring to the game: for each invitation link that a player shortens, one arrives two minutes
// later. After a day, he is at level 30.
class Newcomers : public Service {
public:
    struct Arrival {
        std::string player;
        std::string inviteId;
        DateTime at;
    };

    explicit Newcomers(Frame &frame);

    // If the link is an invitation, a newcomer will install the game through it.
    void AwaitOneThrough(std::string_view link);
    // Returns the newcomers whom this player's invitations have brought since the last call.
    std::vector<Arrival> TakeArrivals(std::string_view inviter);
    // The newcomer as he is now; nullopt for anybody else.
    std::optional<People::Person> Find(std::string_view player);

private:
    static constexpr int32_t JourneyMinutes = 2;
    static constexpr int32_t LevelAfterADay = 30;

    const std::vector<People::Person> &people;
};

}
