#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The library of the social network is ready.
struct InitializedEvent : ContextlessEvent {};

// For analytics: where a login was asked for. Empty for one that the game has begun by itself.
struct ISocialReferrerEvent {
    std::string SocialReferrer;
};

struct LoginStartEvent : GameEvent<LoginStartEvent>, ISocialReferrerEvent {};

// The game has taken a login up.
struct LoginCompleteEvent : GameEvent<LoginCompleteEvent>, ISocialReferrerEvent {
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
struct SocialClickEvent : GameEvent<SocialClickEvent> {
    std::string SocialReferrer;
    std::string NetworkId;
};

}
