#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <string>

namespace Norvex {

// Asks the account service which player the login to the social network belongs to. The game stays who it is.
struct PlayerIdFromFBHelper {
    struct Response {
        // A secret.
        std::string accessToken;
        std::string guestId;
        std::string fbId;
        std::string playerId;

        static void Describe(TypeDescription<Response> type);
    };
    using OnComplete = Delegate<void(const Response &response)>;
    using OnError = Delegate<void(const std::string &error)>;

    // An answer that can't be read is no error: the response is empty then.
    static void Login(OnComplete onComplete, OnError onError);

    static void Describe(TypeDescription<PlayerIdFromFBHelper> type);
};

}
