#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <string>

namespace Norvex {

// Asks the account service which player the login to the social network belongs to. Doesn't change the game's own
// player.
struct PlayerIdFromFBHelper {
    struct Response {
        // A secret, which must never be logged.
        std::string accessToken;
        std::string guestId;
        std::string fbId;
        std::string playerId;

        static void Describe(TypeDescription<Response> type);
    };
    using OnComplete = Delegate<void(const Response &response)>;
    using OnError = Delegate<void(const std::string &error)>;

    // If the answer can't be read, onComplete gets an empty response.
    static void Login(OnComplete onComplete, OnError onError);

    static void Describe(TypeDescription<PlayerIdFromFBHelper> type);
};

}
