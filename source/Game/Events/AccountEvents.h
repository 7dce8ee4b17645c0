#pragma once

#include "Engine/Services/IGameEvent.h"

#include <string>

// Signing in, and getting back the progress of an account.
namespace Tarrowby {

struct AuthLinkResultEvent : Norvex::GameEvent<AuthLinkResultEvent> {
    bool Success = false;
};
struct AuthAlreadyLinkToAnotherPlayerEvent : Norvex::ContextlessEvent {};
struct SocialConnectEnd : Norvex::ContextlessEvent {};
// The player does not want to sign in.
struct ContinueAsGuest : Norvex::ContextlessEvent {};

// An attempt is over, however it went.
struct RestoreProgressCompleteEvent : Norvex::ContextlessEvent {};
// There will be no message: the popup may go at once.
struct RestoreProgressQuickPopupHideEvent : Norvex::ContextlessEvent {};
struct RestoreProgressPopupFloatUpText : Norvex::GameEvent<RestoreProgressPopupFloatUpText> {
    // Translated.
    std::string Text;
};

}
