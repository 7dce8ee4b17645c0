#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// How far the caller's friends have come:
//
//     "friends.scores" {ids, quests}   {ID: {"unlockedLevel", "currentAirship", "scores": {LEVEL: SCORE}, "quests"}}
//
// The ids are those of the social network. The answer holds only friends: those in the social graph and, if the caller
// has linked an account on the network, his friends there. A made-up player has won every level before his own, always
// with the same scores.
class FriendScores : public Service {
public:
    static constexpr size_t MostIds = 50;

    explicit FriendScores(Frame &frame);

private:
    Dictionary Read(const Call &call);
    std::vector<std::string> FriendsOf(const std::string &player);
    std::string PlayerOfAccount(std::string_view account);
    // Null if nothing is known.
    Dictionary StateOf(const std::string &player);
};

}
