#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// Signing in, and getting back the progress of an account.
namespace Tarrowby {

struct AuthLinkResultEvent : FlowEvent<AuthLinkResultEvent> {
    bool Success = false;
};
struct AuthAlreadyLinkToAnotherPlayerEvent : FlowEvent<AuthAlreadyLinkToAnotherPlayerEvent> {
    // The player was asked, and leaves it so.
    bool IsWanted = false;
};
struct SocialConnectEnd : FlowEvent<SocialConnectEnd> {};
// The player does not want to sign in.
struct ContinueAsGuest : FlowEvent<ContinueAsGuest> {};

// An attempt is over, however it went.
struct RestoreProgressCompleteEvent : FlowEvent<RestoreProgressCompleteEvent> {};
// There will be no message: the popup may go at once.
struct RestoreProgressQuickPopupHideEvent : FlowEvent<RestoreProgressQuickPopupHideEvent> {};
struct RestoreProgressPopupFloatUpText : FlowEvent<RestoreProgressPopupFloatUpText> {
    // Translated.
    std::string Text;
};

struct AuthUnlinkResultEvent : FlowEvent<AuthUnlinkResultEvent> {
    bool Success = false;
};
// With what the provider has handed back, which is a secret.
struct GoogleLoginCompleteEvent : FlowEvent<GoogleLoginCompleteEvent> {
    std::string Token;
};
struct SiwaLoginCompleteEvent : FlowEvent<SiwaLoginCompleteEvent> {
    std::string Token;
};

// After every login, also the first of a run: the account client speaks for this player.
struct PlayerSignedIn : FlowEvent<PlayerSignedIn> {
    std::string PlayerId;
};
// It is another one than before: drop what is kept of the old one. The state is still his.
struct PlayerChanging : FlowEvent<PlayerChanging> {
    // Empty where there was none.
    std::string OldPlayerId;
    std::string NewPlayerId;
};

// A sign-in has led to another player, whose state has arrived; or to the same one.
struct PlayerIdChanged : FlowEvent<PlayerIdChanged> {
    std::string OldPlayerId;
    std::string NewPlayerId;
};
struct PlayerIdNotChanged : FlowEvent<PlayerIdNotChanged> {};

}
