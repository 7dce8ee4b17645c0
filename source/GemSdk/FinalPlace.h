#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

// The event is over, and the player's place still to come: the servers tell it only once they have been sent his last
// wins, in the answer to those.
inline bool AwaitsPlace(const GemUserEvent &event) {
    return event.State == GemUserEventState::Completed && event.Pvp && !event.Pvp->FinalPosition;
}

}
