#pragma once

#include "Foundation/Value.h"
#include "Game/Events/FlowEvent.h"

#include <string>

namespace Tarrowby {

// The backend has changed how far the player has come: the map is to move there.
struct RequestJumpToEpisode : FlowEvent<RequestJumpToEpisode> {
    int32_t episodeId = 0;
    // Whether the map may put the jump off while the player looks at something else. True if nothing that he did on
    // this device has caused it.
    bool canWait = false;
};

// The backend has offered a state that it kept for this device.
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
