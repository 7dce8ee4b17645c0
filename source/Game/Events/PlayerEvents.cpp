/*
 * Describes events about the player's progress, recovered state, counted attempts and changed
 * settings.
 */
#include "Game/Events/PlayerEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(RequestJumpToEpisode, "Tarrowby.RequestJumpToEpisode")
DESCRIBED_TYPE(UserStateRecovered, "Tarrowby.UserStateRecovered")
DESCRIBED_TYPE(RoundStartEvent, "Tarrowby.RoundStartEvent")
DESCRIBED_TYPE(GameSettingChanged, "Tarrowby.GameSettingChanged")

}
