#pragma once

#include "Engine/Analytics/TutorialAnalyticsEvents.h"
#include "Game/Events/FlowEvent.h"

// Events that start the map's tutorials, and events that tutorials send. A level's tutorials are started by
// ShowGameTutorials.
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
