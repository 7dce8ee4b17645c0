/*
 * Names the events that pass between the game and its flow's state machine: triggers go in, and
 * news of entered states comes out.
 */
#include "Game/Events/GameControllerEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(StateMachineTrigger, "Tarrowby.StateMachineTrigger")
DESCRIBED_TYPE(EnterGameControllerState, "Tarrowby.EnterGameControllerState")
DESCRIBED_TYPE(GameControllerReady, "Tarrowby.GameControllerReady")
DESCRIBED_TYPE(QuitApplication, "Tarrowby.QuitApplication")
DESCRIBED_TYPE(WaitForInput, "Tarrowby.WaitForInput")
DESCRIBED_TYPE(SkipToWaitForInputStateComplete, "Tarrowby.SkipToWaitForInputStateComplete")

}
