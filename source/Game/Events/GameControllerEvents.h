#pragma once

#include "Foundation/Object.h"
#include "Game/Events/FlowEvent.h"

#include <string>

namespace Hostside {
class Animator;
}

// The events to and from the state machine of the game's flow.
namespace Tarrowby {

// Sets a trigger of the flow's state machine.
struct StateMachineTrigger : FlowEvent<StateMachineTrigger> {
    std::string Trigger;
};
struct EnterGameControllerState : FlowEvent<EnterGameControllerState> {
    std::string StateName;
    Ref<Hostside::Animator> Animator;
};
struct GameControllerReady : FlowEvent<GameControllerReady> {};
// The player has said yes to leaving the game.
struct QuitApplication : FlowEvent<QuitApplication> {};

// The state in which the map waits for the player is entered, or left.
struct WaitForInput : FlowEvent<WaitForInput> {
    bool EnterState = false;
    bool ExitState = false;
};
struct SkipToWaitForInputStateComplete : FlowEvent<SkipToWaitForInputStateComplete> {};

}
