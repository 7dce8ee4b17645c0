#pragma once

#include "Engine/Analytics/TutorialAnalyticsEvents.h"
#include "Game/Events/FlowEvent.h"

// The events between the map and the game's tutorials. Those of a level begin with ShowGameTutorials.
namespace Tarrowby {

// The map is at rest: its tutorials may show.
struct CheckMapTutorials : FlowEvent<CheckMapTutorials> {};

// A tutorial has given the player boosters.
struct AddBoostersFromTutorial : FlowEvent<AddBoostersFromTutorial> {
    std::string BoosterName;
};

struct GameTutorialStepEvent : FlowEvent<GameTutorialStepEvent, Norvex::Events::GameTutorialStepEvent> {
    std::string ConfigName;
    std::string TutorialType;
    int32_t TutorialLevel = 0;
};

}
