#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

#include <cstdint>
#include <string>

// The events that report tutorials to analytics.
namespace Norvex {

namespace Events {

// The player has reached a step of a tutorial.
struct GameTutorialStepEvent : IGameEvent {
    void Reset() override {
        stepNumber = 0;
        stepLabel.clear();
    }
    static void Describe(TypeDescription<GameTutorialStepEvent> type);

    int32_t stepNumber = 0;
    std::string stepLabel;
};

}

// The player has left the tutorial at this step.
struct GameTutorialSkipEvent : Events::GameTutorialStepEvent {
    static void Describe(TypeDescription<GameTutorialSkipEvent> type);
};

}
