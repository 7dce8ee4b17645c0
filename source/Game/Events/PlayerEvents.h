#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Value.h"

#include <string>

// What happens to the player's state.
namespace Tarrowby {

// The backend has changed how far the player has come: the map is to move there.
struct RequestJumpToEpisode : Norvex::GameEvent<RequestJumpToEpisode> {
    int32_t episodeId = 0;
};

// The backend has offered a state that it kept for this device.
struct UserStateRecovered : Norvex::GameEvent<UserStateRecovered> {
    bool StateReplaced = false;
};

// An attempt at a level has been counted.
struct RoundStartEvent : Norvex::ContextlessEvent {};

struct GameSettingChanged : Norvex::GameEvent<GameSettingChanged> {
    std::string Key;
    Foundation::Value Value;
};

}
