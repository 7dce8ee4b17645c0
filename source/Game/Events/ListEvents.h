#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Tarrowby {

// From every list, whenever it has looked at what is seen of it.
struct LastScrollObjectStatusEvent : Norvex::GameEvent<LastScrollObjectStatusEvent> {
    bool IsVisible = false;
};

}
