#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The library of the social network is ready.
struct InitializedEvent : ContextlessEvent {};

// The backend has taken a login.
struct LoginCompleteEvent : GameEvent<LoginCompleteEvent> {
    std::string SocialReferrer;
    bool Success = false;
};

// The network has.
struct LoginSuccessEvent : GameEvent<LoginSuccessEvent> {
    std::string ID;
};
struct LogoutEvent : ContextlessEvent {};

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
