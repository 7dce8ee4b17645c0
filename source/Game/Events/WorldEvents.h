#pragma once

#include "Engine/Services/IGameEvent.h"

#include <string>

namespace Norvex {
class IEventModel;
}

// Of the worlds of levels, and of the way from one to another.
namespace Tarrowby {

// Both are of WorldType.
struct BaseIslandTransitionEvent {
    int32_t PreviousWorldType = 0;
    int32_t NewWorldType = 0;
};
struct IslandTransitionStartEvent : Norvex::GameEvent<IslandTransitionStartEvent>, BaseIslandTransitionEvent {};
struct MapReady : Norvex::GameEvent<MapReady> {};

// For analytics: a named loading begins or ends.
struct LoadingEvent : Norvex::GameEvent<LoadingEvent> {
    std::string LoadingEventName;
    bool IsEnd = false;
};

// A level is there, and its attempt is about to be counted.
struct LevelLoadedPreAttemptIncrement : Norvex::GameEvent<LevelLoadedPreAttemptIncrement> {
    int32_t levelId = 0;
    int32_t difficulty = -1;
    int32_t difficultyIndicator = -1;
};

struct QuestModelActivated : Norvex::GameEvent<QuestModelActivated> {
    Norvex::IEventModel *Model = nullptr;
};

// The portal to the super rainbow cake.
struct SRCPortalOpenedEvent : Norvex::GameEvent<SRCPortalOpenedEvent> {};
struct SRCPortalClosedEvent : Norvex::GameEvent<SRCPortalClosedEvent> {};

}
