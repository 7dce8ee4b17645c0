#pragma once

#include "Foundation/Value.h"
#include "Game/Events/FlowEvent.h"

#include <string>

// What happens to the player's state.
namespace Tarrowby {

// The backend has changed how far the player has come: the map is to move there.
struct RequestJumpToEpisode : FlowEvent<RequestJumpToEpisode> {
    int32_t episodeId = 0;
    // True if the player has done nothing for the jump on this device, so that he isn't torn away from what he looks
    // at.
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
