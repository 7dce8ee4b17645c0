/*
 * Carries out one change of island world at a time by handing it to a flow object.
 * DoIslandTransition gives up the change that still runs, picks a flow for the pair of worlds,
 * switches its object on and starts its routine. When the routine calls the completion action, the
 * object is switched off, the closing events go out, and the caller's callback runs last. Flow,
 * routine and callback live in members that are emptied before those events, so a listener or the
 * callback can begin another change.
 */
#include "Game/Map/Worlds/IslandTransitionManager.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Map/Worlds/IslandTransitionFlows.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

template <typename Event>
static void AnnounceTransition(int32_t previousWorldType, int32_t newWorldType) {
    Event event;
    event.PreviousWorldType = previousWorldType;
    event.NewWorldType = newWorldType;
    Services::Event()->Dispatch(event);
}

void IslandTransitionManager::OnCreated() {
    // With the feature off the map stays empty, and FlowFor answers with the immediate flow for
    // every pair.
    if (Services::Config()->Get<WendalSmallFeatureConfig>()->enableRainbowRunIslandTransitions) {
        islandTransitionFlowDict = {
            {{WorldType::DEFAULT, WorldType::RAINBOW_RUN}, defaultToRainbowRunIslandTransitionFlow},
            {{WorldType::RAINBOW_RUN, WorldType::DEFAULT}, rainbowRunToDefaultIslandTransitionFlow}};
    }
    for (const auto &flow : {immediateIslandTransitionFlow, defaultToRainbowRunIslandTransitionFlow,
                             rainbowRunToDefaultIslandTransitionFlow}) {
        if (flow)
            flow->Host()->SetActive(false);
    }
}

// A pair counts in one direction only, so DEFAULT to RAINBOW_RUN and the way back are two entries.
// A missing pair, or an entry whose flow is not set, falls back to the immediate flow, which
// therefore has to be set.
BaseIslandTransitionFlow &IslandTransitionManager::FlowFor(int32_t previousWorldType, int32_t newWorldType) const {
    const auto own = islandTransitionFlowDict.find({previousWorldType, newWorldType});
    return own != islandTransitionFlowDict.end() && own->second ? *own->second : *immediateIslandTransitionFlow;
}

void IslandTransitionManager::DoIslandTransition(int32_t previousWorldType, int32_t newWorldType,
                                                 Action transitionComplete) {
    CleanupTransitionRoutine();
    onTransitionComplete = std::move(transitionComplete);
    BaseIslandTransitionFlow &flow = FlowFor(previousWorldType, newWorldType);
    currentIslandTransitionFlow = &flow;
    flow.Host()->SetActive(true);
    AnnounceTransition<IslandTransitionStartEvent>(previousWorldType, newWorldType);

    // Captures both worlds by value, as the routine may call it after this method has returned.
    const Action completion(this, [=, this] { OnIslandTransitionFlowComplete(previousWorldType, newWorldType); });
    currentIslandTransitionRoutine = flow.DoIslandTransition(previousWorldType, newWorldType, completion);
    // Starts a copy of the routine: its first step may ask for another change, which replaces the original.
    StartRoutine(Routine(currentIslandTransitionRoutine));
}

void IslandTransitionManager::CleanupTransitionRoutine() {
    // The routine was started by this manager and not by the flow, so it is stopped separately
    // from switching off the flow's object.
    std::exchange(currentIslandTransitionRoutine, nullptr).Stop();
    if (const auto flow = std::exchange(currentIslandTransitionFlow, nullptr))
        flow->Host()->SetActive(false);
}

void IslandTransitionManager::OnIslandTransitionFlowComplete(int32_t previousWorldType, int32_t newWorldType) {
    CleanupTransitionRoutine();
    // Taken out before the events go out: a listener that begins another change stores its own
    // callback in the member, and this one must neither replace it nor be lost.
    const Action callback = std::exchange(onTransitionComplete, {});
    AnnounceTransition<IslandTransitionCompleteEvent>(previousWorldType, newWorldType);
    Services::Event()->Dispatch<MapReady>();
    callback();
}

void IslandTransitionManager::Describe(TypeDescription<IslandTransitionManager> type) {
    using Self = IslandTransitionManager;
    type.Base<Component>()
        .Fields<&Self::immediateIslandTransitionFlow, &Self::defaultToRainbowRunIslandTransitionFlow,
                &Self::rainbowRunToDefaultIslandTransitionFlow>();
}
DESCRIBED_TYPE(IslandTransitionManager, "Tarrowby.IslandTransitionManager")

}
