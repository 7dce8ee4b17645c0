#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Norvex {

// The player's whole state has been replaced: code that keeps one of its dictionaries has to look it up again.
struct FinishUserStateChangeEvent : ContextlessEvent {};

}
