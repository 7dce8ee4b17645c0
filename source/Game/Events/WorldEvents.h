#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

namespace Norvex {
class IEventModel;
}

// Events about the map and its worlds, and about loading.
namespace Tarrowby {

// The fields are values of WorldType.
struct BaseIslandTransitionEvent : FlowEvent<BaseIslandTransitionEvent> {
    int32_t PreviousWorldType = 0;
    int32_t NewWorldType = 0;
};
struct IslandTransitionStartEvent : FlowEvent<IslandTransitionStartEvent, BaseIslandTransitionEvent> {};
struct IslandTransitionInProgressEvent : FlowEvent<IslandTransitionInProgressEvent, BaseIslandTransitionEvent> {};
struct IslandTransitionCompleteEvent : FlowEvent<IslandTransitionCompleteEvent, BaseIslandTransitionEvent> {};
struct MapReady : FlowEvent<MapReady> {};

// For analytics: a named loading begins or ends.
struct LoadingEvent : FlowEvent<LoadingEvent> {
    std::string LoadingEventName;
    bool IsEnd = false;
};

// A level has been loaded. The stored number of attempts doesn't include this one yet.
struct LevelLoadedPreAttemptIncrement : FlowEvent<LevelLoadedPreAttemptIncrement> {
    int32_t levelId = 0;
    int32_t difficulty = -1;
    int32_t difficultyIndicator = -1;
};

// The portal to the super rainbow cake has opened, or closed.
struct SRCPortalOpenedEvent : FlowEvent<SRCPortalOpenedEvent> {};
struct SRCPortalClosedEvent : FlowEvent<SRCPortalClosedEvent> {};

struct DoTierChallengeFlow : FlowEvent<DoTierChallengeFlow> {};
struct TierChallengeEnter : FlowEvent<TierChallengeEnter> {};

}
