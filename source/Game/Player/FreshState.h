#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// What the player has done on his other devices is known once the servers have sent his account's state. Wait for that
// before you judge what he hasn't done, or how long he was away:
//
//     WhenStateIsFresh({this, [this] { UpdateReactivation(CurrentStartAt()); }});
//
// Wait, too, before you save what time alone has brought, such as hearts. Otherwise the old state looks newer than what
// he has done elsewhere.

// Whether the account's state has come since the start or the last AskForFreshState, and is already in the player's
// model. True without an account.
bool IsStateFresh();
// Whether the state has been asked for and may still come over a slow connection.
bool IsFreshStateComing();
// Called when the player comes back to the open game, because he may have played elsewhere meanwhile.
void AskForFreshState();
// Calls the action once the state is fresh. Without an account that is at once, otherwise only when there has been a
// connection.
void WhenStateIsFresh(Action action);

// Whether a new state has come that the player's model takes up at the end of the frame (User.cpp).
bool IsNewStateWaiting();

}
