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

// The player has logged in, or was still logged in when the library became ready.
struct LoginCompleteEvent : GameEvent<LoginCompleteEvent>, Tells<LoginCompleteEvent, ISocialReferrerEvent> {
    std::string SocialReferrer;
    bool Success = false;
};

// Raised after each login, but not for one that is remembered from an earlier run.
struct LoginSuccessEvent : GameEvent<LoginSuccessEvent> {
    std::string ID;
};
struct LogoutEvent : ContextlessEvent {};
// The network has refused a request because of its token.
struct TokenExpiredEvent : ContextlessEvent {};
// This player was connected to the network for the first time.
struct FirstTimeLoginEvent : ContextlessEvent {};

struct LoginFailureEvent : GameEvent<LoginFailureEvent> {
    std::string Error;
    Dictionary ResultDictionary = nullptr;
    std::string RawResult;
    bool Cancelled = false;
    Delegate<void(bool isLoggedIn)> Callback;
};

// For analytics: the player has asked to log in, at the place that SocialReferrer names.
struct SocialClickEvent : GameEvent<SocialClickEvent>, Tells<SocialClickEvent, ISocialReferrerEvent> {
    static void Describe(TypeDescription<SocialClickEvent> type);

    std::string SocialReferrer;
    std::string NetworkId;
};

}
