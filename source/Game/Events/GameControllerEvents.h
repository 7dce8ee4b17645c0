#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What the state machine of the game's flow is told, and tells.
namespace Tarrowby {

// Sets a trigger of the flow's state machine.
struct StateMachineTrigger : FlowEvent<StateMachineTrigger> {
    std::string Trigger;
};
struct EnterGameControllerState : FlowEvent<EnterGameControllerState> {
    std::string StateName;
};
struct GameControllerReady : FlowEvent<GameControllerReady> {};
// The player has said yes to leaving the game.
struct QuitApplication : FlowEvent<QuitApplication> {};

}
