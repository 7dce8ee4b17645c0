#pragma once

#include "Foundation/Value.h"
#include "Game/Events/FlowEvent.h"

#include <string>

namespace Tarrowby {

// The backend has changed how far the player has come: the map is to move there.
struct RequestJumpToEpisode : FlowEvent<RequestJumpToEpisode> {
    int32_t episodeId = 0;
    // Whether the map may put the jump off while the player looks at something else. False for a jump that he has
    // caused on this device, such as by signing in.
    bool canWait = false;
};

// StateReplaced tells whether the player's state has changed: it was replaced by a saved game, or paid goods were
// added. If not, the backend has only offered a saved game.
struct UserStateRecovered : FlowEvent<UserStateRecovered> {
    bool StateReplaced = false;
};

// An attempt at a level has been counted.
struct RoundStartEvent : FlowEvent<RoundStartEvent> {};

struct GameSettingChanged : FlowEvent<GameSettingChanged> {
    std::string Key;
    Foundation::Value Value;
};

}
