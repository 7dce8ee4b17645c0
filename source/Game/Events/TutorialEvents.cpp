/*
 * Gives the tutorial event types their descriptions, under fixed names that begin with
 * "Tarrowby.".
 */
#include "Game/Events/TutorialEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(CheckMapTutorials, "Tarrowby.CheckMapTutorials")
DESCRIBED_TYPE(AddBoostersFromTutorial, "Tarrowby.AddBoostersFromTutorial")
DESCRIBED_TYPE(GameTutorialStepEvent, "Tarrowby.GameTutorialStepEvent")

}
