#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Norvex {

// The library of the social network is ready.
struct InitializedEvent : ContextlessEvent {};

}
