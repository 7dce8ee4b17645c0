#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

// Whether the event is over, but the player's place still unknown. The servers tell it only in their answer to an
// update of the event.
inline bool AwaitsPlace(const GemUserEvent &event) {
    return event.State == GemUserEventState::Completed && event.Pvp && !event.Pvp->FinalPosition;
}

}
