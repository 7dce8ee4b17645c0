#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// What the player has done on his other devices is known once the servers have sent the state of his account. Code that
// judges what he hasn't done, or how long he was away, has to wait for that:
//
//     WhenStateIsFresh({this, [this] { UpdateReactivation(CurrentStartAt()); }});
//
// Code that saves what time alone has brought, such as hearts, has to wait, too. Otherwise an old state with new hearts
// looks newer than what the player has done elsewhere.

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
