#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// What the player has done with his other devices is known once the servers have sent the state of his account. Whoever
// judges what he hasn't done, or how long he was away, waits for that:
//
//     WhenStateIsFresh({this, [this] { UpdateReactivation(CurrentStartAt()); }});
//
// So does whoever saves what time alone has brought, such as hearts: else an old state that has caught up looks newer
// than what he has done elsewhere.

// Whether it has come since the start, or since it was last asked for, and the player's model follows it. Also where
// there is no account.
bool IsStateFresh();
// It isn't, but has been asked for, and the line is only slow.
bool IsFreshStateComing();
// For who comes back to the open game: meanwhile he may have gone on elsewhere.
void AskForFreshState();
// At once without an account. Without a connection, the action waits.
void WhenStateIsFresh(Action action);

// The player's model takes a new state up at the end of the frame in which it comes (User.cpp).
bool IsNewStateWaiting();

}
