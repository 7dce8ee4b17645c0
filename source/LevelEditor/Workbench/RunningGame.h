#pragma once

#include "Hostside/Frames/Routine.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

// What tools ask of the game that runs beside them.
namespace LevelEditor::PexlarUtils {

// Tells the game's flow to go on, as a button in the game would.
void SetStateTrigger(std::string_view triggerName);
// Waits until the game's flow is in one of these states, named alone or with their paths. The time-out is checked four
// times a second, and 0 waits for ever.
Routine WaitForGameState(std::vector<std::string> states, float extraWait = 0, float timeout = 1);

// The environment's name, and the labels of the configuration that the game has from there.
std::pair<std::string, std::optional<std::vector<std::string>>> GetTavroInfo();

// Deletes all that the player has saved.
void PurgeLocalAppData();

}
