#pragma once

#include "Hostside/Frames/Routine.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

// Functions by which tools control the running game and ask for its state.
namespace LevelEditor::PexlarUtils {

// Tells the game's flow to go on, as a button in the game would.
void SetStateTrigger(std::string_view triggerName);
// Waits until the game's flow is in one of these states, named alone or with their paths. The time-out is checked four
// times a second, and 0 waits for ever.
Routine WaitForGameState(std::vector<std::string> states, float extraWait = 0, float timeout = 1);

// The name of the environment, and the labels of the game's live configuration; nullopt if it has none.
std::pair<std::string, std::optional<std::vector<std::string>>> GetTavroInfo();

// Deletes all that the player has saved.
void PurgeLocalAppData();

}
