#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Tarrowby {

// Sent by every list when it updates its rows: whether the last row is visible.
struct LastScrollObjectStatusEvent : Norvex::GameEvent<LastScrollObjectStatusEvent> {
    bool IsVisible = false;
};

}
