#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Tarrowby {

// A video has been watched to its end.
struct AdRewardedEvent : Norvex::GameEvent<AdRewardedEvent> {};

}
