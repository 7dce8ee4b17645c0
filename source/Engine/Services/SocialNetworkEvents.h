#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The library of the social network is ready.
struct InitializedEvent : ContextlessEvent {};

struct LoginStartEvent : GameEvent<LoginStartEvent>, Tells<LoginStartEvent, ISocialReferrerEvent> {
    std::string SocialReferrer;
};

// The game has taken a login up.
struct LoginCompleteEvent : GameEvent<LoginCompleteEvent>, Tells<LoginCompleteEvent, ISocialReferrerEvent> {
    std::string SocialReferrer;
    bool Success = false;
};

// The network has.
struct LoginSuccessEvent : GameEvent<LoginSuccessEvent> {
    std::string ID;
};
struct LogoutEvent : ContextlessEvent {};
// The network has refused a request for its token.
struct TokenExpiredEvent : ContextlessEvent {};
// This player has never been connected before.
struct FirstTimeLoginEvent : ContextlessEvent {};

struct LoginFailureEvent : GameEvent<LoginFailureEvent> {
    std::string Error;
    Dictionary ResultDictionary = nullptr;
    std::string RawResult;
    bool Cancelled = false;
    Delegate<void(bool isLoggedIn)> Callback;
};

// For analytics: the player wants to log in, and where he said so.
struct SocialClickEvent : GameEvent<SocialClickEvent>, Tells<SocialClickEvent, ISocialReferrerEvent> {
    static void Describe(TypeDescription<SocialClickEvent> type);

    std::string SocialReferrer;
    std::string NetworkId;
};

}
