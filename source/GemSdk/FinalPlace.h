#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

// Whether the event is over and the player's place still unknown: the servers tell it only in the answer to his last
// wins.
inline bool AwaitsPlace(const GemUserEvent &event) {
    return event.State == GemUserEventState::Completed && event.Pvp && !event.Pvp->FinalPosition;
}

}
