#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Who is whose friend. Friendship is mutual; the seed's people begin with the friends that it gives them.
class SocialGraph : public Service {
public:
    explicit SocialGraph(Frame &frame);

    bool AreFriends(std::string_view player, std::string_view other);
    // In the order in which they became friends.
    std::vector<std::string> FriendsOf(std::string_view player);
};

}
