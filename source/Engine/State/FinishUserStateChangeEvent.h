#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Norvex {

// The whole state of the player has been replaced: whoever holds one of its dictionaries looks it up again.
struct FinishUserStateChangeEvent : ContextlessEvent {};

}
