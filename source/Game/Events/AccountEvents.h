#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// Signing in, and getting back the progress of an account.
namespace Tarrowby {

struct AuthLinkResultEvent : FlowEvent<AuthLinkResultEvent> {
    bool Success = false;
};
struct AuthAlreadyLinkToAnotherPlayerEvent : FlowEvent<AuthAlreadyLinkToAnotherPlayerEvent> {
    // Whether the player was asked, and chose to leave the link as it is.
    bool IsWanted = false;
};
struct SocialConnectEnd : FlowEvent<SocialConnectEnd> {};
// The player declines the offer to restore an account's progress.
struct ContinueAsGuest : FlowEvent<ContinueAsGuest> {};

// An attempt to restore the player's progress is over, however it went.
struct RestoreProgressCompleteEvent : FlowEvent<RestoreProgressCompleteEvent> {};
// The popup may close at once, as no message about the result will come.
struct RestoreProgressQuickPopupHideEvent : FlowEvent<RestoreProgressQuickPopupHideEvent> {};
struct RestoreProgressPopupFloatUpText : FlowEvent<RestoreProgressPopupFloatUpText> {
    // Translated.
    std::string Text;
};

struct AuthUnlinkResultEvent : FlowEvent<AuthUnlinkResultEvent> {
    bool Success = false;
};
// Carries the token of the provider, which is a secret.
struct GoogleLoginCompleteEvent : FlowEvent<GoogleLoginCompleteEvent> {
    std::string Token;
};
struct SiwaLoginCompleteEvent : FlowEvent<SiwaLoginCompleteEvent> {
    std::string Token;
};

// Sent after every login, also the first of a run: from now on the account client acts for this player.
struct PlayerSignedIn : FlowEvent<PlayerSignedIn> {
    std::string PlayerId;
};
// Another player has signed in: drop what is kept of the old one. The state is still the old player's.
struct PlayerChanging : FlowEvent<PlayerChanging> {
    // Empty if there was no player.
    std::string OldPlayerId;
    std::string NewPlayerId;
};

// A sign-in has led to another player, whose state has arrived.
struct PlayerIdChanged : FlowEvent<PlayerIdChanged> {
    std::string OldPlayerId;
    std::string NewPlayerId;
};
struct PlayerIdNotChanged : FlowEvent<PlayerIdNotChanged> {};

}
