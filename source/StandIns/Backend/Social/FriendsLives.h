#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// What the made-up players do in their friends' inboxes. It is worked out when such a friend asks for his messages.
//
// They answer a request for a life after a minute. Two minutes after a player with such friends has first been seen,
// and then every day, one friend sends him a life, and another friend asks him for one.
class FriendsLives : public Service {
public:
    explicit FriendsLives(Frame &frame);
    void Act(std::string_view player);

private:
    std::vector<std::string> MadeUpFriendsOf(std::string_view player);
    void AnswerRequests(std::string_view player, const std::vector<std::string> &friends);
    void DoTheDaysDeeds(std::string_view player, const std::vector<std::string> &friends);
};

}
